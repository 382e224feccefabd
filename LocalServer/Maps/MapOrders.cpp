#include "LocalServer/Maps/MapOrders.h"
#include "Platform/Base/Clock.h"

namespace qd::server {
namespace {

bool ReadPlaceIn(const Words& values, Vector2& place) {
    int x = 0, y = 0;
    if (!FromText(values[0], x) || !FromText(values[1], y)) return false;
    place = Vector2(x, y);
    return true;
}

int MapIn(const Words& values, size_t index, int orElse) {
    int map = orElse;
    return index >= values.size() || FromText(values[index], map) ? map : 0;
}

}  // namespace

const MapOrders::Row MapOrders::ROWS[] = {
    // clang-format off
    {"m", 2, &WhyNotMove, &Travel}, {"w", 2, &WhyNotMove, &Travel}, {"wnp", 1, &WhyNotChange, &Travel}, {"ps", 0, &WhyNotLeave, &Travel},
    {"a", 1, &WhyNotAttack, &Attack}, {"mn", 1, &WhyNotMine, &Mine}, {"g", 1, &WhyNotGuard, &Guard}, {"e", 1, &WhyNotGuard, &Guard},
    {"as", 1, &WhyNotHelp, &Help},
    {"rc", 0, &Nothing, &GoHome}, {"s", 0, &Nothing, &Stop}, {"de", 0, &Nothing, &Stop}, {"mf", 0, &Nothing, &Stop}, {"lbm", 0, &WhyNotUndock, &Stop},
    // clang-format on
};

const MapOrders::Row* MapOrders::Find(std::string_view word, size_t values) {
    const auto* row = std::ranges::find(ROWS, word, &Row::Word);
    return row == std::end(ROWS) || values < row->Values ? nullptr : row;
}

// ---- Ways ----

const char* MapOrders::WhyNotTo(Trip& trip, int map) {
    if (!trip.World.mPlan.Exists(map)) return "type";
    if (!trip.World.mPlan.IsOpen(SectorOf(map), Clock::UnixMilliseconds())) return "closed";
    const BaseChange base(trip.Owner.Base, trip.World.mCore.GetDefinitions());
    if (base.BridgeLevel() < trip.World.mPlan.BridgeFor(SectorOf(map))) return "bridge";
    return SectorOf(map) == SectorOf(trip.Out.Map) || trip.World.mPlan.NextSector(SectorOf(trip.Out.Map), SectorOf(map))
        ? nullptr
        : "type";
}

const char* MapOrders::WhyNotMove(Trip& trip) {
    const int map = MapIn(trip.Values, 2, trip.Out.Map);
    if (const char* reason = WhyNotTo(trip, map)) return reason;
    Vector2 to;
    const Vector2 size = trip.World.mPlan.ExtentOf(map).Size;
    return ReadPlaceIn(trip.Values, to) && to.x >= 0 && to.y >= 0 && to.x <= size.x && to.y <= size.y ? nullptr
                                                                                                      : "type";
}

const char* MapOrders::WhyNotChange(Trip& trip) { return WhyNotTo(trip, MapIn(trip.Values, 0, 0)); }

const char* MapOrders::WhyNotLeave(Trip& trip) { return IsSector(trip.Out.Map) ? "type" : nullptr; }

MapOrders::Goal MapOrders::GoalOf(const Player& owner, const Voyage& voyage) {
    const Words words = Split(voyage.Order, ',');
    const Words values(words.begin() + 1, words.end());
    if (words[0] == "rc") return {owner.HomePlanet, Vector2(owner.Base.Home.At[0], owner.Base.Home.At[1])};
    if (words[0] == "ps") return {SectorOf(voyage.Map)};
    if (words[0] == "wnp") return {MapIn(values, 0, 0)};
    if (words[0] != "m" && words[0] != "w") return {voyage.AimMap, voyage.Aim};
    Vector2 to;
    return ReadPlaceIn(values, to) ? Goal{MapIn(values, 2, voyage.Map), to} : Goal{};
}

MapOrders::Step MapOrders::GiveUp(Trip& trip, const char* reason) {
    trip.World.Refuse(trip.Owner, trip.Out.Fleet, std::string_view(reason) == "away" ? "late" : reason);
    return Step::DONE;
}

MapOrders::Step MapOrders::Travel(Trip& trip) {
    const Goal goal = GoalOf(trip.Owner, trip.Out);
    if (goal.Map && SectorOf(goal.Map) != SectorOf(trip.Out.Map)
        && !trip.World.mPlan.IsOpen(SectorOf(goal.Map), Clock::UnixMilliseconds()))
        return GiveUp(trip, "closed");
    if (trip.Out.Order.starts_with('w') && goal.Map && trip.World.Jump(trip.Owner, trip.Out, goal.Map, goal.To))
        return Step::GOES_ON;
    return trip.World.Approach(trip.Owner, trip.Out, goal.Map, goal.To) ? Step::GOES_ON : Step::DONE;
}

MapOrders::Step MapOrders::GoHome(Trip& trip) {
    trip.Out.Order = "rc";
    if (Travel(trip) == Step::GOES_ON) return Step::GOES_ON;
    trip.World.ComeHome(trip.Owner, trip.Out);
    return Step::HOME;
}

// ---- Others ----

// Whether a battle at this base is going on. A computer player's base can fight against only one fleet at a time.
static bool IsFoughtOver(const World& world, int map, int base) {
    const auto fights = [&](const Voyage& voyage) {
        return voyage.Battle && voyage.Map == map && voyage.Against == base;
    };
    return std::ranges::any_of(
        world.Players(), [&](const auto& player) { return std::ranges::any_of(player->Base.Voyages, fights); });
}

// The order "a" sends a fleet to a target. Its values are the target's id, and a letter for what the fleet does there:
// "f" fights, "p" flies through a gate, "m" docks at a market.
const char* MapOrders::WhyNotAttack(Trip& trip) {
    const Maps::Target target = trip.World.FindTarget(trip.Values[0]);
    const std::string_view what = trip.Values.size() > 1 ? trip.Values[1] : "f";
    if (const char* reason = target.Map ? WhyNotTo(trip, target.Map) : "away") return reason;
    if (target.Owner) return target.Owner == &trip.Owner ? "type" : "nopvp";
    // Somebody has beaten the fleet and taken its cargo.
    if (target.Fleet && target.Fleet->Victor) return what == "s" ? "taken" : "away";
    if (target.Fleet) return target.Fleet->IsFighting || what == "s" ? "away" : nullptr;
    switch (target.Place->Is) {
        case MapPlace::Kind::BASE:
            if (trip.World.mCore.GetWorld().IsBeaten(std::string(trip.Values[0]))) return "safe";
            return IsFoughtOver(trip.World.mCore.GetWorld(), target.Map, target.Number) ? "away" : nullptr;
        case MapPlace::Kind::GATE: return what == "p" ? WhyNotTo(trip, target.Place->Leads) : "type";
        case MapPlace::Kind::PLANET: return what == "p" ? nullptr : "type";
        case MapPlace::Kind::MARKET: return what == "m" ? nullptr : "type";
        case MapPlace::Kind::FIELD: return WhyNotMine(trip);
        default: return "type";
    }
}

MapOrders::Step MapOrders::Attack(Trip& trip) {
    if (const char* reason = WhyNotAttack(trip)) return GiveUp(trip, reason);
    const Maps::Target target = trip.World.FindTarget(trip.Values[0]);
    if (target.Place && target.Place->Is == MapPlace::Kind::FIELD) {
        trip.Out.Order = "mn," + std::string(trip.Values[0]);
        return Mine(trip);
    }
    if (trip.World.Approach(trip.Owner, trip.Out, target)) return Step::GOES_ON;
    if (target.Fleet && target.Fleet->Owner && trip.World.mBattles.OnAttack)
        // A computer player treats an attack on one of their fleets like an attack on their base.
        trip.World.mBattles.OnAttack(trip.Owner);
    if (!target.Place || target.Place->Is == MapPlace::Kind::BASE) trip.World.BeginFight(trip.Owner, trip.Out, target);
    else if (target.Place->Is == MapPlace::Kind::MARKET) trip.Out.IsStaying = true;
    else {
        trip.Out.Order = "wnp," + ToText(GateDestination(trip.Owner, target.Place->Leads));
        return Travel(trip);
    }
    return Step::GOES_ON;
}

// A fleet mines an ore field until its ships are full, and then flies home. The field can't be mined again for a while.
const char* MapOrders::WhyNotMine(Trip& trip) {
    const Maps::Target target = trip.World.FindTarget(trip.Values[0]);
    if (!target.Place || target.Place->Is != MapPlace::Kind::FIELD) return target.Map ? "type" : "away";
    if (trip.World.mCore.GetWorld().IsBeaten(std::string(trip.Values[0]))) return "away";
    return trip.World.CapacityOf(trip.Owner, trip.Out) <= LoadOf(trip.Out) ? "full" : WhyNotTo(trip, target.Map);
}

MapOrders::Step MapOrders::Mine(Trip& trip) {
    constexpr int64_t PORTION = 60'000, RESTS = 30 * PORTION;
    // In percent of the fleet's capacity: how much it mines each minute in a field of level 1, and how much more for
    // each further level.
    constexpr int MIN_SHARE = 10, SHARE_PER_LEVEL = 3;
    Voyage& out = trip.Out;
    // The field may be empty by now, or the fleet may have lost the ships with free space.
    if (const char* reason = WhyNotMine(trip))
        return std::string_view(reason) == "full" ? GoHome(trip) : GiveUp(trip, reason);
    const Maps::Target target = trip.World.FindTarget(trip.Values[0]);
    if (trip.World.Approach(trip.Owner, out, target)) return Step::GOES_ON;
    const int64_t now = Clock::UnixMilliseconds();
    const int share = MIN_SHARE + SHARE_PER_LEVEL * (LevelOfField(target.Number) - 1);
    if (std::exchange(out.IsDigging, true)) {
        const int capacity = trip.World.CapacityOf(trip.Owner, out), room = capacity - LoadOf(out),
                  dug = std::min(std::max(capacity * share / 100, 1), room);
        out.Cargo[target.Place->Type == "OreField" ? "Ore" : "Rads"] += dug;
        trip.World.TellLoad(trip.Owner, out);
        if (dug == room) {
            trip.World.MarkFieldEmpty(target, now + RESTS);
            return GoHome(trip);
        }
    }
    // The fleet gets the position of the field, so that clients see which fleet mines it.
    const Vector2 place = target.Place->PlaceAt(now);
    out.Course = {place, place, now, now + (trip.World.mCore.GetOptions().AreFlightsInstant ? 1 : PORTION)};
    return Step::GOES_ON;
}

// A fleet that guards or follows another one joins its battles. The player's own base can't be guarded from the map,
// since all fleets at home defend it.
const char* MapOrders::WhyNotGuard(Trip& trip) {
    const Maps::Target target = trip.World.FindTarget(trip.Values[0]);
    if (!target.Map || (target.Fleet && target.Fleet->Victor)) return "away";
    if (target.Other == &trip.Out || (target.Place && target.Place->Is != MapPlace::Kind::BASE)) return "type";
    return WhyNotTo(trip, target.Map);
}

MapOrders::Step MapOrders::Guard(Trip& trip) {
    constexpr int64_t RECHECK_DELAY = 3000;
    // The order may have become impossible, for instance because the guarded fleet has gone home.
    if (const char* reason = WhyNotGuard(trip))
        return GiveUp(trip, std::string_view(reason) == "away" ? "alone" : reason);
    const Maps::Target target = trip.World.FindTarget(trip.Values[0]);
    if (target.Owner == &trip.Owner && !target.Other) return GoHome(trip);
    if (trip.World.Approach(trip.Owner, trip.Out, target)) return Step::GOES_ON;
    const bool isFleet = target.Fleet || target.Other;
    trip.Out.IsStaying = !isFleet;
    if (isFleet) {
        trip.World.Halt(trip.Out);
        trip.Out.Course.End = Clock::UnixMilliseconds() + RECHECK_DELAY;
    }
    return Step::GOES_ON;
}

static int CountFleetsIn(const World& world, int battle) {
    int count = 0;
    for (const auto& player : world.Players())
        for (const Fight& fight : player->Base.Fights)
            if (fight.BattleId == battle)
                count += static_cast<int>(std::ranges::count(player->Base.Voyages, fight.Fleet, &Voyage::Battle));
    return count;
}

const char* MapOrders::WhyNotHelp(Trip& trip) {
    const Maps::Target target = trip.World.FindTarget(trip.Values[0]);
    if (!target.Other || !target.Other->Battle) return "away";
    const auto fight = std::ranges::find(target.Owner->Base.Fights, target.Other->Battle, &Fight::Fleet);
    const RunningBattle* battle = fight == target.Owner->Base.Fights.end()
        ? nullptr
        : trip.World.mBattles.Find(ToText(fight->BattleId));
    if (!battle || battle->Fight.HasEnded()) return "away";
    const ItemType* enemy = trip.World.mCore.GetDefinitions().Find(fight->Enemy);
    // Whether another player's battle has a helper already.
    const bool isTaken = target.Owner != &trip.Owner && battle->Fight.Fleets.size() > 2;
    if (!enemy || isTaken || CountFleetsIn(trip.World.mCore.GetWorld(), fight->BattleId) > enemy->Helpers)
        return "crowd";
    return WhyNotTo(trip, target.Map);
}

MapOrders::Step MapOrders::Help(Trip& trip) {
    // The battle may have ended while the fleet was on its way.
    if (const char* reason = WhyNotHelp(trip)) {
        trip.World.Refuse(trip.Owner, trip.Out.Fleet, reason);
        return Step::DONE;
    }
    const Maps::Target target = trip.World.FindTarget(trip.Values[0]);
    if (!trip.World.Approach(trip.Owner, trip.Out, target))
        trip.World.JoinFight(trip.Owner, trip.Out, *target.Owner, *target.Other);
    return Step::GOES_ON;
}

const char* MapOrders::WhyNotUndock(Trip& trip) { return trip.Out.IsStaying ? nullptr : "over"; }

}  // namespace qd::server
