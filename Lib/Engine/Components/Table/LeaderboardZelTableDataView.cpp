/*
 * Keeps a window of received rows from a long ranking and moves it as the player scrolls. When
 * scrolling stops, the visible ranks are compared with the window, and near its edge
 * `RequestNewData` asks for another one. `SetOffset` then replaces the window and refreshes the
 * table. Ranks outside the window are given out as plain numbers, so the list has its full length
 * before the rows arrive.
 */
#include "Lib/Engine/Components/Table/LeaderboardZelTableDataView.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Platform/Widgets/ScrollView.h"
#include <numeric>

namespace qd {

void LeaderboardZelTableDataView::Refresh() const {
    if (Table) Table->OnDataUpdated();
}

void LeaderboardZelTableDataView::SetTotalItems(int count) {
    if (std::exchange(mTotalItems, count) == count) return;
    if (count == 0) mData.clear();
    Refresh();
}

void LeaderboardZelTableDataView::RefreshCounts() {
    mData.clear();
    mRequested = 0;
    Refresh();
}

void LeaderboardZelTableDataView::RequestAgainNow() {
    RequestAfterScroll();
    RequestVisibleRows();
}

void LeaderboardZelTableDataView::SetOffset(int firstRank, int count) {
    const std::vector<Ref<LeaderboardRowData>> before = std::exchange(mData, {});
    mRequested = 0;
    // Ranks of the separate list are left out but still counted by `i`: with 3 of them and
    // `firstRank` 1, rank 4 gets index 3. The ranks kept are consecutive, which `GetItem` relies
    // on.
    for (int i = 0; i < count; ++i)
        if (const int rank = firstRank + i; rank > mSeparatedTopItemCount && rank <= mTotalItems) {
            // Existing rows keep their data object, so that the player can finish a press on them.
            const auto known = std::ranges::find_if(before, [&](const Ref<LeaderboardRowData>& row) {
                return row->GlobalPositionIndex == rank && row->LocalContextIndex == i;
            });
            mData.push_back(known == before.end() ? New<LeaderboardRowData>(rank, i) : *known);
        }
    Refresh();
}

Value LeaderboardZelTableDataView::GetItem(int index) const {
    const int rank = index + mSeparatedTopItemCount + 1,
              place = mData.empty() ? -1 : rank - mData[0]->GlobalPositionIndex;
    if (place >= 0 && place < std::ssize(mData)) return Value(mData[static_cast<size_t>(place)]);
    return rank;
}

void LeaderboardZelTableDataView::OnVisualsChanged() {
    ScrollView* view = Table ? Table->GetScrollView() : nullptr;
    if (view && !std::exchange(mIsListening, true))
        view->OnStopped.Add<&LeaderboardZelTableDataView::RequestVisibleRows>(this);
}

void LeaderboardZelTableDataView::RequestVisibleRows() {
    if (!Table || Table->GetAllVisualItems().empty() || Count() == 0) return;
    const auto& rows = Table->GetAllVisualItems();
    const int first = rows.front()->Id() + mSeparatedTopItemCount + 1,
              last = rows.back()->Id() + mSeparatedTopItemCount + 1;
    const int from = mData.empty() ? 0 : mData.front()->GlobalPositionIndex,
              to = mData.empty() ? 0 : mData.back()->GlobalPositionIndex;
    // With a snapshot of 100, `edge` is 20: if ranks 101 to 200 are here, a first visible rank
    // below 121 or a last one above 180 leads to a request.
    const int edge = mSnapshotSize / 5, lowest = mSeparatedTopItemCount + 1;
    const bool isNearStart = first < from + edge && from > lowest, isNearEnd = last > to - edge && to < mTotalItems;
    if (!mData.empty() && !isNearStart && !isNearEnd) return;
    // Centres the new window on the visible rows: for ranks 181 to 190 it begins at 185 - 50 =
    // 135. The inner `max` keeps the upper limit from falling below `lowest`, which `clamp`
    // requires.
    const int wanted = std::clamp(
        std::midpoint(first, last) - mSnapshotSize / 2, lowest, std::max(mTotalItems - mSnapshotSize + 1, lowest));
    const bool isOnItsWay = mRequested > 0 && first >= mRequested && last < mRequested + mSnapshotSize;
    if (wanted == from || isOnItsWay) return;
    // Set before the event, since a handler that calls `SetOffset` at once resets it to 0.
    mRequested = wanted;
    RequestNewData.Raise(wanted);
}

}  // namespace qd
