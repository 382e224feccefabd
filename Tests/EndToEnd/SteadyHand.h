#pragma once
#include "Platform/Base/Clock.h"
#include "Tests/EndToEnd/GameRun.h"
#include <algorithm>
#include <chrono>
#include <gtest/gtest.h>
#include <utility>

namespace qd {

// For tests that count what gestures do. Time goes on with the frames, in steps that a hand can follow, however long a
// busy machine takes for each: a tap stays a tap.
class SteadyHand {
public:
    explicit SteadyHand(GameRun& game) : mGame(game) {
        game.BeforeFrame = [this] { Step(); };
    }
    ~SteadyHand() { mGame.BeforeFrame = nullptr; }
    SteadyHand(const SteadyHand&) = delete;
    void Wait(double seconds) {
        constexpr double BUSY = 60;
        const double end = Clock::Seconds() + seconds;
        EXPECT_TRUE(mGame.RunUntil([=] { return Clock::Seconds() >= end; }, BUSY));
    }
private:
    using Real = std::chrono::steady_clock;
    void Step() {
        constexpr double LONGEST = 0.02;
        const auto now = Real::now();
        mTime.Advance(std::min(std::chrono::duration<double>(now - std::exchange(mLast, now)).count(), LONGEST));
    }
    GameRun& mGame;
    Clock::Manual mTime{Clock::UnixMilliseconds()};
    Real::time_point mLast = Real::now();
};

}  // namespace qd
