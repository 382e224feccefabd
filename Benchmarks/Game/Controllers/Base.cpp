// A large base: 300 modules, of which some are at work.
#include "Benchmarks/Support/Goals.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Lib/Engine/Event/Scheduler.h"

namespace qd {

static void IdleFrameOfALargeBase(benchmark::State& state) {
    Context::Init();
    for (const char* key : {"type", "name"}) Context::Root().SetItem(std::string("objects.Hut.") + key, "Hut");
    Context::Root().SetItem("objects.Hut.tag", "Module");
    const auto base = New<BaseController>(nullptr);
    for (int i = 1; i <= 300; ++i) {
        const std::string id = ToText(i);
        (void)base->DispatchBase(Split("t," + id + ",Hut", ','));
        if (i % 10 == 0) (void)base->DispatchBase(Split("a," + id + ",upgrade,0,100000,0", ','));
    }
    (void)base->DispatchBase(Split("hs", ','));
    for (auto _ : state) {
        Scheduler::Inst().Update();
        base->Update(0.016f);
    }
    if (base->AllObjects().size() != 300) state.SkipWithError("some are missing");
    base->Dispose();
}
BENCHMARK(IdleFrameOfALargeBase)->Unit(benchmark::kMicrosecond);
GOAL_TIME("an idle frame of a base with 300 modules", "IdleFrameOfALargeBase", 300us);

}  // namespace qd
