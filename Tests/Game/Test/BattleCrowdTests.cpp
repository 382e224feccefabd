/*
 * Draws a crowded battle for 32 frames, saves the last picture and measures how much of it is
 * white. The manual clock and the fixed seed keep time and random numbers the same in each run.
 */
#include "Game/Test/BattleCrowd.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/Workers.h"
#include "Platform/Graphics/Screen.h"
#include "Tests/Support/GameContent.h"
#include "Tests/Support/PictureScene.h"
#include <gtest/gtest.h>

namespace qd {

// The light of 200 ships and 300 shots adds up. The ships must still be visible.
TEST(BattleCrowd, ShipsStayVisibleAmongManyShots) {
    constexpr int FRAMES = 32, WHITE = 240;
    Clock::Manual time;
    Random::Shared().SetSeed(3);
    const GameContent content;
    PictureScene stage(1280, 800);
    stage.Scene.During(FramePhase::FRAME).Add<&DataManager::Update>(&DataManager::Inst());
    const Ref<SceneObject> object = New<SceneObject>("Battle");
    object->Add<SmallerBattleCrowd>();
    for (int frame = 0; frame < FRAMES; ++frame) {
        time.Advance(0.1);
        stage.Draw();
        // Waits for the workers and then runs what they posted, so that loading doesn't depend on
        // the speed of the machine.
        Workers::Finish();
        MainThread::RunPosted();
    }
    const Image image = Screen::ReadPixels();
    size_t white = 0;
    // A pixel has three bytes, and it counts as white if even its darkest channel reaches 240.
    for (size_t i = 0; i < image.Pixels.size(); i += 3)
        white += std::min({image.Pixels[i], image.Pixels[i + 1], image.Pixels[i + 2]}) >= WHITE;
    std::string problem;
    EXPECT_TRUE(WriteFile("build/pictures/battle-crowd.png", WritePng(image), &problem)) << problem;
    // The division drops the fraction, so 9.9 percent still passes and 10 percent fails.
    EXPECT_LT(white * 100 / (image.Pixels.size() / 3), 10u)
        << "percent of the picture are white; see build/pictures/battle-crowd.png";
    object->DestroyNow();
}

}  // namespace qd
