#pragma once
#include "Platform/Math/Shapes.h"
#include <array>
#include <span>
#include <vector>

namespace qd {

// Finds the rectangles that contain a point. The tree splits the area only by x, as splitting it by y, too, would take
// longer than it saves. Call `Init` again after rectangles have moved. Main thread.
class SegmentTree2D {
public:
    void Init(std::span<const Rect> rects);
    // Appends the indices of all rectangles that contain the point or touch it, counted as in the list for `Init`.
    void Query(float x, float y, std::vector<int>& rectIds) const;
private:
    // The tree divides the whole width into this many equal parts, its leaves. Node n has the children 2n and 2n + 1.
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
