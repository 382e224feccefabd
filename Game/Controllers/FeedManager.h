#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"

namespace qd {

// An entry of the player's news feed.
struct FeedEntry {
    std::string FeedType;   // its group in the list: "BattleReport"
    std::string Message;    // the text as the player reads it
    int64_t TimeStamp = 0;  // milliseconds since 1970
    Ref<Call> OnClick = nullptr;
    std::string ContextString = {};  // the place in the data tree of what it is about: "objects.GunB"
    std::string Source = {};         // where it comes from, such as a purchase; mostly empty
    std::string Picture = {};        // a sprite; empty: that of the `FeedType`
    std::string Person = {};         // the id of the player whom it is about; empty: nobody
    int Id = 0;                      // given by the feed, where no two entries have the same
};

// The player's news feed: all that has happened to them, the newest first. Pages show what passes its filters. Nothing
// is stored: each session the server sends the history again. Main thread.
class FeedManager : public Disposable {
public:
    static constexpr int64_t DUPLICATE_ENTRY_WINDOW = 10;  // milliseconds in which an equal entry is dropped
    enum class Whose { PLAYER, OTHERS };
    explicit FeedManager(Whose whose = Whose::PLAYER) {
        if (whose == Whose::PLAYER) sCurrent = this;
    }
    // The player's feed; null between two sessions.
    static FeedManager* Current() { return sCurrent && !sCurrent->IsDisposed() ? sCurrent.Get() : nullptr; }

    enum class Doubles { DROP, KEEP };  // `KEEP` for what may happen twice at once, such as two equal boxes
    void AddFeedData(FeedEntry entry, Doubles doubles = Doubles::DROP);
    bool IsDuplicate(const FeedEntry& entry) const;
    void ClearFeed();

    const std::vector<FeedEntry>& All() const { return mFeedDataList; }
    std::vector<const FeedEntry*> Filtered() const;  // valid until the feed changes
    bool Passes(const FeedEntry& entry) const;
    const FeedEntry* Find(int id) const;
    void AddFilter(std::string_view type);          // shows entries of this type; ends a filter by source
    void SetSourceFilter(std::string_view source);  // shows only entries from there; ends filters by type
    void ClearFilters();
    bool FilterIsSet() const { return !mFilters.empty() || !mSourceFilter.empty(); }

    Event<> OnUpdateRequired;  // the list of filtered entries has changed
private:
    inline static WeakRef<FeedManager> sCurrent;
    std::vector<FeedEntry> mFeedDataList;  // the newest first; of two at the same time, the one that came later
    std::vector<std::string> mFilters;     // the types that pass; empty: all
    std::string mSourceFilter;
    int mNextId = 0;
};

}  // namespace qd
