// Tests the workshop in the running client with the local server.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Controllers/Base/Ships/EditHullController.h"
#include "Game/Controllers/Base/Ships/PersistentComponentController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/UIControllers/Crafting/CraftingDialog.h"
#include "Game/UIControllers/Crafting/CraftingRows.h"
#include "Game/Utils/Needs/RecipeCheck.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "LocalServer/Base/BaseRules.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/Input.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Pointer.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Support/InterfaceStage.h"
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <random>

namespace qd {
namespace {

using enum OPEN_TO_TAB;

// The player has a workshop, and items to use in it.
struct CraftingRun : testing::Test {
    void SetUp() override {
        ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines();
        Change([](server::BaseChange& base) {
            server::BaseObject& workshop = base.Make("MOD_REB_WOR_01");
            workshop.At = {16, 1};
            base.Tell("t", workshop.Id, workshop.Type, 0);
            base.Tell("p", workshop.Id, 16, 1);
            base.Set(workshop, "powered", 1);
            base.Set(workshop, "health", 1.f);
            for (const auto& [type, count] : {std::pair{"Scrap", 120}, {"PAR_FRAME", 4}, {"PAR_CHIP", 5},
                     {"PAR_PLATE", 2}, {"BOX_MISS_01", 3}, {"BOX_CRAFT_02", 1}, {"TimeTokenUpgrade", 2},
                     {"TimeTokenResearch", 1}, {"TOK_HUL_REB_LBR_MET_02", 1}, {"TOK_WEA_REB_HUL_GRA_01_01", 5}})
                base.Grant(type, count);
        });
        ASSERT_TRUE(Game.RunUntil([&] {
            return !doors::Hud::IsLoadingScreenActive() && Workshop() && Workshop()->IsPowered()
                && Held("PAR_CHIP") == 5;
        })) << Game.Log.Lines();
    }

    // Changes the base on the server, which informs the client.
    void Change(const std::function<void(server::BaseChange& base)>& change) {
        std::string lines;
        Game.Server->Change([&](server::ServerOptions&, server::World& world) {
            for (const auto& player : world.Players()) {
                server::BaseChange base(player->Base, Game.Server->GetDefinitions());
                change(base);
                server::TellLimits(base);
                lines += base.Lines;
            }
        });
        Game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(lines); });
    }

    static CraftingDialog* Dialog() { return InterfaceRoot::All().front()->Object().GetInSubtree<CraftingDialog>(); }

    static WorkshopController* Workshop() { return doors::RootView::Base()->FindFirstObj<WorkshopController>(); }

    static int Held(const std::string& type) { return CountUsable(*Context::Root().Exists("objects." + type)); }

    static int Amount(const std::string& resource) {
        return Context::Root().GetValueOrElse("instances.base." + resource + ".cur", 0);
    }

    void Open(OPEN_TO_TAB tab) {
        OpenDialog<CraftingInitData>(tab);
        ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "Crafting"; })) << Game.Log.Lines();
    }

    void Choose(OPEN_TO_TAB tab, const std::string& type) {  // chooses a row of the list
        const auto row = [&]() -> DynamicZelTableItem* {
            if (!Dialog()) return nullptr;
            for (const auto& one : Dialog()->m_Tables[static_cast<size_t>(tab)].Table->GetAllVisualItems())
                if (Context::Root().GetValueOrElse(one->Path() + ".type", "") == type) return one.Get();
            return nullptr;
        };
        ASSERT_TRUE(Game.RunUntil(row)) << type;
        Game.RunFrames(20);
        Game.Tap(GameRun::PixelOf(row()->Object()));
    }

    // Waits until changes on the server are visible. Some parts of a dialog are only updated a few times a second.
    void Settle() {
        double latency = 0;
        Game.Server->Change([&](server::ServerOptions& options, server::World&) { latency = options.Latency; });
        Game.Wait(0.5 + latency);
    }

    GameRun Game;
};

// A player without a workshop can't open a box later, so the offer to open it must come again in the next session.
TEST(NewMysteryBoxes, AreOfferedAgainInTheNextSession) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::BaseChange(world.Players().front()->Base, game.Server->GetDefinitions()).Grant("BOX_MISS_01", 1);
    });
    game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("v,0,rv\n"); });
    EXPECT_TRUE(game.RunUntil([&] { return game.Look().starts_with("MysteryUnbox_"); }))
        << game.Look() << game.Log.Lines();
}

// A box that the player hasn't opened is offered again in the next view.
TEST(NewMysteryBoxes, CanBeOpenedLater) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps steps(game);
    steps.Play("grant BOX_MISS_01 1; reads Tap to open; wait 1; tap Open later; wait 1");
    EXPECT_FALSE(game.Look().starts_with("MysteryUnbox_")) << GameRun::Texts();
    steps.Play("go 101; go -1; reads Tap to open");
    steps.Play("raid; wait 1; tap Open later; wait 1; reads Your base was raided; lacks Tap to open");
}

}  // namespace

TEST_F(CraftingRun, MakesWhatTheRecipeSays) {
    const int ore = Amount("Ore");
    Open(CRAFTING);
    Choose(CRAFTING, "RECIPE_TOK_BOX_01");
    Game.Picture("crafting-recipes");
    Game.TapPart("First");
    ASSERT_TRUE(Game.RunUntil([&] { return Workshop()->GetCurrentStateTag() == "craft"; })) << Game.Log.Lines();
    EXPECT_EQ(Held("Scrap"), 100);
    EXPECT_EQ(Amount("Ore"), ore - 150);
    Choose(CRAFTING, "RECIPE_TOK_FRAME");
    EXPECT_EQ(InterfaceStage::Find("Busy/Time/Running/Text")->Get<Label>()->ProcessedText(), "Tinker's crate")
        << "the dialog must name the item being made, not the chosen one";
    Game.Picture("crafting-busy");
    Game.TapPart("Busy/SpeedUp");
    Game.Press("Confirm");
    EXPECT_TRUE(Game.RunUntil([&] { return Held("BOX_CRAFT_01") == 1 && Workshop()->GetCurrentStateTag() == "idle"; }))
        << Game.Log.Lines();
    for (const std::string tab : {"Fusion", "Inventory", "Materials", "TimeToken"}) {
        Game.TapPart(tab + "Tab");
        Game.Picture("crafting-" + tab);
    }
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    Game.Wait(2);  // until the notices have stopped moving
    Game.Picture("crafting-box-notice");
    Game.TapText("Box received");
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("ItemPicture"); }))
        << "a tap on the notice must open the box: " << Game.Log.Lines();
}

// The button on a card must use the materials that this card shows, no matter which recipe is chosen.
TEST_F(CraftingRun, CraftButtonUsesTheRecipeOfItsOwnCard) {
    Open(CRAFTING);
    Choose(CRAFTING, "RECIPE_TOK_BOX_01");
    Settle();
    int hammers = 0;
    for (const RecipeView* card : InterfaceRoot::All().front()->Object().GetAllInSubtree<RecipeView>()) {
        if (!card->m_Craft || !card->m_Craft->IsActiveInHierarchy()) continue;
        const int ore = card->BoundContext()->GetValueOrElse("cost.Ore", 0);
        std::string texts;
        for (Label* label : card->Object().GetAllInSubtree<Label>()) texts += label->ProcessedText() + "\n";
        EXPECT_NE(texts.find(fmt::format("\n{}\n", ore)), texts.npos) << texts;
        ++hammers;
    }
    EXPECT_GT(hammers, 2);
}

TEST_F(CraftingRun, ExplainsRecipesAndTheWorkshop) {
    Open(CRAFTING);
    Game.TapPart("Help");
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("ok"); }));
    Game.Picture("crafting-help");
    Game.Press("ok");
    for (const auto& [recipe, shown] :
        {std::pair{"RECIPE_TOK_FRAME", "StatsPopup"}, {"RECIPE_TOK_BOX_01", "MysteryBoxInfo"}}) {
        Choose(CRAFTING, recipe);
        Game.TapPart("ItemView/Info");
        EXPECT_TRUE(Game.RunUntil([&] { return Game.Look() == shown; })) << recipe << Game.Look();
        Game.Picture("crafting-info-" + std::string(shown));
        UIManager::Inst().CloseDialogWithTag(shown);
        ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "Crafting"; })) << Game.Look();
    }
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    Game.RunFrames(5);
    OpenDialog<CraftingInitData>(OPEN_TO_TAB::DONT_CARE, "RECIPE_TOK_FRAME");  // opens the dialog for a single recipe
    Choose(CRAFTING, "RECIPE_TOK_FRAME");
    EXPECT_EQ(Dialog()->m_Tables[static_cast<size_t>(CRAFTING)].Shown.size(), 1u);
}

TEST(Inventory, ShowsSellersAndPropertiesOfParts) {
    GameRun game;
    PlayedSteps(game).Play(
        "mission MIS_NAV_TEC_13; grant TOK_SHI_REB_HUL_SPE_01_01 1; close; tap Inventory; wait 1; tap MaterialsTab; wait 1;"
        "tap Hull frame; wait 1; tap MaterialsView/Info; reads Sold by Pell Hadrin; key 27; wait 1; tap InventoryTab; wait 1;"
        "tap Spare deflector; wait 1; tap InventoryView/Info; reads Recharges after");
}

// If a recipe lacks a part, the dialog also leads to the recipe of that part.
TEST(Inventory, LeadsToTheRecipeOfAMissingItem) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "mission MIS_NAV_TEC_13; close; tap Inventory; wait 1; tap Tinker's crate; wait 1; tap Show recipe;"
        "wait 1; reads Craft");
    game.TapText("0/1");
    player.Play("wait 1; tap Show recipe; still Pressed from old hulls; reads Craft");
}

TEST_F(CraftingRun, WorkshopMenuOpensTheRecipes) {
    PlayedSteps steps(Game);
    Open(TIME_TOKENS);  // "Craft" must lead to the recipes, no matter which page was open last
    Game.RunFrames(60);
    steps.Play("key 27");
    ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() != "Crafting"; }));
    Game.RunFrames(60);
    Game.TapBuilding(Workshop()->Id());
    const auto button = []() -> ContextMenuButton* {
        const auto* menu = InterfaceRoot::All().front()->Object().GetInSubtree<ContextMenuController>(
            Inactive::INCLUDE);
        for (ContextMenuButton* each : menu ? menu->ShownButtons() : std::vector<ContextMenuButton*>())
            if (each->ButtonType() == ContextButton::Craft && each->Object().IsActiveInHierarchy() && each->IsEnabled())
                return each;
        return nullptr;
    };
    ASSERT_TRUE(Game.RunUntil(button)) << Game.Texts();
    Game.RunFrames(30);
    Game.Picture("crafting-menu");
    Game.Tap(GameRun::PixelOf(button()->mButton->Object()));
    EXPECT_TRUE(Game.RunUntil([&] { return Game.Look() == "Crafting"; })) << Game.Look();
    EXPECT_EQ(Dialog()->m_TabController->GetSelectedTab()->Index(), static_cast<int>(CRAFTING));
}

TEST_F(CraftingRun, ShowsARequestedItemWhileItsPageIsOpen) {
    Open(INVENTORY);
    const std::string vault = "/objects.BOX_CRAFT_02";
    ASSERT_TRUE(
        Game.RunUntil([&] { return ItemActions::BoxOf(vault) && !InterfaceStage::FindText("Nobody remembers"); }));
    ItemActions::ShowBoxes(*ItemActions::BoxOf(vault));
    EXPECT_TRUE(Game.RunUntil([&] { return InterfaceStage::FindText("Nobody remembers") != nullptr; }))
        << GameRun::Texts();
}

TEST_F(CraftingRun, OpensBoxes) {
    Open(INVENTORY);
    const int boxes = Held("BOX_CRAFT_02");
    Choose(INVENTORY, "BOX_CRAFT_02");
    Game.TapPart("Box/Info");
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("Known"); })) << Game.Log.Lines();
    Game.Picture("crafting-box-info");
    Game.TapPart("OpenButton");
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("ItemPicture"); }))
        << "the items of the box must be shown one after another: " << Game.Log.Lines();
    Game.Picture("crafting-box-item");
    while (InterfaceStage::Find("ItemPicture")) Game.TapPart("ItemPicture");
    Game.TapPart("Contents/Claim");
    EXPECT_TRUE(Game.RunUntil([&] { return Held("BOX_CRAFT_02") == boxes - 1 && Game.Look() == "Crafting"; }))
        << Game.Look() << "\n"
        << Game.Log.Lines();
    Choose(INVENTORY, "BOX_MISS_01");
    Game.TapPart("Box/All");
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("Done"); })) << Game.Log.Lines();
    Game.Picture("crafting-box-all");
    EXPECT_EQ(Held("BOX_MISS_01"), 0);
}

// Some recipes need a ship's core. The player gets it by recycling a ship that is undamaged, at home and in no fleet.
TEST_F(CraftingRun, RecyclingAShipYieldsItsCore) {
    Open(FUSION);
    Choose(FUSION, "RECIPE_TOK_GUARD");
    Game.TapText("0/1");  // the missing core
    Game.Picture("crafting-core-missing");
    Game.TapPart("Extract");
    ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "CoreExtraction"; })) << Game.Look() << Game.Log.Lines();
    Game.Picture("crafting-core");
    Game.TapPart("Details/Scrap");
    Game.Press("cancel");
    Game.TapPart("Details/Scrap");
    Game.Press("ok");
    EXPECT_TRUE(Game.RunUntil([&] { return Held("COR_GUARD") == 1; })) << Game.Log.Lines();
    Game.Picture("crafting-core-none");
    EXPECT_FALSE(InterfaceStage::Find("Details/Scrap")) << "there must be no other ship to recycle";
    EXPECT_FALSE(doors::RootView::Base()->FindObj("56"));
}

TEST_F(CraftingRun, RecyclesMaterials) {
    const int ore = Amount("Ore");
    Open(MATERIALS);
    Choose(MATERIALS, "PAR_FRAME");
    Game.TapPart("MaterialsView/Recycle");
    Game.TapPart("All");  // not "more", which counts on while it is held down in a slow frame
    Game.Picture("crafting-recycle");
    Game.TapPart("TakeApart");
    EXPECT_TRUE(Game.RunUntil([&] { return Held("PAR_FRAME") == 0 && Amount("Ore") == ore + 240; }))
        << Amount("Ore") - ore << Game.Log.Lines();
}

// When the last item of a material is used up, it must stay in the list and stay chosen, since recipes need it.
TEST_F(CraftingRun, UsedUpMaterialStaysListedAndChosen) {
    Open(MATERIALS);
    Choose(MATERIALS, "Scrap");
    Game.TapPart("MaterialsView/Recycle");
    Game.TapPart("All");
    Game.TapPart("TakeApart");
    ASSERT_TRUE(Game.RunUntil([&] { return Held("Scrap") == 0; })) << Game.Log.Lines();
    Settle();
    EXPECT_TRUE(InterfaceStage::FindText("What is left of destroyed ships")) << GameRun::Texts();
}

// Some servers only send the value of a whole stack of parts, not of a single part.
TEST_F(CraftingRun, RecyclesPartsThatOnlyHaveAStackPrice) {
    const std::string id = Context::Root().GetValueOrElse("objects.PAR_FRAME.consumableInstance.Id", "");
    Game.Server->ForPlayers([&](server::GatewaySession& session) {
        session.SendLines("i,PAR_FRAME,refund.Ore,0\ni,PAR_FRAME,refund.Rads,0\n");
    });
    Open(MATERIALS);
    Choose(MATERIALS, "PAR_FRAME");
    EXPECT_FALSE(InterfaceStage::Find("MaterialsView/Recycle"));
    Game.Server->ForPlayers(
        [&](server::GatewaySession& session) { session.SendLines("i," + id + ",refund.Ore.cost,7\n"); });
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("MaterialsView/Recycle"); })) << Game.Log.Lines();
    Game.TapPart("MaterialsView/Recycle");
    EXPECT_TRUE(Game.RunUntil([] { return InterfaceStage::FindText("+7"); })) << Game.Log.Lines();
}

TEST_F(CraftingRun, ShowsWhereAPartIsFittedAndWhatSparesAreWorth) {
    const std::string spare = "TOK_WEA_REB_HUL_GRA_01_01";
    const int rads = Amount("Rads");
    Open(INVENTORY);
    Choose(INVENTORY, spare);
    Game.TapPart("Component/Scrap");
    Game.TapPart("All");
    Game.Picture("crafting-scrap");
    Game.TapPart("TakeApart");
    Game.Press("yes");
    EXPECT_TRUE(Game.RunUntil([&] { return Held(spare) == 0 && Amount("Rads") == rads + 5 * 10; }))
        << Amount("Rads") - rads << Game.Log.Lines();
    ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "Crafting"; }));
    Change([&](server::BaseChange& base) { base.Grant(spare, 1); });
    Game.Server->ForPlayers(
        [](server::GatewaySession& session) { session.SendLines("t,9500,WEA_REB_HUL_GRA_01_01\ne,50,LB_01,9500\n"); });
    Choose(INVENTORY, spare);
    Game.TapPart("Component/Where");
    Game.Picture("crafting-find");
    Game.TapPart("Refit");
    EXPECT_TRUE(Game.RunUntil([&] { return Game.Look() == "Ship Factory"; })) << Game.Look();
}

// Two quick taps on the price ask only one question. Two quick taps on "Craft" begin the work and mustn't offer to stop
// it.
TEST_F(CraftingRun, DoubleTapGivesOneOrder) {
    const std::string recipe = "RECIPE_TOK_FRAME", id = Workshop()->Id();
    Change([&](server::BaseChange& base) { base.Set(*base.Base.Find("Ore"), "cur", 5000), base.Grant("Scrap", 200); });
    Open(CRAFTING);
    Choose(CRAFTING, recipe);
    Settle();
    const int coins = Amount("Coins");
    const auto tapTwice = [&](std::string_view part) {
        Game.TapPart(part);
        Game.Tap(Pointer::Shared().Position());
        Settle();
    };
    tapTwice("ItemView/Coins");
    EXPECT_EQ(Game.Look(), "SpendConfirmation");
    EXPECT_EQ(Amount("Coins"), coins);
    Game.Picture("order-question");
    tapTwice("Confirm");
    EXPECT_TRUE(Game.RunUntil([&] { return Amount("Coins") < coins; })) << Game.Log.Lines();
    EXPECT_EQ(Game.CountInSession("c " + id + " crf," + recipe + ",1"), 1u);
    tapTwice("ItemView/First");
    EXPECT_TRUE(Game.RunUntil([&] { return Workshop()->GetCurrentStateTag() == "craft"; })) << Game.Log.Lines();
    EXPECT_EQ(Game.Look(), "Crafting");
    EXPECT_EQ(Game.CountInSession("c " + id + " crf," + recipe + ",0"), 1u);
}

// Taps at random places, some of them twice, and presses the Back key. The dialogs must never spend coins without a
// question, and the Back key must always lead home.
TEST_F(CraftingRun, RandomTapsSpendNoCoinsUnasked) {
    static constexpr struct {
        const char* Name;
        void (*Open)();
    } DIALOGS[] = {
        {"workshop", [] { OpenDialog<CraftingInitData>(CRAFTING); }},
        {"fleets", [] { OpenDialog<FleetManagerInitData>("62"); }},
        {"ships", [] { OpenDialog<EditNewShipInitData>(); }},
        {"build", [] { OpenDialog<ConstructInitData>(); }},
        {"research", [] { OpenDialog<ResearchDialogInitData>(Id::LAB); }},
        {"upgrade", [] { OpenDialog<UpgradeModuleInitData>(Id::BRIDGE); }},
    };

    std::mt19937 random(5);
    const auto any = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    const auto goBack = [&] {
        Input::Shared().AddKeyEvent({.IsDown = true, .Key = KeyCode::ESCAPE});
        Game.RunFrames(2);
        Input::Shared().AddKeyEvent({.IsDown = false, .Key = KeyCode::ESCAPE});
        Game.Wait(0.12);  // the shortest time between two taps of a player
    };
    const int coins = Amount("Coins");
    for (const auto& [width, height] : {std::pair{1024, 768}, {1280, 800}, {1280, 1024}}) {
        Screen::SetSize(width, height);
        Game.RunFrames(10);
        for (const auto& dialog : DIALOGS) {
            SCOPED_TRACE(fmt::format("{} at {} x {}", dialog.Name, width, height));
            dialog.Open();
            Game.RunUntil([&] { return Game.Look() != "live"; }, 2);
            for (int tap = 0; tap < 16 && Game.Look() != "live"; ++tap) {
                const Vector2 pixel(any(width), any(height));
                if (Game.Look() == "SpendConfirmation" || any(8) == 0) goBack();
                else
                    for (int i = any(3); i >= 0 && Game.Look() != "SpendConfirmation"; --i) Game.Tap(pixel);
                Game.Wait(0.03);
            }
            for (int i = 0; i < 12 && Game.Look() != "live"; ++i) {
                if (Game.Look() == "DESIGN_LOST") Game.Press("yes");
                else goBack();
            }
            EXPECT_EQ(Game.Look(), "live") << Game.Log.Lines();
            ASSERT_EQ(Amount("Coins"), coins) << Game.Log.Lines();
        }
    }
}

// The same button gives different orders: it begins the work, buys missing resources, or leads to what is missing.
TEST_F(CraftingRun, OrdersOnlyWhatIsPossible) {
    const std::string recipe = "RECIPE_TOK_FRAME", id = Workshop()->Id();

    const struct {
        const char* Case;
        int Ore, Scrap;
        bool IsBusy;
        std::string Order;
    } ROWS[] = {
        {"no scrap", 1000, 0, false, ""},
        {"no ore", 0, 50, false, "prc," + recipe},
        {"busy", 1000, 50, true, ""},
        {"all there", 1000, 50, false, "crf," + recipe + ",0"},
    };

    Open(CRAFTING);
    Choose(CRAFTING, recipe);
    for (const auto& row : ROWS) {
        Change([&](server::BaseChange& base) {
            base.Set(*base.Base.Find("Ore"), "cur", row.Ore);
            if (base.Available("Scrap") > 0) base.Pay({{"Scrap", base.Available("Scrap")}});
            base.Grant("Scrap", row.Scrap);
        });
        Game.Server->ForPlayers([&](server::GatewaySession& session) {
            session.SendLines(row.IsBusy ? "a," + id + ",upgrade,0,100,0\n" : "ac," + id + ",upgrade\n");
        });
        ASSERT_TRUE(Game.RunUntil([&] {
            return Amount("Ore") == row.Ore && Held("Scrap") == row.Scrap
                && (Workshop()->GetCurrentStateTag() == "upgrade") == row.IsBusy;
        })) << row.Case;
        Settle();
        const size_t orders = Game.CountInSession("c " + id + " ");
        if (row.IsBusy) {
            EXPECT_FALSE(InterfaceStage::Find("ItemView/First")) << row.Case;
        } else Game.TapPart(row.Ore > 0 ? "ItemView/First" : "ItemView/Missing");
        Settle();
        EXPECT_EQ(Game.CountInSession("c " + id + " ") - orders, row.Order.empty() ? 0u : 1u) << row.Case;
        if (!row.Order.empty()) {
            EXPECT_TRUE(Game.Server->GetTranscript().Has("c " + id + " " + row.Order)) << row.Case;
        }
        for (int i = 0; i < 5 && Game.Look() != "Crafting"; ++i)
            UIManager::Inst().CloseDialogWithTag(UIManager::Inst().GetCurrentVisibleFullscreenDialogTag()),
                Game.RunFrames(10);
    }
}

TEST_F(CraftingRun, UpgradeCanBeStoppedButNotRepair) {
    Open(CRAFTING);
    Choose(CRAFTING, "RECIPE_TOK_FRAME");
    const std::string id = Workshop()->Id();
    for (const std::string work : {"upgrade", "repair"}) {
        Game.Server->ForPlayers(
            [&](server::GatewaySession& session) { session.SendLines("a," + id + "," + work + ",0,100,0\n"); });
        ASSERT_TRUE(Game.RunUntil([&] { return Workshop()->GetCurrentStateTag() == work; })) << work;
        Settle();
        EXPECT_EQ(InterfaceStage::Find("Busy/Cancel") != nullptr, work == "upgrade") << Game.Texts();
    }
}

// An open workshop must show the same lists as one that was just opened, whatever changes. Only materials that were
// used up stay in the list.
TEST_F(CraftingRun, OpenWorkshopListsTheSameAsAReopenedOne) {
    std::mt19937 random(7);
    const auto pick = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    const char* TYPES[] = {"Scrap", "PAR_FRAME", "PAR_CHIP", "PAR_PLATE", "COR_SPARK", "BOX_MISS_01", "BOX_CRAFT_01",
        "TimeTokenHour", "TOK_HUL_REB_LBR_MET_02"};
    const auto rows = [] {
        std::vector<std::string> shown;
        for (const std::string& path : Dialog()->GetCurrentSortedItemsList())
            if (!path.starts_with("/objects.PAR_") || Held(path.substr(path.find('.') + 1)) > 0) shown.push_back(path);
        return shown;
    };
    for (int step = 0; step < 12; ++step) {
        const auto tab = static_cast<OPEN_TO_TAB>(pick(5));
        Open(tab);
        Game.RunFrames(10);
        for (int i = 0; i < 4; ++i) {
            const std::string type = TYPES[pick(static_cast<int>(std::size(TYPES)))];
            Change([&](server::BaseChange& base) {
                const int held = base.Known.Find(type)->IsStack() ? base.Available(type) : 0;
                if (held > 0 && pick(2)) base.Pay({{type, pick(2) ? held : 1}});
                else base.Grant(type, 1 + pick(3));
            });
            Game.RunFrames(5);
        }
        Settle();
        const std::vector<std::string> live = rows();
        Dialog()->Close();
        Game.RunFrames(5);
        Open(tab);
        Settle();
        EXPECT_EQ(live, rows()) << "step " << step << ", tab " << static_cast<int>(tab);
        Dialog()->Close();
        Game.RunFrames(5);
    }
}

// A part that can be used again is free, then fitted into a ship, and free again when the ship is gone.
TEST_F(CraftingRun, ReusablePartsSurviveTheirShips) {
    const std::string part = "ARM_REB_HUL_OLD_01";
    const Ref<BaseController> base = doors::RootView::Base();
    Change([&](server::BaseChange& change) { change.Grant(part, 2); });
    ASSERT_TRUE(Game.RunUntil([&] { return Held(part) == 2; })) << Game.Log.Lines();
    const Ref<BaseShipController> ship = base->FindObj<BaseShipController>("57");
    ship->RefitHull(Id::SHIP_FACTORY);
    const auto design = [&] { return base->FindFirstObj<EditHullController>(); };
    ASSERT_TRUE(Game.RunUntil([&] { return design() && design()->IsRefit(); })) << Game.Log.Lines();
    EXPECT_TRUE(design()->EquipToHull("AM_01", part, nullptr, nullptr));
    ASSERT_TRUE(Game.RunUntil([&] { return Held(part) == 1; }))
        << "a part in a design must not count as free: " << Game.Log.Lines();
    design()->BuildShip(false);
    EXPECT_TRUE(Game.RunUntil([&] { return !design(); }, 5)) << "the refit must be finished at once";
    ASSERT_TRUE(Game.RunUntil([&] { return ship->HasPersistentComponent(); })) << Game.Log.Lines();
    EXPECT_EQ(PersistentComponentController::GetEquippedListOfPersistentType(*base, part).size(), 1u);
    BaseOrders::ConfirmRecycleShip("57");
    Game.Press("ok");
    EXPECT_TRUE(Game.RunUntil([&] { return Held(part) == 2; })) << Game.Log.Lines();
}

}  // namespace qd
