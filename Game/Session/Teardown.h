#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include <deque>

namespace qd {

// Ends a session in stages. Only one stage runs in a frame, so that the picture doesn't freeze. At the end it processes
// `afterwards`, which shows a message or starts the game again. If `Begin` is called again before the end, only the new
// reason is logged. Main thread.
class Teardown : public Disposable {
public:
    explicit Teardown(std::vector<Ref<Call>> stages) : mStages(std::move(stages)) {}
    // Can be called from any thread. The first stage runs in the next frame.
    void Begin(std::string_view reason, Ref<Call> afterwards);
    bool IsUnderWay() const { return mIsUnderWay; }
    // call it once a frame; if it returns true, a stage has run, and the game does nothing else in that frame
    bool Update();
    void RunAllStages();  // runs all stages at once, and doesn't process `afterwards`
    void Dispose() override;
    const std::deque<std::string>& PreviousDisconnectionReasons() const { return mReasons; }  // the last five reasons

private:
    static constexpr Logger log = Log::GetLoggerForClass<Teardown>();
    void OnReported(const std::string& reason, const Ref<Call>& afterwards, bool isFirst);
    void RunStage();
    std::vector<Ref<Call>> mStages;
    size_t mNext = 0;
    std::atomic<bool> mIsUnderWay = false;
    bool mHasBegun = false;
    Ref<Call> mAfterwards;
    std::deque<std::string> mReasons;
};

}  // namespace qd
