#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

static bool IsRead(std::string_view text) { return GameRun::Texts().find(text) != std::string::npos; }

// A player who was away sees all news together, and can read them again later.
TEST(News, OfAnAbsenceAreShownTogether) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    game.ComeBack();
    ASSERT_TRUE(game.RunUntil([] { return IsRead("While you were away"); })) << GameRun::Texts() << game.Log.Lines();
    game.Picture("away");
    for (const char* text : {"Defeat", "Corvin Hale", "Research complete", "Upgrade complete", "× 2", "New commander",
             "Blueprint piece found"})
        EXPECT_TRUE(IsRead(text)) << text << "\n" << GameRun::Texts();
    game.TapText("Show all news");
    ASSERT_TRUE(game.RunUntil([] { return IsRead("Researched: "); })) << GameRun::Texts();
    game.Picture("feed");

    // Shows the list again now, since the next session would only show newer events.
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("v,0,rv\n"); });
    ASSERT_TRUE(game.RunUntil([&] { return game.Look() != "live"; }, 10));
    ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "live"; }));
    game.Wait(1.5);
    EXPECT_FALSE(IsRead("While you were away")) << GameRun::Texts();
}

// The dialog of a box shows all pieces of blueprints inside, so no further notice may come for them.
TEST(News, OfBlueprintPiecesInABoxAreNotRepeated) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "bridge 4; hunt 600; wait 2; tap Thornback hunt; wait 2; tap Claim; wait 2; close; wait 1; close; wait 1");
    player.Play("tap Inventory; wait 1; tap Open all boxes; wait 2");
    player.Play("tell vp,1799267500000,1,|,-1,bpp,BLU_ARM_REB_HUL_MET_20,2; wait 1; close; wait 1; close; wait 1");
    player.Play("lacks pieces found; tell vp,1799267500001,1,|,-1,bpp,BLU_ARM_REB_HUL_MET_20,2; reads pieces found");

    player.Play("wait 9; grant BOX_MISS_01 1; reads Tap to open; wait 1");
    game.Server->Change([](server::ServerOptions&, server::World& world) {
        world.Players().front()->Base.Find("BOX_MISS_01")->Work.About = "BLU_ARM_REB_HUL_MET_20:2";
    });
    const auto pieces = [] { return GameRun::Texts().find("pieces found") != std::string::npos; };
    for (int i = 0; i < 12 && game.Look().starts_with("MysteryUnbox_"); ++i) player.Play("press 640 350; wait 1");
    EXPECT_FALSE(game.RunUntil(pieces, 4)) << "no notice may repeat what the dialog of a single box has shown";
}

TEST(News, ReadActivitiesStayReadInTheNextSession) {
    GameRun game;
    PlayedSteps player(game);
    const auto count = [] { return Context::Root().GetValueOrElse("instances.base.ZezuRodu.unreadActivities", -1); };
    player.Play("bridge 3; event hunt 60; reload; wait 2; close");
    EXPECT_GT(count(), 1);
    player.Play("tap News/Activities; wait 1; close; reload; wait 2; close");
    EXPECT_EQ(count(), 0);
}

// The number on a badge mustn't count news that no list shows.
TEST(News, BadgesCountOnlyListedNews) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("bridge 3; close; wait 1");
    EXPECT_TRUE(InterfaceStage::Find("News/Activities/Badge/Frame/Count"));
    player.Play("tap News/Activities; wait 1; close; tell i,1,social_friends,0");
    player.Play(
        "tell v,14,ppa,x; tell s,14,act.x.rawTheme,ACTIVITY_THEME_DEFAULT_BLANK; tell v,14,tm,x,0,900,600,600;"
        "tell v,14,end,x; tell-social friend client 1001/2010 info v;;1001:0:999:Captain:0:1:0:0:0;;2010:1:999:Sam:0:1:0:0:0;"
        "wait 1");
    EXPECT_EQ(Context::Root().GetValueOrElse("instances.social.friends.requests", 0), 1);
    for (const char* badge : {"News/Activities/Badge/Frame/Count", "Ways/People/Badge/Frame/Count"})
        EXPECT_FALSE(InterfaceStage::Find(badge)) << badge;
    player.Play("tell i,1,social_friends,1; wait 1");
    EXPECT_TRUE(InterfaceStage::Find("Ways/People/Badge/Frame/Count"))
        << "the badge must count the friend request once friends are available";
}

TEST(News, UnavailableReportIsMentionedOnce) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "come-back; wait 1; tap Continue; wait 1; tap Avatar; wait 1; tap What happened; wait 1; tap Corvin Hale");
    player.Play("reads This report is no longer available.; wait 11; reads is no longer available");
    EXPECT_FALSE(InterfaceStage::FindText("OK")) << GameRun::Texts();
}

// After reading one of several reports, the player must return to the list.
TEST(News, ClosingAReportReturnsToTheListOfNews) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("come-back; wait 1; tap against Corvin; reads is no longer available; lacks New commander; key 27");
    player.Play("reads New commander; tap Continue; wait 1; tap Avatar; wait 1; tap What happened; wait 1");
    player.Play(
        "tap Corvin Hale; reads is no longer available; lacks Ilan Roe; key 27; reads Ilan Roe is your new commander");
}

TEST(News, LateReportIsAnnouncedAndThenShown) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("raid; reads Your base was raided; wait 1; close; tap Avatar; wait 1; tap What happened; wait 1");
    player.Play(
        "latency 12; tap Corvin Hale; wait 9; reads The server does not answer.; reads Damage; lacks does not answer");
}

// The notice of a battle stays until its report has been read, even if the player reads it elsewhere.
TEST(News, NoticeOfABattleStaysUntilItsReportIsRead) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("raid; reads Your base was raided; wait 1; close; wait 20; reads Defeat");
    player.Play("tap Avatar; wait 1; tap What happened; wait 1; tap Corvin Hale; reads Damage; close; lacks Defeat");
}

TEST(News, QuickSecondReturnKeyClosesNothingElse) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("come-back; reads While you were away; broadcast All well; reads All well; wait 1");
    MisclickGuard::SetOn(true);
    player.Play("key 13; key 13; lacks All well; still While you were away; key 13; lacks While you were away");
    player.Play("come-back; reads While you were away; broadcast All well; reads All well; wait 1");
    UIManager::Inst().CloseDialogWithTag(UIManager::Inst().GetCurrentVisibleFullscreenDialogTag());
    player.Play("key 13; lacks All well; still While you were away; key 13; lacks While you were away");
    player.Play("press 20 387; wait 1; type Soup; broadcast All well; reads All well; wait 1");
    player.Play("key 13; key 13; lacks All well; type 1 question; reads Soup1 question");
    MisclickGuard::SetOn(false);
}

TEST(News, ReturnKeyAnswersAtOnceWhatThePlayersPressHasAsked) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("fast-fleets; bridge 4; join-alliance 11; reload; wait 2; close; launch 60; go 101; wait 1");
    MisclickGuard::SetOn(true);
    player.Play("object Tova Lind; wait 1; type e; reads This player is on your side; key 13; lacks on your side");
    MisclickGuard::SetOn(false);
}

// Some events are sales without any targets. They must lead to the market.
TEST(News, EventWithoutTargetsLeadsToTheMarket) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("bridge 3; level 6; event-day 3; wait 3; close; wait 3; tell s,14,act.SECTOR_900.marketLink,scrap");
    player.Play("tap Mirror; reads Control chip");
}

}  // namespace qd
