#include "Lib/Engine/Event/Process.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Http/Transfer.h"
#include <cmath>

namespace qd {

static const ContextPath DURATION("duration"), CURRENT("cur"), REMAINING("rem"), ELAPSED("elapsed");
static constexpr double SLOW_SECONDS = 10, SLOW_SPEED = 0.98;

// Clears `held` before the call runs. This way it runs only once, even if it restarts the timer.
static void ProcessOnce(Ref<Call>& held) {
    if (Ref<Call> call = std::exchange(held, nullptr)) call->Process();
}

// ---- Process ----

void Process::Init(Ref<Call> onComplete, double duration, double completed) {
    mCall = std::move(onComplete);
    mMaxElapsed = std::numeric_limits<double>::max();
    Reset(duration, completed);
}

void Process::Reset(double duration, double completed, IfComplete ifComplete) {
    mCompleted = completed;
    mDuration = duration;
    mRemaining = (1 - completed) * duration;
    mElapsed = 0;
    if (completed >= 1 && ifComplete == IfComplete::CALL_NOW) OnDone();
}

bool Process::Advance(double seconds) {
    mElapsed = std::min(mElapsed + seconds, mMaxElapsed);
    if (mElapsed < mRemaining) return false;
    mElapsed = mRemaining;
    return true;
}

void Process::OnDone() {
    if (!IsDisposed() && mRemaining <= mElapsed) ProcessOnce(mCall);
}

// ---- ProgressProcess ----

void ProgressProcess::Init(Ref<Call> onComplete, double duration, double completed, Ref<Context> context) {
    mContext = std::move(context);
    Process::Init(std::move(onComplete), duration, completed);
}

void ProgressProcess::Reset(double duration, double completed, IfComplete ifComplete) {
    if (IsDisposed() || (mDisableCompleteAndReset && completed < 1)) return;
    mDisableCompleteAndReset = false;
    Process::Reset(duration, completed, ifComplete);
    if (mContext) mContext->SetItem(DURATION, static_cast<float>(duration));
    if (mContext) UpdateProgress();
}

bool ProgressProcess::OnUpdate(float deltaTime) {
    if (IsDisposed()) return true;
    const bool isRunning = !mPaused || IsTutorialActive();
    float passed = isRunning ? deltaTime : 0;
    if (Remaining() < SLOW_SECONDS) passed *= SLOW_SPEED;
    if (Advance(passed)) {
        if (mDisableCompleteAndReset && mContext) UpdateProgress();
        return true;
    }
    const float step = std::floor(InvInterval * Remaining());
    if (mContext && (InvInterval == 0 || step != mLastRemaining)) {
        mLastRemaining = step;
        UpdateProgress();
    }
    return false;
}

void ProgressProcess::OnDone() {
    if (mDisableCompleteAndReset || IsDisposed()) return;
    if (mContext) UpdateProgress();
    Process::OnDone();
}

void ProgressProcess::Dispose() {
    Process::Dispose();
    mContext = nullptr;
}

void ProgressProcess::UpdateProgress() { WriteProgress(Progress(), Remaining(), Elapsed()); }

void ProgressProcess::WriteProgress(double progress, double remaining, double elapsed) {
    const Ref<Context> context = mContext;  // a copy, since writing a value can lead to the disposal of this timer
    if (!context) return;
    context->SetItem(CURRENT, static_cast<float>(progress));
    context->SetItem(REMAINING, static_cast<float>(remaining));
    context->SetItem(ELAPSED, static_cast<float>(elapsed));
}

void ProgressProcess::WriteDefaultData(Context& context) {
    for (const ContextPath* key : {&DURATION, &CURRENT, &REMAINING, &ELAPSED}) context.SetItem(*key, 0.f);
}

void DiscreteProgressProcess::Init(
    Ref<Call> onComplete, double duration, double completed, Ref<Context> context, int steps) {
    mSteps = steps;
    ProgressProcess::Init(std::move(onComplete), duration, completed, std::move(context));
}

void DiscreteProgressProcess::UpdateProgress() {
    if (Duration() <= 0) return;
    const float progress = std::floor(Progress() * static_cast<float>(mSteps)) / static_cast<float>(mSteps);
    WriteProgress(progress, (1 - progress) * Duration(), progress * Duration());
}

// ---- MultiProgressProcess ----

void MultiProgressProcess::AddProcess(std::string_view stringId, double totalTime, Ref<Call> onComplete) {
    Add(GetProcessIndex(stringId), {std::string(stringId), nullptr, totalTime, std::move(onComplete)});
}

void MultiProgressProcess::AddProcess(const Ref<Context>& processContext, double totalTime, Ref<Call> onComplete) {
    WriteDefaultData(*processContext, totalTime);
    Add(GetProcessIndex(processContext), {{}, processContext, totalTime, std::move(onComplete)});
}

void MultiProgressProcess::Add(int index, Part part) {
    part.EndTime += TimeManager::GetRealTimeSinceStartup();
    if (index < 0) mParts.push_back(std::move(part));
    else mParts[static_cast<size_t>(index)] = std::move(part);
}

int MultiProgressProcess::GetProcessIndex(std::string_view stringId) const {
    auto found = std::ranges::find_if(
        mParts, [&](const Part& part) { return !part.ProcessContext && part.Id == stringId; });
    return found == mParts.end() ? -1 : static_cast<int>(found - mParts.begin());
}

int MultiProgressProcess::GetProcessIndex(const Ref<Context>& processContext) const {
    auto found = std::ranges::find(mParts, processContext, &Part::ProcessContext);
    return found == mParts.end() ? -1 : static_cast<int>(found - mParts.begin());
}

bool MultiProgressProcess::OnUpdate(float deltaTime) {
    if (IsDisposed()) return true;
    mElapsed += deltaTime;
    const double look = std::floor(mElapsed * UpdateInterval);
    if (std::exchange(mPreviousElapsed, look) != look) UpdateProgress();
    return false;
}

void MultiProgressProcess::UpdateProgress() {
    static constexpr Logger log = Log::GetLoggerForClass<MultiProgressProcess>();
    const double now = TimeManager::GetRealTimeSinceStartup();
    const auto isRunning = [this](size_t i) { return i < mParts.size() && !mParts[i].IsOver; };
    for (size_t i = 0; i < mParts.size(); ++i) {
        if (!isRunning(i)) continue;
        if (Ref<Context> context = mParts[i].ProcessContext) WriteDefaultData(*context, mParts[i].EndTime - now);
        // writing the remaining time may have removed or restarted this timer
        if (!isRunning(i) || mParts[i].EndTime > now) continue;
        mParts[i].IsOver = true;
        try {
            ProcessOnce(mParts[i].OnComplete);
        } catch (const std::exception& error) {
            log.Error("A timer's call failed: ", error);
        }
    }
    std::erase_if(mParts, &Part::IsOver);
}

void MultiProgressProcess::Dispose() {
    Disposable::Dispose();
    mParts.clear();
}

void MultiProgressProcess::WriteDefaultData(Context& context, double remainingTime) {
    context.SetItem(REMAINING, static_cast<float>(remainingTime));
}

// ---- Timers that only run a call ----

bool RepeatingProcess::OnUpdate(float deltaTime) {
    if (IsDisposed()) return true;
    mTimer += deltaTime;
    if (mTimer < mDuration) return false;
    mTimer = 0;
    if (mCall) mCall->Process();
    return false;
}

void ScheduledCall::OnDone() {
    if (mTimer <= 0) ProcessOnce(mCall);
}

WebRequestProcess::WebRequestProcess(Ref<HttpTransfer> request, Ref<CallWith<HttpTransfer&>> onCompleted)
    : mRequest(std::move(request)), mOnCompleted(std::move(onCompleted)) {}

WebRequestProcess::~WebRequestProcess() = default;

bool WebRequestProcess::OnUpdate(float) { return IsDisposed() || mRequest->IsDone(); }

void WebRequestProcess::OnDone() {
    if (mRequest && mOnCompleted) mOnCompleted->Process(*mRequest);
}

void WebRequestProcess::Dispose() {
    Disposable::Dispose();
    mRequest = nullptr;
    mOnCompleted = nullptr;
}

}  // namespace qd
