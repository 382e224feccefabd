// Timers. Register a timer with the `Scheduler` to start it. It runs until it has finished or is disposed. Main thread.
#pragma once
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Slot.h"
#include <limits>

namespace qd {

class HttpTransfer;

// Base class of timers that run a call. The timer ends early if the target of the call is disposed.
class CallingTimer : public Disposable, public ISchedule {
public:
    bool IsDisposed() const override {
        return Disposable::IsDisposed() || (mCall && mCall->IsCallbackTargetDisposed());
    }
    void Dispose() override {
        Disposable::Dispose();
        mCall = nullptr;
    }
protected:
    explicit CallingTimer(Ref<Call> call = nullptr) : mCall(std::move(call)) {}
    Ref<Call> mCall;
};

// Runs its call after a duration. Part of that time may have passed already. If the timer is unregistered before the
// end, the call doesn't run.
class Process : public CallingTimer {
public:
    enum class IfComplete { WAIT, CALL_NOW };

    void Init(Ref<Call> onComplete, double duration, double completed);
    virtual void Reset(double duration, double completed, IfComplete ifComplete = IfComplete::WAIT);
    // the timer stands still once this much time has passed
    void SetMaxElapsed(double seconds) { mMaxElapsed = seconds; }

    float Progress() const { return static_cast<float>(mDuration > 0 ? 1 - (mRemaining - mElapsed) / mDuration : 1); }
    float Remaining() const { return static_cast<float>(mRemaining - mElapsed); }
    float Elapsed() const { return static_cast<float>(mElapsed + mCompleted * mDuration); }
    float Duration() const { return static_cast<float>(mDuration); }

    bool OnUpdate(float deltaTime) override { return IsDisposed() || Advance(deltaTime); }
    void OnDone() override;

    float InvInterval = 1;  // how many times per second `ProgressProcess` writes its progress; 0: in each frame
protected:
    bool Advance(double seconds);  // true when the duration is over
private:
    double mCompleted = 0;  // the part of the duration that had passed at the start, from 0 to 1
    double mDuration = 0;
    double mRemaining = 0;  // how long this timer runs: the duration, without the part that had passed at the start
    // A float would be too inaccurate to add up short frames for hours.
    double mElapsed = 0;
    double mMaxElapsed = std::numeric_limits<double>::max();
};

// A timer that writes its progress into a container of the data tree: "duration", "cur" (from 0 to 1), "rem" (the
// remaining seconds) and "elapsed". It slows down slightly in the last ten seconds, so the server finishes first.
class ProgressProcess : public Process {
public:
    inline static Slot<bool()> IsTutorialActive;  // during a tutorial, paused timers keep running

    void Init(Ref<Call> onComplete, double duration, double completed, Ref<Context> context);
    void Reset(double duration, double completed, IfComplete ifComplete = IfComplete::WAIT) override;
    virtual void UpdateProgress();  // writes all values except "duration"
    void UpdateContext(Ref<Context> context) { mContext = std::move(context); }
    void Pause(bool pause) { mPaused = pause; }
    bool IsPaused() const { return mPaused; }
    // If `disabled` is true, the call doesn't run at the end, and `Reset` is ignored if its `completed` is below 1. A
    // `Reset` with a `completed` of 1 turns this off.
    void DisableCompleteAndReset(bool disabled) { mDisableCompleteAndReset = disabled; }

    bool OnUpdate(float deltaTime) override;
    void OnDone() override;
    void Dispose() override;

    static void WriteDefaultData(Context& context);  // writes zeros, for when no timer is running
protected:
    const Ref<Context>& GetContext() const { return mContext; }
    void WriteProgress(double progress, double remaining, double elapsed);
private:
    Ref<Context> mContext;
    bool mDisableCompleteAndReset = false;
    bool mPaused = false;
    float mLastRemaining = -0.666f;  // what was last written; negative before the first time
};
class SecondsProgressProcess : public ProgressProcess {};

// Writes its progress in whole steps.
class DiscreteProgressProcess : public ProgressProcess {
public:
    void Init(Ref<Call> onComplete, double duration, double completed, Ref<Context> context, int steps);
    void UpdateProgress() override;
private:
    int mSteps = 100;
};

// Several timers that are checked once a second. Each is identified by a text or by a container of the data tree, into
// which its remaining seconds are written as "rem".
class MultiProgressProcess : public Disposable, public ISchedule {
public:
    void Init() { mParts.clear(); }
    // If there is already a timer with this id or container, it is restarted with the new time and call.
    void AddProcess(std::string_view stringId, double totalTime, Ref<Call> onComplete);
    void AddProcess(const Ref<Context>& processContext, double totalTime, Ref<Call> onComplete);
    int GetProcessIndex(std::string_view stringId) const;  // -1 if there is none
    int GetProcessIndex(const Ref<Context>& processContext) const;
    void RemoveProcess(std::string_view stringId) { Remove(GetProcessIndex(stringId)); }  // the call doesn't run
    void RemoveProcess(const Ref<Context>& processContext) { Remove(GetProcessIndex(processContext)); }

    bool OnUpdate(float deltaTime) override;
    void OnDone() override {}
    void Dispose() override;

    static void WriteDefaultData(Context& context, double remainingTime);

    float UpdateInterval = 1;  // how many times per second the timers are checked
private:
    struct Part {
        std::string Id;
        Ref<Context> ProcessContext;
        double EndTime = 0;  // in seconds since the client was started
        Ref<Call> OnComplete;
        bool IsOver = false;
    };
    void Add(int index, Part part);
    void Remove(int index) {
        if (index >= 0) mParts[static_cast<size_t>(index)].IsOver = true;
    }
    void UpdateProgress();
    std::vector<Part> mParts;
    double mElapsed = 0;
    double mPreviousElapsed = 0;  // the number of intervals that had passed at the last update
};

// Runs its call at regular intervals until it is unregistered.
class RepeatingProcess : public CallingTimer {
public:
    RepeatingProcess(Ref<Call> onInterval, double duration)
        : CallingTimer(std::move(onInterval)), mDuration(duration) {}
    void Reset(double duration) {
        mTimer = 0;
        mDuration = duration;
    }
    bool OnUpdate(float deltaTime) override;
    void OnDone() override {}
private:
    double mDuration;
    double mTimer = 0;
};

class ScheduledCall : public CallingTimer {
public:
    ScheduledCall(Ref<Call> onComplete, double duration) : CallingTimer(std::move(onComplete)), mTimer(duration) {}
    bool OnUpdate(float deltaTime) override { return IsDisposed() || (mTimer -= deltaTime) <= 0; }
    void OnDone() override;
private:
    double mTimer;
};

// Runs its call once, when a web request has succeeded or failed, or when this timer is unregistered.
class WebRequestProcess : public Disposable, public ISchedule {
public:
    WebRequestProcess(Ref<HttpTransfer> request, Ref<CallWith<HttpTransfer&>> onCompleted);
    ~WebRequestProcess() override;
    const Ref<HttpTransfer>& Request() const { return mRequest; }
    bool OnUpdate(float deltaTime) override;
    void OnDone() override;
    void Dispose() override;
private:
    Ref<HttpTransfer> mRequest;
    Ref<CallWith<HttpTransfer&>> mOnCompleted;
};

// A member variable for a timer. The timer ends when its owner is destroyed, or when another timer or null is assigned.
//     RunningTimer mWaitTimer;
//     mWaitTimer = New<AnswerTimeout>(Call::Make<&Shop::GiveUp>(this), 10);
//     mWaitTimer = nullptr;  // the answer has arrived
class RunningTimer {
public:
    RunningTimer(std::nullptr_t = nullptr) {}
    template <class T> RunningTimer(const Ref<T>& timer) : mTimer(timer) { Scheduler::Inst().Register(timer); }
    RunningTimer(RunningTimer&&) = default;
    ~RunningTimer() {
        if (const Ref<Disposable> timer = mTimer.Hold()) timer->Dispose();
    }
    RunningTimer& operator=(RunningTimer other) noexcept {
        std::swap(mTimer, other.mTimer);
        return *this;
    }
    explicit operator bool() const { return Disposable::IsAlive(Get()); }
    Disposable* Get() const { return mTimer.Get(); }
private:
    WeakRef<Disposable> mTimer;  // a `Ref` could keep the owner alive, since the timer's call may refer to it
};

}  // namespace qd
