// Tests the menu of a building, and what the player can do with a finger on the building.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/UIControllers/Markers/ModuleMarker.h"
#include "Game/UIControllers/Research/ResearchControllerV2.h"
#include "Game/Views/Base/BaseView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/Input.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Pointer.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

// Starts a game of its own for each test and brings it to a known state. The helpers tap like a
// player and then wait for the result in the interface or in the data tree. A failed ASSERT in a
// helper leaves just that helper, whereas one in SetUp keeps the test body from running.
struct ContextMenuRun : testing::Test {
    void SetUp() override {
        ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines();
        View = dynamic_cast<const BaseView*>(ISceneView::Current());
        ASSERT_TRUE(View);
        // The loading screen can end before the menu and the mine exist. Entity is asked for null
        // first, since HasDisplay needs an object.
        ASSERT_TRUE(Game.RunUntil([&] {
            return !doors::Hud::IsLoadingScreenActive() && Menu() && Entity(Id::ORE_MINE)
                && Entity(Id::ORE_MINE)->HasDisplay();
        })) << Game.Log.Lines();
        // The camera must have arrived at the bridge, because some tests drag between fixed pixels
        // and count on what is in view there.
        ASSERT_TRUE(Game.RunUntil([&] {
            return distance(View->GetScrollCamera()->CurrentGamePos(), Entity(Id::BRIDGE)->Area().Center()) < 1;
        }));
    }

    // Inactive objects are included, so the menu is also found while it is hidden. Callers can
    // therefore ask for its target at a time when no building is selected.
    static ContextMenuController* Menu() {
        return InterfaceRoot::All().front()->Object().GetInSubtree<ContextMenuController>(Inactive::INCLUDE);
    }

    // Goes from the id to the controller in the base, and from there to the entity in the view.
    // Gives null as long as the base has no such module, which lets tests wait for a building that
    // the server has just announced. View must be set before.
    const ControlledEntity* Entity(const std::string& id) const {
        const auto* module = doors::RootView::Base()->FindObj<ModuleController>(id);
        return module ? View->GetEntityFromController(*module) : nullptr;
    }

    // Taps the building of an open menu first, to deselect it. If that is the wanted building
    // itself, the second tap selects it again, so the menu is opened anew in both cases.
    void OpenMenu(const std::string& id) {
        if (Menu()->CurrentContextTarget()) Game.TapBuilding(Menu()->CurrentContextTarget()->Id());
        Game.TapBuilding(id);
        EXPECT_TRUE(Game.RunUntil([&] {
            return Menu()->CurrentContextTarget() && Menu()->CurrentContextTarget()->Id() == id;
        })) << id;
        Game.RunFrames(30);
    }

    // Waits for a button of this type that is shown, active and enabled, then taps the named child
    // of it. A button that stays disabled makes this fail, so a successful call also proves that
    // the button could be used. The building's menu must be open already.
    void Press(ContextButton type, std::string_view part = "Round") {
        const auto button = [&]() -> ContextMenuButton* {
            for (ContextMenuButton* each : Menu()->ShownButtons())
                if (each->ButtonType() == type && each->Object().IsActiveInHierarchy() && each->IsEnabled())
                    return each;
            return nullptr;
        };
        ASSERT_TRUE(Game.RunUntil(button)) << EnumName(type) << "\n" << Game.Log.Lines();
        Game.Wait(0.4);  // until the button has stopped moving
        // The button is searched again, since the menu may have changed during the wait; no
        // pointer from the first search is kept.
        ASSERT_TRUE(button()) << EnumName(type);
        TapInterface(*button()->Object().FindChild(part));
    }

    void TapInterface(const SceneObject& object) { Game.Tap(GameRun::PixelOf(object)); }

    void Look(const char* name) {
        Game.RunFrames(20);
        Game.Picture(std::string("context-menu-") + name);
    }

    // Does nothing unless LOOK is set. Otherwise the last size, 1024 by 768, stays in force for
    // the rest of the test, so later taps must take their pixels from the objects and not from
    // fixed numbers. The name "build" gives pictures such as context-menu-build-1920.
    void LookAtAllSizes(const std::string& name) {
        if (!std::getenv("LOOK")) return;
        for (const auto& [width, height] : {std::pair{1920, 1080}, {1280, 800}, {1024, 768}}) {
            Screen::SetSize(width, height);
            Game.RunFrames(5);
            Look((name + "-" + std::to_string(width)).c_str());
        }
    }

    // Needs the bridge's open menu: whatever building the menu belongs to, the last wait looks at
    // the state of the bridge.
    void Upgrade(const char* picture) {
        Press(ContextButton::Upgrade);
        ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "Upgrade Module"; })) << Game.Log.Lines();
        Look(picture);
        Game.Press("First");
        ASSERT_TRUE(Game.RunUntil([&] { return StateOf(Id::BRIDGE) == "upgrade"; })) << Game.Log.Lines();
    }

    // Reads what the client has been told, which can differ from the server's world when a test
    // sends lines by itself. A missing value gives an empty text and so equals neither "idle" nor
    // "upgrade".
    static std::string StateOf(const std::string& id) {
        return Context::Root().GetValueOrElse("instances.base." + id + ".stateTag", "");
    }

    // A path without a value gives -1, so a check such as "price > 0" also proves that the price
    // is there.
    static int Number(const char* path) { return Context::Root().GetValueOrElse(path, -1); }

    GameRun Game;
    // Borrowed from the running game and null until SetUp has found it.
    const BaseView* View = nullptr;
};

}  // namespace

TEST_F(ContextMenuRun, ClosesWhenItsBuildingIsScrolledAway) {
    OpenMenu(Id::ORE_MINE);
    // This moves the view by 40 pixels, which leaves the mine visible; the second drag covers 500
    // pixels and takes it out of view.
    Game.Drag({400, 600}, {440, 600});
    Game.Wait(1);
    EXPECT_TRUE(Menu()->CurrentContextTarget()) << "the menu must stay open while its building is visible";
    Game.Drag({300, 600}, {800, 600});
    Game.Wait(1);
    EXPECT_FALSE(Menu()->CurrentContextTarget()) << "the menu must close once its building is out of view";
}

TEST_F(ContextMenuRun, UpgradesCancelsFinishesAndCollects) {
    // The amounts at the start are the measure for later: cancelling must give back the full ore,
    // and work that ends by itself must cost no coins.
    const int ore = Number("instances.base.Ore.cur"), coins = Number("instances.base.Coins.cur");
    OpenMenu(Id::BRIDGE);
    Look("1");
    Press(ContextButton::Construct, "Label");  // a tap on the label counts for the button
    ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "Store"; })) << Game.Log.Lines();
    LookAtAllSizes("build");
    UIManager::Inst().CloseDialogWithTag("Store");
    // The dialog must be gone before the next tap, or the tap would meet the dialog instead of the
    // bridge.
    ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "live"; })) << Game.Look() << "\n" << Game.Log.Lines();
    OpenMenu(Id::BRIDGE);
    Upgrade("upgrade");
    Look("marker");
    auto* timer = InterfaceRoot::All().front()->Object().GetInSubtree<ModuleMarker>();
    ASSERT_TRUE(timer) << "the remaining time must be shown over the building";
    // Taps the marker and not the building, to show that the marker passes the selection on to its
    // building.
    TapInterface(*timer->m_Body);
    EXPECT_TRUE(Game.RunUntil([&] {
        return Menu()->CurrentContextTarget() && Menu()->CurrentContextTarget()->Id() == Id::BRIDGE;
    })) << "a tap on the remaining time must open the building's menu";
    Game.RunFrames(30);
    Look("2");
    Press(ContextButton::Cancel);
    Game.TapPart("yes");  // this must be a tap: otherwise, the next one would count as a quick second tap on "Cancel"
    ASSERT_TRUE(Game.RunUntil([&] { return StateOf(Id::BRIDGE) == "idle" && Number("instances.base.Ore.cur") == ore; }))
        << Game.Log.Lines();
    Game.RunFrames(20);
    Look("3");

    // Sends a line straight to the client and leaves the server's world as it is. The client then
    // acts on news that the server itself has not produced.
    const auto say = [&](const char* line) {
        Game.Server->ForPlayers([=](server::GatewaySession& session) { session.SendLines(line); });
    };
    say("v,83,d\n");  // removes the player's only time token
    Upgrade("again");
    const int price = Number("instances.base.30.activeProcess.instCost");
    EXPECT_GT(price, 0);
    OpenMenu(Id::BRIDGE);
    // Without a time token, this button leads to the question about coins. In
    // SpeedsUpWorkWithATimeToken the player still has one, and the same button opens the choice of
    // tokens.
    Press(ContextButton::Instant);
    ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "SpendConfirmation"; }))
        << "the game must ask before it spends coins: " << Game.Log.Lines();
    Look("4");
    // Ends the upgrade while the question is still open. The question must then close by itself,
    // without an order to the server and without a loss of coins; the three checks below cover
    // these points.
    say("ac,30,upgrade\n");
    ASSERT_TRUE(Game.RunUntil([&] { return StateOf(Id::BRIDGE) == "idle"; }));
    Game.Wait(0.5);
    EXPECT_EQ(Game.Look(), "live") << "the question must close when the work is finished";
    EXPECT_FALSE(Game.Server->GetTranscript().Has("c 30 a,upgrade"));
    EXPECT_EQ(Number("instances.base.Coins.cur"), coins);

    // The client was told that the work had ended, so it must be told of a running upgrade again
    // before the question can be opened a second time and answered with "Confirm".
    say("a,30,upgrade,0,130,0\n");
    ASSERT_TRUE(Game.RunUntil([&] { return StateOf(Id::BRIDGE) == "upgrade"; }));
    OpenMenu(Id::BRIDGE);
    Press(ContextButton::Instant);
    ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "SpendConfirmation"; })) << Game.Log.Lines();
    Game.Press("Confirm");
    EXPECT_TRUE(Game.RunUntil([&] {
        return StateOf(Id::BRIDGE) == "idle" && Number("instances.base.30.type.level") == 2;
    })) << Game.Log.Lines();
    EXPECT_LT(Number("instances.base.Coins.cur"), coins);

    OpenMenu(Id::ORE_MINE);
    Press(ContextButton::Info);
    Look("5");
    if (std::getenv("LOOK"))
        for (const auto& [name, width, height] :
            {std::tuple{"wide", 1600, 900}, {"high", 640, 960}, {"usual", 1024, 768}}) {
            Screen::SetSize(width, height);
            Game.RunFrames(5);
            // Going to the bridge and back makes the mine's menu open anew for each screen size.
            OpenMenu(Id::BRIDGE);
            OpenMenu(Id::ORE_MINE);
            Look(name);
        }
    // The mine has the id 34, so the order to collect from it begins with "c 34 b".
    Press(ContextButton::Bank);
    EXPECT_TRUE(Game.RunUntil([&] { return Game.Server->GetTranscript().Has("c 34 b"); }));
}

TEST_F(ContextMenuRun, CollectsOnlyWhatFitsIntoStorage) {
    // The steps run in the order in which they stand: the storage is filled first, then the menu
    // of building 34 is opened and must show the message.
    PlayedSteps(Game).Play("set Ore 999999; building 34; reads Your storage is full");
    EXPECT_FALSE(GameRun::MenuOffers("Bank"));
    EXPECT_TRUE(GameRun::MenuOffers("Bank_Ore")) << "the menu must offer to collect what still fits";
    // The menu is not opened again here. It must notice by itself that there is room, and change
    // its button from "Bank_Ore" back to "Bank".
    PlayedSteps(Game).Play("set Ore -999000; lacks Your storage is full");
    EXPECT_TRUE(GameRun::MenuOffers("Bank")) << "the menu must offer to collect everything once there is room";
}

// During an attack, nothing can be built. The button of the display, the bridge's menu and the mission must all refuse
// it.
TEST_F(ContextMenuRun, AttackDisablesAllWaysToBuild) {
    const auto say = [&](const char* line) {
        Game.Server->ForPlayers([=](server::GatewaySession& session) { session.SendLines(line); });
    };
    say("v,-1,c\n");  // begins an attack on the base
    ASSERT_TRUE(Game.RunUntil([] { return doors::RootView::BaseInCombat(); })) << Game.Log.Lines();
    OpenMenu(Id::BRIDGE);
    // The menu may leave the button out or show it disabled; both count as refused.
    for (const ContextMenuButton* button : Menu()->ShownButtons())
        EXPECT_TRUE(button->ButtonType() != ContextButton::Construct || !button->IsEnabled());
    EXPECT_TRUE(Game.RunUntil([] {
        return GameRun::Texts().find("You can build again once it is over") != std::string::npos;
    })) << GameRun::Texts();
    Look("attack");
    // Deselects the bridge, so that the two other ways are tried without its menu.
    doors::Hud::SelectObject(nullptr);
    // The plus turns each lambda into a plain function pointer. Without it, the two lambdas would
    // have different types and could not stand in one list.
    for (const auto& tap :
        {+[](GameRun& game) { game.TapText("Build"); }, +[](GameRun& game) { game.TapPart("Missions/Mission"); }}) {
        tap(Game);
        EXPECT_TRUE(Game.RunUntil([&] { return Game.Look() == "buas"; }))
            << Game.Look() << "; the player must read why nothing can be built";
        // A dialog left open by the first way would already satisfy the check of the second, even
        // if that one did nothing.
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    }
    // After the attack, the same button must open the store. This shows that the attack was the
    // reason for the refusal, and not a tap that missed.
    say("v,-1,ce\n");
    ASSERT_TRUE(Game.RunUntil([] { return !doors::RootView::BaseInCombat(); }));
    Game.Wait(0.3);
    Game.TapText("Build");
    EXPECT_TRUE(Game.RunUntil([&] { return Game.Look() == "Store"; })) << Game.Look();
}

TEST_F(ContextMenuRun, TapOnItsBubbleEmptiesAFullMine) {
    // Moves the start of production back by 100 hours, in milliseconds: 100 * 3600 * 1000 =
    // 360000000, which still fits into an int. This changes the server's world, and the line sent
    // afterwards informs the client.
    Game.Server->Change([](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players()) player->Base.Find(Start::ORE_MINE)->Since -= 100 * 3600 * 1000;
    });
    Game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("a,34,prod,1,3600,0\n"); });
    // Several markers can exist at once, so this picks the one that belongs to the mine and
    // reports "full". It gives null when there is none, which serves both to wait for the bubble
    // and to see it vanish.
    const auto bubble = [&]() -> ModuleMarker* {
        for (auto* marker : InterfaceRoot::All().front()->Object().GetAllInSubtree<ModuleMarker>())
            if (marker->IsFor(*doors::RootView::Base()->FindObj<ModuleController>(Id::ORE_MINE), "full")) return marker;
        return nullptr;
    };
    ASSERT_TRUE(Game.RunUntil(bubble)) << Game.Log.Lines();
    Game.RunFrames(30);
    // The pixel is taken once, before the first tap. The bubble may be gone after that tap, and
    // the other taps must still hit the same place.
    const Vector2 pixel = GameRun::PixelOf(*bubble()->m_Body);
    for (int taps = 0; taps < 3; ++taps) Game.Tap(pixel);
    EXPECT_TRUE(Game.RunUntil([&] { return Game.CountInSession("c 34 b") == 1; })) << Game.Log.Lines();
    EXPECT_TRUE(Game.RunUntil([&] { return !bubble(); }));
    // Counts once more after the bubble has vanished, since the second and third tap could have
    // sent their orders later than the first.
    EXPECT_EQ(Game.CountInSession("c 34 b"), 1u) << "further taps must not send further orders";
    EXPECT_FALSE(Menu()->CurrentContextTarget()) << "the taps must not open the menu of the building behind the bubble";
}

TEST_F(ContextMenuRun, SpeedsUpWorkWithATimeToken) {
    OpenMenu(Id::BRIDGE);
    Upgrade("tokens");
    // The dialog must turn these seconds into text: 5400 = 3600 + 1800, so one hour and 30
    // minutes. The value is set before the dialog opens.
    Context::Root().SetItem("instances.base.83.type.reductionAmount", "5400");
    OpenMenu(Id::BRIDGE);
    Press(ContextButton::Instant);
    ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "TimeTokenUsage"; })) << Game.Log.Lines();
    EXPECT_NE(GameRun::Texts().find("-1h 30m"), std::string::npos) << GameRun::Texts();
    // the game asks, since the token is worth more than the remaining time
    const auto isAsked = [&] { return Game.Look() != "TimeTokenUsage"; };
    const auto use = [&] {  // the button ignores a tap that comes too early
        // Taps up to ten times with at most half a second between, and stops as soon as another
        // dialog has replaced the choice of tokens. Without this stop, a further tap could fall on
        // the question.
        for (int i = 0; i < 10 && !isAsked(); ++i) Game.TapPart("Buttons/Use"), Game.RunUntil(isAsked, 0.5);
    };
    use();
    Game.Press("no");
    // The answer "no" must lead back to the choice of tokens and send nothing, so that the token
    // can be used afterwards with a second attempt.
    EXPECT_TRUE(Game.RunUntil([&] { return !isAsked(); }));
    EXPECT_EQ(Game.CountInSession("c 30 t,"), 0u);
    use();
    Game.Press("yes");
    EXPECT_TRUE(Game.RunUntil([&] { return Game.Look() == "live" && Number("instances.base.30.type.level") == 2; }))
        << Game.Log.Lines();
    EXPECT_TRUE(Game.Server->GetTranscript().Has("c 30 t,upgrade,83"));
    EXPECT_EQ(Game.CountInSession("c 30 t,"), 1u);
}

TEST_F(ContextMenuRun, SellsResourcesMissingForAnUpgrade) {
    const int coins = Number("instances.base.Coins.cur");
    // The server and the client must agree on the 10 ore. The client decides by its own number
    // whether to offer the purchase, while the server keeps its own account, so both are changed.
    Game.Server->Change([](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players()) player->Base.Find("Ore")->Values[0].second = Value(10);
    });
    Game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("i,4,cur,10\n"); });
    OpenMenu(Id::BRIDGE);
    Press(ContextButton::Upgrade);
    ASSERT_TRUE(Game.RunUntil([&] { return InterfaceStage::Find("BuyBar/Missing") != nullptr; })) << Game.Log.Lines();
    // The button for the purchase takes the place of the one that begins the upgrade; they must
    // not be shown together.
    EXPECT_FALSE(InterfaceStage::Find("BuyBar/First"));
    Game.RunFrames(30);
    Look("missing");
    TapInterface(*InterfaceStage::Find("BuyBar/Missing"));
    ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "BulkPurchase"; })) << Game.Log.Lines();
    Look("offer");
    Game.Press("Confirm");
    // One "Confirm" must do both: buy the ore and begin the upgrade. All three conditions must
    // hold at the same moment.
    EXPECT_TRUE(Game.RunUntil([&] {
        return Game.Look() == "live" && StateOf(Id::BRIDGE) == "upgrade" && Number("instances.base.Coins.cur") < coins;
    })) << "the upgrade must begin after the purchase: "
        << Game.Log.Lines();
}

// A mission's button must lead to the building, its menu to the right page, and there the right item must be chosen.
TEST_F(ContextMenuRun, MissionsLeadToTheRequiredItem) {
    // Each row names a mission, the type of building it needs, the button to press in that
    // building's menu and the item that must then be chosen.
    const struct {
        std::string Mission, Building;
        ContextButton Button;
        std::string Chosen;
    } ROWS[] = {{"MIS_CON_DEF_03", "MOD_REB_TAL_01", ContextButton::Research_Tech, "RES_SHI_REB_HUL_SPE_01_01"},
        {"MIS_CON_ACA_02", "MOD_REB_ACA_01", ContextButton::Research, "RES_FRM_COLUMN"}};

    // The mission that is shown at the moment. It is hidden when the next one is announced, and
    // the loop then moves this on, so that the tap on the mission meets the one of the current
    // row.
    std::string before = "MIS_CON_RES_03";
    int id = 900;
    Game.Server->ForPlayers([&](server::GatewaySession& session) {
        session.SendLines(
            fmt::format("s,17,{0}.state,hide\ni,17,{1}.progress,0\ns,17,{1}.state,read\n", before, ROWS[0].Mission));
    });
    // The first mission is announced before its building exists, to test where it leads without
    // one.
    ASSERT_TRUE(
        Game.RunUntil([&] { return Context::Root().GetValueOrElse("hud.missionTarget", "") == ROWS[0].Chosen; }));
    Game.TapPart("Missions/Mission");
    EXPECT_TRUE(Game.RunUntil([&] { return Game.Look() == "Upgrade Module"; }))
        << "if the building is missing, the mission must lead to the upgrade of the bridge";
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    Game.Wait(0.3);
    for (const auto& row : ROWS) {
        Game.Server->ForPlayers([&](server::GatewaySession& session) {
            // The position depends on the id, so that the buildings do not share a place: id 900
            // gets 2 + 0 * 3 = 2, and id 901 gets 2 + 1 * 3 = 5.
            session.SendLines(fmt::format(
                "t,{0},{1}\np,{0},{2},15\ni,{0},powered,1\nf,{0},health,1\ns,17,{3}.state,hide\ni,17,{4}.progress,0\ns,17,{4}.state,read\n",
                id, row.Building, 2 + (id - 900) * 3, before, row.Mission));
        });
        // The tap on the mission needs the new building in the view, and the target of the mission
        // in the data; they can arrive in different frames.
        ASSERT_TRUE(Game.RunUntil([&] {
            return Entity(ToText(id)) && Context::Root().GetValueOrElse("hud.missionTarget", "") != "" && Menu();
        }));
        before = row.Mission;
        Game.Wait(0.3);
        Game.TapPart("Missions/Mission");
        Press(row.Button);
        // The pane is searched on each call, because it does not exist until the dialog has
        // opened. Until then the result is empty and equals no row's item.
        const auto chosen = [] {
            const auto* pane = InterfaceRoot::All().front()->Object().GetInSubtree<DetailPane>();
            return pane ? pane->ChosenId() : "";
        };
        EXPECT_TRUE(Game.RunUntil([&] { return chosen() == row.Chosen; }, 5)) << chosen() << " for " << row.Mission;
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
        Game.Wait(0.3);
        ++id;
    }
}

// If something is missing for an upgrade, the player can get it by a mission or buy it for coins.
TEST_F(ContextMenuRun, MissingBuildingsForAnUpgradeAreOffered) {
    PlayedSteps(Game).Play("bridge 3; close");
    const int coins = Number("instances.base.Coins.cur");
    OpenMenu(Id::REPAIR_YARD);
    Press(ContextButton::Upgrade);
    // "Begin" starts the mission and must then give way to "View". "Get" is the other way: it buys
    // what is missing, and goes away once that is done.
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("Mission/Begin") != nullptr; })) << Game.Log.Lines();
    Game.TapPart("Mission/Begin");
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("Mission/View") != nullptr; }))
        << "the mission must have begun: " << Game.Log.Lines();
    EXPECT_FALSE(InterfaceStage::Find("Mission/Begin"));
    Game.TapPart("Mission/Get");
    Game.Press("Confirm");
    EXPECT_TRUE(Game.RunUntil([] { return !InterfaceStage::Find("Mission/Get"); })) << Game.Log.Lines();
    // The purchase must cost exactly 25 coins; beginning the mission must cost none.
    EXPECT_EQ(Number("instances.base.Coins.cur"), coins - 25);
    EXPECT_EQ(Number("objects.RepairYardB.cb"), 1);
}

// One button begins the work and then offers time tokens. This must also work if the player first has to buy resources.
TEST_F(ContextMenuRun, StartsWorkAndThenOffersTimeTokens) {
    // The type of the token must fit the work: the upgrade of the bridge and the research in the
    // lab each get their own. The last field is the word by which the order names the work.
    const struct {
        std::string Building;
        const char* Token;
        ContextButton Menu;
        const char *Button, *Work;
    } ROWS[] = {
        {Id::BRIDGE, "TimeTokenUpgrade", ContextButton::Upgrade, "BuyBar/Buttons/Boost", "upgrade"},
        {Id::LAB, "TimeTokenResearch", ContextButton::Research_Weapon, "Buy/Buttons/Boost", "research"},
    };

    int id = 900;
    for (const auto& row : ROWS) {
        Game.Server->Change([&](server::ServerOptions&, server::World& world) {
            for (const auto& player : world.Players()) {
                // With 10 ore the work cannot be paid, so the button must lead to a purchase
                // first; the 500 coins are there to pay for it.
                player->Base.Find("Ore")->Values[0].second = Value(10);
                player->Base.Find("Coins")->Values[0].second = Value(500);
                server::BaseObject& bonus = *player->Base.Find("NewPlayerIncentive");
                // The old entry is removed before the new one is added, so that "until" does not
                // occur twice.
                std::erase_if(bonus.Values, [](const auto& value) { return value.first == "until"; });
                // ends the bonus: it makes research too short for a token
                bonus.Values.emplace_back("until", Value(int64_t{1}));
                server::BaseObject& token = player->Base.Objects.emplace_back();
                // The id is raised here, and the line for the client below uses it afterwards, so
                // the world must be changed first. With one player, the tokens get the ids 901 and
                // 902.
                token.Id = ++id, token.Type = row.Token;
            }
        });
        Game.Server->ForPlayers([&](server::GatewaySession& session) {
            session.SendLines(fmt::format("s,22,enabled,0\ni,4,cur,10\ni,9,cur,500\nt,{},{}\n", id, row.Token));
        });
        OpenMenu(row.Building);
        Press(row.Menu);
        // After this tap the player confirms the purchase, and nothing more: the choice of tokens
        // must follow without another tap on the menu.
        Game.TapPart(row.Button);
        Game.Press("Confirm");
        ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "TimeTokenUsage"; }))
            << row.Work << Game.Look() << Game.Log.Lines();
        Game.TapPart("Tokens/TimeTokenRow(Clone)");
        Game.TapPart("Buttons/Use");
        Game.Press("yes");
        // The token must be used exactly once. The text contains the work, so the order from the
        // upgrade does not count for the research.
        ASSERT_TRUE(Game.RunUntil([&] {
            return Game.Look() == "live" && Game.CountInSession(fmt::format(" t,{},", row.Work)) == 1;
        })) << row.Work
            << Game.Look() << Game.Log.Lines();
    }
}

// Each answer may give only one order, and only for the work to which the question belongs.
TEST_F(ContextMenuRun, FinishesOnlyTheWorkThatWasAskedAbout) {
    Game.Server->Change(GameRun::NoLatency);
    const auto say = [&](std::string_view lines) {
        Game.Server->ForPlayers([=](server::GatewaySession& session) { session.SendLines(std::string(lines)); });
    };
    say("v,83,d\n");  // removes the player's only time token

    // Each row sends Begin, calls FinishNow and, if a question is expected, sends Meanwhile while
    // it is open. In the third row the bridge is in the state "upgrade" before and after, so the
    // state alone cannot tell that the question has lost its work.
    static constexpr struct {
        const char *What, *Begin, *Meanwhile;
        bool IsAsked;
        size_t Orders;
    } ROWS[] = {
        {"the upgrade still runs", "a,30,upgrade,0,130,0\n", "", true, 1},
        {"the upgrade has ended", "a,30,upgrade,0,130,0\n", "ac,30,upgrade\n", true, 0},
        {"another upgrade has begun", "a,30,upgrade,0,130,0\n", "ac,30,upgrade\na,30,upgrade,0,4000,0\n", true, 0},
        {"the last seconds are free", "a,30,upgrade,0,10,0\n", "", false, 1},
        {"there is no upgrade", "", "", false, 0},
    };

    for (const auto& row : ROWS) {
        say(row.Begin);
        // Compares the first character of Begin with the end of the text: for an empty Begin, this
        // waits until no upgrade runs.
        ASSERT_TRUE(Game.RunUntil([&] { return (StateOf(Id::BRIDGE) == "upgrade") == (*row.Begin != 0); })) << row.What;
        // Orders add up over the rows, so each row looks at the difference to this count.
        const size_t before = Game.CountInSession("c 30 a,upgrade");
        // The direct call does without the menu, so it can also be tried while no upgrade is
        // running.
        FinishNow(*doors::RootView::Base()->FindObj<ModuleController>(Id::BRIDGE), nullptr, "test");
        if (row.IsAsked) {
            ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "SpendConfirmation"; })) << row.What;
            say(row.Meanwhile);
            Game.Wait(0.5);
            EXPECT_EQ(Game.Look(), row.Orders ? "SpendConfirmation" : "live") << row.What;
            if (row.Orders) Game.Press("Confirm");
        }
        // The result is ignored on purpose, since the next check judges the count. A row that
        // expects an order waits up to 5 seconds for it; the others give an unwanted one half a
        // second to show up.
        Game.RunUntil([&] { return Game.CountInSession("c 30 a,upgrade") > before; }, row.Orders ? 5 : 0.5);
        EXPECT_EQ(Game.CountInSession("c 30 a,upgrade") - before, row.Orders) << row.What;
        // Returns the bridge to "idle" for the client, whatever the row has done, so that the next
        // row starts from the same state.
        say("ac,30,upgrade\n");
        Game.RunFrames(30);
        // dialogs that the game has opened, since the test has only pretended to be the server
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
        ASSERT_TRUE(Game.RunUntil([&] { return StateOf(Id::BRIDGE) == "idle"; })) << row.What;
    }
}

TEST_F(ContextMenuRun, ResearchesWhatTheLabOffers) {
    // Three quarters of 44 are 33.
    EXPECT_TRUE(Game.RunUntil([] { return Number("objects.RES_HUL_REB_LBR_MET_02.cost.Time") == 33; }, 5))
        << "new players research hulls in three quarters of the time: "
        << Number("objects.RES_HUL_REB_LBR_MET_02.cost.Time");
    const std::string lab = Id::LAB;
    OpenMenu(lab);
    Press(ContextButton::Research_Weapon);
    const auto dialog = [] { return InterfaceRoot::All().front()->Object().GetInSubtree<ResearchControllerV2>(); };
    // The dialog can be there before its content. An item must be chosen by the pane itself first,
    // or that choice could replace the one made below.
    ASSERT_TRUE(Game.RunUntil([&] { return dialog() && !dialog()->m_Details->ChosenId().empty(); }))
        << Game.Log.Lines();
    Game.RunFrames(30);
    // The path begins with a slash here, while the lookup of the same card's state below does
    // without it.
    dialog()->m_Details->OnItemSelected({}, "/dialog.research.cards.RES_WEA_REB_HUL_GRA_01_02");
    if (std::getenv("LOOK")) {
        dialog()->m_Details->OnItemSelected({}, "/dialog.research.cards.RES_WEA_REB_HUL_SPE_04_01");
        LookAtAllSizes("research-locked");
        // The pictures of the locked item have changed the choice, and the steps below need this
        // card again.
        dialog()->m_Details->OnItemSelected({}, "/dialog.research.cards.RES_WEA_REB_HUL_GRA_01_02");
    }
    LookAtAllSizes("research");
    // Searches inside the dialog, so a button of the same name elsewhere is not hit. The return
    // ends the search at the first match, and FAIL is reached when there is none.
    const auto press = [&](const char* name) {
        for (const MultiStateButton* button : dialog()->Object().GetAllInSubtree<MultiStateButton>())
            if (button->Object().Name() == name) return Game.Tap(GameRun::PixelOf(button->Object()));
        FAIL() << name;
    };
    press("First");
    const auto state = [] {
        return Context::Root().GetValueOrElse("dialog.research.cards.RES_WEA_REB_HUL_GRA_01_02.state", "");
    };
    EXPECT_TRUE(Game.RunUntil([&] { return state() == "running"; })) << state() << Game.Log.Lines();
    Look("researching");
    press("SpeedUp");
    // Both outcomes are right: the research may finish at once, as the last seconds are free, or
    // the game asks for coins first. That is why "Confirm" is pressed just when the work is not
    // done yet.
    ASSERT_TRUE(Game.RunUntil([&] { return state() == "done" || Game.Look() == "SpendConfirmation"; }))
        << Game.Log.Lines();
    if (state() != "done") Game.Press("Confirm");
    EXPECT_TRUE(Game.RunUntil([&] { return state() == "done"; })) << state() << Game.Log.Lines();
    Look("researched");
}

}  // namespace qd
