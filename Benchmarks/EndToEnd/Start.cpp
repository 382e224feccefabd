// How long the client takes from its launch to the first frame and to the player's base, and how long a frame takes in
// which nothing happens. It runs off screen, with a local server.
#include "Benchmarks/Support/Goals.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Text.h"
#include "Platform/Device/Paths.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/Support/Pictures.h"
#include <malloc.h>

namespace qd {

// Runs the client for 90 frames. Returns how many seconds after its launch it logged `line`, or 0 if it didn't.
static double SecondsUntil(std::string_view line) {
    std::string said;
    FILE* pipe = popen((Paths::Program() + "/client --headless --local --frames 90 2>&1").c_str(), "r");
    std::array<char, 256> part;
    while (std::fgets(part.data(), part.size(), pipe)) said += part.data();
    pclose(pipe);
    const size_t folder = said.find("out/");
    std::string log;
    double seconds = 0;
    if (folder == said.npos || !ReadFile(said.substr(folder, said.find('\n', folder) - folder) + "/client.log", log))
        return 0;
    const size_t at = log.find(line), after = log.find(" after ", at);
    if (at != log.npos && after != log.npos)
        (void)FromText(std::string_view(log).substr(after + 7, log.find(" s", after) - after - 7), seconds);
    return seconds;
}

static void Launch(benchmark::State& state, std::string_view line) {
    for (auto _ : state) {
        const double seconds = SecondsUntil(line);
        if (seconds <= 0) return state.SkipWithError("it doesn't come so far");
        state.SetIterationTime(seconds);
    }
}

BENCHMARK_CAPTURE(Launch, FirstFrame, "The first frame is shown")
    ->UseManualTime()
    ->Iterations(3)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Launch, Live, "The session is live")->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);
GOAL_TIME("from the launch to the first frame", "Launch/FirstFrame/iterations:3/manual_time", 1s);
GOAL_TIME("from the launch to the player's base", "Launch/Live/iterations:3/manual_time", 3s);

// Measures only the time of the main thread: without a graphics card, the threads of the software driver are busy, too.
static void IdleFrame(benchmark::State& state) {
    GameRun game;
    const auto renderer = New<SceneRenderer>(*game.Scene);
    const Ref<Window> window = OpenTestWindow(1024, 768);
    const auto showFrame = [&] { game.RunFrames(1), window->Present(); };
    if (game.Run() != "live") return state.SkipWithError("there is no session");
    for (int i = 0; i < 60; ++i) showFrame();
    const double allStart = ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID);
    for (auto _ : state) {
        const double start = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
        showFrame();
        state.SetIterationTime(ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID) - start);
    }
    state.counters["ms of all threads"] = benchmark::Counter(
        1000 * (ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID) - allStart), benchmark::Counter::kAvgIterations);
    state.counters["MB"] = static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd) / 1e6;
}

BENCHMARK(IdleFrame)
    ->Teardown([](const benchmark::State&) { CloseTestWindow(); })
    ->UseManualTime()
    ->Iterations(300)
    ->Unit(benchmark::kMicrosecond);
GOAL_TIME("a frame in which nothing happens", "IdleFrame/iterations:300/manual_time", 4ms);

static void Reload(benchmark::State& state) {
    GameRun game;
    for (auto _ : state) {
        if (game.Run() != "live") return state.SkipWithError("there is no session");
        Game::Inst()->ReloadGame("a benchmark");
    }
}

BENCHMARK(Reload)->Teardown([](const benchmark::State&) { CloseTestWindow(); })->Unit(benchmark::kMillisecond);

}  // namespace qd
