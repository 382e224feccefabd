#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Views/Base/BaseView.h"
#include "Game/Visual/ScenePass.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Fx/FxParams.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

TEST(CollectedOre, FliesToItsCounter) {
    GameRun game;
    const auto renderer = New<SceneRenderer>(*game.Scene);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto isShown = [] {
        const auto* view = dynamic_cast<const BaseView*>(ISceneView::Current());
        const auto* mine = doors::RootView::Base()->FindObj<ModuleController>(Id::ORE_MINE);
        const ControlledEntity* entity = view && mine ? view->GetEntityFromController(*mine) : nullptr;
        return entity && entity->HasDisplay() && !doors::Hud::IsLoadingScreenActive();
    };
    ASSERT_TRUE(game.RunUntil(isShown)) << game.Log.Lines();
    // A fourth resource gets its own counter, and the other counters must make room.
    game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines("i,7,cur,500\nv,35,b,25000\n"); });
    Vector2 last;
    const auto flying = [&] {
        return std::ranges::count_if(FxManager::Inst().Objects(), [&](const Ref<FxObject>& fx) {
            const bool isOne = fx->Params() && fx->Params()->Name.find("zyn_path") != std::string::npos;
            if (isOne) last = fx->Pos;
            return isOne;
        });
    };
    EXPECT_TRUE(game.RunUntil([&] { return flying() > 0; })) << game.Log.Lines();
    EXPECT_TRUE(Screen::SavePng("build/pictures/banking.png"));
    EXPECT_TRUE(game.RunUntil([&] { return flying() == 0; })) << "each effect must end at the counter";
    const SceneObject* counter = InterfaceStage::Find("Amounts/Zyn");
    ASSERT_TRUE(counter && InterfaceStage::Find("Amounts/Void"));
    const Vector2 place = Vector2(counter->Position()) * UIEffectsPass::HEIGHT
        / InterfaceRoot::Of(*counter)->ActiveHeight();
    EXPECT_NEAR(last.x, place.x, 20);
    for (const char* each : {"hud.Ore", "hud.Rads", "hud.Zyn", "hud.Coins"})
        EXPECT_TRUE(ScriptIDRegistry::Inst().GetObject(each)) << each;
}

// The game's definitions have no gold mine, so this test defines one. It costs coins, and must be sold both by its card
// and by its details.
TEST(GoldMine, CostsCoinsOnItsCardAndInItsDetails) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("mission MIS_NAV_TEC_13; close; tell i,1,goldmine_purchasable,1");
    const auto mine = New<ContextMap>();
    for (const char* key : {"cb", "level", "max"}) mine->SetItem(key, 1);
    for (const char* key : {"cost.Coins", "instantOnlyCost"}) mine->SetItem(key, 25);
    mine->SetItem("cost.Time", 0);
    for (const auto& [key, text] : {std::pair("type", "MOD_REB_ANT_01"), {"tag", "GoldMine"}, {"name", "Trade post"}})
        mine->SetItem(key, text);
    Context::Root().SetItem("objects.MOD_REB_ANT_01", ContextValue(mine));
    player.Play(
        "tap Build; wait 1; tap Trade post; wait 1; tap Card/Info; wait 1; choose ItemPopup/Buttons/First;"
        "reads Pay with coins");
}

// A full mine produces nothing more, and a small storage never holds the whole price. If ore is missing, the dialog
// must say how the player can get it, without promising ore that never comes.
TEST(MissingOre, IsPromisedOnlyIfMinesCanProduceIt) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "close; set Ore 0; set Rads 900; building 30; button Upgrade; wait 1; reads Mine full: 19m; pass 36000;"
        "wait 2; lacks Mine full; lacks Buy the rest; latency 1; tap Collect from mines; wait 3;"
        "reads Mined in; reads Buy the rest");
    player.Play("latency 0; close; bridge 3; close; set Ore 100; building 30; button Upgrade; reads Storage too small");
    player.Play(  // a mine that is still being built produces nothing
        "close; set Ore 1000; tap Build; wait 1; tap Buttons/First; wait 2; close; set Ore 20; tap Ships; wait 1;"
        "reads Mined in");
    player.Play(
        "close; set Ore 0; pass 36000; tap Build; wait 1; tap ChosenCard(Clone)/Card/Info; wait 1;"
        "choose ItemPopup/Buttons/First; wait 2; lacks Collect from mines; lacks Pay with coins");
}

// If an upgrade needs a larger bridge, the dialog mustn't offer to buy other missing things yet.
TEST(Upgrade, SellsNothingUntilTheBridgeIsLargeEnough) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "bridge 2; close; building 31; button Upgrade; reads Needs bridge level 3; lacks or for coins;"
        "lacks Start mission; bridge 3; close; building 31; button Upgrade; reads or for coins; lacks Needs bridge");
}

TEST(Lab, EmptyFilterDoesNotMeanThatAllIsResearched) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "bridge 3; close; set Ore 3000; set Rads 900; building 33; button Upgrade; wait 1; tap Buttons/First; wait 2;"
        "finish; close; set-all RES_WEA_REB_HUL_PYR 1; close; building 33; tap Research; wait 1; tap Available only;"
        "tap Rockets; reads Nothing of this kind can be researched now; set-all RES_ 1; close; building 33; tap Research;"
        "wait 1; tap Available only; reads Everything in this lab has been researched");
}

TEST(Lab, CancelledConstructionClosesItsDialog) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("bridge 3; close; set Ore 20000; set Rads 9000");
    doors::RootView::BaseComms()->Build("MOD_REB_TAL_01", false);
    const auto lab = [] {
        return doors::RootView::Base()->FindObj<ModuleController>([](const ModuleController& module) {
            return !module.IsEditPreview() && module.Node().GetValueOrElse("type.type", "") == "MOD_REB_TAL_01"
                && module.GetCurrentStateTag() == "build";
        });
    };
    ASSERT_TRUE(game.RunUntil([&] { return lab() != nullptr; })) << game.Log.Lines();
    UIManager::Inst().QueueDialog(New<ResearchDialogInitData>(lab()->Id()));
    player.Play("wait 1; tap Busy/Cancel; tap Stop it; wait 2");
    EXPECT_EQ(game.Log.Lines().find("there is no Context"), std::string::npos);
    EXPECT_FALSE(InterfaceStage::Find("ResearchDialog(Clone)"));
}

// With the filter "Available only", research that has begun disappears from the list, and the next card takes its
// place. The details must still show the chosen research.
TEST(Lab, DetailsKeepTheChosenResearch) {
    GameRun game;
    PlayedSteps player(game);
    const auto read = [] { return InterfaceStage::Find("Details/Title")->Get<Label>()->Text(); };
    player.Play(
        "mission MIS_NAV_TEC_13; close; building 33; button Research_Weapon; wait 1; tap Available only; wait 1");
    const std::string begun = read();
    player.Play("tap Start research; wait 1");
    EXPECT_EQ(read(), begun);
    player.Play("finish; wait 2");
    EXPECT_EQ(read(), begun) << "the details must not switch to another research";
}

TEST(Build, ReopensAtTheLastScrollPosition) {
    GameRun game;
    PlayedSteps player(game);
    const auto scrolled = [] {
        const SceneObject* list = InterfaceStage::Find("ConstructModuleDialog(Clone)/Content/Row/View/List");
        return list ? list->Get<DynamicZelTableComponent>()->ScrollPosition() : -1;
    };
    player.Play("mission MIS_NAV_TEC_13; close; tap Build; wait 1; tap Turret; wait 1; drag 900 600 500 600; wait 1");
    const float before = scrolled();
    EXPECT_GT(before, 0.1f);
    player.Play("key 27; wait 1; tap Build; wait 1");
    EXPECT_NEAR(scrolled(), before, 0.01f);
    player.Play("tap Buttons/First; wait 2");
    EXPECT_EQ(Context::Root().GetValueOrElse("buildqueues.build.type", ""), "MOD_REB_DEF_01")
        << "the button must build the turret to which the list was scrolled";
    player.Play("tap Build; wait 1");
    EXPECT_EQ(scrolled(), 0) << "the list must begin with the building under construction";
}

// The bridge is finished while the player looks at the list of buildings. The list must become longer at once.
TEST(Build, ListGrowsWhenTheBridgeIsUpgraded) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "close; set Ore 3000; building 30; button Upgrade; tap Buttons/First; wait 1; close; tap Build; wait 1");
    const auto lists = [](const char* type) {
        const SceneObject* list = InterfaceStage::Find("ConstructModuleDialog(Clone)/Content/Row/View/List");
        return list && list->Get<DynamicZelTableComponent>()->Data()->Contains(Value(type));
    };
    ASSERT_FALSE(lists("/objects.MOD_REB_NAL_01"));
    player.Play("finish; wait 1");
    EXPECT_TRUE(lists("/objects.MOD_REB_NAL_01"));
}

TEST(Asteroid, IsRemovedOnlyAfterConfirmation) {
    GameRun game;
    PlayedSteps player(game);
    const auto isThere = [] { return doors::RootView::Base()->FindObj("41") != nullptr; };
    player.Play("building 41; button Dispose; reads You can't get an asteroid back; tap Cancel; wait 1");
    EXPECT_TRUE(isThere());
    player.Play("building 41; button Dispose; reads You can't get an asteroid back; tap Remove; wait 1");
    EXPECT_FALSE(isThere());
}

TEST(Turret, ShowsItsGunAndRange) {
    GameRun game;
    const auto renderer = New<SceneRenderer>(*game.Scene);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    game.Server->ForPlayers([&](server::GatewaySession& session) {
        session.SendLines(
            "t,901,MOD_REB_DEF_01\np,901,8,8\ni,901,powered,1\nf,901,health,1\nt,950,WEA_REB_MOD_GRA_01_01\ne,901,DC_01,950\n");
    });
    auto* view = dynamic_cast<BaseView*>(ISceneView::Current());
    ASSERT_TRUE(view);
    const auto entity = [&]() -> ControlledEntity* {
        const auto* turret = doors::RootView::Base()->FindObj<ModuleController>("901");
        return turret ? view->GetEntityFromController(*turret) : nullptr;
    };
    ASSERT_TRUE(game.RunUntil([&] {
        return entity() && entity()->HasDisplay() && !doors::Hud::IsLoadingScreenActive();
    })) << game.Log.Lines();
    const auto isShown = [] {
        for (const MeshRenderer* renderer : Gfx::Inst().RenderActionsObject().GetAllInSubtree<MeshRenderer>())
            if (renderer->Object().Name().find("fire arc") != std::string::npos) return true;
        return false;
    };
    EXPECT_FALSE(isShown());
    const auto gun = [&]() -> const Visual* {
        return entity()->Children().empty() ? nullptr : dynamic_cast<const Visual*>(entity()->Children()[0].Get());
    };
    EXPECT_TRUE(game.RunUntil([&] { return gun() && gun()->HasDisplay(); })) << game.Log.Lines();
    view->ScrollToBaseObject(*entity(), 0);
    view->SetSelectedEntity(entity());
    EXPECT_TRUE(game.RunUntil(isShown)) << game.Log.Lines();
    game.RunFrames(10);
    EXPECT_TRUE(Screen::SavePng("build/pictures/turret.png"));
    view->SetSelectedEntity(nullptr);
    EXPECT_TRUE(game.RunUntil([&] { return !isShown(); }));
    game.Server->ForPlayers(
        [](server::GatewaySession& session) { session.SendLines("t,951,EmptyModuleComponent\ne,901,DC_01,951\n"); });
    EXPECT_TRUE(game.RunUntil([&] { return !gun(); })) << "the turret's gun must disappear";
}

}  // namespace qd
