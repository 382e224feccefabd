#pragma once
#include <cstdint>

namespace qd {

// While such an object exists, the date of `Clock` never goes back. If the device's clock is set back, the date
// continues from where it was, so that nothing is delayed or happens twice. After that, the date returns to the
// device's time of day: a difference of some hours disappears while nobody plays, and a longer one becomes a number of
// whole days. It is for a program that saves dates, and a program can have only one. Any thread.
class MonotonicDate {
public:
    struct Moment {
        int64_t Device = 0, Date = 0;  // what the device's clock said, and what the date was
    };
    explicit MonotonicDate(const Moment& last);  // `last` is the moment that an earlier run has saved, or empty
    ~MonotonicDate();
    MonotonicDate(const MonotonicDate&) = delete;
    static Moment Now();
    // Returns the date that follows `last` when the device's clock shows `device`. While that date is behind the
    // device's clock, at most a week counts as passed, since a longer difference means that the clock was set.
    static int64_t After(const Moment& last, int64_t device);
};

}  // namespace qd
