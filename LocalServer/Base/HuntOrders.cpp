// A hunt: while its sector is open, victories earn points, and points reach prizes. The player takes them until the
// next hunt begins, and can exchange in the end what lies above the last one.
#include "LocalServer/Fights/Fights.h"
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Base/EventLines.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

constexpr int ORE_A_POINT = 1;

int PointsOf(const BaseObject& hunt) { return NumberIn(hunt.Values, "points"); }

bool IsTaken(const BaseObject& hunt, size_t prize) {
    return NumberIn(hunt.Values, fmt::format("prizes.{}.claimed", prize)) > 0;
}

// Prizes are numbered from 1 on, the cheapest first.
void DescribePrizes(const Hunt& rules, BaseObject& hunt) {
    std::string targets;
    for (const auto& [enemy, points] : rules.Points) (targets += targets.empty() ? "" : ";") += enemy;
    hunt.Values = {{"points", 0}, {"targetSector", rules.Sector}, {"targetList", Value(targets)},
        {"eventNotifType", "persistent"}};
    for (size_t i = 0; i < rules.Prizes.size(); ++i) {
        const auto& [prize, price] = rules.Prizes[i];
        const std::string key = fmt::format("prizeData.{}.", i + 1);
        const int place = static_cast<int>(i) + 1;
        for (const std::string_view order : {"index", "order", "sortOrder"})
            hunt.Values.emplace_back(key + std::string(order), place);
        hunt.Values.emplace_back(key + "cost", price);
        hunt.Values.emplace_back(key + "maxClaim", 1);
        hunt.Values.emplace_back(key + "numPerClaim", 1);
        hunt.Values.emplace_back(key + "instanceType", Value(">!/objects." + prize));
    }
}

int LeftOver(const Hunt& rules, int points) {
    int left = points;
    for (const auto& [prize, price] : rules.Prizes)
        if (price <= points) left = points - price;
    return left;
}

// What follows from the points, as far as it is new.
void FollowPoints(BaseChange& base, BaseObject& hunt) {
    const Hunt& rules = base.Known.GetHunt();
    const int left = Clock::UnixMilliseconds() >= base.Base.Hunted.End ? LeftOver(rules, PointsOf(hunt)) : 0;
    int waiting = 0;
    for (size_t i = 0; i < rules.Prizes.size(); ++i)
        waiting |= rules.Prizes[i].second <= PointsOf(hunt) && !IsTaken(hunt, i + 1);
    for (const auto& [key, value] :
        {std::pair("hasClaimable", waiting), {"canConvert", left > 0}, {"refund.Ore.cost", left * ORE_A_POINT}})
        if (NumberIn(hunt.Values, key) != value) base.Set(hunt, key, value);
}

std::string PrizeList(const Hunt& rules) {
    std::string list;
    for (size_t i = 1; i <= rules.Prizes.size(); ++i) (list += list.empty() ? "" : ";") += ToText(i);
    return list;
}

const char* ListHuntPrizes(BaseChange& base, BaseObject& hunt, const Words&) {
    base.Tell('v', hunt.Id, "lpe", PrizeList(base.Known.GetHunt()));
    base.Tell('v', hunt.Id, "lp");
    return nullptr;
}

const char* TakePrize(BaseChange& base, BaseObject& hunt, const Words& values) {
    const auto& prizes = base.Known.GetHunt().Prizes;
    size_t prize = 0;
    if (!FromText(values[0], prize) || prize < 1 || prize > prizes.size()) return "unknown";
    if (IsTaken(hunt, prize)) return "over";
    // A prize waits for the one before it, unless the player has that already.
    const bool isOpen = prize == 1 || IsTaken(hunt, prize - 1) || base.Have(prizes[prize - 2].first) > 0;
    if (prizes[prize - 1].second > PointsOf(hunt) || !isOpen) return "need";
    base.Set(hunt, fmt::format("prizes.{}.claimed", prize), 1);
    GivePrize(base, prizes[prize - 1].first, 1);
    FollowPoints(base, hunt);
    return nullptr;
}

// The client asks what it brings (0), does it (1), and does it although the storage has no room for all (2).
const char* Exchange(BaseChange& base, BaseObject& hunt, const Words& values) {
    const int left = NumberIn(hunt.Values, "canConvert") ? LeftOver(base.Known.GetHunt(), PointsOf(hunt)) : 0;
    if (left == 0) return "over";
    if (values[0] == "0") {
        base.Tell('v', hunt.Id, "er", left);
        return nullptr;
    }
    if (values[0] == "1" && left * ORE_A_POINT > base.Room("Ore")) {
        base.Tell('v', hunt.Id, "es");
        return nullptr;
    }
    if (values[0] != "1" && values[0] != "2") return "unknown";
    base.Set(hunt, "points", PointsOf(hunt) - left);
    base.Refund("Ore", left * ORE_A_POINT);
    FollowPoints(base, hunt);
    return nullptr;
}

const char* SeeHunt(BaseChange& base, BaseObject& hunt, const Words&) { return base.Set(hunt, "read", 1), nullptr; }

constexpr std::string_view POINTS_EVENT = "DestroyCargoEvent";
constexpr Order HUNT_ORDERS[] = {{POINTS_EVENT, "lp", 0, &ListHuntPrizes}, {POINTS_EVENT, "cz", 2, &TakePrize},
    {POINTS_EVENT, "cp", 1, &Exchange}, {POINTS_EVENT, "re", 0, &SeeHunt}};

}  // namespace

const Rulebook HUNT_RULES{HUNT_ORDERS, {}};

std::string HuntLines(const BaseChange& base) {
    const BaseObject* hunt = base.Base.Find(base.Known.GetHunt().Event);
    std::string lines;
    if (!hunt) return lines;
    for (const auto& [enemy, points] : base.Known.GetHunt().Points) AppendValueLine(lines, enemy, "eventpoint", points);
    AppendLine(lines, 'v', hunt->Id, "lpe", PrizeList(base.Known.GetHunt()));
    const HuntTime& time = base.Base.Hunted;
    AppendEventTimes(lines, *hunt, "HUNT", {.Begin = time.Begin, .End = time.End, .Closes = time.Closes});
    return lines;
}

// Prizes that were reached and not taken come with the end.
void FollowHunt(BaseChange& base, const HuntTime& open) {
    const Hunt& rules = base.Known.GetHunt();
    BaseObject* hunt = base.Base.Find(rules.Event);
    const bool isNew = open.Begin && open.Begin != base.Base.Hunted.Begin;
    if (hunt && (isNew || Clock::UnixMilliseconds() >= base.Base.Hunted.Closes)) {
        for (size_t i = 0; i < rules.Prizes.size(); ++i)
            if (rules.Prizes[i].second <= PointsOf(*hunt) && !IsTaken(*hunt, i + 1))
                GivePrize(base, rules.Prizes[i].first, 1);
        base.Tell('v', hunt->Id, "d");
        base.Remove(hunt->Id);
        hunt = nullptr;
    }
    if (isNew) base.Base.Hunted = open;
    if (!hunt && open.Begin && base.BridgeLevel() >= rules.Bridge) {
        hunt = &base.Make(rules.Event);
        DescribePrizes(rules, *hunt);
        AppendObject(base.Lines, *hunt);
        base.Lines += HuntLines(base);
    }
    if (hunt) FollowPoints(base, *hunt);
}

void EarnPoints(BaseChange& base, std::string_view enemy, std::string_view battleId) {
    const Hunt& rules = base.Known.GetHunt();
    BaseObject* hunt = base.Base.Find(rules.Event);
    const auto points = rules.Points.find(enemy);
    if (!hunt || points == rules.Points.end() || Clock::UnixMilliseconds() >= base.Base.Hunted.End) return;
    base.Set(*hunt, "points", PointsOf(*hunt) + points->second);
    base.Tell("pg", battleId, points->second, hunt->Id);
    FollowPoints(base, *hunt);
}

}  // namespace qd::server
