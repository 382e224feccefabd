#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/Maps/Maps.h"
#include "LocalServer/Social/Chat/Chat.h"
#include "LocalServer/Social/Community.h"
#include "LocalServer/World/Record.h"
#include "LocalServer/World/Story.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

namespace qd::server {

static constexpr int64_t MINUTE = 60'000;

static int64_t HoursToMilliseconds(double count) { return std::llround(count * static_cast<double>(Calendar::HOUR)); }

void Alliances::Load(const Json& people) {
    const Json &membership = people.at("membership"), &help = people.at("help"), &vote = people.at("vote");
    mRules.Members = membership.at("members");
    mRules.LevelToFound = membership.at("levelToFound");
    mRules.LeaveAfterMinutes = membership.at("leaveAfterMinutes");
    membership.at("answersAfterHours").get_to(mRules.AnswersAfterHours);
    mRules.ComeEveryHours = membership.at("ownAlliance").at("comeEveryHours");
    mRules.MostWhoCome = membership.at("ownAlliance").at("most");
    mRules.AgainAfterDays = membership.at("ownAlliance").at("againAfterDays");
    mRules.OfficerDays = membership.at("officerAfter").at("days");
    mRules.OfficerHelps = membership.at("officerAfter").at("helps");
    mRules.Help.Percent = help.at("percent"), mRules.Help.Least = help.at("least"), mRules.Help.Most = help.at("most");
    mRules.Help.Helpers = help.at("helpers");
    help.at("firstAfter").get_to(mRules.Help.FirstAfter);
    help.at("nextAfter").get_to(mRules.Help.NextAfter);
    help.at("works").get_to(mRules.Help.Works);
    mRules.Help.MostAtOnce = help.at("asks").at("open").at(1);
    mRules.Help.EveryMinutes = help.at("asks").at("everyMinutes");
    mRules.Help.LastHours = help.at("asks").at("lastHours");
    mRanks.clear(), mMoves.clear();
    for (const Json& rank : people.at("ranks"))
        mRanks.push_back({rank.at("name"), rank.at("public"), rank.at("private")});
    for (const Json& move : people.at("moves").at("list")) {
        const bool toPlayer = move.at("to").is_string();
        mMoves.push_back({move.at("day"), move.at("who"), move.value("from", 0),
            toPlayer ? 0 : move.at("to").get<int>(), move.at("hour"), toPlayer});
    }
    mVote = {vote.at("leader"), vote.at("follows"), vote.at("stay"), vote.at("kick"), vote.at("inactiveHours"),
        vote.at("voteHours"), vote.at("kickHours")};

    mTakesFromLevel.clear();
    for (const Json& one : people.at("alliances"))
        if (one.contains("takesFromLevel")) mTakesFromLevel[one.at("id")] = one.at("takesFromLevel");

    std::vector<AllianceRecord>& known = mCommunity.Record().Alliances;
    if (!known.empty()) return;
    std::map<std::string, int> ids;
    for (const Json& one : people.at("alliances")) {
        AllianceRecord& alliance = known.emplace_back(ReadRecord<AllianceRecord>(one));
        alliance.Ranks[one.at("leader")] = LEADER;
        for (const int officer : one.at("officers")) alliance.Ranks[officer] = OFFICER;
        ids[alliance.Tag] = alliance.Id;
    }
    for (const Json& stance : people.at("stances")) Find(ids[stance.at(0)])->Stances[ids[stance.at(1)]] = stance.at(2);
    for (AllianceRecord& alliance : known) CreateFeed(alliance);
}

// The feed of an alliance tells what has happened in it. Alliances of computer players existed before the first player
// came, so this function writes what happened then.
void Alliances::CreateFeed(AllianceRecord& alliance) const {
    std::vector<int> members = MembersOf(alliance.Id);
    std::ranges::stable_sort(members, {}, [&](int member) { return RankOf(alliance, member); });
    std::vector<std::string> lines;
    for (const int member : members) {
        const ComputerPlayer* person = mCommunity.GetComputerPlayers().Find(member);
        if (!person) continue;
        const Rank rank = RankOf(alliance, member);
        const std::string name = NameWithUnderscores(person->Name);
        if (rank == LEADER)
            lines.push_back(
                fmt::format("{},{},{},|,{},acr", name, alliance.Tag, NameWithUnderscores(alliance.Name), member));
        else lines.push_back(fmt::format("{},,|,{},aj", name, member));
        if (rank == OFFICER)
            lines.push_back(
                fmt::format("{},{},,|,{},ar,{},1", mRanks[rank].Name, name, member, FIRST_RANK + int{rank}));
    }
    constexpr int64_t TIME_BETWEEN = 41 * Calendar::HOUR;
    int64_t date = Clock::UnixMilliseconds() - (std::ssize(lines) + 1) * TIME_BETWEEN;
    for (const std::string& line : lines) alliance.Feed.push_back({date += TIME_BETWEEN, line});
}

// ---- Who is in which alliance ----

AllianceRecord* Alliances::Find(int id) {
    std::vector<AllianceRecord>& all = mCommunity.Record().Alliances;
    const auto found = std::ranges::find(all, id, &AllianceRecord::Id);
    return found == all.end() ? nullptr : &*found;
}

int Alliances::AllianceOf(int person) const {
    if (const Player* player = mCommunity.GetCore().GetWorld().Find(person)) return player->Social.Alliance;
    const std::map<int, int>& moved = mCommunity.Record().Members;
    if (const auto found = moved.find(person); found != moved.end()) return found->second;
    const ComputerPlayer* captain = mCommunity.GetComputerPlayers().Find(person);
    return captain ? captain->Alliance : 0;
}

bool Alliances::IsOnSideOf(int person, int other) const {
    const int own = AllianceOf(person), theirs = AllianceOf(other);
    const std::vector<AllianceRecord>& all = mCommunity.Record().Alliances;
    const auto found = std::ranges::find(all, own, &AllianceRecord::Id);
    if (!own || !theirs || found == all.end()) return false;
    const auto stance = found->Stances.find(theirs);
    return own == theirs || (stance != found->Stances.end() && stance->second == FRIENDLY);
}

std::vector<int> Alliances::MembersOf(int alliance) const {
    std::vector<int> members;
    for (const auto& player : mCommunity.GetCore().GetWorld().Players())
        if (player->Social.Alliance == alliance) members.push_back(player->Id);
    for (const ComputerPlayer& person : mCommunity.GetComputerPlayers().All())
        if (AllianceOf(person.Id) == alliance) members.push_back(person.Id);
    return members;
}

Alliances::Rank Alliances::RankOf(const AllianceRecord& alliance, int person) const {
    const auto rank = alliance.Ranks.find(person);
    return rank == alliance.Ranks.end() ? MEMBER : static_cast<Rank>(rank->second);
}

int Alliances::MedalsOf(int alliance) const {
    const int64_t now = Clock::UnixMilliseconds();
    int medals = 0;
    for (const int member : MembersOf(alliance)) {
        const ComputerPlayer* person = mCommunity.GetComputerPlayers().Find(member);
        medals += person ? mCommunity.GetComputerPlayers().MedalsOf(*person, mCommunity.GetCalendar(), now)
                         : mCommunity.GetCore().GetWorld().Find(member)->Social.Medals;
    }
    return medals;
}

bool Alliances::May(const Player& player, Permission permission) {
    const AllianceRecord* alliance = Own(player);
    if (!alliance) return false;
    const RankRow& rank = mRanks[RankOf(*alliance, player.Id)];
    return (alliance->IsPublic ? rank.Public : rank.Private) & permission;
}

bool Alliances::IsLocked(const Player& player) const { return mCommunity.GetAllianceScores().IsBound(player, "war"); }

void Alliances::RefuseTo(Player& player, std::string_view code, std::string_view value) {
    const BaseObject* own = player.Base.Find("BaseAlliance");
    if (!own) return;
    std::string lines;
    if (value.empty()) AppendLine(lines, 'v', own->Id, code);
    else AppendLine(lines, 'v', own->Id, code, value);
    mCommunity.TellBase(player, lines);
}

// ---- Joining and leaving ----

static void SetPlayerAlliance(Community& community, Player& player, int alliance) {
    BaseChange base = community.Change(player);
    player.Social.Alliance = alliance;
    player.Social.Joined = alliance ? Clock::UnixMilliseconds() : 0;
    if (BaseObject* own = player.Base.Find("BaseAlliance")) {
        base.Set(*own, "allianceId", Value(ToText(alliance)));
        base.Set(*own, "joinTime", Value(ToText(player.Social.Joined)));
    }
    community.TellBase(player, base);
    community.GetMaps().TellAlliance(player.Id);
}

void Alliances::ForgetRequests(int who) {
    for (AllianceRecord& alliance : mCommunity.Record().Alliances)
        if (std::erase_if(alliance.Requests, [who](const JoinRequest& request) { return request.Who == who; }))
            TellMembers(alliance, fmt::format("d,{}\n", FIRST_REQUEST + who));
}

void Alliances::EndRequests(Player& player) {
    BaseChange base = mCommunity.Change(player);
    ForgetRequests(player.Id);
    while (const BaseObject* request = player.Base.Find("BaseAllianceInviteRequest")) {
        base.Tell('v', request->Id, "d");
        base.Remove(request->Id);
    }
    mCommunity.TellBase(player, base);
}

void Alliances::EndRequest(Player& player, AllianceRecord& alliance) {
    if (std::erase_if(alliance.Requests, [&](const JoinRequest& request) { return request.Who == player.Id; }))
        TellMembers(alliance, fmt::format("d,{}\n", FIRST_REQUEST + player.Id));
    EndWays(player, "BaseAllianceInviteRequest", alliance.Id);
    mCommunity.SaveSoon(player);
}

void Alliances::Join(Player& player, AllianceRecord& alliance, std::string_view how) {
    EndRequests(player);
    SetPlayerAlliance(mCommunity, player, alliance.Id);
    TellAll(player);
    for (const Player* member : mCommunity.OnlinePlayers())
        if (member != &player && member->Social.Alliance == alliance.Id)
            mCommunity.Tell(
                *member, fmt::format("alli client msg {} {}", alliance.Id, MemberLines(alliance, player.Id, *member)));
    TellSize(alliance);
    const Profile profile = mCommunity.ProfileOf(player.Id, player);
    if (how == "cr")
        AddEvent(alliance,
            fmt::format("{},{},{},|,{},acr", NameWithUnderscores(profile.Name), alliance.Tag,
                NameWithUnderscores(alliance.Name), player.Id));
    else
        AddEvent(alliance, fmt::format("{},{},|,{},aj", NameWithUnderscores(profile.Name), profile.VipRank, player.Id));
    TellPlayersOwn(player, how, alliance);
    Chat& chat = mCommunity.Get<Chat>();
    chat.ChangeAlliance(player, 0, alliance.Id);
    chat.TellMembers(alliance.Id, "mjoin", player.Id);
    chat.AnnounceTo(player, alliance);
    player.Social.StoryDates.try_emplace(story::JOINED, player.Social.Joined);
    if (mCommunity.HasNeighbours())
        for (float after = 0.1f; after < 1; after += 0.3f)
            chat.Captains().React(player, "welcome", "alliance", {after, after + 0.2f});
    player.Social.NextWork = player.Social.Joined + 4 * MINUTE;
    mCommunity.SaveSoon(player);
    mCommunity.RunDueWorkSoon();
}

void Alliances::Leave(Player& player, std::string_view how) {
    AllianceRecord* alliance = Own(player);
    if (!alliance) return;
    const Profile profile = mCommunity.ProfileOf(player.Id, player);
    mCommunity.Get<Chat>().ChangeAlliance(player, alliance->Id, 0);
    SetPlayerAlliance(mCommunity, player, 0);
    player.Social.Works.clear();
    player.Social.StoryDates[story::LEFT + alliance->Tag] = Clock::UnixMilliseconds();
    std::erase(alliance->Captains, player.Id);
    alliance->Votes.erase(player.Id);
    const bool hasLed = RankOf(*alliance, player.Id) == LEADER;
    alliance->Ranks.erase(player.Id);
    AddEvent(
        *alliance, fmt::format("{},{},|,{},{}", NameWithUnderscores(profile.Name), profile.VipRank, player.Id, how));
    TellSize(*alliance);
    mCommunity.Get<Chat>().TellMembers(alliance->Id, "mleave", player.Id);
    TellPlayersOwn(player, how == "aki" ? "ki" : "lf", *alliance);
    mCommunity.SaveSoon(player);
    if (hasLed) FindLeader(*alliance);
}

// Makes the member with the highest rank the new leader, but nobody who has been away for long if there is somebody
// else. If several have this rank, the one with the most medals is chosen. An alliance without members is deleted.
void Alliances::FindLeader(AllianceRecord& alliance, int except) {
    std::vector<int> members = MembersOf(alliance.Id);
    std::erase(members, except);
    if (members.empty()) {
        const int gone = alliance.Id;
        for (const auto& player : mCommunity.GetCore().GetWorld().Players()) EndRequestsAndInvitations(gone, *player);
        for (AllianceRecord& other : mCommunity.Record().Alliances)
            if (other.Stances.erase(gone))
                TellMembers(other,
                    fmt::format(
                        "d,{}\ni,AllianceRelations,cur,{}\n", FIRST_RELATION + gone, CountRelations(other, false)));
        std::erase_if(mCommunity.Record().Alliances, [gone](const AllianceRecord& one) { return one.Id == gone; });
        return mCommunity.SaveSoon();
    }
    const auto standing = [&](int member) {
        const Player* player = mCommunity.GetCore().GetWorld().Find(member);
        const bool isAway = player && IsLongAgo(mCommunity.ProfileOf(member, *player).LastSeen);
        return std::tuple(isAway, RankOf(alliance, member), player ? -player->Social.Medals : 0);
    };
    SetRank(alliance, *std::ranges::min_element(members, {}, standing), LEADER);
}

bool Alliances::IsLedByCaptain(int alliance) {
    const AllianceRecord* known = Find(alliance);
    return known && std::ranges::any_of(known->Ranks, [this](const auto& rank) {
        return rank.second == LEADER && mCommunity.GetComputerPlayers().Find(rank.first);
    });
}

void Alliances::SetRank(AllianceRecord& alliance, int who, Rank rank) {
    const bool isPromotion = rank < RankOf(alliance, who);
    if (rank == MEMBER) alliance.Ranks.erase(who);
    else alliance.Ranks[who] = rank;
    std::string lines;
    AppendLine(lines, 's', who, "rank", FIRST_RANK + rank);
    TellMembers(alliance, lines);
    std::string name;
    if (const ComputerPlayer* person = mCommunity.GetComputerPlayers().Find(who)) name = person->Name;
    else name = PlayerName(mCommunity.GetCore().GetWorld().Find(who)->Base);
    AddEvent(alliance,
        fmt::format("{},{},,|,{},ar,{},{}", mRanks[rank].Name, NameWithUnderscores(name), who, FIRST_RANK + rank,
            isPromotion ? 1 : 0));
}

void Alliances::MoveCaptain(int who, int to, const char* how) {
    const int from = AllianceOf(who);
    const ComputerPlayer* person = mCommunity.GetComputerPlayers().Find(who);
    if (!person || from == to) return;
    Chat& chat = mCommunity.Get<Chat>();
    mCommunity.Record().Members[who] = to;
    if (to) ForgetRequests(who);
    mCommunity.GetMaps().TellAlliance(who);
    if (AllianceRecord* left = Find(from)) {
        left->Ranks.erase(who);
        left->Votes.erase(who);
        std::erase(left->Captains, who);
        ForgetWorks(who, from);
        AddEvent(*left, fmt::format("{},,|,{},{}", NameWithUnderscores(person->Name), who, how));
        TellSize(*left);
        chat.TellMembers(from, "mleave", who);
    }
    if (AllianceRecord* joined = Find(to)) {
        for (const Player* member : mCommunity.OnlinePlayers())
            if (member->Social.Alliance == to)
                mCommunity.Tell(*member, fmt::format("alli client msg {} {}", to, MemberLines(*joined, who, *member)));
        TellSize(*joined);
        AddEvent(*joined, fmt::format("{},,|,{},aj", NameWithUnderscores(person->Name), who));
        // `MemberLines` couldn't know this yet, since it reads the date from the event
        TellMembers(*joined, fmt::format("s,{},joined,{}\n", who, joined->Feed.back().Date / 1000));
        chat.TellMembers(to, "mjoin", who);
    }
    for (Player* player : mCommunity.OnlinePlayers()) {
        const int own = player->Social.Alliance;
        if (own && own == to) chat.Captains().React(*player, "joined", "alliance", {2, 4}, {{"name", person->Name}});
        if (own && own == from) chat.Captains().React(*player, "left", "alliance", {2, 4}, {{"name", person->Name}});
    }
    mCommunity.SaveSoon();
}

void Alliances::Invite(Player& player, int alliance) {
    // A player needs no second invitation to the same alliance.
    for (const BaseObject& object : player.Base.Objects)
        if (object.Type == "BaseAllianceIncomingInvite" && TextIn(object.Values, "alliance") == ToText(alliance))
            return;
    BaseChange base = mCommunity.Change(player);
    BaseObject& invite = base.Make("BaseAllianceIncomingInvite");
    invite.Values = {{"alliance", Value(ToText(alliance))}, {"viewed", 0}};
    AppendObject(base.Lines, invite);
    base.Tell('v', invite.Id, "iv");
    mCommunity.TellBase(player, base);
}

void Alliances::InviteCaptain(int who, int alliance) {
    const int64_t now = Clock::UnixMilliseconds();
    AllianceRecord* inviting = Find(alliance);
    if (!inviting || !mCommunity.GetComputerPlayers().Find(who)) return;
    inviting->Invited.try_emplace(who, now + 1000 * SeededRandom(fmt::format("invited {} {}", who, now)).Range(20, 90));
    mCommunity.SaveSoon();
    mCommunity.RunDueWorkSoon();
}

// Computer players answer an invitation after a while. They accept it if they have no alliance.
void Alliances::AnswerInvitations(int64_t now, int64_t& next) {
    std::vector<std::pair<int, int>> due;
    for (const AllianceRecord& alliance : mCommunity.Record().Alliances)
        for (const auto& [who, answer] : alliance.Invited)
            if (answer <= now) due.emplace_back(who, alliance.Id);
            else next = std::min(next, answer);
    for (const auto& [who, alliance] : due) {
        Find(alliance)->Invited.erase(who);
        if (AllianceOf(who) == 0 && HasRoom(alliance)) MoveCaptain(who, alliance);
    }
}

void Alliances::EndRequestsAndInvitations(int alliance, Player& player) {
    for (const char* type : {"BaseAllianceIncomingInvite", "BaseAllianceInviteRequest"})
        EndWays(player, type, alliance);
}

void Alliances::EndWays(Player& player, std::string_view type, int alliance) {
    BaseChange base = mCommunity.Change(player);
    std::vector<int> ended;
    for (const BaseObject& object : player.Base.Objects)
        if (object.Type == type && TextIn(object.Values, "alliance") == ToText(alliance)) ended.push_back(object.Id);
    for (const int id : ended) base.Tell('v', id, "d"), base.Remove(id);
    mCommunity.TellBase(player, base);
}

void Alliances::OnConnected(Player& player) {
    BaseObject* own = player.Base.Find("BaseAlliance");
    if (player.Social.Alliance && !Find(player.Social.Alliance)) SetPlayerAlliance(mCommunity, player, 0);
    else if (own && TextIn(own->Values, "allianceId") != ToText(player.Social.Alliance))
        SetPlayerAlliance(mCommunity, player, player.Social.Alliance);
    TellOnline(player.Id, true, Clock::UnixMilliseconds());
    if (AllianceRecord* led = Own(player); led && led->LastVote && RankOf(*led, player.Id) == LEADER) EndVote(*led);
    TellAll(player, ServerCore::Devices::ASKING);
    if (!player.Social.Alliance) return;
    player.Social.NextWork = std::max<int64_t>(player.Social.NextWork, Clock::UnixMilliseconds() + MINUTE);
}

void Alliances::OnDisconnected(Player& player) { TellOnline(player.Id, false, Clock::UnixMilliseconds()); }

// ---- What changes with time ----

int64_t Alliances::RunDueWork(int64_t now) {
    int64_t next = NEVER;
    UpdateHelpRequests(now, next);
    TellPlayersProgress();
    if (!mCommunity.HasNeighbours()) return next;
    AnswerJoinRequests(now, next);
    AnswerInvitations(now, next);
    RunDueMoves(now, next);
    UpdateVote(now, next);
    TellWhoIsOnline(now, next);
    TellDailyMedals(now);
    for (Player* player : mCommunity.OnlinePlayers()) PromoteHelper(*player, now);
    return next;
}

// Computer players answer requests to join their alliances. Computer players without an alliance ask to join an
// alliance that a player leads.
void Alliances::AnswerJoinRequests(int64_t now, int64_t& next) {
    std::vector<std::pair<int, int>> due;  // the alliance, and the person who wants to join
    for (const AllianceRecord& alliance : mCommunity.Record().Alliances)
        for (const JoinRequest& request : alliance.Requests) {
            // If a player led the alliance when the request was made, there is no date for the answer. Old saves have
            // no such dates either.
            const bool isOld = !request.Answer && IsLedByCaptain(alliance.Id);
            if (isOld || (request.Answer && request.Answer <= now)) due.emplace_back(alliance.Id, request.Who);
            else if (request.Answer) next = std::min(next, request.Answer);
        }
    for (const auto& [id, who] : due) {
        Player* player = mCommunity.GetCore().GetWorld().Find(who);
        AllianceRecord& alliance = *Find(id);
        const auto request = std::ranges::find(alliance.Requests, who, &JoinRequest::Who);
        if (request != alliance.Requests.end() && request->By) {  // a member has proposed this person
            alliance.Requests.erase(request);
            TellMembers(alliance, fmt::format("d,{}\n", FIRST_REQUEST + who));
            mCommunity.SaveSoon();
            if (AllianceOf(who) || !HasRoom(id)) continue;
            if (player) Invite(*player, id);
            else InviteCaptain(who, id);
            continue;
        }
        if (!player) continue;
        BaseChange base = mCommunity.Change(*player);
        const auto level = mTakesFromLevel.find(id);
        const bool isFit = level == mTakesFromLevel.end() || base.BridgeLevel() >= level->second,
                   isTaken = isFit && !player->Social.Alliance && HasRoom(id);
        player->Social.StoryDates[(isTaken ? story::ACCEPTED_BY : story::DECLINED_BY) + alliance.Tag] = now;
        if (isTaken) Join(*player, alliance);
        else EndRequest(*player, alliance);
    }
    for (const auto& player : mCommunity.GetCore().GetWorld().Players()) {
        AllianceRecord* own = Own(*player);
        if (!own || RankOf(*own, player->Id) != LEADER) continue;
        int64_t last = own->Requests.empty() ? player->Social.Joined : own->Requests.back().Date;
        for (const auto& [who, date] : own->Refused) last = std::max(last, date);
        for (const AllianceEvent& event : own->Feed)
            if (own->IsPublic && event.Line.ends_with(",aj")) last = std::max(last, event.Date);
        const int64_t time = last + HoursToMilliseconds(mRules.ComeEveryHours);
        const auto isCaptain = [&](int member) { return mCommunity.GetComputerPlayers().Find(member) != nullptr; };
        const auto come = std::ranges::count_if(MembersOf(own->Id), isCaptain);
        const bool isEnough = come + (own->IsPublic ? 0 : std::ssize(own->Requests)) >= mRules.MostWhoCome;
        if (time > now) {
            next = std::min(next, time);
            continue;
        }
        for (const ComputerPlayer& person : mCommunity.GetComputerPlayers().All()) {
            const bool hasAsked = std::ranges::count(own->Requests, person.Id, &JoinRequest::Who) > 0;
            const auto refused = own->Refused.find(person.Id);
            const bool isTooSoon = refused != own->Refused.end()
                && now - refused->second < HoursToMilliseconds(24 * mRules.AgainAfterDays);
            if (AllianceOf(person.Id) || isTooSoon || (hasAsked ? !own->IsPublic : isEnough)) continue;
            if (own->IsPublic) {  // nobody has to ask
                if (HasRoom(own->Id)) MoveCaptain(person.Id, own->Id);
                break;
            }
            own->Requests.push_back({person.Id, now});
            const std::string lines = RequestLines(own->Requests.back(), *player);
            TellMembers(*own, lines + fmt::format("v,{},ivr\n", FIRST_REQUEST + person.Id));
            mCommunity.SaveSoon();
            break;
        }
    }
}

void Alliances::RunDueMoves(int64_t now, int64_t& next) {
    const Calendar& dates = mCommunity.GetCalendar();
    int64_t& until = mCommunity.Record().MovesUntil;
    if (until == 0) until = dates.Begin();
    const int month = (dates.DayOf(now) - 1) / dates.DaysInMonth();
    const int first = (dates.DayOf(until) - 1) / dates.DaysInMonth();
    for (int which = first; which <= month; ++which)
        for (const Move& move : mMoves) {
            const int64_t date = dates.Date(which * dates.DaysInMonth() + move.Day, move.Hour);
            if (date > now) next = std::min(next, date);
            const bool isDue = !move.ToPlayer && date > until && date <= now && AllianceOf(move.Who) == move.From;
            if (isDue && (!move.To || HasRoom(move.To))) MoveCaptain(move.Who, move.To);
        }
    until = now;
    // Some computer players follow a player into a new alliance, an hour after the player has joined it.
    for (const Move& move : mMoves) {
        if (!move.ToPlayer || AllianceOf(move.Who) || now < dates.Date(move.Day, move.Hour)) continue;
        for (const Player* player : mCommunity.OnlinePlayers()) {
            const AllianceRecord* own = Own(*player);
            const bool isWelcome = own && !own->Refused.contains(move.Who) && HasRoom(own->Id);
            if (isWelcome && now - player->Social.Joined >= Calendar::HOUR) return MoveCaptain(move.Who, own->Id);
        }
    }
}

// Deletes the votes, and returns the lines that tell members about it.
static std::string ForgetVotes(AllianceRecord& alliance) {
    std::string lines;
    for (const auto& [member, vote] : std::exchange(alliance.Votes, {})) AppendLine(lines, 'i', member, "vote", -1);
    return lines;
}

bool Alliances::IsMissed(const AllianceRecord& alliance, int member, const Profile& profile) const {
    return RankOf(alliance, member) == LEADER && IsLongAgo(profile.LastSeen);
}

bool Alliances::IsLongAgo(int64_t seen) const {
    return Clock::UnixMilliseconds() - seen >= HoursToMilliseconds(mVote.InactiveHours);
}

void Alliances::BeginVote(AllianceRecord& alliance, int64_t date) {
    alliance.LastVote = date;
    TellMembers(alliance, ForgetVotes(alliance) + fmt::format("i,{},lastVote,{}\n", INFO, date / 1000));
    mCommunity.SaveSoon();
}

void Alliances::EndVote(AllianceRecord& alliance) {
    alliance.LastVote = 0;
    TellMembers(alliance, ForgetVotes(alliance) + fmt::format("i,{},lastVote,0\n", INFO));
    mCommunity.SaveSoon();
}

// In one alliance, the leader goes away for some days each month. The members then vote on whether she stays leader.
// The votes of computer players are evenly split, so the player's vote decides.
void Alliances::UpdateVote(int64_t now, int64_t& next) {
    const EventTime time = mCommunity.GetComputerPlayers().VoteTime(mCommunity.GetCalendar(), now);
    AllianceRecord* alliance = Find(AllianceOf(mVote.Leader));
    if (!alliance) return;
    next = std::min(next, time.Begin > now ? time.Begin : NEVER);
    const bool isVoting = time.IsOpen(now) && RankOf(*alliance, mVote.Leader) == LEADER;
    if (isVoting && alliance->LastVote != time.Begin) {
        BeginVote(*alliance, time.Begin);
        std::string lines = fmt::format("i,{},active,0\n", mVote.Leader);
        for (const auto& [members, vote] : {std::pair(&mVote.Stay, 0), {&mVote.Kick, 1}})
            for (const int member : *members)
                if (AllianceOf(member) == alliance->Id) {
                    alliance->Votes[member] = vote;
                    AppendLine(lines, 'i', member, "vote", vote);
                }
        TellMembers(*alliance, lines);
    }
    if (alliance->LastVote && !time.IsOpen(now)) {  // the leader has returned and leads again, whatever the result was
        const std::map<int, int> votes = alliance->Votes;
        TellMembers(*alliance, fmt::format("i,{},active,1\n", mVote.Leader));
        EndVote(*alliance);
        const bool hasOtherLed = RankOf(*alliance, mVote.Leader) != LEADER;
        if (hasOtherLed) {
            const auto leader = std::ranges::find(alliance->Ranks, LEADER, &std::pair<const int, int>::second);
            if (leader != alliance->Ranks.end()) SetRank(*alliance, leader->first, OFFICER);
            SetRank(*alliance, mVote.Leader, LEADER);
        }
        for (const auto& player : mCommunity.GetCore().GetWorld().Players()) {
            if (player->Social.Alliance != alliance->Id) continue;
            player->Social.StoryDates[story::VOTE_OVER] = now;
            player->Social.StoryDates.try_emplace(
                votes.contains(player->Id) ? story::VOTED : story::MISSED_THE_VOTE, now);
            std::map<std::string, int64_t>& told = player->Social.Chat.Events;
            for (const auto& [name, vote] : {std::pair("vote.stay", 0), {"vote.go", 1}})
                told[name] = std::ranges::count(votes, vote, &std::pair<const int, int>::second);
            told["vote.led"] = hasOtherLed;
            mCommunity.SaveSoon(*player);
        }
    }
    if (time.IsOpen(now)) next = std::min(next, time.Closes);
}

void Alliances::TellWhoIsOnline(int64_t now, int64_t& next) {
    // If no player is online, nothing needs to be sent. Players who connect later are told when each computer player
    // was last seen.
    if (mCommunity.OnlinePlayers().empty()) return mOnline.clear();
    const ComputerPlayers& people = mCommunity.GetComputerPlayers();
    // If this function hasn't run for an hour, the device was asleep. Members then need to know again when each
    // computer player was last seen.
    const bool hasSlept = now - std::exchange(mLookedAt, now) > Calendar::HOUR;
    for (const ComputerPlayer& person : people.All()) {
        const bool isOnline = people.IsOnline(person, mCommunity.GetCalendar(), now);
        const auto [known, isNew] = mOnline.try_emplace(person.Id, isOnline);
        const bool hasChanged = std::exchange(known->second, isOnline) != isOnline;
        if (!isNew && hasSlept) TellOnline(person.Id, isOnline, people.LastSeen(person, mCommunity.GetCalendar(), now));
        else if (hasChanged) TellOnline(person.Id, isOnline, now);
    }
    next = std::min(next, now + Calendar::HOUR / 12);
}

void Alliances::TellDailyMedals(int64_t now) {
    const int day = mCommunity.GetCalendar().DayOf(now);
    if (const int before = std::exchange(mDay, day); before == day || before == 0) return;
    for (const AllianceRecord& alliance : mCommunity.Record().Alliances) TellMedals(alliance, now);
}

void Alliances::TellPlayersProgress() {
    for (const Player* player : mCommunity.OnlinePlayers()) {
        const Profile profile = mCommunity.ProfileOf(player->Id, *player);
        const std::pair reached(profile.Level, profile.Medals);
        const auto known = mSentProgress.try_emplace(player->Id, reached).first;
        const AllianceRecord* alliance = Find(player->Social.Alliance);
        if (std::exchange(known->second, reached) != reached && alliance) TellReached(*alliance, player->Id, profile);
        if (alliance) TellLevels(*player, *alliance);
    }
}

// If a computer player leads the alliance, a player who has helped other members often becomes an officer after some
// days.
void Alliances::PromoteHelper(Player& player, int64_t now) {
    AllianceRecord* alliance = Own(player);
    if (!alliance || RankOf(*alliance, player.Id) != MEMBER || player.Social.HelpsGiven < mRules.OfficerHelps) return;
    if (!IsLedByCaptain(alliance->Id) || now - player.Social.Joined < HoursToMilliseconds(24 * mRules.OfficerDays))
        return;
    SetRank(*alliance, player.Id, OFFICER);
    player.Social.StoryDates.try_emplace(story::OFFICER, now);
    mCommunity.SaveSoon(player);
}

}  // namespace qd::server
