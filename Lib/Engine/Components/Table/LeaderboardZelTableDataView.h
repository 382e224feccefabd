#pragma once
#include "Lib/Engine/Components/Table/IZelTableDataView.h"
#include "Platform/Base/Event.h"

namespace qd {

// A row of a leaderboard: its rank, counted from 1, and its index among the rows that the server sent with it.
struct LeaderboardRowData : ZelObject {
    LeaderboardRowData(int rank, int received) : GlobalPositionIndex(rank), LocalContextIndex(received) {}
    const int GlobalPositionIndex, LocalContextIndex;
};

// A leaderboard of any length, of which the server sends a part at a time. The data of a row that hasn't arrived yet is
// only its rank, a number. When scrolling stops near the end of the received rows, it requests more. The first ranks
// may have a list of their own.
class LeaderboardZelTableDataView : public IZelTableDataView {
public:
    explicit LeaderboardZelTableDataView(int snapshotSize = 100, int separatedTopItems = 0)
        : mSnapshotSize(snapshotSize), mSeparatedTopItemCount(separatedTopItems) {}
    int TotalItems() const { return mTotalItems; }  // includes the first ranks, which may have a list of their own
    void SetTotalItems(int count);
    void SetOffset(int firstRank, int count);  // call it when `count` rows have arrived, beginning with this rank
    void RefreshCounts();                      // drops the received rows, which are out of date
    void RequestAgain();                       // call it when a request got no answer
    void GiveUp() { mRequested = 0; }  // no answer will come: the next request waits until the list has scrolled again
    void Clear() override { SetTotalItems(0); }

    int Count() const override { return std::max(mTotalItems - mSeparatedTopItemCount, 0); }
    Value GetItem(int index) const override;
    void OnVisualsChanged() override;

    Event<int> RequestNewData;  // the rank of the first row that is wanted
private:
    void RequestVisibleRows();
    void Refresh() const;
    const int mSnapshotSize, mSeparatedTopItemCount;
    int mTotalItems = 0;
    // received rows, without the first ranks if these have a list of their own
    std::vector<Ref<LeaderboardRowData>> mData;
    int mRequested = 0;  // the rank that was requested last
    bool mIsListening = false;
};

}  // namespace qd
