#include "Tests/LocalServer/FightTest.h"

namespace qd {

// Tests a daily mission that requires a victory, over several days.
TEST_F(FightTests, DailyMissionsCanBeClaimedOnceADay) {
    constexpr double DAY = 24 * 3600;
    const auto win = [&](double days = 0) {  // `days` is how long the battle lasts
        for (server::BaseObject& object : mBase->Objects)
            for (auto& [key, value] : object.Values)
                if (key == "health") value = 1.f;
        Say("c 60 fight,FLT_01"), mClock.Advance(days * DAY), FightOut(), Say("c 17 se,0");
    };
    // Claims the reward twice, as a double tap does.
    const auto claim = [&] { Say("c 17 cl,MIS_DAY_PATROL,1"), Say("c 17 cl,MIS_DAY_PATROL,1"); };
    const auto wait = [&](double days) { mClock.Advance(days * DAY), Finish(); };
    for (server::BaseObject& object : mBase->Objects)
        if (object.Type == "Ore") object.Values = {{"cur", 0}, {"max", 1'000'000}};
    win();
    server::BaseChange(*mBase, mDefinitions).Set(*mBase->Find("Missions"), "MIS_CON_UPG_14.state", "claim");

    const struct {
        const char* Name;
        std::function<void()> Happens;
        const char* State;
        int Rewards;
    } ROWS[] = {
        {"it begins", [&] { Say("c 17 se,MIS_CON_UPG_14"); }, "visible", 0},
        {"too early", claim, "visible", 0},
        {"it is done", win, "complete", 0},
        {"the player comes anew", [&] { World(); }, "complete", 0},
        {"paid", claim, "claim", 1},
        {"more of it", win, "claim", 0},
        {"the clock goes back", [&] { wait(-3), win(), claim(), World(), wait(3); }, "claim", 0},
        {"the next day", [&] { wait(1); }, "visible", 0},
        {"nothing is done all day", [&] { wait(1); }, "visible", 0},
        {"its reward waits", [&] { win(), wait(2); }, "complete", 0},
        {"paid late", claim, "visible", 1},
        {"that of today is another one", [&] { win(), claim(); }, "claim", 1},
        {"what began yesterday and ends today", [&] { win(1); }, "complete", 0},
    };

    const auto count = [&] {
        return server::NumberIn(
            mBase->Find("BOX_MISS_01") ? mBase->Find("BOX_MISS_01")->Values : server::Properties(), "count");
    };
    for (const auto& row : ROWS) {
        const int before = count();
        row.Happens();
        EXPECT_EQ(server::TextIn(mBase->Find("Missions")->Values, "MIS_DAY_PATROL.state"), row.State) << row.Name;
        EXPECT_EQ(count() - before, row.Rewards) << row.Name;
        const auto timers = std::ranges::count(mBase->Objects, server::DAILY_MISSION, &server::BaseObject::Type);
        EXPECT_EQ(timers, 3) << row.Name << ": one for each of them";
    }
    const std::string world = World();
    const size_t left = world.find(",remaining,");
    ASSERT_NE(left, world.npos);
    EXPECT_LE(std::stoi(world.substr(left + 11)), DAY);
}

}  // namespace qd
