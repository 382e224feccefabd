// Runs the benchmarks whose names match the first argument, then compares them with their goals. The exit code is 1
// when a goal is missed.
#include "Benchmarks/Support/Goals.h"
#include "Benchmarks/Support/MachineSpeed.h"
#include "Platform/Device/Paths.h"
#include "Tests/Support/Pictures.h"
#include <fmt/format.h>
#include <map>
#include <thread>
#include <unistd.h>
#include <vector>

namespace qd {

Goal::Goal(std::string what, std::string ours, std::string reference, double timesAsFast)
    : What(std::move(what)), Ours(std::move(ours)), Reference(std::move(reference)), TimesAsFast(timesAsFast),
      Next(std::exchange(sFirst, this)) {}

Goal::Goal(std::string what, std::string ours, std::chrono::duration<double> atMost)
    : What(std::move(what)), Ours(std::move(ours)), Seconds(atMost.count()), Next(std::exchange(sFirst, this)) {}

static std::string Pattern(const std::string& name) {
    std::string pattern = "^";
    for (char c : name)
        pattern += std::isalnum(static_cast<unsigned char>(c)) || c == '/' || c == ':' || c == '_' ? std::string(1, c)
                                                                                                   : ".";
    return pattern + "$";
}

// Keeps the best time of each benchmark: other programs on the machine only ever make one slower.
class Times : public benchmark::ConsoleReporter {
public:
    Times() : ConsoleReporter(isatty(STDOUT_FILENO) ? OO_Defaults : OO_None) {}

    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs) {
            if (run.error_occurred) mFailures.push_back(run.benchmark_name() + ": " + run.error_message);
            else if (run.run_type == Run::RT_Iteration) {
                const double seconds = run.GetAdjustedRealTime() / benchmark::GetTimeUnitMultiplier(run.time_unit);
                double& best = mBest.try_emplace(run.benchmark_name(), seconds).first->second;
                best = std::min(best, seconds);
            }
        }
        ConsoleReporter::ReportRuns(runs);
        (void)mMachineSpeed.Speed();  // updates the machine's best speed
    }

    double Of(const std::string& name) const {  // 0 when the benchmark didn't run
        auto found = mBest.find(name);
        return found == mBest.end() ? 0 : found->second;
    }

    // If a benchmark throws, those after it aren't run.
    void RunMatching(const std::string& pattern) {
        try {
            benchmark::RunSpecifiedBenchmarks(this, pattern);
        } catch (const std::exception& error) {
            mFailures.push_back(std::string("the benchmarks end here: ") + error.what());
        }
    }

    // Repeats the benchmarks of a missed goal until the goal is met, each time on another core of the machine. Gives up
    // after as many runs at full speed as there are cores, or at the time `end`.
    void RepeatMissedGoal(const Goal& goal, std::chrono::steady_clock::time_point end) {
        const std::string pattern = Pattern(goal.Ours) + (goal.Reference.empty() ? "" : "|" + Pattern(goal.Reference));
        unsigned counted = 0;
        do {
            mMachineSpeed.GoToNextCore();
            RunMatching(pattern);
            if (mMachineSpeed.IsFast()) ++counted;
        } while (
            !IsMet(goal) && counted < std::thread::hardware_concurrency() && std::chrono::steady_clock::now() < end);
    }

    bool IsMet(const Goal& goal) const {
        const double ours = Of(goal.Ours);
        return goal.Reference.empty() ? ours <= goal.Seconds : Of(goal.Reference) >= ours * goal.TimesAsFast;
    }

    const std::vector<std::string>& Failures() const { return mFailures; }
private:
    MachineSpeed mMachineSpeed{Paths::Program() + "/machine.speed"};
    std::map<std::string, double> mBest;
    std::vector<std::string> mFailures;
};

static std::string TimeText(double seconds) {
    const double nanoseconds = seconds * 1e9;
    if (nanoseconds < 1e3) return fmt::format("{:.1f} ns", nanoseconds);
    if (nanoseconds < 1e6) return fmt::format("{:.1f} us", nanoseconds / 1e3);
    return fmt::format("{:.1f} ms", nanoseconds / 1e6);
}

}  // namespace qd

int main(int argc, char** argv) {
    using namespace qd;
    // `std::shared_ptr` is slower once a program has started a thread, as the client does.
    std::thread([] {}).join();
    // Lets worker threads run. Without this, tests do their work on the main thread, whose time is measured here.
    setenv("THREADS", "1", 1);

    benchmark::Initialize(&argc, argv);
    Times times;
    const std::string filter = argc > 1 ? argv[1] : benchmark::GetBenchmarkFilter();
    times.RunMatching(filter.empty() ? "." : filter);

    std::vector<const Goal*> goals;
    for (const Goal* goal = Goal::sFirst; goal; goal = goal->Next)
        if (times.Of(goal->Ours) > 0) goals.insert(goals.begin(), goal);
    const auto end = std::chrono::steady_clock::now() + 1min;
    bool met = true;
    std::vector<std::string> rows;
    for (const Goal* goal : goals) {
        if (!times.IsMet(*goal)) times.RepeatMissedGoal(*goal, end);
        const double ours = times.Of(goal->Ours), reference = times.Of(goal->Reference);
        rows.push_back(fmt::format("| {:<44} | {:>9} | {:>9} | {:>6} | {:>11} | {:<6} |", goal->What, TimeText(ours),
            reference > 0 ? TimeText(reference) : "", reference > 0 ? fmt::format("{:.1f}", reference / ours) : "",
            goal->Reference.empty() ? "<= " + TimeText(goal->Seconds) : fmt::format(">= {:g}", goal->TimesAsFast),
            times.IsMet(*goal) ? "met" : "MISSED"));
        met = met && times.IsMet(*goal);
    }
    if (!rows.empty())
        fmt::print(
            "\n| {:<44} | {:>9} | {:>9} | {:>6} | {:>11} | {:<6} |\n", "what", "ours", "beside", "ratio", "goal", "");
    for (const std::string& row : rows) fmt::print("{}\n", row);
    for (const std::string& failure : times.Failures()) fmt::print("| FAILED {}\n", failure);
    CloseTestWindow();  // the window must close before the program's end unloads the graphics driver
    return met && times.Failures().empty() ? 0 : 1;
}
