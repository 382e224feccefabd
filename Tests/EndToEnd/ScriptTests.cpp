// Tests scripts of the server, such as lessons, in the running game.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Combat/BattleSocketConnection.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/ViewType.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/Entity/TutorialBuildingRestrictions.h"
#include "Game/Script/GameScripts.h"
#include "Game/UIControllers/Tutorial/TutorialArrows.h"
#include "Game/Views/Battle/BattleOrders.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/Script/ScriptManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "LocalServer/Lessons.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/InputLock.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

struct ScriptRun : GameRun {
    ScriptRun() { EXPECT_EQ(Run(), "live") << Log.Lines(); }

    void Say(const std::string& lines) {
        Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(lines + "\n"); });
        RunFrames(1);
    }

    // Sends commands of the script "L7", each with a number for its answer. Waits until the client has received them.
    void Tell(const std::vector<std::string_view>& commands) {
        for (const std::string_view command : commands) Say(fmt::format("crs,L7,{},test,1,{}", ++mAnswer, command));
        EXPECT_TRUE(RunUntil(
            [&] { return Log.Lines().find(fmt::format("dispatchBase: [crs,L7,{},", mAnswer)) != std::string::npos; }));
    }

    bool IsAnswered() {
        return RunUntil([&] {
            return Server->GetTranscript().Text().find(fmt::format("c L7 r,{}", mAnswer)) != std::string::npos;
        });
    }

    bool IsWaiting() {
        return !RunUntil(
            [&] { return Server->GetTranscript().Text().find(fmt::format("c L7 r,{}", mAnswer)) != std::string::npos; },
            0.3);
    }
private:
    int mAnswer = 0;
};

TEST(ScriptsInTheGame, ReportHowTheTutorialHasEnded) {
    ScriptRun game;
    game.Say("nsc,L7");
    game.Tell({"callPostTutorialPixels,`false"});
    EXPECT_NE(game.Log.Lines().find("LogTutorialCompleted"), std::string::npos);
}

TEST(ScriptsInTheGame, ContinueWhenTheKeyOfTheirButtonIsPressed) {
    ScriptRun game;
    PlayedSteps player(game);
    game.Say("nsc,L7");
    for (const auto& [wait, keys] : {std::pair("waitForFleetTabSelect,`60", "key 49"),
             {"waitForInputOn,`contextMenu.Info", "building 30; wait 1; key 113"}}) {
        game.Tell({wait});
        EXPECT_TRUE(game.IsWaiting());
        player.Play(keys);
        EXPECT_TRUE(game.IsAnswered()) << wait;
    }
}

TEST(ScriptsInTheGame, LockTheCameraOfEachView) {
    ScriptRun game;
    PlayedSteps player(game);
    const auto place = [] { return ISceneView::Current()->GetScrollCamera()->Object().Position(); };
    game.Say("nsc,L7");
    game.Tell({"setCameraInputEnabled,`false"});
    player.Play("go 101; wait 1");
    game.Tell({"setCameraInputEnabled,`false"});
    const Vector3 before = place();
    player.Play("drag 800 400 400 400; wait 1");
    EXPECT_EQ(place(), before);
    game.Say("rasc,L7");
    player.Play("drag 800 400 400 400; wait 1");
    EXPECT_NE(place(), before) << "the player must be able to move the camera again";
}

// The client must answer exactly those commands for which the local server waits.
TEST(ScriptsInTheGame, CommandsAreAnsweredIfTheServerWaitsForThem) {
    struct Nobody : ZelObject, IScriptComms {
        void SkipTutorial() override {}

        void ResumeScript(std::string_view, std::string_view) override {}

        void ReturnScriptVariable(std::string_view, std::string_view, std::string_view) override {}

        void SendClientScriptVersion(std::string_view, int) override {}
    };

    const auto nobody = New<Nobody>();
    const auto scripts = New<GameScripts>(*nobody);
    const auto script = New<ScriptInstance>("any", *nobody);
    std::map<std::string_view, ScriptCommand::Answer> known;
    for (const std::string_view library : {"core", "common"})
        for (const auto& part : ScriptManager::Inst().GetNewLibrary(library, *script))
            for (const ScriptCommand& command : part->GetCommands()) known.emplace(command.Name, command.Answers);
    for (const server::ScriptOrder& order : server::SCRIPT_ORDERS) {
        ASSERT_TRUE(known.contains(order.Command)) << order.Command;
        EXPECT_EQ(known[order.Command], order.IsAnswered ? ScriptCommand::Answer::ALWAYS : ScriptCommand::Answer::NEVER)
            << order.Command;
    }
    scripts->Dispose();
}

// When a script ends in any way, everything that it has locked, hidden or opened must be normal again.
TEST(ScriptsInTheGame, EndingThemRestoresTheInterface) {
    ScriptRun game;
    const SceneObject* fleets = ScriptIDRegistry::Inst().GetObject("hud.Fleets");
    ASSERT_TRUE(fleets);
    const auto isFree = [home = fleets->Position()] {
        const SceneObject* build = InterfaceStage::Find("Store");
        const SceneObject* moved = ScriptIDRegistry::Inst().GetObject("hud.Fleets");
        const SceneObject* planet = ScriptIDRegistry::Inst().GetObject("hud.Planet");
        return UIManager::Inst().UIRoot()->IsActive() && build && InputLock::Allows(*build) && planet
            && planet->IsActive() && planet->LocalScale().x == 1 && moved && distance(moved->Position(), home) < 1
            && !doors::Hud::IsLoadingScreenActive() && !doors::Hud::AreShortcutKeysOff()
            && TutorialBuildingRestrictions::Current().CanMove
            && !InterfaceRoot::All().front()->Object().GetInSubtree<ArrowDialogController>(Inactive::INCLUDE);
    };

    const struct {
        std::string_view Name;
        void (*End)(ScriptRun& game);
    } ENDS[] = {
        {"the server ends the script", [](ScriptRun& run) { run.Say("rasc,L7"); }},
        {"the session is reloaded",
            [](ScriptRun& run) {
                doors::Session::ReloadGame("test");
                run.RunFrames(10);
                EXPECT_EQ(run.Run(), "live");
            }},
    };

    for (const auto& end : ENDS) {
        SCOPED_TRACE(end.Name);
        EXPECT_TRUE(game.RunUntil(isFree, 10));
        game.Say("nsc,L7");
        game.Tell({"loadLibrary,`base", "pointArrowAt,`object:OreMineA,`Down,`false", "disableShortcutKeys",
            "disableModuleMove", "showTransitionScreen", "setScriptObjectScale,`hud.Planet,`3,3",
            "setPosToWidgetObjLocation,`hud.Fleets,`hud.Planet,`0,`0", "setObjectActive,`hud.Planet,`false",
            "lockAllInput", "waitForInputOn,`nobody"});
        EXPECT_TRUE(game.RunUntil([] {
            return InterfaceRoot::All().front()->Object().GetInSubtree<ArrowDialogController>(Inactive::INCLUDE)
                != nullptr;
        }));
        EXPECT_FALSE(isFree());
        game.Tell({"disableUI"});
        EXPECT_FALSE(UIManager::Inst().UIRoot()->IsActive());
        end.End(game);
        EXPECT_TRUE(game.RunUntil(isFree, 10)) << game.Log.Lines();
        EXPECT_FALSE(ScriptManager::Inst().HasScripts());
    }
}

// While a popup is open, a script must wait. What it has locked mustn't keep the player from answering the popup.
TEST(ScriptsInTheGame, PauseBehindPopups) {
    ScriptRun game;
    game.Say("nsc,L7");
    game.Tell({"setCanBePaused,`true", "lockAllInput"});
    doors::Session::SpawnQuitGamePopup();
    ASSERT_TRUE(game.RunUntil([] { return ScriptManager::Inst().IsPaused(); }));
    game.Tell({"setContextInt,`test.said,`1", "ping"});
    EXPECT_TRUE(game.IsWaiting());
    EXPECT_EQ(Context::Root().GetValueOrElse("test.said", 0), 0);
    game.TapPart("cancel");
    EXPECT_TRUE(game.IsAnswered());
    EXPECT_EQ(Context::Root().GetValueOrElse("test.said", 0), 1);
}

// A question of the script itself is also a popup, and the script waits for its answer.
TEST(ScriptsInTheGame, ReceiveTheAnswerToTheirOwnQuestion) {
    ScriptRun game;
    game.Say("nsc,L7");
    game.Tell({"setCanBePaused,`true", "setContextString,`dialog.ask.title,`Who goes first?",
        "setContextString,`dialog.ask.desc,`Choose.", "setContextString,`dialog.ask.buttons,`Burr:burr",
        "setContextString,`dialog.ask.scriptId,`ask",
        "loadDialog,`ask,`UIAssets/Templates/NUX/Common/ScriptedPopup.template,`/dialog.ask",
        "waitForClickOnButton,`ask.burr"});
    game.TapText("Burr");
    EXPECT_TRUE(game.IsAnswered());
}

// Closing a script's question can cancel the script. A command defines a button that ends this rule. Pressing that
// button closes the question, too, but mustn't cancel the script.
TEST(ScriptsInTheGame, ContinueAfterTheButtonThatPreventsCancelling) {
    for (const bool endsWatch : {true, false}) {
        ScriptRun game;
        game.Say("nsc,L7");
        game.Tell({"setMissionCancelId,`MIS_L7", "setContextString,`dialog.ask.title,`Who goes first?",
            "setContextString,`dialog.ask.desc,`Choose.", "setContextString,`dialog.ask.buttons,`Burr:burr,Rhea:rhea",
            "setContextString,`dialog.ask.scriptId,`ask",
            "loadDialog,`ask,`UIAssets/Templates/NUX/Common/ScriptedPopup.template,`/dialog.ask"});
        EXPECT_TRUE(game.IsAnswered());
        game.Tell({"cancelTriggerIfDialogClosed,`ask", "clearCancelTriggerDialogOnInput,`ask.burr"});
        game.TapText(endsWatch ? "Burr" : "Rhea");
        game.Wait(1);
        EXPECT_EQ(game.Server->GetTranscript().Text().find("c,MIS_L7") == std::string::npos, endsWatch);
    }
}

// The Back key must give the question's default answer, instead of asking whether to leave the game.
TEST(ScriptsInTheGame, BackKeyGivesTheDefaultAnswer) {
    ScriptRun game;
    game.Say("nsc,L7");
    game.Tell({"setContextString,`dialog.ask.title,`Who goes first?", "setContextString,`dialog.ask.desc,`Choose.",
        "setContextString,`dialog.ask.buttons,`Burr:burr,Rhea:rhea", "setContextString,`dialog.ask.scriptId,`ask",
        "setContextString,`dialog.ask.defaultBtn,`rhea",
        "loadDialog,`ask,`UIAssets/Templates/NUX/Common/ScriptedPopup.template,`/dialog.ask",
        "waitForClickOnButton,`ask.rhea"});
    PlayedSteps(game).Play("wait 1; key 27; wait 1; lacks Who goes first; lacks Quit game");
    EXPECT_TRUE(game.IsAnswered());
}

// An arrow points to a button. Pressing it must continue the script, even while a text is being shown.
TEST(ScriptsInTheGame, ButtonUnderTheArrowCanBePressed) {
    ScriptRun game;
    game.Say("nsc,L7");
    game.Tell({"loadLibrary,`base", "setContextInt,`dialog.tut.isSmall,`0", "setContextInt,`dialog.tut.enableBtn,`1",
        "loadDialogNoContext,`conversation,`UIAssets/Templates/NUX/Common/Conversation.template",
        "pointArrowAt,`hud.Missions,`Right,`false"});
    const auto takes = [](std::string_view id) {
        const SceneObject* part = ScriptIDRegistry::Inst().GetObject(id);
        const auto* element = part ? part->Get<InterfaceElement>() : nullptr;
        const HitArea* hit = element ? HitArea::FindAt({element->WorldRect().Center(), 0}) : nullptr;
        return hit && (&hit->Object() == part || hit->Object().IsInSubtreeOf(*part));
    };
    game.Wait(2);  // at first, taps are ignored
    EXPECT_TRUE(game.RunUntil([&] { return takes("hud.Missions") && !takes("hud.Fleets"); })) << game.Log.Lines();
    game.Say("rasc,L7");
}

// The script places a new building without power. Then it lets the player move the building, but only to a certain
// place with power.
TEST(ScriptsInTheGame, LimitWhereANewBuildingCanBeMoved) {
    ScriptRun game;
    PlayedSteps player(game);
    game.Say("nsc,L7");
    game.Tell({"loadLibrary,`base", "setNextModuleToUnpoweredLocation"});
    player.Play("close; tap Build; wait 1; tap Buttons/First; wait 1; finish; close");
    game.Tell(
        {"playUnpoweredMoveModuleSquence,`none,`none", "lockBuildingPlacementToPoweredLocation", "waitForModulePlace"});
    const std::optional<Rect> place = TutorialBuildingRestrictions::Current().OnlyPlace;
    ASSERT_TRUE(place);
    player.Play(fmt::format("wait 1; carry 100 {} {}", place->x, place->y));
    EXPECT_TRUE(game.IsAnswered());
    game.Say("rasc,L7");
}

// The arrow points to an enemy, then to "Attack" in that enemy's menu. It must disappear when the order was given.
TEST(ScriptsInTheGame, ArrowLeadsToAnAttack) {
    ScriptRun game;
    PlayedSteps player(game);
    player.Play("close; fast-fleets; go 101; wait 1");
    game.Say("nsc,L7");
    game.Tell({"pointArrowAt,`contextMenu.Attack,object:FLT_01,hud.Missions,`Down,`false"});
    const auto isAt = [](std::string_view id) {
        const SceneObject* part = ScriptIDRegistry::Inst().GetObject(id);
        const std::optional<Rect> seen = ArrowDialogController::PointedAt();
        return part && seen && part->Get<InterfaceElement>()->WorldRect().Contains(seen->Center());
    };
    player.Play("tap Cinder; wait 1");  // this fleet is damaged
    EXPECT_TRUE(isAt("60"));
    player.Play("tap Vanguard; object Ilse Varga; wait 1");
    EXPECT_TRUE(ArrowDialogController::PointedAt() && !isAt("contextMenu.Attack") && !isAt("hud.Missions"));
    player.Play("object Scout; wait 1");
    EXPECT_TRUE(isAt("contextMenu.Attack"));
    player.Play("latency 3; tap Attack; wait 1");
    EXPECT_FALSE(ArrowDialogController::PointedAt());
}

TEST(ScriptsInTheGame, BattleThatIsOverLeadsBackToTheBase) {
    ScriptRun game;
    game.Say("nsc,L7");
    game.Tell({"startTutorialBattle,`77"});
    PlayedSteps(game).Play("reads Battle is over; tap OK; wait 3; reads Build");
    EXPECT_FALSE(doors::Hud::IsLoadingScreenActive());
}

// The script must continue after a battle. This holds when the server ends the battle, and also when the connection
// breaks before.
TEST(ScriptsInTheGame, ContinueAfterABattle) {
    for (const bool isOver : {true, false}) {
        ScriptRun game;
        game.Say("nsc,L7");
        PlayedSteps(game).Play("fast-fleets; go 101; wait 1; object Scout; wait 1; tap Attack; battle; tough-ships");
        const Ref<ProxyFleet> fleet = doors::RootView::Fleets()->GetFleetFromBaseId(Id::FIRST_FLEET);
        ASSERT_TRUE(fleet && game.RunUntil([&] { return fleet->MetaFleet() != nullptr; }));
        const std::string battle(fleet->MetaFleet()->BattleServerID());
        PlayedSteps(game).Play("leave; wait 2");
        const std::string command = "startTutorialBattle,`" + battle;
        game.Tell({command});
        const auto isThere = [] { return doors::RootView::CurrentViewType() == ViewType::CombatTutorial; };
        ASSERT_TRUE(game.RunUntil(isThere)) << game.Log.Lines();
        auto& comms = dynamic_cast<BattleSocketConnection&>(*doors::RootView::Combat()->Comms());
        if (isOver) comms.DisconnectExpected();
        comms.ForceDispose();
        game.Wait(3);
        EXPECT_EQ(isThere(), isOver);
    }
}

// Only the order for which the lesson asks may reach the battle's server. Then the lesson continues.
TEST(ScriptsInTheGame, AllowOnlyTheRequestedOrdersInABattle) {
    ScriptRun game;
    ASSERT_NO_FATAL_FAILURE(game.Fight("FLT_02"));
    BattleOrders& orders = CombatView::Current()->Orders();
    std::vector<Ship*> own;
    Ship* enemy = nullptr;
    for (const WeakRef<Ship>& ship : CombatView::Current()->AllShips()) {
        if (orders.CanOrder(*ship)) own.push_back(ship.Get());
        else enemy = ship.Get();
    }
    ASSERT_TRUE(own.size() > 1 && enemy);
    const auto tag = [](const Ship& ship) { return ship.ShipController()->TutorialTag(); };

    game.Say("nsc,L7");
    const std::string limit = "limitSelectionToShip,`" + tag(*own[1]), select = "waitForShipSelect,`" + tag(*own[1]),
                      attack = "waitForAttack,`" + tag(*enemy);
    game.Tell({"loadLibrary,`combat", "deselectAllShips", limit, select});
    orders.SelectShip(*own[0], true);
    EXPECT_TRUE(orders.SelectedShips().empty());
    EXPECT_TRUE(game.IsWaiting());
    orders.SelectShip(*own[1], true);
    EXPECT_TRUE(game.IsAnswered());

    const Vector2 place = own[1]->Pos() + Vector2(300, 0),
                  cell = trunc(CombatView::Current()->Iso().getCartesianGridCoordinatesAt(place));
    const std::string move = fmt::format("waitForMoveCommandInGridSquare,`Move,`{},`{}", cell.x, cell.y);
    game.Tell({move});
    orders.MoveSelectedShipsToLocation(place + Vector2(2000, 0));
    orders.MoveSelectedShipsToLocation(place, true);
    EXPECT_TRUE(game.IsWaiting());
    orders.MoveSelectedShipsToLocation(place);
    EXPECT_TRUE(game.IsAnswered());

    game.Tell({attack});
    orders.SelectedShipsAttackTarget(*enemy);
    EXPECT_TRUE(game.IsAnswered());

    game.Tell({"setMovementDisabled,`true", "forceAIUIState,`false"});
    game.Say("rasc,L7");
    EXPECT_TRUE(game.RunUntil([&] {
        return orders.Rules.CanMove && orders.Rules.LimitedShipSelectionTag.empty()
            && Context::Root().GetValueOrElse("dialog.combathud.aimode", 0) == 1;
    })) << "skipping the script must remove its restrictions";
}

}  // namespace qd
