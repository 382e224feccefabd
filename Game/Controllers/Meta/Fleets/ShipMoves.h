#pragma once
#include "Lib/Engine/Event/Process.h"
#include "Platform/Base/Event.h"
#include <deque>

namespace qd {

class BaseFleetController;
class BaseShipController;

// The player's ships change their places in fleets, one order at a time: into a free place, out of a fleet, or two
// change places. It remembers which ship goes where, whatever is chosen meanwhile, and gives up when the server refuses
// or doesn't answer for a minute, of which the player reads after ten seconds; a ship that is refused elsewhere goes
// back to its old place, and so does the one that has changed places with it. Whoever holds it disposes it, or lets it
// finish alone. Main thread.
class ShipMoves : public Disposable {
public:
    static bool CanMove(const BaseShipController* ship);      // asking has no effects
    static bool CanChange(const BaseFleetController* fleet);  // it is at home, and nobody works on it
    static bool IsTaken(const BaseFleetController& fleet, int slot);
    static int SlotOf(const BaseFleetController& fleet, const BaseShipController& ship);  // -1: it isn't there
    static Ref<BaseFleetController> FleetOf(const BaseShipController& ship);              // null: it is in none

    // False when something is in the way, or another move isn't over yet. The ship that stands there takes its place,
    // if it had one.
    bool Put(const BaseShipController& ship, const BaseFleetController& fleet, int slot);
    bool TakeOut(const BaseShipController& ship);
    bool IsUnderWay() const { return !mSteps.empty(); }
    // Who has read that nobody answers may try again, or wish for something else.
    bool IsAwaited() const { return IsUnderWay() && !mIsSilenceTold; }
    bool IsChanging(std::string_view fleetId, int slot) const;
    void FinishAlone();  // its dialog closes: a ship that has left one fleet still arrives in the other
    void Dispose() override;

    Event<bool> OnEnded;  // true: all is as the player wanted
    Event<> OnSilenceTold;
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
    void OnSilence();
    void EndSilence();
    void End(bool isDone);
    std::deque<Step> mSteps;  // the first one is ordered
    std::deque<Step> mHomes;  // which the ships leave for other places, the last one first
    bool mIsRefused = false, mIsSilenceTold = false;
    bool mIsAlone = false;
    RunningTimer mTimer;
};

}  // namespace qd
