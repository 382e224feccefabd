// Measures how fast the client reads what a server sends when a player signs in: 1,000 objects with 20 values each, as
// lines of text.
#include "Benchmarks/Support/Goals.h"
#include "Game/Data/GameState.h"
#include "Game/Session/GatewaySession.h"
#include "Game/Session/RootView.h"
#include "Platform/Scene/World.h"

namespace qd {

static void BaseLinesDispatch(benchmark::State& state) {
    std::string packet;
    for (int line = 0; line < 20'000; ++line) {
        const bool isText = line % 4 == 0;
        packet += std::string(isText ? "s" : "i") + "," + ToText(line / 20 + 1) + ",value" + ToText(line % 20)
            + (isText ? ",a text of some length\n" : ",1234\n");
    }
    const World world;  // the scene to which the session adds its objects
    const auto session = New<GatewaySession>();
    const auto definitions = New<GameState>();
    const auto view = New<RootView>(session->BaseComms(), definitions);
    session->SetRootView(*view, *definitions);
    for (auto _ : state) {
        state.PauseTiming();
        Context::Init();
        state.ResumeTiming();
        session->BaseComms()->OnResponse(packet, -1);
    }
    if (Context::Root().GetValueOrElse("instances.base.1000.value19", 0) != 1234) state.SkipWithError("not written");
    view->Dispose();
    session->Dispose();
}

BENCHMARK(BaseLinesDispatch)->Unit(benchmark::kMillisecond);
GOAL_TIME("20,000 lines of the base's server", "BaseLinesDispatch", 60ms);

}  // namespace qd
