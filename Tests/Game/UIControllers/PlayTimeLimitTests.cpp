#include "Game/UIControllers/Notices/PlayTimeLimit.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

struct PlayTimeTest : BaseTest {
    ~PlayTimeTest() override { Limit->Dispose(); }

    // Returns how many seconds before the end the player is reminded.
    std::string Reminders(int seconds, int longest) {
        std::string told;
        float before = -1;
        for (int i = 0; i <= seconds; ++i, Wait(1))
            if (const float played = Context::Root().GetValueOrElse("dialog.antiaddiction.played", -1.0f);
                std::exchange(before, played) != played)
                told += ToText(longest - static_cast<int>(played)) + " ";
        return told;
    }

    const Ref<PlayTimeLimit> Limit = New<PlayTimeLimit>(*Base);
};

TEST_F(PlayTimeTest, RemindsAtWholeIntervals) {
    static constexpr struct {
        const char *Name, *Line, *Told;
    } ROWS[] = {
        {"a reminder at once, then after whole intervals", "v,-1,aadcs,1000000,0,300000,2000000", "1000 900 600 300 "},
        {"the remaining time is a multiple of the interval", "v,-1,aadcs,600000,0,300000,2000000", "600 300 "},
        {"reminders begin later", "v,-1,aadcs,1000000,400000,300000,2000000", "600 300 "},
        {"there is no interval", "v,-1,aadcs,600000,0,0,2000000", "600 "},
        {"no time is left", "v,-1,aadcs,100000,200000,50000,2000000", ""}};

    for (const auto& row : ROWS) {
        Context::Root().ClearData("dialog.antiaddiction");
        EXPECT_EQ(Tell(row.Line), "taken") << row.Name;
        EXPECT_EQ(Reminders(1100, 2000), row.Told) << row.Name;
    }
}

TEST_F(PlayTimeTest, UsesTheNewestLimit) {
    Tell("v,-1,aadcs,1000000,0,300000,2000000");
    Tell("v,-1,aadcs,5000000,4400000,300000,9000000");
    Context::Root().ClearData("dialog.antiaddiction.played");
    EXPECT_EQ(Reminders(4900, 9000), "600 300 ");
}

}  // namespace
}  // namespace qd
