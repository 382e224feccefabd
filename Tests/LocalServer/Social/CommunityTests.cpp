#include "Tests/LocalServer/Social/SocialTest.h"

namespace qd {
namespace {

using server::Calendar;
using CommunityTests = SocialTest;

}  // namespace

TEST_F(CommunityTests, KnowsWhichEventsAreOnAtAnyTime) {
    Start();
    Calendar& dates = GetCommunity().GetCalendar();
    const struct {
        const char* Event;
        int Day;
        double Hour;
        int Begins;  // the day on which the present or last event of this kind began
        bool IsOn, IsOpen;
    } ROWS[] = {
        {"war", 8, 19.9, 0, false, false},
        {"war", 8, 20, 8, true, true},
        {"war", 11, 19.9, 8, true, true},
        {"war", 11, 20, 8, false, true},
        {"war", 13, 20, 8, false, false},
        {"table", 26, 0, 25, true, true},
        {"table", 28 + 1, 0, 25, false, true},  // goes on after the end of the month
        {"table", 28 * 9 + 3, 19, 28 * 9 + 3, true, true},
        {"nothing", 9, 0, 0, false, false},
    };
    for (const auto& row : ROWS) {
        const int64_t now = dates.Date(row.Day, row.Hour);
        const server::EventTime time = dates.Latest(row.Event, now);
        EXPECT_EQ(time.Begin ? dates.DayOf(time.Begin) : 0, row.Begins) << row.Event << row.Day;
        EXPECT_EQ(time.IsOn(now), row.IsOn) << row.Event << row.Day;
        EXPECT_EQ(time.IsOpen(now), row.IsOpen) << row.Event << row.Day;
    }
    const int64_t now = dates.Date(9, 12);
    EXPECT_EQ(dates.DayOf(dates.Next("war", now).Begin), 22);
    dates.Force("campaign", now, 30);
    EXPECT_TRUE(dates.Latest("campaign", now + 29 * 60'000).IsOn(now + 29 * 60'000));
    EXPECT_FALSE(dates.Latest("campaign", now + 31 * 60'000).IsOn(now + 31 * 60'000));
}

TEST_F(CommunityTests, KnowsAllPlayersAfterARestart) {
    Start();
    server::Player& ada = Come("Ada");
    const int64_t since = ada.Social.Since;
    EXPECT_GT(since, 0);
    Told(ada);
    const std::string question = "gi clreq 7 pi playerName,playerLevel,status 1001,2005,9,x";
    const std::string answer = Say(ada, question);
    EXPECT_TRUE(answer.starts_with("gi resp 7 true 9,x {")) << answer;
    EXPECT_NE(answer.find(R"("1001":{"playerName":"Ada","playerLevel":"1","status":"true"})"), answer.npos) << answer;
    EXPECT_NE(answer.find(R"("playerName":"Mina Sarr")"), answer.npos) << answer;

    server::Player& ben = Come("Ben");
    EXPECT_EQ(Told(ada), "gi notif status {\"1002\":{\"status\":\"true\"}}\n");
    Go(ben);
    EXPECT_EQ(Told(ada), "gi notif status {\"1002\":{\"status\":\"false\"}}\n");

    const int64_t begin = GetCommunity().GetCalendar().Begin();
    Pass(3 * 86400);
    Start();
    EXPECT_EQ(Come("Ada").Social.Since, since);
    EXPECT_EQ(GetCommunity().GetCalendar().Begin(), begin);
}

// Computer players come at the same hours in summer and in winter, although the clocks change.
TEST(Calendar, HoursStayTheSameAcrossClockChanges) {
    const char* usual = std::getenv("TZ");
    const std::string before = usual ? usual : "";
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    server::Calendar calendar;
    constexpr int64_t NOON = 1'704'106'800'000;  // noon on 1 January 2024
    calendar.SetBegin(server::Calendar::MidnightBefore(NOON));
    EXPECT_EQ(calendar.HourOf(NOON), 12);
    for (int day = 1; day <= 400; ++day)
        for (const double hour : {0.0, 1.5, 8.0, 20.0, 23.5}) {
            const int64_t date = calendar.Date(day, hour);
            const std::time_t seconds = date / 1000;
            std::tm local{};
            localtime_r(&seconds, &local);
            ASSERT_EQ(local.tm_hour + local.tm_min / 60.0, hour) << "day " << day;
            ASSERT_EQ(calendar.HourOf(date), hour) << "day " << day;
            ASSERT_EQ(calendar.DayOf(date), day) << hour;
        }
    const int64_t july = calendar.Date(190, 9);
    calendar.SetDay(8, 20.5, july);
    EXPECT_EQ(calendar.DayOf(july), 8);
    EXPECT_EQ(calendar.HourOf(july), 20.5);
    usual ? setenv("TZ", before.c_str(), 1) : unsetenv("TZ");
    tzset();
}

}  // namespace qd
