#pragma once
#include "Game/Controllers/ObjectController.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

// A countdown that belongs to an object, and ends when the object is disposed. It writes the elapsed and the remaining
// time into the object's data, or into the part of this data that `key` names. Dialogs can show them from there.
//
//     Countdown mRefund{*this, "refundTimer"};
//     mRefund.Start(30, 0, Call::Make<&Module::OnRefundExpired>(this));
//
// `Run` starts a timer that writes no values.
class Countdown : ObjectMember {
public:
    explicit Countdown(ObjectController& owner, std::string_view key = {}) : ObjectMember(owner), mKey(key) {}
    // `duration` is in seconds. `completed` is the part of it that is already over, from 0 to 1. Replaces a running
    // timer without calling its `onComplete`. If no time is left, `onComplete` is called in the next frame.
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
    void End() { mTimer = nullptr; }  // ends without calling `onComplete`
    void Stop();                      // also writes zeros into the data tree
    void HoldAt(double elapsed);      // stops the running timer once `elapsed` seconds are over
    bool IsRunning() const { return Remaining() > 0; }
    float Remaining() const;  // seconds; 0: no timer runs
private:
    void OnDisposing() override { End(); }
    Ref<Context> Place() const;
    const std::string mKey;
    RunningTimer mTimer;
};

}  // namespace qd
