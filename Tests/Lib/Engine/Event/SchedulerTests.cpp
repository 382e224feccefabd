#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Platform/Base/Clock.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>
#include <random>

namespace qd {

// Does something random whenever it is called. It checks by simple rules that it may be called at this moment.
struct Restless : Disposable, ISchedule {
    struct Game {
        std::mt19937 Random;
        std::vector<Ref<Restless>> All;
        int Frame = 0;
        bool IsUpdating = false;

        int Roll(int sides) { return static_cast<int>(Random() % static_cast<unsigned>(sides)); }

        void Play() {
            Restless& other = *All[static_cast<size_t>(Roll(static_cast<int>(All.size())))];
            switch (Roll(8)) {
                case 0:
                case 1:
                case 2: other.Register(); break;
                case 3:
                case 4: other.Unregister(); break;
                case 5:
                    if (Roll(4) == 0) other.Dispose();
                    break;
                default: break;
            }
        }
    };

    explicit Restless(Game& game) : In(game) {}

    void Register() {
        if (!IsKnown) RunsFrom = In.IsUpdating ? In.Frame + 1 : In.Frame;
        IsKnown = true;
        IsEnding = false;
        Scheduler::Inst().Register(this);
    }

    void Unregister() {
        IsEnding = IsEnding || IsKnown || !WasNotified;  // an object is only told once in each clean-up
        Scheduler::Inst().Unregister(this);
    }

    bool OnUpdate(float) override {
        EXPECT_TRUE(IsKnown && RunsFrom <= In.Frame && LastRun < In.Frame);
        LastRun = In.Frame;
        for (Ref<Restless>& other : In.All) other->WasNotified = false;  // the first clean-up is over
        In.Play();
        if (In.Roll(20) == 0) throw std::runtime_error("in an update");
        if (!IsDisposed() && In.Roll(6) != 0) return false;
        return IsEnding = true;
    }

    void OnDone() override {
        EXPECT_TRUE(IsEnding);
        IsKnown = IsEnding = false;
        WasNotified = true;
        ++Dones;
        In.Play();
        In.Play();
        if (In.Roll(5) == 0) throw std::runtime_error("at the end");
    }

    Game& In;
    bool IsKnown = false, IsEnding = false, WasNotified = false;
    int RunsFrom = 0, LastRun = -1, Dones = 0;
};

TEST(Scheduler, CallsObjectsCorrectlyUnderRandomChanges) {
    Clock::Manual clock;
    for (unsigned seed = 0; seed < 20; ++seed) {
        SCOPED_TRACE(seed);
        Scheduler::RecreateSingleton();
        Restless::Game game{std::mt19937(seed), {}};
        for (int i = 0; i < 12; ++i) game.All.push_back(New<Restless>(game));
        for (; game.Frame < 300 && !testing::Test::HasFailure(); ++game.Frame) {
            game.Play();
            game.IsUpdating = true;
            Scheduler::Inst().Update();
            game.IsUpdating = false;
            for (Ref<Restless>& object : game.All) {
                object->WasNotified = false;
                EXPECT_EQ(Scheduler::Inst().IsRegistered(object), object->IsKnown && !object->IsEnding);
                EXPECT_TRUE(!object->IsKnown || object->RunsFrom > game.Frame || object->LastRun == game.Frame);
                if (object->IsDisposed()) object = New<Restless>(game);
            }
        }
        Scheduler::RecreateSingleton();
    }
    EndFrame();
}

struct Script : Disposable, ISchedule {  // records its calls, and runs `atEnd` when it ends

    explicit Script(std::string& log, std::function<void()> atEnd = nullptr) : Told(log), AtEnd(std::move(atEnd)) {}

    bool OnUpdate(float) override {
        Told += 'u';
        return false;
    }

    void OnDone() override {
        Told += 'd';
        if (AtEnd) AtEnd();
    }

    std::string& Told;
    std::function<void()> AtEnd;
};

TEST(Scheduler, NotifiesEachRemovedObjectOnce) {
    Scheduler::RecreateSingleton();
    Scheduler* scheduler = &Scheduler::Inst();
    std::string a, b;
    Ref<Script> first, second;
    first = New<Script>(a, [&] { scheduler->Unregister(second); });
    second = New<Script>(b, [&] { scheduler->Unregister(first); });
    scheduler->Register(first);
    scheduler->Unregister(first);
    scheduler->Register(first);
    scheduler->Update();
    EXPECT_EQ(a, "u") << "registered again in time";
    scheduler->Unregister(first);
    scheduler->Update();
    scheduler->Update();
    EXPECT_EQ(a + b, "udd") << "two that end each other, the second never registered";

    first->AtEnd = [&] { Scheduler::RecreateSingleton(); };  // the session ends while a timer is being called
    scheduler->Register(first);
    scheduler->Register(second);
    scheduler->Unregister(first);
    a = b = "";
    scheduler->Update();
    EXPECT_EQ(a + b, "d");
    EXPECT_FALSE(Scheduler::Inst().IsRegistered(second));
    EXPECT_EQ(Scheduler::Inst().DebugGetInstanceCounts(), "");
    EndFrame();
}

// After a pause, the first frame is long. A timer that the server starts in this frame mustn't count that time.
TEST(Scheduler, NewTimersDoNotCountEarlierTime) {
    Clock::Manual clock;
    const auto pass = [&](double seconds) { clock.Advance(seconds), TimeManager::Update(); };
    Scheduler::RecreateSingleton();
    pass(1);
    pass(3600);
    const auto timer = New<Process>();
    timer->Init(nullptr, 100, 0);
    Scheduler::Inst().Register(timer);
    Scheduler::Inst().Update();
    EXPECT_EQ(timer->Elapsed(), 0);
    pass(2);
    Scheduler::Inst().Update();
    EXPECT_FLOAT_EQ(timer->Elapsed(), 2);
    Scheduler::RecreateSingleton();
    EndFrame();
}

TEST(Scheduler, RunsTenThousandTimersWithoutAllocating) {
    Clock::Manual clock;
    Scheduler::RecreateSingleton();
    for (int i = 0; i < 10'000; ++i) {
        auto process = New<ProgressProcess>();
        process->Init(nullptr, 1000 + i, 0, New<ContextMap>());
        Scheduler::Inst().Register(process);
    }
    const auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            clock.Advance(1.0 / 60);
            TimeManager::Update();
            Scheduler::Inst().Update();
        }
    };
    run(61);
    const size_t allocations = CountAllocations();
    run(61);
    EXPECT_EQ(CountAllocations(), allocations);
    EXPECT_EQ(Scheduler::Inst().DebugGetInstanceCounts(), "ProgressProcess 10000");
    Scheduler::RecreateSingleton();
    EndFrame();
}

}  // namespace qd
