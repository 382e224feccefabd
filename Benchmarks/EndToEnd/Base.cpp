// Measures how long the main thread works on one frame of a large base. About a quarter of that time is spent in the
// game's own code, the rest in the software graphics driver.
#include "Benchmarks/Support/Goals.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/Entity/ControlledEntity.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/Support/Pictures.h"
#include <fmt/format.h>

namespace qd {

// What the player sees while frames are measured. `IS_COVERED`: a dialog over the base.
enum { RESTS, SCROLLS, IS_COVERED };

static void LargeBase(benchmark::State& state) {
    constexpr int MODULES = 300, FIRST = 1000;
    constexpr std::string_view TYPES[] = {
        "StorageA", "OreMineA", "RadsMineA", "ZynMineA", "RepairYardA", "ShipFactoryA"};
    GameRun game;
    const auto renderer = New<SceneRenderer>(*game.Scene);
    const Ref<Window> window = OpenTestWindow(160, 100);  // small, as the software driver is slow with many pixels
    if (game.Run() != "live") return state.SkipWithError("there is no session");
    std::string lines;
    for (int i = 0; i < MODULES; ++i)
        lines += fmt::format("t,{0},{1}\np,{0},{2},{3}\ni,{0},powered,1\nf,{0},health,1\n", FIRST + i,
            TYPES[static_cast<size_t>(i) % std::size(TYPES)], i % 18, i / 18);
    game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(lines); });
    const auto isShown = [&] {
        const auto* last = doors::RootView::Base()->FindObj<ModuleController>(ToText(FIRST + MODULES - 1));
        const auto* entity = last ? ControllerEntities::Current()->GetEntityFromController(*last) : nullptr;
        return entity && entity->HasDisplay();
    };
    if (!game.RunUntil(isShown, 60)) return state.SkipWithError("they don't all come");
    if (state.range(0) == IS_COVERED) {
        OpenDialog<EditNewShipInitData>();
        if (!game.RunUntil([] { return !UIManager::Inst().GetCurrentVisibleFullscreenDialogTag().empty(); }, 20))
            return state.SkipWithError("the dialog doesn't open");
    }
    // Warm up, until ships fly by and the driver has compiled all shaders.
    for (int i = 0; i < 300; ++i) {
        game.RunFrames(1);
        window->Present();
    }
    ScrollCamera* camera = ISceneView::Current()->GetScrollCamera();
    const Vector2 middle = doors::RootView::Base()->Bounds().Center();
    float way = 0;
    for (auto _ : state) {
        // Takes the median of 31 frames, since other programs on the machine slow some frames down.
        std::array<double, 31> frames;
        for (double& seconds : frames) {
            if (state.range(0) == SCROLLS) camera->JumpTo(middle + Vector2(std::sin(way += 0.02f) * 600, 0));
            const double start = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
            game.RunFrames(1);
            window->Present();
            seconds = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID) - start;
        }
        std::ranges::nth_element(frames, frames.begin() + frames.size() / 2);
        state.SetIterationTime(frames[frames.size() / 2]);
    }
}

BENCHMARK(LargeBase)
    ->Arg(RESTS)
    ->Arg(SCROLLS)
    ->Arg(IS_COVERED)
    ->Teardown([](const benchmark::State&) { CloseTestWindow(); })
    ->UseManualTime()
    ->Iterations(10)
    ->Unit(benchmark::kMicrosecond);
GOAL_TIME("a frame of a base with 300 modules", "LargeBase/0/iterations:10/manual_time", 2ms);
GOAL_TIME("… that scrolls", "LargeBase/1/iterations:10/manual_time", 3ms);
GOAL_TIME("… behind a dialog", "LargeBase/2/iterations:10/manual_time", 200us);

}  // namespace qd
