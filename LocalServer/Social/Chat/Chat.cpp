#include "LocalServer/Social/Chat/Chat.h"
#include "LocalServer/Social/Community.h"
#include "LocalServer/Social/Letters/Conversations.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

constexpr size_t MOST_UNITS = 255, MOST_IGNORED = 50, MOST_IN_GROUP = 20, MOST_GROUP_NAME = 20;

// Puts the text on one line, and cuts it to the length that clients show.
std::string CleanText(std::string_view text) {
    std::string clean(text);
    for (char& letter : clean)
        if (static_cast<unsigned char>(letter) < ' ') letter = ' ';
    while (!clean.empty() && clean.back() == ' ') clean.pop_back();
    while (clean.starts_with(' ')) clean.erase(0, 1);
    return std::string(Utf16Prefix(clean, MOST_UNITS));
}

int IdIn(std::string_view playerText) {
    int id = 0;
    return FromText(playerText.substr(0, playerText.find(':')), id) ? id : 0;
}

}  // namespace

// ---- Chat commands, such as "/join" ----

struct ChatVerbs {
    struct Row {
        std::string_view Word;
        void (*Run)(Chat& chat, Player& player, std::string_view channel, std::string_view value);
    };
    static const Row ROWS[];

    static bool IsGroupName(std::string_view name) {
        const auto isPlain = [](unsigned char letter) { return std::isalnum(letter) != 0; };
        return !name.empty() && name.size() <= MOST_GROUP_NAME && std::ranges::all_of(name, isPlain);
    }

    static void Join(Chat& chat, Player& player, std::string_view channel, std::string_view) {
        const auto isIn = [&](const auto& group) {
            return std::ranges::find(group.second, player.Id) != group.second.end();
        };
        if (!channel.starts_with("grp_") || !IsGroupName(channel.substr(4)) || std::ranges::any_of(chat.mGroups, isIn))
            return;
        std::vector<int>& members = chat.mGroups[std::string(channel)];
        if (members.size() >= MOST_IN_GROUP) return;
        chat.Tell(player, channel, "join", "ok");
        const std::string who = Chat::PlayerText(chat.mCommunity.ProfileOf(player.Id, player));
        for (const int id : members) chat.Tell(*chat.mCommunity.GetCore().GetWorld().Find(id), channel, "mjoin", who);
        members.push_back(player.Id);
    }

    static void Leave(Chat& chat, Player& player, std::string_view channel, std::string_view) {
        const auto group = chat.mGroups.find(channel);
        if (group == chat.mGroups.end() || std::erase(group->second, player.Id) == 0) return;
        chat.Tell(player, channel, "leave", "left");
        const std::string who = Chat::PlayerText(chat.mCommunity.ProfileOf(player.Id, player)) + " left";
        for (const int id : group->second)
            chat.Tell(*chat.mCommunity.GetCore().GetWorld().Find(id), channel, "mleave", who);
        if (group->second.empty()) chat.mGroups.erase(group);
    }

    static void ListGroup(Chat& chat, Player& player, std::string_view channel, std::string_view) {
        const auto group = chat.mGroups.find(channel);
        if (group == chat.mGroups.end() || !chat.IsIn(player, channel)) return;
        std::string members;
        for (const int id : group->second)
            (members += members.empty() ? "" : ",") += Chat::PlayerText(chat.mCommunity.ProfileOf(id, player));
        chat.Tell(player, channel, "group", members);
    }

    static void ListIgnored(Chat& chat, Player& player, std::string_view channel, std::string_view) {
        chat.Tell(player, channel, "list", fmt::format("{}", fmt::join(player.Social.Chat.Ignored, ",")));
    }

    // The value is "ID:NAME:TAG", of which only the ID is used.
    static void Ignore(Chat& chat, Player& player, std::string_view, std::string_view value) {
        const int id = IdIn(value);
        const Profile profile = chat.mCommunity.ProfileOf(id, player);
        std::vector<std::string>& ignored = player.Social.Chat.Ignored;
        const bool isFull = ignored.size() >= MOST_IGNORED;
        if (profile.Id == 0 || id == player.Id || Chat::IsIgnored(player, id)) return;
        if (!isFull) {
            ignored.push_back(Chat::PlayerText(profile));
            chat.mCommunity.Get<Conversations>().Hide(player, id);
        }
        ListIgnored(chat, player, isFull ? "full" : "none", {});
        chat.mCommunity.SaveSoon(player);
    }

    static void Allow(Chat& chat, Player& player, std::string_view, std::string_view value) {
        std::erase_if(player.Social.Chat.Ignored, [&](const std::string& one) { return IdIn(one) == IdIn(value); });
        chat.mCommunity.Get<Conversations>().Resume(player, IdIn(value));
        ListIgnored(chat, player, "none", {});
        chat.mCommunity.SaveSoon(player);
    }

    // "/pm 1002 Hello" or "/pm Ilse Varga Hello" writes a private message. Names can have several words, so the longest
    // name that fits is used.
    static void Whisper(Chat& chat, Player& player, std::string_view channel, std::string_view value) {
        constexpr int MOST_WORDS = 4;
        Profile to;
        std::string text;
        size_t blank = value.find(' ');
        for (int words = 1; blank != value.npos && words <= MOST_WORDS; ++words) {
            const Profile named = chat.mCommunity.FindPerson(NameWithUnderscores(value.substr(0, blank)), player);
            if (named.Id != 0) {
                to = named;
                text = CleanText(value.substr(blank + 1));
            }
            blank = value.find(' ', blank + 1);
        }
        if (text.empty() || to.Id == 0 || to.Id == player.Id || !chat.IsIn(player, channel)) return;
        const int64_t now = Clock::UnixMilliseconds();
        const Chat::Message message{player.Id, text, player.Social.Chat.Language, Chat::PRIVATE, now};
        const std::string id = chat.NextId();
        chat.SayTo(player, channel, message, id);
        if (Player* other = chat.mCommunity.GetCore().GetWorld().Find(to.Id)) {
            if (!Chat::IsIgnored(*other, player.Id))
                chat.SayTo(
                    *other, chat.IsIn(*other, channel) ? channel : Chat::ChannelFor(*other, "sector"), message, id);
            return;
        }
        const ComputerPlayer* person = chat.mCommunity.GetComputerPlayers().Find(to.Id);
        if (!chat.mCommunity.HasNeighbours()) return;
        if (!to.IsOnline && !chat.mCaptains.IsUrgent(text)) return;
        const std::string answer = chat.mCaptains.AnswerLetter(player, *person, text, now);
        if (!answer.empty()) chat.SayTo(player, channel, {to.Id, answer, "en", Chat::PRIVATE, now}, chat.NextId());
    }

    static void Speak(Chat& chat, Player& player, std::string_view channel, std::string_view value) {
        chat.SayAsPlayer(player, channel, value);
    }
};

const ChatVerbs::Row ChatVerbs::ROWS[] = {{"/join", &Join}, {"/leave", &Leave}, {"/group", &ListGroup},
    {"/list", &ListIgnored}, {"/ignore", &Ignore}, {"/allow", &Allow}, {"/pm", &Whisper}, {"/say", &Speak}};

void Chat::HandleLine(Player& player, const Words& words, std::string_view line) {
    if (words[0] == "chatlang") {
        if (words.size() < 2 || words[1].size() > 8) return;
        player.Social.Chat.Language = PlainName(words[1].substr(0, words[1].find('_')));  // "de" of "de_DE"
        return mCommunity.SaveSoon(player);
    }
    if (words.size() < 4) return;
    const std::string_view channel = words[2], text = line.substr(static_cast<size_t>(words[3].data() - line.data()));
    const auto verb = std::ranges::find(ChatVerbs::ROWS, words[3], &ChatVerbs::Row::Word);
    if (verb == std::end(ChatVerbs::ROWS)) return SayAsPlayer(player, channel, text);
    verb->Run(*this, player, channel, text.substr(std::min(text.size(), verb->Word.size() + 1)));
}

// ---- Channels ----

std::string Chat::ChannelFor(const Player& player, std::string_view kind) {
    constexpr int PLANETS = 100;  // how many map numbers belong to each sector
    if (kind == "planet") return fmt::format("map_{}", player.HomePlanet);
    if (kind == "sector") return fmt::format("map_{}", player.HomePlanet / PLANETS * PLANETS);
    return player.Social.Alliance ? fmt::format("aln_{}", player.Social.Alliance) : std::string();
}

std::vector<std::string> Chat::ChannelsOf(const Player& player) const {
    std::vector<std::string> channels;
    for (const std::string_view kind : {"planet", "sector", "alliance"})
        if (std::string channel = ChannelFor(player, kind); !channel.empty()) channels.push_back(std::move(channel));
    for (const auto& [group, members] : mGroups)
        if (std::ranges::find(members, player.Id) != members.end()) channels.push_back(group);
    return channels;
}

bool Chat::IsIn(const Player& player, std::string_view channel) const {
    const std::vector<std::string> channels = ChannelsOf(player);
    return std::ranges::find(channels, channel) != channels.end();
}

void Chat::Tell(const Player& player, std::string_view channel, std::string_view verb, std::string_view what) {
    mCommunity.Tell(player, fmt::format("chat client {} {} {}", channel, verb, what));
}

void Chat::OnConnected(Player& player) {
    for (const std::string& channel : ChannelsOf(player))
        mCommunity.Tell(player, fmt::format("chat client {} join ok", channel), ServerCore::Devices::ASKING);
    if (!player.Social.Chat.Ignored.empty())
        Tell(player, "none", "list", fmt::format("{}", fmt::join(player.Social.Chat.Ignored, ",")));
    mCaptains.OnConnected(player, Clock::UnixMilliseconds());
}

void Chat::OnDisconnected(Player& player) {
    for (const std::string& channel : ChannelsOf(player))
        if (channel.starts_with("grp_")) ChatVerbs::Leave(*this, player, channel, {});
    mMuteStates.erase(player.Id);
}

void Chat::ChangeAlliance(Player& player, int from, int to) {
    if (from) Tell(player, fmt::format("aln_{}", from), "leave", "left");
    if (to) Tell(player, fmt::format("aln_{}", to), "join", "ok");
}

void Chat::ChangePlanet(const Player& player, int from) {
    Player before;
    before.HomePlanet = from;
    for (const std::string_view kind : {"planet", "sector"}) {
        const std::string old = ChannelFor(before, kind), now = ChannelFor(player, kind);
        if (old == now) continue;
        Tell(player, old, "leave", "left");
        Tell(player, now, "join", "ok");
    }
}

void Chat::TellMembers(int alliance, std::string_view verb, int who) {
    for (const Player* member : mCommunity.OnlinePlayers()) {
        if (member->Social.Alliance != alliance || member->Id == who) continue;
        const std::string text = PlayerText(mCommunity.ProfileOf(who, *member));
        Tell(*member, fmt::format("aln_{}", alliance), verb, verb == "mleave" ? text + " left" : text);
    }
}

// ---- Lines ----

std::string Chat::PlayerText(const Profile& profile) {
    const std::string name = NameWithUnderscores(profile.Name), tag = NameWithUnderscores(profile.AllianceTag);
    if (profile.VipRank.empty()) return fmt::format("{}:{}:{}", profile.Id, name, tag);
    return fmt::format("{}:{}:{}:{}", profile.Id, name, NameWithUnderscores(profile.VipRank), tag);
}

bool Chat::IsIgnored(const Player& player, int id) {
    return std::ranges::any_of(player.Social.Chat.Ignored, [id](const std::string& one) { return IdIn(one) == id; });
}

std::string Chat::NextId() { return ToText(mLastId = std::max(mLastId + 1, Clock::UnixMilliseconds())); }

void Chat::SayTo(const Player& to, std::string_view channel, const Message& message, const std::string& id) {
    if (IsIgnored(to, message.From)) return;
    const std::string who = PlayerText(mCommunity.ProfileOf(message.From, to));
    const auto say = [&](std::string_view target, std::string_view text) {
        Tell(to, channel, "say",
            fmt::format(
                "{}@{}@{}:{}@{}@{}@{}", id, who, message.Attributes, message.Date, message.Language, target, text));
    };
    const std::string& own = to.Social.Chat.Language;
    const ServerOptions::Translations translations = mCommunity.GetCore().GetOptions().ChatTranslations;
    // A text that begins with "{" names a text of the game, which each client shows in its own language.
    const bool isReadyMade = message.Text.starts_with('{');
    const bool isTranslated = translations != ServerOptions::Translations::NONE && own != message.Language
        && !isReadyMade;
    const std::string translated = fmt::format("({}) {}", own, message.Text);
    if (isTranslated && translations == ServerOptions::Translations::BEFORE) say(own, translated);
    say("", message.Text);
    if (!message.English.empty() && own != message.Language) return say("en", message.English);
    if (isTranslated && translations == ServerOptions::Translations::AFTER) say(own, translated);
}

void Chat::Say(std::string_view channel, const Message& message) {
    const std::string id = NextId();
    for (const Player* player : mCommunity.OnlinePlayers())
        if (IsIn(*player, channel)) SayTo(*player, channel, message, id);
}

// The document "Chat" is read at the first call, since it can't be read yet while the services are created.
const Chat::Original* Chat::FindOriginal(int who, std::string_view english) {
    if (mOriginals.empty()) {
        const Json languages = mCommunity.Read("Chat").at("languages");
        for (const auto& [id, person] : languages.items())
            if (int number = 0; FromText(id, number))
                for (const auto& [text, original] : person.at("lines").items())
                    mOriginals[{number, text}] = {original, person.at("language")};
    }
    const auto found = mOriginals.find({who, std::string(english)});
    return found == mOriginals.end() ? nullptr : &found->second;
}

void Chat::Say(Player& player, const PlannedLine& line) {
    const std::string channel = ChannelFor(player, line.Channel);
    if (channel.empty()) return;
    Message message{.From = line.Who, .Text = line.Text, .Date = line.At};
    if (const Original* original = FindOriginal(line.Who, line.Text)) {
        message.English = line.Text;
        message.Text = original->Text;
        message.Language = original->Language;
    }
    Say(channel, message);
}

void Chat::ShowEarlierLine(const Player& player, const PlannedLine& line) {
    SayTo(player, ChannelFor(player, line.Channel), {.From = line.Who, .Text = line.Text, .Date = line.At}, NextId());
}

void Chat::Announce(int alliance, int from, std::string_view text) {
    const Message message{from, text, "en", ANNOUNCEMENT, Clock::UnixMilliseconds()};
    Say(fmt::format("aln_{}", alliance), message);
}

void Chat::AnnounceTo(const Player& player, const AllianceRecord& alliance) {
    const auto leader = std::ranges::find(alliance.Ranks, 0, &std::pair<const int, int>::second);
    if (alliance.Announce.empty() || leader == alliance.Ranks.end()) return;
    const ComputerPlayer* captain = mCommunity.GetComputerPlayers().Find(leader->first);
    const int64_t now = Clock::UnixMilliseconds();
    if (captain && mCommunity.GetComputerPlayers().IsAway(*captain, mCommunity.GetCalendar(), now)) return;
    const Message message{leader->first, alliance.Announce, "en", ANNOUNCEMENT, now};
    SayTo(player, fmt::format("aln_{}", alliance.Id), message, NextId());
}

void Chat::OnPlayerAction(Player& player, const PlayerAction& action) {
    if (!player.Social.Alliance) return;
    switch (action.Is) {
        case PlayerAction::Kind::RAID_WON: return mCaptains.React(player, "raid.won", "alliance");
        case PlayerAction::Kind::RAID_LOST: return mCaptains.React(player, "raid.lost", "alliance");
        case PlayerAction::Kind::HELP: return mCaptains.React(player, "help.thanks", "alliance", {0.1f, 0.5f});
        default: return;
    }
}

// Whether the player can't write for a while, after writing too much in a short time.
bool Chat::IsMuted(Player& player, std::string_view channel) {
    constexpr size_t MAX_MESSAGES = 8;
    constexpr int64_t SPAN = 10'000, SILENCE = 30'000;
    const int64_t now = Clock::UnixMilliseconds();
    MuteState& mute = mMuteStates[player.Id];
    std::erase_if(mute.Said, [now](int64_t date) { return date < now - SPAN; });
    mute.Said.push_back(now);
    if (mute.Said.size() > MAX_MESSAGES) mute.MutedUntil = now + SILENCE;
    if (mute.MutedUntil <= now) return false;
    Tell(player, channel, "muted", ToText((mute.MutedUntil - now) / 1000));
    return true;
}

void Chat::SayAsPlayer(Player& player, std::string_view channel, std::string_view text) {
    const std::string clean = CleanText(text);
    if (clean.empty()) return;
    if (!IsIn(player, channel)) return Tell(player, NameWithUnderscores(channel), "leave", "gone");
    if (IsMuted(player, channel)) return;
    const int64_t now = Clock::UnixMilliseconds();
    Say(channel, {.From = player.Id, .Text = clean, .Language = player.Social.Chat.Language, .Date = now});
    for (const std::string_view kind : {"planet", "sector", "alliance"})
        if (ChannelFor(player, kind) == channel) mCaptains.Answer(player, kind, clean, now);
}

int64_t Chat::RunDueWork(int64_t now) {
    if (!mCommunity.HasNeighbours()) return NEVER;
    int64_t next = NEVER;
    for (Player* player : mCommunity.OnlinePlayers()) next = std::min(next, mCaptains.RunDueWork(*player, now));
    return next;
}

}  // namespace qd::server
