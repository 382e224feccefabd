/*
 * Stores each rectangle in the few tree nodes that together cover its width, so that a query only
 * checks the lists on the way from one leaf to the root. `Init` builds everything anew from a copy
 * of the rectangles.
 */
#include "Lib/Core/Utils/SegmentTree2D.h"
#include <algorithm>

namespace qd {

size_t SegmentTree2D::LeafAt(float x) const {
    // Positions beyond either side fall into the outermost leaf; the exact check in `Query` sorts
    // them out.
    const float leaf = (x - mLeft) * mLeavesAUnit;
    // if the total width is 0, `leaf` is NaN and the result is 0
    return leaf > 0 ? static_cast<size_t>(std::min(leaf, LEAVES - 1.0f)) : 0;
}

void SegmentTree2D::Init(std::span<const Rect> rects) {
    mFirst.fill(NONE);
    mIds.clear();
    mRects.assign(rects.begin(), rects.end());
    if (rects.empty()) return;
    float right = mLeft = rects[0].x;
    for (const Rect& rect : rects) {
        mLeft = std::min(mLeft, rect.x);
        right = std::max(right, rect.x + rect.width);
    }
    mLeavesAUnit = LEAVES / (right - mLeft);
    const auto add = [this](size_t node, int rect) {
        // Puts the entry at the front of the node's linked list.
        mIds.push_back({rect, mFirst[node]});
        mFirst[node] = static_cast<int>(mIds.size()) - 1;
    };
    for (int id = 0; const Rect& rect : rects) {
        // The range excludes `end`. Leaves 3 to 6 are nodes 131 to 134 and end up in the nodes
        // 131, 134 and 66, the parent of 132 and 133.
        size_t first = LEAVES + LeafAt(rect.x), end = LEAVES + LeafAt(rect.x + rect.width) + 1;
        for (; first < end; first /= 2, end /= 2) {  // finds the smallest set of nodes that covers the rectangle
            if (first % 2) add(first++, id);
            if (end % 2) add(--end, id);
        }
        ++id;
    }
}

void SegmentTree2D::Query(float x, float y, std::vector<int>& rectIds) const {
    rectIds.clear();
    if (mRects.empty()) return;
    // The chosen nodes of a rectangle never overlap, so this path meets each rectangle at most
    // once.
    for (size_t node = LEAVES + LeafAt(x); node > 0; node /= 2)
        for (int at = mFirst[node]; at != NONE; at = mIds[static_cast<size_t>(at)].Next) {
            const int found = mIds[static_cast<size_t>(at)].Rect;
            const Rect& rect = mRects[static_cast<size_t>(found)];
            if (rect.x <= x && x <= rect.x + rect.width && rect.y <= y && y <= rect.y + rect.height)
                rectIds.push_back(found);
        }
}

}  // namespace qd
