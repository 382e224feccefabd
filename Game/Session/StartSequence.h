#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"
#include <limits>

namespace qd {

// Steps that follow each other, such as those of a start. A step is over when somebody says so by its name; what comes
// too late or twice is ignored. One that takes too long ends the sequence. Main thread.
class StartSequence : public Disposable {
public:
    struct Step {
        std::string_view Name;
        double Limit;  // seconds; 0: any time
        Ref<Call> Begin;
    };
    explicit StartSequence(std::vector<Step> steps) : mSteps(std::move(steps)) {}
    // Begins with the step `from`, or with the first one, after `delay` seconds.
    void Start(std::string_view from = {}, double delay = 0);
    void Finish(std::string_view name);
    void Stop() { mCurrent = mSteps.size(); }  // what the current step still does is ignored
    void Update();                             // once a frame
    void Dispose() override {
        Disposable::Dispose();
        mSteps.clear();
    }  // the steps' calls hold the object that made the sequence
    bool IsRunning() const { return mCurrent < mSteps.size(); }
    std::string_view Current() const { return mCurrent < mSteps.size() ? mSteps[mCurrent].Name : std::string_view(); }

    Event<std::string_view> OnTimedOut;  // the step's name; the sequence has stopped
private:
    static constexpr Logger log = Log::GetLoggerForClass<StartSequence>();
    void BeginStep();
    std::vector<Step> mSteps;
    size_t mCurrent = std::numeric_limits<size_t>::max();
    double mStepStart = 0, mLastLook = 0, mWaited = 0;
    bool mHasBegun = false;  // the current step, after its delay
};

}  // namespace qd
