// Ships and fleets, from the player's order through the server's world and back.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseFleetController.h"
#include "Game/Controllers/Base/EditHullController.h"
#include "Game/Controllers/Base/ShipFactoryController.h"
#include "Game/Doors/RootView.h"
#include "Tests/EndToEnd/GameRun.h"
#include <gtest/gtest.h>

namespace qd {

TEST(Fleets, AShipGoesFromItsDesignToTheScrapYard) {
    const std::string yard = "31", plate = "ARM_REB_HUL_MET_01";
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const Ref<BaseController> base = doors::RootView::Base();
    const Ref<ShipFactoryController> factory = base->GetMainBaseObject<ShipFactoryController>(BaseNames::TAG_SHIPFACTORY);
    const Ref<BaseFleetController> fleet = base->FindObj<BaseFleetController>("60");
    ASSERT_TRUE(factory && fleet);
    const auto design = [&] { return base->FindFirstObj<EditHullController>(); };
    const auto opens = [&] { return game.RunUntil([&] { return design() && design()->IsReady(); }); };
    const auto fits = [&](std::string_view slot, const std::string& type) {
        design()->EquipToHull(slot, type, nullptr, nullptr);
        return game.RunUntil([&] { return design()->CreateEquipmentTally().contains(type); });
    };
    const auto ore = [](const std::string& type) { return Context::Root().GetValueOrElse("objects." + type + ".cost.Ore", -1); };

    factory->EditNewHull("HullA");
    ASSERT_TRUE(opens()) << game.Log.Lines();
    ASSERT_TRUE(fits("LB_01", "WEA_REB_HUL_GRA_01_01")) << game.Log.Lines();
    const auto price = [&] { return design()->Node().GetValueOrElse("cost.Ore.cost", -1); };
    EXPECT_TRUE(game.RunUntil([&] { return price() == ore("HullA") + ore("WEA_REB_HUL_GRA_01_01"); })) << price() << ": " << ore("HullA") << " and " << ore("WEA_REB_HUL_GRA_01_01");
    design()->BuildShip(true);
    Ref<BaseShipController> ship;
    ASSERT_TRUE(game.RunUntil([&] {
        ship = base->FindObj<BaseShipController>([](const BaseShipController& one) { return one.IsAvailableShip() && one.Id().size() > 2; });
        return ship && !ship->IsConstructing() && ship->CreateEquipmentTally().contains("WEA_REB_HUL_GRA_01_01");
    })) << game.Log.Lines();

    fleet->AddShipToFleet(yard, 1, ship->Id());
    EXPECT_TRUE(game.RunUntil([&] { return ship->Fleet() == 60; })) << game.Log.Lines();
    ship->RefitHull(factory->Id());
    ASSERT_TRUE(opens()) << game.Log.Lines();
    ASSERT_TRUE(fits("AM_01", plate)) << game.Log.Lines();
    design()->BuildShip(true);
    EXPECT_TRUE(game.RunUntil([&] { return ship->CreateEquipmentTally().contains(plate); })) << game.Log.Lines();

    game.Server->ForPlayers([id = ship->Id()](server::GatewaySession& session) { session.SendLines("f," + id + ",health,0.5\n"); });
    game.Server->Change([id = ship->Id()](server::Rules&, server::World& world) {
        int number = 0;
        for (const auto& player : world.Players())
            if (server::BaseObject* damaged = FromText(id, number) ? player->Base.Find(number) : nullptr) damaged->Values = {{"health", 0.5f}};
    });
    const auto health = [&] { return ship->Node().GetValueOrElse("health", 0.f); };
    ASSERT_TRUE(game.RunUntil([&] { return health() == 0.5f; }));
    fleet->RepairFleet(yard, true);
    EXPECT_TRUE(game.RunUntil([&] { return health() == 1; })) << game.Log.Lines();

    doors::RootView::BaseComms()->Recycle(ship->Id());
    EXPECT_TRUE(game.RunUntil([&] { return fleet->GetFleetShips().at(1)->ShipType() == "EmptyHull"; })) << game.Log.Lines();
}

}  // namespace qd
