#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include <deque>

namespace qd {

// Ends a session in stages, one a frame, since all of them at once would make the picture stop. Then it runs the call
// that the first report has given, which shows a message or starts the game again. Further reports are only noted.
class Teardown : public Disposable {
public:
    explicit Teardown(std::vector<Ref<Call>> stages) : mStages(std::move(stages)) {}
    // from any thread; the first stage runs in the next frame
    void Begin(std::string_view reason, Ref<Call> afterwards);
    bool IsUnderWay() const { return mIsUnderWay; }  // true from the first report on
    bool Update();  // once a frame; true when a stage has run, and the game does nothing else in that frame
    void EndAll();  // runs all stages at once, without the call that would follow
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
