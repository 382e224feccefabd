#include "LocalServer/Social/AllianceScores.h"
#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/Social/Chat/Chat.h"
#include "LocalServer/Social/Community.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include <fmt/format.h>

namespace qd::server {

static std::string KeyOf(std::string_view event, int64_t begin) { return fmt::format("{} {}", event, begin); }

void AllianceScores::Load(const Json& calendar) {
    const Json& war = calendar.at("war");
    const Json& table = calendar.at("table");
    mPoints = {table.at("fight"), table.at("help"), table.at("fightsADay"), table.at("helpsADay"), war.at("fleet"),
        war.at("base"), war.at("officer"), war.at("fightsADay")};
    mTableADay = table.at("membersADay");
    mEnemy = war.at("enemy"), mWarADay = war.at("membersADay");
    mEnemyBrings = war.at("enemyBrings"), mMood = war.at("mood");
    war.at("form").get_to(mForm);
}

int AllianceScores::SideOf(const Player& player, std::string_view event, int64_t now) const {
    const EventTime time = mCommunity.GetCalendar().Latest(event, now);
    const auto side = player.Social.Sides.find(KeyOf(event, time.Begin));
    const bool isFree = side == player.Social.Sides.end() || side->second == player.Social.Alliance;
    return time.IsOn(now) && isFree ? player.Social.Alliance : 0;
}

bool AllianceScores::IsBound(const Player& player, std::string_view event) const {
    const EventTime time = mCommunity.GetCalendar().Latest(event, Clock::UnixMilliseconds());
    return SideOf(player, event) && player.Social.Sides.contains(KeyOf(event, time.Begin));
}

bool AllianceScores::IsAtWar(int alliance, int64_t now) const {
    const std::string key = KeyOf("war", mCommunity.GetCalendar().Latest("war", now).Begin);
    const auto isSide = [&](const std::unique_ptr<Player>& player) {
        const auto side = player->Social.Sides.find(key);
        return (side == player->Social.Sides.end() ? player->Social.Alliance : side->second) == alliance;
    };
    return alliance == mEnemy || std::ranges::any_of(mCommunity.GetCore().GetWorld().Players(), isSide);
}

// Only a limited number of actions a day bring points, so each date has its own count. If the clock is set back to the
// day before, that day's count continues.
std::string AllianceScores::KeyOfToday(std::string_view what) const {
    return fmt::format("{:05} {}", mCommunity.GetCalendar().DayOf(Clock::UnixMilliseconds()), what);
}

int& AllianceScores::CountToday(const std::string& what, Player& player) const {
    constexpr size_t MAX_DATES = 300;
    std::map<std::string, int>& counted = player.Social.CountedByDay;
    int& count = counted[KeyOfToday(what)];
    if (counted.size() > MAX_DATES && &counted.begin()->second != &count) counted.erase(counted.begin());
    return count;
}

bool AllianceScores::AddPoints(
    Player& player, std::string_view event, int points, std::string_view kind, int mostADay) {
    const int side = SideOf(player, event);
    if (!side || !AddPlayerPoints(player, event, points, kind, mostADay)) return false;
    BindToAlliance(player, event);
    return true;
}

void AllianceScores::BindToAlliance(Player& player, std::string_view event) const {
    const int64_t begin = mCommunity.GetCalendar().Latest(event, Clock::UnixMilliseconds()).Begin;
    if (player.Social.Alliance) player.Social.Sides[KeyOf(event, begin)] = player.Social.Alliance;
}

bool AllianceScores::AddPlayerPoints(
    Player& player, std::string_view event, int points, std::string_view kind, int mostADay) {
    int& count = CountToday(fmt::format("{} {}", event, kind), player);
    if (count >= mostADay) return false;
    ++count;
    player.Social.Brought[KeyOf(event, mCommunity.GetCalendar().Latest(event, Clock::UnixMilliseconds()).Begin)] +=
        points;
    mCommunity.SaveSoon(player);
    return true;
}

void AllianceScores::OnPlayerAction(Player& player, const PlayerAction& action) {
    if (action.Is == PlayerAction::Kind::RAID_LOST) return;
    if (action.Is == PlayerAction::Kind::HELP) {
        AddPoints(player, "table", mPoints.Help, "help", mPoints.Helps);
        return;
    }
    AddPoints(player, "table", mPoints.Fight, "fight", mPoints.Fights);
    AllianceRecord* enemy = mCommunity.Get<Alliances>().Find(mEnemy);
    const bool isEnemys = enemy && action.Captain && mCommunity.AllianceOf(action.Captain) == mEnemy;
    if (!isEnemys || player.Social.Alliance == mEnemy) return;
    int points = mPoints.Fleet;
    if (action.IsBase) points = enemy->Ranks.contains(action.Captain) ? mPoints.OfficersBase : mPoints.Base;
    if (!AddPoints(player, "war", points, "fight", mPoints.FightsInWar)) return;
    const Random chance = SeededRandom(fmt::format("deed {} {}", player.Id, Clock::UnixMilliseconds()));
    if (Random(chance).Unit() < 0.25f)
        mCommunity.Get<Chat>().Captains().React(player, "war.deed", "alliance", {0.1f, 0.6f}, {{"n", ToText(points)}});
}

int AllianceScores::PointsOf(const Player& player, std::string_view event, int64_t now) const {
    const int64_t begin = mCommunity.GetCalendar().Latest(event, now).Begin;
    const auto brought = player.Social.Brought.find(KeyOf(event, begin));
    return brought == player.Social.Brought.end() ? 0 : brought->second;
}

int AllianceScores::AllianceFoughtFor(const Player& player, std::string_view event, int64_t now) const {
    const int64_t begin = mCommunity.GetCalendar().Latest(event, now).Begin;
    const auto side = player.Social.Sides.find(KeyOf(event, begin));
    return side == player.Social.Sides.end() ? player.Social.Alliance : side->second;
}

int AllianceScores::FightsLeft(const Player& player) const {
    const auto count = player.Social.CountedByDay.find(KeyOfToday("war fight"));
    const int done = count == player.Social.CountedByDay.end() ? 0 : count->second;
    return std::max(mPoints.FightsInWar - done, 0);
}

int AllianceScores::PlayersPoints(int alliance, std::string_view event, int64_t begin) const {
    const std::string key = KeyOf(event, begin);
    int points = 0;
    for (const auto& player : mCommunity.GetCore().GetWorld().Players()) {
        const auto side = player->Social.Sides.find(key);
        const auto brought = player->Social.Brought.find(key);
        if (side != player->Social.Sides.end() && side->second == alliance && brought != player->Social.Brought.end())
            points += brought->second;
    }
    return points;
}

double AllianceScores::ElapsedPart(const EventTime& time, int64_t now) {
    if (time.End <= time.Begin) return 0;
    const double passed = static_cast<double>(std::min(now, time.End) - time.Begin);
    return std::clamp(passed / static_cast<double>(time.End - time.Begin), 0.0, 1.0);
}

int AllianceScores::TablePoints(int alliance, int64_t now) const {
    const EventTime time = mCommunity.GetCalendar().Latest("table", now);
    const float mood = SeededRandom(KeyOf("table", time.Begin)).Range(0.9f, 1.1f);
    const double members = mTableADay * mCommunity.GetCalendar().PlannedDaysOf("table") * ElapsedPart(time, now) * mood;
    return static_cast<int>(members) + PlayersPoints(alliance, "table", time.Begin);
}

// Chance decides how many points each computer player and each alliance gets in a war. An alliance's total doesn't
// depend on the number of its members.
std::vector<AllianceScores::Share> AllianceScores::CaptainsShares(
    int alliance, bool isEnemy, const EventTime& war, int64_t now) const {
    std::vector<std::pair<int, double>> parts;
    double all = 0;
    for (const ComputerPlayer& person : mCommunity.GetComputerPlayers().All()) {
        if (mCommunity.AllianceOf(person.Id) != alliance) continue;
        const double form =
            SeededRandom(fmt::format("form {} {}", person.Id, war.Begin)).Range(mForm.first, mForm.second);
        parts.emplace_back(person.Id, person.Fights * form);
        all += parts.back().second;
    }
    const auto most = static_cast<float>(mMood);
    const double mood = 1 + SeededRandom(fmt::format("mood {} {}", isEnemy, war.Begin)).Range(-most, most);
    const double brings = mWarADay * mCommunity.GetCalendar().PlannedDaysOf("war") * ElapsedPart(war, now) * mood
        * (isEnemy ? mEnemyBrings : 1);
    std::vector<Share> shares;
    for (const auto& [who, part] : parts)
        shares.push_back({who, all > 0 ? static_cast<int>(std::lround(brings * part / all)) : 0});
    return shares;
}

std::vector<AllianceScores::Share> AllianceScores::WarShares(int alliance, int64_t now) const {
    const EventTime war = mCommunity.GetCalendar().Latest("war", now);
    std::vector<Share> shares = CaptainsShares(alliance, alliance == mEnemy, war, now);
    const std::string key = KeyOf("war", war.Begin);
    for (const auto& player : mCommunity.GetCore().GetWorld().Players()) {
        const auto side = player->Social.Sides.find(key);
        const auto brought = player->Social.Brought.find(key);
        if (side != player->Social.Sides.end() && side->second == alliance)
            shares.push_back({player->Id, brought == player->Social.Brought.end() ? 0 : brought->second});
    }
    return shares;
}

std::pair<int, int> AllianceScores::WarPoints(int alliance, int64_t now) const {
    const auto sum = [&](int side) {
        int points = 0;
        for (const Share& share : WarShares(side, now)) points += share.Points;
        return points;
    };
    return {alliance ? sum(alliance) : 0, sum(mEnemy)};
}

}  // namespace qd::server
