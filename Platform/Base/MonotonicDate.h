#pragma once
#include <cstdint>

namespace qd {

// For programs that save dates. While this object exists, the date of `Clock` never goes back, even if the device's
// clock is set back. A program can have only one such object. Any thread may use it.
class MonotonicDate {
public:
    struct Moment {
        // the time on the device's clock, and the date that the game used at that moment
        int64_t Device = 0, Date = 0;
    };
    // `last` is the moment that the program saved in its last run; empty in the first run
    explicit MonotonicDate(const Moment& last);
    ~MonotonicDate();
    MonotonicDate(const MonotonicDate&) = delete;
    static Moment Now();
    // Returns the game's date when the device's clock shows `device`. Both are the same, unless the clock was set back.
    // The game's date then continues from `last`, and has the device's time of day if possible.
    static int64_t After(const Moment& last, int64_t device);
};

}  // namespace qd
