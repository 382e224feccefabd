#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"

namespace qd {

// An entry of the player's news feed.
struct FeedEntry {
    std::string FeedType;   // its group in the list: "BattleReport"
    std::string Message;    // as the player reads it
    int64_t TimeStamp = 0;  // milliseconds since 1970
    Ref<Call> OnClick = nullptr;
    std::string ContextString = {};  // the place of what it is about: "objects.GunB"
    std::string Source = {};         // a purchase; empty for most
    std::string Picture = {};        // a sprite; none: the type's
    std::string Person = {};         // a player's id, if it is about one
    int Id = 0;                      // no two of a feed have the same; it is given by the feed
};

// The player's news feed: all that has happened to them, the newest first. Pages show what passes its filters. Nothing
// is stored: each session the server sends the history again. Main thread.
class FeedManager : public Disposable {
public:
    static constexpr int64_t DUPLICATE_ENTRY_WINDOW = 10;  // milliseconds in which the same counts once
    enum class Whose { PLAYER, OTHERS };
    explicit FeedManager(Whose whose = Whose::PLAYER) {
        if (whose == Whose::PLAYER) sCurrent = this;
    }
    // the player's; null between two sessions
    static FeedManager* Current() { return sCurrent && !sCurrent->IsDisposed() ? sCurrent.Get() : nullptr; }

    enum class Doubles { DROP, KEEP };  // `KEEP` for what may happen twice at once, such as two equal boxes
    void AddFeedData(FeedEntry entry, Doubles doubles = Doubles::DROP);
    bool IsDuplicate(const FeedEntry& entry) const;
    void ClearFeed();

    const std::vector<FeedEntry>& All() const { return mFeedDataList; }
    std::vector<const FeedEntry*> Filtered() const;  // good until the feed changes
    bool Passes(const FeedEntry& entry) const;
    const FeedEntry* Find(int id) const;
    void AddFilter(std::string_view type);          // ends a filter by source
    void SetSourceFilter(std::string_view source);  // only what came from there; ends filters by type
    void ClearFilters();
    bool FilterIsSet() const { return !mFilters.empty() || !mSourceFilter.empty(); }

    Event<> OnUpdateRequired;  // another list is to be shown
private:
    inline static WeakRef<FeedManager> sCurrent;
    std::vector<FeedEntry> mFeedDataList;  // the newest first; of two at the same time the later one
    std::vector<std::string> mFilters;     // types; none: all
    std::string mSourceFilter;
    int mNextId = 0;
};

}  // namespace qd
