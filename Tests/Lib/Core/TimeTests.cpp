/*
 * Checks time measurement with a clock that the tests advance by hand, so that the expected
 * durations don't depend on how fast the tests run. TimeManager takes over an advance at its next
 * Update, while the timers read the clock when they are started, stopped or asked. TimeManager
 * keeps its state in static members that outlive a test, so tests begin with an Update and compare
 * with values read after it.
 */
#include "Lib/Core/Utils/OSTime.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Core/Utils/Timers.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

static std::string Passed() {
    std::string passed;
    if (TimeManager::TimeFifthSecondPassed) passed += "1/5 ";
    if (TimeManager::TimeHalfSecondPassed) passed += "1/2 ";
    if (TimeManager::TimeOneSecondPassed) passed += "1 ";
    if (TimeManager::TimeTenSecondPassed) passed += "10 ";
    return passed;
}

TEST(TimeManager, ReportsPassedIntervals) {
    Clock::Manual clock;
    clock.Advance(20);
    TimeManager::Update();  // begins all measurements anew

    const struct {
        double Seconds;
        const char* Passed;
    } FRAMES[] = {{0.125, ""}, {0.125, "1/5 "}, {0.375, "1/5 1/2 "}, {0.125, ""}, {3, "1/5 1/2 1 "}, {6, "1/5 1/2 1 "},
        {0.5, "1/5 10 "}};

    // An interval is reported once more than its length has passed since its last report. The last
    // frame comes exactly 0.5 s after the last "1/2", which isn't enough, while the 10.25 s since
    // the start exceed ten. The frame times are binary fractions, so these sums are exact.
    for (const auto& frame : FRAMES) {
        clock.Advance(frame.Seconds);
        TimeManager::Update();
        EXPECT_EQ(Passed(), frame.Passed) << frame.Seconds;
    }
}

TEST(TimeManager, MeasuresFramesExactlyAfterManyDays) {
    Clock::Manual clock;
    // At 1,440,000 s a float can only step by 0.125 s, far more than a frame of 1/120 s, so time
    // kept in floats would fail below.
    clock.Advance(400 * 3600);
    TimeManager::Update();
    const double time = TimeManager::GetTimeSeconds(), gameTime = TimeManager::GetGameTimeSeconds();
    TimeManager::TimeScale = 2;
    const size_t allocations = CountAllocations();
    for (int i = 0; i < 600; ++i) {
        clock.Advance(1.0 / 120);
        TimeManager::Update();
        ASSERT_NEAR(TimeManager::GetDt(), 1.0 / 120, 1e-6);
    }
    EXPECT_EQ(CountAllocations(), allocations);
    EXPECT_NEAR(TimeManager::Fps(), 120, 0.1);
    EXPECT_NEAR(TimeManager::GetTimeSeconds() - time, 5, 1e-6);
    EXPECT_NEAR(TimeManager::GetGameTimeSeconds() - gameTime, 10, 1e-6);
    // The scale is static and would also speed up the game time of later tests.
    TimeManager::TimeScale = 1;
}

TEST(Timers, IgnoreChangesOfTheDevicesClock) {
    CapturedLog captured;
    Clock::Manual clock;
    AveragingTimer average;
    EXPECT_EQ(average.GetAverage(), -1);
    // The samples are 10 to 120 ms long, whatever date is set between Start and Stop. Only the
    // last ten count, as all twelve would average 65.
    for (int i = 1; i <= 12; ++i) {
        average.Start();
        clock.Advance(i * 0.01);
        clock.SetDate(0);
        average.Stop();
    }
    average.Stop();
    EXPECT_EQ(average.GetAverage(), 75);  // the mean of 30 to 120
    EXPECT_EQ(average.GetMostRecentSample(), 120);
    EXPECT_EQ(
        captured.Lines(), "[WARN] [AveragingTimer] Averaging Timer was stopped before it was started. Ignoring\n");

    SimpleTimer simple;
    simple.Start();
    clock.Advance(0.25);
    EXPECT_EQ(simple.GetRunningTime(), 250);
    simple.Stop();
    EXPECT_EQ(simple.GetRunningTime(), 0);
}

TEST(OSTime, WritesDatesAndConvertsTimestamps) {
    std::tm date{};
    // tm_year counts from 1900 and tm_mon from 0, so 124 and 2 stand for March 2024.
    date.tm_year = 124, date.tm_mon = 2, date.tm_mday = 5, date.tm_hour = 7, date.tm_min = 9;
    EXPECT_EQ(OSTime::LocalTimeInDateAndHoursMinutes(date), "2024/03/05  07:09");
    const std::tm local = OSTime::UnixTimeStampToDateTime(86400.5);
    // mktime reads local time, so this round trip doesn't depend on the device's time zone. The
    // half second is dropped.
    EXPECT_EQ(mktime(const_cast<std::tm*>(&local)), 86400);
}

}  // namespace qd
