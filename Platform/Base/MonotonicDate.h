#pragma once
#include <cstdint>

namespace qd {

// For a program that saves dates. While this object exists, the date of `Clock` never goes back. If the device's clock
// is set back, the date continues from where it was, so that nothing is delayed or happens twice.
//
// The date is then ahead of the device's clock. If possible, it is ahead by whole days, so that the time of day is
// right. As soon as the device's clock shows a later date, both are the same again.
//
// A program can have only one such object. Any thread may use it.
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
    // Returns the game's date when the device's clock shows `device`. Usually both are the same. If the device's clock
    // was set back, the game continues from the date of `last`, and adds the time since then. It adds at most a week,
    // since a longer time would mean that the clock was set again.
    static int64_t After(const Moment& last, int64_t device);
};

}  // namespace qd
