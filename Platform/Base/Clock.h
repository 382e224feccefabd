#pragma once
#include <cstdint>

namespace qd {

// The current time, for everything that waits or measures. Any thread may use it.
class Clock {
public:
    static double Seconds();            // since the program's start; never goes back
    static int64_t UnixMilliseconds();  // the date, since 1 January 1970

    // While such an object exists, `UnixMilliseconds` returns this date on this thread. It is for work that was due
    // then but is only done now, and whose results must count from that date.
    class Past {
    public:
        explicit Past(int64_t unixMilliseconds);
        ~Past();
        Past(const Past&) = delete;
    private:
        const int64_t mBefore;
    };

    // For tests: while such an object exists, time stands still for the whole program until `Advance` is called. If
    // there are several such objects, they share one time.
    class Manual {
    public:
        explicit Manual(int64_t unixMilliseconds = 1'700'000'000'000);
        ~Manual();
        Manual(const Manual&) = delete;
        void Advance(double seconds);
        void SetDate(int64_t unixMilliseconds);  // as if the player had set the device's clock
    };
};

}  // namespace qd
