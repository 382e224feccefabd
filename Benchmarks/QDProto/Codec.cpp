// Compares how fast our code and a public library read and write the messages about a battle with 40 ships. Both reuse
// the objects for the messages.
#include "QDProto/Codec.h"
#include "Benchmarks/Support/Goals.h"
#include "QDProto/BattleState.h"
#include "Tests/Support/Allocations.h"
#include <Battle.pb.h>
#if __has_include(<protozero/pbf_reader.hpp>)
    #include <protozero/pbf_reader.hpp>
#endif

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

#if __has_include(<protozero/pbf_reader.hpp>)
// The fastest possible reader, to compare with: it knows only the fields of this message.
struct BaselineState {
    struct Component {
        uint32_t Index;
        float Direction;
        int32_t Fire;
    };
    struct Ship {
        float X, Y, Rotation, Health, Shield;
        int32_t Movement;
        uint32_t Id, ShieldType;
        std::string Icon;
        size_t Components;  // how many elements of `BaselineState::Components` belong to this ship
    };
    struct Shot {
        uint32_t Id;
        float X, Y, Z, Time;
    };
    std::vector<Ship> Ships;
    std::vector<Component> Components;
    std::vector<Shot> Shots;
    uint32_t Time = 0, BattleTime = 0, ServerTime = 0;
    int32_t Frame = 0;
};

static void ReadEntity(protozero::pbf_reader entity, BaselineState& state, BaselineState::Ship& ship) {
    while (entity.next()) switch (entity.tag()) {
            case 1: ship.Id = entity.get_uint32(); break;
            case 2: ship.Health = entity.get_float(); break;
            case 3: ship.Shield = entity.get_float(); break;
            case 5: {
                BaselineState::Component& component = state.Components.emplace_back();
                ++ship.Components;
                for (protozero::pbf_reader part = entity.get_message(); part.next();) switch (part.tag()) {
                        case 1: component.Index = part.get_uint32(); break;
                        case 2: component.Direction = part.get_float(); break;
                        case 3: component.Fire = part.get_enum(); break;
                        default: part.skip();
                    }
                break;
            }
            case 34:
                for (protozero::pbf_reader icon = entity.get_message(); icon.next();)
                    if (icon.tag() == 1) ship.Icon = icon.get_string();
                    else icon.skip();
                break;
            case 42: ship.ShieldType = entity.get_uint32(); break;
            default: entity.skip();
        }
}

static void ReadShip(protozero::pbf_reader part, BaselineState& state) {
    BaselineState::Ship& ship = state.Ships.emplace_back();
    while (part.next()) switch (part.tag()) {
            case 1: ReadEntity(part.get_message(), state, ship); break;
            case 2: ship.X = part.get_float(); break;
            case 3: ship.Y = part.get_float(); break;
            case 4: ship.Rotation = part.get_float(); break;
            case 5: ship.Movement = part.get_enum(); break;
            default: part.skip();
        }
}

static void ReadShot(protozero::pbf_reader part, BaselineState::Shot& shot) {
    while (part.next()) switch (part.tag()) {
            case 1: shot.Id = part.get_uint32(); break;
            case 2: shot.X = part.get_float(); break;
            case 3: shot.Y = part.get_float(); break;
            case 4: shot.Z = part.get_float(); break;
            case 5: shot.Time = part.get_float(); break;
            default: part.skip();
        }
}

void ReadStateByHand(benchmark::State& run) {
    BaselineState state;
    Measure(run, [&] {
        state.Ships.clear(), state.Components.clear(), state.Shots.clear();
        for (protozero::pbf_reader whole(FRAME); whole.next();) switch (whole.tag()) {
                case 1: state.Time = whole.get_uint32(); break;
                case 3:
                    for (protozero::pbf_reader player = whole.get_message(); player.next();)
                        if (player.tag() == 4) ReadShot(player.get_message(), state.Shots.emplace_back());
                        else if (player.tag() != 2) player.skip();
                        else
                            for (protozero::pbf_reader fleet = player.get_message(); fleet.next();)
                                if (fleet.tag() == 1) ReadShip(fleet.get_message(), state);
                                else fleet.skip();
                    break;
                case 5: state.BattleTime = whole.get_uint32(); break;
                case 23: state.Frame = whole.get_int32(); break;
                case 24: state.ServerTime = whole.get_uint32(); break;
                default: whole.skip();
            }
        return state.Ships.size() == 40 && state.Components.size() == 240 && state.Shots.size() == 10;
    });
}

BENCHMARK(ReadStateByHand);
GOAL_RATIO("read a battle state, beside protozero and a reader by hand", "ReadState", "ReadStateByHand", 1);
#endif

BENCHMARK(ReadState);
BENCHMARK(LibraryReadsState);
BENCHMARK(WriteState);
BENCHMARK(LibraryWritesState);
GOAL_RATIO("read a battle state of 40 ships", "ReadState", "LibraryReadsState", 1.4);
GOAL_RATIO("write a battle state of 40 ships", "WriteState", "LibraryWritesState", 1.4);

}  // namespace qd
