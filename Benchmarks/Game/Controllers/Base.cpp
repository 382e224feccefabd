// Measures a large base with 300 modules (buildings), some of which are working.
#include "Benchmarks/Support/Goals.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Lib/Engine/Event/Scheduler.h"

namespace qd {

static void IdleFrameOfALargeBase(benchmark::State& state) {
    Context::Init();
    for (const char* key : {"type", "name"}) Context::Root().SetItem(std::string("objects.Hut.") + key, "Hut");
    Context::Root().SetItem("objects.Hut.tag", "Module");
    const auto base = New<BaseController>(nullptr);
    for (int i = 1; i <= 300; ++i) {
        const std::string id = ToText(i);
        (void)base->Dispatch(Split("t," + id + ",Hut", ','));
        if (i % 10 == 0) (void)base->Dispatch(Split("a," + id + ",upgrade,0,100000,0", ','));
    }
    (void)base->Dispatch(Split("hs", ','));
    for (auto _ : state) {
        Scheduler::Inst().Update();
        base->Update(0.016f);
    }
    if (base->AllObjects().size() != 300) state.SkipWithError("some are missing");
    base->Dispose();
}

BENCHMARK(IdleFrameOfALargeBase)->Unit(benchmark::kMicrosecond);
GOAL_TIME("an idle frame of a base with 300 modules", "IdleFrameOfALargeBase", 1us);

// A player has 60 ships and 500 pieces of equipment. Each message from the server moves one piece to another ship.
static void LineOfARichPlayer(benchmark::State& state) {
    Context::Init();
    for (const auto& [type, tag] : {std::pair{"Hull", "Hull"}, {"Piece", "PersistentComponent"}})
        Context::Root().SetItem("objects." + std::string(type) + ".tag", tag);
    const auto base = New<BaseController>(nullptr);
    const auto tell = [&](const std::string& line) { (void)base->Dispatch(Split(line, ',')); };
    constexpr int SHIPS = 60, PIECES = 500;
    for (int i = 0; i < SHIPS; ++i) tell("t," + ToText(1000 + i) + ",Hull");
    for (int i = 0; i < PIECES; ++i) {
        tell("t," + ToText(2000 + i) + ",Piece");
        tell("e," + ToText(1000 + i % SHIPS) + ",LB_" + ToText(i / SHIPS) + "," + ToText(2000 + i));
    }
    int at = 0;
    for (auto _ : state) {
        at = (at + 1) % PIECES;
        tell("e," + ToText(1000 + at % SHIPS) + ",LB_0," + ToText(2000 + at));
    }
    if (Context::Root().GetValueOrElse("objects.Piece.numEquipped", 0) < SHIPS) state.SkipWithError("some are lost");
    base->Dispose();
}

BENCHMARK(LineOfARichPlayer)->Unit(benchmark::kMicrosecond);
GOAL_TIME("a line of the server to a player with 60 ships and 500 pieces", "LineOfARichPlayer", 2us);

}  // namespace qd
