#include "LocalServer/Social/Letters/Friends.h"
#include "LocalServer/Social/Chat/Chat.h"
#include "LocalServer/Social/Community.h"
#include "LocalServer/World/Story.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

constexpr int MOST_FRIENDS = 50;
constexpr size_t MOST_LISTED = 50;
constexpr int64_t STAYS = 72 * Calendar::HOUR;  // milliseconds until a request without an answer is deleted

int OtherOf(const Friendship& one, int id) { return one.Asker == id ? one.Asked : one.Asker; }
std::string IdOf(const Friendship& one) {
    return fmt::format("{}/{}", std::min(one.Asker, one.Asked), std::max(one.Asker, one.Asked));
}

}  // namespace

Friendship* Friends::Find(int one, int other) {
    for (Friendship& friendship : mCommunity.Record().Friendships)
        if ((friendship.Asker == one && friendship.Asked == other)
            || (friendship.Asker == other && friendship.Asked == one))
            return &friendship;
    return nullptr;
}

bool Friends::AreFriends(int one, int other) {
    const Friendship* found = Find(one, other);
    return found && found->Accepted > 0;
}

int Friends::Count(int person) const {
    const auto isTheirs = [person](const Friendship& one) {
        return one.Asker == person || (one.Asked == person && one.AskedState == ACCEPTED);
    };
    return static_cast<int>(std::ranges::count_if(mCommunity.Record().Friendships, isTheirs));
}

// ---- Lines to clients ----

void Friends::TellInfo(const Player& player, const Friendship& friendship) {
    const int64_t now = Clock::UnixMilliseconds(), left = std::max<int64_t>(friendship.Date + STAYS - now, 0) / 1000;
    const auto record = [&](int id, int state) {
        const Profile profile = mCommunity.ProfileOf(id, player);
        return fmt::format("{}:{}:{}:{}:{}|{}|{}:{}:0:0:{}", id, state, left, PlainName(profile.Name),
            profile.AllianceId, PlainName(profile.AllianceTag), PlainName(profile.AllianceName), profile.Level,
            profile.LastSeen);
    };
    mCommunity.Tell(player,
        fmt::format("friend client {} info 0;{};{};0;0;{}", IdOf(friendship),
            record(friendship.Asker, friendship.AskerState), record(friendship.Asked, friendship.AskedState),
            friendship.Accepted));
}

void Friends::TellAll(Player& player) {
    mCommunity.Tell(player, fmt::format("friend client 0/0 limits {}", MOST_FRIENDS));
    for (const Friendship& friendship : mCommunity.Record().Friendships)
        if (friendship.Asker == player.Id || friendship.Asked == player.Id) TellInfo(player, friendship);
}

void Friends::Rename(Player& player) {
    for (const Friendship& friendship : mCommunity.Record().Friendships)
        if (friendship.Asker == player.Id || friendship.Asked == player.Id)
            if (const Player* other = mCommunity.GetCore().GetWorld().Find(OtherOf(friendship, player.Id)))
                TellInfo(*other, friendship);
}

// Tells both people about a change, now or when they are online again. The line "frd" contains the person who acted,
// the action, the other person's ID and name, and the result.
void Friends::TellNews(const Friendship& friendship, int by, Action action) {
    for (const int id : {friendship.Asker, friendship.Asked}) {
        Player* player = mCommunity.GetCore().GetWorld().Find(id);
        if (!player) continue;
        const int other = OtherOf(friendship, id);
        const int ended = std::min(friendship.AskerState, friendship.AskedState);
        std::string lines;
        AppendLine(lines, "vp", Clock::UnixMilliseconds(), 1, '|', -1, "frd", by, static_cast<int>(action), other,
            NameWithUnderscores(mCommunity.ProfileOf(other, *player).Name), 0, 0, ended);
        mCommunity.TellBase(*player, lines);
    }
}

// ---- Requests and answers ----

void Friends::Forget(const Friendship& friendship) {
    const int asker = friendship.Asker, asked = friendship.Asked;
    std::erase_if(mCommunity.Record().Friendships,
        [=](const Friendship& one) { return one.Asker == asker && one.Asked == asked; });
    mCommunity.SaveSoon();
}

void Friends::Ask(int asker, int asked) {
    const World& world = mCommunity.GetCore().GetWorld();
    const auto isKnown = [&](int id) {
        return const_cast<World&>(world).Find(id) || mCommunity.GetComputerPlayers().Find(id);
    };
    if (asker == asked || !isKnown(asker) || !isKnown(asked)) return;
    if (Friendship* known = Find(asker, asked)) {  // two people who have both sent a request become friends
        if (known->Asked == asker && known->AskedState == PENDING) SetState(*known, asker, ACCEPTED);
        return;
    }
    const Player* player = const_cast<World&>(world).Find(asked);
    if (Count(asker) >= MOST_FRIENDS) return;
    const int64_t now = Clock::UnixMilliseconds();
    Friendship friendship{.Asker = asker, .Asked = asked, .Date = now};
    // The asked player ignores the other one, so the request is declined at once.
    if (player && Chat::IsIgnored(*player, asker)) {
        for (const int state : {PENDING, IGNORED}) {
            friendship.AskedState = state;
            if (const Player* one = const_cast<World&>(world).Find(asker)) TellInfo(*one, friendship);
        }
        return;
    }
    if (!player) friendship.Answer = now + 1000 * SeededRandom(fmt::format("friend {} {}", asked, now)).Range(20, 90);
    mCommunity.Record().Friendships.push_back(friendship);
    for (const int id : {asker, asked})
        if (const Player* one = const_cast<World&>(world).Find(id)) TellInfo(*one, friendship);
    TellNews(friendship, asker, REQUEST_CREATED);
    mCommunity.SaveSoon();
    mCommunity.RunDueWorkSoon();
}

void Friends::SetState(Friendship& friendship, int who, int state) {
    const bool isAsker = friendship.Asker == who, wasAccepted = friendship.Accepted > 0;
    const int64_t now = Clock::UnixMilliseconds();
    if (state == ACCEPTED && (isAsker || wasAccepted)) return;
    const Player* asker = mCommunity.GetCore().GetWorld().Find(friendship.Asker);
    // the player who sent the request now ignores `who`
    if (state == ACCEPTED && asker && Chat::IsIgnored(*asker, who))
        return SetState(friendship, friendship.Asker, DELETED);
    if (state == ACCEPTED && Count(who) >= MOST_FRIENDS) state = FULL;
    (isAsker ? friendship.AskerState : friendship.AskedState) = state;
    if (state == ACCEPTED) friendship.Accepted = now;
    const Friendship told = friendship;
    for (const int id : {told.Asker, told.Asked}) {
        Player* player = mCommunity.GetCore().GetWorld().Find(id);
        if (!player) continue;
        if (state == ACCEPTED)
            if (const ComputerPlayer* friendOf = mCommunity.GetComputerPlayers().Find(OtherOf(told, id)))
                player->Social.StoryDates.try_emplace(story::FRIEND + friendOf->Name, now);
        TellInfo(*player, told);
    }
    if (state < PENDING) Forget(told);
    Action action = isAsker ? REQUEST_CANCELED : REQUEST_DECLINED;
    if (state == ACCEPTED) action = REQUEST_ACCEPTED;
    else if (wasAccepted) action = ENDED;
    // If a request has run out, the person who sent it counts as the one who acted.
    TellNews(told, state == TIMED_OUT ? told.Asker : who, action);
    mCommunity.SaveSoon();
}

// Tells players when a computer player has come online or gone offline.
void Friends::TellOnline(int64_t now) {
    for (const ComputerPlayer& captain : mCommunity.GetComputerPlayers().All()) {
        const bool isOnline = mCommunity.GetComputerPlayers().IsOnline(captain, mCommunity.GetCalendar(), now);
        const auto [known, isNew] = mOnline.try_emplace(captain.Id, isOnline);
        if (isNew || std::exchange(known->second, isOnline) == isOnline) continue;
        for (const Player* player : mCommunity.OnlinePlayers())
            mCommunity.Tell(
                *player, fmt::format(R"(gi notif status {{"{}":{{"status":"{}"}}}})", captain.Id, isOnline));
    }
}

int64_t Friends::RunDueWork(int64_t now) {
    int64_t next = NEVER;
    if (mCommunity.HasNeighbours() && !mCommunity.OnlinePlayers().empty()) {
        TellOnline(now);
        next = now + Calendar::HOUR / 12;
    }
    std::vector<std::pair<Friendship, int>> due;
    for (const Friendship& one : mCommunity.Record().Friendships) {
        if (one.Accepted) continue;
        const bool isAnswered = one.Answer && mCommunity.HasNeighbours();
        if (isAnswered && one.Answer <= now) due.emplace_back(one, ACCEPTED);
        else if (one.Date + STAYS <= now) due.emplace_back(one, TIMED_OUT);
        else next = std::min(next, isAnswered ? one.Answer : one.Date + STAYS);
    }
    for (const auto& [one, state] : due)
        if (Friendship* friendship = Find(one.Asker, one.Asked)) SetState(*friendship, one.Asked, state);
    return next;
}

// ---- What players say ----

void Friends::HandleLine(Player& player, const Words& words, std::string_view) {
    if (words.size() < 4) return;
    if (words[3] == "enum") return TellAll(player);
    int other = 0, state = 0;
    if (words[3] == "reqv" && words.size() > 4 && FromText(words[4], other)) return Ask(player.Id, other);
    // Any other line has the new state of a friendship as its sixth word. Its third word has the ids of both people,
    // with a "/" between them.
    const std::vector<std::string_view> ids = Split(words[2], '/');
    int first = 0, second = 0;
    const bool isState = words.size() > 5 && words[4] == "plstate" && FromText(words[5], state) && ids.size() == 2;
    if (!isState || !FromText(ids[0], first) || !FromText(ids[1], second)) return;
    if ((first != player.Id && second != player.Id) || state > ACCEPTED || state < IGNORED || state == PENDING) return;
    if (Friendship* friendship = Find(first, second)) SetState(*friendship, player.Id, state);
}

static std::string ListLine(const BaseObject& object, std::string_view code, const std::vector<int>& ids) {
    return fmt::format("v,{},{},{}\n", object.Id, code, fmt::join(ids, ";"));
}

void Friends::OnConnected(Player& player) {
    const BaseObject* lists = player.Base.Find("Friends");
    const SocialRecord& own = player.Social;
    if (lists && (!own.Friends.empty() || !own.Foes.empty()))
        mCommunity.TellBase(player, ListLine(*lists, "wl", own.Friends) + ListLine(*lists, "fl", own.Foes));
}

const char* Friends::HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) {
    int who = 0;
    if (object.Type != "Friends" || words.size() < 2 || !FromText(words[1], who)) return NOT_HANDLED;
    const bool isFoe = words[0].ends_with('f'), isAdded = words[0].starts_with('a');
    if (words[0] != "aw" && words[0] != "rw" && words[0] != "af" && words[0] != "rf") return NOT_HANDLED;
    std::vector<int>& list = isFoe ? player.Social.Foes : player.Social.Friends;
    std::erase(list, who);
    const bool isSomebody = who != player.Id && mCommunity.ProfileOf(who, player).Id;
    if (isAdded && isSomebody && list.size() < MOST_LISTED) list.push_back(who);
    base.Lines += ListLine(object, isFoe ? "fl" : "wl", list);
    return nullptr;
}

}  // namespace qd::server
