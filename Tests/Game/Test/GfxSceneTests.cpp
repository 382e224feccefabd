#include "Game/Test/GfxScene.h"
#include "Game/Visual/StatusEffects.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Random.h"
#include "Platform/Widgets/Sprite.h"
#include "Tests/Support/DialogStage.h"
#include "Tests/Support/Pictures.h"

namespace qd {

// Draws all kinds of batches with the game's own pictures and models, and compares the result with a saved picture.
TEST(GfxScene, MatchesItsReferencePicture) {
    Clock::Manual time;
    DialogStage stage(1280, 800, DialogStage::Texts::NONE);
    // Needed since batches only move on when they are drawn.
    stage.Stage.Drawing = New<SceneRenderer>(stage.Stage.Scene);
    stage.Stage.Root->Get<InterfaceRoot>()->GetCamera()->SetClearing(Clearing::NOTHING);
    // In the first round the pictures appear late, since they are still being loaded.
    for (const int frames : {10, 30}) {
        Random::Shared().SetSeed(1);
        const Ref<SceneObject> object = New<SceneObject>("Scene");
        object->Add<GfxScene>();
        for (int frame = 0; frame < frames; ++frame) time.Advance(1. / 60), stage.Frames(1);
        if (frames == 30) ExpectPicture("scene");
        object->DestroyNow();
    }
}

// Tests what a ship shows while it is damaged again and again.
TEST(DotStatusEffect, ShowsRepeatedDamage) {
    DialogStage stage(800, 500, DialogStage::Texts::NONE);
    stage.Stage.Drawing = New<SceneRenderer>(stage.Stage.Scene);
    Context::Root().SetItem("damageTypes.2.dataName", "pyro");
    Context::Root().SetItem("damageTypes.2.damageTypeColour", "FF5030");

    struct Ship : ZelObject, ISceneView {
        ScrollCamera* GetScrollCamera() const override { return nullptr; }

        void InitCameraPosition(SceneObject&) override {}

        void SetScrollPos(Vector2&, SceneObject&) override {}

        Vector2 ScreenToGamePos(const Vector2& screen, const Camera&) const override { return screen; }

        ISceneView* Itself() { return this; }
    };

    const auto view = New<Ship>();
    ISceneView::Current.Set<&Ship::Itself>(view.Get());
    Camera& camera = New<SceneObject>("Camera")->Add<Camera>();
    camera.SetMain(true);
    camera.SetDepth(-10);
    stage.Stage.Root->Get<InterfaceRoot>()->GetCamera()->SetClearing(Clearing::DEPTH);
    const auto row = New<StatusEffects>(std::vector{FxPlacementStatusParam()});
    const std::string name = "DEBUFF_DOT_1";
    row->EffectsUpdate(name, 1);
    row->ProcessCommand(name, {"0", "2", "pyro"});  // before its template is loaded
    row->ProcessCommand(name, {"1", "5"});
    const auto frames = [&](int count) {
        for (int i = 0; i < count; ++i) {
            TimeManager::Update();
            row->RenderFX({0, 0}, 0);
            stage.Frames(1);
        }
        auto* ring = stage.Find("DotStatusEffect(Clone)/Interval");
        return ring ? ring->Get<Sprite>()->FillAmount() : -1;
    };
    EXPECT_NEAR(frames(90), 0.75f, 0.05f);
    EXPECT_EQ(stage.TextOf("DotStatusEffect(Clone)/Ticks"), "5");
    ExpectPicture("dot-status");
    row->ProcessCommand(name, {"2", "0.1", "0", "4"});
    EXPECT_NEAR(frames(1), 0.1f, 0.02f);
    EXPECT_GT(stage.Find("DotStatusEffect(Clone)/Root")->LocalScale().x, 1.1f)
        << "the effect must grow when damage comes";
    row->ProcessCommand(name, {"10", "1.5", "1", "0"});
    EXPECT_EQ(frames(40), 0) << "the effect must end after the last damage";
    EXPECT_EQ(stage.TextOf("DotStatusEffect(Clone)/Ticks"), "");
    row->EffectsUpdate(name, 0);
    stage.Frames(1);
    EXPECT_EQ(stage.Find("DotStatusEffect(Clone)"), nullptr);
    ISceneView::Current.Clear();
}

}  // namespace qd
