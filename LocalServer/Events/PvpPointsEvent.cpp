#include "LocalServer/Events/PvpPointsEvent.h"
#include "LocalServer/Social/Community.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

constexpr std::string_view FEUD = "feud";
constexpr int64_t FEUD_COUNTING = 20'000;  // milliseconds from the end of the feud until its final ranks are known
constexpr int NO_MORE_FIGHTS = 4;

int PlaceOf(const std::vector<PvpPointsEvent::Share>& board, int who) {
    const auto own = std::ranges::find(board, who, &PvpPointsEvent::Share::Who);
    return own == board.end() ? 0 : static_cast<int>(own - board.begin()) + 1;
}

}  // namespace

const PvpPointsEvent::Rules& PvpPointsEvent::GetRules() const {
    if (!mRules.Event.empty()) return mRules;
    const Json calendar = mCommunity.Read("Calendar");
    const Json& feud = calendar.at("feud");
    mRules.Event = feud.at("event").get<std::string>();
    mRules.Bridge = feud.at("bridge").get<int>();
    mRules.Fleet = feud.at("fleet").get<int>();
    mRules.Base = feud.at("base").get<int>();
    mRules.FightsADay = feud.at("fightsADay").get<int>();
    mRules.PointsADay = feud.at("captainsADay").get<double>();
    mRules.Places.Load(feud.at("boards"));
    return mRules;
}

EventDates PvpPointsEvent::DatesAt(int64_t now) const {
    const EventTime time = mCommunity.GetCalendar().Latest(FEUD, now);
    if (!time.IsOpen(now)) return {};
    return {.Begin = time.Begin, .End = time.End, .Closes = time.Closes, .Results = time.End + FEUD_COUNTING};
}

// ---- Who has how many ----

int PvpPointsEvent::PointsOf(const Player& player, int64_t now) const {
    return mCommunity.GetAllianceScores().PointsOf(player, FEUD, now);
}

int PvpPointsEvent::SideOf(const Player& player, int64_t now) const {
    return mCommunity.GetAllianceScores().AllianceFoughtFor(player, FEUD, now);
}

std::vector<PvpPointsEvent::Share> PvpPointsEvent::Captains(int64_t now) const {
    const EventTime time = mCommunity.GetCalendar().Latest(FEUD, now);
    const double days = mCommunity.GetCalendar().PlannedDaysOf(FEUD) * AllianceScores::ElapsedPart(time, now);
    std::vector<Share> board;
    for (const ComputerPlayer& person : mCommunity.GetComputerPlayers().All()) {
        const double form = SeededRandom(fmt::format("feud {} {}", person.Id, time.Begin)).Range(0.3f, 1.7f);
        board.push_back({person.Id, static_cast<int>(GetRules().PointsADay * days * person.Fights / 2 * form)});
    }
    for (const auto& player : mCommunity.GetCore().GetWorld().Players())
        if (const int brought = PointsOf(*player, now)) board.push_back({player->Id, brought});
    std::erase_if(board, [](const Share& share) { return share.Points == 0; });
    std::ranges::stable_sort(board, std::greater(), &Share::Points);
    return board;
}

std::vector<PvpPointsEvent::Share> PvpPointsEvent::Alliances(int64_t now) const {
    std::map<int, int> sums;
    for (const Share& share : Captains(now)) {
        const Player* player = mCommunity.GetCore().GetWorld().Find(share.Who);
        const int alliance = player ? SideOf(*player, now) : mCommunity.AllianceOf(share.Who);
        if (alliance) sums[alliance] += share.Points;
    }
    std::vector<Share> board;
    for (const auto& [alliance, points] : sums) board.push_back({alliance, points});
    std::ranges::stable_sort(board, std::greater(), &Share::Points);
    return board;
}

// ---- Its object ----

void PvpPointsEvent::Update(Player& player, BaseChange& base, int64_t now) {
    const Rules& rules = GetRules();
    const EventDates dates = DatesAt(now);
    BaseObject* war = base.Base.Find(rules.Event);
    if (war && NumberIn(war->Values, "schId") != dates.Number()) {
        // A player who was away gets the prizes now, even if there has been another feud since.
        const EventTime time = mCommunity.GetCalendar().BegunIn(NumberIn(war->Values, "schId"), FEUD);
        if (time.Begin) TellResults(player, base, *war, time.Closes - 1);
        rules.Places.GiveAll(base, *war);
        base.Tell('v', war->Id, "d");
        base.Remove(war->Id);
        war = nullptr;
    }
    if (!war && dates.Begin && now < dates.End && base.BridgeLevel() >= rules.Bridge) {
        war = &base.Make(rules.Event);
        war->Values = {{"schId", dates.Number()}, {"textTheme", Value("CW_TXT_RING")}, {"pvpMode", Value("all")},
            {"lbEarlyView", 1}, {"eventNotifType", Value("persistent")}, {"points", 0}};
        rules.Places.Describe(*war);
        AppendObject(base.Lines, *war);
        TellPoints(player, base, *war);
        AppendEventTimes(base.Lines, *war, "FEUD", dates);
    } else if (war) TellPoints(player, base, *war);
}

void PvpPointsEvent::TellPoints(const Player& player, BaseChange& base, BaseObject& war) const {
    const int64_t now = Clock::UnixMilliseconds();
    const std::string alliance = ToText(SideOf(player, now));
    if (TextIn(war.Values, "alliId") != alliance) base.Set(war, "alliId", Value(alliance));
    const bool hasFought = PointsOf(player, now) > 0;
    const LeaderboardPrizes& places = GetRules().Places;
    places.UpdatePlace(base, war, "p", hasFought ? PlaceOf(Captains(now), player.Id) : 0);
    places.UpdatePlace(base, war, "a", hasFought ? PlaceOf(Alliances(now), SideOf(player, now)) : 0);
    SetIfNew(base, war, "points", PointsOf(player, now));
    SetIfNew(base, war, "hasClaimable", GetRules().Places.HasWaiting(war));
}

void PvpPointsEvent::TellResults(const Player& player, BaseChange& base, BaseObject& war, int64_t now) const {
    if (now < mCommunity.GetCalendar().Latest(FEUD, now).End + FEUD_COUNTING) return;
    const bool hasFought = PointsOf(player, now) > 0;
    const LeaderboardPrizes& places = GetRules().Places;
    places.TellPlace(base, war, "p", PlaceOf(Captains(now), player.Id), hasFought);
    places.TellPlace(
        base, war, "a", PlaceOf(Alliances(now), SideOf(player, now)), hasFought && SideOf(player, now) != 0);
    SetIfNew(base, war, "hasClaimable", places.HasWaiting(war));
    base.Tell('v', war.Id, "frl");
}

// ---- Orders ----

const char* PvpPointsEvent::HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) {
    const Rules& rules = GetRules();
    if (object.Type != rules.Event) return NOT_HANDLED;
    const int64_t now = Clock::UnixMilliseconds();
    const std::string_view order = words[0];
    if (order == "lp" && words.size() == 2) return rules.Places.List(base, object, words[1]);
    if (order == "usp" || order == "uap") return TellPoints(player, base, object), nullptr;
    if (order == "ur") return TellResults(player, base, object, now), nullptr;
    if (order == "re") return base.Set(object, "read", 1), nullptr;
    if (order != "czw" || words.size() < 3) return NOT_HANDLED;
    const char* refusal = rules.Places.Claim(base, object, words[1], words[2]);
    return TellPoints(player, base, object), refusal;
}

// ---- What happens ----

void PvpPointsEvent::OnPlayerAction(Player& player, const PlayerAction& action) {
    const Rules& rules = GetRules();
    const int64_t now = Clock::UnixMilliseconds();
    const EventTime time = mCommunity.GetCalendar().Latest(FEUD, now);
    BaseObject* war = player.Base.Find(rules.Event);
    if (!war || !time.IsOn(now) || action.Is != PlayerAction::Kind::VICTORY) return;
    BaseChange base = mCommunity.Change(player);
    const int points = action.IsBase ? rules.Base : rules.Fleet;
    if (!action.Captain) base.Tell('v', war->Id, "cwp", action.Battle, 0);
    else if (!mCommunity.GetAllianceScores().AddPlayerPoints(player, FEUD, points, "fight", rules.FightsADay))
        base.Tell('v', war->Id, "iwp", action.Battle, NO_MORE_FIGHTS);
    else {
        mCommunity.GetAllianceScores().BindToAlliance(player, FEUD);
        TellPoints(player, base, *war);
        base.Tell('v', war->Id, "cwp", action.Battle, points);
    }
    mCommunity.TellBase(player, base);
}

void PvpPointsEvent::OnConnected(Player& player) {
    if (!mCommunity.HasNeighbours()) return;
    const int64_t now = Clock::UnixMilliseconds();
    BaseChange base = mCommunity.Change(player);
    const bool wasThere = player.Base.Find(GetRules().Event) != nullptr;
    Update(player, base, now);
    const BaseObject* war = player.Base.Find(mRules.Event);
    if (war && wasThere) AppendEventTimes(base.Lines, *war, "FEUD", DatesAt(now));
    mCommunity.TellBase(player, base);
}

int64_t PvpPointsEvent::RunDueWork(int64_t now) {
    if (!mCommunity.HasNeighbours()) return NEVER;
    for (Player* player : mCommunity.OnlinePlayers()) {
        BaseChange base = mCommunity.Change(*player);
        Update(*player, base, now);
        if (base.Lines.empty()) continue;
        mCommunity.TellBase(*player, base);
        mCommunity.SaveSoon(*player);
    }
    int64_t next = NEVER;
    const EventDates dates = DatesAt(now);
    const int64_t coming = mCommunity.GetCalendar().Next(FEUD, now).Begin;
    for (const int64_t date : {dates.End, dates.Results, dates.Closes, coming})
        if (date > now) next = std::min(next, date);
    return next;
}

}  // namespace qd::server
