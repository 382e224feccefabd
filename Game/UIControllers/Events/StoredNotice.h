#pragma once
#include "Game/Controllers/FeedManager.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Lib/Engine/Comms/LineTable.h"

namespace qd {

class Context;
class MysteryBoxController;

// What has happened, as the server keeps it until the player has seen it:
// "vp,MILLISECONDS,FEED,TYPE,...,src_SOURCE,|,SUBJECT,CODE,WHAT,...". Whoever asks for a word that is missing or can't
// be read gets a `BadLine`.
class StoredNotice {
    using Text = std::string_view;
public:
    StoredNotice(Tokens persistent, Tokens event, int64_t lastRead);
    int64_t Time = 0;    // milliseconds since 1970
    bool IsNew = false;  // the player hasn't read it yet
    bool IsInFeed = true, ShowsSplash = false;
    Text Source;  // the purchase that has caused it, if any
    bool IsCoinOffer() const { return Source.starts_with("COIN_OFFER"); }
    bool ShowsNotice() const { return IsNew && !IsCoinOffer(); }  // the shop itself tells of purchases

    Text Subject() const { return mEvent[1]; }  // whose event it is: a building, a campaign
    Text Code() const { return mEvent[2]; }
    Text What() const { return Word(3); }  // what it is about, mostly a type
    Text Word(size_t at) const { return Get(mEvent, at); }
    Text WordOr(size_t at, Text orElse) const { return at < mEvent.size() ? mEvent[at] : orElse; }
    int Number(size_t at) const;
    int NumberOr(size_t at, int orElse) const { return at < mEvent.size() ? Number(at) : orElse; }
    size_t Length() const { return mEvent.size(); }
    Text Kept(size_t at) const { return Get(mPersistent, at); }  // a word before the bar
    Text KeptOr(size_t at, Text orElse) const { return at < mPersistent.size() ? mPersistent[at] : orElse; }
    Text LastKept() const { return mPersistent.back(); }
private:
    static Text Get(Tokens words, size_t at);
    Tokens mPersistent, mEvent;
};

// What the player is told of a stored notice: an entry of the feed, a row among the notices, or both. Functions that
// prepare it change nothing else, so that a bad line leaves nothing behind. Its texts may name what is in `Words`, and
// the values of what it is about.
struct Telling {
    explicit Telling(const StoredNotice& said);
    const StoredNotice& Said;
    Context& Words;    // values for the texts, "name" or "i0"; names of players have to be plain text
    std::string Type;  // of what the notice is about, "GunB"
    int Count = 1;
    int Pieces = 1;  // of a blueprint: so many are counted in the summary after an absence, as no text says how many

    std::string FeedType, Feed;  // `Feed` is the text; if empty, there is no entry
    std::string ContextString;
    Ref<Call> OnFeedClick;  // null: does the same as the notice's
    FeedManager::Doubles Doubles = FeedManager::Doubles::DROP;

    NoticeInit Notice;      // without a `NoteType` there is none
    bool IsUrgent = false;  // also shown if it is old
    bool IsBad = false;     // bad news for the player
    std::string Sound;      // played when the notice appears
    // Called if the notice is new, with true if it has just happened.
    Ref<CallWith<bool>> Then;
    Ref<MysteryBoxController> Box;  // the notice goes once this box is gone
    int SplashCount = 0;            // so many are shown large for a moment; 0: none

    // Says what the notice is about, "objects.GunB". False if there is nothing at that path.
    bool SetAbout(std::string_view path);
    bool SetAboutType(std::string_view type);
    std::string Value(std::string_view key) const;  // a value of what the notice is about, or empty
    std::string Expand(std::string_view text) const;
    // Writes the name as "s0" and the count as "i0", for the texts.
    void SetCount(int count, std::string_view name = "[nameAndLevel]");
};

using NoticeClick = void (*)(std::string_view subject, std::string_view type);

// A kind of notice. Most say the same each time; the others have a function that says what is different.
struct NoticeRow {
    // `WITH_ID`: the notice's script id ends with the type that it is about
    enum Ways { USUAL = 0, STAYS = 1, ALWAYS_SHOWS = 2, URGENT = 4, DOUBLES = 8, WITH_ID = 16 };
    std::string_view Code;
    bool (*Prepare)(Telling& told);  // false: there is nothing to tell
    struct {
        std::string_view Type = {}, Text = {};
    } Feed = {};
    struct {
        std::string_view Type = {}, ScriptId = {}, Upper = {}, Lower = {};
    } Notice = {};
    Ref<Call> (*Click)(const Telling& told) = nullptr;
    int Priority = 20;
    int Way = USUAL;
    std::string_view GameModes = "Base,Planet,Sector", Sound = {};
};
template <NoticeClick F> Ref<Call> Calls(const Telling& told) {
    return Call::Make<F>(nullptr, told.Said.Subject(), told.Type);
}

// The kinds of a theme, in a source of their own:
//     static constexpr NoticeRow BASE_NOTICES[] = {{"mc", &AboutType, "BuildModule", "[/s.feed_ConstructionComplete]", ...}};
//     static const NoticeList BASE(BASE_NOTICES);
class NoticeList {
public:
    explicit NoticeList(std::span<const NoticeRow> rows) : mRows(rows), mNext(sFirst) { sFirst = this; }
    static const NoticeRow* Find(std::string_view code);
    static std::vector<std::string_view> Codes();
private:
    inline static const NoticeList* sFirst = nullptr;  // a linked list, as lists are added before main() runs
    const std::span<const NoticeRow> mRows;
    const NoticeList* const mNext;
};

bool AboutType(Telling& told);  // for events whose fourth word is a type
bool AboutNothing(Telling& told);

}  // namespace qd
