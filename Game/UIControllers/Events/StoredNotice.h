#pragma once
#include "Game/Controllers/FeedManager.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Lib/Engine/Comms/LineTable.h"

namespace qd {

class Context;
class MysteryBoxController;

// A message about something that has happened to the player. The server stores it until the player has seen it. Its
// first part says when this happened and where the message appears. The second part, after "|", says what has happened.
// Functions that read a missing or malformed word throw a `BadLine`.
class StoredNotice {
    using Text = std::string_view;
public:
    StoredNotice(Tokens persistent, Tokens event, int64_t lastRead);
    int64_t Time = 0;  // milliseconds since 1970
    bool IsNew = false;
    bool IsInFeed = true, ShowsSplash = false;
    Text Source;  // the purchase to which the message belongs, or empty
    bool IsCoinOffer() const { return Source.starts_with("COIN_OFFER"); }
    // for offers of coins the shop itself shows what the player has got
    bool ShowsNotice() const { return IsNew && !IsCoinOffer(); }

    // the object that has caused the message, such as a building or a campaign
    Text Subject() const { return mEvent[1]; }
    Text Code() const { return mEvent[2]; }
    Text About() const { return Word(3); }  // what the message is about, usually a type
    Text Word(size_t at) const { return Get(mEvent, at); }
    Text WordOr(size_t at, Text orElse) const { return at < mEvent.size() ? mEvent[at] : orElse; }
    int Number(size_t at) const;
    int NumberOr(size_t at, int orElse) const { return at < mEvent.size() ? Number(at) : orElse; }
    size_t Length() const { return mEvent.size(); }
    // a word from the first part of the message, before the "|"
    Text FeedWord(size_t at) const { return Get(mPersistent, at); }
    Text FeedWordOr(size_t at, Text orElse) const { return at < mPersistent.size() ? mPersistent[at] : orElse; }
    Text LastFeedWord() const { return mPersistent.back(); }
private:
    static Text Get(Tokens words, size_t at);
    Tokens mPersistent, mEvent;
};

// What the player sees of a stored message: an entry in the list of news, a notice, or both. The function
// `NoticeKind::Prepare` fills this object and changes nothing else, so a malformed message has no effect. The texts can
// use the values in `Words`, and the values of the thing that the message is about.
struct NoticeContent {
    explicit NoticeContent(const StoredNotice& stored);
    const StoredNotice& Stored;
    // The values for the placeholders in the texts. Use `SetPlainText` for names of players, so that brackets in a name
    // aren't read as placeholders.
    Context& Words;
    std::string Type;  // the type of the thing that the notice is about, such as "GunB"
    int Count = 1;
    // The number that this notice adds to its card in the summary for players who were away. For a blueprint, this is
    // how many pieces the player has got.
    int SummaryCount = 1;

    std::string FeedType, Feed;  // `Feed` is the text for the list of news; if it is empty, there is no entry
    std::string ContextString;
    Ref<Call> OnFeedClick;  // what a tap on the entry does; if null, the same as a tap on the notice
    FeedManager::Duplicates Duplicates = FeedManager::Duplicates::DROP;

    NoticeInit Notice;      // if `NoteType` is empty, there is no notice
    bool IsUrgent = false;  // whether the notice is shown even if the message is old
    bool IsBad = false;
    std::string Sound;
    // Called when the message is shown for the first time, with `false` if the player was away when it came.
    Ref<CallWith<bool>> OnFirstShown;
    Ref<MysteryBoxController> Box;  // if set, the notice is removed when this box no longer exists
    // how many things a toast shows as a reward; 0 if there is no such toast
    int RewardCount = 0;

    // Sets the path of the thing that the notice is about, such as "objects.GunB". Returns false if the path doesn't
    // exist.
    bool SetAbout(std::string_view path);
    bool SetAboutType(std::string_view type);
    std::string Value(std::string_view key) const;  // a value of the thing that the notice is about, or empty
    std::string Expand(std::string_view text) const;
    // Sets the name and the number for the notice's texts, which contain them as "[s0]" and "[i0]".
    void SetCount(int count, std::string_view name = "[nameAndLevel]");
};

using NoticeClick = void (*)(std::string_view subject, std::string_view type);

// A kind of notice. Most kinds always have the same texts. For others, `Prepare` changes the texts.
struct NoticeKind {
    // `WITH_ID`: the `ScriptId` ends with what the notice is about, such as a building's type
    enum Option { USUAL = 0, STAYS = 1, ALWAYS_SHOWS = 2, URGENT = 4, DUPLICATES = 8, WITH_ID = 16 };
    std::string_view Code;
    bool (*Prepare)(NoticeContent& content);  // returns false if there is nothing to show
    struct {
        std::string_view Type = {}, Text = {};
    } Feed = {};
    struct {
        std::string_view Type = {}, ScriptId = {}, Upper = {}, Lower = {};
    } Notice = {};
    Ref<Call> (*Click)(const NoticeContent& content) = nullptr;
    int Priority = 20;
    int Options = USUAL;
    std::string_view GameModes = "Base,Planet,Sector", Sound = {};
};
template <NoticeClick F> Ref<Call> Calls(const NoticeContent& content) {
    return Call::Make<F>(nullptr, content.Stored.Subject(), content.Type);
}

// The kinds of notices in one source file. Each of these files has a constant array of `NoticeKind`s, and a static
// `NoticeKinds` that makes the array known to `Find`.
class NoticeKinds {
public:
    explicit NoticeKinds(std::span<const NoticeKind> rows) : mRows(rows), mNext(sFirst) { sFirst = this; }
    static const NoticeKind* Find(std::string_view code);
    static std::vector<std::string_view> Codes();
private:
    // Each list adds itself before `main` runs. A `std::vector` might not be ready by then, but a plain pointer is.
    inline static const NoticeKinds* sFirst = nullptr;
    const std::span<const NoticeKind> mRows;
    const NoticeKinds* const mNext;
};

bool PrepareType(NoticeContent& content);  // sets the notice's type from the message; returns false if it is unknown
bool PrepareNothing(NoticeContent& content);

}  // namespace qd
