#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"

namespace qd {

// An entry of the player's news feed.
struct FeedEntry {
    std::string FeedType;   // the group to which it belongs in the list, such as "BattleReport"
    std::string Message;    // the text as the player reads it
    int64_t TimeStamp = 0;  // milliseconds since 1970
    Ref<Call> OnClick = nullptr;
    std::string ContextString = {};  // the path of the object that the entry is about: "objects.GunB"
    std::string Source = {};         // what has caused the entry, such as a purchase; mostly empty
    std::string Picture = {};        // a sprite; empty: the picture of the `FeedType`
    std::string Person = {};         // the id of the player whom the entry is about; empty: none
    int Id = 0;                      // set by the feed, and different for each entry
};

// The player's news feed: everything that has happened to them, the newest first. Pages show the entries that pass the
// feed's filters. The client doesn't store the feed: the server sends the history again in each session. Main thread.
class FeedManager : public Disposable {
public:
    static constexpr int64_t DUPLICATE_ENTRY_WINDOW = 10;  // milliseconds; an equal entry within this time is dropped
    enum class Whose { PLAYER, OTHERS };
    explicit FeedManager(Whose whose = Whose::PLAYER) {
        if (whose == Whose::PLAYER) sCurrent = this;
    }
    // The player's feed; null between two sessions.
    static FeedManager* Current() { return sCurrent && !sCurrent->IsDisposed() ? sCurrent.Get() : nullptr; }

    // `KEEP` for events that may really happen twice at once, such as two equal boxes
    enum class Duplicates { DROP, KEEP };
    void AddFeedData(FeedEntry entry, Duplicates duplicates = Duplicates::DROP);
    bool IsDuplicate(const FeedEntry& entry) const;
    void ClearFeed();

    const std::vector<FeedEntry>& All() const { return mFeedDataList; }
    std::vector<const FeedEntry*> Filtered() const;  // valid until the feed changes
    bool Passes(const FeedEntry& entry) const;
    const FeedEntry* Find(int id) const;
    void AddFilter(std::string_view type);  // shows entries of this type, and removes the filter by source
    // shows only entries from this source, and removes the filters by type
    void SetSourceFilter(std::string_view source);
    void ClearFilters();
    bool FilterIsSet() const { return !mFilters.empty() || !mSourceFilter.empty(); }

    Event<> OnUpdateRequired;  // the list of filtered entries has changed
private:
    inline static WeakRef<FeedManager> sCurrent;
    // the newest first; if two have the same time, the one that came later is first
    std::vector<FeedEntry> mFeedDataList;
    std::vector<std::string> mFilters;  // the types that are shown; empty: all types
    std::string mSourceFilter;
    int mNextId = 0;
};

}  // namespace qd
