// How long the large dialogs keep the player waiting: the work of the main thread from the order to the first picture, of their first and of
// a later opening.
#include "Benchmarks/Support/Goals.h"
#include "Game/Doors/Dialogs.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/Support/Pictures.h"
#include <ctime>

namespace qd {
namespace {

const struct { const char* Name; void (*Open)(); } DIALOGS[] = {
    {"ship factory", [] { doors::Dialogs::SpawnShipFactoryDialog(); }},
    {"hangar", [] { doors::Dialogs::SpawnRepairYardAtFleet(""); }},
    {"research", [] { doors::Dialogs::SpawnResearchDialog("", ""); }},
    {"buildings", [] { doors::Dialogs::SpawnConstructDialog(""); }},
};

double CpuSeconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

void OpenDialog(benchmark::State& state) {
    GameRun game;
    const auto renderer = New<SceneRenderer>(*game.Scene);
    const Ref<Window> window = OpenTestWindow(160, 100);
    if (game.Run() != "live") return state.SkipWithError("there is no session");
    const auto& dialog = DIALOGS[state.range(0)];
    state.SetLabel(dialog.Name);
    const auto isOpen = [] { return !UIManager::Inst().GetCurrentVisibleFullscreenDialogTag().empty(); };
    const auto frame = [&] { game.RunFrames(1), window->Present(); };
    for (int i = 0; i < 200; ++i) frame();              // what is loaded ahead
    for (auto _ : state) {
        for (int64_t opening = 0; opening <= state.range(1); ++opening) {
            const auto isClosed = [&] { return !isOpen() || (UIManager::Inst().CloseCurrentVisibleFullscreenDialog(), false); };        // one that still loads can't be
            if (!game.RunUntil(isClosed, 20)) return state.SkipWithError("the last one doesn't close");
            const double from = CpuSeconds();
            dialog.Open();
            for (int waited = 0; !isOpen(); ++waited) {
                if (waited > 2000) return state.SkipWithError("it doesn't open");
                frame();
            }
            for (int i = 0; i < 3; ++i) frame();
            state.SetIterationTime(CpuSeconds() - from);
        }
    }
}
BENCHMARK(OpenDialog)->ArgsProduct({{0, 1, 2, 3}, {0, 1}})->Teardown([](const benchmark::State&) { CloseTestWindow(); })->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);
GOAL_TIME("the ship factory opens for the first time", "OpenDialog/0/0/iterations:1/manual_time", 150ms);
GOAL_TIME("… and again", "OpenDialog/0/1/iterations:1/manual_time", 100ms);

}  // namespace
}  // namespace qd
