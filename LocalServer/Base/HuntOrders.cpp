// A hunt is an event in a sector that is open for some time. Victories there earn points, and the player can claim
// prizes for points until the next hunt begins. After a hunt, points above the last prize can be exchanged for ore.
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Base/EventLines.h"
#include "LocalServer/Base/Hunt.h"
#include "LocalServer/Base/PointPrizes.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

constexpr int ORE_A_POINT = 1;

int PointsOf(const BaseObject& hunt) { return NumberIn(hunt.Values, "points"); }

PointPrizes PrizesOf(const Hunt& rules) {
    PointPrizes prizes;
    for (const auto& [prize, price] : rules.Prizes) prizes.All.push_back({.Type = prize, .Price = price});
    return prizes;
}

bool IsBridgeHighEnough(const BaseChange& base) { return base.BridgeLevel() > base.Known.GetHunt().Bridge; }

// The sector to which the client sends the player for the hunt. It is 0 while the level of the player's bridge (the
// main building) is too low.
int SectorFor(const BaseChange& base) { return IsBridgeHighEnough(base) ? base.Known.GetHunt().Sector : 0; }

// The enemies that the player can meet in a hunt. They depend on the level of the player's bridge, the main building.
std::string TargetsFor(const BaseChange& base) {
    const Hunt& rules = base.Known.GetHunt();
    std::string targets;
    for (const auto& [enemy, points] : rules.Points)
        if (base.Known.BridgeOf(enemy) <= base.BridgeLevel()
            || (IsBridgeHighEnough(base) && enemy == base.Known.GetUnrest().Leader))
            (targets += targets.empty() ? "" : ";") += enemy;
    return targets;
}

void DescribeHunt(const BaseChange& base, BaseObject& hunt) {
    const Hunt& rules = base.Known.GetHunt();
    PrizesOf(rules).Describe(hunt);
    hunt.Values.emplace_back("targetSector", SectorFor(base));
    hunt.Values.emplace_back("targetList", Value(TargetsFor(base)));
    hunt.Values.emplace_back("linkBaseEncounter", Value("NEST"));
}

int LeftOver(const Hunt& rules, int points) {
    int left = points;
    for (const auto& [prize, price] : rules.Prizes)
        if (price <= points) left = points - price;
    return left;
}

void UpdateHuntPoints(BaseChange& base, BaseObject& hunt) {
    const Hunt& rules = base.Known.GetHunt();
    const int left = Clock::UnixMilliseconds() >= base.Base.LastHunt.End ? LeftOver(rules, PointsOf(hunt)) : 0;
    const int waiting = PrizesOf(rules).HasWaiting(hunt);
    for (const auto& [key, value] :
        {std::pair("hasClaimable", waiting), {"canConvert", left > 0}, {"refund.Ore.cost", left * ORE_A_POINT}})
        if (NumberIn(hunt.Values, key) != value) base.Set(hunt, key, value);
}

// Clients treat several events as hunts, but only one follows the rules in this file.
bool IsHunt(const BaseChange& base, const BaseObject& event) { return event.Type == base.Known.GetHunt().Event; }

const char* ListHuntPrizes(BaseChange& base, BaseObject& hunt, const Words&) {
    return IsHunt(base, hunt) ? PrizesOf(base.Known.GetHunt()).List(base, hunt) : "unknown";
}

const char* TakePrize(BaseChange& base, BaseObject& hunt, const Words& values) {
    if (!IsHunt(base, hunt)) return "unknown";
    const char* refused = PrizesOf(base.Known.GetHunt()).Take(base, hunt, values);
    if (!refused) UpdateHuntPoints(base, hunt);
    return refused;
}

// Exchanges the points that are left over after the last prize for ore. The first value of the order is "0" to ask how
// many points are left, "1" to exchange them, and "2" to do so even if the ore doesn't fit into the storage.
const char* Exchange(BaseChange& base, BaseObject& hunt, const Words& values) {
    const int left = NumberIn(hunt.Values, "canConvert") ? LeftOver(base.Known.GetHunt(), PointsOf(hunt)) : 0;
    if (left == 0 || !IsHunt(base, hunt)) return "over";
    if (values[0] == "0") {
        base.Tell('v', hunt.Id, "er", left);
        return nullptr;
    }
    if (values[0] == "1" && left * ORE_A_POINT > base.FreeStorage("Ore")) {
        base.Tell('v', hunt.Id, "es");
        return nullptr;
    }
    if (values[0] != "1" && values[0] != "2") return "unknown";
    base.Set(hunt, "points", PointsOf(hunt) - left);
    base.Refund("Ore", left * ORE_A_POINT);
    UpdateHuntPoints(base, hunt);
    return nullptr;
}

const char* SeeHunt(BaseChange& base, BaseObject& hunt, const Words&) {
    base.Set(hunt, "read", 1);
    return nullptr;
}

constexpr std::string_view POINTS_EVENT = "DestroyCargoEvent";
constexpr OrderHandler HUNT_ORDERS[] = {{POINTS_EVENT, "lp", 0, &ListHuntPrizes}, {POINTS_EVENT, "cz", 2, &TakePrize},
    {POINTS_EVENT, "cp", 1, &Exchange}, {POINTS_EVENT, "re", 0, &SeeHunt}};

}  // namespace

const HandlerTables HUNT_HANDLERS{HUNT_ORDERS, {}};

// This event only tells clients in which sector they find the fleets of the hunt. It is hidden in their lists of
// events.
static constexpr std::string_view NEST = "EVT_NEST", NEST_CATEGORY = "NEST";

static void AppendNest(std::string& lines, const BaseChange& base) {
    const BaseObject* nest = base.Base.Find(NEST);
    if (!nest) return;
    const HuntTime& time = base.Base.LastHunt;
    if (const int sector = SectorFor(base)) AppendLine(lines, 'v', nest->Id, "nrs", sector);
    AppendEventTimes(lines, *nest, NEST_CATEGORY, {.Begin = time.Begin, .End = time.End, .Closes = time.End});
    for (const std::string_view key : {"hideInSad", "hideNotification"})
        AppendValueLine(lines, ToText(nest->Id), key, 1);
}

// Appends how many points each enemy brings, or 0 once the hunt is over.
static void AppendPoints(std::string& lines, const BaseChange& base) {
    const bool isOn = Clock::UnixMilliseconds() < base.Base.LastHunt.End;
    for (const auto& [enemy, points] : base.Known.GetHunt().Points)
        AppendValueLine(lines, enemy, "eventpoint", isOn ? points : 0);
}

std::string HuntLines(const BaseChange& base) {
    const BaseObject* hunt = base.Base.Find(base.Known.GetHunt().Event);
    std::string lines;
    if (!hunt) return lines;
    AppendPoints(lines, base);
    lines += PrizesOf(base.Known.GetHunt()).ListLine(*hunt);
    const HuntTime& time = base.Base.LastHunt;
    AppendNest(lines, base);
    AppendEventTimes(lines, *hunt, "HUNT", {.Begin = time.Begin, .End = time.End, .Closes = time.Closes});
    return lines;
}

// Begins the hunt `open` if it is new. Before that, the previous hunt is removed, and the player gets its prizes that
// were reached but not claimed.
void UpdateHunt(BaseChange& base, const HuntTime& open) {
    const Hunt& rules = base.Known.GetHunt();
    BaseObject* hunt = base.Base.Find(rules.Event);
    const bool isNew = open.Begin && open.Begin != base.Base.LastHunt.Begin;
    if (hunt && (isNew || Clock::UnixMilliseconds() >= base.Base.LastHunt.Closes)) {
        PrizesOf(rules).GiveMissed(base, *hunt);
        if (const int ore = std::min(LeftOver(rules, PointsOf(*hunt)) * ORE_A_POINT, base.FreeStorage("Ore")); ore > 0)
            GivePrize(base, "Ore", ore);
        base.Tell('v', hunt->Id, "d");
        base.Remove(hunt->Id);
        hunt = nullptr;
    }
    const BaseObject* nest = base.Base.Find(NEST);
    if (nest && (isNew || Clock::UnixMilliseconds() >= base.Base.LastHunt.End)) {
        base.Tell('v', nest->Id, "d");
        base.Remove(nest->Id);
        AppendPoints(base.Lines, base);
    }
    if (isNew) base.Base.LastHunt = open;
    if (!hunt && open.Begin && base.BridgeLevel() >= rules.Bridge) {
        AppendObject(base.Lines, base.Make(NEST));
        hunt = &base.Make(rules.Event);
        DescribeHunt(base, *hunt);
        AppendObject(base.Lines, *hunt);
        base.Lines += HuntLines(base);
    }
    if (!hunt) return;
    if (const std::string targets = TargetsFor(base); TextIn(hunt->Values, "targetList") != targets)
        base.Set(*hunt, "targetList", Value(targets));
    if (const int sector = SectorFor(base); NumberIn(hunt->Values, "targetSector") != sector) {
        base.Set(*hunt, "targetSector", sector);
        if (const BaseObject* den = base.Base.Find(NEST)) base.Tell('v', den->Id, "nrs", sector);
    }
    UpdateHuntPoints(base, *hunt);
}

// A hunt lasts as long as its sector is open. Its prizes can be claimed until the sector opens again.
void UpdateHunt(BaseChange& base, const MapPlan& plan) {
    const int sector = base.Known.GetHunt().Sector;
    const SectorPhase phase = plan.PhaseOf(sector, Clock::UnixMilliseconds());
    const bool isOpen = phase.Is == SectorPhase::Kind::OPEN;
    UpdateHunt(base, isOpen ? HuntTime{phase.Begin, phase.End, plan.OpensAt(sector, phase.End)} : HuntTime());
}

void EarnPoints(BaseChange& base, std::string_view enemy, std::string_view battleId) {
    const Hunt& rules = base.Known.GetHunt();
    BaseObject* hunt = base.Base.Find(rules.Event);
    const auto points = rules.Points.find(enemy);
    if (!hunt || points == rules.Points.end() || Clock::UnixMilliseconds() >= base.Base.LastHunt.End) return;
    base.Set(*hunt, "points", PointsOf(*hunt) + points->second);
    base.Tell("pg", battleId, points->second, hunt->Id);
    UpdateHuntPoints(base, *hunt);
}

}  // namespace qd::server
