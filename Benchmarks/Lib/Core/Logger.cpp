// Compares how long it takes to write a typical line of the game's log and to format the same text with fmt.
#include "Benchmarks/Support/Goals.h"
#include "Lib/Core/Logging/Targets/HockeyAppLogTarget.h"
#include "Platform/Base/Clock.h"
#include <fmt/chrono.h>

namespace qd {

// `FormatLine` repeats this name in its text, so that both write a similar line.
constexpr Logger benchmarkLog{"FleetController"};

void LogLine(benchmark::State& state) {
    Log::AddUniqueTarget(New<HockeyAppLogTarget>());
    int ship = 1000;
    for (auto _ : state) benchmarkLog.Info("Fleet ", ++ship, " moved to ", 12.5f, ", ", "Sector 7");
    Log::ClearAllTargets();
}

// Does by hand the work that `LogLine` is compared with: it reads the clock, formats the line, and
// stores it under a lock.
void FormatLine(benchmark::State& state) {
    std::mutex lock;
    std::vector<std::string> kept(1024);
    int ship = 1000;
    for (auto _ : state) {
        // The milliseconds are split for the format: 1234567 gives 1234 whole seconds and the
        // remainder 567.
        const int64_t now = Clock::UnixMilliseconds();
        std::string line = fmt::format("[{:%H:%M:%S}.{:03}] [{}] [{}] Fleet {} moved to {}, {}",
            fmt::localtime(now / 1000), now % 1000, "INFO", "FleetController", ++ship, 12.5f, "Sector 7");
        std::lock_guard guard(lock);
        // The 1,024 places are used in turn, so old lines are replaced and memory stays bounded:
        // ship 1024 goes to place 0.
        kept[static_cast<size_t>(ship) % kept.size()] = std::move(line);
    }
}

// Removes the targets first, so that the call finds no listener.
void LogLineUnheard(benchmark::State& state) {
    Log::ClearAllTargets();
    int ship = 1000;
    for (auto _ : state) benchmarkLog.Info("Fleet ", ++ship, " moved to ", 12.5f, ", ", "Sector 7");
}

BENCHMARK(LogLine);
BENCHMARK(FormatLine);
BENCHMARK(LogLineUnheard);
GOAL_RATIO("write a line of the log", "LogLine", "FormatLine", 1);
GOAL_TIME("the same while nobody listens", "LogLineUnheard", 5ns);

}  // namespace qd
