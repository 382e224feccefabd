#include "LocalServer/Events/AlliancePointsEvent.h"
#include "LocalServer/Base/EventLines.h"
#include "LocalServer/Social/Community.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"

namespace qd::server {

static constexpr std::string_view TABLE = "table";

// Reads the rules at the first call, since the calendar isn't loaded yet when the constructor runs.
const AlliancePointsEvent::Rules& AlliancePointsEvent::GetRules() {
    if (!mRules.Event.empty()) return mRules;
    const Json table = mCommunity.Read("Calendar").at("table");
    mRules = {.Event = table.at("event"), .Bridge = table.at("bridge"), .Least = table.at("least")};
    for (const Json& prize : table.at("prizes")) mPrizes.All.push_back({prize.at(0), prize.at(1), prize.at(2)});
    return mRules;
}

// ---- What players bring ----

// Sends the player the points that a fight has brought, which `AllianceScores` has counted already. The other members
// of the alliance get their new sum soon afterwards.
void AlliancePointsEvent::OnPlayerAction(Player& player, const PlayerAction& action) {
    mCommunity.RunDueWorkSoon();
    BaseObject* event = player.Base.Find(GetRules().Event);
    if (!event) return;
    BaseChange base = mCommunity.Change(player);
    const int before = NumberIn(event->Values, "own");
    Count(player, base, *event, Clock::UnixMilliseconds());
    const int brought = NumberIn(event->Values, "own") - before;
    if (brought > 0 && !action.Battle.empty()) base.Tell("pg", action.Battle, brought, event->Id);
    mCommunity.TellBase(player, base);
}

bool AlliancePointsEvent::HasBroughtEnough(const BaseObject& event) {
    return NumberIn(event.Values, "own") >= GetRules().Least;
}

void AlliancePointsEvent::Count(Player& player, BaseChange& base, BaseObject& event, int64_t now) {
    const AllianceScores& scores = mCommunity.GetAllianceScores();
    const auto tell = [&](std::string_view name, int value) {
        if (NumberIn(event.Values, name) != value) base.Set(event, name, value);
    };
    const EventTime time = mCommunity.GetCalendar().Latest(TABLE, now);
    const int64_t counted = std::min(now, time.End - 1);  // the final points still count after the end
    const int side = scores.SideOf(player, TABLE, counted);
    if (side) tell("points", scores.TablePoints(side, counted));
    tell("isLeft", !side && time.IsOn(now));
    tell("own", scores.PointsOf(player, TABLE, counted));
    tell("least", GetRules().Least);
    tell("hasClaimable", HasBroughtEnough(event) && mPrizes.HasWaiting(event));
}

const char* AlliancePointsEvent::HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& order) {
    if (object.Type != GetRules().Event) return NOT_HANDLED;
    if (order[0] == "lp") return mPrizes.List(base, object);
    if (order[0] != "cz") return order[0] == "cp" ? "over" : NOT_HANDLED;
    if (!HasBroughtEnough(object)) return "tableleast";
    const char* refused = mPrizes.Take(base, object, Words(order.begin() + 1, order.end()));
    Count(player, base, object, Clock::UnixMilliseconds());
    return refused;
}

// ---- When it is on ----

void AlliancePointsEvent::AppendTimes(std::string& lines, const BaseObject& event, const EventTime& time) const {
    lines += mPrizes.ListLine(event);
    AppendEventTimes(lines, event, "TABLE", {.Begin = time.Begin, .End = time.End, .Closes = time.Closes});
}

BaseObject& AlliancePointsEvent::Begin(Player&, BaseChange& base, const EventTime& time) {
    BaseObject& event = base.Make(GetRules().Event);
    mPrizes.Describe(event);
    event.Values.emplace_back("begin", static_cast<int>(time.Begin / 60'000));
    AppendObject(base.Lines, event);
    AppendTimes(base.Lines, event, time);
    return event;
}

void AlliancePointsEvent::End(Player& player, BaseChange& base) {
    BaseObject& event = *player.Base.Find(GetRules().Event);
    // The player may have been away since long before the end.
    const EventTime time = mCommunity.GetCalendar().BegunIn(NumberIn(event.Values, "begin"), TABLE);
    if (time.Begin) Count(player, base, event, time.End);
    if (HasBroughtEnough(event)) mPrizes.GiveMissed(base, event);
    base.Tell('v', event.Id, "d");
    base.Remove(event.Id);
}

void AlliancePointsEvent::Update(Player& player, int64_t now) {
    BaseChange base = mCommunity.Change(player);
    const EventTime time = mCommunity.GetCalendar().Latest(TABLE, now);
    BaseObject* event = player.Base.Find(GetRules().Event);
    const bool isOther = event && NumberIn(event->Values, "begin") != static_cast<int>(time.Begin / 60'000);
    if (event && (isOther || !time.IsOpen(now))) {
        End(player, base);
        event = nullptr;
    }
    const bool isAsked = !event && time.IsOn(now) && mCommunity.GetAllianceScores().SideOf(player, TABLE) != 0
        && base.BridgeLevel() >= GetRules().Bridge;
    if (isAsked) event = &Begin(player, base, time);
    if (event) Count(player, base, *event, now);
    if (base.Lines.empty()) return;
    mCommunity.TellBase(player, base);
    mCommunity.SaveSoon(player);
}

void AlliancePointsEvent::OnConnected(Player& player) {
    mCleared = -1;
    const BaseObject* event = player.Base.Find(GetRules().Event);
    if (!event) return;
    std::string lines;
    AppendTimes(lines, *event, mCommunity.GetCalendar().Latest(TABLE, Clock::UnixMilliseconds()));
    mCommunity.TellBase(player, lines);
}

int64_t AlliancePointsEvent::RunDueWork(int64_t now) {
    // Milliseconds until players are told the points of their alliance again. Other members can earn some at any time.
    constexpr int64_t BETWEEN_COUNTS = 5 * 60'000;
    const EventTime time = mCommunity.GetCalendar().Latest(TABLE, now),
                    next = mCommunity.GetCalendar().Next(TABLE, now);
    if (time.IsOpen(now) || mCleared != time.Begin)
        for (Player* player : mCommunity.OnlinePlayers()) Update(*player, now);
    mCleared = time.IsOpen(now) ? -1 : time.Begin;
    int64_t due = next.Begin > now ? next.Begin : NEVER;
    for (const int64_t date : {time.End, time.Closes})
        if (date > now) due = std::min(due, date);
    return time.IsOn(now) ? std::min(due, now + BETWEEN_COUNTS) : due;
}

}  // namespace qd::server
