#include "Lib/Core/Utils/SegmentTree2D.h"
#include <algorithm>
#include <limits>

namespace qd {

static constexpr double SAME_END = 1e-7;  // a float beside 2 or more would swallow it

bool SegmentTree2D::Node::Holds(float value) const {
    if (Left >= 0) return Low <= value && value < High;
    return Low == High ? value == Low : Low < value && value < High;
}

int SegmentTree2D::BuildNode(size_t first, size_t last) {
    const auto node = static_cast<int>(mNodes.size());
    mNodes.push_back({mEnds[first], mEnds[last]});
    int left, right;
    if (last == first + 1) {
        left = node + 1;
        right = node + 2;
        mNodes.push_back({mEnds[first], mEnds[first]});
        mNodes.push_back({mEnds[first], mEnds[last]});
    } else {
        left = BuildNode(first, (first + last) / 2);
        right = BuildNode((first + last) / 2, last);
    }
    mNodes[static_cast<size_t>(node)].Left = left;
    mNodes[static_cast<size_t>(node)].Right = right;
    return node;
}

void SegmentTree2D::Insert(int index, const Interval& interval) {
    Node& node = mNodes[static_cast<size_t>(index)];
    if (node.Left >= 0 && (interval.High < node.Low - SAME_END || node.High - SAME_END < interval.Low)) return;
    if (interval.Low < node.Low + SAME_END && interval.High > node.High - SAME_END) {
        const auto id = static_cast<int>(mIds.size());
        mIds.push_back({interval.Rect});
        if (node.FirstId < 0) node.FirstId = id;
        else mIds[static_cast<size_t>(node.LastId)].Next = id;
        node.LastId = id;
    } else if (node.Left >= 0) {
        Insert(node.Left, interval);
        Insert(node.Right, interval);
    }
}

int SegmentTree2D::BuildTree(std::span<const Interval> intervals) {
    constexpr float INFINITE = std::numeric_limits<float>::infinity();
    mEnds.assign(1, -INFINITE);
    for (const Interval& interval : intervals) mEnds.insert(mEnds.end(), {interval.Low, interval.High});
    std::ranges::sort(mEnds);
    mEnds.erase(std::unique(mEnds.begin(), mEnds.end(), [](float low, float high) { return high <= low + SAME_END; }),
        mEnds.end());
    mEnds.push_back(INFINITE);
    const int root = BuildNode(0, mEnds.size() - 1);
    for (const Interval& interval : intervals) Insert(root, interval);
    return root;
}

void SegmentTree2D::Init(std::span<const Rect> rects) {
    mNodes.clear();
    mIds.clear();
    mRoot = -1;
    mRects.assign(rects.begin(), rects.end());
    if (rects.empty()) return;
    mIntervals.clear();
    for (const Rect& rect : rects)
        mIntervals.push_back({rect.x, rect.x + rect.width, static_cast<int>(mIntervals.size())});
    mRoot = BuildTree(mIntervals);
}

int SegmentTree2D::TreeOf(size_t column) {
    if (mNodes[column].Tree >= 0 || mNodes[column].FirstId < 0) return mNodes[column].Tree;
    mIntervals.clear();
    for (int id = mNodes[column].FirstId; id >= 0; id = mIds[static_cast<size_t>(id)].Next) {
        const int index = mIds[static_cast<size_t>(id)].Rect;
        const Rect& rect = mRects[static_cast<size_t>(index)];
        mIntervals.push_back({rect.y, rect.y + rect.height, index});
    }
    const int tree = BuildTree(mIntervals);  // moves the nodes
    return mNodes[column].Tree = tree;
}

template <class F> void SegmentTree2D::Walk(int index, float value, F visit) const {
    while (index >= 0) {
        visit(static_cast<size_t>(index));
        const Node& node = mNodes[static_cast<size_t>(index)];
        if (node.Left < 0) return;
        if (mNodes[static_cast<size_t>(node.Left)].Holds(value)) index = node.Left;
        else if (mNodes[static_cast<size_t>(node.Right)].Holds(value)) index = node.Right;
        else return;
    }
}

void SegmentTree2D::Query(float x, float y, std::vector<int>& rectIds) {
    rectIds.clear();
    Walk(mRoot, x, [&](size_t column) {
        Walk(TreeOf(column), y, [&](size_t node) {
            for (int id = mNodes[node].FirstId; id >= 0; id = mIds[static_cast<size_t>(id)].Next)
                rectIds.push_back(mIds[static_cast<size_t>(id)].Rect);
        });
    });
}

}  // namespace qd
