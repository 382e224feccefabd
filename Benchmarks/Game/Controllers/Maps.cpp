// Measures a full map, on which 2,000 fleets fly.
#include "Benchmarks/Support/Goals.h"
#include "Game/Comms/GameServiceProvider.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Platform/Base/Clock.h"
#include "Tests/Support/Allocations.h"

namespace qd {

namespace {
// Listens to a fleet's position, as the fleet's picture on the map does.
struct Watcher : Disposable {
    void Show(Vector2 pos) { Last = pos; }

    Vector2 Last{};
};

struct FullMap {
    static constexpr int OBJECTS = 2000;

    explicit FullMap(std::string_view way) {
        Context::Init();
        Context::Root().SetItem("objects.Raider.type", "Raider");
        Context::Root().SetItem("objects.Raider.tag", "Fleet");
        (void)Map->Dispatch(Split("s,1000", ','));
        for (int i = 0; i < OBJECTS; ++i) {
            const std::string id = ToText(i);
            for (const std::string& line :
                {"t," + id + ",Raider", "ac," + id + ",1,1,x,100,p", "an," + id + ",none,12,Raider,1,0:0,0,"})
                (void)Map->Dispatch(Split(line, ','));
            if (!way.empty()) (void)Map->Dispatch(Split("m," + id + std::string(way), ','));
        }
        // the first frames aren't measured, since they create the nodes of the data tree
        for (int i = 0; i < 100; ++i) Frame();
    }

    ~FullMap() { Map->Dispose(); }

    void Frame() {
        Time.Advance(1 / 60.0);
        TimeManager::Update();
        Scheduler::Inst().Update();
    }

    Clock::Manual Time;
    const Ref<GameServiceProvider> Provider = New<GameServiceProvider>();
    const Ref<MetaController> Map = MetaController::Make(New<SectorGatewayConnection>(*Provider), 100);
};

constexpr std::string_view LONG_WAY = ",0,0,1000,1000,0,100000000,0";
}  // namespace

static void FrameOfAFullMap(benchmark::State& state) {
    FullMap full(LONG_WAY);
    const auto watcher = New<Watcher>();
    if (state.range(0))
        for (const auto& fleet : full.Map->FindAllObjectsOf<MetaFleetController>())
            fleet->OnPosChanged.Add<&Watcher::Show>(watcher.Get());
    const size_t before = CountAllocations();
    for (auto _ : state) full.Frame();
    if (CountAllocations() > before + 1) state.SkipWithError("it takes memory");
    if (state.range(0) && watcher->Last == Vector2()) state.SkipWithError("they stand still");
}

BENCHMARK(FrameOfAFullMap)->ArgName("seen")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);
GOAL_TIME("a frame of 2,000 fleets that fly and are seen", "FrameOfAFullMap/seen:1", 400us);
GOAL_TIME("a frame of 2,000 fleets that fly unseen", "FrameOfAFullMap/seen:0", 200us);

static void FrameOfAMapAtRest(benchmark::State& state) {
    FullMap full("");
    const size_t before = CountAllocations();
    for (auto _ : state) full.Frame();
    if (CountAllocations() > before + 1) state.SkipWithError("it takes memory");
}

BENCHMARK(FrameOfAMapAtRest)->Unit(benchmark::kMicrosecond);
GOAL_TIME("a frame of 2,000 fleets that stand", "FrameOfAMapAtRest", 20us);

static void FleetForAFullMap(benchmark::State& state) {
    const FullMap full("");
    for (auto _ : state)  // each fleet replaces the one before, which had the same ID
        for (const char* line :
            {"t,7,Raider", "ac,7,1,1,x,100,p", "an,7,none,12,Raider,1,0:0,0,", "av,7,1,0,100,5,1", "end,7"})
            (void)full.Map->Dispatch(Split(line, ','));
}

BENCHMARK(FleetForAFullMap)->Unit(benchmark::kMicrosecond);
GOAL_TIME("one more fleet on a map, with all that is told of it", "FleetForAFullMap", 50us);

static void LineOfAFullMap(benchmark::State& state) {
    const FullMap full("");
    const std::vector<std::string_view> line = Split("p,1234,10,20,90", ',');
    for (auto _ : state) benchmark::DoNotOptimize(full.Map->Dispatch(line));
}

BENCHMARK(LineOfAFullMap)->Unit(benchmark::kNanosecond);
GOAL_TIME("a line to one of 2,000 objects on a map", "LineOfAFullMap", 300ns);

}  // namespace qd
