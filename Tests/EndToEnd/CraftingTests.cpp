// The workshop, against the real server.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Crafting/CraftingDialog.h"
#include "Game/Utils/RecipeCheck.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "LocalServer/BaseRules.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/Input.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Pointer.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

struct CraftingHand : ZelObject {
    void EndFrame() { Input::Shared().NextFrame(); }
};

// A player with a workshop and things to use in it.
struct CraftingRun : testing::Test {
    void SetUp() override {
        ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines();
        if (const char* look = std::getenv("LOOK")) {      // "1280"
            Drawing = New<SceneRenderer>(*Game.Scene);
            if (int width = 0; FromText(std::string_view(look), width) && width > 600) Screen::SetSize(width, width * 10 / 16);
        }
        Game.Scene->During(FramePhase::INPUT).Add<&CraftingHand::EndFrame>(Hand.Get());
        Pointer::Shared().Follow(*Game.Scene, Input::Shared());
        Give({{"Scrap", 120}, {"PAR_FRAME", 4}, {"PAR_CHIP", 5}, {"PAR_PLATE", 2}, {"BOX_MISS_01", 3}, {"BOX_CRAFT_02", 1}, {"TimeTokenUpgrade", 2}, {"TimeTokenResearch", 1}, {"TOK_HUL_REB_LBR_MET_02", 1}}, true);
        ASSERT_TRUE(Game.RunUntil([&] { return !doors::Hud::IsLoadingScreenActive() && Workshop() && Workshop()->IsPowered() && Held("PAR_CHIP") == 5; })) << Game.Log.Lines();
    }
    void Give(std::initializer_list<std::pair<const char*, int>> things, bool withWorkshop = false) {
        std::string lines;
        Game.Server->Change([&](server::Rules&, server::World& world) {
            for (const auto& player : world.Players()) {
                server::BaseChange base(player->Base, Game.Server->GetDefinitions());
                if (withWorkshop) {
                    server::BaseObject& workshop = base.Make("MOD_REB_WOR_01");
                    workshop.At = {12, 12};
                    base.Tell("t", workshop.Id, workshop.Type, 0);
                    base.Tell("p", workshop.Id, 12, 12);
                    base.Set(workshop, "powered", 1);
                    base.Set(workshop, "health", 1.f);
                }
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
    void Tap(std::string_view path) {
        SceneObject* object = nullptr;
        ASSERT_TRUE(Game.RunUntil([&] { return (object = InterfaceStage::Find(path)) && object->Get<InterfaceArea>(); })) << "Nobody can press " << path << "\n" << Game.Texts();
        Game.RunFrames(15);                                 // it comes in from the side
        const Vector2 pixel(InterfaceRoot::All().front()->GetCamera()->WorldToScreen({object->Get<InterfaceArea>()->WorldRect().Center(), 0}));
        Input::Shared().PressFinger(1, pixel);
        Game.RunFrames(1);
        Input::Shared().ReleaseFinger(1, pixel);
        Game.RunFrames(3);
    }
    void Look(const char* name) {
        if (!Drawing) return;
        Game.RunFrames(30);
        EXPECT_TRUE(Screen::SavePng("build/pictures/crafting-" + std::string(name) + ".png"));
    }
    void Open(WorkshopController::OPEN_TO_TAB tab) {
        CraftingDialog::Open(tab);
        ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "Crafting"; })) << Game.Log.Lines();
    }

    GameRun Game;
    const Ref<CraftingHand> Hand = New<CraftingHand>();
    Ref<SceneRenderer> Drawing;                         // LOOK=1 saves pictures
};

}  // namespace

TEST_F(CraftingRun, MakesWhatTheRecipeSays) {
    using enum WorkshopController::OPEN_TO_TAB;
    const int ore = Amount("Ore");
    Open(CRAFTING);
    Look("recipes");
    Tap("First");                                       // the rarest recipe comes first
    ASSERT_TRUE(Game.RunUntil([&] { return Workshop()->GetCurrentStateTag() == "craft"; })) << Game.Log.Lines();
    EXPECT_EQ(Held("Scrap"), 100);
    EXPECT_EQ(Amount("Ore"), ore - 150);
    Look("busy");
    Tap("Busy/SpeedUp");
    Game.Press("Confirm");
    EXPECT_TRUE(Game.RunUntil([&] { return Held("BOX_CRAFT_01") == 1 && Workshop()->GetCurrentStateTag() == "idle"; })) << Game.Log.Lines();

    for (const char* tab : {"Fusion", "Inventory", "Materials", "TimeToken"}) {
        Tap(std::string(tab) + "Tab");
        Look(tab);
    }
}

}  // namespace qd
