#pragma once
#include "Lib/Engine/Event/Process.h"
#include "Platform/Base/Event.h"
#include <deque>

namespace qd {

class BaseFleetController;
class BaseShipController;

// Moves the player's ships between fleets, one order at a time: a ship goes into a free slot, out of its fleet, or
// swaps with another. A ship that the server refuses returns to its old slot, and so does the one that has swapped with
// it. Without an answer the player is told after ten seconds, and the move is given up after a minute. Whoever holds
// this disposes it or calls `FinishAlone`. Main thread.
class ShipMoves : public Disposable {
public:
    static bool CanMove(const BaseShipController* ship);
    static bool CanChange(const BaseFleetController* fleet);  // it is at home, and nobody works on it
    static bool IsTaken(const BaseFleetController& fleet, int slot);
    static int SlotOf(const BaseFleetController& fleet, const BaseShipController& ship);  // -1: it isn't there
    static Ref<BaseFleetController> FleetOf(const BaseShipController& ship);              // null: it is in none

    // Puts the ship into a slot. If another ship stands there, it moves to the slot that the first one leaves, if there
    // is one. False when something is in the way, or another move isn't over yet.
    bool Put(const BaseShipController& ship, const BaseFleetController& fleet, int slot);
    bool TakeOut(const BaseShipController& ship);
    bool IsUnderWay() const { return !mSteps.empty(); }
    // False once the player was told that there is no answer. They may then try again, or order something else.
    bool IsAwaited() const { return IsUnderWay() && !mIsNoAnswerShown; }
    bool IsChanging(std::string_view fleetId, int slot) const;
    // called when the dialog closes: a ship that has left one fleet still arrives in the other
    void FinishAlone();
    void Dispose() override;

    Event<bool> OnEnded;  // true if the ships are where the player wanted them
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
    std::deque<Step> mSteps;  // the first one was sent
    std::deque<Step> mHomes;  // the old slots of the ships, that of the ship that moves last comes first
    bool mIsRefused = false, mIsNoAnswerShown = false;
    bool mIsAlone = false;
    RunningTimer mTimer;
};

}  // namespace qd
