#pragma once
#include "Platform/Math/Shapes.h"
#include <array>
#include <span>
#include <vector>

namespace qd {

// Finds the rectangles that contain a point. The tree splits the area only by x. Splitting it by y, too, would take
// longer than it saves, since the rectangles move often and few points are looked up in between. Call `Init` again
// after rectangles have moved. Main thread.
class SegmentTree2D {
public:
    void Init(std::span<const Rect> rects);
    // Adds the index of each rectangle that contains the point or has it on an edge. The index is the rectangle's place
    // in the list that `Init` got.
    void Query(float x, float y, std::vector<int>& rectIds) const;
private:
    // The tree divides the whole width into this many parts of equal size. Node n has the children 2n and 2n + 1. The
    // last nodes are the leaves.
    static constexpr size_t LEAVES = 128;
    static constexpr int NONE = -1;
    size_t LeafAt(float x) const;
    struct Id {
        int Rect, Next;
    };
    std::vector<Rect> mRects;
    std::array<int, 2 * LEAVES> mFirst{};  // where each node's list begins in `mIds`
    std::vector<Id> mIds;
    float mLeft = 0, mLeavesAUnit = 0;
};

}  // namespace qd
