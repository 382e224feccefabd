#pragma once
#include "Lib/Engine/Components/Table/IZelTableDataView.h"
#include "Platform/Base/Event.h"

namespace qd {

// What a row shows of a leaderboard: its rank from 1, and which of the received rows that is.
struct LeaderboardRowData : ZelObject {
    LeaderboardRowData(int rank, int received) : GlobalPositionIndex(rank), LocalContextIndex(received) {}
    const int GlobalPositionIndex, LocalContextIndex;
};

// A leaderboard of any length, of which the server sends a part at a time. A row that isn't there yet has its rank
// alone, a number, as its data. When the list comes to rest near the end of what is there, it asks for more. The first
// ranks may stand in a list of their own.
class LeaderboardZelTableDataView : public IZelTableDataView {
public:
    explicit LeaderboardZelTableDataView(int snapshotSize = 100, int separatedTopItems = 0)
        : mSnapshotSize(snapshotSize), mSeparatedTopItemCount(separatedTopItems) {}
    int TotalItems() const { return mTotalItems; }  // with the first ranks
    void SetTotalItems(int count);
    void SetOffset(int firstRank, int count);  // so many rows have come, from that rank on
    void RefreshCounts();                      // what has come holds no longer
    void RequestAgain();                       // nobody has answered
    void GiveUp() { mRequested = 0; }          // nor will they now: it asks once the list comes to rest again
    void Clear() override { SetTotalItems(0); }

    int Count() const override { return std::max(mTotalItems - mSeparatedTopItemCount, 0); }
    Value GetItem(int index) const override;
    void OnVisualsChanged() override;

    Event<int> RequestNewData;  // the rank of the first row that is wanted
private:
    void OnRested();
    void Refresh() const;
    const int mSnapshotSize, mSeparatedTopItemCount;
    int mTotalItems = 0;
    std::vector<Ref<LeaderboardRowData>> mData;  // what has come, without those of the other list
    int mRequested = 0;                          // the rank that was asked for last
    bool mIsListening = false;
};

}  // namespace qd
