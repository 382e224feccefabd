#pragma once
#include <cstdint>

namespace qd {

// Time for everything that waits or measures. Any thread may read it.
class Clock {
public:
    static double Seconds();            // since the program started; never goes back
    static int64_t UnixMilliseconds();  // the date

    // While it lives, time stands still until it is moved; both readings follow it. For tests.
    class Manual {
    public:
        explicit Manual(int64_t unixMilliseconds = 1'700'000'000'000);
        ~Manual();
        Manual(const Manual&) = delete;
        void Advance(double seconds);
        void SetDate(int64_t unixMilliseconds);  // as when a player sets the device's clock
    };

    // While it lives, the date is another one; time runs on as always, and the date with it. For tests that wait in
    // real time: what they find doesn't depend on when they run. There is one at a time.
    class Moved {
    public:
        explicit Moved(int64_t unixMilliseconds) { SetDate(unixMilliseconds); }
        ~Moved();
        Moved(const Moved&) = delete;
        void SetDate(int64_t unixMilliseconds);
    };
};

}  // namespace qd
