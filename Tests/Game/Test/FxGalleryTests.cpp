#include "Game/Test/FxGallery.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Fx/FxParams.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/Workers.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/GameContent.h"
#include "Tests/Support/PictureScene.h"
#include <gtest/gtest.h>

namespace qd {

// Shows how a ship explodes: fire, light on neighbouring objects, sparks, waves, and trails of earlier shots.
TEST(FxGallery, ShowsTheEffectsOfABattle) {
    Clock::Manual time;
    const GameContent content;
    PictureScene stage(640, 400);
    stage.Scene.During(FramePhase::FRAME).Add<&DataManager::Update>(&DataManager::Inst());
    // in the first round the fire begins late, since its pictures are still being loaded
    for (const int frames : {20, 190}) {
        Random::Shared().SetSeed(3);
        const Ref<SceneObject> object = New<SceneObject>("Gallery");
        object->Add<FxGallery>();
        const CapturedLog log;
        for (int frame = 0; frame < frames; ++frame) {
            time.Advance(0.05);
            stage.Draw();
            Workers::Finish();
            MainThread::RunPosted();
        }
        if (frames == 190) ExpectPicture("fx-battle");
        EXPECT_EQ(log.Lines() + log.Reports(), "");
        object->DestroyNow();
    }
    EXPECT_EQ(FxManager::Inst().GetNumObjects(), 0u);
}

TEST(FxGallery, AllListedEffectsExist) {
    const GameContent content;
    const RealtimeParameters<FxListParams> list("GameAssets/FX/Params/Gallery");
    ASSERT_TRUE(list.Data());
    for (const std::string& name : list.Data()->FxObjectsParams)
        EXPECT_TRUE(Template::Find("GameAssets/FX/" + name + ".template")) << name;
}

}  // namespace qd
