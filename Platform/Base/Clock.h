#pragma once
#include <cstdint>

namespace qd {

// Time for everything that waits or measures. Any thread may read it.
class Clock {
public:
    static double Seconds();            // since the program started; never goes back
    static int64_t UnixMilliseconds();  // the date

    // While such an object exists, time stands still until `Advance` moves it, for both functions above. Several of
    // them share one time. For tests.
    class Manual {
    public:
        explicit Manual(int64_t unixMilliseconds = 1'700'000'000'000);
        ~Manual();
        Manual(const Manual&) = delete;
        void Advance(double seconds);
        void SetDate(int64_t unixMilliseconds);  // as when a player sets the device's clock
    };
};

}  // namespace qd
