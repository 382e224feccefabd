// One state of a battle of 40 ships, read and written by ours and by a public library. Both use their objects again.
#include "Benchmarks/Support/Goals.h"
#include "QDProto/BattleState.h"
#include "QDProto/Codec.h"
#include <Battle.pb.h>
#include "Tests/Support/Allocations.h"

namespace qd {

using TheirState = game::combat::comms::BattleState;

static std::string MakeFrame() {
    using namespace game::combat::comms;
    TheirState state;
    state.set_time(50);
    state.set_battletime(238300);
    state.set_framenum(1234);
    state.set_servertime(61700);
    for (int player = 0; player < 2; ++player) {
        auto* participant = state.add_playerstates();
        participant->set_userid(1001 + player);
        for (int i = 0; i < 20; ++i) {
            const float place = static_cast<float>(100 * i + player);
            auto* ship = participant->mutable_fleetstate()->add_shipstates();
            ship->set_x(place);
            ship->set_y(place / 3);
            ship->set_rotation(place / 1000);
            ship->set_movement(ShipState_MovementStatus_MOVING);
            auto* entity = ship->mutable_entity();
            entity->set_serverind(static_cast<uint32_t>(100 * player + i));
            entity->set_health(0.75f);
            entity->set_shieldhealth(0.5f);
            entity->set_shieldtype(1);
            if (i % 3 == 0) entity->add_effecticons()->set_iconid("DEBUFF_SLOW");
            for (uint32_t index = 0; index < 6; ++index) {
                auto* component = entity->add_components();
                component->set_index(index);
                component->set_direction(place / 500);
                component->set_fire(index % 2 ? ComponentState_FireStatus_FS_FIRE : ComponentState_FireStatus_FS_NONE);
            }
        }
        for (uint32_t id = 1; id < 6; ++id) {
            auto* projectile = participant->add_projectilestates();
            projectile->set_id(id);
            projectile->set_targetx(1000);
            projectile->set_targety(2000);
            projectile->set_targetz(0);
            projectile->set_timetotarget(1.5f);
        }
    }
    return state.SerializeAsString();
}

static const std::string FRAME = MakeFrame();

template <class Step> void Measure(benchmark::State& run, Step step) {
    bool good = step();
    const size_t before = CountAllocations();
    for (auto _ : run) good &= step();
    if (CountAllocations() != before) run.SkipWithError("it takes memory");
    if (!good) run.SkipWithError("it fails");
    run.SetBytesProcessed(static_cast<int64_t>(run.iterations() * FRAME.size()));
}

void ReadState(benchmark::State& run) {
    comms::BattleState state;
    Measure(run, [&] { return Decode(FRAME, state); });
}

void LibraryReadsState(benchmark::State& run) {
    TheirState state;
    Measure(run, [&] { return state.ParseFromString(FRAME); });
}

void WriteState(benchmark::State& run) {
    comms::BattleState state;
    std::string bytes;
    if (!Decode(FRAME, state)) run.SkipWithError("it can't be read");
    Measure(run, [&] { return bytes.clear(), Encode(state, bytes) && bytes.size() == FRAME.size(); });
}

void LibraryWritesState(benchmark::State& run) {
    TheirState state;
    std::string bytes;
    state.ParseFromString(FRAME);
    Measure(run, [&] { return state.SerializeToString(&bytes); });
}

BENCHMARK(ReadState);
BENCHMARK(LibraryReadsState);
BENCHMARK(WriteState);
BENCHMARK(LibraryWritesState);
GOAL_RATIO("read a battle state of 40 ships", "ReadState", "LibraryReadsState", 1);
GOAL_RATIO("write a battle state of 40 ships", "WriteState", "LibraryWritesState", 1 / 0.75);

}  // namespace qd
