#pragma once
#include "Game/Controllers/ObjectController.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

// Counts down a time of an object. The timer ends with the object. Dialogs read "duration", "cur", "rem" and "elapsed"
// in the child `key` of the object's node. Without a key, these values are in the node itself.
//
//     Countdown mRefund{*this, "refundTimer"};
//     mRefund.Start(30, 0, Call::Make<&Module::OnRefundExpired>(this));
//     mRefund.Start(New<AsteroidProcess>(power), 30, 0, call);        // a timer that writes further values
//     mTimeout.Run(New<ScheduledCall>(call, 30));                     // a timer that writes no values
class Countdown : ObjectMember {
public:
    explicit Countdown(ObjectController& owner, std::string_view key = {}) : ObjectMember(owner), mKey(key) {}
    // `duration` is in seconds, `completed` is the part of it that is already over, from 0 to 1. Replaces the running
    // timer, whose `onComplete` isn't called then. If no time is left, `onComplete` is called in the next frame. An
    // object that is being disposed starts no timer.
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
    void End() { mTimer = nullptr; }  // ends the timer without calling `onComplete`
    void Stop();                      // does the same, and writes zeros into the data tree
    void HoldAt(double elapsed);      // makes the running timer stop after so many seconds
    bool IsRunning() const { return Remaining() > 0; }
    float Remaining() const;  // seconds; 0 when no timer runs
private:
    void OnDisposing() override { End(); }
    Ref<Context> Place() const;
    const std::string mKey;
    RunningTimer mTimer;
};

}  // namespace qd
