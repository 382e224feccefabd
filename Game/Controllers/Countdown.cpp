#include "Game/Controllers/Countdown.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/Event/Scheduler.h"

namespace qd {

class Countdown::Timer : public ProgressProcess {
public:
    void OnDone() override {
        ProgressProcess::OnDone();
        Dispose();
    }
    void End() {
        if (IsDisposed()) return;
        Scheduler::Inst().Unregister(Ref<ISchedule>(this));
        Dispose();
    }
};

void Countdown::Start(double duration, double completed, Ref<Call> onComplete) {
    End();
    if (!mOwner.CurrentContext()) return;
    const Ref<Timer> timer = New<Timer>();
    mTimer = timer;
    mOwner.OnDisposing.Add<&Timer::End>(timer.Get());
    completed = duration > 0 ? std::clamp(completed, 0.0, 1.0) : 1;
    timer->Init(std::move(onComplete), duration, completed, mOwner.CurrentContext()->Get(mKey));
    if (completed < 1) Scheduler::Inst().Register(timer);
    else timer->OnDone();
}
void Countdown::Stop() {
    End();
    if (mOwner.CurrentContext()) ProgressProcess::WriteDefaultData(*mOwner.CurrentContext()->Get(mKey));
}
void Countdown::End() {
    if (const Ref<Timer> timer = std::exchange(mTimer, nullptr)) timer->End();
}
float Countdown::Remaining() const { return mTimer && !mTimer->IsDisposed() ? mTimer->Remaining() : 0; }

}  // namespace qd
