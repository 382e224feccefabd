#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include <deque>

namespace qd {

// Ends a session in stages, one a frame, since all of them at once would be seen. Then it does what comes after: a
// message, or a new start. The first report decides; what is reported until the end is noted and changes nothing.
class Teardown : public Disposable {
public:
    explicit Teardown(std::vector<Ref<Call>> stages) : mStages(std::move(stages)) {}
    void Begin(std::string_view reason, Ref<Call> afterwards);  // any thread; the next frame is the first one
    bool IsUnderWay() const { return mIsUnderWay; }             // from the report on
    bool Update();                                              // once a frame; true when that frame belongs to a stage
    void EndAll();                                              // at once, and nothing comes after
    void Dispose() override;
    const std::deque<std::string>& PreviousDisconnectionReasons() const { return mReasons; }  // the last five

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
