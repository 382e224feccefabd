#include "Game/Controllers/Base/RateGameController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/Event/Scheduler.h"

namespace qd {

const LineTable<RateGameController> RateGameController::EVENTS(
    {
        {decltype(EVENTS)::On<&RateGameController::StartTimerEvent>("rgp")},  // "v,ID,rgp,SECONDS,CODE"
    },
    2);

void RateGameController::Dispose() {
    EndTimers();
    BaseObjectController::Dispose();
}

void RateGameController::EndTimers() {
    for (auto& [code, timer] : std::exchange(mActiveTimers, {})) {
        Ref<ScheduledCall> ended = timer;
        Scheduler::Inst().SafeUnregisterAndDispose(ended);
    }
}

bool RateGameController::DispatchEvent(Tokens line) {
    return (!mHasTriggered && EVENTS.Dispatch(*this, line)) || BaseObjectController::DispatchEvent(line);
}

void RateGameController::StartTimerEvent(LineSubject, float delay, Text responseCode) {
    const std::string code(responseCode);
    Scheduler::Inst().SafeUnregisterAndDispose(mActiveTimers[code]);
    mActiveTimers.erase(code);
    if (delay <= 0) return TriggerRateGame(code);
    const auto timer = New<ScheduledCall>(Call::Make<&RateGameController::TriggerRateGame>(this, code), delay);
    mActiveTimers[code] = timer;
    Scheduler::Inst().Register(timer);
}

void RateGameController::TriggerRateGame(Text responseCode) {
    if (mHasTriggered || OnTriggerRateGame.IsEmpty()) return;  // another one may come while somebody listens
    mHasTriggered = true;
    const std::string code(responseCode);
    EndTimers();
    OnTriggerRateGame.Raise(code);
}

void RateGameController::MarkEventRead(Text responseCode) const { Comms()->MarkRead(Id(), responseCode); }

void RateGameController::MarkComplete() const { Comms()->Cancel(Id()); }

}  // namespace qd
