// Missions ask the player to do something, and bring a reward. This file finds out from the base what the player has
// done, so the code for other orders needn't deal with missions.
#include "LocalServer/Base/BaseRules.h"
#include "Platform/Base/Clock.h"
#include <cmath>

namespace qd::server {
namespace {

constexpr int EXPERIENCE = 20;                           // for each mission
constexpr int MISSIONS_BEFORE_RATING = 8;                // the game asks for a rating after so many missions
constexpr int64_t BETWEEN_RATINGS = 3 * 24 * 3'600'000;  // milliseconds until the game asks for a rating again
constexpr int MISSIONS_BEFORE_NAME = 3;                  // the game asks for a name after so many missions
constexpr int64_t BETWEEN_NAMES = 12 * 3'600'000;        // milliseconds until the game asks for a name again
// Seconds from the reward to the question for a name, so the player sees the reward first.
constexpr double BEFORE_NAME = 12;
constexpr std::string_view ASKS_NAME = "askname";
constexpr std::string_view NO_NAME = "Captain";  // the name of a player who hasn't chosen one

std::string StateOf(const BaseObject& missions, const std::string& id) {
    return std::string(TextIn(missions.Values, id + ".state"));
}

// Remembers how many items of a stack the player had when the mission began. Only items that come later count for the
// mission.
void UpdateStackCount(BaseChange& base, BaseObject& missions, const Mission& mission, bool isNew) {
    const ItemType* type = base.Known.Find(mission.Type);
    if (!type || !type->IsStack()) return;
    const std::string key = mission.Id + ".before";
    const int held = base.Available(mission.Type), before = NumberIn(missions.Values, key);
    if (isNew || held < before) base.Set(missions, key, held);
}

// How much of a mission is done. Objects that the player has upgraded further count as well.
int CountFor(const BaseChange& base, const Mission& mission) {
    if (mission.IsDaily) {
        const auto done = base.Base.Today.Done.find(mission.Type);
        return done == base.Base.Today.Done.end() ? 0 : std::min(done->second, mission.Count);
    }
    int count = 0;
    if (const ItemType* part = base.Known.Find(mission.Type); part && !part->FitsInto.empty() && !part->IsReusable()) {
        const auto isAsGood = [&](const BaseObject& object) {
            const ItemType* type = object.DraftOf ? nullptr : base.Known.Find(object.Type);
            // If the mission asks for a gun, any gun will do.
            const bool isGun = type && part->Dps > 0 && type->FitsInto == part->FitsInto;
            return type && (isGun || type->Name == part->Name)
                && (type->Level >= part->Level || (isGun && type->Dps >= part->Dps));
        };
        count = static_cast<int>(std::ranges::count_if(base.Base.Objects, isAsGood));
    } else
        for (std::string name = mission.Type; !name.empty();) {
            const ItemType* type = base.Known.Find(name);
            count += type && type->IsStack() ? base.Available(name) : base.AmountOf(name);
            name = type ? type->UpgradesTo : "";
        }
    if (const BaseObject* missions = base.Base.Find("Missions"))
        count -= NumberIn(missions->Values, mission.Id + ".before");
    return std::min(count, mission.Count);
}

const char* Read(BaseChange& base, BaseObject& missions, const Words& values) {
    const std::string id(values[0]);
    if (StateOf(missions, id) == "visible") base.Set(missions, id + ".state", "read");
    return nullptr;
}

const char* Claim(BaseChange& base, BaseObject& missions, const Words& values) {
    const auto mission = std::ranges::find(base.Known.Missions(), values[0], &Mission::Id);
    if (mission == base.Known.Missions().end() || StateOf(missions, mission->Id) != "complete") return "over";
    const auto hasRoom = [&](const auto& reward) {
        const ItemType* type = base.Known.Find(reward.first);
        return !type || type->Tag != "Resource" || reward.second <= base.FreeStorage(reward.first);
    };
    if ((values.size() < 2 || values[1] != "1") && !std::ranges::all_of(mission->Reward, hasRoom)) {
        base.Tell('v', -1, "ms", mission->Id);
        return nullptr;
    }
    for (const auto& [name, amount] : mission->Reward) base.Grant(name, amount);
    base.AddExperience(EXPERIENCE);
    base.Set(missions, mission->Id + ".state", "claim");
    base.Tell('v', -1, "mcn");
    BaseObject* tracker = base.Base.Find("RateGameTracker");
    const auto areClaimed = std::ranges::count_if(base.Known.Missions(),
        [&](const Mission& other) { return !other.IsDaily && StateOf(missions, other.Id) == "claim"; });
    const auto isThing = [&](const auto& reward) {
        const ItemType* type = base.Known.Find(reward.first);
        return type && type->IsStack();
    };
    // A reward with items opens a dialog, which the question for a rating must not cover.
    const bool hasBox = std::ranges::any_of(mission->Reward, isThing);
    BaseObject* info = base.Base.Find("PlayerInfo");
    const int64_t now = Clock::UnixMilliseconds();
    if (info && TextIn(info->Values, "name") == NO_NAME && areClaimed >= MISSIONS_BEFORE_NAME
        && now - info->Since > BETWEEN_NAMES) {
        // This work is only a timer. When it ends, `AskName` makes the client ask for a name.
        info->Work = {std::string(ASKS_NAME), BEFORE_NAME, now + std::llround(BEFORE_NAME * 1000)};
        info->Since = now;
    } else if (hasBox) return nullptr;
    else if (tracker && areClaimed >= MISSIONS_BEFORE_RATING && TextIn(tracker->Values, "answer").empty()
        && now - tracker->Since > BETWEEN_RATINGS)
        // comes last, so the client shows the reward first
        base.Tell('v', tracker->Id, "rgp", 15, "MISSIONS");
    return nullptr;
}

// Shows a mission that helps to upgrade a module, even if that mission would normally come later. Either the mission
// asks for the module's next level, or its reward is needed for the upgrade.
const char* BringUpgradeMission(BaseChange& base, BaseObject& module, const Words&) {
    BaseObject* missions = base.Base.Find("Missions");
    const std::string& name = base.Known.Find(module.Type)->UpgradesTo;
    const ItemType* next = base.Known.Find(name);
    const auto leadsTo = [&](const Mission& mission) {
        return mission.Type == name || std::ranges::any_of(mission.Reward, [&](const auto& reward) {
            return std::ranges::find(next->Needs, reward.first) != next->Needs.end();
        });
    };
    if (!missions || !next) return "type";
    for (const Mission& mission : base.Known.Missions()) {
        if (!leadsTo(mission) || mission.Id.find("UPG") == std::string::npos || !StateOf(*missions, mission.Id).empty())
            continue;
        base.Set(*missions, mission.Id + ".progress", CountFor(base, mission));
        base.Set(*missions, mission.Id + ".state", "visible");
        return nullptr;
    }
    return "type";
}

// The client has shown a message that is meant to be seen once. The server doesn't store that, so the message appears
// again in the next session.
const char* SeeOnce(BaseChange&, BaseObject&, const Words&) { return nullptr; }

// The client has asked the player for a rating. It doesn't ask again for some days.
const char* SeeRating(BaseChange&, BaseObject& tracker, const Words&) {
    tracker.Since = Clock::UnixMilliseconds();
    return nullptr;
}

const char* EndRating(BaseChange& base, BaseObject& tracker, const Words&) {
    base.Set(tracker, "answer", "given");
    return nullptr;
}

constexpr OrderHandler MISSION_ORDERS[] = {{"RateGameTracker", "r", 1, &SeeRating},
    {"MaintenanceAnnouncer", "r", 1, &SeeOnce}, {"RateGameTracker", "c", 0, &EndRating},
    {"Module", "tm", 0, &BringUpgradeMission}, {"Missions", "re", 1, &Read}, {"Missions", "se", 1, &SeeOnce},
    {"Missions", "cl", 1, &Claim}};

void AskName(BaseChange& base, BaseObject&, const Activity&) { base.Tell("rnc"); }

constexpr WorkHandler MISSION_WORKS[] = {{ASKS_NAME, &AskName}};

}  // namespace

const HandlerTables MISSION_HANDLERS{MISSION_ORDERS, MISSION_WORKS};

void TellTimeLeft(BaseChange& base, const BaseObject& timed) {
    base.Tell('i', timed.Id, "remaining", (base.Base.Today.End() - Clock::UnixMilliseconds() + 999) / 1000);
}

// Tells the client how long a daily mission lasts. Each day has a new object for this, which replaces yesterday's.
static void StartDailyMissionTimer(BaseChange& base, const Mission& mission) {
    const auto old = std::ranges::find_if(base.Base.Objects, [&](const BaseObject& object) {
        return object.Type == DAILY_MISSION && TextIn(object.Values, "mission") == mission.Id;
    });
    if (old != base.Base.Objects.end()) {
        base.Tell('i', old->Id, "remaining", 0);
        base.Remove(old->Id);
    }
    BaseObject& timed = base.Make(DAILY_MISSION);
    timed.Values = {{"mission", Value(mission.Id)}};
    AppendObject(base.Lines, timed);
    TellTimeLeft(base, timed);
    base.Tell('v', timed.Id, "tmis");
}

// A daily mission that was completed begins again only after its reward was claimed.
void UpdateMissions(BaseChange& base) {
    BaseObject* missions = base.Base.Find("Missions");
    if (!missions) return;
    base.DropYesterdaysCounts();
    const auto today = static_cast<int>(base.Base.Today.Day);
    for (const Mission& mission : base.Known.Missions()) {
        const std::string state = StateOf(*missions, mission.Id);
        const bool isNew = state.empty()
            || (mission.IsDaily && NumberIn(missions->Values, mission.Id + ".day") != today);
        if (state == "complete" || (state == "claim" && !isNew)) continue;
        if (isNew && !mission.After.empty() && StateOf(*missions, mission.After) != "claim") continue;
        // What the player did before the mission began doesn't count.
        if (mission.IsDaily && state.empty()) base.Base.Today.Done.erase(mission.Type);
        UpdateStackCount(base, *missions, mission, isNew);
        const int count = CountFor(base, mission);
        if (isNew || NumberIn(missions->Values, mission.Id + ".progress") != count)
            base.Set(*missions, mission.Id + ".progress", count);
        if (isNew) base.Set(*missions, mission.Id + ".state", "visible");
        if (isNew && mission.IsDaily) {
            base.Set(*missions, mission.Id + ".day", today);
            StartDailyMissionTimer(base, mission);
        }
        if (count < mission.Count) continue;
        base.Set(*missions, mission.Id + ".state", "complete");
        base.Tell('v', missions->Id, "mis", mission.Id);
    }
}

}  // namespace qd::server
