// Tests how the base looks, and how much work drawing it takes. The pictures are saved in `build/pictures`.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Entity/BaseModule.h"
#include "Game/Views/Base/BaseView.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxDisplay.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Tests/EndToEnd/GameRun.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace qd {
namespace {

std::string Standing(int id, std::string_view type, int x, int y, float health = 1) {
    return fmt::format("t,{0},{1}\np,{0},{2},{3}\ni,{0},powered,1\nf,{0},health,{4}\n", id, type, x, y, health);
}

void Photograph(std::string_view name) {
    const std::string folder = "build/pictures";
    std::filesystem::create_directories(folder);
    EXPECT_TRUE(Screen::SavePng(folder + "/" + std::string(name) + ".png"));
}

}  // namespace

TEST(BaseLook, ShowsWhatEachBuildingDoes) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    auto* view = dynamic_cast<BaseView*>(ISceneView::Current());
    ASSERT_TRUE(view);
    const std::string lines = Standing(901, "StorageA", 16, 0) + Standing(902, "MOD_REB_TAL_01", 8, 0)
        + Standing(903, "RadsMineA", 4, 4) + Standing(904, "MOD_REB_ACA_01", 4, 8, 0.4f)
        + Standing(905, "MOD_REB_WOR_01", 16, 12) + Standing(906, "MOD_REB_NAL_01", 8, 12, 0)
        + "i,31,powered,0\na,33,upgrade,0.3,500,0\na,30,upgrade,0.3,500,0\na,901,build,0.3,500,0\n";
    game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(lines); });
    const auto stateOf = [&](std::string_view id) {
        const auto* module = doors::RootView::Base()->FindObj<ModuleController>(id);
        const auto* entity = module ? dynamic_cast<BaseModule*>(view->GetEntityFromController(*module)) : nullptr;
        return entity && entity->HasDisplay() ? entity->CurrentVisualState() : std::string();
    };

    const struct {
        std::string_view Module;
        const char* State;
    } ROWS[] = {{Id::BRIDGE, "upgrading"}, {Id::LAB, "upgrading"}, {"901", "building"}, {"902", "normal"},
        {"904", "damaged"}, {"906", "wreck"}};

    for (const auto& row : ROWS)
        EXPECT_TRUE(game.RunUntil([&] { return stateOf(row.Module) == row.State; }, 40))
            << row.Module << " " << stateOf(row.Module) << game.Log.Lines();
    // Drawing begins only now, since it is slow without a graphics card.
    const auto renderer = New<SceneRenderer>(*game.Scene);
    game.RunFrames(20);
    Photograph("base-start");
    view->GetScrollCamera()->SetZoom(1);
    game.RunFrames(10);
    Photograph("base-far");
    const Rect bounds = doors::RootView::Base()->Bounds();
    view->GetScrollCamera()->JumpTo({bounds.Center().x, bounds.Max().y - 300});
    game.RunFrames(10);
    Photograph("base-front");
    view->SetSelectedEntity(
        view->GetEntityFromController(*doors::RootView::Base()->FindObj<ModuleController>(Id::SHIP_FACTORY)));
    view->GetScrollCamera()->SetZoom(0.2f);
    game.RunFrames(10);
    Photograph("base-near");
}

// While nothing changes, the ground is drawn from a saved picture. It must look the same as the ground itself.
TEST(BaseLook, SavedGroundPictureMatchesTheGround) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil([&] { return !doors::Hud::IsLoadingScreenActive(); }));
    const auto renderer = New<SceneRenderer>(*game.Scene);
    game.RunFrames(20);
    game.Speed = 0;  // stops everything that moves by itself, such as carts
    ScrollCamera& camera = *CommonView::Current()->GetScrollCamera();
    const Vector2 middle = doors::RootView::Base()->Bounds().Center();
    GfxRenderAction& ground = Gfx::Inst().GetViewport("deck")->RenderAction();

    const struct {
        float Zoom;
        // `Scrolled`: how far the view moves in the last frame; the ground may be slightly blurred then
        Vector2 Aside, Scrolled;
        double Mean;  // the largest allowed mean difference of colours, from 0 to 255
    } ROWS[] = {{0.5f, {}, {}, 0.01}, {0.5f, {33.3f, -20.7f}, {}, 0.01}, {0.5f, {}, {40, 10}, 1}, {1, {}, {}, 0.01},
        {0, {700, 200}, {}, 0.01}};

    for (const auto& row : ROWS) {
        camera.SetZoom(row.Zoom);
        camera.JumpTo(middle + row.Aside);
        game.RunFrames(8);
        camera.JumpTo(middle + row.Aside + row.Scrolled);
        game.RunFrames(1);
        const Image picture = Screen::ReadPixels();
        ground.MarkChanged();
        game.RunFrames(1);
        const Image itself = Screen::ReadPixels();
        double sum = 0;
        for (size_t i = 0; i < picture.Pixels.size(); ++i) sum += std::abs(picture.Pixels[i] - itself.Pixels[i]);
        EXPECT_LE(sum / static_cast<double>(picture.Pixels.size()), row.Mean)
            << "at zoom " << row.Zoom << ", scrolled by " << row.Scrolled.x;
    }
}

// Colours one building after another black. Pixels that change belong to that building, so a tap on them must find it.
TEST(BaseLook, TapsHitTheVisibleBuilding) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const std::string lines = Standing(901, "StorageA", 9, 6) + Standing(902, "MOD_REB_TAL_01", 12, 5)
        + Standing(903, "RadsMineA", 12, 9) + Standing(904, "MOD_REB_ACA_01", 8, 12);
    game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(lines); });
    auto* view = dynamic_cast<BaseView*>(ISceneView::Current());
    const auto buildings = [&] {
        std::vector<BaseModule*> all;
        for (const Ref<Entity>& child : view->ModuleEntityLayer().Children())
            if (auto* module = dynamic_cast<BaseModule*>(child.Get());
                module && module->HasDisplay() && module->CurrentDisplay())
                all.push_back(module);
        return all;
    };
    ASSERT_TRUE(game.RunUntil(
        [&] {
            return !doors::Hud::IsLoadingScreenActive() && doors::RootView::Base()->FindObj<ModuleController>("904")
                && buildings().size() >= 8;
        },
        40))
        << buildings().size();
    const auto renderer = New<SceneRenderer>(*game.Scene);
    InterfaceRoot::All().front()->Object().SetActive(false);
    game.RunFrames(20);
    int seen = 0, missed = 0;
    for (BaseModule* module : buildings()) {
        constexpr int STEP = 12, SKY = 150;  // above this height, ships fly through the picture
        const auto lookAs = [&](Color32 color) {
            return module->CurrentDisplay()->SetColor(color), game.RunFrames(2), Screen::ReadPixels();
        };
        const Image bright = lookAs({255, 255, 255}), dark = lookAs({0, 0, 0}), again = lookAs({255, 255, 255});
        const auto light = [](const Image& image, int x, int y) {
            const uint8_t* pixel = image.At(x, y);
            return pixel[0] + pixel[1] + pixel[2];
        };
        for (int y = SKY; y < bright.Height; y += STEP)
            for (int x = STEP; x < bright.Width; x += STEP) {
                const int difference = std::min(light(bright, x, y), light(again, x, y)) - light(dark, x, y);
                const bool isHit = EntityManager::Inst().EntityRoot()->FindAt({x, bright.Height - 1 - y}) == module;
                seen += difference > 60;
                missed += difference > 60 && !isHit;
            }
    }
    EXPECT_GT(seen, 300);
    EXPECT_LT(missed, seen / 25) << "taps may only miss a building at its edges and behind glass";
}

}  // namespace qd
