#pragma once
#include "Platform/Math/Shapes.h"
#include <span>
#include <vector>

namespace qd {

// Says which of many rectangles hold a point. Built anew whenever they move; it keeps its memory for that. Main thread.
class SegmentTree2D {
public:
    void Init(std::span<const Rect> rects);  // copies what it needs; without a rectangle nothing is found
    // The places in the list given to `Init`, each once. Edges belong to a rectangle.
    void Query(float x, float y, std::vector<int>& rectIds);
private:
    // A span of numbers: inner nodes from `Low` up to below `High`, leaves the number `Low` itself or what lies
    // between.
    struct Node {
        float Low, High;
        int Left = -1, Right = -1;      // both, or none for a leaf
        int FirstId = -1, LastId = -1;  // rectangles that cover it whole
        // The tree over the heights of those rectangles; only nodes of the tree of widths have one, once it is needed.
        int Tree = -1;
        bool Holds(float value) const;
    };
    struct Id {
        int Rect, Next = -1;
    };
    struct Interval {
        float Low, High;
        int Rect;
    };

    int BuildTree(std::span<const Interval> intervals);
    int BuildNode(size_t first, size_t last);
    void Insert(int node, const Interval& interval);
    int TreeOf(size_t column);
    template <class F> void Walk(int node, float value, F visit) const;

    std::vector<Rect> mRects;
    std::vector<Node> mNodes;
    std::vector<Id> mIds;
    std::vector<float> mEnds;  // while a tree is built
    std::vector<Interval> mIntervals;
    int mRoot = -1;
};

}  // namespace qd
