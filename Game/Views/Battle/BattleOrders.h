#pragma once
#include "Game/Entity/Combat/ShipOrderLine.h"
#include "Game/Views/Battle/TutorialBattleRestrictions.h"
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

// Which ships the player has selected in a battle, and the orders that the player gives them, by touches
// (`BattleGestures`) or by the HUD. An order is shown and heard at once, but ships only move when the server has
// answered.
class BattleOrders : public Disposable {
public:
    explicit BattleOrders(CombatView& view);
    void Dispose() override;
    void Update();
    TutorialBattleRestrictions Rules;

    // ---- Selecting ships ----

    enum class Voice { SPEAKS, SILENT };
    enum class By { PLAYER, SCRIPT };
    // The last ship in the list is the primary one, for which the view shows how far its weapons reach.
    const std::vector<WeakRef<Ship>>& SelectedShips() const { return mSelectedShips; }
    bool IsShipSelected(const Ship& ship) const;
    bool CanOrder(const Ship& ship) const;  // whether the ship is the player's own and still in the battle
    void SelectShip(Ship& ship, bool select, Voice voice = Voice::SPEAKS, By by = By::PLAYER);
    void SelectOnlyThisShip(Ship& ship);
    // selects ships as a group, which can fly at the speed of its slowest ship
    void SelectGroup(std::span<Ship* const> ships);
    void SelectAllShips();
    void SelectAllShipsOfType(std::string_view category);
    void UnselectAllShips(const Ship* except = nullptr);
    void ToggleSelectAll() { AreAllShipsSelected() ? UnselectAllShips() : SelectAllShips(); }
    bool AreAllShipsSelected() const;
    bool IsWatched(const Ship& ship) const;  // whether the ship is the player's own, or a target of the selected ships
    Event<Ship&, bool> OnShipSelected;       // false: the ship is no longer selected

    // ---- Orders to the selected ships. Places are positions on the display, targets are ships and buildings ----

    // The ships keep their formation. They only leave the battle if the player repeats an order to a place beyond its
    // edge.
    void MoveSelectedShipsToLocation(const Vector2& place, bool strafe = false);
    // If the last order was a move and was given since `time`, takes it back: the ships return to the orders that they
    // had before.
    bool TakeBackMoveSince(double time);
    void GiveMoveAgain();  // repeats the move that was taken back, unless another order was given since
    void RotateSelectedShipsToFacePoint(const Vector2& point) {
        RotateSelectedShips([=](const Ship&, const Vector2& from) { return point - from; });
    }
    void RotateSelectedShipsAlong(const Vector2& way) {
        RotateSelectedShips([=](const Ship&, const Vector2&) { return way; });
    }
    void SelectedShipsAttackTarget(const ControlledEntity& target);
    // Makes `target` the first choice of all weapons that reach it. If it is their first choice already, the weapons
    // choose their targets by themselves again.
    void SelectedShipsSetPrimaryTarget(const ControlledEntity& target);
    bool AreAimedAt(const ControlledEntity& target) const;
    void CancelActionsOnSelectedShips();
    void FocusFire();  // all ships attack one enemy; when called again, they choose their targets by themselves
    bool IsFocused() const;

    // ---- Orders to all of the player's ships ----

    // Sends all ships out of the battle's circle, also those that are still flying in. Any other order ends the
    // retreat.
    void Retreat();
    bool IsRetreating() const { return mIsRetreating; }
    bool CanRetreat() const;
    // Returns false if there is no connection to the server.
    bool PutInGroups(std::span<const std::pair<CombatShipController*, int>> groups);
    void ToggleAIMode();      // switches whether ships without an order fight by themselves
    void ShowAIMode() const;  // shows in the HUD whether ships without an order fight by themselves
    void ToggleSpawnShipMode();
    bool LaunchesCraft() const;
    // restores two settings from the player's last battle: whether ships fight by themselves, and whether they launch
    // craft
    void BeginModes();
    // If the player's ships were attacking the lost ship, one of them reports the loss by voice.
    void OnShipLost(const Ship& lost) const;
    // Handles a key for a group of ships or for an ability. Set by `CombatCardManager`.
    Slot<bool(ACTION_TYPE action)> OnGroupAction;
    Event<const Vector2&> OnTouched;  // a finger touches the battle here; the HUD marks the place
    Event<Ship&, bool> OnShipHeld;    // true: a finger begins to turn the ship; false: the turn is over
    // the player has ordered ships to attack this target, or to prefer it
    Event<const ControlledEntity&> OnAttackOrdered;
    Event<std::string_view> OnNews;  // a text about the ships for the player
    // Whether the player has ordered this ship to leave the battle. Ships can also flee by themselves.
    bool HasSentOut(const CombatShipController& ship) const;
private:
    void RotateSelectedShips(const std::function<Vector2(const Ship& ship, const Vector2& from)>& way);
    void Send(const std::function<void(comms::client::Command& command, Ship& ship)>& add);
    void SendIfAny(comms::client::Command& command) const;
    IBattleComms* Comms() const;
    void SetGroupSelected(bool value) const;
    Vector2 MiddleOfEnemies() const;
    void SendOut();
    bool MakesShipsLeave(const Vector2& place);
    void NoteSentOut(const Ship& ship);
    void ResponseOnSetting(std::string_view key) const;
    void Speak(std::string_view line, Voice voice = Voice::SPEAKS) const;
    bool IsTarget(const Ship& ship) const;
    const ControlledEntity* BestTarget() const;
    void MarkTargets() const;
    void Keep() const;
    void RestoreTargets();

    CombatView& mView;
    std::vector<WeakRef<Ship>> mSelectedShips;
    std::vector<WeakRef<Ship>> mLeaving;  // ships that leave the battle because of the present retreat
    std::set<uint32_t> mSentOut;          // all ships that were ever ordered to leave the battle
    // The targets that the ships had when the player left this view: the numbers of the ships, and of their targets.
    // The ships get these targets again when the player comes back.
    std::map<uint32_t, int> mTargetsToRestore;
    double mEdgeToldAt = -1e9;  // when the player was told that a second order beyond the edge makes ships leave
    bool mIsRetreating = false;

    struct ShipOrder {
        WeakRef<Ship> Who;
        std::optional<Vector2> Goal;
        ShipOrderLine::Way Way;
        int Target;
        ShipOrderLine::Means Means;
    };
    struct LastMove {
        double Time = -1e9;  // in seconds of the clock
        bool EndedRetreat = false, IsTakenBack = false;
        // The orders that the ships had before this move. After the move was taken back, these are the orders of the
        // move itself.
        std::vector<ShipOrder> Ships = {};
    };
    static ShipOrder OrderOf(Ship& ship);
    void SwapLastMove();
    LastMove mLastMove;
};

}  // namespace qd
