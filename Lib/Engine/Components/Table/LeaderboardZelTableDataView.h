#pragma once
#include "Lib/Engine/Components/Table/IZelTableDataView.h"
#include "Platform/Base/Event.h"

namespace qd {

// A row of a leaderboard. The rank counts from 1. `LocalContextIndex` is the row's index among those that the server
// has sent.
struct LeaderboardRowData : ZelObject {
    LeaderboardRowData(int rank, int received) : GlobalPositionIndex(rank), LocalContextIndex(received) {}
    const int GlobalPositionIndex, LocalContextIndex;
};

// The data of a leaderboard, of which the server sends a part at a time. A row that hasn't been received yet only shows
// its rank. When the player stops scrolling near the end of the received rows, more are requested.
class LeaderboardZelTableDataView : public IZelTableDataView {
public:
    explicit LeaderboardZelTableDataView(int snapshotSize = 100, int separatedTopItems = 0)
        : mSnapshotSize(snapshotSize), mSeparatedTopItemCount(separatedTopItems) {}
    int TotalItems() const { return mTotalItems; }  // includes the first ranks, even if a separate list shows them
    void SetTotalItems(int count);
    // call this when `count` rows have been received, beginning with this rank
    void SetOffset(int firstRank, int count);
    void RefreshCounts();    // removes the received rows, which are out of date
    void RequestAgainNow();  // after a failed request, requests the visible rows again at once
    // after a failed request, requests rows again only when the player has scrolled
    void RequestAfterScroll() { mRequested = 0; }
    void Clear() override { SetTotalItems(0); }

    int Count() const override { return std::max(mTotalItems - mSeparatedTopItemCount, 0); }
    Value GetItem(int index) const override;
    void OnVisualsChanged() override;

    Event<int> RequestNewData;  // the first rank that is needed
private:
    void RequestVisibleRows();
    void Refresh() const;
    const int mSnapshotSize, mSeparatedTopItemCount;
    int mTotalItems = 0;
    // the received rows; without the first ranks if they are in a separate list
    std::vector<Ref<LeaderboardRowData>> mData;
    int mRequested = 0;  // the first rank of the last request
    bool mIsListening = false;
};

}  // namespace qd
