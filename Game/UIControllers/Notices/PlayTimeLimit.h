#pragma once
#include "Lib/Engine/Event/Process.h"
#include <cstdint>

namespace qd {

class BaseController;

// Some servers end a session after some hours of play. This class reminds the player of the time that is left. All
// times are in milliseconds. There is one object for each session.
class PlayTimeLimit : public Disposable {
public:
    explicit PlayTimeLimit(BaseController& base);
private:
    void ResponseOnKickScheduled(int64_t untilKick, int64_t untilNotice, int64_t betweenNotices, int64_t longestPlay);
    void CountDown(int64_t untilKick, int64_t betweenNotices, int64_t longestPlay);
    void Remind(int64_t untilKick, int64_t betweenNotices, int64_t longestPlay);
    void Explain();
    void EndTimers();
    RunningTimer mCountdown;  // runs twice: until the first reminder, then until the end of the session
    RunningTimer mNextReminder, mExplanation;
};

}  // namespace qd
