// Measures how long the main thread works on a frame of the largest battle and of the fullest map. The graphics
// driver's own work isn't included.
#include "Benchmarks/Game/Test/NullDriver.h"
#include "Benchmarks/Support/Goals.h"
#include "Game/Test/BattleCrowd.h"
#include "Game/Test/MapCrowd.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/Workers.h"
#include "Tests/Support/GameContent.h"
#include "Tests/Support/PictureScene.h"

namespace qd {

template <class Scene> static void Crowd(benchmark::State& state) {
    constexpr int UNTIL_FULL = 200;  // frames until the battle or the map is full
    Clock::Manual time;
    Random::Shared().SetSeed(3);
    const GameContent content;
    PictureScene stage(1280, 800);
    stage.Scene.During(FramePhase::FRAME).Add<&DataManager::Update>(&DataManager::Inst());
    const Ref<SceneObject> object = New<SceneObject>("Crowd");
    object->Add<Scene>();
    const auto frame = [&] {
        time.Advance(1.0 / 60);
        const double start = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
        stage.Scene.RunFrame();
        return ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID) - start;
    };
    for (int i = 0; i < UNTIL_FULL; ++i) {
        // The first frames create the textures into which the game draws. This needs the real driver.
        if (i == 3) NullDriver::sIsOn = true;
        frame();
        Workers::Finish();
        MainThread::RunPosted();
    }
    for (auto _ : state) {
        // the median: other programs on the machine slow some frames down
        std::array<double, 31> frames;
        for (double& seconds : frames) seconds = frame();
        std::ranges::nth_element(frames, frames.begin() + frames.size() / 2);
        state.SetIterationTime(frames[frames.size() / 2]);
    }
    NullDriver::sIsOn = false;
    object->DestroyNow();
}

BENCHMARK(Crowd<BattleCrowd>)->Name("BattleCrowd")->UseManualTime()->Iterations(10)->Unit(benchmark::kMicrosecond);
BENCHMARK(Crowd<MapCrowd>)->Name("MapCrowd")->UseManualTime()->Iterations(10)->Unit(benchmark::kMicrosecond);
GOAL_TIME("a frame of 200 ships, 600 flames, 60 beams and 2,000 shots", "BattleCrowd/iterations:10/manual_time", 6ms);
GOAL_TIME("a frame of a map with 2,000 objects", "MapCrowd/iterations:10/manual_time", 600us);

}  // namespace qd
