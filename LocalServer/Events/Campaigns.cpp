#include "LocalServer/Events/Campaigns.h"
#include "LocalServer/Base/RaidsAndLoot.h"
#include "LocalServer/Events/LeaderboardPrizes.h"
#include "LocalServer/Fights/Battles.h"
#include "LocalServer/Social/Chat/Chat.h"
#include "LocalServer/Social/Community.h"
#include "LocalServer/World/Story.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

constexpr std::string_view CAMPAIGN = "TLCEvent", RUN = "TLCRunthrough", OWNER = "customCombatId";
constexpr int SHOWN = 1, PLAYABLE = 2;

int64_t DateIn(const BaseObject& object, std::string_view key) { return ValueIn(object.Values, key, int64_t{0}); }
int SecondsLeft(int64_t date) { return static_cast<int>(std::ceil(SecondsUntil(date))); }
Value Theme(std::string_view kind, std::string_view name) {
    return Value(fmt::format(">!/themes.triggeredEncounter.{}.{}", kind, name));
}
Value LinkTo(const BaseObject& object) { return Value(">!/instances.base." + ToText(object.Id)); }
Value LinkTo(std::string_view type) { return Value(">!/objects." + std::string(type)); }
bool IsRunning(const BaseObject* run) { return run && NumberIn(run->Values, "isRunning") == 1; }

bool IsFighting(const Base& base, const BaseObject& run) {
    return std::ranges::any_of(base.Fights, [&](const Fight& fight) {
        const BaseObject* fleet = base.Find(fight.Fleet);
        return fleet && NumberIn(fleet->Values, OWNER) == run.Id;
    });
}

}  // namespace

const Campaigns::Rules& Campaigns::GetRules() {
    if (!mRules.Runs.empty()) return mRules;
    const Json calendar = mCommunity.Read("Calendar");
    const Json& from = calendar.at("campaign");
    mRules.Theme = from.at("theme").get<std::string>();
    mRules.Needs = from.at("needs").get<std::string>();
    mRules.Announced = from.at("announcedHours").get<int>() * Calendar::HOUR;
    mRules.Lasts = from.at("minutes").get<int>() * 60'000;
    for (const auto& [bridge, runs] : from.at("targets").items()) {
        int level = 0;
        if (FromText(std::string_view(bridge), level)) runs.get_to(mRules.Targets[level]);
    }
    for (const Json& run : from.at("runs")) {
        Run& read = mRules.Runs.emplace_back(Run{.Theme = run.at("target").get<std::string>()});
        for (const Json& prize : run.at("prizes"))
            read.Brings.emplace_back(prize.at(0).get<std::string>(), prize.at(1).get<int>());
    }
    return mRules;
}

EventDates Campaigns::DatesAt(int64_t now) {
    EventTime time = mCommunity.GetCalendar().Latest("campaign", now);
    if (!time.IsOpen(now)) time = mCommunity.GetCalendar().Next("campaign", now);
    if (time.Begin == 0 || now < time.Begin - GetRules().Announced) return {};
    return {.Begin = time.Begin, .End = time.End, .Closes = time.Closes};
}

// The enemies for the level of the player's bridge, so the campaign isn't too easy.
const std::vector<std::vector<std::string>>& Campaigns::TargetsFor(const BaseChange& base) {
    const auto& all = GetRules().Targets;
    const auto above = all.upper_bound(base.BridgeLevel());
    return above == all.begin() ? above->second : std::prev(above)->second;
}

// ---- The campaign ----

void Campaigns::Describe(const BaseChange& base, BaseObject& campaign, const EventDates& dates) {
    const Rules& rules = GetRules();
    const auto set = [&](const std::string& key, const Value& value) { campaign.Values.emplace_back(key, value); };
    set("schId", dates.Number());
    set("startTimestamp", static_cast<int>(dates.Begin / 1000));
    set("campaignTheme", Theme("tlcCampaignTheme", rules.Theme));
    set("announcementTheme", Theme("tlcAnnouncementTheme", rules.Theme));
    set("rewardTheme", Theme("tlcRewardTheme", rules.Theme));
    set("eventNotifType", Value("persistent"));
    set("featurePrize", LinkTo(rules.Runs.back().Brings.back().first));
    set("totalRunthroughs", static_cast<int>(rules.Runs.size()));
    const Calendar& days = mCommunity.GetCalendar();
    // The seconds from midnight to the end of the campaign on its last day.
    set("lastDay", static_cast<int>((dates.End - days.Date(days.DayOf(dates.End - 1), 0)) / 1000));
    const auto& targets = TargetsFor(base);
    for (size_t i = 0; i < rules.Runs.size(); ++i) {
        const std::string run = fmt::format("runthroughs.{}.", i);
        set(run + "index", static_cast<int>(i));
        set(run + "theme", Theme("tlcTargetTheme", rules.Runs[i].Theme));
        set(run + "targetsCount", static_cast<int>(targets[i].size()));
        for (size_t j = 0; j < targets[i].size(); ++j) {
            set(fmt::format("{}targets.{}.type", run, j), LinkTo(targets[i][j]));
            set(fmt::format("{}targets.{}.targetIndex", run, j), static_cast<int>(j));
        }
        for (size_t j = 0; j < rules.Runs[i].Brings.size(); ++j) {
            set(fmt::format("{}prizes.{}.prize", run, j), LinkTo(rules.Runs[i].Brings[j].first));
            set(fmt::format("{}prizes.{}.quantity", run, j), rules.Runs[i].Brings[j].second);
        }
    }
    for (const char* key : {"seen", "read", "isAnnouncementRead", "isCompleted", "currentRunthrough", "nextRunTime"})
        set(key, 0);
    set("runthroughIndex", 0);
}

// Sends the enemies of the next runs, which depend on the player's bridge.
void Campaigns::TellTargets(BaseChange& base, BaseObject& campaign) {
    if (IsRunning(base.Base.Find(RUN)) || NumberIn(campaign.Values, "isCompleted")) return;
    const auto& runs = TargetsFor(base);
    for (auto run = static_cast<size_t>(NumberIn(campaign.Values, "runthroughIndex")); run < runs.size(); ++run)
        for (size_t i = 0; i < runs[run].size(); ++i) {
            const std::string key = fmt::format("runthroughs.{}.targets.{}.type", run, i);
            const Value target = LinkTo(runs[run][i]);
            if (TextIn(campaign.Values, key) != target.Text()) base.Set(campaign, key, target);
        }
}

// Tells the client whether the player can play the campaign, and which building is needed for it.
void Campaigns::TellNeeds(BaseChange& base, BaseObject& campaign) {
    const ItemType* needed = base.Known.Find(GetRules().Needs);
    const int has = !needed || base.BridgeLevel() >= needed->Level;
    const int eligibility = has ? PLAYABLE : SHOWN;
    if (NumberIn(campaign.Values, "eligibility") == eligibility) return;
    base.Set(campaign, "eligibility", eligibility);
    base.Set(campaign, "restrictionsData", Value(fmt::format("M:{}:{}:GE:1:{}={}", GetRules().Needs, has, has, has)));
}

void Campaigns::UpdateRequirements(BaseChange& base, BaseObject& campaign) {
    TellNeeds(base, campaign);
    TellTargets(base, campaign);
}

void Campaigns::Update(Player&, BaseChange& base, int64_t now) {
    const EventDates dates = DatesAt(now);
    BaseObject* campaign = base.Base.Find(CAMPAIGN);
    if (campaign && NumberIn(campaign->Values, "schId") != dates.Number()) {
        for (const std::string_view type : {RUN, CAMPAIGN})
            if (const BaseObject* over = base.Base.Find(type)) {
                base.Tell('v', over->Id, "d");
                base.Remove(over->Id);
            }
        campaign = nullptr;
    }
    if (!campaign && dates.Begin && now < dates.End && base.BridgeLevel() >= GetRules().Targets.begin()->first - 1) {
        campaign = &base.Make(CAMPAIGN);
        Describe(base, *campaign, dates);
        AppendObject(base.Lines, *campaign);
        TellNeeds(base, *campaign);
        AppendEventTimes(base.Lines, *campaign, "TLC", dates);
    } else if (campaign) UpdateRequirements(base, *campaign);
    BaseObject* run = base.Base.Find(RUN);
    if (!IsRunning(run) || now < DateIn(*run, "endsAt") || IsFighting(base.Base, *run)) return;
    // Sent before the run ends, so the client says that time is up, and not that the player gave up.
    base.Set(*run, "remainingTime", 0);
    EndRun(base, *run);
}

void Campaigns::TellTimes(BaseChange& base, int64_t now) {
    BaseObject* campaign = base.Base.Find(CAMPAIGN);
    BaseObject* run = base.Base.Find(RUN);
    const int64_t next = campaign ? DateIn(*campaign, "nextRunAt") : 0;
    if (next > now) base.Set(*campaign, "nextRunTime", SecondsLeft(next));
    // The next run can begin now.
    else if (campaign) SetIfNew(base, *campaign, "nextRunTime", 0);
    if (IsRunning(run)) base.Set(*run, "remainingTime", SecondsLeft(DateIn(*run, "endsAt")));
    // Sent last, since clients must know the run before the campaign refers to it.
    if (campaign && run) base.Set(*campaign, "tlcRunthrough", LinkTo(*run));
}

// ---- Its runs ----

const char* Campaigns::Start(Player&, BaseChange& base, BaseObject& campaign, const Words&) {
    const int64_t now = Clock::UnixMilliseconds();
    const EventDates dates = DatesAt(now);
    const BaseObject* last = base.Base.Find(RUN);
    if (IsRunning(last) || NumberIn(campaign.Values, "isCompleted")) return "over";
    if (now < dates.Begin || now >= dates.End || now < DateIn(campaign, "nextRunAt")) return "tlcwait";
    if (NumberIn(campaign.Values, "eligibility") != PLAYABLE) return "need";
    if (last) {
        base.Tell('v', last->Id, "d");
        base.Remove(last->Id);
    }
    const int index = NumberIn(campaign.Values, "runthroughIndex");
    TellTargets(base, campaign);
    BaseObject& run = base.Make(RUN);
    const int64_t end = now + GetRules().Lasts;
    run.Values = {{"tlcEvent", LinkTo(campaign)}, {"isRunning", 1}, {"index", index}, {"targetIndex", 0},
        {"previousTargetIndex", -1}, {"hasResult", 0}, {"isLit", 0}, {"endsAt", Value(end)},
        {"remainingTime", SecondsLeft(end)}, {"battleAddress", Value("")}};
    AppendObject(base.Lines, run);
    base.Set(campaign, "tlcRunthrough", LinkTo(run));
    return nullptr;
}

// Ends a run. The player keeps its prizes, but the next run begins with the first enemy again.
void Campaigns::EndRun(BaseChange& base, BaseObject& run) {
    SetIfNew(base, run, "hasResult", 0);
    base.Set(run, "isRunning", 0);
    base.Set(run, "remainingTime", 0);
    if (BaseObject* campaign = base.Base.Find(CAMPAIGN)) base.Set(*campaign, "tlcRunthrough", LinkTo(run));
}

const char* Campaigns::GiveUp(Player&, BaseChange& base, BaseObject&, const Words&) {
    BaseObject* run = base.Base.Find(RUN);
    if (!IsRunning(run)) return "over";
    return EndRun(base, *run), nullptr;
}

// "tlcbr,FLEET" sends a fleet against the run's next enemy.
const char* Campaigns::Launch(Player& player, BaseChange& base, BaseObject& run, const Words& words) {
    int id = 0;
    BaseObject* fleet = words.size() > 1 && FromText(words[1], id) ? base.Base.Find(id) : nullptr;
    const BaseObject* campaign = base.Base.Find(CAMPAIGN);
    if (!fleet || !campaign || fleet->Type != "Fleet") return "gone";
    if (!IsRunning(&run) || Clock::UnixMilliseconds() >= DateIn(run, "endsAt")) return "over";
    if (IsFighting(base.Base, run)) return "busy";
    const std::string target = fmt::format(
        "runthroughs.{}.targets.{}.type", NumberIn(run.Values, "index"), NumberIn(run.Values, "targetIndex"));
    const std::string_view link = TextIn(campaign->Values, target), enemy = link.substr(link.rfind('.') + 1);
    const size_t before = base.Base.Fights.size();
    if (const char* reason = server::RunOrder(base, fmt::format("c {} fight,{}", id, enemy))) return reason;
    // The fleet can't leave, and the client has been told the reason.
    if (base.Base.Fights.size() == before) return nullptr;
    base.Set(*fleet, std::string(OWNER), run.Id);
    base.Set(run, "currentFleet", LinkTo(*fleet));
    mCommunity.TellBase(player, std::exchange(base.Lines, {}));
    mCommunity.GetBattles().Begin(player);
    const auto fight = std::ranges::find(base.Base.Fights, id, &Fight::Fleet);
    if (fight == base.Base.Fights.end()) return nullptr;  // the battle is already over
    RunningBattle* battle = mCommunity.GetBattles().Find(ToText(fight->BattleId));
    if (battle) base.Set(run, "battleAddress", Value(battle->AddressFor(player.Id, PlayerName(player.Base))));
    return nullptr;
}

static void TellRewards(BaseChange& base, BaseObject& run, const Amounts& rewards) {
    std::erase_if(run.Values, [](const auto& value) { return value.first.starts_with("previousRewards."); });
    base.Tell('v', run.Id, "tlccp");
    for (size_t i = 0; i < rewards.size(); ++i) {
        base.Set(run, fmt::format("previousRewards.{}.type", i), LinkTo(rewards[i].first));
        base.Set(run, fmt::format("previousRewards.{}.quantity", i), rewards[i].second);
    }
}

void Campaigns::EndFight(Player& player, const Fight& fight, int outcome) {
    BaseChange base = mCommunity.Change(player);
    BaseObject* fleet = player.Base.Find(fight.Fleet);
    const int owner = fleet ? NumberIn(fleet->Values, OWNER) : 0;
    if (owner == 0) return;
    base.Set(*fleet, std::string(OWNER), 0);
    if (BaseObject* run = player.Base.Find(owner); IsRunning(run)) {
        const int target = NumberIn(run->Values, "targetIndex");
        base.Set(*run, "battleAddress", Value(""));
        base.Set(*run, "previousTargetIndex", target);
        Amounts rewards;
        if (outcome == 1) {
            rewards = Reward(player, base, *run);
            for (const auto& [type, count] : LastLoot(player.Base, fight.Fleet)) {
                const auto same = std::ranges::find(rewards, type, &Amounts::value_type::first);
                if (same == rewards.end()) rewards.emplace_back(type, count);
                else same->second += count;
            }
        }
        TellRewards(base, *run, rewards);
        if (IsRunning(run) && Clock::UnixMilliseconds() >= DateIn(*run, "endsAt")) EndRun(base, *run);
        base.Set(*run, "hasResult", 1);
        base.Tell('v', run->Id, "tlcdr");
    }
    mCommunity.TellBase(player, base);
    mCommunity.SaveSoon(player);
}

// After a victory, the player can attack the run's next enemy. After the last one, the run is won, and the player gets
// the prizes.
Amounts Campaigns::Reward(Player& player, BaseChange& base, BaseObject& run) {
    BaseObject* campaign = base.Base.Find(CAMPAIGN);
    if (!campaign) return {};
    const int index = NumberIn(run.Values, "index"), next = NumberIn(run.Values, "targetIndex") + 1;
    const bool isLit = next >= NumberIn(campaign->Values, fmt::format("runthroughs.{}.targetsCount", index));
    const auto tell = [&](std::string_view what) {
        base.Tell("vp", Clock::UnixMilliseconds(), 1, '|', campaign->Id, "tlcrc", what, GetRules().Theme);
    };
    if (!isLit) return base.Set(run, "targetIndex", next), tell("target"), Amounts();
    const int64_t now = Clock::UnixMilliseconds();
    const bool isLast = index + 1 == static_cast<int>(GetRules().Runs.size());
    Amounts prizes = GivePrizes(base, index);
    base.Set(run, "isLit", 1);
    EndRun(base, run);
    base.Set(*campaign, fmt::format("runthroughs.{}.isLit", index), 1);
    if (isLast) base.Set(*campaign, "isCompleted", 1);
    else {
        const Calendar& dates = mCommunity.GetCalendar();
        base.Set(*campaign, "nextRunAt", Value(dates.Date(dates.DayOf(now) + 1, 0)));
        TellTimes(base, now);
    }
    base.Set(*campaign, "currentRunthrough", isLast ? index : index + 1);
    base.Set(*campaign, "runthroughIndex", isLast ? index : index + 1);
    base.Tell('v', campaign->Id, "tlcrc");
    tell("run");
    mCommunity.Get<Chat>().Captains().React(player, "campaign.step", "alliance", {0.1f, 0.5f});
    if (isLast) player.Social.StoryDates.try_emplace(story::CAMPAIGN_DONE, now);
    return prizes;
}

Amounts Campaigns::GivePrizes(BaseChange& base, int index) {
    Amounts rewards;
    for (const auto& [prize, count] : GetRules().Runs[static_cast<size_t>(index)].Brings) {
        base.Grant(prize, count);
        const BaseObject* held = base.Base.Find(prize);
        base.Tell("vp", Clock::UnixMilliseconds(), 1, '|', -1, "tlcp", prize, count, held ? held->Id : 0);
        rewards.emplace_back(prize, count);
    }
    return rewards;
}

// ---- How a battle went ----

const char* Campaigns::TellResult(Player&, BaseChange& base, BaseObject& run, const Words&) {
    if (NumberIn(run.Values, "hasResult")) base.Tell('v', run.Id, "tlcdr");
    return nullptr;
}

const char* Campaigns::ForgetResult(Player&, BaseChange& base, BaseObject& run, const Words&) {
    return base.Set(run, "hasResult", 0), nullptr;
}

// ---- Orders ----

static constexpr char SEEN[] = "seen", READ[] = "read", ANNOUNCED[] = "isAnnouncementRead";
const Campaigns::Order Campaigns::CAMPAIGN_ORDERS[] = {{"tes", &Campaigns::Start}, {"tec", &Campaigns::GiveUp},
    {"tlcs", &Campaigns::Mark<SEEN>}, {"re", &Campaigns::Mark<READ>}, {"tlcar", &Campaigns::Mark<ANNOUNCED>}};
const Campaigns::Order Campaigns::RUN_ORDERS[] = {{"tlcbr", &Campaigns::Launch}, {"tlcpr", &Campaigns::TellResult},
    {"tirr", &Campaigns::ForgetResult}, {"tic", &Campaigns::ForgetResult}};

const char* Campaigns::HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) {
    const bool isCampaign = object.Type == CAMPAIGN;
    if (!isCampaign && object.Type != RUN) return NOT_HANDLED;
    for (const Order& order : isCampaign ? std::span<const Order>(CAMPAIGN_ORDERS) : std::span<const Order>(RUN_ORDERS))
        if (order.Word == words[0]) return (this->*order.Run)(player, base, object, words);
    return NOT_HANDLED;
}

// Clients send "otlc" when they show the campaign. Its conditions are checked again, since the base may have changed.
void Campaigns::HandleLine(Player& player, const Words&, std::string_view) {
    BaseChange base = mCommunity.Change(player);
    if (BaseObject* campaign = player.Base.Find(CAMPAIGN)) UpdateRequirements(base, *campaign);
    mCommunity.TellBase(player, base);
}

// ---- What happens ----

void Campaigns::OnConnected(Player& player) {
    if (!mCommunity.HasNeighbours()) return;
    const int64_t now = Clock::UnixMilliseconds();
    BaseChange base = mCommunity.Change(player);
    const bool wasThere = player.Base.Find(CAMPAIGN) != nullptr;
    Update(player, base, now);
    TellTimes(base, now);
    const BaseObject* campaign = player.Base.Find(CAMPAIGN);
    if (campaign && wasThere) AppendEventTimes(base.Lines, *campaign, "TLC", DatesAt(now));
    mCommunity.TellBase(player, base);
}

int64_t Campaigns::RunDueWork(int64_t now) {
    if (!mCommunity.HasNeighbours()) return NEVER;
    const EventDates dates = DatesAt(now);
    const int64_t coming = mCommunity.GetCalendar().Next("campaign", now).Begin;
    int64_t next = NEVER;
    const auto noteDate = [&](int64_t date) { next = date > now ? std::min(next, date) : next; };
    for (const int64_t date : {dates.Begin, dates.End, dates.Closes, coming ? coming - GetRules().Announced : 0})
        noteDate(date);
    for (Player* player : mCommunity.OnlinePlayers()) {
        BaseChange base = mCommunity.Change(*player);
        Update(*player, base, now);
        const BaseObject* run = player->Base.Find(RUN);
        if (IsRunning(run)) noteDate(DateIn(*run, "endsAt"));
        if (base.Lines.empty()) continue;
        mCommunity.TellBase(*player, base);
        mCommunity.SaveSoon(*player);
    }
    return next;
}

}  // namespace qd::server
