#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"
#include <limits>

namespace qd {

// Runs steps one after another, such as those of the game's start. A step ends when `Finish` is called with its name;
// calls with another name are ignored. If a step takes too long, the sequence stops. Main thread.
class StartSequence : public Disposable {
public:
    struct Step {
        std::string_view Name;
        double Limit;  // seconds; 0: no limit
        Ref<Call> Begin;
    };
    explicit StartSequence(std::vector<Step> steps) : mSteps(std::move(steps)) {}
    // Begins with the step `from`, or with the first one if it is empty, after `delay` seconds.
    void Start(std::string_view from = {}, double delay = 0);
    void Finish(std::string_view name);
    void Stop() { mCurrent = mSteps.size(); }  // a later `Finish` of the current step has no effect
    void Update();
    void Dispose() override {
        Disposable::Dispose();
        mSteps.clear();  // the steps refer to the owner of this sequence, which could otherwise never be deleted
    }
    bool IsRunning() const { return mCurrent < mSteps.size(); }
    std::string_view Current() const { return mCurrent < mSteps.size() ? mSteps[mCurrent].Name : std::string_view(); }

    Event<std::string_view> OnTimedOut;  // the value is the name of the step; the sequence has stopped
private:
    static constexpr Logger log = Log::GetLoggerForClass<StartSequence>();
    void BeginStep();
    std::vector<Step> mSteps;
    size_t mCurrent = std::numeric_limits<size_t>::max();
    double mStepStart = 0, mLastUpdate = 0, mWaited = 0;
    bool mHasBegun = false;  // true once the delay of the current step is over
};

}  // namespace qd
