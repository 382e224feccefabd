#pragma once
#include "Lib/Engine/Event/Process.h"
#include "Platform/Base/Event.h"
#include <deque>

namespace qd {

class BaseFleetController;
class BaseShipController;

// Moves the player's ships between fleets. A ship can move into a free slot, leave its fleet, or change places with
// another ship. Each move is a separate order. If the server refuses one, all ships return to their old slots. The
// owner of this object must dispose it or call `FinishInBackground`. Main thread.
class ShipTransfers : public Disposable {
public:
    static bool CanMove(const BaseShipController* ship);
    // The fleet is in the base, and is neither fighting nor being repaired.
    static bool CanChange(const BaseFleetController* fleet);
    static bool IsTaken(const BaseFleetController& fleet, int slot);
    // -1: the ship isn't in this fleet
    static int SlotOf(const BaseFleetController& fleet, const BaseShipController& ship);
    static Ref<BaseFleetController> FleetOf(const BaseShipController& ship);  // null: the ship is in no fleet

    // Puts the ship into a slot. If another ship is already there, the two change places. If `ship` was in no fleet,
    // the other ship leaves its fleet. Returns false if the ships can't be moved now, or if an earlier move has no
    // answer yet.
    bool Put(const BaseShipController& ship, const BaseFleetController& fleet, int slot);
    bool TakeOut(const BaseShipController& ship);
    bool IsUnderWay() const { return !mSteps.empty(); }
    // False once a message has said that the server doesn't answer. The player can then try again or do something else.
    bool IsAwaited() const { return IsUnderWay() && !mIsNoAnswerShown; }
    bool IsChanging(std::string_view fleetId, int slot) const;
    // Call it when the dialog closes. A ship that has already left its old fleet still moves to the new one.
    void FinishInBackground();
    void Dispose() override;

    Event<bool> OnEnded;  // true: the ships are where the player wanted them
    Event<> OnNoAnswerShown;
private:
    struct Step {
        std::string Fleet, Ship;
        int Slot = 0;
    };
    void Begin();
    void Order();
    void Wait(double seconds);
    void OnFleetChanged();
    void OnDenied(std::string_view id, std::string_view reason);
    void OnNewSession() { End(false); }
    bool ReturnToOldSlots();
    void OnTimeout();
    void HideNoAnswer();
    void End(bool isDone);
    std::deque<Step> mSteps;  // the orders that still have to be done; the first one was already sent
    // The old slots of the ships. If the server refuses a step, the ships return to them in this order.
    std::deque<Step> mOldSlots;
    bool mIsRefused = false, mIsNoAnswerShown = false;
    bool mIsInBackground = false;
    RunningTimer mTimer;
};

}  // namespace qd
