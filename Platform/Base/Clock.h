#pragma once
#include <cstdint>

namespace qd {

// The current time, for everything that waits or measures. Any thread may use it.
class Clock {
public:
    static double Seconds();            // since the program's start; never goes back
    static int64_t UnixMilliseconds();  // the date, since 1 January 1970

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
