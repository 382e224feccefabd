#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseQueueAgent.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Game/Views/Battle/BattleOrders.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Engine/Script/ScriptWait.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/EndToEnd/Steps/HastyPlayer.h"
#include "Tests/EndToEnd/Steps/MonkeyPlayer.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

void ShowDialog(std::string_view name) {
    doors::Popups::Add(
        {.Tag = std::string(name), .Title = std::string(name), .Buttons = {popups::OK}, .Dismissable = true});
}

struct DialogSchedulerTest : testing::Test {
    void SetUp() override {
        ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines();
        ASSERT_TRUE(Game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
        Wait(5.5);  // seconds; no question opens by itself in this time
    }

    void Wait(double seconds) { Game.Wait(seconds); }

    static void Schedule(std::string_view name, DialogScheduler::Kind kind, std::string_view notice = "") {
        DialogScheduler::Schedule({.Id = std::string(name),
            .What = kind,
            .Open = Call::Make<&ShowDialog>(nullptr, std::string(name)),
            .Notice = std::string(notice)});
    }

    bool Opens(std::string_view name, double seconds = 10) {
        const auto isSeen = [&] { return Game.Look() == name && InterfaceStage::Find("GenericPopupDialog(Clone)"); };
        return Game.RunUntil(isSeen, seconds);
    }

    void PressBack() {
        Input::Shared().AddKeyEvent({.IsDown = true, .Key = KeyCode::ESCAPE});
        Game.RunFrames(2);
        Input::Shared().AddKeyEvent({.IsDown = false, .Key = KeyCode::ESCAPE});
        Game.RunFrames(3);
    }

    GameRun Game;
};

TEST_F(DialogSchedulerTest, DoesNotDisturbABusyPlayer) {
    const Vector2 build = GameRun::PixelOf(*InterfaceStage::Find("Store"));
    Schedule("box", DialogScheduler::Kind::REWARD);
    for (int press = 0; press < 8; ++press) {
        Game.Tap({560, 700});
        Wait(0.4);
        ASSERT_EQ(Game.Look(), "live") << "no dialog may open while the player keeps tapping";
    }
    const auto isLoading = [] { return UIManager::Inst().IsDialogInLoadingQueue("GenericPopup_box"); };
    for (const bool isSeen : {false, true}) {
        ASSERT_TRUE(isSeen ? Opens("box") : Game.RunUntil(isLoading, 10)) << isSeen << Game.Log.Lines();
        if (isSeen) PressBack();
        EXPECT_EQ(Game.Look(), "box") << "the Back key must not close a dialog that has only just opened";
        Game.Tap(build);
        ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("ChosenCard(Clone)"); }))
            << "the tap must open the list of buildings under the new dialog: " << isSeen << Game.Look();
        Wait(3);
        EXPECT_NE(Game.Look(), "box") << "the dialog must wait until the player has finished";
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    }
    ASSERT_TRUE(Opens("box"));
    Wait(0.6);
    PressBack();
    EXPECT_EQ(Game.Look(), "live") << "the Back key must close a dialog that the player has seen";
}

TEST_F(DialogSchedulerTest, OpensNoOffersDuringAChat) {
    doors::Chat::Write("Hello");
    ASSERT_TRUE(Game.RunUntil([] { return doors::Chat::IsOpen(); }));
    Wait(1);
    Game.Tap(GameRun::PixelOf(*InterfaceStage::Find("Send")));
    Schedule("offer", DialogScheduler::Kind::NEWS);
    EXPECT_FALSE(Opens("offer", 4)) << "no offer may open during a chat";
    EXPECT_TRUE(doors::Chat::IsOpen());
    EXPECT_TRUE(Opens("offer"));
}

TEST_F(DialogSchedulerTest, BackKeyForAClosedDialogClosesNothingElse) {
    Game.Tap(GameRun::PixelOf(*InterfaceStage::Find("Store")));
    const auto isStoreOpen = [] { return InterfaceStage::Find("ChosenCard(Clone)") != nullptr; };
    ASSERT_TRUE(Game.RunUntil(isStoreOpen)) << Game.Look();
    MisclickGuard::SetOn(true);
    ShowDialog("answered");
    ASSERT_TRUE(Opens("answered"));
    Wait(1);
    UIManager::Inst().CloseDialogWithTag(doors::Popups::GetGenericPopupTag("answered"));
    PressBack();
    EXPECT_TRUE(isStoreOpen()) << "a Back key meant for the closed dialog must not close the store";
    Wait(1);
    PressBack();
    EXPECT_TRUE(Game.RunUntil([&] { return !isStoreOpen(); }));
    PressBack();
    Wait(1);
    EXPECT_EQ(Game.Look(), "live") << "a quick second Back key must not ask whether to quit the game";
    PressBack();
    EXPECT_TRUE(Game.RunUntil([&] { return Game.Look() == "quitgame"; })) << Game.Look();
    MisclickGuard::SetOn(false);
}

// For two minutes, a player taps about once a second while all kinds of dialogs are scheduled. No dialog may receive a
// tap that wasn't meant for it.
TEST_F(DialogSchedulerTest, NewDialogsReceiveNoTapsOfAHastyPlayer) {
    using enum DialogScheduler::Kind;
    Game.Speed = 5;
    HastyPlayer& player = HastyPlayer::Shared();
    player.Begin(Game);
    int shown = 0;
    for (const DialogScheduler::Kind kind : {REWARD, NEWS, RESULT, ALARM, REWARD, OFFER, NEWS, RESULT}) {
        const std::string name = "dialog" + std::to_string(++shown);
        Schedule(name, kind);
        player.Wait(Game, 15);
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    }
    player.End();
    Game.Speed = 1;
    const std::string log = Game.Log.Lines();
    size_t came = 0;
    for (size_t at = log.find("Opens by itself: dialog"); at != log.npos;
        at = log.find("Opens by itself: dialog", at + 1))
        ++came;
    EXPECT_GT(came, 0u) << "some dialogs must have opened";
    EXPECT_GT(player.Presses(), 5);
    EXPECT_EQ(player.Taken(), 0) << player.Tell();
}

// The environment variable SEED chooses another game. With STORY, everything that is tapped is printed.
Ref<MonkeyPlayer> MakeMonkey(GameRun& game) {
    const char* seed = std::getenv("SEED");
    const auto monkey = New<MonkeyPlayer>(game, seed ? std::atoi(seed) : 1);
    monkey->IsTelling = std::getenv("STORY") != nullptr;
    return monkey;
}

// Plays the first twenty minutes of a new player at random, while dialogs open by themselves.
TEST(MonkeyRun, FindsNoFaultsAsANewPlayer) {
    GameRun game(
        [](server::ServerOptions& options, server::World&) { options.HasLessons = true; }, {}, GameRun::Who::BEGINNER);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    constexpr int MINUTES = 20;
    const auto monkey = MakeMonkey(game);
    monkey->Play(MINUTES);
    EXPECT_GT(monkey->Presses(), 30 * MINUTES);
    EXPECT_EQ(monkey->MisdirectedPresses(), "");
    EXPECT_EQ(monkey->BadPopups(), "");
    EXPECT_EQ(monkey->Unreadable(), "");
    ptrdiff_t missions = 0;
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        missions = std::ranges::count(world.Players().front()->Base.Find("Missions")->Values, "claim",
            [](const auto& value) { return value.second; });
    });
    EXPECT_GT(missions, 3) << "the new player must finish missions";
}

TEST(MonkeyRun, FindsNoFaultsAsAnExperiencedPlayer) {
    for (const char* state : {"bridge 5; lead-alliance; reload; latency 1", "bridge 3; siege"}) {
        SCOPED_TRACE(state);
        GameRun game;
        PlayedSteps(game).Play(state);
        const auto player = MakeMonkey(game);
        player->IsFast = true;
        player->Play(4);
        EXPECT_GT(player->Presses(), 120);
        EXPECT_EQ(player->MisdirectedPresses(), "");
        EXPECT_EQ(player->FaultsFound(), "") << "there must be no errors in the log and no orders that were sent twice";
    }
}

TEST_F(DialogSchedulerTest, OpensOnlyWhatIsStillNeeded) {
    const auto ended = New<ScriptWait>();
    DialogScheduler::Schedule(
        {.Id = "ended", .What = DialogScheduler::Kind::SPEECH, .Open = Call::Make<&ScriptWait::Finish>(ended.Get())});
    ended->Dispose();
    Schedule("answered", DialogScheduler::Kind::SPEECH);
    ASSERT_TRUE(Opens("answered"));
    EXPECT_EQ(Game.Log.Lines().find("Opens by itself: ended"), std::string::npos);
    Wait(0.6);
    PressBack();
    doors::Views::RequestMetaView(doors::Maps::HomePlanet(), nullptr);
    ASSERT_TRUE(Game.RunUntil([] { return doors::RootView::CurrentViewType() == ViewType::Planet; }));
    ASSERT_TRUE(Game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
    EXPECT_FALSE(Opens("answered", 5)) << "a dialog that the player has read must not open again";
}

TEST_F(DialogSchedulerTest, AsksNothingWhileTheBaseIsDamaged) {
    Game.Raid();
    const auto isHurt = [] {
        return doors::RootView::Base()->FindObj<ModuleController>(&BaseQueueAgent::IsDamagedOrRepairing) != nullptr;
    };
    ASSERT_TRUE(Game.RunUntil(isHurt)) << Game.Log.Lines();
    Schedule("question", DialogScheduler::Kind::QUESTION);
    Game.Speed = 10;
    for (int i = 0; i < 6; ++i) {
        Wait(1);
        if (Game.Look() != "question") UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    }
    EXPECT_NE(Game.Look(), "question");
    EXPECT_TRUE(isHurt());
    Game.Speed = 1;
}

// If the player was busy for an hour, the questions that have waited mustn't all come at once.
TEST_F(DialogSchedulerTest, LeavesMinutesBetweenQuestions) {
    Schedule("first", DialogScheduler::Kind::QUESTION);
    Schedule("second", DialogScheduler::Kind::QUESTION);
    Game.Speed = 5;
    ASSERT_TRUE(Opens("first", 12)) << Game.Look();
    Wait(3);
    Game.Press("ok");
    EXPECT_FALSE(Opens("second", 48)) << "the second question must wait for four minutes";
    EXPECT_TRUE(Opens("second", 24));
    Game.Speed = 1;
}

TEST_F(DialogSchedulerTest, OpensDialogsOneByOneAndNoneInABattle) {
    doors::RootView::BaseComms()->Command(Id::FIRST_FLEET, "fight,FLT_01");
    const auto isFighting = [] { return CombatView::Current() && !doors::Hud::IsLoadingScreenActive(); };
    Schedule("question", DialogScheduler::Kind::QUESTION);
    Schedule("news", DialogScheduler::Kind::NEWS, "Somebody has news");
    Schedule("box", DialogScheduler::Kind::REWARD);
    ASSERT_TRUE(Game.RunUntil(isFighting))
        << "the battle must begin although a dialog has just opened: " << Game.Log.Lines();
    ASSERT_TRUE(InterfaceStage::Find("Retreat"));
    Game.Tap(GameRun::PixelOf(*InterfaceStage::Find("Retreat")));
    EXPECT_FALSE(CombatView::Current()->Orders().IsRetreating()) << "a tap meant for the base must not order a retreat";
    Wait(3);
    ASSERT_EQ(Game.Look(), "live") << "no dialog may open in a battle";
    PressBack();
    ASSERT_TRUE(Opens("leaveBattle")) << "the game must ask before the player leaves a battle";
    Game.Press("no");
    EXPECT_TRUE(isFighting());
    PlayedSteps(Game).Play("win");
    ASSERT_TRUE(Opens("box", 60)) << "the most important dialog must open first: " << Game.Look();
    Wait(0.6);
    Game.Press("ok");
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::FindText("Somebody has news"); }))
        << "the news must be shown next";
}

TEST_F(DialogSchedulerTest, LeavesTimeToReadAVictoryNotice) {
    PlayedSteps player(Game);
    player.Play("fight FLT_02; battle; wait 1");
    Schedule("paid", DialogScheduler::Kind::RESULT);
    player.Play("win; reads Victory; wait 4; reads Victory");
    EXPECT_NE(Game.Look(), "paid");
    EXPECT_TRUE(Opens("paid", 15));
}

// When a lesson has begun, no other dialog may open before its first text is there, even if the server is slow.
TEST(SlowServer, NothingOpensBeforeTheFirstTextOfALesson) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps(game).Play(
        "mission MIS_NAV_BAT_04; lessons; wait 4; close; latency 1; wait 2; try Skip lesson; wait 62; raid;"
        "reads This button shows the whole sector; lacks Your base was raided; wait 1; tap Skip lesson; reads Your base was raided");
}

// A gift is shown only here. If the player hasn't seen it, its dialog must open again.
TEST_F(DialogSchedulerTest, ReopensGiftsThatWereNotSeen) {
    const auto areSeen = [] {
        const DialogPackage* gifts = UIManager::Inst().GetDialogPackageWithTag("FWRet");
        return gifts && gifts->Dialog();
    };
    PlayedSteps player(Game);
    player.Play("gifts 2");
    ASSERT_TRUE(Game.RunUntil(areSeen, 60)) << Game.Look();
    Game.Tap({560, 700});
    EXPECT_FALSE(areSeen()) << "a tap that was meant for the base must close the new dialog";
    ASSERT_TRUE(Game.RunUntil(areSeen, 60)) << Game.Look();
    player.Play("reads Your third gift; wait 1; key 27; wait 1; lacks Your third gift");
    EXPECT_FALSE(Game.RunUntil(areSeen, 60)) << "a gift that the player has taken must not be shown again";
}

// On this day, both a story and an offer of the store are due. The story must come first.
TEST_F(DialogSchedulerTest, ShowsAStoryBeforeAnOffer) {
    PlayedSteps(Game).Play("bridge 4; event-day 12; wait 8; reads had to leave them all");
}

}  // namespace
}  // namespace qd
