#include "Game/Test/GfxScene.h"
#include "Platform/Base/Random.h"
#include "Tests/Support/DialogStage.h"
#include "Tests/Support/Pictures.h"

namespace qd {

// All kinds of batches with the game's own pictures and models, as players see them.
TEST(GfxScene, LooksAsItDid) {
    DialogStage stage(1280, 800, DialogStage::Texts::NONE);
    stage.Stage.Root->Get<InterfaceRoot>()->GetCamera()->SetClearing(Clearing::NOTHING);
    Random::Shared().SetSeed(1);
    const Ref<SceneObject> object = New<SceneObject>("Scene");
    object->Add<GfxScene>();
    stage.Frames(30);
    ExpectPicture("scene");
    object->DestroyNow();
}

}  // namespace qd
