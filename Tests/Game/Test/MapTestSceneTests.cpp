#include "Game/Test/MapTestScene.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Random.h"
#include "Platform/Input/Input.h"
#include "Platform/Widgets/Pointer.h"
#include "Tests/Support/PictureScene.h"
#include <gtest/gtest.h>

namespace qd {

struct NextInput : ZelObject {
    void Run() { Input::Shared().NextFrame(); }
};

TEST(MapTestScene, RespondsToTapsAndTheMouseWheel) {
    Clock::Manual time;
    Random::Shared().SetSeed(1);
    PictureScene stage(800, 500);
    Input& input = Input::Shared();
    const auto listener = New<NextInput>();
    stage.Scene.During(FramePhase::INPUT).Add<&NextInput::Run>(listener.Get());
    Pointer::Shared().Follow(stage.Scene, input);
    const Ref<SceneObject> object = New<SceneObject>("Map");
    auto& scene = object->Add<MapTestScene>();
    const auto frames = [&](int count) {
        for (int i = 0; i < count; ++i) {
            time.Advance(1.0 / 60);
            stage.Draw();
        }
    };
    const auto tap = [&](const Vector2& at) {
        input.PressFinger(1, at);
        input.ReleaseFinger(1, at);
        frames(30);
    };
    frames(2);
    Entity* ship = EntityManager::Inst().EntityRoot()->FindChild("ship1");
    ASSERT_TRUE(ship);
    scene.GetScrollCamera()->JumpTo(ship->AbsArea().Center());
    tap({400, 250});
    EXPECT_TRUE(ship->IsSelected());
    tap({450, 300});
    input.MoveMouse({400, 250});
    input.TurnWheel(2);
    frames(60);
    ExpectPicture("map");

    object->DestroyNow();
    Scheduler::RecreateSingleton();
    InputManager::RecreateSingleton();
}

}  // namespace qd
