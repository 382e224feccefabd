#include "LocalServer/Events/Wars.h"
#include "LocalServer/Base/PointPrizes.h"
#include "LocalServer/Events/Leaderboards.h"
#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/Social/Community.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

constexpr std::string_view BOARDS[] = {"p", "a"};
constexpr int64_t COUNTING = 20'000;  // milliseconds from the end until the final ranks are known

std::string PrizeId(size_t tier, size_t prize) { return fmt::format("LAMP{}_{}", tier + 1, prize + 1); }

}  // namespace

void Wars::Load() {
    if (!mTiers.empty()) return;
    const Json calendar = mCommunity.Read("Calendar");
    const Json& war = calendar.at("war");
    mEvent = war.at("event").get<std::string>();
    mBridge = war.at("bridge").get<int>();
    mDeclared = war.at("declaredHours").get<int>() * Calendar::HOUR;
    for (const Json& one : war.at("tiers")) {
        Tier tier{.Opens = one.at("opens").get<int>()};
        for (const Json& prize : one.at("prizes"))
            tier.Prizes.push_back({prize.at(0).get<std::string>(), prize.at(1).get<int>(), prize.at(2).get<int>(),
                prize.at(3).get<int>()});
        mTiers.push_back(std::move(tier));
    }
    mPlaces.Load(war.at("boards"));
}

EventDates Wars::DatesAt(int64_t now) const {
    EventTime war = mCommunity.GetCalendar().Latest("war", now);
    if (!war.IsOpen(now)) war = mCommunity.GetCalendar().Next("war", now);
    if (war.Begin == 0 || now < war.Begin - mDeclared) return {};
    return {.Begin = war.Begin, .End = war.End, .Closes = war.Closes, .Results = war.End + COUNTING};
}

// ---- Its object ----

void Wars::Describe(BaseObject& war, const EventDates& dates) const {
    war.Values = {{"schId", dates.Number()}, {"textTheme", Value("AW_TXT_TOLL")},
        {"alliLeaderboardPoints", Value("shards")}, {"lbEarlyView", 1}, {"eventNotifType", Value("persistent")},
        {"spent", 0}, {"points", 0}};
    const auto set = [&](const std::string& key, const Value& value) { war.Values.emplace_back(key, value); };
    for (size_t i = 0; i < mTiers.size(); ++i) {
        const std::string tier = fmt::format("tiers.{}.", i + 1);
        set(tier + "name", Value(fmt::format("AW_TIER_LAMP_{}", i + 1)));
        set(tier + "level", static_cast<int>(i) + 1);
        set(tier + "cost", mTiers[i].Opens);
        set(tier + "locked", 1);
        for (size_t j = 0; j < mTiers[i].Prizes.size(); ++j) {
            const Prize& prize = mTiers[i].Prizes[j];
            const std::string key = fmt::format("{}prizes.{}.", tier, j);
            set(key + "id", Value(PrizeId(i, j)));
            set(key + "type", Value(prize.Type));
            for (const auto& [name, value] : {std::pair("order", static_cast<int>(j)), {"cost", prize.Cost},
                     {"maxClaim", prize.Most}, {"numPerClaim", prize.PerClaim}, {"claimed", 0}, {"claimable", 1}})
                set(key + name, value);
        }
    }
    mPlaces.Describe(war);
}

void Wars::Update(Player& player, BaseChange& base, int64_t now) {
    const EventDates dates = DatesAt(now);
    BaseObject* war = FindWar(player);
    if (war && NumberIn(war->Values, "schId") != dates.Number()) {
        GiveMissed(player, base, *war);
        base.Tell('v', war->Id, "d");
        base.Remove(war->Id);
        war = nullptr;
    }
    const bool isAsked = player.Social.Alliance != 0 && base.BridgeLevel() >= mBridge;
    if (!war && dates.Begin && isAsked) {
        war = &base.Make(mEvent);
        Describe(*war, dates);
        AppendObject(base.Lines, *war);
        TellPoints(player, base, *war, now);
        AppendEventTimes(base.Lines, *war, "WAR", dates);
    } else if (war) TellPoints(player, base, *war, now);
}

// Sends the points of both sides and of the player. Before a war begins, sends zeros, since `AllianceScores` still has
// the points of the last war.
void Wars::TellPoints(Player& player, BaseChange& base, BaseObject& war, int64_t now) const {
    const AllianceScores& scores = mCommunity.GetAllianceScores();
    const bool hasBegun = now >= DatesAt(now).Begin;
    const int side = hasBegun ? scores.AllianceFoughtFor(player, "war", now) : player.Social.Alliance;
    const auto [ours, theirs] = hasBegun ? scores.WarPoints(side, now) : std::pair(0, 0);
    const int brought = hasBegun ? scores.PointsOf(player, "war", now) : 0;
    for (const auto& [key, alliance] : {std::pair("allianceName", side), {"enemyName", scores.Enemy()}}) {
        const AllianceRecord* known = mCommunity.Get<Alliances>().Find(alliance);
        const std::string name = known ? PlainName(known->Name) : "";
        if (TextIn(war.Values, key) != name) base.Set(war, key, Value(name));
    }
    if (TextIn(war.Values, "alliId") != ToText(side)) base.Set(war, "alliId", Value(ToText(side)));
    SetIfNew(base, war, "allianceShards", ours);
    SetIfNew(base, war, "enemyShards", theirs);
    if (brought > 0 && NumberIn(war.Values, "brought") == 0) TellLock(player, base, war);
    SetIfNew(base, war, "brought", brought);
    SetIfNew(base, war, "points", brought - NumberIn(war.Values, "spent"));
    const bool isLeft = scores.SideOf(player, "war", now) == 0 && mCommunity.GetCalendar().Latest("war", now).IsOn(now);
    SetIfNew(base, war, "isLeft", isLeft);
    SetIfNew(base, war, "fightsLeft", isLeft ? 0 : scores.FightsLeft(player));
    for (size_t i = 0; i < mTiers.size(); ++i)
        SetIfNew(base, war, fmt::format("tiers.{}.locked", i + 1), ours < mTiers[i].Opens);
    for (const std::string_view board : BOARDS)
        mPlaces.UpdatePlace(
            base, war, board, brought > 0 ? mCommunity.Get<Leaderboards>().WarPlaceOf(player, board, now) : 0);
    UpdateClaimable(base, war);
}

// Tells players who have fought for their alliance that they can't leave it before the war ends.
void Wars::TellLock(const Player& player, BaseChange& base, const BaseObject& war) const {
    if (mCommunity.Get<Alliances>().IsLocked(player)) base.Tell('v', war.Id, "lat", 0);
}

void Wars::UpdateClaimable(BaseChange& base, BaseObject& war) const {
    bool hasClaimable = mPlaces.HasWaiting(war);
    const int points = NumberIn(war.Values, "points");
    for (size_t i = 0; i < mTiers.size(); ++i)
        for (size_t j = 0; j < mTiers[i].Prizes.size(); ++j) {
            const std::string tier = fmt::format("tiers.{}.", i + 1);
            const int claimed = NumberIn(war.Values, fmt::format("{}prizes.{}.claimed", tier, j));
            const Prize& prize = mTiers[i].Prizes[j];
            const bool isOpen = NumberIn(war.Values, tier + "locked") == 0;
            hasClaimable |= isOpen && claimed < prize.Most && prize.Cost <= points;
        }
    SetIfNew(base, war, "hasClaimable", hasClaimable);
}

void Wars::TellPoints(Player& player) {
    BaseObject* war = mEvent.empty() ? nullptr : FindWar(player);
    if (!war) return;
    BaseChange base = mCommunity.Change(player);
    TellPoints(player, base, *war, Clock::UnixMilliseconds());
    mCommunity.TellBase(player, base);
}

// Sends the final places and unlocks their prizes for players who have fought.
void Wars::TellResults(const Player& player, BaseChange& base, BaseObject& war, int64_t now) const {
    // The dates of the last war. `DatesAt` may already return those of the next one.
    const EventTime last = mCommunity.GetCalendar().Latest("war", now);
    if (NumberIn(war.Values, "schId") != EventDates{.Begin = last.Begin}.Number() || now < last.End + COUNTING) return;
    const AllianceScores& scores = mCommunity.GetAllianceScores();
    const bool hasFought = scores.PointsOf(player, "war", now) > 0;
    for (const std::string_view board : BOARDS)
        mPlaces.TellPlace(base, war, board, mCommunity.Get<Leaderboards>().WarPlaceOf(player, board, now), hasFought);
    UpdateClaimable(base, war);
    base.Tell('v', war.Id, "frl");
}

// ---- Prizes ----

// "czwm,LEVEL,PRIZE,COUNT" buys a prize.
const char* Wars::TakeTierPrize(BaseChange& base, BaseObject& war, const Words& words) const {
    size_t level = 0, prize = 0;
    int count = 0;
    if (!FromText(words[1], level) || !FromText(words[3], count)) return "unknown";
    if (level < 1 || level > mTiers.size() || count < 1) return "unknown";
    const size_t prizes = mTiers[level - 1].Prizes.size();
    const auto idOf = [&](size_t key) { return TextIn(war.Values, fmt::format("tiers.{}.prizes.{}.id", level, key)); };
    while (prize < prizes && idOf(prize) != words[2]) ++prize;
    if (prize == prizes) return "unknown";
    const Prize& wanted = mTiers[level - 1].Prizes[prize];
    const std::string claimed = fmt::format("tiers.{}.prizes.{}.claimed", level, prize);
    const int points = NumberIn(war.Values, "points"), before = NumberIn(war.Values, claimed);
    if (count > wanted.Most - before) return "over";
    if (NumberIn(war.Values, fmt::format("tiers.{}.locked", level)) || count * wanted.Cost > points) return "need";
    base.Set(war, "spent", NumberIn(war.Values, "spent") + count * wanted.Cost);
    base.Set(war, "points", points - count * wanted.Cost);
    base.Set(war, claimed, before + count);
    GivePrize(base, wanted.Type, count * wanted.PerClaim);
    UpdateClaimable(base, war);
    return nullptr;
}

// Gives the prizes of a war that is over to a player who was away. The best prizes are bought first.
void Wars::GiveMissed(Player& player, BaseChange& base, BaseObject& war) const {
    const EventTime time = mCommunity.GetCalendar().BegunIn(NumberIn(war.Values, "schId"), "war");
    if (time.Begin) {
        TellPoints(player, base, war, time.Closes - 1);
        TellResults(player, base, war, time.Closes - 1);
    }
    mPlaces.GiveAll(base, war);
    for (size_t tier = mTiers.size(); tier-- > 0;)
        for (size_t prize = 0; prize < mTiers[tier].Prizes.size(); ++prize) {
            int count = mTiers[tier].Prizes[prize].Most;  // as many at once as the points allow, for a single notice
            while (
                count > 0 && TakeTierPrize(base, war, {"czwm", ToText(tier + 1), PrizeId(tier, prize), ToText(count)}))
                --count;
        }
}

const char* Wars::Claim(BaseChange& base, BaseObject& war, const Words& words) const {
    if (!mPlaces.Knows(words[1])) return TakeTierPrize(base, war, words);
    const char* refusal = mPlaces.Claim(base, war, words[1], words[2]);
    return UpdateClaimable(base, war), refusal;
}

// ---- Orders ----

const char* Wars::HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) {
    if (mEvent.empty() || object.Type != mEvent) return NOT_HANDLED;
    const int64_t now = Clock::UnixMilliseconds();
    const std::string_view order = words[0];
    if (order == "czwm" && words.size() == 4) return Claim(base, object, words);
    if (order == "lp") return base.Tell('v', object.Id, "tds"), nullptr;
    if (order == "lgp" && words.size() == 2) return mPlaces.List(base, object, words[1]);
    if (order == "usp" || order == "uap" || order == "uas" || order == "uao")
        return TellPoints(player, base, object, now), nullptr;
    if (order == "ur") return TellResults(player, base, object, now), nullptr;
    if (order == "re") return base.Set(object, "read", 1), nullptr;
    return NOT_HANDLED;
}

// ---- What happens ----

void Wars::OnConnected(Player& player) {
    if (!mCommunity.HasNeighbours()) return;
    Load();
    const int64_t now = Clock::UnixMilliseconds();
    BaseChange base = mCommunity.Change(player);
    const bool wasThere = FindWar(player) != nullptr;
    Update(player, base, now);
    const BaseObject* war = FindWar(player);
    if (war && wasThere) {
        AppendEventTimes(base.Lines, *war, "WAR", DatesAt(now));
        TellLock(player, base, *war);
    }
    mCommunity.TellBase(player, base);
}

// Sends how many points a fight has brought for the war. If it has brought none, sends the reason.
void Wars::OnPlayerAction(Player& player, const PlayerAction& action) {
    BaseObject* war = mEvent.empty() ? nullptr : FindWar(player);
    const int64_t now = Clock::UnixMilliseconds();
    const bool isOn = mCommunity.GetCalendar().Latest("war", now).IsOn(now);
    const AllianceScores& scores = mCommunity.GetAllianceScores();
    if (!war || !isOn || !action.Captain || mCommunity.AllianceOf(action.Captain) != scores.Enemy()) return;
    constexpr int OTHER_ALLIANCE = 1, NO_MORE_FIGHTS = 4;
    const int before = NumberIn(war->Values, "brought");
    BaseChange base = mCommunity.Change(player);
    TellPoints(player, base, *war, now);
    const int points = NumberIn(war->Values, "brought") - before;
    if (points > 0) base.Tell('v', war->Id, "cwp", action.Battle, points);
    else base.Tell('v', war->Id, "iwp", action.Battle, scores.SideOf(player, "war") ? NO_MORE_FIGHTS : OTHER_ALLIANCE);
    mCommunity.TellBase(player, base);
}

// Runs often while a war is on, since both sides keep earning points.
int64_t Wars::RunDueWork(int64_t now) {
    if (!mCommunity.HasNeighbours() || mEvent.empty()) return NEVER;
    constexpr int64_t BETWEEN = 30'000;
    for (Player* player : mCommunity.OnlinePlayers()) {
        BaseChange base = mCommunity.Change(*player);
        Update(*player, base, now);
        mCommunity.TellBase(*player, base);
    }
    int64_t next = NEVER;
    const EventDates dates = DatesAt(now);
    const int64_t coming = mCommunity.GetCalendar().Next("war", now).Begin;
    for (const int64_t date : {dates.Begin, dates.End, dates.Closes, coming ? coming - mDeclared : 0})
        if (date > now) next = std::min(next, date);
    const bool isOn = dates.Begin && now >= dates.Begin && now < dates.End;
    return isOn && !mCommunity.OnlinePlayers().empty() ? std::min(next, now + BETWEEN) : next;
}

}  // namespace qd::server
