#include "LocalServer/Social/Letters/Conversations.h"
#include "LocalServer/Social/Chat/Chat.h"
#include "LocalServer/Social/Community.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

constexpr size_t MOST_LETTERS = 100, MOST_IN_LETTER = 1000;
constexpr int MOST_CONVERSATIONS = 100;
// Clients send this in place of a language if a letter only opens a conversation.
constexpr std::string_view OPENS = "_1";

bool IsOf(const Conversation& one, int id) { return one.First == id || one.Second == id; }
int& StateOf(Conversation& one, int id) { return one.First == id ? one.FirstState : one.SecondState; }
std::string IdOf(const Conversation& one) { return fmt::format("{}/{}", one.First, one.Second); }

std::string LetterText(const Letter& letter) {
    const std::string body = ToBase64(letter.Language + ":" + letter.Text), none = ToBase64(":");
    return fmt::format("{};{};{};{};{};{};{}", letter.Id, letter.From, letter.Date, letter.IsRead, body, none,
        letter.Language == OPENS ? "en" : letter.Language);
}

int Unread(const Conversation& conversation, int reader) {
    const auto isNew = [reader](const Letter& letter) { return letter.From != reader && !letter.IsRead; };
    return static_cast<int>(std::ranges::count_if(conversation.LettersFor(reader), isNew));
}

}  // namespace

Conversation* Conversations::Find(int one, int other) {
    for (Conversation& conversation : mCommunity.Record().Conversations)
        if (conversation.First == std::min(one, other) && conversation.Second == std::max(one, other))
            return &conversation;
    return nullptr;
}

// ---- Lines to clients ----

std::string Conversations::ParticipantText(const Conversation& conversation, int id, const Player& viewer) const {
    const Profile profile = mCommunity.ProfileOf(id, viewer);
    return fmt::format("{}:{}:{}:en:{}:{}:{}", id, NameWithUnderscores(profile.Name), profile.AllianceId,
        StateOf(const_cast<Conversation&>(conversation), id), conversation.Date, profile.VipRank);
}

void Conversations::TellInfo(const Player& player, const Conversation& conversation) {
    mCommunity.Tell(player,
        fmt::format("conv client {} info 0;{};{};{}", IdOf(conversation),
            ParticipantText(conversation, conversation.First, player),
            ParticipantText(conversation, conversation.Second, player), conversation.Date));
}

void Conversations::TellCount(const Player& player, const Conversation& conversation) {
    const auto letters = conversation.LettersFor(player.Id);
    const int64_t last = letters.empty() ? conversation.Date : letters.back().Date;
    mCommunity.Tell(player,
        fmt::format("conv client {} mcount {} {} {}", IdOf(conversation), letters.size(),
            Unread(conversation, player.Id), last));
}

void Conversations::TellLetters(const Player& player, const Conversation& conversation) {
    const auto letters = conversation.LettersFor(player.Id);
    const size_t count = letters.size();
    for (size_t i = 0; i < count; ++i)
        mCommunity.Tell(player,
            fmt::format("conv client {} message {} {} {}", IdOf(conversation), LetterText(letters[i]), i + 1, count));
}

void Conversations::TellBoth(
    const Conversation& conversation, void (Conversations::*tell)(const Player&, const Conversation&)) {
    for (const int id : {conversation.First, conversation.Second})
        if (const Player* player = mCommunity.GetCore().GetWorld().Find(id)) (this->*tell)(*player, conversation);
}

void Conversations::TellAll(Player& player) {
    for (Conversation& conversation : mCommunity.Record().Conversations) {
        if (!IsOf(conversation, player.Id) || StateOf(conversation, player.Id) < PENDING) continue;
        TellInfo(player, conversation);
        TellCount(player, conversation);
    }
}

void Conversations::Rename(Player& player) {
    for (Conversation& conversation : mCommunity.Record().Conversations) {
        if (!IsOf(conversation, player.Id)) continue;
        const int other = conversation.First == player.Id ? conversation.Second : conversation.First;
        const Player* reader = mCommunity.GetCore().GetWorld().Find(other);
        if (reader && StateOf(conversation, other) >= PENDING) TellInfo(*reader, conversation);
    }
}

// ---- Writing ----

bool Conversations::Send(int from, int to, std::string_view text, std::string_view language, ReadState state) {
    World& world = mCommunity.GetCore().GetWorld();
    const Player *writer = world.Find(from), *reader = world.Find(to);
    const bool isKnown = (writer || mCommunity.GetComputerPlayers().Find(from))
        && (reader || mCommunity.GetComputerPlayers().Find(to));
    if (from == to || !isKnown || (!writer && !reader)) return false;
    std::vector<Conversation>& all = mCommunity.Record().Conversations;
    Conversation* conversation = Find(from, to);
    const bool isNew = !conversation;
    if (isNew) {
        const auto isTheirs = [&](Conversation& one) { return IsOf(one, to) && StateOf(one, to) >= PENDING; };
        conversation = &all.emplace_back(Conversation{std::min(from, to), std::max(from, to)});
        const bool isFull = std::ranges::count_if(all, isTheirs) > MOST_CONVERSATIONS;
        if (reader) StateOf(*conversation, to) = writer ? PENDING : ACCEPTED;
        if (isFull) StateOf(*conversation, to) = FULL;
    }
    conversation->Date = Clock::UnixMilliseconds();
    if (writer) StateOf(*conversation, from) = ACCEPTED;  // writing a letter also accepts the conversation
    const bool isBlocked = reader && Chat::IsIgnored(*reader, from);
    int& theirs = StateOf(*conversation, to);
    if (isBlocked) theirs = IGNORED;
    else if (theirs == IGNORED || (theirs == DELETED && !writer)) theirs = ACCEPTED;
    else if (theirs == DELETED) theirs = PENDING;
    const bool isReached = theirs >= PENDING;
    if (isReached) {
        const int64_t last = conversation->Letters.empty() ? 0 : conversation->Letters.back().Id;
        Letter letter{std::max(last + 1, conversation->Date), conversation->Date, from, state,
            std::string(Utf16Prefix(text, MOST_IN_LETTER)), std::string(language)};
        conversation->Letters.push_back(std::move(letter));
        if (conversation->Letters.size() > MOST_LETTERS) conversation->Letters.erase(conversation->Letters.begin());
    }
    for (const Player* player : {writer, reader}) {
        if (!player || StateOf(*conversation, player->Id) < PENDING) continue;
        TellInfo(*player, *conversation);
        if (isReached)
            mCommunity.Tell(*player,
                fmt::format(
                    "conv client {} message {} 1 1", IdOf(*conversation), LetterText(conversation->Letters.back())));
        TellCount(*player, *conversation);
    }
    mCommunity.SaveSoon();
    return isReached;
}

// Hides the conversation until the player stops ignoring the other person or writes to them.
void Conversations::Hide(Player& player, int other) {
    if (Conversation* conversation = Find(player.Id, other)) StateOf(*conversation, player.Id) = IGNORED;
    mCommunity.TellBase(player, fmt::format("ccwu,{}\n", other));
    mCommunity.SaveSoon();
}

// Shows a hidden conversation again. If it has no letters for the player, it becomes a request that the player can
// accept.
void Conversations::Resume(Player& player, int other) {
    Conversation* conversation = Find(player.Id, other);
    if (!conversation || StateOf(*conversation, player.Id) != IGNORED) return;
    StateOf(*conversation, player.Id) = conversation->LettersFor(player.Id).empty() ? PENDING : ACCEPTED;
    TellBoth(*conversation, &Conversations::TellInfo);
    TellBoth(*conversation, &Conversations::TellCount);
    mCommunity.SaveSoon();
}

bool Conversations::MayWrite(const Player& player) {
    constexpr size_t MOST = 60;  // letters that a player can send in a minute
    const int64_t now = Clock::UnixMilliseconds();
    std::vector<int64_t>& pace = mLetterDates[player.Id];
    std::erase_if(pace, [now](int64_t date) { return date < now - 60'000; });
    if (pace.size() >= MOST) return false;
    pace.push_back(now);
    return true;
}

// Computer players answer when they are online again. They answer a call for help at once.
void Conversations::Answer(Player& player, const ComputerPlayer& person, std::string_view text) {
    const int64_t now = Clock::UnixMilliseconds();
    if (!mCommunity.HasNeighbours()) return;
    CaptainChat& people = mCommunity.Get<Chat>().Captains();
    const std::vector<Letter>& letters = Find(player.Id, person.Id)->Letters;
    const Letter* last = letters.size() > 1 ? &letters[letters.size() - 2] : nullptr;
    // Computer players forget the previous letter after a week.
    const bool isOld = !last || now - last->Date > 7 * Calendar::DAY;
    const std::string before = isOld ? std::string() : last->Text;
    const std::string answer = people.AnswerLetter(player, person, text, now, before);
    if (answer.empty()) return;
    const bool isUrgent = people.IsUrgent(text);
    const int64_t from = isUrgent ? now
                                  : mCommunity.GetComputerPlayers().NextDate(person, mCommunity.GetCalendar(), now);
    const int seconds = isUrgent ? 3 : SeededRandom(fmt::format("letter {} {}", person.Id, now)).Range(20, 90);
    player.Social.Answers.push_back({std::max(from, now) + 1000 * seconds, person.Id, answer});
    mCommunity.SaveSoon(player);
    mCommunity.RunDueWorkSoon();
}

int64_t Conversations::RunDueWork(int64_t now) {
    int64_t next = NEVER;
    for (const auto& player : mCommunity.GetCore().GetWorld().Players()) {
        std::vector<PlannedLetter>& answers = player->Social.Answers;
        for (size_t i = 0; i < answers.size();) {
            if (answers[i].At > now) {
                next = std::min(next, answers[i++].At);
                continue;
            }
            const PlannedLetter letter = std::move(answers[i]);
            answers.erase(answers.begin() + static_cast<ptrdiff_t>(i));
            Send(letter.From, player->Id, letter.Text);
            mCommunity.SaveSoon(*player);
        }
    }
    return next;
}

// ---- What players say ----

struct ConversationVerbs {
    struct Row {
        std::string_view Word;
        size_t Values;
        void (*Run)(Conversations& all, Player& player, Conversation& conversation, const Words& values);
    };
    static const Row ROWS[];

    static void Observe(Conversations& all, Player& player, Conversation& conversation, const Words& values) {
        if (values[0] == "2") all.TellLetters(player, conversation);
    }

    static void Read(Conversations& all, Player& player, Conversation& conversation, const Words& values) {
        int64_t id = 0;
        if (!FromText(values[0], id)) return;
        const auto letter = std::ranges::find(conversation.Letters, id, &Letter::Id);
        if (letter == conversation.Letters.end() || letter->From == player.Id || letter->IsRead) return;
        letter->IsRead = 1;
        all.mCommunity.Tell(player, fmt::format("conv client {} read {} 1", IdOf(conversation), id));
        all.TellCount(player, conversation);
        all.mCommunity.SaveSoon();
    }

    static void SetState(Conversations& all, Player& player, Conversation& conversation, const Words& values) {
        int state = 0;
        if (!FromText(values[0], state) || state > Conversations::ACCEPTED || state < Conversations::IGNORED) return;
        StateOf(conversation, player.Id) = state;
        all.TellBoth(conversation, &Conversations::TellInfo);
        const int other = conversation.First == player.Id ? conversation.Second : conversation.First;
        // The letters are kept as long as the other player can read them.
        const bool isKept = all.mCommunity.GetCore().GetWorld().Find(other)
            && StateOf(conversation, other) >= Conversations::PENDING;
        if (state == Conversations::DELETED && !isKept) {
            conversation.Letters.clear();
            conversation.FirstGone = conversation.SecondGone = 0;
        } else if (state == Conversations::DELETED && !conversation.Letters.empty()) {
            int64_t& gone = conversation.First == player.Id ? conversation.FirstGone : conversation.SecondGone;
            gone = conversation.Letters.back().Id;
        }
        all.mCommunity.SaveSoon();
    }
};

const ConversationVerbs::Row ConversationVerbs::ROWS[] = {
    {"observe", 1, &Observe}, {"read", 1, &Read}, {"plstate", 1, &SetState}};

// Letters arrive in lines that begin with "conv base" and contain the text in Base64. Lines with one of the words in
// `ROWS` change a conversation. For example, "read" marks a letter as read.
void Conversations::HandleLine(Player& player, const Words& words, std::string_view) {
    if (words.size() < 4) return;
    if (words[3] == "enum") return TellAll(player);
    const std::vector<std::string_view> ids = Split(words[2], '/');
    int first = 0, second = 0;
    if (ids.size() != 2 || !FromText(ids[0], first) || !FromText(ids[1], second)) return;
    if (first != player.Id && second != player.Id) return;  // nobody can use the conversations of others
    const int other = first == player.Id ? second : first;
    if (words[1] == "base" && words[3] == "send" && words.size() > 5) {
        std::string text;
        if (!MayWrite(player) || !FromBase64(words[5], text) || !IsUtf8(text)) return;
        const size_t colon = std::min(text.find(':'), text.size());
        const std::string language = PlainName(text.substr(0, std::min<size_t>(colon, 8)));
        const std::string body = text.substr(std::min(colon + 1, text.size()));
        const ComputerPlayer* person = mCommunity.GetComputerPlayers().Find(other);
        if (Send(player.Id, other, body, language) && person && language != OPENS) Answer(player, *person, body);
        return;
    }
    Conversation* conversation = Find(first, second);
    const auto verb = words.size() < 5
        ? std::end(ConversationVerbs::ROWS)
        : std::ranges::find(ConversationVerbs::ROWS, words[4], &ConversationVerbs::Row::Word);
    if (!conversation || verb == std::end(ConversationVerbs::ROWS)) return;
    const Words values(words.begin() + 5, words.end());
    if (values.size() >= verb->Values) verb->Run(*this, player, *conversation, values);
}

// The order "sm" sends a letter. Its first value is the recipient's id, and its last value is the text in Base64.
const char* Conversations::HandleOrder(Player& player, BaseChange&, BaseObject& object, const Words& words) {
    if (object.Type != "PrivateConversation") return NOT_HANDLED;
    int to = 0;
    std::string text;
    if (words[0] != "sm" || words.size() < 6 || !FromText(words[1], to)) return NOT_HANDLED;
    if (!MayWrite(player) || !FromBase64(words[5], text) || !IsUtf8(text)) return "over";
    const ComputerPlayer* person = mCommunity.GetComputerPlayers().Find(to);
    if (Send(player.Id, to, text) && person) Answer(player, *person, text);
    return nullptr;
}

}  // namespace qd::server
