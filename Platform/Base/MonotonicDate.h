#pragma once
#include <cstdint>

namespace qd {

// While it lives, the date of `Clock` never goes back. If the device's clock is set back, the date goes on from where
// it was, so nothing that waits for a date stands still or happens twice. After that it returns to the device's time of
// day as soon as possible: some hours of difference go away while nobody plays, and longer ones stay as whole days. For
// a program that saves dates, which has only one of these. Any thread.
class MonotonicDate {
public:
    struct Moment {
        int64_t Device = 0, Date = 0;  // what the device's clock said, and what the date was
    };
    explicit MonotonicDate(const Moment& last);  // as an earlier run has saved it, or nothing
    ~MonotonicDate();
    MonotonicDate(const MonotonicDate&) = delete;
    static Moment Now();
    // The date after `last`, when the device's clock says this. While that is behind, at most a week counts as passed:
    // a longer leap is a clock that was set.
    static int64_t After(const Moment& last, int64_t device);
};

}  // namespace qd
