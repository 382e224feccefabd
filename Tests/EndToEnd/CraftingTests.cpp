// The workshop, against the real server.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Crafting/CraftingDialog.h"
#include "Game/Utils/RecipeCheck.h"
#include "LocalServer/BaseRules.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

using enum WorkshopController::OPEN_TO_TAB;

// A player with a workshop and things to use in it.
struct CraftingRun : testing::Test {
    void SetUp() override {
        ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines();
        Give({{"Scrap", 120}, {"PAR_FRAME", 4}, {"PAR_CHIP", 5}, {"PAR_PLATE", 2}, {"BOX_MISS_01", 3}, {"BOX_CRAFT_02", 1}, {"TimeTokenUpgrade", 2}, {"TimeTokenResearch", 1}, {"TOK_HUL_REB_LBR_MET_02", 1}});
        ASSERT_TRUE(Game.RunUntil([&] { return !doors::Hud::IsLoadingScreenActive() && Workshop() && Workshop()->IsPowered() && Held("PAR_CHIP") == 5; })) << Game.Log.Lines();
    }
    void Give(std::initializer_list<std::pair<const char*, int>> things) {
        std::string lines;
        Game.Server->Change([&](server::Rules&, server::World& world) {
            for (const auto& player : world.Players()) {
                server::BaseChange base(player->Base, Game.Server->GetDefinitions());
                server::BaseObject& workshop = base.Make("MOD_REB_WOR_01");
                workshop.At = {12, 12};
                base.Tell("t", workshop.Id, workshop.Type, 0);
                base.Tell("p", workshop.Id, 12, 12);
                base.Set(workshop, "powered", 1);
                base.Set(workshop, "health", 1.f);
                for (const auto& [type, count] : things) base.Grant(type, count);
                server::TellLimits(base);
                lines += base.Lines;
            }
        });
        Game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(lines); });
    }
    static WorkshopController* Workshop() { return doors::RootView::Base()->FindFirstObj<WorkshopController>(); }
    static int Held(const std::string& type) { return HeldItems(*Context::Root().Exists("objects." + type)); }
    static int Amount(const std::string& resource) { return Context::Root().GetValueOrElse("instances.base." + resource + ".cur", 0); }
    void Open(WorkshopController::OPEN_TO_TAB tab) {
        CraftingDialog::Open(tab);
        ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "Crafting"; })) << Game.Log.Lines();
    }
    void Choose(WorkshopController::OPEN_TO_TAB tab, const std::string& type) {        // from the list
        const auto row = [&]() -> DynamicZelTableItem* {
            const auto* dialog = InterfaceRoot::All().front()->Object().GetBelow<CraftingDialog>();
            if (!dialog) return nullptr;
            for (const auto& one : dialog->m_Tables[static_cast<size_t>(tab)].Table->GetAllVisualItems())
                if (Context::Root().GetValueOrElse(one->Path() + ".type", "") == type) return one.Get();
            return nullptr;
        };
        ASSERT_TRUE(Game.RunUntil(row)) << type;
        Game.RunFrames(20);
        Game.Tap(Vector2(InterfaceRoot::All().front()->GetCamera()->WorldToScreen({row()->Object().Get<InterfaceArea>()->WorldRect().Center(), 0})));
    }
    GameRun Game;
};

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
    Game.Picture("crafting-busy");
    Game.TapPart("Busy/SpeedUp");
    Game.Press("Confirm");
    EXPECT_TRUE(Game.RunUntil([&] { return Held("BOX_CRAFT_01") == 1 && Workshop()->GetCurrentStateTag() == "idle"; })) << Game.Log.Lines();
    for (const std::string tab : {"Fusion", "Inventory", "Materials", "TimeToken"}) {
        Game.TapPart(tab + "Tab");
        Game.Picture("crafting-" + tab);
    }
}

TEST_F(CraftingRun, OpensBoxes) {
    Open(INVENTORY);
    const int boxes = Held("BOX_CRAFT_02");
    Choose(INVENTORY, "BOX_CRAFT_02");
    Game.TapPart("Box/Info");
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("Known"); })) << Game.Log.Lines();
    Game.Picture("crafting-box-info");
    Game.TapPart("OpenButton");
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("Lid"); })) << Game.Log.Lines();
    Game.Picture("crafting-box");
    Game.TapPart("Lid");
    EXPECT_TRUE(InterfaceStage::Find("ItemPicture")) << "one thing after another";
    Game.Picture("crafting-box-item");
    while (InterfaceStage::Find("ItemPicture")) Game.TapPart("ItemPicture");
    EXPECT_TRUE(Game.RunUntil([&] { return Held("BOX_CRAFT_02") == boxes - 1 && Game.Look() == "Crafting"; })) << Game.Look() << "\n" << Game.Log.Lines();
    Choose(INVENTORY, "BOX_MISS_01");
    Game.TapPart("Box/All");
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("Done"); })) << Game.Log.Lines();
    Game.Picture("crafting-box-all");
    EXPECT_EQ(Held("BOX_MISS_01"), 0);
}

}  // namespace qd
