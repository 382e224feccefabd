#include "LocalServer/Maps/MapOrders.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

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

const char* MapOrders::WhyNotTo(GivenOrder& order, int map) {
    if (!order.World.mPlan.Exists(map)) return "type";
    if (!order.World.mPlan.IsOpen(SectorOf(map), Clock::UnixMilliseconds())) return "closed";
    const BaseChange base(order.Owner.Base, order.World.mCore.GetDefinitions());
    if (base.BridgeLevel() < order.World.mPlan.BridgeFor(SectorOf(map))) return "bridge";
    return SectorOf(map) == SectorOf(order.Out.Map)
            || order.World.mPlan.NextSector(SectorOf(order.Out.Map), SectorOf(map))
        ? nullptr
        : "type";
}

const char* MapOrders::WhyNotMove(GivenOrder& order) {
    const int map = MapIn(order.Values, 2, order.Out.Map);
    if (const char* reason = WhyNotTo(order, map)) return reason;
    Vector2 to;
    const Vector2 size = order.World.mPlan.ExtentOf(map).Size;
    return ReadPlaceIn(order.Values, to) && to.x >= 0 && to.y >= 0 && to.x <= size.x && to.y <= size.y ? nullptr
                                                                                                       : "type";
}

const char* MapOrders::WhyNotChange(GivenOrder& order) { return WhyNotTo(order, MapIn(order.Values, 0, 0)); }

const char* MapOrders::WhyNotLeave(GivenOrder& order) { return IsSector(order.Out.Map) ? "type" : nullptr; }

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

MapOrders::Step MapOrders::GiveUp(GivenOrder& order, const char* reason) {
    order.World.Refuse(order.Owner, order.Out.Fleet, std::string_view(reason) == "away" ? "late" : reason);
    return Step::DONE;
}

MapOrders::Step MapOrders::Travel(GivenOrder& order) {
    const Goal goal = GoalOf(order.Owner, order.Out);
    if (goal.Map && SectorOf(goal.Map) != SectorOf(order.Out.Map)
        && !order.World.mPlan.IsOpen(SectorOf(goal.Map), Clock::UnixMilliseconds()))
        return GiveUp(order, "closed");
    if (order.Out.Order.starts_with('w') && goal.Map && order.World.Jump(order.Owner, order.Out, goal.Map, goal.To))
        return Step::GOES_ON;
    return order.World.Approach(order.Owner, order.Out, goal.Map, goal.To) ? Step::GOES_ON : Step::DONE;
}

MapOrders::Step MapOrders::GoHome(GivenOrder& order) {
    order.Out.Order = "rc";
    if (Travel(order) == Step::GOES_ON) return Step::GOES_ON;
    order.World.ComeHome(order.Owner, order.Out);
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
const char* MapOrders::WhyNotAttack(GivenOrder& order) {
    const Maps::Target target = order.World.FindTarget(order.Values[0]);
    const std::string_view what = order.Values.size() > 1 ? order.Values[1] : "f";
    if (const char* reason = target.Map ? WhyNotTo(order, target.Map) : "away") return reason;
    if (target.Owner) return target.Owner == &order.Owner ? "type" : "nopvp";
    // Somebody has beaten the fleet and taken its cargo.
    if (target.Fleet && target.Fleet->Victor) return what == "s" ? "taken" : "away";
    if (target.Fleet) return target.Fleet->IsFighting || what == "s" ? "away" : nullptr;
    switch (target.Object->Is) {
        case MapObject::Kind::BASE:
            if (order.World.mCore.GetWorld().IsBeaten(std::string(order.Values[0]))) return "safe";
            return IsFoughtOver(order.World.mCore.GetWorld(), target.Map, target.Number) ? "away" : nullptr;
        case MapObject::Kind::GATE: return what == "p" ? WhyNotTo(order, target.Object->Leads) : "type";
        case MapObject::Kind::PLANET: return what == "p" ? nullptr : "type";
        case MapObject::Kind::MARKET: return what == "m" ? nullptr : "type";
        case MapObject::Kind::FIELD: return WhyNotMine(order);
        default: return "type";
    }
}

MapOrders::Step MapOrders::Attack(GivenOrder& order) {
    const Maps::Target target = order.World.FindTarget(order.Values[0]);
    if (const char* reason = WhyNotAttack(order)) {
        // If another fleet of the player has arrived first and fights there already, this one flies to it and helps it.
        // Its order stays the same, so it attacks if the other one has lost by then.
        const auto fights = [&](const Voyage& other) {
            return other.Battle && other.Map == target.Map && other.Against == target.Number;
        };
        const auto first = std::ranges::find_if(order.Owner.Base.Voyages, fights);
        if (first == order.Owner.Base.Voyages.end()) return GiveUp(order, reason);
        const std::string leader = fmt::format("{}:{}", first->Map, NumberOf(order.Owner, *first));
        GivenOrder help{order.World, order.Owner, order.Out, {leader}};
        return WhyNotHelp(help) ? GiveUp(order, reason) : Help(help);
    }
    if (target.Object && target.Object->Is == MapObject::Kind::FIELD) {
        order.Out.Order = "mn," + std::string(order.Values[0]);
        return Mine(order);
    }
    if (order.World.Approach(order.Owner, order.Out, target)) return Step::GOES_ON;
    if (target.Fleet && target.Fleet->Owner && order.World.mBattles.OnAttack)
        // A computer player treats an attack on one of their fleets like an attack on their base.
        order.World.mBattles.OnAttack(order.Owner);
    if (!target.Object || target.Object->Is == MapObject::Kind::BASE)
        order.World.BeginFight(order.Owner, order.Out, target);
    else if (target.Object->Is == MapObject::Kind::MARKET) order.Out.IsStaying = true;
    else {
        order.Out.Order = "wnp," + ToText(GateDestination(order.Owner, target.Object->Leads));
        return Travel(order);
    }
    return Step::GOES_ON;
}

// A fleet mines an ore field until its ships are full, and then flies home. The field can't be mined again for a while.
const char* MapOrders::WhyNotMine(GivenOrder& order) {
    const Maps::Target target = order.World.FindTarget(order.Values[0]);
    if (!target.Object || target.Object->Is != MapObject::Kind::FIELD) return target.Map ? "type" : "away";
    if (order.World.mCore.GetWorld().IsBeaten(std::string(order.Values[0]))) return "away";
    return order.World.CapacityOf(order.Owner, order.Out) <= LoadOf(order.Out) ? "full" : WhyNotTo(order, target.Map);
}

MapOrders::Step MapOrders::Mine(GivenOrder& order) {
    constexpr int64_t PORTION = 60'000, RESTS = 30 * PORTION;
    // In percent of the fleet's capacity: how much it mines each minute in a field of level 1, and how much more for
    // each further level.
    constexpr int MIN_SHARE = 10, SHARE_PER_LEVEL = 3;
    Voyage& out = order.Out;
    // Another fleet may have emptied the field, or the fleet may have lost the ships with free space.
    if (const char* reason = WhyNotMine(order))
        return out.IsDigging || std::string_view(reason) == "full" ? GoHome(order) : GiveUp(order, reason);
    const Maps::Target target = order.World.FindTarget(order.Values[0]);
    if (order.World.Approach(order.Owner, out, target)) return Step::GOES_ON;
    const int64_t now = Clock::UnixMilliseconds();
    const int share = MIN_SHARE + SHARE_PER_LEVEL * (LevelOfField(target.Number) - 1);
    if (std::exchange(out.IsDigging, true)) {
        const int capacity = order.World.CapacityOf(order.Owner, out), room = capacity - LoadOf(out),
                  dug = std::min(std::max(capacity * share / 100, 1), room);
        out.Cargo[target.Object->Type == "OreField" ? "Ore" : "Rads"] += dug;
        order.World.TellLoad(order.Owner, out);
        if (dug == room) {
            order.World.MarkFieldEmpty(target, now + RESTS);
            return GoHome(order);
        }
    }
    // The fleet gets the position of the field, so that clients see which fleet mines it.
    const Vector2 place = target.Object->PlaceAt(now);
    const int64_t begin = out.Course.End;
    out.Course = {place, place, begin, begin + (order.World.mCore.GetOptions().AreFlightsInstant ? 1 : PORTION)};
    return Step::GOES_ON;
}

// A fleet that guards or follows another one joins its battles. The player's own base can't be guarded from the map,
// since all fleets at home defend it.
const char* MapOrders::WhyNotGuard(GivenOrder& order) {
    const Maps::Target target = order.World.FindTarget(order.Values[0]);
    if (!target.Map || (target.Fleet && target.Fleet->Victor)) return "away";
    if (target.Other == &order.Out || (target.Object && target.Object->Is != MapObject::Kind::BASE)) return "type";
    return WhyNotTo(order, target.Map);
}

MapOrders::Step MapOrders::Guard(GivenOrder& order) {
    constexpr int64_t RECHECK_DELAY = 3000;
    // The order may have become impossible, for instance because the guarded fleet has gone home.
    if (const char* reason = WhyNotGuard(order))
        return GiveUp(order, std::string_view(reason) == "away" ? "alone" : reason);
    const Maps::Target target = order.World.FindTarget(order.Values[0]);
    if (target.Owner == &order.Owner && !target.Other) return GoHome(order);
    if (order.World.Approach(order.Owner, order.Out, target)) return Step::GOES_ON;
    const bool isFleet = target.Fleet || target.Other;
    order.Out.IsStaying = !isFleet;
    if (isFleet) {
        order.World.Halt(order.Out);
        order.Out.Course.End = Clock::UnixMilliseconds() + RECHECK_DELAY;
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

const char* MapOrders::WhyNotHelp(GivenOrder& order) {
    const Maps::Target target = order.World.FindTarget(order.Values[0]);
    if (!target.Other || !target.Other->Battle) return "away";
    const auto fight = std::ranges::find(target.Owner->Base.Fights, target.Other->Battle, &Fight::Fleet);
    const RunningBattle* battle = fight == target.Owner->Base.Fights.end()
        ? nullptr
        : order.World.mBattles.Find(ToText(fight->BattleId));
    if (!battle || battle->Fight.HasEnded()) return "away";
    const ItemType* enemy = order.World.mCore.GetDefinitions().Find(fight->Enemy);
    // Whether another player's battle has a helper already.
    const bool isTaken = target.Owner != &order.Owner && battle->Fight.Fleets.size() > 2;
    if (!enemy || isTaken || CountFleetsIn(order.World.mCore.GetWorld(), fight->BattleId) > enemy->Helpers)
        return "crowd";
    return WhyNotTo(order, target.Map);
}

MapOrders::Step MapOrders::Help(GivenOrder& order) {
    // The battle may have ended while the fleet was on its way.
    if (const char* reason = WhyNotHelp(order)) return GiveUp(order, reason);
    const Maps::Target target = order.World.FindTarget(order.Values[0]);
    if (!order.World.Approach(order.Owner, order.Out, target))
        order.World.JoinFight(order.Owner, order.Out, *target.Owner, *target.Other);
    return Step::GOES_ON;
}

const char* MapOrders::WhyNotUndock(GivenOrder& order) { return order.Out.IsStaying ? nullptr : "over"; }

}  // namespace qd::server
