// Tests the hangar and the dialogs around it with a finger and the local server.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/EditHullController.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Meta/Fleets/ShipTransfers.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Events/NoticeClicks.h"
#include "Game/UIControllers/Fleets/FleetDetails.h"
#include "Game/UIControllers/Fleets/FleetDialogs.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Random.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/Support/InterfaceStage.h"
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace qd {
namespace {

struct HangarTest : testing::Test {
    void SetUp() override {
        ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines();
        Game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); });
    }

    static SceneObject* Find(std::string_view path) { return InterfaceStage::Find(path); }

    static std::string Shown(std::string_view text) { return Context::Root().Process(text); }

    static BaseFleetController& Fleet(std::string_view id) {
        return *doors::RootView::Base()->FindObj<BaseFleetController>(id);
    }

    static BaseShipController& Ship(std::string_view id) {
        return *doors::RootView::Base()->FindObj<BaseShipController>(id);
    }

    GameRun Game;
};

}  // namespace

TEST_F(HangarTest, ShipsCanBeMovedBetweenPlacesAndFleets) {
    OpenDialog<FleetManagerInitData>();
    ASSERT_TRUE(Game.RunUntil([] { return Find("Orders/Launch") != nullptr; })) << Game.Log.Lines();
    Game.Picture("hangar");
    Game.TapPart("Buttons/Details");
    ASSERT_TRUE(Game.RunUntil([] { return Find("ShipRight") != nullptr; })) << Game.Log.Lines();
    Game.Picture("hangar-ship");
    UIManager::Inst().CloseCurrentVisibleFullscreenDialog();
    EXPECT_TRUE(Game.RunUntil([] { return Find("Orders/Launch") != nullptr; }))
        << "Back must lead from a ship to its fleet";
    Game.TapPart("Buttons/Move");
    ASSERT_TRUE(Game.RunUntil([] { return Find("StopMove") != nullptr; })) << Game.Log.Lines();
    UIManager::Inst().CloseCurrentVisibleFullscreenDialog();
    EXPECT_TRUE(Game.RunUntil([] { return !Find("StopMove") && Find("Buttons/Move"); }))
        << "Back must cancel the move of a ship";
    const auto isIn = [&](std::string_view ship, int fleet, int slot) {
        return Game.RunUntil([&] {
            return Ship(ship).Fleet() == fleet && ShipTransfers::SlotOf(Fleet(ToText(fleet)), Ship(ship)) == slot;
        });
    };
    Game.TapPart("Buttons/Move");
    ASSERT_TRUE(Game.RunUntil([] { return Find("StopMove") != nullptr; })) << Game.Log.Lines();
    Game.TapPart("Place6/Slot6");
    EXPECT_TRUE(isIn(Id::FIRST_SHIP, Start::FIRST_FLEET, 5)) << "the ship must move to the place that was tapped";
    Game.TapPart("Buttons/TakeOut");
    EXPECT_TRUE(Game.RunUntil([] { return !Ship(Id::FIRST_SHIP).IsInFleet(); })) << Game.Log.Lines();

    Game.TapPart("Place5/Slot5");
    ASSERT_TRUE(Game.RunUntil([] { return Find("Ship/Add") != nullptr; })) << Game.Log.Lines();
    Game.Picture("hull-selector");
    Game.TapPart("Ship/Add");
    EXPECT_TRUE(Game.RunUntil([] {
        return Find("Orders/Launch") && Fleet(Id::FIRST_FLEET).GetFleetShips().at(4)->IsAvailableShip();
    })) << "the first ship of the list must join the fleet";

    auto* name = Find("Right/Name")->Get<InputField>();
    for (const char* wish : {"Iron Dawn", "bastard"}) {  // the second name is refused
        name->SetValue(wish);
        name->Submit();
    }
    EXPECT_NE(name->GetValue(), "bastard");
    ASSERT_TRUE(Game.RunUntil([] { return Find("ok") != nullptr; })) << "the player must read why the name was refused";
    Game.TapPart("ok");
    EXPECT_TRUE(Game.RunUntil([] { return Fleet(Id::FIRST_FLEET).Node().GetValueOrElse("name", "") == "Iron Dawn"; }))
        << Game.Log.Lines();

    const std::string ship(Fleet(Id::FIRST_FLEET).GetFleetShips().at(4)->Id());
    Game.TapPart("Place5/Slot5");
    Game.TapPart("Buttons/Recycle");
    ASSERT_TRUE(Game.RunUntil([] { return Find("ok") != nullptr; })) << Game.Log.Lines();
    Game.Picture("recycle-ship");
    const int ore = Context::Root().GetValueOrElse("instances.base.Ore.cur", 0),
              refund = Context::Root().GetValueOrElse("instances.base." + ship + ".type.refund.Ore", 0);
    EXPECT_GT(refund, 0);
    Game.TapPart("ok");
    EXPECT_TRUE(Game.RunUntil([&] {
        return !doors::RootView::Base()->FindObj<BaseShipController>(ship)
            && Context::Root().GetValueOrElse("instances.base.Ore.cur", 0) == ore + refund;
    })) << Game.Log.Lines();
}

TEST_F(HangarTest, AddingAShipTakesNoneFromAnotherFleet) {
    // shows ships in fleets, too
    ClientSettingsManager::Inst().SetSetting("dialog.hullselector.filter", std::string("1:/"));
    const auto count = [] {
        return std::ranges::count_if(
            Fleet(Id::FIRST_FLEET).GetFleetShips(), [](const auto& place) { return place.second->IsAvailableShip(); });
    };
    const auto before = count();
    OpenDialog<FleetManagerInitData>();
    ASSERT_TRUE(Game.RunUntil([] { return Find("Place4/Slot4") != nullptr; })) << Game.Log.Lines();
    Game.TapPart("Place4/Slot4");
    ASSERT_TRUE(Game.RunUntil([] { return Find("Ship/Add") != nullptr; })) << Game.Log.Lines();
    Game.TapPart("Ship/Add");
    EXPECT_TRUE(Game.RunUntil([&] { return count() == before + 1; })) << "the fleet must get an additional ship";
}

// A new ship must be chosen in the list, even if it isn't the first one.
TEST_F(HangarTest, NewShipIsSelectedInTheList) {
    ASSERT_FALSE(Ship("57").IsInFleet());
    clicks::ShowShip("57", "HullA");
    ASSERT_TRUE(Game.RunUntil([] { return Find("Details/Add") != nullptr; })) << Game.Log.Lines();
    Game.Picture("hangar-new-ship");
    Game.TapPart("Details/Add");
    EXPECT_TRUE(Game.RunUntil([] { return Ship("57").IsInFleet(); })) << Game.Log.Lines();
}

// The player is moving a ship to another place when the page of another ship opens, which is being refitted. The
// buttons for both are in the same place, and only those for moving may be visible.
TEST_F(HangarTest, MovingAShipHidesTheRefitButtons) {
    OpenDialog<FleetManagerInitData>();
    ASSERT_TRUE(Game.RunUntil([] { return Find("Buttons/Details") != nullptr; })) << Game.Log.Lines();
    Game.TapPart("Buttons/Details");
    ASSERT_TRUE(Game.RunUntil([] { return Find("ShipRight") != nullptr; }));
    Game.TapPart("Buttons/Move");
    EXPECT_TRUE(Game.RunUntil([] { return Find("Moving/StopMove") && Find("Place6/Slot6"); })) << Game.Log.Lines();
    Ship(Id::SECOND_SHIP).SetInFactory(true);
    Game.TapText("Long Night");
    ASSERT_TRUE(Game.RunUntil([] { return Shown("[dialog.shipOrders.IsInFactory]") == "1"; })) << Game.Log.Lines();
    Game.RunFrames(2);
    EXPECT_TRUE(Find("Moving/StopMove") && !Find("Refitting/StopRefit"))
        << "only the buttons for moving may be visible";
}

TEST_F(HangarTest, ShipBeingTakenOutIsMarkedAsWaiting) {
    OpenDialog<FleetManagerInitData>();
    ASSERT_TRUE(Game.RunUntil([] { return Find("Buttons/TakeOut") != nullptr; })) << Game.Log.Lines();
    Game.Server->Change([](server::ServerOptions& options, server::World&) { options.Latency = 1; });
    Game.TapPart("Buttons/TakeOut");
    EXPECT_TRUE(Game.RunUntil([] {
        return Find("Slot1/Waiting") && !Find("Buttons/TakeOut")->Get<MultiStateButton>()->ButtonEnabled();
    })) << "the button must be off until the ship has been taken out";
    EXPECT_TRUE(Game.RunUntil([] { return !Find("Slot1/Waiting") && !Ship(Id::FIRST_SHIP).IsInFleet(); }));
}

// A new version of the game may have made the parts of a ship heavier than its hull allows.
TEST_F(HangarTest, OverweightShipIsMarkedTooHeavy) {
    OpenDialog<FleetManagerInitData>();
    ASSERT_TRUE(Game.RunUntil([] { return Find("Orders/Launch") != nullptr; })) << Game.Log.Lines();
    Game.Server->ForPlayers(
        [](server::GatewaySession& session) { session.SendLines(fmt::format("f,{},mass,9000\n", Id::FIRST_SHIP)); });
    EXPECT_TRUE(Game.RunUntil([] { return Find("Ship/TooHeavy") != nullptr; }));
}

TEST_F(HangarTest, FleetCanBeRepairedLaunchedAndCalledBack) {
    OpenDialog<FleetManagerInitData>("62");
    ASSERT_TRUE(Game.RunUntil([] { return Find("Repair/First") != nullptr; }))
        << "the dialog must show the damaged fleet for which it was opened";
    Game.Picture("hangar-damaged");
    Game.TapPart("Repair/First");
    ASSERT_TRUE(Game.RunUntil([] { return Find("Repairing/Timer") != nullptr; })) << Game.Log.Lines();
    Game.Picture("hangar-repairing");
    ASSERT_TRUE(Game.RunUntil([] { return Fleet("62").GetState() == "ready"; }, 20)) << Game.Log.Lines();
    Game.TapPart("Orders/Launch");
    ASSERT_TRUE(Game.RunUntil([] { return !Fleet("62").IsDocked() && !Find("Orders"); }))
        << "the hangar must close when the fleet launches";
    ASSERT_TRUE(Game.RunUntil([] {
        return doors::RootView::CurrentViewType() == ViewType::Planet && !doors::Hud::IsLoadingScreenActive();
    })) << "the game must show the map with the fleet";
    OpenDialog<FleetManagerInitData>("62");
    Game.Wait(1);  // otherwise, the next tap would count as a quick second one
    Game.TapPart("Orders/Recall");
    EXPECT_TRUE(Game.RunUntil([] { return Fleet("62").IsDocked() && Find("Orders/Launch"); })) << Game.Log.Lines();
}

// An empty fleet can't launch, and neither can a fleet with a ship that is being refitted. The player must read why.
TEST_F(HangarTest, SaysWhyAFleetCannotLaunch) {
    const auto canLaunch = [] {
        return Find("Orders/Launch") && Find("Orders/Launch")->Get<MultiStateButton>()->ButtonEnabled();
    };
    OpenDialog<FleetManagerInitData>(Id::SECOND_FLEET);
    ASSERT_TRUE(Game.RunUntil(canLaunch)) << Game.Log.Lines();
    doors::RootView::BaseComms()->RefitInst(Id::SHIP_FACTORY, Id::SECOND_SHIP);
    ASSERT_TRUE(Game.RunUntil([] { return doors::RootView::Base()->FindFirstObj<EditHullController>() != nullptr; }))
        << Game.Log.Lines();
    const std::string design = doors::RootView::Base()->FindFirstObj<EditHullController>()->Id();
    doors::RootView::BaseComms()->Equip(design, "AM_01", "EmptyHullComponent");
    doors::RootView::BaseComms()->Equip(design, "LB_01", "WEA_REB_HUL_SPE_01_01");
    doors::RootView::BaseComms()->Accept(design, false);
    ASSERT_TRUE(Game.RunUntil([&] {
        return StatusOf(&Fleet(Id::SECOND_FLEET)) == FleetStatus::IN_FACTORY && !canLaunch()
            && Find("Refitting/StopRefit") && Find("Slot1/Work");
    })) << Game.Log.Lines();
    Game.Picture("hangar-refit");
    doors::RootView::BaseComms()->AccelProcess(Id::SHIP_FACTORY, "refitship");
    ASSERT_TRUE(Game.RunUntil(canLaunch)) << Game.Log.Lines();

    Game.TapPart("Buttons/TakeOut");
    ASSERT_TRUE(Game.RunUntil([&] { return StatusOf(&Fleet(Id::SECOND_FLEET)) == FleetStatus::EMPTY && !canLaunch(); }))
        << Game.Log.Lines();
    Game.Picture("hangar-empty");
    doors::RootView::BaseComms()->Launch(Id::SECOND_FLEET);
    Game.Wait(0.5);
    EXPECT_TRUE(Fleet(Id::SECOND_FLEET).IsDocked()) << "the server must not launch an empty fleet";
    EXPECT_EQ(Fleet(Id::SECOND_FLEET).Node().GetValueOrElse("mass", -1), 0);
}

TEST_F(HangarTest, ClientAndServerAgreeOnWhichFleetsCanLaunch) {
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    Random random(11);
    std::string story;
    for (int step = 0; step < 120; ++step) {
        const std::string fleet = ToText(Start::FIRST_FLEET + random.Range(0, 3)),
                          ship = ToText(random.Range(0, 4) ? 50 + random.Range(0, 8) : 12),
                          slot = ToText(random.Range(0, 4));
        const int what = random.Range(0, 10);
        if (what < 6) comms->FleetEquip(Id::REPAIR_YARD, fleet, slot, ship);
        else if (what == 6) comms->Launch(fleet);
        else if (what == 7) comms->Recall(fleet);
        else comms->Repair(Id::REPAIR_YARD, fleet, what == 8);
        story += fmt::format("{} {} {} {}; ", what, fleet, slot, ship);
        Game.Wait(0.05);
        for (const char* id : {"60", "61", "62"}) {
            const BaseFleetController& one = Fleet(id);
            const bool isHome = one.GetState() != "deployed" && one.GetState() != "repairing";
            EXPECT_EQ(StatusOf(&one) == FleetStatus::READY, isHome && one.CanLaunch())
                << id << ": " << one.GetState() << ", " << static_cast<int>(StatusOf(&one)) << " after " << story;
            EXPECT_EQ(StatusOf(&one) == FleetStatus::EMPTY, one.GetState() == "empty") << id << " after " << story;
        }
        if (HasFailure()) break;
    }
}

TEST_F(HangarTest, FleetGetsACommanderAndAFormation) {
    Game.TapPart("Tabs/000000061");
    ASSERT_TRUE(Game.RunUntil([] { return Shown("[hud.currentSelectedFleet.name]") == "Long Night"; }))
        << "a tap on its tab must select the fleet";
    OpenDialog<FleetManagerInitData>(Id::SECOND_FLEET);
    Game.TapPart("Lead/Commander");
    Game.TapPart("Right/Assign");
    EXPECT_TRUE(Game.RunUntil([] { return Shown("[instances.fleet.61.commander.type.type]") == "CMD_REB_01"; }))
        << Game.Log.Lines();
    Game.TapPart("Lead/Formation");
    ASSERT_TRUE(Game.RunUntil([] { return Find("Right/InUse") != nullptr; })) << Game.Log.Lines();
    EXPECT_EQ(Find("Right/Equip"), nullptr) << "the formation in use must not be offered again";
}

}  // namespace qd
