#pragma once
#include "Game/Entity/Combat/ShipCourse.h"
#include "Game/Views/Battle/BattleRules.h"
#include "Lib/Engine/Event/ActionType.h"
#include "Platform/Base/Slot.h"
#include "QDProto/Forward.h"
#include <functional>
#include <set>
#include <span>

namespace qd {

class CombatShipController;
class CombatView;
class ControlledEntity;
class IBattleComms;
class Ship;

// Which ships the player has selected in a battle, and the orders that they give them: by fingers (`BattleGestures`) or
// by the battle's display. Each order is seen and heard at once; the server's answer only moves the ships.
class BattleOrders : public Disposable {
public:
    explicit BattleOrders(CombatView& view);
    void Dispose() override;
    void Update();  // once a frame
    BattleRules Rules;

    // ---- Choosing ----

    enum class Voice { SPEAKS, SILENT };
    enum class By { PLAYER, SCRIPT };
    // The last one is the primary ship.
    const std::vector<WeakRef<Ship>>& SelectedShips() const { return mSelectedShips; }
    bool IsShipSelected(const Ship& ship) const;
    bool CanLead(const Ship& ship) const;  // whether it is the player's own and still in the battle
    void SelectShip(Ship& ship, bool select, Voice voice = Voice::SPEAKS, By by = By::PLAYER);
    void SelectOnlyThisShip(Ship& ship);
    void SelectGroup(std::span<Ship* const> ships);  // as a group, whose ships can fly at the speed of the slowest one
    void SelectAllShips();                           // all of the player's ships
    void SelectAllShipsOfType(std::string_view category);
    void UnselectAllShips(const Ship* except = nullptr);
    void ToggleSelectAll() { AreAllShipsSelected() ? UnselectAllShips() : SelectAllShips(); }
    bool AreAllShipsSelected() const;
    bool IsWatched(const Ship& ship) const;  // it is the player's own, or the selected ships attack it
    Event<Ship&, bool> OnShipSelected;       // false: it isn't selected any more

    // ---- Orders to all that are chosen: places are those of the display, targets are ships and buildings ----

    // The ships keep their formation and stay in the battle. An order beyond its edge leads them out when it is
    // repeated.
    void MoveSelectedShipsToLocation(const Vector2& place, bool strafe = false);
    // Takes back the last order if it was such a move, given since `time`: the ships go on with what they did before.
    bool TakeBackMoveSince(double time);
    void GiveMoveAgain();  // the move that was taken back, unless there was another order since
    void RotateSelectedShipsToFacePoint(const Vector2& point) {
        RotateSelectedShips([=](const Ship&, const Vector2& from) { return point - from; });
    }
    void RotateSelectedShipsAlong(const Vector2& way) {
        RotateSelectedShips([=](const Ship&, const Vector2&) { return way; });
    }
    void SelectedShipsAttackTarget(const ControlledEntity& target);
    // Makes it the target of all guns that reach it. If it is that already, the guns choose for themselves again.
    void SelectedShipsSetPrimaryTarget(const ControlledEntity& target);
    bool AreAimedAt(const ControlledEntity& target) const;  // all selected ships
    void CancelActionsOnSelectedShips();
    void FocusFire();  // all ships attack one enemy; when called again, they choose for themselves
    bool IsFocused() const;

    // ---- Orders to all of the player's ships ----

    // Leads all ships out of the battle's circle, also those that still arrive. Any other order ends the retreat.
    void Retreat();
    bool IsRetreating() const { return mIsRetreating; }
    bool CanRetreat() const;
    // false: there is no connection to the server
    bool PutInGroups(std::span<const std::pair<CombatShipController*, int>> groups);
    void ToggleAIMode();      // switches whether ships without an order fight by themselves
    void ShowAIMode() const;  // in "dialog.combathud"
    void ToggleSpawnShipMode();
    bool LaunchesCraft() const;
    void BeginModes();                             // switches both modes to what they were in the player's last battle
    void OnShipLost(const Ship& lost) const;       // one of the ships that have attacked it reports this by voice
    Slot<bool(ACTION_TYPE action)> OnGroupAction;  // for keys of groups and abilities, which the ships' cards handle
    Event<const Vector2&> OnTouched;               // a finger has given an order there, or begins one
    Event<Ship&, bool> OnShipHeld;                 // true: a finger begins to turn the ship; false: it ends
    Event<const ControlledEntity&> OnAttackOrdered;  // an order to attack this target, or to aim at it first
    Event<std::string_view> OnNews;                  // what the player should read of their ships
    // whether an order has led it out; other ships leave by themselves
    bool HasSentOut(const CombatShipController& ship) const;
private:
    void RotateSelectedShips(const std::function<Vector2(const Ship& ship, const Vector2& from)>& way);
    void Send(const std::function<void(comms::client::Command& command, Ship& ship)>& add);
    void SendIfAny(comms::client::Command& command) const;
    IBattleComms* Comms() const;
    void SetGroupSelected(bool value) const;
    void LeadOut();
    bool LeadsOut(const Vector2& place);
    void NoteSentOut(const Ship& ship);
    void ResponseOnSetting(std::string_view key) const;
    void Speak(std::string_view line, Voice voice = Voice::SPEAKS) const;
    bool IsTarget(const Ship& ship) const;
    const ControlledEntity* BestTarget() const;
    void MarkTargets() const;
    void Keep() const;
    void TakeUp();

    CombatView& mView;
    std::vector<WeakRef<Ship>> mSelectedShips;
    std::vector<WeakRef<Ship>> mLeaving;  // ships that the present retreat has sent out
    std::set<uint32_t> mSentOut;          // all ships that were ever sent out
    // ships and their targets from before the player left the view and came back
    std::map<uint32_t, int> mTargetsBefore;
    double mEdgeToldAt = -1e9;  // when the player was told what an order beyond the edge does
    bool mIsRetreating = false;

    struct ShipOrder {
        WeakRef<Ship> Who;
        std::optional<Vector2> Goal;
        ShipCourse::Way Way;
        int Target;
        ShipCourse::Means Means;
    };
    struct LastMove {
        double Time = -1e9;  // in seconds of the clock
        bool EndedRetreat = false, IsTakenBack = false;
        std::vector<ShipOrder> Ships = {};  // their orders before this move; once it is taken back, those of the move
    };
    static ShipOrder OrderOf(Ship& ship);
    void SwapLastMove();
    LastMove mLastMove;
};

}  // namespace qd
