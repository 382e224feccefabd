// Compares the client's events, references, calls and described fields with well-known libraries that do the same work.
#include "Benchmarks/Support/Goals.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"
#include <boost/signals2.hpp>
#include <functional>
#include <thread>

namespace qd {

constexpr int HANDLERS = 8;

struct Counter : Disposable {
    [[gnu::noinline]] void Add(int points) { Total += points; }

    int Total = 0;
};

void EventRaise(benchmark::State& state) {
    Event<int> event;
    std::vector<Ref<Counter>> counters;
    for (int i = 0; i < HANDLERS; ++i) event.Add<&Counter::Add>((counters.emplace_back(New<Counter>())).Get());
    for (auto _ : state) event.Raise(1);
}

void SignalRaise(benchmark::State& state) {
    boost::signals2::signal<void(int)> signal;
    std::vector<std::shared_ptr<Counter>> counters;
    std::vector<Ref<Counter>> made;
    for (int i = 0; i < HANDLERS; ++i) {
        Counter* counter = made.emplace_back(New<Counter>()).Get();
        counters.emplace_back(counter, [](Counter*) {});
        boost::signals2::signal<void(int)>::slot_type slot([counter](int points) { counter->Add(points); });
        if (state.range(0)) slot.track_foreign(counters.back());
        signal.connect(slot);
    }
    for (auto _ : state) signal(1);
}

template <class T> void CopyAndDrop(benchmark::State& state, T held) {
    for (auto _ : state) {
        T copy = held;
        benchmark::DoNotOptimize(copy);
    }
}

struct Plain : ZelObject {};

void RefCopy(benchmark::State& state) { CopyAndDrop(state, New<Plain>()); }

void RefCopyEndsWithFrame(benchmark::State& state) { CopyAndDrop(state, New<Counter>()); }

void SharedPtrCopy(benchmark::State& state) {
    // `std::shared_ptr` counts more slowly once a program has started a thread, as the client does.
    std::jthread([] {}).join();
    CopyAndDrop(state, std::make_shared<int>());
}

void CallMadeAndProcessed(benchmark::State& state) {
    auto counter = New<Counter>();
    for (auto _ : state) {
        Call::Make<&Counter::Add>(counter.Get(), 1)->Process();
        EndFrame();
    }
}

void FunctionMadeAndProcessed(benchmark::State& state) {
    auto counter = New<Counter>();
    for (auto _ : state) {
        std::function<void()> function = [counter, points = 1] { counter->Add(points); };
        benchmark::DoNotOptimize(function);
        function();
    }
}

struct Look : ZelObject {
    DESCRIBED(Look, ZelObject)
public:
    FIELD(int, m_Columns) = 0;
    FIELD(int, m_Rows) = 0;
    FIELD(float, m_Width) = 0;
    FIELD(float, m_Height) = 0;
    FIELD(float, m_FadeTime) = 0;
    FIELD(bool, m_IsModal) = false;
    FIELD(bool, m_IsCentered) = false;
    FIELD(std::string, m_Title);
    FIELD(std::string, m_Sprite);
    FIELD(std::string, m_Sound);
    DESCRIBED_END
};
DESCRIBE(Look)
const Json LOOK = Json::parse(
    R"({"m_Columns": 3, "m_Rows": 4, "m_Width": 10.5, "m_Height": 2, "m_FadeTime": 0.5, "m_IsModal": true,
    "m_IsCentered": false, "m_Title": "Repairs", "m_Sprite": "frame", "m_Sound": "click"})");

void FieldsFromJson(benchmark::State& state) {
    auto look = New<Look>();
    Reading reading;
    for (auto _ : state)
        if (!ReadFields(*look, LOOK, reading)) state.SkipWithError("wrong");
}

void FieldsByHand(benchmark::State& state) {
    auto look = New<Look>();
    for (auto _ : state) {
        LOOK.at("m_Columns").get_to(look->m_Columns);
        LOOK.at("m_Rows").get_to(look->m_Rows);
        LOOK.at("m_Width").get_to(look->m_Width);
        LOOK.at("m_Height").get_to(look->m_Height);
        LOOK.at("m_FadeTime").get_to(look->m_FadeTime);
        LOOK.at("m_IsModal").get_to(look->m_IsModal);
        LOOK.at("m_IsCentered").get_to(look->m_IsCentered);
        LOOK.at("m_Title").get_to(look->m_Title);
        LOOK.at("m_Sprite").get_to(look->m_Sprite);
        LOOK.at("m_Sound").get_to(look->m_Sound);
    }
}

BENCHMARK(EventRaise);
BENCHMARK(SignalRaise)->ArgName("tracked")->Arg(0)->Arg(1);
BENCHMARK(RefCopy);
BENCHMARK(RefCopyEndsWithFrame);
BENCHMARK(SharedPtrCopy);
BENCHMARK(CallMadeAndProcessed);
BENCHMARK(FunctionMadeAndProcessed);
BENCHMARK(FieldsFromJson);
BENCHMARK(FieldsByHand);

GOAL_RATIO("raise an event with 8 handlers", "EventRaise", "SignalRaise/tracked:1", 20);
GOAL_RATIO("copy and drop a reference", "RefCopy", "SharedPtrCopy", 1);

}  // namespace qd
