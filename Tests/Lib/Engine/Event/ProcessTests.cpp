#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Platform/Base/Clock.h"
#include "Platform/Http/Transfer.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/HttpsServer.h"
#include <gtest/gtest.h>

namespace qd {

static bool IsSo() { return true; }

struct ProcessTest : testing::Test {
    struct Listener : ZelObject {
        void Note(std::string_view what) { (Told += what) += ' '; }

        void Fail() { throw Error("a call fails"); }

        void NoteRequest(HttpTransfer& request) { Note(request.Error().empty() ? "answer" : "error"); }

        void Begin(MultiProgressProcess* timers, std::string_view id, double seconds) {
            timers->AddProcess(id, seconds, Saying(id));
        }

        Ref<Call> Saying(std::string_view what) { return Call::Make<&Listener::Note>(this, what); }

        std::string Told;
    };

    ProcessTest() {
        Scheduler::RecreateSingleton();
        TimeManager::Update();
    }

    ~ProcessTest() override {
        Scheduler::RecreateSingleton();
        EndFrame();
    }

    void Run(double seconds, double step) {
        for (const double end = Clock::Seconds() + seconds - step / 2; Clock::Seconds() < end;) {
            Time.Advance(step);
            TimeManager::Update();
            Scheduler::Inst().Update();
        }
    }

    // Returns the time until the listener is called.
    double RunUntilTold(double step) {
        const double start = Clock::Seconds();
        while (Heard->Told.empty() && Clock::Seconds() < start + 1000) Run(step, step);
        return Clock::Seconds() - start;
    }

    std::string Shown() const { return Node->Process("[duration] [cur] [rem] [elapsed]"); }

    Clock::Manual Time;
    Ref<Listener> Heard = New<Listener>();
    Ref<Context> Node = New<ContextMap>();
};

TEST_F(ProcessTest, DurationsAreExactAtEveryFrameRateAndAfterHours) {
    auto process = New<Process>();
    auto progress = New<ProgressProcess>();
    process->Init(nullptr, 1e9, 0);
    Scheduler::Inst().Register(process);
    for (double step : {1.0 / 30, 1.0 / 144}) {
        progress->Init(Heard->Saying("done"), 100, 0, Node);
        Scheduler::Inst().Register(progress);
        EXPECT_NEAR(RunUntilTold(step), 90 + 10 / 0.98, 2 * step);
        EXPECT_EQ(Shown(), "100 1 0 100");
        Heard->Told.clear();
    }
    for (int i = 0; i < 5 * 3600 * 144; ++i) process->OnUpdate(1.f / 144);
    const float elapsed = process->Elapsed();
    for (int i = 0; i < 60 * 144; ++i) process->OnUpdate(1.f / 144);
    EXPECT_NEAR(process->Elapsed() - elapsed, 60, 0.01);
}

TEST_F(ProcessTest, WritesProgressAndRemainingTime) {
    auto process = New<ProgressProcess>();
    process->Init(Heard->Saying("done"), 40, 0.25, Node);
    EXPECT_EQ(Shown(), "40 0.25 30 10");
    Scheduler::Inst().Register(process);
    Run(0.5, 0.25);
    EXPECT_EQ(Shown(), "40 0.25625 29.75 10.25") << "once for each whole second left";
    process->InvInterval = 0;
    Run(0.5, 0.25);
    EXPECT_EQ(Shown(), "40 0.275 29 11");

    process->Pause(true);
    Run(5, 0.25);
    EXPECT_EQ(Shown(), "40 0.275 29 11");
    ProgressProcess::IsTutorialActive.SetFunction<&IsSo>();
    Run(1, 0.25);
    EXPECT_EQ(Shown(), "40 0.3 28 12");
    ProgressProcess::IsTutorialActive.Clear();

    process->Reset(20, 0.5);
    EXPECT_EQ(Shown(), "20 0.5 10 10");
    EXPECT_EQ(Heard->Told, "");
    process->Reset(20, 1, Process::IfComplete::CALL_NOW);
    EXPECT_EQ(Heard->Told, "done ");
    EXPECT_EQ(Shown(), "20 1 0 20");
    process->Init(nullptr, 0, 0, Node);
    EXPECT_EQ(Shown(), "0 1 0 0") << "nothing to wait for is complete, not undefined";
}

TEST_F(ProcessTest, DiscreteProcessesAdvanceInSteps) {
    auto process = New<DiscreteProgressProcess>();
    process->Init(nullptr, 40, 0.1, Node, 10);
    process->InvInterval = 0;
    Scheduler::Inst().Register(process);
    EXPECT_EQ(Shown(), "40 0.1 36 4");
    Run(3.5, 0.5);
    EXPECT_EQ(Shown(), "40 0.1 36 4");
    Run(1, 0.5);
    EXPECT_EQ(Shown(), "40 0.2 32 8");
    Run(60, 0.5);
    EXPECT_EQ(Shown(), "40 1 0 40");
}

TEST_F(ProcessTest, WaitsForTheServerIfCompletionIsDisabled) {
    auto process = New<ProgressProcess>();
    process->Init(Heard->Saying("done"), 10, 0, Node);
    process->DisableCompleteAndReset(true);
    Scheduler::Inst().Register(process);
    process->Reset(500, 0);
    Run(20, 0.25);
    EXPECT_EQ(Shown() + Heard->Told, "10 1 0 10");
    process->Reset(10, 1, Process::IfComplete::CALL_NOW);
    EXPECT_EQ(Heard->Told, "done ");
}

TEST_F(ProcessTest, RunsDelayedAndRepeatedCalls) {
    auto repeating = New<RepeatingProcess>(Heard->Saying("tick"), 2);
    auto failing = New<RepeatingProcess>(Call::Make<&Listener::Fail>(Heard.Get()), 1);
    auto soon = New<ScheduledCall>(Heard->Saying("soon"), 1);
    RunningTimer never = New<ScheduledCall>(Heard->Saying("never"), 1);
    for (const Ref<ISchedule>& each :
        std::initializer_list<Ref<ISchedule>>{failing, repeating, soon, New<ScheduledCall>(Heard->Saying("now"), 0)})
        Scheduler::Inst().Register(each);
    Run(0.75, 0.75);
    never = nullptr;
    EXPECT_FALSE(never);
    EXPECT_EQ(Heard->Told, "now ");
    Run(0.75, 0.75);
    EXPECT_EQ(Heard->Told, "now soon ");
    Run(3, 0.75);
    EXPECT_EQ(Heard->Told, "now soon tick tick ") << "at 2.25 and 4.5 seconds";
    EXPECT_TRUE(Scheduler::Inst().IsRegistered(failing));
}

TEST_F(ProcessTest, TimersEndWithTheirOwner) {
    struct Runner : Disposable {
        void Tick() { ++Ticks; }

        int Ticks = 0;
        RunningTimer Timer;
    };
    Ref<Runner> runner = New<Runner>();
    const WeakRef<Runner> left = runner;
    runner->Timer = New<RepeatingProcess>(Call::Make<&Runner::Tick>(runner.Get()), 1);
    Run(2.5, 0.5);
    EXPECT_EQ(runner->Ticks, 2);
    SafeDispose(runner);
    Run(1, 0.5);
    EndFrame();
    EXPECT_FALSE(left) << "its timer holds it no longer";
}

TEST_F(ProcessTest, MultiProgressProcessRunsManyTimers) {
    auto timers = New<MultiProgressProcess>();
    Scheduler::Inst().Register(timers);
    CapturedLog log;
    timers->AddProcess("broken", 0.9, Call::Make<&Listener::Fail>(Heard.Get()));
    timers->AddProcess("again", 0.9, Call::Make<&Listener::Begin>(Heard.Get(), timers.Get(), "again", 1.9));
    timers->AddProcess("nothing to wait for", 0, Heard->Saying("zero"));
    timers->AddProcess("removed", 1.9, Heard->Saying("removed"));
    timers->AddProcess("given more time", 1.9, Heard->Saying("early"));
    timers->AddProcess(Node, 2.9, Heard->Saying("node"));
    EXPECT_EQ(Node->Process("[rem]"), "2.9");
    Run(1, 0.25);
    EXPECT_EQ(Heard->Told, "zero ");
    EXPECT_EQ(Node->Process("[rem]"), "1.9");
    timers->RemoveProcess("removed");
    timers->AddProcess("given more time", 2.9, Heard->Saying("late"));
    Run(2, 0.25);
    EXPECT_EQ(Heard->Told, "zero again node ");
    EXPECT_EQ(timers->GetProcessIndex("again"), -1);
    EXPECT_EQ(timers->GetProcessIndex("given more time"), 0);
    Run(1, 0.25);
    EXPECT_EQ(Heard->Told, "zero again node late ");
    EXPECT_EQ(log.Lines(), "[ERROR] [MultiProgressProcess] A timer's call failed: a call fails\n");
}

TEST_F(ProcessTest, WaitsForAWebRequest) {
    auto watcher = New<WebRequestProcess>(HttpTransfer::Start({.Address = "http://127.0.0.1:1/"}),
        CallWith<HttpTransfer&>::Make<&Listener::NoteRequest>(Heard.Get()));
    Scheduler::Inst().Register(watcher);
    Scheduler::Inst().Update();
    EXPECT_EQ(Heard->Told, "");
    EXPECT_TRUE(RunFramesUntil([&] {
        Scheduler::Inst().Update();
        return !Heard->Told.empty();
    }));
    EXPECT_EQ(Heard->Told, "error ");
}

}  // namespace qd
