#include "LocalServer/Events/Siege.h"
#include "LocalServer/Base/RaidsAndLoot.h"
#include "LocalServer/Fights/Battles.h"
#include "LocalServer/Social/Community.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"

namespace qd::server {

const Siege::Rules& Siege::GetRules() {
    if (!mRules.Event.empty()) return mRules;
    const Json calendar = mCommunity.Read("Calendar");
    const Json& siege = calendar.at("siege");
    mRules = {.Event = siege.at("event"),
        .Bridge = siege.at("bridge"),
        .Rage = siege.at("rage"),
        .Seconds = siege.at("seconds")};
    for (const Json& prize : siege.at("prizes")) mRules.Prizes.All.push_back({prize.at(0), prize.at(1), prize.at(2)});
    return mRules;
}

EventDates Siege::DatesAt(int64_t now) const {
    const EventTime time = mCommunity.GetCalendar().Latest("siege", now);
    return time.IsOpen(now) ? EventDates{.Begin = time.Begin, .End = time.End, .Closes = time.Closes} : EventDates();
}

void Siege::Update(BaseChange& base, int64_t now) {
    const Rules& rules = GetRules();
    const EventDates dates = DatesAt(now);
    BaseObject* event = base.Base.Find(rules.Event);
    if (event && NumberIn(event->Values, "schId") != dates.Number()) {
        rules.Prizes.GiveMissed(base, *event);
        base.Tell('v', event->Id, "d");
        base.Remove(event->Id);
        event = nullptr;
    }
    if (event || !dates.Begin || now >= dates.End || base.BridgeLevel() < rules.Bridge) return;
    event = &base.Make(rules.Event);
    rules.Prizes.Describe(*event);
    for (const auto& [key, value] : {std::pair("schId", dates.Number()), {"rage", 0}, {"reqRage", rules.Rage}})
        event->Values.emplace_back(key, value);
    AppendObject(base.Lines, *event);
    base.Lines += rules.Prizes.ListLine(*event);
    AppendEventTimes(base.Lines, *event, "SIEGE", dates);
}

const char* Siege::CallRaiders(Player& player, BaseChange& base, BaseObject& event) {
    const int64_t now = Clock::UnixMilliseconds();
    const bool isRaided = std::ranges::find(base.Base.Fights, 0, &Fight::Fleet) != base.Base.Fights.end();
    // The player has already called these raiders.
    if (isRaided && NumberIn(event.Values, "rageTimer") > 0) return nullptr;
    if (isRaided) return "siegeraided";
    if (now >= DatesAt(now).End) return "over";
    if (NumberIn(event.Values, "rage") < GetRules().Rage) return "need";
    base.Set(event, "rage", 0);
    base.Set(event, "rageTimer", GetRules().Seconds);
    AnnounceRaid(base, base.Known.Raids()[static_cast<size_t>(base.Base.RaidWave)].Enemy);
    mCommunity.TellBase(player, std::exchange(base.Lines, {}));
    mCommunity.GetBattles().Begin(player);
    return nullptr;
}

const char* Siege::HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& order) {
    const PointPrizes& prizes = GetRules().Prizes;
    if (object.Type != mRules.Event) return NOT_HANDLED;
    if (order[0] == "atk") return CallRaiders(player, base, object);
    if (order[0] == "lp") return prizes.List(base, object);
    if (order[0] == "cp") return "over";
    if (order[0] != "cz") return NOT_HANDLED;
    const char* refused = prizes.Take(base, object, Words(order.begin() + 1, order.end()));
    base.Set(object, "hasClaimable", prizes.HasWaiting(object));
    return refused;
}

// Each victory makes the raiders angrier. Only raids that the player has called bring points.
void Siege::OnPlayerAction(Player& player, const PlayerAction& action) {
    const int64_t now = Clock::UnixMilliseconds();
    BaseObject* event = player.Base.Find(GetRules().Event);
    if (!event || !DatesAt(now).Begin) return;
    BaseChange base = mCommunity.Change(player);
    const int rage = NumberIn(event->Values, "rage"), points = NumberIn(event->Values, "points");
    const bool isRaid = action.Is == PlayerAction::Kind::RAID_WON || action.Is == PlayerAction::Kind::RAID_LOST;
    if (action.Is == PlayerAction::Kind::VICTORY && rage < mRules.Rage && now < DatesAt(now).End)
        base.Set(*event, "rage", rage + 1);
    if (isRaid && NumberIn(event->Values, "rageTimer") > 0) {
        base.Set(*event, "rageTimer", 0);
        if (action.Is == PlayerAction::Kind::RAID_WON) {
            base.Set(*event, "points", points + 1);
            base.Tell("pg", action.Battle, 1, event->Id);
            base.Set(*event, "hasClaimable", mRules.Prizes.HasWaiting(*event));
        }
    }
    mCommunity.TellBase(player, base);
}

void Siege::OnConnected(Player& player) {
    if (!mCommunity.HasNeighbours()) return;
    const int64_t now = Clock::UnixMilliseconds();
    BaseChange base = mCommunity.Change(player);
    const bool wasThere = player.Base.Find(GetRules().Event) != nullptr;
    Update(base, now);
    const BaseObject* event = player.Base.Find(mRules.Event);
    if (event && wasThere) {
        base.Lines += mRules.Prizes.ListLine(*event);
        AppendEventTimes(base.Lines, *event, "SIEGE", DatesAt(now));
    }
    mCommunity.TellBase(player, base);
}

int64_t Siege::RunDueWork(int64_t now) {
    if (!mCommunity.HasNeighbours()) return NEVER;
    for (Player* player : mCommunity.OnlinePlayers()) {
        BaseChange base = mCommunity.Change(*player);
        Update(base, now);
        if (base.Lines.empty()) continue;
        mCommunity.TellBase(*player, base);
        mCommunity.SaveSoon(*player);
    }
    int64_t next = NEVER;
    const EventDates dates = DatesAt(now);
    const int64_t coming = mCommunity.GetCalendar().Next("siege", now).Begin;
    for (const int64_t date : {dates.End, dates.Closes, coming})
        if (date > now) next = std::min(next, date);
    return next;
}

}  // namespace qd::server
