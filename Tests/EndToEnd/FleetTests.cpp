// Tests ships and fleets: from the player's orders to the server, and back to the screen.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/EditModuleController.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/EditHullController.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Base/Ships/ShipFactoryController.h"
#include "Game/Controllers/Meta/Fleets/FleetLaunch.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/PaperDoll/OutfitArea.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Ships/Factory/ShipFactoryDialogController.h"
#include "Game/UIControllers/Ships/Factory/ShipUpgradeDialog.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Table/DynamicZelTableItem.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Random.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/WidgetDepths.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>
#include <set>

namespace qd {

// Opens the dialog for designing a new ship.
static bool OpenDesign(GameRun& game) {
    const auto record = New<EditNewShipInitData>();
    record->ShipType = "HUL_REB_LBR_MET_01";
    UIManager::Inst().QueueDialog(record);
    return game.RunUntil([] {
        const auto* dialog = ShipFactoryDialogController::Current();
        return dialog && dialog->EditHull() && dialog->EditHull()->IsReady();
    });
}

TEST(Fleets, ShipCanBeDesignedBuiltAndRecycled) {
    const std::string yard = Id::REPAIR_YARD, plate = "ARM_REB_HUL_MET_01";
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const Ref<BaseController> base = doors::RootView::Base();
    const Ref<ShipFactoryController> factory = base->GetMainBaseObject<ShipFactoryController>(
        BaseNames::TAG_SHIPFACTORY);
    const Ref<BaseFleetController> fleet = base->FindObj<BaseFleetController>(Id::FIRST_FLEET);
    ASSERT_TRUE(factory && fleet);
    const auto design = [&] { return base->FindFirstObj<EditHullController>(); };
    const auto opens = [&] { return game.RunUntil([&] { return design() && design()->IsReady(); }); };
    const auto fits = [&](std::string_view slot, const std::string& type) {
        design()->EquipToHull(slot, type, nullptr, nullptr);
        return game.RunUntil([&] { return design()->CreateEquipmentTally().contains(type); });
    };
    const auto ore = [](const std::string& type) {
        return Context::Root().GetValueOrElse("objects." + type + ".cost.Ore", -1);
    };

    factory->EditNewHull("HullA");
    ASSERT_TRUE(opens()) << game.Log.Lines();
    ASSERT_TRUE(fits("LB_01", "WEA_REB_HUL_GRA_01_01")) << game.Log.Lines();
    const auto price = [&] { return design()->Node().GetValueOrElse("cost.Ore.cost", -1); };
    EXPECT_TRUE(game.RunUntil([&] { return price() == ore("HullA") + ore("WEA_REB_HUL_GRA_01_01"); }))
        << price() << ": " << ore("HullA") << " and " << ore("WEA_REB_HUL_GRA_01_01");
    design()->BuildShip(true);
    Ref<BaseShipController> ship;
    ASSERT_TRUE(game.RunUntil([&] {
        ship = base->FindObj<BaseShipController>(
            [](const BaseShipController& one) { return one.IsAvailableShip() && one.Id().size() > 2; });
        return ship && !ship->IsConstructing() && ship->CreateEquipmentTally().contains("WEA_REB_HUL_GRA_01_01");
    })) << game.Log.Lines();

    fleet->AddShipToFleet(yard, 1, ship->Id());
    EXPECT_TRUE(game.RunUntil([&] { return ship->Fleet() == 60; })) << game.Log.Lines();
    ship->RefitHull(factory->Id());
    ASSERT_TRUE(opens()) << game.Log.Lines();
    ASSERT_TRUE(fits("AM_01", plate)) << game.Log.Lines();
    design()->BuildShip(true);
    EXPECT_TRUE(game.RunUntil([&] { return ship->CreateEquipmentTally().contains(plate); })) << game.Log.Lines();

    game.Server->ForPlayers(
        [id = ship->Id()](server::GatewaySession& session) { session.SendLines("f," + id + ",health,0.5\n"); });
    game.Server->Change([id = ship->Id()](server::ServerOptions&, server::World& world) {
        int number = 0;
        for (const auto& player : world.Players())
            if (server::BaseObject* damaged = FromText(id, number) ? player->Base.Find(number) : nullptr)
                damaged->Values = {{"health", 0.5f}};
    });
    const auto health = [&] { return ship->Node().GetValueOrElse("health", 0.f); };
    ASSERT_TRUE(game.RunUntil([&] { return health() == 0.5f; }));
    fleet->RepairFleet(yard, true);
    EXPECT_TRUE(game.RunUntil([&] { return health() == 1; })) << game.Log.Lines();

    doors::RootView::BaseComms()->Recycle(ship->Id());
    EXPECT_TRUE(game.RunUntil([&] { return fleet->GetFleetShips().at(1)->ShipType() == "EmptyHull"; }))
        << game.Log.Lines();
}

// When a ship is fitted out, its slots must show the parts that the server knows, also after parts have changed places.
TEST(Fleets, ShipSlotsShowThePartsThatTheServerKnows) {
    const std::string gun = "WEA_REB_HUL_GRA_01_01", hull = "HUL_REB_LBR_MET_01";
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const Ref<BaseController> base = doors::RootView::Base();
    base->GetMainBaseObject<ShipFactoryController>(BaseNames::TAG_SHIPFACTORY)->EditNewHull(hull);
    const auto design = [&] { return base->FindFirstObj<EditHullController>(); };
    ASSERT_TRUE(game.RunUntil([&] { return design() && design()->IsReady(); })) << game.Log.Lines();

    const Ref<SceneObject> screen = &AddChild(
        InterfaceRoot::All().front()->Object(), *Template::Find("Samples/Factory"));
    auto* doll = screen->GetInSubtree<HullSlotGroup>();
    auto* area = screen->GetInSubtree<OutfitArea>();
    doll->Object().Get<ContextPathComponent>()->SetPath(design()->Path());
    area->SetDesign(design());
    game.RunFrames(3);
    const auto has = [&](std::string_view slot, std::string_view item) {
        return game.RunUntil([&] { return doll->FindSlot(slot) && doll->FindSlot(slot)->Slot().Item == item; });
    };
    EXPECT_EQ(doll->Slots().size(), 4u) << "the design must have the slots of its hull";
    area->Equip(gun);
    EXPECT_TRUE(has("LB_01", gun)) << game.Log.Lines();
    area->Remove("LB_01");
    EXPECT_TRUE(has("LB_01", "")) << game.Log.Lines();
    screen->Destroy();
    design()->Cancel();
    game.RunFrames(2);
}

// Builds and refits a ship with a finger: chooses another faction's hull, and fits guns by tapping and by dragging. The
// dialog is also closed too early, which mustn't have an effect.
TEST(Fleets, ShipCanBeBuiltAndRefittedByTouch) {
    const std::string slug = "WEA_REB_HUL_GRA_01_01", lance = "WEA_REB_HUL_SPE_01_01";
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const Ref<BaseController> base = doors::RootView::Base();
    const auto dialog = [] { return ShipFactoryDialogController::Current(); };
    const auto isOpen = [&](std::string_view type) {
        return dialog() && dialog()->EditHull() && dialog()->EditHull()->IsReady()
            && dialog()->EditHull()->ShipType() == type;
    };
    const auto has = [&](const std::string& item) {
        return std::ranges::count(dialog()->m_Area->m_Slots->Slots(), item, &FittedSlot::Item) == 1;
    };
    const auto rowOf = [&](std::string_view path) -> const SceneObject* {
        for (const DynamicZelTableContextButton* row :
            dialog()->Object().GetAllInSubtree<DynamicZelTableContextButton>())
            if (row->Path().ends_with(path)) return &row->Object();
        return nullptr;
    };
    ASSERT_TRUE(game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
    game.RunFrames(60);
    game.TapText("Ships");
    game.TapPart("OtherHull");
    game.TapText("Ivra");
    game.TapText("Warden");
    game.TapText("Design this ship");
    ASSERT_TRUE(game.RunUntil([&] { return isOpen("HUL_IVR_FRI_MET_01") && rowOf(slug); })) << game.Log.Lines();
    game.RunFrames(40);
    EXPECT_TRUE(has(slug)) << "a new design must begin with a gun\n" << game.Log.Lines();
    const HullSlotGroup& doll = *dialog()->m_Area->m_Slots;
    const auto free = std::ranges::find_if(
        doll.Slots(), [](const FittedSlot& slot) { return slot.Type == "LB" && slot.Item.empty(); });
    ASSERT_TRUE(free != doll.Slots().end() && rowOf(lance));
    game.Drag(GameRun::PixelOf(*rowOf(lance)), GameRun::PixelOf(doll.FindSlot(free->Id)->Object()));
    EXPECT_TRUE(game.RunUntil([&] {
        return has(lance) && dialog()->EditHull()->Node().GetValueOrElse("dps", 0) == 38;
    })) << game.Log.Lines();

    game.TapText("Build ship");
    const Ref<ShipFactoryController> factory = base->GetMainBaseObject<ShipFactoryController>(
        BaseNames::TAG_SHIPFACTORY);
    EXPECT_TRUE(game.RunUntil([&] {
        return !dialog() && Context::Root().GetValueOrElse("hud.currentWork.name", "") == "Warden";
    })) << game.Log.Lines();
    const std::string id = ToText(factory->Node().GetValueOrElse("constructingId", 0));
    doors::RootView::BaseComms()->AccelProcess(factory->Id(), "conship");
    const auto ship = [&] { return base->FindObj<BaseShipController>(id); };
    ASSERT_TRUE(game.RunUntil([&] {
        return ship() && !ship()->IsConstructing() && factory->GetCurrentStateTag() == "idle";
    })) << game.Log.Lines();
    EXPECT_EQ(ship()->CreateEquipmentTally().count(lance), 1u) << "the ship must have the parts of its design";

    UIManager::Inst().QueueDialog(New<RefitShipInitData>(ship()->Id()));
    ASSERT_TRUE(game.RunUntil([&] { return isOpen("HUL_IVR_FRI_MET_01"); })) << game.Log.Lines();
    const auto canBuild = [] {
        return InterfaceStage::Find("Buy/Buttons/First")->Get<MultiStateButton>()->ButtonEnabled();
    };
    EXPECT_FALSE(canBuild()) << "a refit without changes must not be offered";
    const HullSlotGroup& fitted = *dialog()->m_Area->m_Slots;
    dialog()->m_Area->Remove(std::ranges::find(fitted.Slots(), slug, &FittedSlot::Item)->Id);
    dialog()->m_Area->Equip(lance);
    ASSERT_TRUE(game.RunUntil(canBuild)) << game.Log.Lines();
    dialog()->m_Order->OnBeginClick();
    ASSERT_TRUE(game.RunUntil([&] { return !dialog() && factory->GetCurrentStateTag() == "refitship"; }))
        << game.Log.Lines();

    OpenDialog<EditNewShipInitData>();
    ASSERT_TRUE(game.RunUntil(dialog));
    dialog()->OnBackPressed();
    game.Wait(1);
    EXPECT_FALSE(base->FindFirstObj<EditHullController>())
        << "a design that arrives after its dialog was closed must be removed";
}

// Fits parts by finger and by mouse, in several window sizes, faster than the server answers. A slot must show the
// chosen part at once.
TEST(Fleets, PartsCanBeFittedByFingerAndMouse) {
    constexpr std::string_view SLUG = "WEA_REB_HUL_GRA_01_01", LANCE = "WEA_REB_HUL_SPE_01_01";

    const struct {
        std::string_view Name;
        std::vector<std::string_view> Taps;  // the slots and parts that are tapped
        std::string_view First, Second;      // the parts that both slots must have afterwards
    } WAYS[] = {
        {"a slot, then a part", {"LB_01", SLUG}, SLUG, ""},
        {"a part for the selected slot", {SLUG}, SLUG, ""},
        {"a part, then another slot", {SLUG, "LB_02"}, SLUG, SLUG},
        {"a double tap", {LANCE, LANCE}, LANCE, ""},
        {"a drag", {}, "", SLUG},
        {"one slot after another", {"LB_01", SLUG, "LB_02", LANCE}, SLUG, LANCE},
        {"a slot, then two parts", {"LB_02", SLUG, LANCE}, "", LANCE},
        {"another part for the second slot", {SLUG, "LB_01", "LB_02", SLUG, LANCE}, SLUG, LANCE},
        {"a part, then a slot where it doesn't fit", {SLUG, "AM_01"}, SLUG, ""},
        {"a slot, and a double tap", {"LB_02", SLUG, SLUG}, "", SLUG},
    };

    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto dialog = [] { return ShipFactoryDialogController::Current(); };
    ASSERT_TRUE(OpenDesign(game)) << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil([&] {  // the loading screen would receive the taps
        return !doors::Hud::IsLoadingScreenActive()
            && dialog()->m_Area->Object().GetInSubtree<DynamicZelTableContextButton>();
    })) << game.Log.Lines();
    game.Wait(0.6);  // until the columns have stopped moving
    game.Server->Change([](server::ServerOptions& options, server::World&) { options.Latency = 1; });
    OutfitArea& area = *dialog()->m_Area;
    HullSlotGroup& doll = *area.m_Slots;
    const auto placeOf = [&](std::string_view what) {
        if (const HullSlot* slot = doll.FindSlot(what)) return GameRun::PixelOf(slot->Object());
        for (const DynamicZelTableContextButton* row : area.Object().GetAllInSubtree<DynamicZelTableContextButton>())
            if (row->Path().ends_with(what)) return GameRun::PixelOf(row->Object());
        ADD_FAILURE() << what << " isn't there";
        return Vector2();
    };
    const auto click = [&](const Vector2& pixel) {
        Input::Shared().MoveMouse(pixel);
        Input::Shared().PressButton(MouseButton::LEFT, pixel);
        game.RunFrames(2);
        Input::Shared().ReleaseButton(MouseButton::LEFT, pixel);
        game.RunFrames(3);
    };
    const auto inSlot = [&](std::string_view id) {
        return std::string_view(std::ranges::find(doll.Slots(), id, &FittedSlot::Id)->Item);
    };
    for (const auto& [width, height] : {std::pair{1024, 768}, {1280, 800}, {1600, 900}}) {
        Screen::SetSize(width, height);
        game.RunFrames(40);
        for (const bool hasMouse : {false, true})
            for (const auto& way : WAYS) {
                SCOPED_TRACE(fmt::format("{} x {}, {}: {}", width, height, hasMouse ? "mouse" : "finger", way.Name));
                area.SetDesign(area.Design());  // begins without any taps
                MisclickGuard::ForgetTaps();
                for (const std::string_view slot : {"LB_01", "LB_02"}) area.Remove(slot);
                doll.SelectSlot("LB_01");
                game.RunFrames(9);
                if (way.Taps.empty()) game.Drag(placeOf(SLUG), placeOf("LB_02"));
                for (const std::string_view what : way.Taps) hasMouse ? click(placeOf(what)) : game.Tap(placeOf(what));
                EXPECT_EQ(inSlot("LB_01"), way.First);
                EXPECT_EQ(inSlot("LB_02"), way.Second);
            }
    }
    game.Wait(2);  // until the server has answered everything
    EXPECT_EQ(dialog()->EditHull()->CreateEquipmentTally()[std::string(SLUG)], 1)
        << "the server must have the last changes, too";
    EXPECT_EQ(dialog()->EditHull()->CreateEquipmentTally().count(std::string(LANCE)), 0U);
}

// The menu shows the progress of a repair in a bar that has shown other work before.
TEST(Fleets, RepairTimeIsShownAfterOtherWork) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps player(game);
    player.Play("tap Missions/Mission; wait 1; tap Buttons/First; wait 2; tap Long Night; wait 1; tap Repair");
    const auto isRunning = [] { return InterfaceStage::Find("PanelProcess/Running") != nullptr; };
    EXPECT_TRUE(game.RunUntil(isRunning, 3)) << GameRun::Texts();
}

// A disabled button must say why it is disabled. A tap on it mustn't reach what lies behind it.
TEST(Fleets, DisabledButtonsSayWhatADamagedFleetWaitsFor) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps player(game);
    player.Play(
        "bridge 3; ship-health 0; wait 2; close; tap Fleets; wait 2; tap Repair/First; wait 1; tap Cinder;"
        "reads Another fleet is being repaired; close; wait 1; tap Planet; wait 4; object Kira Dahl; wait 2;"
        "tap Attack; still 4 turrets, 3 ships; still needs a repair first");
}

TEST(Fleets, SlightlyDamagedFleetCanLaunchWithoutARepairWarning) {
    GameRun game;
    PlayedSteps(game).Play(
        "fast-fleets; ship-health 0.95; close; tap Fleets; reads 3 of 3 ready to launch; reads This ship must be repaired before a refit;"
        "lacks This fleet needs a repair first; tap Launch fleet; reads In space");
}

TEST(Fleets, FormationDialogOpensWithoutErrors) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps(game).Play("tap Fleets; wait 1; tap Lead/Formation; wait 1; reads Column");
    EXPECT_EQ(game.Log.Lines().find("ERROR]"), std::string::npos) << game.Log.Lines();
}

// The text above an empty list can have a button, and the list must make room for it.
TEST(Fleets, PlayerWithoutSpareShipsIsLedToTheShipFactory) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps player(game);
    player.Play("tap Fleets; wait 1; tap Add a ship; wait 1; reads All your ships are in fleets; tap BuildOne; wait 1");
    EXPECT_TRUE(game.RunUntil([] { return ShipFactoryDialogController::Current() != nullptr; })) << GameRun::Texts();
}

TEST(Fleets, NoticeOfABoughtShipLeadsToIt) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("bridge 4; set Ore 2000; tap Ships; wait 1; tap Buttons/Coins; wait 1; tap Confirm");
    player.Play("tap Ship complete; reads Add to fleet");
}

// Some servers begin with an empty design. The highlighted buttons must lead to a gun before the ship is built.
TEST(Fleets, HighlightedButtonsLeadToAGunBeforeBuilding) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    OpenDialog<EditNewShipInitData>();
    const auto dialog = [] { return ShipFactoryDialogController::Current(); };
    ASSERT_TRUE(game.RunUntil([&] { return dialog() && dialog()->EditHull() && dialog()->EditHull()->IsReady(); }))
        << game.Log.Lines();
    const std::vector<FittedSlot> slots = dialog()->m_Area->m_Slots->Slots();
    for (const FittedSlot& slot : slots) dialog()->m_Area->Remove(slot.Id);
    const auto dps = [&] { return dialog()->EditHull()->Node().GetValueOrElse("dps", -1); };
    ASSERT_TRUE(game.RunUntil([&] { return dps() == 0; })) << game.Log.Lines();
    game.TapText("Build ship");
    ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "UNARMED_SHIP"; })) << game.Log.Lines();
    const SceneObject* bright = nullptr;
    ASSERT_TRUE(game.RunUntil([&] { return (bright = InterfaceStage::Find("arm")) != nullptr; }));
    game.RunFrames(2);
    EXPECT_EQ(bright->GetInSubtree<Sprite>()->Name(), "button.first");
    game.Picture("unarmed");
    game.Press("arm");
    ASSERT_TRUE(game.RunUntil([&] { return dps() > 0; })) << game.Log.Lines();
    game.Picture("armed");
    game.TapText("Build ship");
    EXPECT_TRUE(game.RunUntil([&] { return !dialog(); })) << game.Look();
}

TEST(Fleets, RefitWarnsOfAllLosses) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "armada; reload; tap Fleets; wait 1; tap Refit; wait 2; tap SkinPlace/Skins; wait 1; tap Use paint; wait 1");
    const auto dialog = [] { return ShipFactoryDialogController::Current(); };
    ASSERT_TRUE(dialog());
    dialog()->m_Area->Equip("TAC_REB_HUL_REP_01");  // a part that can only be used a limited number of times
    player.Play("wait 1; tap Refit ship; wait 2; finish; wait 1; close; tap Fleets; wait 1; tap Refit; wait 2");
    ASSERT_TRUE(dialog());
    int taken = 0;
    for (const FittedSlot& slot : std::vector(dialog()->m_Area->m_Slots->Slots()))
        if (slot.Item.starts_with("TAC_") || slot.Item.starts_with("SKN")) ++taken, dialog()->m_Area->Remove(slot.Id);
    EXPECT_EQ(taken, 2);
    player.Play(
        "wait 1; tap Refit ship; reads The current paint will be lost; reads its remaining uses are lost;"
        "reads You'll lose Repair");
}

// A button that launches a fleet or pays can appear where the last button was. A quick second tap mustn't press it.
TEST(Fleets, QuickSecondTapLaunchesAndBuildsNothing) {
    static const struct {
        const char *Steps, *Tapped, *Next;
        double Apart;
    } ROWS[] = {
        {"armada; reload; tap Fleets; wait 1; tap Lead/Commander; wait 1", "Right/Assign", "Launch fleet", 0.55},
        {"mission MIS_NAV_TEC_13; close; tap Ships; wait 1; tap Change hull; wait 1; tap Free captains; wait 1",
            "Select/Button", "Build ship", 0.8}};
    for (const auto& row : ROWS) {
        GameRun game;
        PlayedSteps(game).Play(row.Steps);
        const Vector2 place = GameRun::PixelOf(*InterfaceStage::Find(row.Tapped));
        for (int tap = 0; tap < 3; ++tap) game.Tap(place), game.Wait(row.Apart);
        EXPECT_TRUE(InterfaceStage::FindText(row.Next)) << game.Look();
        game.Wait(1.15 - row.Apart);
        game.Tap(place);
        EXPECT_TRUE(game.RunUntil([&] { return !InterfaceStage::FindText(row.Next); }))
            << "a later tap must press the new button";
    }
}

// A larger bridge gives the player another fleet. It must appear at the end of both lists, even while the player looks
// at them.
TEST(Fleets, NewFleetIsAddedAtTheEndOfBothLists) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    PlayedSteps player(game);
    const auto height = [](std::string_view text) {
        const Label* label = InterfaceStage::FindText(text);
        return label ? GameRun::PixelOf(label->Object()).y : 0;
    };
    player.Play("mission MIS_CON_UPG_01; close; building 30; wait 1; button Upgrade; tap Buttons/First; wait 1; close");
    for (const char* list : {"tap Fleets; wait 1; finish; reads Cinder", "close; still Cinder"}) {
        player.Play(list);
        EXPECT_GT(height("Long Night"), height("Cinder")) << list;
    }
}

// Fits, moves, replaces and removes parts faster than the server answers. The server refuses some of this. At the end,
// the client must show what the server has.
TEST(Fleets, SlotsMatchTheServerAfterManyQuickChanges) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto dialog = [] { return ShipFactoryDialogController::Current(); };
    ASSERT_TRUE(OpenDesign(game)) << game.Log.Lines();
    HullSlotGroup& doll = *dialog()->m_Area->m_Slots;
    const auto held = [&] {  // the server's design, such as "LB_01:GunA;"
        std::string text;
        game.Server->Change([&](server::ServerOptions&, server::World& world) {
            for (const auto& player : world.Players())
                for (const server::BaseObject& draft : player->Base.Objects)
                    if (draft.Type == "EditHullEquipment")
                        for (size_t i = 0; i < draft.Slots.size(); ++i)
                            if (const server::BaseObject* part = player->Base.Find(draft.Fitted[i]);
                                part && !part->Type.starts_with("Empty"))
                                text += draft.Slots[i] + ":" + part->Type + ";";
        });
        return text;
    };
    const auto shown = [&] {
        std::string text;
        for (const FittedSlot& slot : doll.Slots())
            if (!slot.Item.empty()) text += slot.Id + ":" + slot.Item + ";";
        return text;
    };
    // the last part needs research, so the server refuses it
    const char* PARTS[] = {
        "WEA_REB_HUL_GRA_01_01", "WEA_REB_HUL_SPE_01_01", "ARM_REB_HUL_MET_01", "WEA_REB_HUL_GRA_01_02"};
    Random random(48);
    size_t most = 0;
    for (int round = 0; round < 8; ++round) {
        for (int step = 0; step < 6; ++step) {
            const std::string slot =
                doll.Slots()[static_cast<size_t>(random.Range(0, static_cast<int>(doll.Slots().size())))].Id;
            switch (random.Range(0, 3)) {
                case 0: dialog()->m_Area->Equip(PARTS[random.Range(0, 4)]); break;
                case 1: dialog()->m_Area->Remove(slot); break;
                default: doll.SelectSlot(slot);
            }
            game.RunFrames(random.Range(0, 4));
        }
        // compares several times, since orders may still be on their way
        for (int i = 0, equal = 0; i < 60 && equal < 4; ++i) {
            game.Wait(0.1);
            equal = shown() == held() ? equal + 1 : 0;
        }
        EXPECT_EQ(shown(), held()) << round << "\n" << game.Log.Lines();
        most = std::max(most, held().size());
    }
    EXPECT_GT(most, 0u) << "some parts must have been fitted";
    dialog()->Close();
    EXPECT_TRUE(game.RunUntil([&] { return held().empty() && !dialog(); }))
        << "closing the dialog must discard the design";
}

// The player changes a slot again before the answer to the first change has come. The slot must show the last choice.
TEST(Fleets, SlotShowsTheLastChoice) {
    constexpr std::string_view SLUG = "WEA_REB_HUL_GRA_01_01", LANCE = "WEA_REB_HUL_SPE_01_01";
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto record = New<EditNewShipInitData>();
    record->ShipType = "HUL_REB_LBR_MET_01";
    UIManager::Inst().QueueDialog(record);
    const auto dialog = [] { return ShipFactoryDialogController::Current(); };
    ASSERT_TRUE(game.RunUntil([&] { return dialog() && dialog()->EditHull() && dialog()->EditHull()->IsReady(); }))
        << game.Log.Lines();
    game.Server->Change([](server::ServerOptions& options, server::World&) { options.Latency = 0.5; });
    OutfitArea& area = *dialog()->m_Area;
    const auto shown = [&] { return std::ranges::find(area.m_Slots->Slots(), "LB_01", &FittedSlot::Id)->Item; };
    const auto fit = [&](std::string_view part) {
        area.m_Slots->SelectSlot("LB_01");
        area.Equip(part);
    };
    if (shown() != SLUG) fit(SLUG);
    game.Wait(1.5);
    ASSERT_EQ(shown(), SLUG);
    fit(LANCE);
    game.Wait(0.1);
    fit(SLUG);
    std::set<std::string> seen;
    game.RunUntil([&] { return seen.insert(shown()), false; }, 2.5);
    EXPECT_EQ(seen, std::set<std::string>{std::string(SLUG)});
}

TEST(Fleets, ShipCanBeRefittedToItsNextVersion) {
    const std::string kit = "TOK_HUL_REB_LBR_MET_02";
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players())
            player->Base.Objects.push_back({.Id = 99, .Type = kit, .At = {}, .Values = {{"count", 1}}, .Fitted = {}});
    });
    game.Server->ForPlayers(
        [&](server::GatewaySession& session) { session.SendLines("t,99," + kit + "\ni,99,count,1\n"); });
    const Ref<BaseShipController> ship = doors::RootView::Base()->FindObj<BaseShipController>("52");
    ASSERT_TRUE(game.RunUntil([&] { return !ShipUpgradeDialog::NextTypeOf(*ship).empty(); })) << game.Log.Lines();
    UIManager::Inst().QueueDialog(New<ShipUpgradeInitData>(ship->Id()));
    const auto dialog = [] { return InterfaceRoot::All().front()->Object().GetInSubtree<ShipUpgradeDialog>(); };
    ASSERT_TRUE(game.RunUntil([&] { return dialog() && dialog()->m_UpgradeButton->ButtonEnabled(); }))
        << game.Log.Lines();
    game.RunFrames(30);
    EXPECT_TRUE(InterfaceStage::FindText("1,100"))
        << "the dialog must show the next version's health with the ship's plates";
    EXPECT_TRUE(InterfaceStage::FindText("Light weapon slots"))
        << "the dialog must announce the additional weapon slot";
    game.Picture("ship-upgrade");
    dialog()->OnUpgradePressed();
    const auto isNext = [](const BaseShipController& one) {
        return one.ShipType() == "HUL_REB_LBR_MET_02" && one.IsAvailableShip();
    };
    EXPECT_TRUE(game.RunUntil([&] {
        return !dialog() && doors::RootView::Base()->FindObj<BaseShipController>(isNext);
    })) << game.Log.Lines();
}

TEST(Fleets, ButtonForTheNextVersionLiesInsideItsWindow) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("armada; mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Add a ship; wait 1; tap Pike; wait 1");
    player.Play("tap Ship/Info; reads Hull versions; wait 1");
    const auto place = [](const char* part) {
        return InterfaceStage::Find(part)->Get<InterfaceElement>()->WorldRect();
    };
    const Rect window = place("ItemPopup(Clone)"), button = place("Buttons/First");
    EXPECT_TRUE(window.Contains(button.Min()) && window.Contains(button.Max()));
}

TEST(Fleets, UnansweredShipFactoryOrdersAreReported) {
    for (const char* steps : {"tap Refit; wait 2; tap NextMark; wait 1; latency 14; tap Upgrade",
             "latency 14; tap Refit", "tap Refit; wait 3; latency 14; twice Repair foam"}) {
        GameRun game;
        PlayedSteps player(game);
        player.Play("bridge 4; close; grant TOK_HUL_REB_LBR_MET_02 1; wait 1; tap Fleets; wait 1; tap Pike; wait 1");
        player.Play(std::string(steps) + "; wait 9; reads No answer yet");
    }
}

TEST(Fleets, BuildingCanBeFittedOut) {
    const std::string shield = "SHI_REB_HUL_SPE_01_01";
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    game.Server->Change([](server::ServerOptions&, server::World& world) {
        const std::string research = "RES_SHI_REB_HUL_SPE_01_01";
        for (const auto& player : world.Players()) {
            std::erase_if(player->Base.Types, [&](const auto& type) { return type.first == research; });
            player->Base.Types.emplace_back(research, server::Properties{{"cur", 1}});
        }
    });
    game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines("i," + shield + ",cb,1\n"); });
    const Ref<BaseController> base = doors::RootView::Base();
    ASSERT_TRUE(game.RunUntil([&] { return Context::Root().GetValueOrElse("objects." + shield + ".cb", 0) == 1; }));
    const Ref<OutpostController> bridge = base->GetMainBaseObject<OutpostController>(BaseNames::TAG_OUTPOST);
    bridge->EditModule();
    const auto design = [&] { return base->FindFirstObj<EditModuleController>(); };
    ASSERT_TRUE(game.RunUntil([&] { return design() && design()->IsTypeReady(); })) << game.Log.Lines();
    EXPECT_TRUE(design()->EquipToModule(design()->Id(), "HI_01", shield));
    ASSERT_TRUE(game.RunUntil([&] { return design()->CreateEquipmentTally().contains(shield); })) << game.Log.Lines();
    EXPECT_TRUE(game.RunUntil([&] { return design()->Node().GetValueOrElse("cost.Ore.cost", 0) == 90; }));
    design()->RefitModule(true);
    EXPECT_TRUE(game.RunUntil([&] { return bridge->CreateEquipmentTally().contains(shield); })) << game.Log.Lines();
}

TEST(Fleets, FleetCanLaunchAndReturn) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const Ref<BaseController> base = doors::RootView::Base();
    const Ref<BaseFleetController> fleet = base->FindObj<BaseFleetController>(Id::FIRST_FLEET);
    EXPECT_TRUE(FleetLaunch::LaunchFleet(fleet.Get())) << static_cast<int>(StatusOf(fleet.Get()));
    EXPECT_TRUE(game.RunUntil([&] { return !fleet->IsDocked(); })) << game.Log.Lines();
    fleet->RecallFleet();
    EXPECT_TRUE(game.RunUntil([&] { return fleet->IsDocked() && fleet->CanLaunch(); })) << game.Log.Lines();
}

TEST(Fleets, DialogAdaptsToANewScreenSize) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
    game.TapText("Fleets");
    const auto chosen = [] {  // looks at all rows, since their order changes with the layout
        const SceneObject* row = InterfaceStage::Find("FleetRow(Clone)");
        return row && std::ranges::any_of(row->Parent()->Children(), [](const auto& each) {
            const auto* button = each->template Get<MultiStateButton>();
            return button && button->Selected();
        });
    };
    ASSERT_TRUE(game.RunUntil(chosen)) << game.Log.Lines();
    for (const auto& [width, height] : {std::pair{1920, 1080}, {1024, 768}}) {
        Screen::SetSize(width, height);
        game.RunFrames(20);
        EXPECT_TRUE(chosen()) << width;
        const Rect rows = InterfaceStage::Find("Rows/Dps")->Get<InterfaceElement>()->WorldRect(),
                   column = InterfaceStage::Find("Right/Stats")->Get<InterfaceElement>()->WorldRect();
        EXPECT_NEAR(rows.x + rows.width, column.x + column.width, 2) << width;
    }
}

}  // namespace qd
