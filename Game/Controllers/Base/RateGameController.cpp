#include "Game/Controllers/Base/RateGameController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"

namespace qd {

const LineTable<RateGameController> RateGameController::EVENTS(
    {
        // asks the player to rate the game, after so many seconds
        {decltype(EVENTS)::On<&RateGameController::StartTimerEvent>("rgp")},
    },
    2);

bool RateGameController::DispatchEvent(Tokens line) {
    return (!mHasTriggered && EVENTS.Dispatch(*this, line)) || BaseObjectController::DispatchEvent(line);
}

void RateGameController::StartTimerEvent(LineSubject, float delay, Text responseCode) {
    const std::string code(responseCode);
    mActiveTimers.erase(code);
    if (delay <= 0) return TriggerRateGame(code);
    mActiveTimers[code] = New<ScheduledCall>(Call::Make<&RateGameController::TriggerRateGame>(this, code), delay);
}

void RateGameController::TriggerRateGame(Text responseCode) {
    // If nothing handles the event, the player isn't asked. A later request can then still ask.
    if (mHasTriggered || OnTriggerRateGame.IsEmpty()) return;
    mHasTriggered = true;
    const std::string code(responseCode);
    mActiveTimers.clear();
    OnTriggerRateGame.Raise(code);
}

void RateGameController::MarkEventRead(Text responseCode) const { Comms()->MarkRead(Id(), responseCode); }

void RateGameController::MarkComplete() const { Comms()->Cancel(Id()); }

}  // namespace qd
