#include "Game/Session/StartSequence.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

namespace qd {

void StartSequence::Start(std::string_view from, double delay) {
    mCurrent = from.empty() ? 0 : static_cast<size_t>(std::ranges::find(mSteps, from, &Step::Name) - mSteps.begin());
    mStepStart = Clock::Seconds() + delay;
    mHasBegun = false;
    if (delay <= 0) BeginStep();
}

void StartSequence::BeginStep() {
    mStepStart = mLastUpdate = Clock::Seconds();
    mWaited = 0;
    mHasBegun = true;
    if (mCurrent < mSteps.size()) Ref(mSteps[mCurrent].Begin)->Process();
}

void StartSequence::Finish(std::string_view name) {
    if (name != Current() || !mHasBegun || IsDisposed()) return;
    log.Info(fmt::format("{:<12}{:6.2f} s", name, Clock::Seconds() - mStepStart));
    ++mCurrent;
    BeginStep();
}

void StartSequence::Update() {
    if (IsRunning() && !mHasBegun && Clock::Seconds() >= mStepStart) return BeginStep();
    // A frame counts as one second at most, as the game may have stopped while the page of a login covered it.
    const double now = Clock::Seconds();
    mWaited += std::min(now - std::exchange(mLastUpdate, now), 1.0);
    if (mCurrent >= mSteps.size() || mSteps[mCurrent].Limit <= 0 || mWaited < mSteps[mCurrent].Limit) return;
    const std::string_view name = Current();
    log.Error("There is no end to \"", name, "\"");
    Stop();
    OnTimedOut.Raise(name);
}

}  // namespace qd
