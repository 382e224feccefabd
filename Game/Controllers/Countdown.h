#pragma once
#include "Game/Controllers/ObjectController.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

// Time of an object that runs out, by a timer that ends with the object. Dialogs read "duration", "cur", "rem" and
// "elapsed" in a child of the object's node, or in the node itself if it has no key.
//
//     Countdown mRefund{*this, "refundTimer"};
//     mRefund.Start(30, 0, Call::Make<&Module::OnRefundExpired>(this));
//     mRefund.Start(New<AsteroidProcess>(power), 30, 0, call);        // a timer that shows more
//     mTimeout.Run(New<ScheduledCall>(call, 30));                     // one that shows nothing
class Countdown : ObjectMember {
public:
    explicit Countdown(ObjectController& owner, std::string_view key = {}) : ObjectMember(owner), mKey(key) {}
    // Seconds, and the part that is over already. In place of the one that runs, which doesn't call any more; one
    // without time left calls in the next frame. An object that is ending starts none.
    void Start(double duration, double completed, Ref<Call> onComplete) {
        Start(New<ProgressProcess>(), duration, completed, std::move(onComplete));
    }
    template <std::derived_from<ProgressProcess> T> void Start(
        const Ref<T>& timer, double duration, double completed, Ref<Call> onComplete) {
        End();
        const Ref<Context> place = Place();
        if (!place) return timer->Dispose();
        timer->Init(std::move(onComplete), duration, duration > 0 ? std::clamp(completed, 0.0, 1.0) : 1, place);
        Run(timer);
    }
    template <class T> void Run(const Ref<T>& timer) {
        if (!IsEnding()) mTimer = timer;
    }
    void End() { mTimer = nullptr; }  // doesn't call
    void Stop();                      // the same, and leaves zeros in the tree
    void HoldAt(double elapsed);      // the one that runs gets no further, until the next one
    bool IsRunning() const { return Remaining() > 0; }
    float Remaining() const;  // seconds; 0 when none runs
private:
    void OnDisposing() override { End(); }
    Ref<Context> Place() const;
    const std::string mKey;
    RunningTimer mTimer;
};

}  // namespace qd
