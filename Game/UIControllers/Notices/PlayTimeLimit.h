#pragma once
#include "Platform/Base/Disposable.h"
#include <cstdint>

namespace qd {

class BaseController;
class ProgressProcess;
class ScheduledCall;

// Where the server ends a session after some hours of play: counts down to that, and reminds the player now and then.
// All times are milliseconds. One for each session.
class PlayTimeLimit : public Disposable {
public:
    explicit PlayTimeLimit(BaseController& base);
    void Dispose() override;
private:
    void ResponseOnKickScheduled(int64_t untilKick, int64_t untilNotice, int64_t betweenNotices, int64_t longestPlay);
    void CountDown(int64_t untilKick, int64_t betweenNotices, int64_t longestPlay);
    void Remind(int64_t untilKick, int64_t betweenNotices, int64_t longestPlay);
    void Explain();
    void EndTimers();
    Ref<ProgressProcess> mCountdown;  // to the first reminder, then to the end
    Ref<ScheduledCall> mNextReminder, mExplanation;
};

}  // namespace qd
