// Tests how the running game takes the player to battles of the player's fleets.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Combat/BattleSocketConnection.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/Views/Battle/BattleOrders.h"
#include "Game/Views/Battle/CombatView.h"
#include "Game/Views/ViewInitParams.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "QDProto/BattleCommands.h"
#include "QDProto/BattleState.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/Game/Comms/ScriptedServer.h"
#include <gtest/gtest.h>

namespace qd {

TEST(CurrentBattle, CanBeJoinedFollowedAndLeft) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto battle = [] { return doors::RootView::Combat(); };
    const auto isThere = [&] { return battle() && battle()->HasReceivedFullState(); };
    EXPECT_FALSE(battle());
    doors::RootView::BaseComms()->Command(Id::FIRST_FLEET, "fight,FLT_01");
    ASSERT_TRUE(game.RunUntil(isThere)) << game.Log.Lines();
    EXPECT_EQ(battle()->CurrentState(), CombatState::CountDown);
    EXPECT_EQ(battle()->Participants().At(0)->UserId(), Config::Inst().USER_ID_INT);
    EXPECT_EQ(
        std::ranges::count_if(battle()->Ships(), [](const auto& ship) { return ship->Owner.IsPlayerOwnShip; }), 3);
    EXPECT_EQ(battle()->Ships().size(), static_cast<size_t>(battle()->Facts().TotalShipsToLoad));
    const Ref<CombatShipController> ship = battle()->Ships().front();
    const auto hasMoved = [](const auto& ship) { return ship->Position() != ship->InitPosition(); };
    EXPECT_TRUE(game.RunUntil([&] {
        return battle()->CurrentState() == CombatState::Begun && std::ranges::any_of(battle()->Ships(), hasMoved);
    })) << game.Log.Lines();
    EXPECT_EQ(game.Log.Lines().find("No battle state since"), std::string::npos);

    const Ref<CombatController> followed = battle();
    EXPECT_TRUE(game.RunUntil([&] { return !battle(); }, 60)) << "the battle must end by itself";
    EXPECT_EQ(followed->CurrentState(), CombatState::End);
    EXPECT_FALSE(followed->BattleLog().empty());
    game.RunFrames(5);
    EXPECT_TRUE(ship->IsDisposed());
    EXPECT_FALSE(Context::Root().Exists("instances.combat"));

    doors::RootView::BaseComms()->Command(Id::SECOND_FLEET, "fight,FLT_02");
    ASSERT_TRUE(game.RunUntil(isThere)) << game.Log.Lines();
    const std::string id = battle()->BattleId();
    dynamic_cast<BattleSocketConnection&>(*battle()->Comms()).ForceDispose();
    EXPECT_TRUE(game.RunUntil([&] { return !battle() && doors::RootView::IsInBase(); }))
        << "a lost connection must lead back to the base";
    EXPECT_FALSE(doors::Views::RequestCombatEncounterView("7", 99, ""))
        << "a fleet that doesn't exist must have no battle";
    EXPECT_FALSE(battle());
    doors::Views::RequestCombatView({.BattleId = id + "|guess"});
    EXPECT_TRUE(game.RunUntil([&] { return game.Look() == "bdcnotfound"; })) << game.Look();
    game.Press("ok");
    EXPECT_FALSE(battle());
}

// Dragging one ship of a group must also move the others.
TEST(CurrentBattle, GroupedShipsMoveTogetherIfTheSettingIsOn) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ClientSettingsManager::Inst().SetSetting("meta.holdgroupformation", true);
    doors::RootView::BaseComms()->Command(Id::FIRST_FLEET, "fight,FLT_01");
    ASSERT_TRUE(game.RunUntil([] { return CombatView::Current() && CombatView::Current()->AllShips().size() > 3; }));
    BattleOrders& orders = CombatView::Current()->Orders();
    std::vector<Ship*> own;
    for (const WeakRef<Ship>& ship : CombatView::Current()->AllShips())
        if (orders.CanOrder(*ship)) own.push_back(ship.Get());
    ASSERT_GT(own.size(), 2u);
    const auto& comms = dynamic_cast<BattleSocketConnection&>(*doors::RootView::Combat()->Comms());
    const auto isTogether = [&] { return comms.ShouldSyncGroupedUnits && comms.CurrentSelectionIsGroup; };
    orders.SelectGroup(std::span(own).first(2));
    EXPECT_TRUE(isTogether());
    orders.SelectShip(*own[0], true);
    EXPECT_TRUE(isTogether()) << "a group must stay a group when one of its ships is selected";
    orders.SelectShip(*own[2], true);
    EXPECT_FALSE(isTogether()) << "ships must not move as a group once another ship is selected, too";
}

// A message about another battle is open while the player joins this one. The player answers it, or it closes with the
// view.
TEST(CurrentBattle, CanBeJoinedWhileAMessageAboutAnotherBattleCloses) {
    for (const bool isAnswered : {true, false}) {
        GameRun game([](server::ServerOptions& options, server::World&) { options.Latency = 1; });
        ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
        doors::Views::RequestCombatView({.BattleId = "777|guess"});
        ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "bdcnotfound"; })) << game.Look();
        doors::RootView::BaseComms()->Command(Id::FIRST_FLEET, "fight,FLT_01");
        ASSERT_TRUE(game.RunUntil([] { return doors::Hud::IsLoadingScreenActive(); }));
        if (isAnswered) game.Press("ok");
        const auto isThere = [] { return doors::RootView::CurrentViewType() == ViewType::Combat; };
        EXPECT_TRUE(game.RunUntil(isThere, 20)) << game.Look() << game.Log.Lines();
        game.Wait(3);
        EXPECT_TRUE(isThere()) << "the player must stay in the battle";
    }
}

// A server can let the player into a battle that is already over, close the connection, or never answer. The player
// mustn't wait forever.
TEST(CurrentBattle, BattleThatNeverLoadsKeepsNobodyWaiting) {
    const struct {
        std::string_view Name, Reads;
        void (*Tell)(ScriptedServer<comms::client::Command>& server);
    } ROWS[] = {
        {"over", "bdcnotfound",
            [](auto& server) {
                comms::BattleState last;
                last.battleEnd = true;
                server.Send(Framed(last));
            }},
        {"gone", "bdc", [](auto& server) { server.Close(); }},
        {"silent", "loadingsilent", [](auto&) {}},
    };
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    for (const auto& row : ROWS) {
        ScriptedServer<comms::client::Command> server([](Stream& stream, const comms::client::Command& command) {
            comms::BattleState answer;
            if (command.pingCommand) answer.pingResponse.Make().id = command.pingCommand->id;
            else answer.battleConnection.Make().connectionState = 0;
            stream.Send(Framed(answer));
            return std::string();
        });
        const std::vector<int> usual = std::exchange(Config::Inst().COMBAT_SERVER_PORTS, server.Ports());
        doors::Views::RequestCombatView({.BattleId = "5", .IsSpectator = true});
        ASSERT_TRUE(game.RunUntil([] { return doors::RootView::Combat() != nullptr; })) << row.Name << game.Log.Lines();
        Config::Inst().COMBAT_SERVER_PORTS = usual;
        row.Tell(server);
        EXPECT_TRUE(game.RunUntil([&] { return game.Look() == row.Reads; }, 70)) << row.Name << ": " << game.Look();
        EXPECT_FALSE(doors::Hud::IsLoadingScreenActive()) << row.Name;
        game.Press("ok");
        EXPECT_TRUE(game.RunUntil([] { return doors::RootView::IsInBase(); }));
        doors::Views::RequestCombatView({.BattleId = "5", .IsSpectator = true});
        EXPECT_TRUE(game.RunUntil([&] { return game.Look() == "bdcnotfound"; }))
            << row.Name << ": the player must be able to try again";
        game.Press("ok");
    }
}

}  // namespace qd
