#pragma once
#include <cstdint>

namespace qd {

// While it lives, the date of `Clock` never goes back. Where the device's clock does, the date runs on at its pace:
// nothing that waits for a date stands still, and none comes twice. It keeps the device's time of day as soon as that
// is possible: what is ahead by hours loses them while nobody plays, and what is ahead by a month stays so by whole
// days. For a program that keeps dates, in which there is one of these. Any thread.
class LastingDate {
public:
    struct Moment {
        int64_t Device = 0, Date = 0;  // what the device's clock said, and what the date was
    };
    explicit LastingDate(const Moment& last);  // as it was kept by an earlier run, or nothing
    ~LastingDate();
    LastingDate(const LastingDate&) = delete;
    static Moment Now();
    // The date after `last`, when the device's clock says this. While that is behind, at most a week counts as passed:
    // a longer leap is a clock that was set.
    static int64_t After(const Moment& last, int64_t device);
};

}  // namespace qd
