#include "Lib/Engine/UIManagement/UIManager.h"
#include "Tests/EndToEnd/GameRun.h"
#include <gtest/gtest.h>

namespace qd {

static bool IsRead(std::string_view text) { return GameRun::Texts().find(text) != std::string::npos; }

// Who was away sees at a glance what has happened, and can read it again later.
TEST(News, OfAnAbsenceAreOnePicture) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    game.ComeBack();
    ASSERT_TRUE(game.RunUntil([] { return IsRead("While you were away"); })) << GameRun::Texts() << game.Log.Lines();
    game.Picture("away");
    for (const char* text : {"Defeat", "Corvin Hale", "Research complete", "Upgrade complete", "x2",
             "New fleet commander", "Blueprint piece found"})
        EXPECT_TRUE(IsRead(text)) << text << "\n" << GameRun::Texts();
    game.TapText("All news");
    ASSERT_TRUE(game.RunUntil([] { return IsRead("Researched: "); })) << GameRun::Texts();
    game.Picture("feed");

    // Another time only what is new then would be shown.
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("v,0,rv\n"); });
    ASSERT_TRUE(game.RunUntil([&] { return game.Look() != "live"; }, 10));
    ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "live"; }));
    game.Wait(1.5);
    EXPECT_FALSE(IsRead("While you were away")) << GameRun::Texts();
}

}  // namespace qd
