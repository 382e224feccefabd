// A full map: 2,000 objects that move.
#include "Benchmarks/Support/Goals.h"
#include "Game/Comms/GameServiceProvider.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Lib/Engine/Event/Scheduler.h"

namespace qd {

namespace {
struct Drifter : MetaObjectController {
    void Init() override {
        MetaObjectController::Init();
        RegisterForUpdate();
    }
    bool OnUpdate(float) override { return SetPos(Pos() + Vector2(1, 0)), false; }
};
struct FullMap {
    static constexpr int OBJECTS = 2000;
    FullMap() {
        Context::Init();
        Context::Root().SetItem("objects.Rock.type", "Rock");
        Map->Register<Drifter>("Rock");
        (void)Map->Dispatch(Split("s,1000", ','));
        for (int i = 0; i < OBJECTS; ++i) (void)Map->Dispatch(Split("t," + ToText(i) + ",Rock", ','));
        Scheduler::Inst().Update();
    }
    ~FullMap() { Map->Dispose(); }
    const Ref<GameServiceProvider> Provider = New<GameServiceProvider>();
    const Ref<MetaController> Map = MetaController::Make(New<SectorGatewayConnection>(*Provider), 100);
};
}  // namespace

static void FrameOfAFullMap(benchmark::State& state) {
    const FullMap full;
    for (auto _ : state) Scheduler::Inst().Update();
    const auto stands = [](const auto& object) { return static_cast<const Drifter&>(*object).Pos().x < 2; };
    if (full.Map->AllObjects().size() != FullMap::OBJECTS || std::ranges::any_of(full.Map->AllObjects(), stands)) state.SkipWithError("some stand still");
}
BENCHMARK(FrameOfAFullMap)->Unit(benchmark::kMicrosecond);
GOAL_TIME("a frame of 2,000 moving objects on a map", "FrameOfAFullMap", 1000us);

static void LineOfAFullMap(benchmark::State& state) {
    const FullMap full;
    const std::vector<std::string_view> line = Split("p,1234,10,20", ',');
    for (auto _ : state) benchmark::DoNotOptimize(full.Map->Dispatch(line));
}
BENCHMARK(LineOfAFullMap)->Unit(benchmark::kNanosecond);
GOAL_TIME("a line to one of 2,000 objects on a map", "LineOfAFullMap", 2us);

}  // namespace qd
