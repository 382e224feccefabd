// Measures how long the local server needs to compute one minute of a battle, including the messages that it sends to
// the players.
#include "Benchmarks/Support/Goals.h"
#include "LocalServer/Fights/Snapshots.h"
#include "Platform/Base/Text.h"
#include "QDProto/Codec.h"

namespace qd {

static void Battles(benchmark::State& state) {
    constexpr std::string_view SHIP =
        "*HUL_REB_BAT_MET_01,HB_01:WEA_REB_HUL_SPE_03_01,HB_02:WEA_REB_HUL_PYR_01_01,HB_03:WEA_REB_HUL_GRA_03_01,HB_04:WEA_REB_HUL_SPE_06_01,"
        "LB_01:WEA_REB_HUL_SPE_05_01,LB_02:WEA_REB_HUL_GRA_02_01,LB_03:WEA_REB_HUL_GRA_02_01,LB_04:WEA_REB_HUL_GRA_02_01,AM_01:ARM_REB_HUL_MET_03,HI_01:SHI_REB_HUL_SPE_02_01";
    battle::BattleDefinitions battleDefinitions;
    std::string problem;
    if (!battleDefinitions.Load("Content/definitions", problem)) return state.SkipWithError(problem.c_str());
    const auto ships = battle::ReadShips(ToText(state.range(1) / 2) + std::string(SHIP));
    std::vector<battle::Design> defenders = ships;
    for (int turret = 0; turret < state.range(2); ++turret) {
        battle::Design& design = defenders.emplace_back(battle::ReadShips(
            "1*MOD_REB_DEF_02,DC_01:WEA_REB_MOD_GRP_01_02,DC_02:WEA_REB_MOD_SPE_01_01,AM_01:ARM_REB_MOD_MET_03")
                .front());
        design.GridPlace = {turret / 2 * 3, turret % 2 * 9};
        design.Place = Vector2(design.GridPlace.X - 6, design.GridPlace.Y - 4) * 100.f;
    }
    constexpr int STEPS = 300;
    comms::BattleState comms;
    std::string bytes;
    size_t size = 0;
    for (auto _ : state) {
        const double begin = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
        for (int64_t n = 0; n < state.range(0); ++n) {
            battle::Battle battle(battleDefinitions, static_cast<uint64_t>(n));
            battle.Join({.Player = 1}, ships);
            battle.Join({.Player = 1, .Side = 1}, defenders);
            server::Snapshots snapshots(battle, 0, {});
            for (int step = 0; step < STEPS; ++step) {
                comms.Clear();
                battle.Step();
                snapshots.WriteStep(comms);
                bytes.clear();
                if (!EncodeDelimited(comms, bytes)) return state.SkipWithError("a state can't be written");
                size += bytes.size();
            }
        }
        state.SetIterationTime(ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID) - begin);
    }
    state.counters["bytes a state"] = static_cast<double>(size)
        / static_cast<double>(state.iterations() * state.range(0) * STEPS);
}

BENCHMARK(Battles)
    ->Args({1, 200, 0})
    ->Args({20, 10, 0})
    ->Args({1, 200, 8})
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
GOAL_TIME("a minute of a battle of 200 ships", "Battles/1/200/0/manual_time", 200ms);
GOAL_TIME("a minute of 20 battles of 10 ships", "Battles/20/10/0/manual_time", 200ms);
GOAL_TIME("a minute of a battle of 200 ships round a base with walls", "Battles/1/200/8/manual_time", 300ms);

}  // namespace qd
