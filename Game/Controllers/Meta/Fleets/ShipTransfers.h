#pragma once
#include "Lib/Engine/Event/Process.h"
#include "Platform/Base/Event.h"
#include <deque>

namespace qd {

class BaseFleetController;
class BaseShipController;

// Moves the player's ships between fleets, one order at a time. A ship can move into a free slot, leave its fleet, or
// change places with another ship. If the server refuses a ship, it returns to its old slot, and so does the ship that
// it should change places with. If no answer comes, a message is shown after ten seconds, and the move is given up
// after a minute. The owner of this object must either dispose it or call `FinishAlone`. Main thread.
class ShipTransfers : public Disposable {
public:
    static bool CanMove(const BaseShipController* ship);
    // the fleet is in the base, and is neither fighting nor in repair
    static bool CanChange(const BaseFleetController* fleet);
    static bool IsTaken(const BaseFleetController& fleet, int slot);
    // -1: the ship isn't in this fleet
    static int SlotOf(const BaseFleetController& fleet, const BaseShipController& ship);
    static Ref<BaseFleetController> FleetOf(const BaseShipController& ship);  // null: the ship belongs to no fleet

    // Puts the ship into a slot. If the slot has another ship, that ship moves to the first ship's old slot, if there
    // is one. Returns false if the ships can't be moved, or if an earlier move isn't answered yet.
    bool Put(const BaseShipController& ship, const BaseFleetController& fleet, int slot);
    bool TakeOut(const BaseShipController& ship);
    bool IsUnderWay() const { return !mSteps.empty(); }
    // False once a message has said that the server doesn't answer. The player may then try again, or order something
    // else.
    bool IsAwaited() const { return IsUnderWay() && !mIsNoAnswerShown; }
    bool IsChanging(std::string_view fleetId, int slot) const;
    // Called when the dialog closes. A ship that has left one fleet still moves into the other one.
    void FinishAlone();
    void Dispose() override;

    Event<bool> OnEnded;  // true if the ships are now where the player wanted them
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
    bool GoHome();
    void OnTimeout();
    void HideNoAnswer();
    void End(bool isDone);
    std::deque<Step> mSteps;  // the orders that aren't done yet; the first one has been sent
    std::deque<Step> mHomes;  // the old slots of the ships; the slot of the ship that moves last comes first
    bool mIsRefused = false, mIsNoAnswerShown = false;
    bool mIsAlone = false;
    RunningTimer mTimer;
};

}  // namespace qd
