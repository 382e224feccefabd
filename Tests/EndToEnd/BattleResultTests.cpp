// Tests how the running game shows the result of a battle.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseWork.h"
#include "Game/Controllers/Base/BattleResults/BattleResultDescr.h"
#include "Game/Controllers/Base/BattleResults/BattleResultManager.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Combat/CombatReplayController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "LocalServer/Fights/BattleGallery.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Random.h"
#include "Platform/Net/Network.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Game/Controllers/Combat/BattleTest.h"
#include "Tests/Support/InterfaceStage.h"
#include <filesystem>
#include <numeric>

namespace qd {

struct AskedReport : ZelObject {
    void Take(const BattleResultResponse& response) { Report = response.Data; }

    Ref<BattleResultDescr> Report;
};

TEST(BattleResult, ReplayStartsAgainWithAllShipsInView) {
    GameRun game({}, {.Folder = testing::TempDir() + "battle-again"});
    PlayedSteps player(game);
    player.Play("go -1; fight FLT_02; battle; wait 12; win; reads Report; wait 1.5; tap Report; wait 2");
    player.Play("tap Watch replay; wait 12; tap Again; wait 1");
    EXPECT_EQ(Context::Root().GetValueOrElse("dialog.combathud.radar", 0), 0)
        << "the radar must be off, since all ships are in view";
}

// While the player watches a replay or another battle, the notice of a victory must wait. If the player has read the
// report meanwhile, the notice mustn't appear.
TEST(BattleResult, VictoryNoticeWaitsForTheEndOfAReplay) {
    GameRun game({}, {.Folder = testing::TempDir() + "battle-told"});
    PlayedSteps player(game);
    player.Play(
        "fast-fleets; close; fight FLT_01; battle; tough-ships; wait 12; win; reads Victory; wait 12; fight FLT_02; battle; wait 12; win;"
        "reads Inventory; tap Avatar; wait 0.6; tap What happened; wait 1; tap Victory against Scout; wait 1;"
        "tap Watch replay; wait 5; tap Leave; wait 2; tap Done; reads  Ore");
}

TEST(BattleResult, VictoryNoticeWaitsForTheEndOfTheNextBattle) {
    GameRun game(
        {}, {.BattleGallery = "LocalServer/BattleGallery.json", .Folder = testing::TempDir() + "battle-hurry"});
    PlayedSteps(game).Play(
        "fast-fleets; close; fight FLT_02; battle; wait 12; win; wait 1.5; gallery; wait 8; lacks  Ore; leave; reads  Ore");
}

TEST(BattleResult, NoNoticeAppearsOnceTheReportWasRead) {
    GameRun game({}, {.Folder = testing::TempDir() + "battle-read"});
    PlayedSteps player(game);
    player.Play(
        "fast-fleets; close; fight FLT_02; battle; wait 12; win; reads Inventory; tap Avatar; wait 0.6; tap What happened;"
        "wait 1; tap Victory against; wait 1; tap Watch replay; wait 5; tap Leave; wait 2; tap Done; wait 3;"
        "lacks Victory");
}

// During a replay, a real battle ends. The first report that the player sees must be that of the real battle.
TEST(BattleResult, BattleThatInterruptsAReplayShowsItsOwnReport) {
    GameRun game({}, {.Folder = testing::TempDir() + "battle-behind-replay"});
    PlayedSteps player(game);
    player.Play(
        "fast-fleets; bridge 3; close; fight FLT_02; battle; wait 12; win; reads Report; wait 1.5; tap Report; wait 2;"
        "tap Watch replay; wait 4; siege; tap Base under attack; wait 4; reads Retreat; win; wait 5;"
        "lacks Watch replay; reads Report");
}

TEST(BattleResult, CanBeReadAndReplayed) {
    GameRun game({}, {.Folder = testing::TempDir() + "battle-result"});
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto isRead = [](std::string_view text) { return GameRun::Texts().find(text) != std::string::npos; };
    const auto battle = [] { return doors::RootView::Combat(); };
    doors::RootView::BaseComms()->Command(Id::FIRST_FLEET, "fight,FLT_01");
    ASSERT_TRUE(game.RunUntil([&] { return battle() && battle()->CurrentState() == CombatState::Begun; }))
        << game.Log.Lines();
    game.Wait(6);  // long enough for the replay to show something

    // The player is asked before a replay takes the place of a running battle. If the replay doesn't exist, the player
    // stays in the battle.
    const Ref<CombatController> fought = battle();
    doors::Views::RequestCombatReplayView("nothing");
    ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "leaveBattle"; })) << game.Look();
    game.TapText("Leave");
    ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "battleReplayFail"; })) << game.Look();
    game.TapText("OK");
    ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "live"; }));
    EXPECT_EQ(battle(), fought);

    Network::Run([&] {  // removes all of the enemy's ships
        battle::Battle& fight = game.Server->GetBattles().Find(battle()->BattleId())->Fight;
        for (const auto& ship : fight.Ships)
            if (ship->Fleet == 1) ship->Health = 0, fight.Remove(*ship);
    });
    ASSERT_TRUE(game.RunUntil([&] { return isRead("Victory"); })) << game.Log.Lines();
    game.RunUntil([&] { return isRead("+"); }, 3);
    game.Picture("battle-won");
    EXPECT_FALSE(battle());

    // The notice leads to the report, and the report to the replay. From there, the player gets back.
    game.TapText("Report");
    ASSERT_TRUE(game.RunUntil([&] { return isRead("Watch replay"); })) << GameRun::Texts() << game.Log.Lines();
    game.Picture("battle-report");
    game.TapText("Watch replay");
    const auto replayed = [] { return dynamic_cast<CombatReplayController*>(doors::RootView::Combat().Get()); };
    ASSERT_TRUE(game.RunUntil([&] {
        return replayed() && CombatView::Current() && !doors::Hud::IsLoadingScreenActive();
    })) << game.Log.Lines();
    EXPECT_EQ(GameRun::Texts().find("Focus"), std::string::npos) << "a replay must not offer orders";
    EXPECT_TRUE(isRead("Vanguard")) << "the replay must show the name of the fleet: " << GameRun::Texts();
    game.TapText("Faster");
    ASSERT_TRUE(game.RunUntil([&] { return isRead("x2"); }));
    game.TapText("Pause");
    EXPECT_TRUE(game.RunUntil([&] { return replayed()->IsPaused() && isRead("Play"); }));
    game.Picture("battle-replay");
    const FxHandle shot = FxManager::Inst().CreateFxObject("hits/miss", {});
    shot.Get()->SetLiveTime(100);
    game.TapText("Again");
    EXPECT_TRUE(game.RunUntil([&] { return !replayed()->IsPaused(); }));
    EXPECT_FALSE(shot) << "effects must disappear when the replay begins again";
    game.TapText("Leave");
    ASSERT_TRUE(game.RunUntil([&] { return !replayed() && isRead("Watch replay"); }))
        << GameRun::Texts() << game.Log.Lines();
    game.TapText("Done");

    const BattleResultManager results(*doors::RootView::Base());
    ASSERT_EQ(results.GetBattleResults().size(), 1u);
    const Ref<AskedReport> asked = New<AskedReport>();
    results.GetBattleResults().front()->RequestBattleReport(
        BattleResultController::ReportCall::Make<&AskedReport::Take>(asked.Get()));
    ASSERT_TRUE(game.RunUntil([&] { return asked->Report != nullptr; }));
    EXPECT_EQ(asked->Report->GetBattleResultOutcomeDisplay().Outcome, BattleResultOutcome::Win);

    doors::Views::RequestCombatReplayView(asked->Report->replayId);
    const auto replay = [] { return dynamic_cast<CombatReplayController*>(doors::RootView::Combat().Get()); };
    ASSERT_TRUE(game.RunUntil([&] { return replay() && CombatView::Current(); })) << game.Log.Lines();
    for (int i = 0; i < 4; ++i) replay()->FastForward();
    EXPECT_EQ(TimeManager::TimeScale, 16);
    ASSERT_TRUE(game.RunUntil([&] { return replay()->IsFinished(); }));
    EXPECT_EQ(Context::Root().GetValueOrElse("instances.combat.setup.isComplete", 0), 1);
    EXPECT_EQ(TimeManager::TimeScale, 1) << "the last explosions must be shown at normal speed";
    doors::Views::LeaveBattle();
    ASSERT_TRUE(game.RunUntil([&] { return doors::RootView::IsInBase(); }));
    EXPECT_FALSE(replay());
    EXPECT_EQ(TimeManager::TimeScale, 1);
    doors::Views::RequestCombatReplayView("nothing");
    EXPECT_TRUE(game.RunUntil([&] { return game.Look() == "battleReplayFail"; })) << game.Look();
}

// The base's server reports the result before the battle's server ends the battle. A player who leaves in between must
// get the notice.
TEST(BattleResult, IsShownIfThePlayerLeftJustBeforeTheEnd) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    doors::RootView::BaseComms()->Command(Id::FIRST_FLEET, "fight,FLT_01");
    ASSERT_TRUE(game.RunUntil([] { return CombatView::Current() && !doors::Hud::IsLoadingScreenActive(); }));
    const Ref<CombatController> battle = doors::RootView::Combat();
    ASSERT_TRUE(game.RunUntil([&] { return battle->CurrentState() == CombatState::Begun; }));
    Network::Run([&] {
        battle::Battle& fight = game.Server->GetBattles().Find(battle->BattleId())->Fight;
        for (const auto& ship : fight.Ships)
            if (ship->Fleet == 1) ship->Health = 0, fight.Remove(*ship);
    });
    const auto hasReport = [] { return !BattleResultManager(*doors::RootView::Base()).GetBattleResults().empty(); };
    ASSERT_TRUE(game.RunUntil(hasReport));
    EXPECT_EQ(GameRun::Texts().find("Victory"), std::string::npos)
        << "the victory must not be announced during the battle";
    doors::Views::LeaveBattle();
    const auto isTold = [] { return GameRun::Texts().find("Victory") != std::string::npos; };
    EXPECT_TRUE(game.RunUntil(isTold)) << GameRun::Texts() << game.Log.Lines();
    game.Picture("battle-left-late");
}

// The player leaves for a map or the base before the notice appears. The servers answer late.
TEST(BattleResult, IsShownIfThePlayerLeavesAtOnce) {
    for (const bool isGoingHome : {false, true}) {
        GameRun game;
        PlayedSteps player(game);
        if (isGoingHome) player.Play("go 101; wait 1");
        player.Play("fight FLT_01; battle; win");
        const auto isComing = [] {
            const IToastDialog* toast = UIManager::Inst().CurrentToast();
            return toast && !toast->WasSeen();
        };
        ASSERT_TRUE(game.RunUntil(isComing)) << isGoingHome << game.Log.Lines();
        player.Play("latency 1");
        if (isGoingHome) doors::Views::RequestBaseView(nullptr);
        else doors::Views::RequestMetaView(101, nullptr);
        player.Play("reads Victory");
    }
}

// Waits until the notice can be tapped: one that has just appeared ignores taps.
static void TapNotice(GameRun& game, std::string_view text) {
    constexpr float DEAF = 0.6f;  // seconds of the game
    float age = 0;
    ASSERT_TRUE(game.RunUntil([&] { return (age += TimeManager::GetDt()) > DEAF; }));
    game.TapText(text);
}

// A dialog offers to beat the same fleet again for coins. It must also report the first victory.
TEST(BattleResult, IsShownBeforeTheOfferOfAnInstantVictory) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    PlayedSteps(game).Play(
        "mission MIS_CON_UPG_09; fast-fleets; wait 3; go 101; wait 3; object Toll crew; wait 3; tap Attack;"
        "battle; wait 3; win; reads Win again; reads Victory; reads They leave without their toll");
}

// When the player leaves the defence of the base, the base must show that the raid goes on, and let the player return.
TEST(Raid, CanBeLeftAndJoinedAgain) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto isRead = [](std::string_view text) { return GameRun::Texts().find(text) != std::string::npos; };
    const auto isSeen = [] { return CombatView::Current() && !doors::Hud::IsLoadingScreenActive(); };
    game.Raid(GameRun::Lasts::AS_USUAL);
    ASSERT_TRUE(game.RunUntil([&] { return isRead("Begins in"); })) << GameRun::Texts();
    EXPECT_TRUE(doors::RootView::IsInBase()) << "the player must stay in the base until the raid begins";
    game.Picture("raid-announced");
    TapNotice(game, "Begins in");
    ASSERT_TRUE(game.RunUntil(isSeen, 10)) << game.Log.Lines();
    game.Picture("raid");
    EXPECT_GE(doors::RootView::Combat()->Modules().size(), 5u);
    const auto isDefended = [] {
        return std::ranges::any_of(
            doors::RootView::Combat()->Ships(), [](const auto& ship) { return ship->Owner.IsPlayerOwnShip; });
    };
    EXPECT_TRUE(game.RunUntil(isDefended, 10)) << "fleets at home must take part in the defence";
    EXPECT_TRUE(game.RunUntil([] { return doors::RootView::Combat()->Facts().BattleRemainingTimer >= 0; }));
    Network::Run([&] {  // gives the ships so much health that the battle goes on
        for (const auto& ship : game.Server->GetBattles().Find(doors::RootView::Combat()->BattleId())->Fight.Ships)
            ship->Health = 1e6f;
    });
    CombatView::Current()->OnSystemAction(ACTION_TYPE::GoBackDialog);
    game.Press("yes");
    ASSERT_TRUE(game.RunUntil([&] {
        return doors::RootView::IsInBase() && !doors::Hud::IsLoadingScreenActive() && isRead("Ends within");
    })) << GameRun::Texts()
        << game.Log.Lines();
    game.Picture("raid-left");
    TapNotice(game, "Ends within");
    EXPECT_TRUE(game.RunUntil(isSeen)) << game.Log.Lines();
}

// Until a raid begins, the base can be used as always. Then open dialogs close, and the player is taken to the defence.
TEST(Raid, BaseIsUsableUntilTheRaidBegins) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
    game.Raid(GameRun::Lasts::AS_USUAL);
    ASSERT_TRUE(game.RunUntil([] { return GameRun::Texts().find("Begins in") != std::string::npos; }));
    const auto begins = [] { return Context::Root().GetValueOrElse("hud.battleNotice.time", 0.f); };
    const float left = begins();
    EXPECT_GT(left, 15);
    for (const BaseWork work : {BaseWork::BUILD, BaseWork::SHIPS, BaseWork::FLEETS}) EXPECT_EQ(WhyNot(work), "");
    doors::RootView::BaseComms()->Launch(Id::FIRST_FLEET);
    const auto isOut = [] {
        return !doors::RootView::Base()->FindObj<BaseFleetController>(Id::FIRST_FLEET)->IsDocked();
    };
    EXPECT_TRUE(game.RunUntil(isOut, 5)) << "the server must let the fleet launch before the raid begins: "
                                         << game.Log.Lines();
    doors::Views::RequestBaseView(nullptr);
    ASSERT_TRUE(game.RunUntil([] { return doors::RootView::IsInBase() && !doors::Hud::IsLoadingScreenActive(); }));
    game.Tap(GameRun::PixelOf(*InterfaceStage::Find("Store")));
    const auto isBuilding = [] { return InterfaceStage::Find("ChosenCard(Clone)") != nullptr; };
    ASSERT_TRUE(game.RunUntil(isBuilding, 5));
    game.Picture("raid-time-to-act");
    game.RunUntil([] { return doors::RootView::BaseInCombat(); }, 2);
    EXPECT_TRUE(isBuilding());
    EXPECT_LT(begins(), left) << "the time until the raid must decrease";
    ASSERT_TRUE(game.RunUntil([] { return doors::RootView::BaseInCombat(); }, 25)) << "the raid must begin";
    EXPECT_NE(WhyNot(BaseWork::BUILD), "");
    game.Press("ok");  // a player with an open dialog is asked first
    EXPECT_TRUE(game.RunUntil([] { return doors::RootView::CurrentViewType() == ViewType::BaseCombat; }, 10))
        << game.Look() << game.Log.Lines();
}

TEST(Raid, AntennaWarnsOfRaidsEarlier) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    game.Server->Change([](server::ServerOptions&, server::World& world) {
        world.Players().front()->Base.Objects.push_back({.Id = 90001, .Type = "MOD_REB_ANT_02", .At = {16, 1}});
    });
    game.Raid(GameRun::Lasts::AS_USUAL);
    ASSERT_TRUE(game.RunUntil([] { return GameRun::Texts().find("Begins in") != std::string::npos; }));
    EXPECT_GT(Context::Root().GetValueOrElse("hud.battleNotice.time", 0.f), 50);
}

TEST(Raid, DoesNotInterruptAnotherBattle) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto isSeen = [](ViewType kind) {
        return CombatView::Current() && doors::RootView::CurrentViewType() == kind
            && !doors::Hud::IsLoadingScreenActive();
    };
    doors::RootView::BaseComms()->Command(Id::FIRST_FLEET, "fight,FLT_01");
    ASSERT_TRUE(game.RunUntil([&] { return isSeen(ViewType::Combat); })) << game.Log.Lines();
    game.Raid(GameRun::Lasts::AS_USUAL);
    ASSERT_TRUE(game.RunUntil([&] { return GameRun::Texts().find("Base under attack") != std::string::npos; }))
        << GameRun::Texts() << game.Log.Lines();
    EXPECT_TRUE(isSeen(ViewType::Combat));
    game.Picture("raid-elsewhere");
    TapNotice(game, "Base under attack");
    EXPECT_TRUE(game.RunUntil([&] { return isSeen(ViewType::BaseCombat); })) << game.Log.Lines();
    const auto clock = [] { return InterfaceStage::Find("Clock/Time")->Get<Label>()->ProcessedText(); };
    const std::string before = clock();
    EXPECT_TRUE(game.RunUntil([&] { return clock() != before; })) << "the clock must show the time of the new battle";
}

// The player may have missed the notice of a raid, for example because a chat has covered it. Whichever way the player
// comes home, the raid must be shown.
TEST(Raid, IsShownHoweverThePlayerComesHome) {
    GameRun game;
    PlayedSteps player(game);
    const auto goHome = [&](ViewType where) {
        const char* menu = where == ViewType::Base ? "object 101:1001; button View" : "object 101:1001; button Join";
        for (const char* way : {menu, "tap Base"}) {
            player.Play("go 101; wait 1");
            player.Play(way);
            EXPECT_TRUE(game.RunUntil(
                [&] { return doors::RootView::CurrentViewType() == where && !doors::Hud::IsLoadingScreenActive(); },
                10))
                << way;
        }
    };
    goHome(ViewType::Base);
    player.Play("go 101");
    game.Raid(GameRun::Lasts::AS_USUAL);
    player.Play("tap Later");
    ASSERT_TRUE(game.RunUntil([] { return doors::RootView::BaseInCombat(); }, 25));
    MisclickGuard::SetOn(true);
    player.Play("tap Bookmarks; wait 1; key 27; key 27; wait 3");
    MisclickGuard::SetOn(false);
    EXPECT_NE(doors::RootView::CurrentViewType(), ViewType::BaseCombat)
        << "a quick second Back key must not open the raid";
    goHome(ViewType::BaseCombat);
}

TEST(BattleResult, QuickSecondBackKeyDoesNotAskWhetherToQuit) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("fight FLT_02; battle; win; reads Victory; wait 2");
    MisclickGuard::SetOn(true);
    player.Play("key 27; key 27; lacks Victory; lacks Quit game");
    MisclickGuard::SetOn(false);
}

TEST(BattleResult, ShowsTheMedalsWon) {
    GameRun game;
    PlayedSteps(game).Play("fight BASE_2; battle; wait 1; win; reads +4 Medals; tap Report; reads 4\nMedals");
}

// Raiders aren't players and have no base. Their row in the list of attackers must lead to the report.
TEST(Raid, ListOfAttackersLeadsToTheReport) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("raid; wait 3; close; go 101; wait 1; tap Bookmarks; wait 1; tap Attackers; wait 1");
    for (const char* pressed : {"BookmarkRow(Clone)/Report", "Corvin Hale"})
        player.Play(
            fmt::format("tap {}; reads Total defeat; wait 1; key 27; reads Attacks on you: 1; wait 1", pressed));
}

// While the player is in another battle, the game doesn't switch to the raid on the base before that battle ends.
TEST(Raid, IsOfferedAfterAnotherBattle) {
    GameRun game;
    PlayedSteps(game).Play(
        "fight FLT_02; battle; raiders 1; reads Base under attack; win; reads They attack in;"
        "tap Later; reads Victory; reads Begins in");
}

TEST(Raid, IsAnnouncedDuringAnAttackOnAnotherBase) {
    GameRun game;
    PlayedSteps(game).Play(
        "fast-fleets; bridge 3; wait 2; close; go 101; wait 1; close; object Wanda Pryce; tap Attack; battle; tough-ships; wait 2;"
        "key 27; tap Leave; wait 5; object Wanda Pryce; tap Join; battle; raiders 1; reads Base under attack");
}

// The times in a replay differ from those of the present raid.
TEST(Raid, ReplayShowsWhenTheRaidBegins) {
    GameRun game(
        {}, {.BattleGallery = "LocalServer/BattleGallery.json", .Folder = testing::TempDir() + "raid-in-replay"});
    PlayedSteps(game).Play("close; gallery; wait 4; raiders 1; reads Base under attack; reads Begins in");
}

TEST(Replay, RestartResetsRemainingTimes) {
    GameRun game(
        {}, {.BattleGallery = "LocalServer/BattleGallery.json", .Folder = testing::TempDir() + "replay-again"});
    PlayedSteps(game).Play("close; gallery; battle; wait 9; lacks 59s; tap Again; reads 59s");
}

TEST(Replay, RestartRemovesAFriendWhoJoinedLater) {
    GameRun game(
        {}, {.BattleGallery = "LocalServer/BattleGallery.json", .Folder = testing::TempDir() + "friend-again"});
    PlayedSteps(game).Play(
        "close; gallery; battle; wait 45; reads Friend; tap Again; wait 1; lacks Friend; wait 45; "
        "reads Friend");
}

TEST(Replay, CanBeSharedInAChat) {
    GameRun game(
        {}, {.BattleGallery = "LocalServer/BattleGallery.json", .Folder = testing::TempDir() + "replay-shared"});
    PlayedSteps(game).Play(
        "close; gallery; battle; wait 1; press 20 388; wait 1; tap GroupTab; wait 1; press 475 388; wait 1; tap Share; "
        "wait 1; tap Buttons/yes; reads Captain against");
}

// Some servers also record the message that ends a battle. The replay must still offer to watch it again.
TEST(Replay, RecordedEndMessageStillAllowsARestart) {
    const std::string folder = testing::TempDir() + "replay-end", gallery = testing::TempDir() + "replay-end.json";
    ASSERT_TRUE(WriteFile(gallery, R"([{"at": 0, "for": 2, "begin": {"isfullstate": true, "playerstates": [
        {"userid": 1001, "side": 1, "fleetstate": {"shipstates": [{"x": 0, "y": 0, "rotation": 0,
            "entity": {"serverInd": 1, "typeId": "HullA", "health": 1}}]}}]}, "then": {"battleTime": 9000}},
        {"at": 2, "for": 0.2, "begin": {"battleEnd": true}}])"));
    GameRun game({}, {.BattleGallery = gallery, .Folder = folder});
    PlayedSteps(game).Play("close; gallery; battle; wait 6; reads Again");
}

// The player joins a battle in which others are already fighting.
TEST(Battle, LatePlayerReadsThatTheyJoinIn) {
    const std::string gallery = testing::TempDir() + "late.json";
    ASSERT_TRUE(WriteFile(gallery, R"([{"at": 0, "for": 20, "begin": {"isfullstate": true, "playerstates": [
        {"userid": 2001, "side": 2, "fleetstate": {"shipstates": [{"x": 0, "y": 0, "rotation": 0,
            "entity": {"serverInd": 1, "typeId": "HullA", "health": 1}}]}}]}, "then": {"battleTime": 90000}},
        {"at": 4, "for": 0.2, "begin": {"playerstates": [{"userid": 1001, "side": 1, "joinCountdownTime": 9000,
            "fleetstate": {"shipstates": [{"x": 300, "y": 0, "rotation": 0,
            "entity": {"serverInd": 2, "typeId": "HullA", "health": 1}}]}}]}}])"));
    GameRun game({}, {.BattleGallery = gallery, .Folder = testing::TempDir() + "late"});
    PlayedSteps(game).Play("close; tell v,60,bj,gallery; battle; wait 4; reads You join in; lacks Battle begins");
}

// Ships can fly over asteroids in a battle. The menu of an asteroid is only for the owner of the base.
TEST(Battle, AsteroidsOfABaseIgnoreTaps) {
    const std::string gallery = testing::TempDir() + "asteroid.json";
    ASSERT_TRUE(WriteFile(gallery, R"([{"at": 0, "for": 20, "begin": {"isfullstate": true, "playerstates": [
        {"userid": 2001, "side": 2, "basestate": {"modulestates": [{"gridX": 0, "gridY": 0,
            "entity": {"serverInd": 1, "typeId": "AST_REB_01", "health": 1}}]}}]}, "then": {"battleTime": 90000}}])"));
    GameRun game({}, {.BattleGallery = gallery, .Folder = testing::TempDir() + "asteroid"});
    PlayedSteps(game).Play("close; tell v,60,bj,gallery; battle; wait 1");
    const CombatView* view = CombatView::Current();
    ASSERT_TRUE(view);
    const auto* asteroid = view->BattleController().FindFirstObj<CombatBonusNodeController>();
    ASSERT_TRUE(asteroid);
    const ControlledEntity* seen = view->GetEntityFromController(*asteroid);
    ASSERT_TRUE(seen);
    EXPECT_FALSE(seen->HasEvents());
}

// ---- The gallery of battles ----

static void CollectTree(std::set<std::string>& lines, const Context& node, const std::string& path) {
    for (const std::string_view key : node.Keys()) {
        if (key == "setup") continue;  // this key marks a replay
        const std::string place = path + "." + std::string(key);
        const ContextValue value = node.GetRawValue(key);
        if (const auto* below = dynamic_cast<const Context*>(value.Node())) CollectTree(lines, *below, place);
        else lines.insert(place + "=" + node.Process("[" + std::string(key) + "]") + "\n");
    }
}

static std::string BattleTree() {
    std::set<std::string> lines;
    CollectTree(lines, *Context::Root().Exists("instances.combat"), "");
    return std::accumulate(lines.begin(), lines.end(), std::string());
}

static std::vector<WeakRef<ObjectController>> ObjectsOf(const CombatController& battle) {
    return {battle.AllObjects().begin(), battle.AllObjects().end()};
}

TEST(BattleGallery, ReplayMatchesTheLiveBattle) {
    GameRun game(
        {}, {.BattleGallery = "LocalServer/BattleGallery.json", .Folder = testing::TempDir() + "battle-gallery"});
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    Random random(1);
    const auto frame = [&] { return static_cast<float>(random.Range(4, 60)) / 1000; };
    std::vector<WeakRef<ObjectController>> made;

    server::BattleGallery gallery;
    std::string problem;
    ASSERT_TRUE(gallery.Load("LocalServer/BattleGallery.json", problem)) << problem;
    const Ref<FakeBattleStates> states = New<FakeBattleStates>();
    Ref<CombatController> live = New<CombatController>(
        New<NullBattleComms>(), states, BattleStart{.IsSpectator = true});
    for (int index = 0; index < gallery.Count(); ++index) {
        gallery.Write(index, server::BattleGallery::PLAYER, *states->Add());
        for (float left = 0.2f; left > 0;) {
            const float dt = frame();
            live->Update(dt);
            left -= dt;
        }
    }
    const std::string seen = BattleTree();
    EXPECT_EQ(seen.find("=nan"), std::string::npos) << seen;
    EXPECT_EQ(seen.find("=inf"), std::string::npos);
    made = ObjectsOf(*live);
    EXPECT_GT(made.size(), 30u);
    live->Dispose();
    live = nullptr;
    game.RunFrames(2);
    for (const auto& object : made) EXPECT_FALSE(object.Hold()) << object.Hold()->Id();

    doors::Views::RequestCombatReplayView("gallery");
    const auto replay = [] { return dynamic_cast<CombatReplayController*>(doors::RootView::Combat().Get()); };
    ASSERT_TRUE(game.RunUntil([&] { return replay() && CombatView::Current(); })) << game.Log.Lines();
    for (int round = 0; round < 2; ++round) {
        if (round > 0) replay()->Restart();
        while (!replay()->IsFinished()) replay()->Update(frame());
        EXPECT_EQ(BattleTree(), seen) << round;
    }
    made = ObjectsOf(*replay());
    doors::Views::LeaveBattle();
    EXPECT_TRUE(game.RunUntil([] { return doors::RootView::IsInBase() && !doors::Hud::IsLoadingScreenActive(); }));
    for (const auto& object : made) EXPECT_FALSE(object.Hold()) << object.Hold()->Id();
}

}  // namespace qd
