// Handles players' orders about their alliance, such as inviting somebody or voting.
#include "LocalServer/Maps/Maps.h"
#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/Social/Chat/Chat.h"
#include "LocalServer/Social/Community.h"
#include "LocalServer/World/Story.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Text.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

constexpr size_t LEAST_NAME = 3, MOST_NAME = 24, LEAST_TAG = 2, MOST_TAG = 4;
constexpr size_t MOST_DESCRIPTION = 300, MOST_ANNOUNCE = 50, MOST_NOTICES = 500;
constexpr int MOST_RELATIONS = 10;  // the limit for an alliance's friends, and also for its enemies

std::string OneLine(std::string_view text, size_t most) {
    std::string line(Utf16Prefix(text, most));
    for (char& letter : line)
        if (static_cast<unsigned char>(letter) < ' ') letter = ' ';
    return line;
}

}  // namespace

// ---- What one may be called: questions and orders ask the same ----

bool Alliances::IsFreeName(std::string_view name, int except) const {
    const size_t length = Utf16Length(name);
    const bool isName = length >= LEAST_NAME && length <= MOST_NAME && PlainName(name) == name && name.front() != ' '
        && name.back() != ' ';
    return isName && std::ranges::none_of(ByMedals(), [&](const Summary& other) {
        return other.Id != except && EqualIgnoringCase(other.Name, name);
    });
}

// Whether a tag has only letters and digits of any script, and no other alliance uses it.
bool Alliances::IsFreeTag(std::string_view tag, int except) const {
    constexpr unsigned char FIRST_OTHER = 0x80;
    const auto isPlain = [](unsigned char letter) { return letter >= FIRST_OTHER || std::isalnum(letter) != 0; };
    const size_t length = Utf16Length(tag);
    const bool isTag = length >= LEAST_TAG && length <= MOST_TAG && IsUtf8(tag) && std::ranges::all_of(tag, isPlain);
    return isTag && std::ranges::none_of(ByMedals(), [&](const Summary& other) {
        return other.Id != except && EqualIgnoringCase(other.Tag, tag);
    });
}

struct AllianceOrders {
    Alliances& All;
    Player& By;
    const Words& Values;
    std::string_view Rest;  // the values of the order as one text
    AllianceRecord* Own = nullptr;

    struct Row {
        std::string_view Word;
        size_t Values;  // the smallest number of values
        bool IsForMembers;
        void (AllianceOrders::*Run)();
    };
    static const Row ROWS[];

    int Number(size_t index) const {
        int number = 0;
        return FromText(Values[index], number) ? number : 0;
    }
    bool Leads() const { return All.RankOf(*Own, By.Id) == Alliances::LEADER; }
    bool IsMember(int who) const { return who && All.AllianceOf(who) == Own->Id; }
    bool MustLead() const { return Leads() || RefuseRank(); }
    bool Needs(Alliances::Permission permission) const { return All.May(By, permission) || RefuseRank(); }
    bool RefuseRank() const { return All.RefuseTo(By, "ad", "adipf"), false; }
    // Refuses an order that would change nothing, for example because another officer has just done the same. The
    // client waits for an answer.
    void RefuseDone() const { All.RefuseTo(By, "ad", "alldone"); }
    void Tell(std::string_view key, std::string_view text) const {
        std::string lines;
        AppendValueLine(lines, ToText(Alliances::INFO), key, Value(std::string(text)));
        All.TellMembers(*Own, lines);
        All.mCommunity.SaveSoon();
    }
    bool IsFree(std::string_view name, std::string_view tag) const {
        const int own = Own ? Own->Id : 0;
        return All.IsFreeName(name, own) && All.IsFreeTag(tag, own);
    }

    // ---- Coming and going ----

    void Create() {
        std::vector<std::string_view> parts = Split(Rest, '|');
        const BaseObject* info = By.Base.Find("PlayerInfo");
        const int level = info ? NumberIn(info->Values, "playerLevel") : 0;
        const bool isGood = parts.size() >= 5 && IsFree(parts[0], parts[1]) && level >= All.mRules.LevelToFound;
        if (Own || !isGood) return All.RefuseTo(By, "crf");
        const std::string_view description = Rest.substr(static_cast<size_t>(parts[4].data() - Rest.data()));
        CommunityRecord& record = All.mCommunity.Record();
        AllianceRecord founded{.Id = record.NextId++, .Name = std::string(parts[0]), .Tag = std::string(parts[1])};
        founded.IsPublic = parts[2] != "0";
        founded.Language = PlainName(parts[3].substr(0, 8));
        founded.Description = OneLine(description, MOST_DESCRIPTION);
        founded.Ranks[By.Id] = Alliances::LEADER;
        record.Alliances.push_back(std::move(founded));
        AllianceRecord& alliance = record.Alliances.back();
        All.Join(By, alliance, "cr");
        By.Social.StoryDates.try_emplace(story::FOUNDED, Clock::UnixMilliseconds());
    }

    void Join() {
        AllianceRecord* alliance = All.Find(Number(0));
        if (Own || !alliance || !All.HasRoom(alliance->Id)) return All.RefuseTo(By, "jf");
        // The alliance isn't public any more, so the player asks to join it.
        if (!alliance->IsPublic) return Ask(), All.RefuseTo(By, "jr");
        All.Join(By, *alliance);
    }

    // When computer players will answer the request. 0: a player leads the alliance and must answer.
    int64_t AnswerOf(const AllianceRecord& alliance, int who, int64_t now) const {
        if (!All.IsLedByCaptain(alliance.Id)) return 0;
        const auto [least, most] = All.mRules.AnswersAfterHours;
        const double hours = SeededRandom(fmt::format("answer {} {}", who, now))
                                 .Range(static_cast<float>(least), static_cast<float>(most));
        return now + std::llround(hours * static_cast<double>(Calendar::HOUR));
    }

    void Ask() {
        AllianceRecord* alliance = All.Find(Number(0));
        if (Own || !alliance || !All.HasRoom(alliance->Id)) return All.RefuseTo(By, "jf");
        const auto known = std::ranges::find(alliance->Requests, By.Id, &JoinRequest::Who);
        if (known != alliance->Requests.end() && known->By == 0) return;
        if (known != alliance->Requests.end()) {  // another member has proposed this person, who doesn't know about it
            alliance->Requests.erase(known);
            All.TellMembers(*alliance, fmt::format("d,{}\n", Alliances::FIRST_REQUEST + By.Id));
        }
        const int64_t now = Clock::UnixMilliseconds();
        alliance->Requests.push_back({By.Id, now, AnswerOf(*alliance, By.Id, now)});
        All.TellMembers(*alliance,
            All.RequestLines(alliance->Requests.back(), By)
                + fmt::format("v,{},ivr\n", Alliances::FIRST_REQUEST + By.Id));
        BaseChange base = All.mCommunity.Change(By);
        BaseObject& request = base.Make("BaseAllianceInviteRequest");
        request.Values = {{"alliance", Value(ToText(alliance->Id))}, {"remainingTime", Value(-1.f)}};
        AppendObject(base.Lines, request);
        All.mCommunity.TellBase(By, base);
        All.mCommunity.RunDueWorkSoon();
    }

    // Members without the right to invite others can propose somebody to the officers.
    void Propose(int who) {
        if (All.AllianceOf(who) != 0) return RefuseDone();
        const int64_t now = Clock::UnixMilliseconds();
        Own->Requests.push_back({.Who = who, .Date = now, .Answer = AnswerOf(*Own, who, now), .By = By.Id});
        All.TellMembers(*Own,
            All.RequestLines(Own->Requests.back(), By) + fmt::format("v,{},ivr\n", Alliances::FIRST_REQUEST + who));
        All.mCommunity.SaveSoon();
        All.mCommunity.RunDueWorkSoon();
    }

    // Makes a person a member at once if they have asked to join. Others get an invitation.
    void Invite() {
        const int who = Number(0);
        const bool isWaiting = std::ranges::count(Own->Requests, who, &JoinRequest::Who) != 0;
        if (!isWaiting && !All.May(By, Alliances::INVITE)) return Propose(who);
        if (!Needs(Alliances::INVITE)) return;
        const bool isElsewhere = All.AllianceOf(who) != 0;
        // The request stays, since the alliance may have room later.
        if (!isElsewhere && !All.HasRoom(Own->Id)) return All.RefuseTo(By, "jf");
        const bool isProposed = std::ranges::any_of(
            Own->Requests, [&](const JoinRequest& one) { return one.Who == who && one.By != 0; });
        const bool hasAsked = std::erase_if(Own->Requests, [&](const JoinRequest& one) { return one.Who == who; });
        if (hasAsked) All.TellMembers(*Own, fmt::format("d,{}\n", Alliances::FIRST_REQUEST + who));
        if (isElsewhere) return All.mCommunity.SaveSoon();
        Player* player = All.mCommunity.GetCore().GetWorld().Find(who);
        if (player && hasAsked && !isProposed) All.Join(*player, *Own);
        else if (player) All.Invite(*player, Own->Id);
        else if (hasAsked) All.MoveCaptain(who, Own->Id);
        else All.InviteCaptain(who, Own->Id);
    }

    void Ignore() {
        const int who = Number(0);
        if (!Needs(Alliances::IGNORE_REQUEST)) return;
        const auto request = std::ranges::find(Own->Requests, who, &JoinRequest::Who);
        if (request == Own->Requests.end()) return;
        Own->Requests.erase(request);
        All.TellMembers(*Own, fmt::format("d,{}\n", Alliances::FIRST_REQUEST + who));
        if (Player* player = All.mCommunity.GetCore().GetWorld().Find(who)) All.EndRequest(*player, *Own);
        else Own->Refused[who] = Clock::UnixMilliseconds();
        All.mCommunity.SaveSoon();
    }

    void Leave() {
        const int64_t stayed = Clock::UnixMilliseconds() - By.Social.Joined;
        const bool isTooSoon = static_cast<double>(stayed) < All.mRules.LeaveAfterMinutes * 60'000;
        const bool isAlone = All.MembersOf(Own->Id).size() == 1;
        if (All.IsLocked(By) || (isTooSoon && !isAlone)) return All.RefuseTo(By, "fla");
        All.Leave(By, "alf");
    }

    void Kick() {
        const int who = Number(0);
        if (!IsMember(who)) return;
        if (All.RankOf(*Own, By.Id) >= All.RankOf(*Own, who)) return (void)RefuseRank();
        if (!Needs(Alliances::KICK)) return;
        Player* player = All.mCommunity.GetCore().GetWorld().Find(who);
        if (All.IsLocked(By) || (player && All.IsLocked(*player))) return All.RefuseTo(By, "fka");
        if (player) return All.Leave(*player, "aki");
        Own->Refused[who] = Clock::UnixMilliseconds();
        All.MoveCaptain(who, 0, "aki");
    }

    // ---- Ranks ----

    void SetRank() {
        const int who = Number(0), rank = Number(1) - Alliances::FIRST_RANK;
        const bool isRank = rank == Alliances::OFFICER || rank == Alliances::MEMBER;
        if (!isRank || !IsMember(who)) return;
        if (All.RankOf(*Own, By.Id) >= All.RankOf(*Own, who)) return (void)RefuseRank();
        if (!Needs(Alliances::CHANGE_RANK)) return;
        if (All.RankOf(*Own, who) == rank) return RefuseDone();
        All.SetRank(*Own, who, static_cast<Alliances::Rank>(rank));
    }

    void GiveLead() {
        const int who = Number(0);
        if (!MustLead() || !IsMember(who) || who == By.Id) return;
        All.SetRank(*Own, By.Id, Alliances::OFFICER);
        All.SetRank(*Own, who, Alliances::LEADER);
    }

    void SetCaptaincy() {
        const int who = Number(0);
        const bool isOn = Number(1) != 0, was = std::ranges::count(Own->Captains, who) > 0;
        if (!IsMember(who)) return;
        const bool isAbove = who == By.Id || All.RankOf(*Own, By.Id) < All.RankOf(*Own, who);
        if (!isAbove || All.RankOf(*Own, By.Id) == Alliances::MEMBER) return (void)RefuseRank();
        if (isOn == was) return RefuseDone();
        if (isOn && Own->Captains.size() >= Alliances::MOST_CAPTAINS) return All.RefuseTo(By, "ad", "allcap");
        if (isOn) Own->Captains.push_back(who);
        else std::erase(Own->Captains, who);
        All.TellMembers(*Own, fmt::format("i,{},captain,{}\n", who, isOn ? 1 : 0));
        const Profile profile = All.mCommunity.ProfileOf(who, By);
        All.AddEvent(*Own, fmt::format("{},,|,{},acp,{}", NameWithUnderscores(profile.Name), who, isOn ? 1 : 0));
        if (Player* player = who == By.Id ? nullptr : All.mCommunity.GetCore().GetWorld().Find(who))
            All.mCommunity.TellBase(
                *player, fmt::format("vp,{},1,|,-1,acp,{}\n", Clock::UnixMilliseconds(), isOn ? 1 : 0));
    }

    // ---- The vote on a leader who is away ----

    // Whether the vote in this alliance belongs to the game's story. Computer players vote only then.
    bool IsOfStory() const { return All.AllianceOf(All.mVote.Leader) == Own->Id; }
    auto Leader() const { return std::ranges::find(Own->Ranks, Alliances::LEADER, &std::pair<const int, int>::second); }
    int64_t VoteEnds(double hoursMore = 0) const {
        return Own->LastVote + std::llround((All.mVote.VoteHours + hoursMore) * static_cast<double>(Calendar::HOUR));
    }

    // Stores whether the player wants to replace the leader. If no vote is open and the leader has been away for long,
    // this opens a vote.
    void Vote() {
        const int64_t now = Clock::UnixMilliseconds();
        if (!IsOfStory() && (!Own->LastVote || now >= VoteEnds(All.mVote.KickHours))) {
            const auto leader = Leader();
            const bool isMissed = leader != Own->Ranks.end()
                && All.IsMissed(*Own, leader->first, All.mCommunity.ProfileOf(leader->first, By));
            if (isMissed) All.BeginVote(*Own, now);
            else if (Own->LastVote) All.EndVote(*Own);
        }
        if (!Own->LastVote) return RefuseDone();
        Own->Votes[By.Id] = Number(0) ? 1 : 0;
        if (IsOfStory()) {
            By.Social.StoryDates.try_emplace(story::VOTED, now);
            std::erase_if(By.Social.Chat.Reactions,  // computer players needn't remind the player to vote any more
                [](const ChatReaction& one) { return one.Occasion.starts_with("vote"); });
        }
        All.TellMembers(*Own, fmt::format("i,{},vote,{}\n", By.Id, Own->Votes[By.Id]));
        All.mCommunity.SaveSoon(By);
    }

    void RemoveLeader() {
        const auto count = [&](int vote) {
            return std::ranges::count(Own->Votes, vote, &std::pair<const int, int>::second);
        };
        const int64_t now = Clock::UnixMilliseconds();
        const bool isOver = Own->LastVote && now >= VoteEnds() && now < VoteEnds(All.mVote.KickHours);
        if (!isOver || count(1) <= count(0) || Leader() == Own->Ranks.end()) return RefuseDone();
        const int removed = Leader()->first;
        All.SetRank(*Own, removed, Alliances::OFFICER);
        if (IsOfStory() && IsMember(All.mVote.Successor)) All.SetRank(*Own, All.mVote.Successor, Alliances::LEADER);
        else All.FindLeader(*Own, removed);
        if (!IsOfStory()) All.EndVote(*Own);
    }

    // ---- Texts and relations ----

    void Rename() {
        constexpr int PRICE = 20;
        const size_t colon = Rest.rfind(':');
        if (!MustLead() || colon == Rest.npos) return All.RefuseTo(By, "anpf");
        const std::string_view name = Rest.substr(0, colon), tag = Rest.substr(colon + 1);
        const bool isNew = name != Own->Name || tag != Own->Tag;
        if (!isNew || !IsFree(name, tag)) return All.RefuseTo(By, "an", "0");
        BaseChange base = All.mCommunity.Change(By);
        const Amounts price{{"Coins", PRICE}};
        if (!base.CanPay(price)) return All.RefuseTo(By, "anpf");
        base.Pay(price);
        Own->Name = name, Own->Tag = tag;
        Tell("name", name), Tell("tag", tag);
        for (const int member : All.MembersOf(Own->Id)) All.mCommunity.GetMaps().TellAlliance(member);
        if (const BaseObject* own = By.Base.Find("BaseAlliance")) base.Tell('v', own->Id, "an", 1);
        All.mCommunity.TellBase(By, base);
        All.AddEvent(*Own, fmt::format("{},{},|,{},ant", Own->Tag, NameWithUnderscores(Own->Name), Alliances::INFO));
    }

    void Describe() {
        if (MustLead()) Tell("description", Own->Description = OneLine(Rest, MOST_DESCRIPTION));
    }
    void SetLanguage() {
        if (MustLead()) Tell("language", Own->Language = PlainName(Values[0].substr(0, 8)));
    }
    void SetPublic() {
        if (!MustLead() || Own->IsPublic == (Values[0] != "0")) return;
        Own->IsPublic = Values[0] != "0";
        All.TellMembers(*Own, fmt::format("i,{},public,{}\n", Alliances::INFO, Own->IsPublic));
        All.AddEvent(*Own, fmt::format("{},|,{},ap", Own->IsPublic, Alliances::INFO));
    }
    void Announce() {
        if (!MustLead()) return;
        Tell("announce", Own->Announce = OneLine(Rest, MOST_ANNOUNCE));
        if (!Own->Announce.empty()) All.mCommunity.Get<Chat>().Announce(Own->Id, By.Id, Own->Announce);
    }
    void SetNotices() {  // refused if another officer has changed the notices meanwhile
        if (!Needs(Alliances::CHANGE_NOTICES)) return;
        int64_t before = 0;
        std::string text;
        const bool isRead = FromText(Values[0], before) && (Values.size() < 2 || FromBase64(Values[1], text));
        const bool isGood = isRead && IsUtf8(text) && Utf16Length(text) <= MOST_NOTICES;
        if (!isGood || before != Own->NoticesTime)
            return All.mCommunity.Tell(By, fmt::format("alli client msg {} v,{},not\n", Own->Id, Alliances::INFO));
        Own->Notices = text;
        Own->NoticesTime = Clock::UnixMilliseconds();
        Tell("notices", Own->Notices);
        Tell("noticesTime", ToText(Own->NoticesTime));
    }

    void SetStance() {
        const int other = Number(0), stance = Number(1);
        const bool isKnown = std::ranges::count(All.ByMedals(), other, &Alliances::Summary::Id) > 0;
        const bool isNew = !Own->Stances.contains(other), isFriendly = stance == Alliances::FRIENDLY;
        if (!Needs(Alliances::CHANGE_STANCE) || other == Own->Id || stance < -1 || stance > 3) return;
        if (!isKnown) return All.RefuseTo(By, "ad", "gone");
        if (isNew && stance <= 0) return RefuseDone();
        const bool takesPlace = stance > 0 && (isNew || (Own->Stances[other] == Alliances::FRIENDLY) != isFriendly);
        if (takesPlace && Alliances::CountRelations(*Own, isFriendly) >= MOST_RELATIONS)
            return All.RefuseTo(By, "ad", isFriendly ? "allfri" : "allrel");
        const int id = Alliances::FIRST_RELATION + other;
        if (stance <= 0) {
            Own->Stances.erase(other);
            All.TellMembers(*Own, fmt::format("d,{}\n", id));
        } else {
            Own->Stances[other] = stance;
            const std::string changed = fmt::format("i,{},stance,{}\n", id, stance);
            All.TellMembers(*Own, isNew ? All.RelationLines(*Own, other) : changed);
        }
        All.TellMembers(*Own, fmt::format("i,AllianceRelations,cur,{}\n", Alliances::CountRelations(*Own, false)));
        // alliances that are only in the ranking and the search have no record
        if (AllianceRecord* target = All.Find(other))
            All.AddEvent(*target,
                fmt::format(
                    "{},{},|,{},as,{}", Own->Tag, NameWithUnderscores(Own->Name), Own->Id, std::max(stance, 0)));
    }

    void TellFeed() {
        int64_t earliest = 0;
        if (!FromText(Values[0], earliest)) return;
        std::string lines;
        for (const AllianceEvent& event : Own->Feed)
            if (event.Date < earliest) lines += fmt::format("vp,{},1,{}\n", event.Date, event.Line);
        All.mCommunity.Tell(By, fmt::format("alli client msg {} {}", Own->Id, lines));
    }

    void Help() {
        if (Values[0] == "0") All.HelpAll(By);
        else if (!All.Help(By, Number(0), Number(1))) RefuseDone();
    }
};

const AllianceOrders::Row AllianceOrders::ROWS[] = {
    // clang-format off
    {"create", 1, false, &AllianceOrders::Create},    {"join", 1, false, &AllianceOrders::Join},
    {"ask", 1, false, &AllianceOrders::Ask},          {"invite", 1, true, &AllianceOrders::Invite},
    {"ignore", 1, true, &AllianceOrders::Ignore},     {"kick", 1, true, &AllianceOrders::Kick},
    {"leave", 0, true, &AllianceOrders::Leave},       {"leader", 1, true, &AllianceOrders::GiveLead},
    {"vote", 1, true, &AllianceOrders::Vote},         {"remove", 0, true, &AllianceOrders::RemoveLeader},
    {"name", 1, true, &AllianceOrders::Rename},       {"desc", 0, true, &AllianceOrders::Describe},
    {"lang", 1, true, &AllianceOrders::SetLanguage},  {"public", 1, true, &AllianceOrders::SetPublic},
    {"stance", 2, true, &AllianceOrders::SetStance},  {"announce", 0, true, &AllianceOrders::Announce},
    {"notice", 1, true, &AllianceOrders::SetNotices}, {"help", 2, true, &AllianceOrders::Help},
    {"rank", 2, true, &AllianceOrders::SetRank},      {"captaincy", 2, true, &AllianceOrders::SetCaptaincy},
    {"feed", 1, true, &AllianceOrders::TellFeed},
    // clang-format on
};

void Alliances::HandleLine(Player& player, const Words& words, std::string_view line) {
    if (words.size() < 3) return;
    const Words values(words.begin() + 3, words.end());
    const size_t start = static_cast<size_t>(words[2].data() - line.data()) + words[2].size() + 1;
    const std::string_view rest = line.substr(std::min(start, line.size()));
    if (Answer(player, words[2], values, rest)) return;
    const auto row = std::ranges::find(AllianceOrders::ROWS, words[2], &AllianceOrders::Row::Word);
    if (row == std::end(AllianceOrders::ROWS) || values.size() < row->Values) return;
    AllianceOrders order{*this, player, values, rest, Own(player)};
    if (row->IsForMembers && !order.Own) return;
    (order.*row->Run)();
}

// ---- Invitations, and help with what a building does ----

const char* Alliances::HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) {
    if (words[0] == "h" && words.size() == 2) return RequestHelp(player, object, words[1]);
    if (object.Type != "BaseAllianceIncomingInvite") return NOT_HANDLED;
    if (words[0] == "vw") return base.Set(object, "viewed", 1), nullptr;
    if (words[0] != "y" && words[0] != "c") return NOT_HANDLED;
    int id = 0;
    AllianceRecord* alliance = FromText(TextIn(object.Values, "alliance"), id) ? Find(id) : nullptr;
    const bool isFull = alliance && std::ssize(MembersOf(id)) >= mRules.Members;
    if (words[0] == "y" && (player.Social.Alliance || !alliance || isFull)) return RefuseTo(player, "jf"), nullptr;
    base.Tell('v', object.Id, "d");
    base.Remove(object.Id);
    if (words[0] == "y") Join(player, *alliance);
    return nullptr;
}

}  // namespace qd::server
