#pragma once
#include "Platform/Base/Clock.h"
#include <chrono>
#include <utility>

namespace qd {

// The game's time, for as long as this lives: runs so many times as fast as the servers' own, and can jump.
struct FastClock {
    void Follow(double speed) {
        const auto now = std::chrono::steady_clock::now();
        Time.Advance(speed * std::chrono::duration<double>(now - std::exchange(Last, now)).count());
    }
    Clock::Manual Time;
    std::chrono::steady_clock::time_point Last = std::chrono::steady_clock::now();
};

}  // namespace qd
