#pragma once
#include "Platform/Math/Shapes.h"
#include <array>
#include <span>
#include <vector>

namespace qd {

// Says which of many rectangles hold a point. Built anew whenever they move; it keeps its memory for that. The tree
// divides them by x alone: few points are asked for between two moves, so a second one for y costs more than it saves.
// Main thread.
class SegmentTree2D {
public:
    void Init(std::span<const Rect> rects);  // copies what it needs; without a rectangle nothing is found
    // The places in the list given to `Init`, each once. Edges belong to a rectangle.
    void Query(float x, float y, std::vector<int>& rectIds) const;
private:
    // The whole width in equal parts. The node n has 2n and 2n + 1 below it, and the leaves come last.
    static constexpr size_t LEAVES = 128;
    static constexpr int NONE = -1;
    size_t LeafAt(float x) const;
    struct Id {
        int Rect, Next;
    };
    std::vector<Rect> mRects;
    std::array<int, 2 * LEAVES> mFirst{};  // of each node's list in `mIds`
    std::vector<Id> mIds;
    float mLeft = 0, mLeavesAUnit = 0;
};

}  // namespace qd
