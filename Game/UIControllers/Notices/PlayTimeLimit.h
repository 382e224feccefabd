#pragma once
#include "Lib/Engine/Event/Process.h"
#include <cstdint>

namespace qd {

class BaseController;

// Where the server ends a session after some hours of play: counts down to that, and reminds the player now and then.
// All times are milliseconds. One for each session.
class PlayTimeLimit : public Disposable {
public:
    explicit PlayTimeLimit(BaseController& base);
private:
    void ResponseOnKickScheduled(int64_t untilKick, int64_t untilNotice, int64_t betweenNotices, int64_t longestPlay);
    void CountDown(int64_t untilKick, int64_t betweenNotices, int64_t longestPlay);
    void Remind(int64_t untilKick, int64_t betweenNotices, int64_t longestPlay);
    void Explain();
    void EndTimers();
    RunningTimer mCountdown;  // to the first reminder, then to the end
    RunningTimer mNextReminder, mExplanation;
};

}  // namespace qd
