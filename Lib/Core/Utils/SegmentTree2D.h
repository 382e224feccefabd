#pragma once
#include "Platform/Math/Shapes.h"
#include <array>
#include <span>
#include <vector>

namespace qd {

// Finds which of many rectangles contain a point. Call `Init` again whenever the rectangles have moved; this reuses the
// memory. The tree divides them only by x: a second tree for y would take longer to build than it saves, since few
// points are looked up between two moves. Main thread.
class SegmentTree2D {
public:
    void Init(std::span<const Rect> rects);  // copies what it needs from the rectangles, which may be none
    // Adds the index, in the list given to `Init`, of each rectangle that contains the point. Edges belong to a
    // rectangle.
    void Query(float x, float y, std::vector<int>& rectIds) const;
private:
    // The tree divides the whole width into this many equal parts. The children of node n are 2n and 2n + 1, and the
    // leaves are the last nodes.
    static constexpr size_t LEAVES = 128;
    static constexpr int NONE = -1;
    size_t LeafAt(float x) const;
    struct Id {
        int Rect, Next;
    };
    std::vector<Rect> mRects;
    std::array<int, 2 * LEAVES> mFirst{};  // where the list of each node begins in `mIds`
    std::vector<Id> mIds;
    float mLeft = 0, mLeavesAUnit = 0;
};

}  // namespace qd
