// Measures a frame of 500 effects with 40 sprites each, as in a large battle, without the work of the graphics device.
#include "Benchmarks/Support/Goals.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Tests/Support/FxStage.h"

namespace qd {
namespace {

void EffectsFrame(benchmark::State& state) {
    EffectTexts effects;
    effects["heavy"] = HeavyEffect();
    const FxStage stage(effects);
    for (int i = 0; i < 500; ++i) stage.Make("heavy").Dir = {1, static_cast<float>(i)};
    for (int i = 0; i < 5; ++i) stage.Frame(1 / 30.0f);
    for (auto _ : state) stage.Frame(1 / 30.0f);
    state.counters["sprites"] = static_cast<double>(stage.Drawn().size() / 4);
}

BENCHMARK(EffectsFrame)->Unit(benchmark::kMicrosecond);
GOAL_TIME("a frame of 500 effects with 20,000 sprites", "EffectsFrame", 2ms);

}  // namespace
}  // namespace qd
