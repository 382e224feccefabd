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

void SegmentTree2D::Init(std::span<const Rect> rects) {
    constexpr float INFINITE = std::numeric_limits<float>::infinity();
    mNodes.clear();
    mIds.clear();
    mRects.assign(rects.begin(), rects.end());
    if (rects.empty()) return;
    mEnds.assign(1, -INFINITE);
    for (const Rect& rect : rects) mEnds.insert(mEnds.end(), {rect.x, rect.x + rect.width});
    std::ranges::sort(mEnds);
    mEnds.erase(std::unique(mEnds.begin(), mEnds.end(), [](float low, float high) { return high <= low + SAME_END; }),
        mEnds.end());
    mEnds.push_back(INFINITE);
    BuildNode(0, mEnds.size() - 1);
    for (const Rect& rect : mRects) Insert(0, {rect.x, rect.x + rect.width, static_cast<int>(&rect - mRects.data())});
}

void SegmentTree2D::Query(float x, float y, std::vector<int>& rectIds) const {
    rectIds.clear();
    for (int index = mNodes.empty() ? -1 : 0; index >= 0;) {
        const Node& node = mNodes[static_cast<size_t>(index)];
        for (int id = node.FirstId; id >= 0; id = mIds[static_cast<size_t>(id)].Next) {
            const int found = mIds[static_cast<size_t>(id)].Rect;
            const Rect& rect = mRects[static_cast<size_t>(found)];
            if (rect.y <= y && y <= rect.y + rect.height) rectIds.push_back(found);
        }
        if (node.Left < 0) return;
        if (mNodes[static_cast<size_t>(node.Left)].Holds(x)) index = node.Left;
        else if (mNodes[static_cast<size_t>(node.Right)].Holds(x)) index = node.Right;
        else return;
    }
}

}  // namespace qd
