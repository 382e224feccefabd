#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include <deque>

namespace qd {

// Ends a session in stages. Only one stage runs in a frame, so that the picture doesn't freeze. At the end it processes
// `afterwards`, which shows a message or starts the game again. Main thread.
class Teardown : public Disposable {
public:
    explicit Teardown(std::vector<Ref<Call>> stages) : mStages(std::move(stages)) {}
    // Can be called from any thread. If the session is ending already, this only notes the reason.
    void Begin(std::string_view reason, Ref<Call> afterwards);
    bool IsUnderWay() const { return mIsUnderWay; }
    // Call it once a frame. If it returns true, the game does nothing else in that frame.
    bool Update();
    void RunAllStages();  // doesn't process `afterwards`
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
