// Tests how the client shows the local server's maps.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Meta/FleetQuery.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/Fleets/FleetOrder.h"
#include "Game/Controllers/Meta/MetaConnections.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Entity/Meta/MetaFleet.h"
#include "Game/Views/Battle/CombatView.h"
#include "Game/Views/Maps/MetaView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include <gtest/gtest.h>

namespace qd {

TEST(Maps, ObjectsOfEachMapAreLoaded) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil([] {
        return doors::Maps::IsValidPlanet(101) && doors::Maps::IsAllowedWarpLocation(700);
    })) << game.Log.Lines();

    const struct {
        int Map;
        size_t Least;
    } ROWS[] = {{101, 80}, {100, 12}};

    for (const auto& [id, least] : ROWS) {
        const Ref<MetaConnectionHandle> handle = doors::Maps::Connect(id, MetaConnectionType::Spectator);
        ASSERT_TRUE(game.RunUntil([&] { return handle->Controller()->InitialDataLoaded(); })) << id << "\n"
                                                                                              << game.Log.Lines();
        EXPECT_GE(handle->Controller()->FindAllObjectsOf<MetaObjectController>().size(), least) << id;
        for (const auto& fleet : handle->Controller()->FindAllObjectsOf<MetaFleetController>()) {
            EXPECT_TRUE(fleet->FleetControllerReady()) << fleet->Id();
            EXPECT_GT(fleet->Node().GetValueOrElse("player", "").size(), 4u) << fleet->Id() << " has no label";
        }
        handle->Dispose();
    }
    for (const char* bad : {"Failed processing", "Missing type"})
        EXPECT_EQ(game.Log.Lines().find(bad), std::string::npos) << game.Log.Lines();
}

// A fleet that has just been launched appears beside its base and flashes. The flash mustn't lie over the base, as if
// the base were hit.
TEST(Maps, LaunchedFleetFlashesWhereItIsShown) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("wait 1; close; launch 60; go 101; wait 1; tap 000000060; wait 1; tap Leave planet; wait 1");
    const MetaView& map = *MetaView::Current();
    const auto* fleet = map.ShownController().FindObj<MetaFleetController>("101:100100060");
    ASSERT_TRUE(fleet && map.GetEntityFromController(*fleet));
    const Vector2 seen = map.ToDisplayPos(map.GetEntityFromController(*fleet)->Pos());
    const size_t before = FxManager::Inst().GetNumObjects();
    ASSERT_TRUE(game.RunUntil([&] { return FxManager::Inst().GetNumObjects() > before; }));
    EXPECT_LT(distance(FxManager::Inst().Objects().back()->Pos, seen), 1);
}

// The local server has no outposts, so the test sends one. The ring around it means that it can still be taken back.
TEST(Maps, CollapsedOutpostHasNoRing) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "fast-fleets; join-alliance 11; reload; wait 2; close; go 100; tell s,OUTP,type,OUTP; tell s,OUTP,tag,MiningOutpost; wait 1;"
        "tell-map t,100:900,OUTP; tell-map p,100:900,2900,1700; tell-map st,100:900,1,0.1,600;"
        "tell-map ow,100:900,13:FERN:Fern,1:0:60:4,11:LAMP:Lamp Lighters,1:0:0:0,0.1,600; wait 1");
    const auto countRings = [] {
        return std::ranges::count_if(FxManager::Inst().Objects(), [](const Ref<FxObject>& fx) {
            return fx->Params() && fx->Params()->Name.find("meta_outpost") != std::string::npos;
        });
    };
    EXPECT_EQ(countRings(), 2);  // the second ring shows that the outpost will collapse
    player.Play("tell-map st,100:900,0,0,0; wait 2");
    EXPECT_EQ(countRings(), 0);
}

// A fleet that collects ore lies beside the ore field. A route to it must end at the fleet, not at the field.
TEST(Maps, RouteEndsAtItsTargetFleet) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("mission MIS_NAV_TEC_13; go 101; wait 2");
    const MetaView& map = *MetaView::Current();
    MetaObject* digs = nullptr;
    map.ForAllShown([&](MetaObject& shown, const MetaObjectController& object) {
        if (shown.MayBeMovedAside() && !object.IsMoving() && length(shown.DisplayOffset()) > 10) digs = &shown;
    });
    ASSERT_TRUE(digs);
    const WeakRef<MetaObject> target = digs;
    doors::Hud::SelectObject(digs->Controller());
    player.Play("wait 1; tap Attack; wait 1; try yes; wait 3");
    const auto* fleet = map.ShownController().FindObj<MetaFleetController>("101:100100060");
    const auto* shown = fleet ? dynamic_cast<const MetaFleet*>(map.GetEntityFromController(*fleet)) : nullptr;
    ASSERT_TRUE(shown && fleet->IsMoving() && target);
    EXPECT_LT(distance(shown->ShownDestination(), target->Pos()), 1);
}

TEST(Maps, RouteBeginsAtTheFleet) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("size 1280 800; fast-fleets; bridge 5; close; go 100; wait 1");
    const struct {
        const char *Steps, *From;
    } ROWS[] = {{"", "100:11"},  // the planet of the player's base
        {"object Gate to Orrin; wait 1; tap Enter; wait 8", "100:201"},
        {"object Hela; wait 1; tap Enter; wait 8", "100:12"}};
    for (const auto& row : ROWS) {
        player.Play(row.Steps);
        const MetaView& map = *MetaView::Current();
        const auto* from = map.ShownController().FindObj<MetaObjectController>(row.From);
        const ProxyFleet* fleet = SelectedFleet();
        ASSERT_TRUE(from && fleet && map.PlaceOf(*fleet)) << row.From;
        EXPECT_LT(distance(*map.PlaceOf(*fleet), from->Pos()), 1) << row.From;
    }
    player.Play("go 101; wait 1; object 101:201; wait 1; reads Dock");  // a jump, for which no route is shown
    EXPECT_FALSE(MetaView::Current()->PointOfPreview(0.5f));
}

// The route must go through the gate, and the flight must take as long as the menu has shown.
TEST(Maps, FlightThroughAGateTakesTheTimeShown) {
    for (const char* entered : {"Hela", "Gate to Orrin"}) {
        GameRun game;
        PlayedSteps player(game);
        player.Play(fmt::format("bridge 6; close; go 100; wait 1; object {}; wait 1", entered));
        const float told = Context::Root().GetValueOrElse("contextMenu.flightTime", 0.f);
        player.Play("tap Enter; reads to go");
        EXPECT_NEAR(SelectedFleet()->MetaFleet()->RemainingTime(), told, 2) << entered;
    }
}

// One fleet lies at a market. The market's menu must still show how long another fleet needs to get there.
TEST(Maps, MarketWithAFleetStillShowsTheRouteForAnother) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "fast-fleets; bridge 4; close; launch 60; launch 61; go 101; wait 1; object 101:201; wait 1; tap Dock; wait 8;"
        "object 101:201; wait 1; reads Undock");
    EXPECT_FALSE(MetaView::Current()->PointOfPreview(0.5f));
    player.Play("key 27; tap 000000061; wait 1; object 101:201; wait 1; reads Dock");
    EXPECT_TRUE(MetaView::Current()->PointOfPreview(0.5f));
}

// Some rifts are close to a star. A fleet that waits there must be shown at the rift, not on the other side of the
// star.
TEST(Maps, FleetAtARiftIsShownThere) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("fast-fleets; bridge 6; close; go 100; wait 1; object Rift; wait 1; tap Move; wait 4");
    const MetaView& map = *MetaView::Current();
    const auto* fleet = map.ShownController().FindObj<MetaFleetController>("100:100100060");
    ASSERT_TRUE(fleet && map.GetEntityFromController(*fleet));
    const Vector2 seen = map.ToDisplayPos(map.GetEntityFromController(*fleet)->Pos());
    EXPECT_LT(distance(seen, map.ToDisplayPos(fleet->Pos())) / map.InterfaceUnit(), 120);
}

// Sends orders without a view: the fleet launches, flies through a gate and back, fights, goes to a market and returns.
TEST(Maps, FleetCanFlyFightAndReturnWithoutAView) {
    GameRun game([](server::ServerOptions& options, server::World&) {
        options.AreFlightsInstant = options.AreBattlesShort = true;
    });
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    std::vector<Ref<MetaConnectionHandle>> handles;
    for (const int map : {100, 101, 700}) {
        handles.push_back(doors::Maps::Connect(map, MetaConnectionType::Fleet));
        ASSERT_TRUE(game.RunUntil([&] { return handles.back()->Controller()->InitialDataLoaded(); })) << map;
    }
    const Ref<ProxyFleet> fleet = doors::RootView::Fleets()->GetFleetFromBaseId(Id::FIRST_FLEET);
    const auto on = [&](int mapId) {
        const Ref<MetaController> map = doors::Maps::Find(mapId);
        return map->FindObj<MetaFleetController>([](const MetaFleetController& one) {
            return one.IsOwnedByLocalPlayer() && one.FleetId() == Start::FIRST_FLEET;
        });
    };
    const auto isAt = [&](int map, Vector2 place) {
        return fleet->MapID() == map && on(map) && length(on(map)->Pos() - place) < 1;
    };

    EXPECT_TRUE(FleetOrder::Move({1100, 105}, 101).GiveTo(*fleet));
    ASSERT_TRUE(game.RunUntil([&] { return isAt(101, {1100, 105}); })) << game.Log.Lines();
    EXPECT_TRUE(FleetOrder::Move({1500, 160}, 101).GiveTo(*fleet));
    ASSERT_TRUE(game.RunUntil([&] { return isAt(101, {1500, 160}); })) << game.Log.Lines();
    EXPECT_TRUE(FleetOrder::Warp({3000, 2000}, 100).GiveTo(*fleet));
    ASSERT_TRUE(game.RunUntil([&] { return isAt(100, {3000, 2000}); })) << game.Log.Lines();
    EXPECT_FALSE(on(101)) << "the fleet must have left the first map";
    EXPECT_TRUE(FleetOrder::Warp(700).GiveTo(*fleet));
    ASSERT_TRUE(game.RunUntil([&] { return fleet->MapID() == 700 && on(700); })) << game.Log.Lines();
    EXPECT_TRUE(FleetOrder::Warp(101).GiveTo(*fleet));
    ASSERT_TRUE(game.RunUntil([&] { return fleet->MapID() == 101 && on(101) && on(101)->FleetControllerReady(); }))
        << game.Log.Lines();

    const Ref<MetaFleetController> enemy = doors::Maps::Find(101)->Fleets().FindClosestFleetTemplate(
        on(101), -1, "FLT_01");
    ASSERT_TRUE(enemy);
    EXPECT_TRUE(FleetOrder::Attack(enemy->Id()).GiveTo(*fleet));
    EXPECT_TRUE(game.RunUntil([&] { return enemy->Health() == 0 && enemy->DestroyerPlayerId() == "1001"; }))
        << game.Log.Lines();
    EXPECT_TRUE(FleetOrder::Attack("101:201,m").GiveTo(*fleet));
    EXPECT_TRUE(game.RunUntil([&] { return on(101)->IsDockedToBlackMarket(); })) << game.Log.Lines();
    EXPECT_TRUE(FleetOrder::Recall().GiveTo(*fleet));
    EXPECT_TRUE(game.RunUntil([&] { return fleet->BaseFleet()->IsDocked() && !on(101); })) << game.Log.Lines();
    for (const char* bad : {"Failed processing", "Missing type"})
        EXPECT_EQ(game.Log.Lines().find(bad), std::string::npos) << game.Log.Lines();
    SafeDispose(handles);
}

// An enemy is on the other side of a gate. It must be shown there, and after the battle the player must return there.
// If a dialog is open, the game mustn't switch to the battle.
TEST(Maps, PlayerReturnsToTheMapOfABattleBeyondAGate) {
    constexpr int BEYOND = 700;
    GameRun game([](server::ServerOptions& options, server::World& world) {
        options.AreFlightsInstant = true;
        options.Latency = 1;  // so that the client knows the enemy before it has loaded the enemy's picture
        world.Starter().Find(Start::BRIDGE)->Type = "MOD_REB_POP_04";
    });
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto isBeyond = [] {
        return doors::Views::CurrentMapId() == BEYOND && MetaView::Current() && MetaView::Current()->IsReady();
    };
    const auto found = [&]() -> const MetaFleetController* {
        const auto* shown = isBeyond()
            ? dynamic_cast<const ControlledEntity*>(MetaView::Current()->GetScrollCamera()->FollowTarget())
            : nullptr;
        return shown ? dynamic_cast<const MetaFleetController*>(shown->Controller()) : nullptr;
    };
    doors::Maps::LocateFleet(FleetQuery::OfType("FLT_06"), 0);
    ASSERT_TRUE(game.RunUntil([&] { return found() && doors::Hud::IsCurrentContextTarget(*found()); }))
        << game.Log.Lines();
    EXPECT_EQ(found()->FleetTemplate(), "FLT_06");
    game.PressMenu("Attack");
    ASSERT_TRUE(game.RunUntil([] { return CombatView::Current() != nullptr; })) << game.Log.Lines();
    doors::Views::LeaveBattle();
    ASSERT_TRUE(game.RunUntil(isBeyond)) << game.Log.Lines();

    const auto* other = MetaView::Current()->ShownController().FindObj<MetaFleetController>(
        [](const MetaFleetController& fleet) { return fleet.FleetTemplate() == "FLT_11"; });
    ASSERT_TRUE(other);
    const std::string target = other->Id();  // kept, since the enemy may disappear
    UIManager::Inst().QueueDialog(New<ConstructInitData>());
    ASSERT_TRUE(game.RunUntil([] { return UIManager::Inst().FrontDialog() != nullptr; }));
    doors::RootView::BaseComms()->LaunchWithCommand(Id::SECOND_FLEET, fmt::format("a,{},f", target));
    EXPECT_TRUE(game.RunUntil([] {
        return UIManager::Inst().DialogPackageWithTagExistsAndVisible(
            doors::Popups::GetErrorPopupTag("FleetInCombat61"));
    })) << game.Log.Lines();
    EXPECT_TRUE(
        game.RunUntil([] { return GameRun::Texts().find("Long Night fights Deep field.") != std::string::npos; }, 2))
        << GameRun::Texts();
    EXPECT_FALSE(CombatView::Current());
}

}  // namespace qd
