#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"

namespace qd {

struct FeedEntry {
    std::string FeedType;  // the group of entries to which it belongs, such as "BattleReport"
    std::string Message;
    int64_t TimeStamp = 0;  // milliseconds since 1970
    Ref<Call> OnClick = nullptr;
    std::string ContextString = {};  // the path of the object that the entry is about
    std::string Source = {};         // what has caused the entry, such as a purchase; usually empty
    std::string Picture = {};        // a sprite; empty: the entry has the picture for `FeedType`
    std::string Person = {};         // the id of the player whom the entry is about; empty: it isn't about a player
    int Id = 0;                      // set by `FeedManager`; no two entries have the same id
};

// The player's news feed: everything that has happened to the player, the newest first. `AddFilter` and
// `SetSourceFilter` choose which entries are shown. The client doesn't save the feed, as the server sends it again in
// each session. Main thread.
class FeedManager : public Disposable {
public:
    // milliseconds; if two equal entries come within this time, the second is dropped
    static constexpr int64_t DUPLICATE_ENTRY_WINDOW = 10;
    enum class Whose { PLAYER, OTHERS };
    explicit FeedManager(Whose whose = Whose::PLAYER) {
        if (whose == Whose::PLAYER) sCurrent = this;
    }
    // Null while there is no session.
    static FeedManager* Current() { return sCurrent && !sCurrent->IsDisposed() ? sCurrent.Get() : nullptr; }

    // `KEEP`: equal entries are no mistake, since the player can get two equal prizes at once
    enum class Duplicates { DROP, KEEP };
    void AddFeedData(FeedEntry entry, Duplicates duplicates = Duplicates::DROP);
    bool IsDuplicate(const FeedEntry& entry) const;
    void ClearFeed();

    const std::vector<FeedEntry>& All() const { return mFeedDataList; }
    std::vector<const FeedEntry*> Filtered() const;  // valid until the feed changes
    bool Passes(const FeedEntry& entry) const;
    const FeedEntry* Find(int id) const;
    void AddFilter(std::string_view type);  // shows entries of this type, and removes the filter by source
    // Shows only entries from this source, and removes the filters by type.
    void SetSourceFilter(std::string_view source);
    void ClearFilters();
    bool FilterIsSet() const { return !mFilters.empty() || !mSourceFilter.empty(); }

    Event<> OnUpdateRequired;
private:
    inline static WeakRef<FeedManager> sCurrent;
    // The newest first. If two have the same time, the one that was added last is first.
    std::vector<FeedEntry> mFeedDataList;
    std::vector<std::string> mFilters;  // the types of entries that are shown; empty: all types
    std::string mSourceFilter;
    int mNextId = 0;
};

}  // namespace qd
