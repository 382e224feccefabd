#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/UIControllers/Markers/ModuleMarker.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/Script/ScriptManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "LocalServer/World/Story.h"
#include "Platform/Widgets/Follower.h"
#include "Platform/Widgets/InputLock.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/EndToEnd/Steps/MonkeyPlayer.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

constexpr std::string_view HELLO = "Welcome, captain.", MINE = "That mine is full of ore",
                           BUILD = "One mine isn't enough.";

// Somebody plays for the first time and gets the lessons.
struct LessonRun : testing::Test {
    LessonRun()
        : Game([](server::ServerOptions& options, server::World&) { options.HasLessons = true; }, {},
              GameRun::Who::BEGINNER) {}

    void SetUp() override { ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines(); }

    bool Says(std::string_view words) {
        return Game.RunUntil([&] { return GameRun::Texts().find(words) != std::string::npos; }, 20);
    }

    bool IsSilent() {
        return Game.RunUntil(
            [] {
                return !ScriptManager::Inst().HasRunningScript() && !InterfaceStage::Find("Conversation(Clone)")
                    && !InterfaceStage::Find("TutorialArrow(Clone)");
            },
            20);
    }

    // Checks that the interface isn't locked.
    void ExpectUsable() {
        const SceneObject* build = InterfaceStage::Find("Store");
        ASSERT_TRUE(build && UIManager::Inst().UIRoot()->IsActiveInHierarchy());
        EXPECT_TRUE(InputLock::Allows(*build));
        EXPECT_FALSE(doors::Hud::IsLoadingScreenActive());
    }

    void ExpectFree() {
        EXPECT_TRUE(IsSilent()) << Game.Log.Lines();
        ExpectUsable();
    }

    void GoTo(std::string_view step) {  // plays from the beginning until this step
        if (step == MINE) {
            ASSERT_TRUE(Says(HELLO) && Says("Tap to continue")) << Game.Log.Lines();
            Continue();
        }
        ASSERT_TRUE(Says(step)) << Game.Log.Lines();
    }

    void Skip() {
        Game.RunFrames(60);
        Game.TapPart("SkipTutorialButton(Clone)");
    }

    void Continue() { Game.RunFrames(30), Game.Tap({300, 300}); }

    GameRun Game;
};

TEST_F(LessonRun, LeadsANewPlayerToTheirFirstBuilding) {
    ASSERT_TRUE(Says(HELLO)) << Game.Log.Lines();
    ASSERT_TRUE(Says("Tap to continue"));
    Continue();
    ASSERT_TRUE(Says(MINE)) << Game.Log.Lines();
    Game.RunFrames(30);
    Game.TapBuilding(Id::ORE_MINE);
    Game.RunFrames(60);
    ASSERT_TRUE(ScriptIDRegistry::Inst().GetObject("contextMenu.Bank"));
    Game.Tap(GameRun::PixelOf(*ScriptIDRegistry::Inst().GetObject("contextMenu.Bank")));
    ASSERT_TRUE(Says(BUILD)) << Game.Log.Lines();
    Game.TapPart("Store");
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("ChosenCard(Clone)/Buttons/First") != nullptr; }))
        << "the lesson must let the player open the list of buildings";
    Game.RunFrames(60);
    EXPECT_TRUE(GameRun::Texts().find(BUILD) != std::string::npos && !InterfaceStage::Find("Subtitle"))
        << "the lesson's text must replace the dialog's subtitle";
    Game.TapPart("ChosenCard(Clone)/Buttons/First");
    ExpectFree();
    Game.TapPart("Store");
    EXPECT_TRUE(Says("still to build")) << "the dialog must show its own subtitle again after the lesson";
}

// A battle ends whatever the lesson was explaining. A tap on an enemy is enough to begin.
TEST_F(LessonRun, FirstBattleWaitsForATapOnAnEnemy) {
    GoTo(MINE);
    doors::RootView::BaseComms()->Command(Id::FIRST_FLEET, "fight,FLT_01");
    ASSERT_TRUE(Says("attack first")) << Game.Log.Lines();
    const CombatView* battle = CombatView::Current();
    ASSERT_TRUE(battle);
    Game.Wait(1);
    const auto enemy = std::ranges::find_if(battle->AllShips(), [](const WeakRef<Ship>& ship) {
        return ship && ship->ShipController() && !ship->ShipController()->IsFriendlySide();
    });
    ASSERT_NE(enemy, battle->AllShips().end());
    Game.Tap(battle->OnScreen(**enemy)->Center());
    EXPECT_TRUE(Says("Now drag one of our ships")) << Game.Log.Lines();
}

// A lesson can be interrupted at any step. It must continue later, and mustn't leave the interface locked.
TEST_F(LessonRun, ContinuesAfterInterruptionsAndCanBeSkipped) {
    const auto recover = [&] {
        EXPECT_FALSE(ScriptManager::Inst().HasRunningScript() || InputLock::LockUIInput);
        Game.Press("ok");
    };

    const struct {
        std::string_view Name;
        std::function<void()> Happen;
    } TROUBLES[] = {
        {"reload", [] { doors::Session::ReloadGame("test"); }},
        {"lost connection",
            [&] {
                Game.Server->ForPlayers([](server::GatewaySession& session) { session.Cut(); });
                ASSERT_TRUE(Game.RunUntil([] { return qd::Game::Inst()->IsDisconnecting(); }));
                ASSERT_EQ(Game.Run(), "dc");
                recover();
            }},
        {"silent server",
            [&] {
                Game.Server->Change([](server::ServerOptions& options, server::World&) { options.IsSilent = true; });
                Game.Speed = 20;
                EXPECT_TRUE(Game.RunUntil([] { return qd::Game::Inst()->IsDisconnecting(); })) << Game.Log.Lines();
                Game.Speed = 1;
                Game.Server->Change([](server::ServerOptions& options, server::World&) { options.IsSilent = false; });
                ASSERT_EQ(Game.Run(), "dc");
                recover();
            }},
    };

    for (const std::string_view step : {HELLO, MINE, BUILD}) {
        for (const auto& trouble : TROUBLES) {
            SCOPED_TRACE(fmt::format("{} at \"{}\"", trouble.Name, step));
            GoTo(step);
            trouble.Happen();
            ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines();
            ASSERT_TRUE(Says(step == BUILD ? BUILD : HELLO)) << "the lesson must begin again";
            ExpectUsable();
        }
        GoTo(step);
        if (step != HELLO) Skip();  // the next lesson begins then
    }
    ExpectFree();
}

TEST_F(LessonRun, ShowsTheMissionAfterALostConnection) {
    GoTo(HELLO);
    PlayedSteps(Game).Play(
        "reads Build a second ore mine; cut; wait 1; tap Connect again; reads Build a second ore mine");
}

TEST_F(LessonRun, CanBeSkippedAtItsFirstText) {
    GoTo(HELLO);
    Skip();
    GoTo(BUILD);
    ExpectUsable();
}

// The Back key asks whether to skip a lesson. While that question is open, the lesson mustn't continue.
TEST_F(LessonRun, PausesWhileThePlayerIsAskedAboutSkipping) {
    GoTo(HELLO);
    PlayedSteps(Game).Play("reads Tap to continue; key 27; reads Skip this?; key 27; wait 1");
    EXPECT_TRUE(Says(HELLO));
    PlayedSteps(Game).Play("key 27; wait 1; twice Go on; wait 1");
    EXPECT_TRUE(Says(HELLO));
    Continue();
    EXPECT_TRUE(Says(MINE));
}

// After a busy hour, several lessons have waited. They must come at the first pause, but not all at once. The player
// has lost a raid, since another text would come otherwise.
TEST(Lessons, LeaveAPauseBetweenThem) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::Player& player = *world.Players().front();
        player.Social.StoryDates[server::story::FIRST_RAID_LOST] = 1;
        // marks both lessons as done, since they would wait until the player does something
        for (const char* task : {"LS_REPAIR", "LS_CREW"})
            server::BaseChange(player.Base, game.Server->GetDefinitions())
                .Set(*player.Base.Find("ScriptTriggerSystem"), fmt::format("triggers.{}.state", task), 1);
    });
    PlayedSteps(game).Play("mission MIS_NAV_FLD_01; lessons; close");
    std::vector<int> begun;
    for (int second = 0; second < 240; ++second) {
        const std::string log = game.Log.Lines();
        size_t count = 0;
        for (size_t at = 0; (at = log.find("Opens by itself: speech", at)) != log.npos; ++at) ++count;
        if (count > begun.size()) begun.push_back(second);
        if (InterfaceStage::FindText("Tap to continue")) game.TapText("Tap to continue");
        else game.Wait(1);
    }
    ASSERT_GE(begun.size(), 2u);
    for (size_t i = 1; i < begun.size(); ++i) EXPECT_GT(begun[i] - begun[i - 1], 50);
    EXPECT_FALSE(game.Server->GetTranscript().Has("letter_hale_1"));
}

// When the mission begins, the marker of the building must appear, even if nothing else in the base changes.
TEST(Lessons, MarkTheirBuildingWhenTheirMissionBegins) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps(game).Play(
        "mission MIS_CON_UPG_05; close; lessons; wait 4; tap Skip lesson; wait 3; close;"
        "tell s,13,triggers.LS_SHIP.type.visualDepends,MIS_LATER; wait 2");
    const auto isMarked = [] {
        const Ref<BaseController> base = doors::RootView::Base();
        const Ref<ModuleController> factory = base->GetMainBaseObject<ModuleController>(BaseNames::TAG_SHIPFACTORY);
        return std::ranges::any_of(InterfaceRoot::All().front()->Object().GetAllInSubtree<ModuleMarker>(),
            [&](const ModuleMarker* marker) { return factory && marker->IsFor(*factory, "lesson"); });
    };
    EXPECT_FALSE(isMarked());
    PlayedSteps(game).Play("tell s,17,MIS_LATER.state,visible");
    EXPECT_TRUE(game.RunUntil(isMarked));
}

TEST(Lessons, DoNotCoverTheResources) {
    for (const int width : {1280, 1024}) {
        GameRun game({}, {}, GameRun::Who::BEGINNER);
        ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
        PlayedSteps(game).Play(
            fmt::format("size {} {}; mission MIS_CON_UPG_05; close; lessons; wait 4; tap Skip lesson;"
                        " wait 2; tap Missions/Mission; wait 5; tap Build ship; reads Now build the ship",
                width, width == 1024 ? 768 : 800));
        game.RunFrames(2);
        const SceneObject *task = InterfaceStage::Find("Conversation(Clone)/Small"),
                          *purse = InterfaceStage::Find("ShipFactoryDialog(Clone)/Purse"),
                          *first = purse ? purse->FindChild("Ore") : nullptr;
        ASSERT_TRUE(task && first);
        EXPECT_FALSE(BoundsOf(*task, *task)->Overlaps(*BoundsOf(*first, *task)));
    }
}

TEST(Lessons, LeadToShipsWithWeapons) {
    GameRun game(
        [](server::ServerOptions& options, server::World&) { options.HasLessons = true; }, {}, GameRun::Who::BEGINNER);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto monkey = New<MonkeyPlayer>(game, 1);
    monkey->IsLed = true;
    monkey->Play(11);
    int armed = 0, unarmed = 0;
    for (const auto& ship : doors::RootView::Base()->FindAllObjectsOf<BaseShipController>())
        if (ship->IsAvailableShip()) ++(ship->Node().GetValueOrElse("dps", 0) > 0 ? armed : unarmed);
    EXPECT_GE(armed, 3);
    EXPECT_EQ(unarmed, 0);
}

}  // namespace
}  // namespace qd
