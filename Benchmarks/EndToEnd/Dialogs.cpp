// Opens each dialog twice and measures the longest frame until the dialog is shown. The player sees a long frame as a
// jerk.
#include "Benchmarks/Support/Goals.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/ResearchHelper.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Graphics/RenderTexture.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Widgets/Atlas.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/Support/Pictures.h"

namespace qd {
namespace {

const struct {
    const char* Name;
    void (*Open)();
} DIALOGS[] = {
    {"ship factory", &OpenDialog<EditNewShipInitData>},
    {"hangar", &OpenDialog<FleetManagerInitData>},
    {"research", [] { OpenDialog<ResearchDialogInitData>(ResearchHelper::GetResearchLab("WEL")->Id()); }},
    {"buildings", &OpenDialog<ConstructInitData>},
    {"workshop", &OpenDialog<CraftingInitData>},
    {"missions", &OpenDialog<MissionHubInitData>},
    {"settings", &OpenDialog<PlayerSettingsInitData>},
    {"commanders", &OpenDialog<FleetCommanderInitData>},
};

enum { FIRST, AGAIN };

void OpenDialogs(benchmark::State& state) {
    GameRun game;
    const auto renderer = New<SceneRenderer>(*game.Scene);
    const Ref<Window> window = OpenTestWindow(640, 400);
    // loads pictures in the background, as the client in a window does
    Atlas::SetWaitsForPictures(false), ReadPicturesWhenDrawn(false);
    RenderTexture::Reserve();
    if (game.Run() != "live") return state.SkipWithError("there is no session");
    const auto isOpen = [] { return !UIManager::Inst().GetCurrentVisibleFullscreenDialogTag().empty(); };
    double longest = 0;
    const auto measure = [&](const auto& work) {
        const double from = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
        work();
        longest = std::max(longest, ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID) - from);
    };
    const auto frame = [&] { game.RunFrames(1), window->Present(); };
    constexpr std::string_view WORKSHOP = "t,1000,MOD_REB_WOR_01,0\np,1000,16,1\ni,1000,powered,1\nf,1000,health,1\n";
    game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(WORKSHOP); });
    for (int i = 0; i < 200; ++i) frame();  // lets the game finish what it loads in advance
    for (auto _ : state) {
        double worst = 0;
        for (int opening = FIRST; opening <= state.range(0); ++opening)
            for (const auto& dialog : DIALOGS) {
                // A dialog can't be closed while it is loading, so this tries again until it has closed.
                const auto isClosed = [&] {
                    return !isOpen() || (UIManager::Inst().CloseCurrentVisibleFullscreenDialog(), false);
                };
                if (!game.RunUntil(isClosed, 20))
                    return state.SkipWithError(("before the " + std::string(dialog.Name)
                        + ", this one doesn't close: " + UIManager::Inst().GetCurrentVisibleFullscreenDialogTag())
                            .c_str());
                longest = 0;
                measure(dialog.Open);
                for (int waited = 0; !isOpen(); ++waited) {
                    if (waited > 2000) return state.SkipWithError("one doesn't open");
                    measure(frame);
                }
                for (int i = 0; i < 40; ++i) measure(frame);  // some dialogs fill their lists later
                if (opening < state.range(0)) continue;
                state.counters[dialog.Name] = longest * 1000;
                worst = std::max(worst, longest);
            }
        state.SetIterationTime(worst);
    }
}

BENCHMARK(OpenDialogs)
    ->Arg(FIRST)
    ->Arg(AGAIN)
    ->Teardown([](const benchmark::State&) { Atlas::SetWaitsForPictures(true), CloseTestWindow(); })
    ->UseManualTime()
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);
GOAL_TIME("the longest frame while a dialog opens", "OpenDialogs/1/iterations:1/manual_time", 30ms);
GOAL_TIME("… for the first time, with the driver's work", "OpenDialogs/0/iterations:1/manual_time", 60ms);

}  // namespace
}  // namespace qd
