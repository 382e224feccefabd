// Measures a large battle: 200 ships with 8 weapons each. The server sends news about all of them five times a second.
#include "Benchmarks/Support/Goals.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "QDProto/BattleStatePool.h"
#include "Tests/Support/Allocations.h"

namespace qd {
namespace {

constexpr int SHIPS = 200, WEAPONS = 8, FRAMES_PER_STATE = 12;

class SingleStateQueue : public Disposable, public IBattleStateListener {
public:
    int NumQueuedStates() const override { return Next ? 1 : 0; }

    int NumStatesInSocketBuffer() const override { return 0; }

    Ref<comms::BattleState> NextBattleState() override { return std::exchange(Next, nullptr); }

    uint32_t CalculateQueuedTime(uint32_t) const override { return 0; }

    int64_t LastMessageTimestamp() const override { return std::numeric_limits<int64_t>::max() / 2; }

    void Fill(uint32_t number) {
        Next = mPool.Take();
        Next->time = 200, Next->serverTime = number * 200, Next->frameNum = static_cast<int>(number),
        Next->battleTime = 60'000;
        if (number == 1) Next->isfullstate = true;
        for (int side = 0; side < 2; ++side) {
            comms::PlayerState& player = Next->playerstates.Add();
            player.userid = side + 1;
            player.side = static_cast<uint32_t>(side + 1);
            for (int i = 0; i < SHIPS / 2; ++i) {
                comms::ShipState& ship = player.fleetstate.Make().shipstates.Add();
                comms::CombatEntityState& entity = ship.entity.Make();
                entity.serverInd = static_cast<uint32_t>(1 + side * SHIPS / 2 + i);
                if (number == 1) entity.typeId = "HullA";
                entity.health = 1 - static_cast<float>(number % 100) / 1000;
                entity.shieldHealth = 1;
                ship.x = static_cast<float>(number * 20), ship.y = static_cast<float>(i * 50),
                ship.rotation = static_cast<float>(number % 60) / 10;
                for (uint32_t weapon = 0; weapon < WEAPONS; ++weapon) {
                    comms::ComponentState& component = entity.components.Add();
                    component.index = weapon,
                    component.fire = static_cast<comms::ComponentState::FireStatus>(number % 5);
                    if (number == 1) {
                        component.componentid = "GunA";
                        component.slotid = "LB_01";
                    }
                }
            }
        }
    }

    Ref<comms::BattleState> Next;
private:
    BattleStatePool mPool;
};

void FrameOfALargeBattle(benchmark::State& run) {
    Context::Init();
    Context::Root().SetItem("objects.HullA.type", "HullA");
    Context::Root().SetItem("objects.GunA.tag", "Weapon");
    const Ref<SingleStateQueue> states = New<SingleStateQueue>();
    const Ref<CombatController> battle = New<CombatController>(New<NullBattleComms>(), states);
    uint32_t frame = 0;
    size_t taken = 0;
    const auto step = [&] {
        if (frame++ % FRAMES_PER_STATE == 0) states->Fill(frame / FRAMES_PER_STATE + 1);
        const size_t before = CountAllocations();
        const double begin = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
        battle->Update(1 / 60.f);
        const double seconds = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID) - begin;
        taken += CountAllocations() - before;
        return seconds;
    };
    for (int i = 0; i < 600; ++i) step();
    taken = 0;
    for (auto _ : run) run.SetIterationTime(step());
    if (taken > 0) run.SkipWithError("it takes memory");
    if (battle->Ships().size() != SHIPS) run.SkipWithError("ships are missing");
    battle->Dispose();
}

BENCHMARK(FrameOfALargeBattle)->Unit(benchmark::kMicrosecond)->UseManualTime();
GOAL_TIME("a frame of a battle of 200 ships with 8 weapons each", "FrameOfALargeBattle/manual_time", 300us);

}  // namespace
}  // namespace qd
