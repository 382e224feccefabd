/*
 * Hands out places in rows and takes them back, with the same steps as `ShelfPacker` but on
 * `mList`. `Take` returns nothing if no shelf suits the rectangle. `GiveBack` needs a place that
 * came from `Take` and hasn't been returned yet, since it looks for the shelf with exactly that
 * `Y`.
 */
#include "Platform/Widgets/Shelves.h"
#include <algorithm>

namespace qd {

std::optional<ShelfPlace> Shelves::Take(int width, int height) {
    const auto gapOn = [&](Shelf& shelf) {
        return std::ranges::find_if(shelf.Gaps, [&](const Gap& gap) { return gap.Width >= width; });
    };
    // Takes a shelf in use that wastes less than a quarter, else the lowest empty one.
    Shelf* best = nullptr;
    for (Shelf& shelf : mList) {
        if (shelf.Height < height || gapOn(shelf) == shelf.Gaps.end()) continue;
        if (!IsEmpty(shelf) && shelf.Height * 3 > height * 4) continue;
        // False sorts before true, so shelves in use come first, and then the lower height
        // decides. Among equals, the first in the list wins.
        const auto rank = [&](const Shelf& other) { return std::pair(IsEmpty(other), other.Height); };
        if (!best || rank(shelf) < rank(*best)) best = &shelf;
    }
    if (!best) return std::nullopt;
    if (IsEmpty(*best) && best->Height > height) {
        // If an empty shelf of 256 gets a rectangle of 30, it shrinks to 30, and a new empty shelf
        // of 226 follows below it.
        const Shelf rest{best->Y + height, best->Height - height, {{0, mSide}}};
        best->Height = height;
        const auto index = best - mList.data();
        mList.insert(mList.begin() + index + 1, rest);
        best = &mList[static_cast<size_t>(index)];
    }
    const auto gap = gapOn(*best);
    const ShelfPlace place{gap->X, best->Y, width, height};
    gap->X += width;
    gap->Width -= width;
    if (gap->Width == 0) best->Gaps.erase(gap);
    return place;
}

void Shelves::GiveBack(const ShelfPlace& place) {
    const auto shelf = std::ranges::find_if(mList, [&](const Shelf& other) { return other.Y == place.Y; });
    auto& gaps = shelf->Gaps;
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
    // `i` stays where it is after a join, because the joined shelf may also merge with the next
    // one: empty shelves of 30, 40 and 50 become 70 and 50, then 120.
    for (size_t i = 0; i + 1 < mList.size();) {
        if (!IsEmpty(mList[i]) || !IsEmpty(mList[i + 1])) {
            ++i;
            continue;
        }
        mList[i].Height += mList[i + 1].Height;
        mList.erase(mList.begin() + static_cast<std::ptrdiff_t>(i) + 1);
    }
}

}  // namespace qd
