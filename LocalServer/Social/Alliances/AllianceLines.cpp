// Sends an alliance's data to its members.
#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/Social/Community.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

constexpr size_t MOST_EVENTS = 50, FIRST_EVENTS = 20;

void AddText(std::string& lines, int id, std::string_view key, std::string_view text) {
    AppendValueLine(lines, ToText(id), key, Value(std::string(text)));
}

void AddNumber(std::string& lines, int id, std::string_view key, int number) {
    AppendLine(lines, 'i', id, key, number);
}

}  // namespace

void Alliances::TellMembers(const AllianceRecord& alliance, const std::string& lines, int except) {
    for (const Player* player : mCommunity.OnlinePlayers())
        if (player->Social.Alliance == alliance.Id && player->Id != except)
            mCommunity.Tell(*player, fmt::format("alli client msg {} {}", alliance.Id, lines));
}

void Alliances::Rename(Player& player) {
    const AllianceRecord* own = Own(player);
    std::string lines;
    AddText(lines, player.Id, "name", mCommunity.ProfileOf(player.Id, player).Name);
    if (own) TellMembers(*own, lines);
}

void Alliances::TellOnline(int member, bool isOnline, int64_t seen) {
    const AllianceRecord* alliance = Find(AllianceOf(member));
    if (!alliance) return;
    std::string lines;
    AddNumber(lines, member, "online", isOnline ? 1 : 0);
    AddText(lines, member, "seen", ToText(seen / 1000));
    // After some time, clients mark a member as inactive. This line marks the member as active again.
    if (!IsLongAgo(seen)) AddNumber(lines, member, "active", 1);
    TellMembers(*alliance, lines, member);
}

void Alliances::TellSize(const AllianceRecord& alliance) {
    std::string lines;
    AddNumber(lines, INFO, "members", static_cast<int>(MembersOf(alliance.Id).size()));
    AddNumber(lines, INFO, "medals", MedalsOf(alliance.Id));
    TellMembers(alliance, lines);
}

void Alliances::TellReached(const AllianceRecord& alliance, int member, const Profile& profile) {
    std::string lines;
    AddNumber(lines, member, "level", profile.Level);
    AddNumber(lines, member, "medals", profile.Medals);
    AddNumber(lines, INFO, "medals", MedalsOf(alliance.Id));
    TellMembers(alliance, lines);
}

void Alliances::TellMedals(const AllianceRecord& alliance, int64_t now) {
    const ComputerPlayers& captains = mCommunity.GetComputerPlayers();
    std::string lines;
    for (const int member : MembersOf(alliance.Id))
        if (const ComputerPlayer* captain = captains.Find(member))
            AddNumber(lines, member, "medals", captains.MedalsOf(*captain, mCommunity.GetCalendar(), now));
    AddNumber(lines, INFO, "medals", MedalsOf(alliance.Id));
    TellMembers(alliance, lines);
}

// Sends the levels of computer players, which depend on the level of the player's own base.
void Alliances::TellLevels(const Player& player, const AllianceRecord& alliance) {
    std::string lines;
    for (const int member : MembersOf(alliance.Id)) {
        if (!mCommunity.GetComputerPlayers().Find(member)) continue;
        const int level = mCommunity.ProfileOf(member, player).Level;
        const auto [known, isNew] = mSentLevels.try_emplace({player.Id, member}, level);
        if (!isNew && std::exchange(known->second, level) != level) AddNumber(lines, member, "level", level);
    }
    if (!lines.empty()) mCommunity.Tell(player, fmt::format("alli client msg {} {}", alliance.Id, lines));
}

std::string Alliances::InfoLines(const AllianceRecord& alliance) const {
    std::string lines;
    AddText(lines, INFO, "name", alliance.Name);
    AddText(lines, INFO, "tag", alliance.Tag);
    // The rights of ranks depend on whether the alliance is public. So this value is sent before the ranks.
    AddNumber(lines, INFO, "public", alliance.IsPublic);
    AddText(lines, INFO, "language", alliance.Language);
    AddText(lines, INFO, "description", alliance.Description);
    AddText(lines, INFO, "announce", alliance.Announce);
    AddText(lines, INFO, "notices", alliance.Notices);
    AddText(lines, INFO, "noticesTime", ToText(alliance.NoticesTime));
    AddNumber(lines, INFO, "members", static_cast<int>(MembersOf(alliance.Id).size()));
    AddNumber(lines, INFO, "medals", MedalsOf(alliance.Id));
    AddNumber(lines, INFO, "maxCaptains", MOST_CAPTAINS);
    return lines;
}

// Returns the date at which a computer player joined. If the alliance's feed doesn't contain it, returns the date of
// the oldest entry or `otherwise`, whichever is earlier.
static int64_t JoinedAt(const AllianceRecord& alliance, int member, int64_t otherwise) {
    int64_t date = alliance.Feed.empty() ? otherwise : std::min(otherwise, alliance.Feed.front().Date);
    for (const AllianceEvent& event : alliance.Feed)
        for (const char* how : {"aj", "acr"})
            if (event.Line.ends_with(fmt::format(",{},{}", member, how))) date = event.Date;
    return date;
}

std::string Alliances::MemberLines(const AllianceRecord& alliance, int member, const Player& viewer) const {
    const Profile profile = mCommunity.ProfileOf(member, viewer);
    const Player* player = mCommunity.GetCore().GetWorld().Find(member);
    const int64_t joined = player ? player->Social.Joined
                                  : JoinedAt(alliance, member, mCommunity.GetCalendar().Begin());
    const auto vote = alliance.Votes.find(member);
    std::string lines;
    AppendLine(lines, 't', member, "AllianceMember");
    AddText(lines, member, "name", profile.Name);
    AddNumber(lines, member, "level", profile.Level);
    AddNumber(lines, member, "medals", profile.Medals);
    AddText(lines, member, "joined", ToText(joined / 1000));
    AddText(lines, member, "seen", ToText(profile.LastSeen / 1000));
    AddText(lines, member, "lastEvent", ToText(std::max(player ? player->Social.LastSeen : 0, joined)));
    AddNumber(lines, member, "vote", vote == alliance.Votes.end() ? -1 : vote->second);
    AddNumber(lines, member, "captain", std::ranges::count(alliance.Captains, member) ? 1 : 0);
    AddNumber(lines, member, "online", profile.IsOnline ? 1 : 0);
    AddText(lines, member, "rank", ToText(FIRST_RANK + RankOf(alliance, member)));
    AddNumber(lines, member, "active", IsMissed(alliance, member, profile) ? 0 : 1);
    AddText(lines, member, "playerId", ToText(member));
    return lines;
}

std::string Alliances::RequestLines(const JoinRequest& request, const Player& viewer) const {
    const int id = FIRST_REQUEST + request.Who;
    std::string lines;
    AppendLine(lines, 't', id, "AllianceInvite");
    AddText(lines, id, "source", ToText(request.By ? request.By : request.Who));
    AddText(lines, id, "target", ToText(request.Who));
    AddText(lines, id, "targetName", NameWithUnderscores(mCommunity.ProfileOf(request.Who, viewer).Name));
    return lines;
}

int Alliances::CountRelations(const AllianceRecord& alliance, bool areFriends) {
    return static_cast<int>(std::ranges::count_if(
        alliance.Stances, [&](const auto& relation) { return (relation.second == FRIENDLY) == areFriends; }));
}

std::string Alliances::RelationLines(const AllianceRecord& alliance, int other) const {
    const int id = FIRST_RELATION + other;
    std::string lines;
    AppendLine(lines, 't', id, "AllianceRelations");
    AddNumber(lines, id, "stance", alliance.Stances.at(other));
    AddText(lines, id, "target", ToText(other));
    return lines;
}

// Returns the lines that describe a `WorkNeedingHelp` to clients. "activityClass" comes last, since clients show the
// work when they receive it.
std::string Alliances::WorkLines(const WorkNeedingHelp& work, std::string_view about) {
    std::string lines;
    AppendLine(lines, 't', work.Id, "AlliancePlayerActivity");
    AddText(lines, work.Id, "owner", ToText(work.Owner));
    AddText(lines, work.Id, "activityName", work.Work);
    AddText(lines, work.Id, "moduleClass", work.Module);
    AddText(lines, work.Id, "activityClass", about);
    return lines;
}

void Alliances::TellAll(Player& player, ServerCore::Devices devices) {
    AllianceRecord* alliance = Own(player);
    if (!alliance) return;
    std::string lines;
    AppendLine(lines, 't', INFO, "AllianceInfo");
    lines += InfoLines(*alliance);
    for (int level = LEADER; level <= MEMBER; ++level) {
        const RankRow& rank = mRanks[static_cast<size_t>(level)];
        AppendLine(lines, 't', FIRST_RANK + level, "AllianceRank");
        AddText(lines, FIRST_RANK + level, "name", rank.Name);
        AddNumber(lines, FIRST_RANK + level, "level", level);
        AddNumber(lines, FIRST_RANK + level, "leader", level == LEADER ? 1 : 0);
        AddNumber(lines, FIRST_RANK + level, "permissions.public", rank.Public);
        AddNumber(lines, FIRST_RANK + level, "permissions.private", rank.Private);
    }
    for (const int member : MembersOf(alliance->Id)) lines += MemberLines(*alliance, member, player);
    for (const JoinRequest& request : alliance->Requests) lines += RequestLines(request, player);
    for (const auto& [other, stance] : alliance->Stances) lines += RelationLines(*alliance, other);
    AppendLine(lines, 'i', "AllianceRelations", "cur", CountRelations(*alliance, false));
    lines += HelpLines(player);
    if (alliance->LastVote) AddNumber(lines, INFO, "lastVote", static_cast<int>(alliance->LastVote / 1000));
    const size_t old = alliance->Feed.size() - std::min(alliance->Feed.size(), FIRST_EVENTS);
    for (const AllianceEvent& event : std::span(alliance->Feed).subspan(old))
        lines += fmt::format("vp,{},1,{}\n", event.Date, event.Line);
    lines += "vx\nhs\n";
    mCommunity.Tell(player, fmt::format("alli client msg {} {}", alliance->Id, lines), devices);
}

void Alliances::AddEvent(AllianceRecord& alliance, const std::string& line) {
    const int64_t now = Clock::UnixMilliseconds();
    alliance.Feed.push_back({now, line});
    if (alliance.Feed.size() > MOST_EVENTS) alliance.Feed.erase(alliance.Feed.begin());
    TellMembers(alliance, fmt::format("vp,{},1,{}\n", now, line));
    mCommunity.SaveSoon();
}

// Sends news about the player's own membership: "j" joined, "lf" left, "ki" removed by others, "cr" founded the
// alliance.
void Alliances::TellPlayersOwn(Player& player, std::string_view code, const AllianceRecord& alliance) {
    std::string lines;
    AppendLine(lines, "vp", Clock::UnixMilliseconds(), 1, NameWithUnderscores(alliance.Tag),
        NameWithUnderscores(alliance.Name), '|', -1, code);
    mCommunity.TellBase(player, lines);
}

}  // namespace qd::server
