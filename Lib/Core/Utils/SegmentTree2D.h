#pragma once
#include "Platform/Math/Shapes.h"
#include <span>
#include <vector>

namespace qd {

// Says which of many rectangles hold a point. Built anew whenever they move; it keeps its memory for that. Only their
// widths make a tree: few points are asked for between two moves, and a tree of heights costs more than it saves them.
// Main thread.
class SegmentTree2D {
public:
    void Init(std::span<const Rect> rects);  // copies what it needs; without a rectangle nothing is found
    // The places in the list given to `Init`, each once. Edges belong to a rectangle.
    void Query(float x, float y, std::vector<int>& rectIds) const;
private:
    // A span of numbers: inner nodes from `Low` up to below `High`, leaves the number `Low` itself or what lies
    // between.
    struct Node {
        float Low, High;
        int Left = -1, Right = -1;      // both, or none for a leaf
        int FirstId = -1, LastId = -1;  // rectangles that cover it whole
        bool Holds(float value) const;
    };
    struct Id {
        int Rect, Next = -1;
    };
    struct Interval {
        float Low, High;
        int Rect;
    };

    int BuildNode(size_t first, size_t last);
    void Insert(int node, const Interval& interval);

    std::vector<Rect> mRects;
    std::vector<Node> mNodes;
    std::vector<Id> mIds;
    std::vector<float> mEnds;  // while the tree is built
};

}  // namespace qd
