#include "Game/Data/ShipPictureRules.h"
#include "Game/Visual/ShipHull.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Platform/Base/Workers.h"
#include "Platform/Graphics/Graphics.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/GameContent.h"
#include "Tests/Support/PictureScene.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

struct ShipHullTest : testing::Test {
    ShipHullTest() {
        Gfx::Inst().Init();
        View.SetMirrored(true);
        View.SetBackground({0.03f, 0.05f, 0.12f});
        Pass.SetCamera(&View);
        Gfx::Inst().RegisterRenderAction(Pass);
        Pass.CreateViewport({.Name = "ships"});
        auto& sun = New<SceneObject>("Sun")->Add<DirectionalLight>();
        sun.Object().SetLocalRotation(LookRotation({0.66f, 0.7f, 0.2f}));
        sun.SetColor({3.5f, 3.1f, 2.6f});
        Stage.Scene.During(FramePhase::FRAME).Add<&DataManager::Update>(&DataManager::Inst());
    }

    ~ShipHullTest() override { View.Object().DestroyNow(); }

    template <class T> Ref<T> Add(Ref<T> ship, std::string_view hull) {
        ship->Init("ships");
        ship->Load("GameAssets/Ship/" + std::string(hull) + "/hull", nullptr);
        return ship;
    }

    // Draws until everything that a hull needs is loaded.
    void Draw(const std::function<void()>& place) {
        for (int frame = 0; frame < 16; ++frame) {  // a model loads its material, and the material its pictures
            place();
            Pass.Render(0.1f);
            Stage.Draw();
            Workers::Finish();
            MainThread::RunPosted();
        }
    }

    const GameContent Content;
    PictureScene Stage{450, 480};
    Camera& View = Stage.AddCamera(240);
    GfxRenderAction& Pass = View.Object().Add<GfxRenderAction>();
    const CapturedLog Log;
};

}  // namespace

// The upper row shows complete models, the lower one the simpler forms for the same size. They must look the same.
TEST_F(ShipHullTest, SimplerFormsLookTheSame) {
    constexpr float SIZES[] = {32, 46, 58, 80, 115};
    constexpr std::string_view HULLS[] = {"rebel_cruiser", "alien_destroyer", "ivra_battleship"};
    std::vector<Ref<GfxMesh>> models;
    std::vector<Ref<ShipHull>> hulls;
    for (size_t i = 0; i < std::size(SIZES) * 3; ++i) {
        models.push_back(Add(New<GfxMesh>(), HULLS[i / std::size(SIZES)]));
        hulls.push_back(Add(New<ShipHull>(), HULLS[i / std::size(SIZES)]));
    }
    Draw([&] {
        for (size_t i = 0; i < hulls.size(); ++i) {
            const float size = SIZES[i % std::size(SIZES)],
                        degrees = 25 * static_cast<float>(i % 4) - 30 + (i % 2 ? 180 : 0);
            float x = -215;
            for (size_t before = 0; before < i % std::size(SIZES); ++before) x += SIZES[before] + 20;
            const float y = -200 + 160 * static_cast<float>(i / std::size(SIZES));
            models[i]->SetTransform({x + size / 2, y, 0}, Vector3(size / 10),
                FromEuler({ShipPictureRules::TILT, 0, 0}) * FromEuler({0, 0, degrees + 90}));
            hulls[i]->Show({x + size / 2, y + 80, 0}, degrees, size / 10);
        }
    });
    ExpectPicture("ship-sizes");
    EXPECT_TRUE(hulls[0]->IsPicture());
    EXPECT_FALSE(hulls[4]->IsPicture());
    EXPECT_EQ(Log.Lines() + Log.Reports(), "");
    for (const auto& model : models) model->Dispose();
    for (const auto& hull : hulls) hull->Dispose();
}

TEST_F(ShipHullTest, FleetsOnMapsAreDrawnAsPictures) {
    const Ref<ShipHull> fleet = Add(New<ShipHull>(ShipHull::Form::PICTURE), "rebel_cruiser"),
                        other = Add(New<ShipHull>(ShipHull::Form::PICTURE), "rebel_frigate");
    const auto place = [&] {
        fleet->Show({-50, 0, 0}, 10, 9);
        other->SetTransform({50, 0, 0}, Vector3(9), FromEuler({0, 0, 200}));
    };
    Draw(place);
    EXPECT_FALSE(fleet->Root());
    EXPECT_EQ(Graphics::LastFrame().Calls, 1) << "all fleets must be drawn by one call";
    fleet->SetVisible(false);
    other->Dispose();
    Draw(place);
    EXPECT_EQ(Graphics::LastFrame().Calls, 0);
    fleet->Dispose();
}

}  // namespace qd
