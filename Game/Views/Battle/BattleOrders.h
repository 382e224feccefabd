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

// Which ships the player has chosen in a battle, and what they order them: by fingers (`BattleGestures`) or by the
// battle's display. All is seen and heard at once; the server's answer only moves the ships.
class BattleOrders : public Disposable {
public:
    explicit BattleOrders(CombatView& view);
    void Dispose() override;
    void Update();  // once a frame
    BattleRules Rules;

    // ---- Choosing ----

    enum class Voice { SPEAKS, SILENT };
    enum class By { PLAYER, SCRIPT };
    // the last one is the primary one
    const std::vector<WeakRef<Ship>>& SelectedShips() const { return mSelectedShips; }
    bool IsShipSelected(const Ship& ship) const;
    bool CanLead(const Ship& ship) const;  // the player's own, while it is there
    void SelectShip(Ship& ship, bool select, Voice voice = Voice::SPEAKS, By by = By::PLAYER);
    void SelectOnlyThisShip(Ship& ship);
    void SelectGroup(std::span<Ship* const> ships);  // they keep together, if the player wants that
    void SelectAllShips();                           // of the player
    void SelectAllShipsOfType(std::string_view category);
    void UnselectAllShips(const Ship* except = nullptr);
    void ToggleSelectAll() { AreAllShipsSelected() ? UnselectAllShips() : SelectAllShips(); }
    bool AreAllShipsSelected() const;
    bool IsWatched(const Ship& ship) const;  // the player's own, or what the chosen ones attack
    Event<Ship&, bool> OnShipSelected;       // or no longer

    // ---- Orders to all that are chosen: places are those of the display, targets are ships and buildings ----

    // They keep their formation, and stay in the battle: an order beyond its edge leads them out when it is repeated.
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
    // For all guns that reach it; when it is the target already, they choose for themselves again.
    void SelectedShipsSetPrimaryTarget(const ControlledEntity& target);
    bool AreAimedAt(const ControlledEntity& target) const;  // all that are chosen
    void CancelActionsOnSelectedShips();
    void FocusFire();  // all attack one of the enemies; again: they choose themselves
    bool IsFocused() const;

    // ---- Orders to all of the player's ships ----

    // Out of the battle's circle; who still arrives follows. Any other order ends it.
    void Retreat();
    bool IsRetreating() const { return mIsRetreating; }
    bool CanRetreat() const;
    bool PutInGroups(std::span<const std::pair<CombatShipController*, int>> groups);  // false: not connected
    void ToggleAIMode();      // ships without an order fight by themselves
    void ShowAIMode() const;  // in "dialog.combathud"
    void ToggleSpawnShipMode();
    bool LaunchesCraft() const;
    void BeginModes();                                        // as the player has left them in their last battle
    void OnShipLost(const Ship& lost) const;                  // one of those who have attacked it says so
    Slot<bool(ACTION_TYPE action)> OnGroupAction;             // keys for groups and abilities: the cards know them
    Event<const Vector2&> OnTouched;                          // a finger has given an order there, or begins one
    Event<Ship&, bool> OnShipHeld;                            // a finger begins to turn it, or no longer does
    Event<const ControlledEntity&> OnAttackOrdered;           // on it, or to aim at it first
    Event<std::string_view> OnNews;                           // what the player should read of their ships
    bool HasSentOut(const CombatShipController& ship) const;  // by an order; other ships leave by themselves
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
    std::vector<WeakRef<Ship>> mLeaving;     // ships that the present retreat has sent out
    std::set<uint32_t> mSentOut;             // all ships that were ever sent out
    std::map<uint32_t, int> mTargetsBefore;  // by ship, from before the player left the view and came back
    double mEdgeToldAt = -1e9;               // in seconds of the clock: an order beyond it has been explained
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
        std::vector<ShipOrder> Ships = {};  // what they did before; once it is taken back, what it had told them
    };
    static ShipOrder OrderOf(Ship& ship);
    void SwapLastMove();
    LastMove mLastMove;
};

}  // namespace qd
