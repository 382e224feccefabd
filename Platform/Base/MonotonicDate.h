#pragma once
#include <cstdint>

namespace qd {

// For a program that saves dates. While this object exists, the date of `Clock` never goes back. If the device's clock
// is set back, the date continues from where it was, so that nothing is delayed or happens twice. Later the date
// returns to the device's time of day: a difference of a few hours disappears when nobody is playing, and a longer one
// becomes a number of whole days. A program can have only one such object. Any thread may use it.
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
    // Returns the game's date for the time `device` on the device's clock. That is `device`, unless it lies before the
    // date of the earlier moment `last`. Then the date continues from `last`, but by at most a week, since a longer
    // time means that the clock was set.
    static int64_t After(const Moment& last, int64_t device);
};

}  // namespace qd
