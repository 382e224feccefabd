#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Core/Worker/Worker.h"
#include "Platform/Base/Clock.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

// Executes one letter of its text in each frame: r runs, c completes, f fails, t throws, d disposes `other` and
// completes.
struct Scripted : Worker {
    explicit Scripted(std::string steps, Worker** other = nullptr) : mSteps(std::move(steps)), mOther(other) {}

    WorkResult DoWork() override {
        const char step = mSteps.at(mNext++);
        if (step == 't') throw std::runtime_error("no");
        if (step == 'd') (*mOther)->Dispose();
        if (step == 'r') return WorkResult::Running;
        return step == 'f' ? WorkResult::Failed : WorkResult::Completed;
    }

    std::string mSteps;
    Worker** mOther;
    size_t mNext = 0;
};

static Ref<Worker> Do(const char* steps) { return New<Scripted>(steps); }

static Ref<Worker> Skip() { return New<SkipWorker>(1); }

TEST(Worker, CombinesTheResultsOfItsChildren) {
    CapturedLog captured;
    using List = std::vector<Ref<Worker>>;
    Worker* parent = nullptr;

    const struct {
        const char* Name;
        Ref<Worker> Work;
        const char* Results;
        const char* Log;
    } ROWS[] = {
        // clang-format off
        {"sequence", New<SequentialWorker>(List{Skip(), Skip(), Skip()}), "rrcc", ""},
        {"sequence that fails", New<SequentialWorker>(List{Do("c"), Do("rf"), Do("")}), "rrfc", "[ERROR] [Worker] Child worker failed: Scripted\n"},
        {"disposed in its child", New<SequentialWorker>(List{New<Scripted>("d", &parent), Do("")}), "rcc", ""},
        {"parallel", New<ParallelWorker>(List{Skip(), Skip(), Skip()}), "cc", ""},
        {"parallel that fails", New<ParallelWorker>(List{Do("r"), Do("f"), Do("")}), "fc", "[ERROR] [Worker] Child worker failed: Scripted\n"},
        {"first one ends", New<TerminatingParallelWorker>(List{Do("rr"), New<SkipWorker>(2)}), "rcc", "[INFO] [Worker] Worker completed: SkipWorker\n"},
        {"empty", New<TerminatingParallelWorker>(List{}), "cc", ""},
        {"fallback", New<TryOrFailWorker>(Do("rf"), Do("rc")), "rrc", ""},
        {"no fallback", New<TryOrFailWorker>(Do("f")), "cc", ""},
        {"only a fallback", New<TryOrFailWorker>(nullptr, Do("f")), "f", ""},
        {"throws", New<TryCatchWorker>(Do("rt")), "rfc", "CRITICAL.TryCatchWorker.DoWork: Exception thrown while processing child: Internal Exception: no\n"},
        {"fails", New<FailWorker>("why"), "ff", "[INFO] [Worker] FailWorker FailWorker failed :why\n[INFO] [Worker] FailWorker FailWorker failed :why\n"},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        captured.Clear();
        parent = row.Work.Get();
        std::string results;
        while (results.size() < std::string_view(row.Results).size())
            results += "rcf"[static_cast<size_t>(row.Work->DoWork())];
        EXPECT_EQ(results, row.Results);
        EXPECT_EQ(captured.Lines() + captured.Reports(), row.Log);
    }
}

struct Counted : Disposable {
    void Count() { ++Total; }

    int Total = 0;
};

TEST(Worker, RunsACallOnceAndSleepsForAGivenTime) {
    auto counted = New<Counted>();
    auto run = New<RunCallWorker>(Call::Make<&Counted::Count>(counted.Get()));
    run->DoWork();
    EXPECT_EQ(run->DoWork(), WorkResult::Completed);
    EXPECT_EQ(counted->Total, 1);

    Clock::Manual clock;
    TimeManager::Update();
    auto sleep = New<SleepWorker>(2.f);
    for (WorkResult expected : {WorkResult::Running, WorkResult::Completed}) {
        clock.Advance(1);
        TimeManager::Update();
        EXPECT_EQ(sleep->DoWork(), expected);
    }
}

TEST(Worker, WritesItsTreeOfWorkers) {
    Ref<Worker> tree = New<SequentialWorker>(std::vector<Ref<Worker>>{Skip(), New<SleepWorker>(1.f)});
    std::string text;
    tree->HierarchyInfo(text);
    EXPECT_EQ(text, "{\n\t\"SequentialWorker(Children:2)\":\n\t[\n\t\t\"SkipWorker\",\n\t\t\"SleepWorker\"\n\t]\n}\n");
    int visited = 0;
    tree->ForAllWorkers([&](Worker&) { ++visited; });
    EXPECT_EQ(visited, 3);
}

}  // namespace qd
