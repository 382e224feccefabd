/*
 * Finds places for rectangles and takes them back. `Take` cuts each place from the left end of a
 * gap, and `GiveBack` undoes this by joining gaps first and shelves afterwards. A shelf in use
 * keeps its `Y`, since only empty shelves are split or joined, so `GiveBack` can find it by that
 * number.
 */
#include "Platform/Widgets/ShelfPacker.h"
#include <algorithm>

namespace qd {

std::optional<ShelfPlace> ShelfPacker::Take(int width, int height) {
    const auto gapOn = [&](Shelf& shelf) {
        return std::ranges::find_if(shelf.Gaps, [&](const Gap& gap) { return gap.Width >= width; });
    };
    // Prefers a shelf in use if less than a quarter of its height is wasted. Otherwise takes the lowest empty shelf
    // that is high enough.
    Shelf* best = nullptr;
    for (Shelf& shelf : mShelves) {
        if (shelf.Height < height || gapOn(shelf) == shelf.Gaps.end()) continue;
        // A height of 30 may still use a shelf of 40, as 120 isn't more than 120, but a height of
        // 29 may not.
        if (!IsEmpty(shelf) && shelf.Height * 3 > height * 4) continue;
        const auto rank = [&](const Shelf& other) { return std::pair(IsEmpty(other), other.Height); };
        if (!best || rank(shelf) < rank(*best)) best = &shelf;
    }
    if (!best) return std::nullopt;
    if (IsEmpty(*best) && best->Height > height) {
        const Shelf rest{best->Y + height, best->Height - height, {{0, mSide}}};
        best->Height = height;
        const auto index = best - mShelves.data();
        // Inserting can move the whole list in memory, so `best` is looked up again by its index.
        mShelves.insert(mShelves.begin() + index + 1, rest);
        best = &mShelves[static_cast<size_t>(index)];
    }
    const auto gap = gapOn(*best);
    const ShelfPlace place{gap->X, best->Y, width, height};
    gap->X += width;
    gap->Width -= width;
    if (gap->Width == 0) best->Gaps.erase(gap);
    return place;
}

void ShelfPacker::GiveBack(const ShelfPlace& place) {
    const auto shelf = std::ranges::find_if(mShelves, [&](const Shelf& other) { return other.Y == place.Y; });
    auto& gaps = shelf->Gaps;
    // With gaps from 0 to 10 and from 30 to 50, returning 10 to 30 leaves one gap from 0 to 50.
    // The left neighbour is joined first, and `next` then stands for the result when the right
    // side is checked.
    auto next = gaps.insert(
        std::ranges::find_if(gaps, [&](const Gap& gap) { return gap.X > place.X; }), {place.X, place.Width});
    if (next != gaps.begin() && std::prev(next)->X + std::prev(next)->Width == next->X) {
        std::prev(next)->Width += next->Width;
        next = std::prev(gaps.erase(next));
    }
    if (std::next(next) != gaps.end() && next->X + next->Width == std::next(next)->X) {
        next->Width += std::next(next)->Width;
        gaps.erase(std::next(next));
    }
    for (size_t i = 0; i + 1 < mShelves.size();) {
        if (!IsEmpty(mShelves[i]) || !IsEmpty(mShelves[i + 1])) {
            ++i;
            continue;
        }
        mShelves[i].Height += mShelves[i + 1].Height;
        mShelves.erase(mShelves.begin() + static_cast<std::ptrdiff_t>(i) + 1);
    }
}

}  // namespace qd
