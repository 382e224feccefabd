#pragma once

namespace qd {

// The seconds from now until an activity is shown, begins, ends, has its final results and closes its shop. A time that
// is over is 0 or less. Only events have the last two times.
struct ActivityTimes {
    double ToDisplay = 0, ToStart = 0, ToEnd = 0, ToResults = 0, ToClose = 0;
    double NotifOffset = 0;  // a notice appears this many seconds before the activity begins
};

// The state of an activity. Templates find these numbers in the data tree, so the numbers must not change.
enum ActivityState {
    STATE_UNKNOWN = -2,
    STATE_HIDDEN = -1,
    STATE_INACTIVE = 0,  // announced, but not begun
    STATE_ACTIVE = 1,
    STATE_STORE = 2,  // the activity is over, but players can still take prizes
    STATE_CONCLUDED = 3,
    STATE_QUERY_DELAY = 4  // the activity is over, and the server counts the results
};

inline ActivityState StateOf(const ActivityTimes& times) {
    if (times.ToStart > 0) return times.ToDisplay > 0 ? STATE_HIDDEN : STATE_INACTIVE;
    if (times.ToEnd > 0) return STATE_ACTIVE;
    if (times.ToResults > 0) return STATE_QUERY_DELAY;
    return times.ToClose > 0 ? STATE_STORE : STATE_CONCLUDED;
}

// Seconds until the current phase ends; 0: the phase has no end.
inline double PhaseSecondsLeft(const ActivityTimes& times) {
    switch (StateOf(times)) {
        case STATE_HIDDEN: return times.ToDisplay;
        case STATE_INACTIVE: return times.ToStart;
        case STATE_ACTIVE: return times.ToEnd;
        case STATE_QUERY_DELAY: return times.ToResults;
        case STATE_STORE: return times.ToClose;
        default: return 0;
    }
}

}  // namespace qd
