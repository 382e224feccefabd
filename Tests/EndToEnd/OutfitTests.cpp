// A building's parts, from the player's finger through the server's world and back.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/EditModuleController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Outfit/ManageModuleV2Controller.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Tests/EndToEnd/GameRun.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

struct OutfitTest : testing::Test {
    void SetUp() override { ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines(); }
    static ManageModuleV2Controller* Dialog() { return InterfaceRoot::All().front()->Object().GetBelow<ManageModuleV2Controller>(); }
    void Open(const char* moduleId) {
        doors::RootView::Base()->FindObj<ModuleController>(moduleId)->EditModule();
        ASSERT_TRUE(Game.RunUntil([] { return Dialog() && Dialog()->Design() && !Dialog()->m_Area->m_Slots->Slots().empty(); })) << Game.Log.Lines();
        Game.RunFrames(3);
    }
    void Look(const char* name) {                       // LOOK=1 saves a picture
        if (!std::getenv("LOOK")) return;
        const auto drawing = New<SceneRenderer>(*Game.Scene);
        Game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); });
        Game.RunFrames(60);
        EXPECT_TRUE(Screen::SavePng("build/pictures/" + std::string(name) + ".png"));
    }
    GameRun Game;
};

}  // namespace

TEST_F(OutfitTest, ABuildingIsFittedOut) {
    Open("30");
    Look("manage-module");
    OutfitArea& area = *Dialog()->m_Area;
    const auto inSlot = [&](std::string_view id) {
        const auto& slots = area.m_Slots->Slots();
        const auto slot = std::ranges::find(slots, id, &FittedSlot::Id);
        return slot == slots.end() ? "no slot" : slot->Item;
    };
    EXPECT_FALSE(Dialog()->m_Build->ButtonEnabled()) << "nothing has changed";
    area.Equip("ARM_REB_MOD_MET_01");
    ASSERT_TRUE(Game.RunUntil([&] { return inSlot("AM_01") == "ARM_REB_MOD_MET_01" && Dialog()->m_Build->ButtonEnabled(); })) << Game.Log.Lines();
    Look("manage-module-2");
    Dialog()->OnBuildPressed();
    EXPECT_TRUE(Game.RunUntil([] { return !Dialog() && doors::RootView::Base()->FindObj<ModuleController>("30")->GetCurrentStateTag() == "concomp"; })) << Game.Log.Lines();
}

}  // namespace qd
