#include "Game/Controllers/Countdown.h"
#include "Lib/Engine/Event/Scheduler.h"

namespace qd {

Ref<Context> Countdown::Place() const {
    Context* node = IsEnding() ? nullptr : mOwner.CurrentContext();
    return node && !mKey.empty() ? node->Get(mKey) : Ref<Context>(node);
}

void Countdown::Run(Ref<ISchedule> timer, Ref<Disposable> owned) {
    End();
    if (IsEnding()) return owned->Dispose();
    mTimer = std::move(timer);
    mOwned = std::move(owned);
    Scheduler::Inst().Register(mTimer);
}

void Countdown::Stop() {
    End();
    if (const Ref<Context> place = Place()) ProgressProcess::WriteDefaultData(*place);
}

void Countdown::End() {
    if (!mTimer) return;
    Scheduler::Inst().Unregister(std::exchange(mTimer, nullptr));
    SafeDispose(mOwned);
}

void Countdown::HoldAt(double elapsed) {
    if (auto* process = dynamic_cast<Process*>(mOwned.Get())) process->SetMaxElapsed(elapsed);
}

float Countdown::Remaining() const {
    const auto* process = dynamic_cast<const Process*>(mOwned.Get());
    return process ? process->Remaining() : 0;
}

}  // namespace qd
