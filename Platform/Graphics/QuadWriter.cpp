#include "Platform/Graphics/QuadWriter.h"

namespace qd {
namespace {

struct Polygon {
    // A quad has four corners. Each cut at an edge of the visible area adds a corner, or several if the quad is
    // twisted.
    static constexpr int MOST_CORNERS = 20;
    SpriteVertex Corners[MOST_CORNERS];
    int Count = 0;
};

SpriteVertex Between(const SpriteVertex& from, const SpriteVertex& to, float part) {
    return {
        mix(from.Position, to.Position, part), mix(from.Uv, to.Uv, part), Mix(Color(from.Tint), Color(to.Tint), part)};
}

// Cuts a polygon along a line on which the coordinate `axis` has the value `limit`. If `side` is 1, the part with
// smaller values is kept. If it is -1, the part with larger values is kept.
Polygon CutAt(const Polygon& polygon, int axis, float side, float limit) {
    Polygon rest;
    for (int i = 0; i < polygon.Count; ++i) {
        const SpriteVertex &from = polygon.Corners[i], &to = polygon.Corners[(i + 1) % polygon.Count];
        const float inside = side * (limit - from.Position[axis]), insideNext = side * (limit - to.Position[axis]);
        if (inside >= 0) rest.Corners[rest.Count++] = from;
        if ((inside < 0) != (insideNext < 0))
            rest.Corners[rest.Count++] = Between(from, to, inside / (inside - insideNext));
    }
    return rest;
}

}  // namespace

void SpriteWriter::Clip() {
    const SpriteVertex* quad = TakeBack();
    constexpr float FAR = 1e9f;
    const Vector2 min = mClip ? mClip->Min() : Vector2(-FAR);
    Vector2 max = mClip ? mClip->Max() : Vector2(FAR);
    const float whole = mFade > 0 ? mTop - mFade : FAR;
    if (mFade > 0) max.y = std::min(max.y, mTop);
    bool isInside = true;
    for (int i = 0; i < 4; ++i) {
        const Vector3& at = quad[i].Position;
        isInside = isInside && at.x >= min.x && at.x <= max.x && at.y >= min.y && at.y <= std::min(max.y, whole);
    }
    Polygon rest{{quad[0], quad[1], quad[3], quad[2]}, 4};
    if (isInside) {
        Add();
        return;
    }
    for (int axis = 0; axis < 2; ++axis) {
        rest = CutAt(rest, axis, -1, min[axis]);
        rest = CutAt(rest, axis, 1, max[axis]);
    }
    // Divides the polygon into quads. If the number of corners is odd, two corners of the last quad lie in the same
    // place.
    const auto add = [this](const Polygon& shape) {
        for (int i = 1; i + 1 < shape.Count; i += 2) {
            const SpriteVertex* corner = shape.Corners;
            SpriteVertex* part = Add();
            part[0] = corner[i];
            part[1] = corner[0];
            part[2] = corner[i + 1];
            part[3] = corner[std::min(i + 2, shape.Count - 1)];
        }
    };
    if (mFade <= 0) return add(rest);
    add(CutAt(rest, 1, 1, whole));
    Polygon fading = CutAt(rest, 1, -1, whole);
    for (int i = 0; i < fading.Count; ++i) {
        SpriteVertex& corner = fading.Corners[i];
        const float seen = std::clamp((mTop - corner.Position.y) / mFade, 0.0f, 1.0f);
        corner.Tint.a = static_cast<uint8_t>(std::lround(static_cast<float>(corner.Tint.a) * seen));
    }
    add(fading);
}

}  // namespace qd
