/*
 * Measures a frame of the scheduler with 10,000 registered progress processes, on a clock that is
 * moved by hand, a sixtieth of a second at a time.
 */
#include "Lib/Engine/Event/Scheduler.h"
#include "Benchmarks/Support/Goals.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Platform/Base/Clock.h"

namespace qd {

static void SchedulerFrame(benchmark::State& state) {
    Clock::Manual clock;
    Scheduler::RecreateSingleton();
    for (int i = 0; i < 10'000; ++i) {
        auto process = New<ProgressProcess>();
        // The values run from 1,000,000 to 1,000,099.99, so the processes aren't all alike.
        process->Init(nullptr, 1e6 + i / 100.0, 0, New<ContextMap>());
        Scheduler::Inst().Register(process);
    }
    for (auto _ : state) {
        clock.Advance(1.0 / 60);
        TimeManager::Update();
        Scheduler::Inst().Update();
    }
    // Leaves no processes behind for later benchmarks.
    Scheduler::RecreateSingleton();
    EndFrame();
}

BENCHMARK(SchedulerFrame);
GOAL_TIME("10,000 timers that show their progress, a frame", "SchedulerFrame", 250us);

}  // namespace qd
