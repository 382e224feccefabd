#include "Game/Controllers/FeedManager.h"
#include "Lib/Core/Utils/OSTime.h"

namespace qd {

void FeedManager::AddFeedData(FeedEntry entry, Duplicates duplicates) {
    entry.TimeStamp = OSTime::Limited(entry.TimeStamp);
    if (duplicates == Duplicates::DROP && IsDuplicate(entry)) return;
    entry.Id = mNextId++;
    const auto place = std::ranges::find_if(
        mFeedDataList, [&](const FeedEntry& other) { return other.TimeStamp <= entry.TimeStamp; });
    mFeedDataList.insert(place, std::move(entry));
    OnUpdateRequired.Raise();
}

bool FeedManager::IsDuplicate(const FeedEntry& entry) const {
    return std::ranges::any_of(mFeedDataList, [&](const FeedEntry& other) {
        return other.Message == entry.Message && other.FeedType == entry.FeedType
            && std::abs(other.TimeStamp - entry.TimeStamp) <= DUPLICATE_ENTRY_WINDOW;
    });
}

void FeedManager::ClearFeed() {
    mFeedDataList.clear();
    mFilters.clear();
    OnUpdateRequired.Raise();
}

bool FeedManager::Passes(const FeedEntry& entry) const {
    return (mFilters.empty() || std::ranges::find(mFilters, entry.FeedType) != mFilters.end())
        && (mSourceFilter.empty() || entry.Source == mSourceFilter);
}

std::vector<const FeedEntry*> FeedManager::Filtered() const {
    std::vector<const FeedEntry*> shown;
    for (const FeedEntry& entry : mFeedDataList)
        if (Passes(entry)) shown.push_back(&entry);
    return shown;
}

const FeedEntry* FeedManager::Find(int id) const {
    const auto found = std::ranges::find(mFeedDataList, id, &FeedEntry::Id);
    return found == mFeedDataList.end() ? nullptr : &*found;
}

void FeedManager::AddFilter(std::string_view type) {
    if (std::ranges::find(mFilters, type) != mFilters.end()) return;
    mSourceFilter.clear();
    mFilters.emplace_back(type);
    OnUpdateRequired.Raise();
}

void FeedManager::SetSourceFilter(std::string_view source) {
    mFilters.clear();
    mSourceFilter = source;
    OnUpdateRequired.Raise();
}

void FeedManager::ClearFilters() { SetSourceFilter({}); }

}  // namespace qd
