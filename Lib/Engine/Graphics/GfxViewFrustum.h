#pragma once
#include "Platform/Math/Shapes.h"

namespace qd {

class Camera;

// The part of the world that a pass shows. Areas that only touch its edge count as visible, too.
struct GfxViewFrustum {
    float MinX = 0, MaxX = 0, MinY = 0, MaxY = 0;
    float MinWorldSize = 0;  // areas that are smaller in both directions aren't drawn

    void Update(const Camera& camera);  // does nothing for a camera with perspective
    float Width() const { return MaxX - MinX; }
    float Height() const { return MaxY - MinY; }

    bool IsAreaVisible(const Rect& area) const {
        return MaxX >= area.x && MaxY >= area.y && MinX <= area.x + area.width && MinY <= area.y + area.height;
    }
    bool IsLargerAreaVisible(const Rect& area) const {
        return (area.width >= MinWorldSize || area.height >= MinWorldSize) && IsAreaVisible(area);
    }
    bool IsPointVisible(const Vector2& point) const { return IsAreaVisible({point.x, point.y, 0, 0}); }
    bool IsCircleVisible(const Vector2& center, float radius) const {
        return IsAreaVisible({center.x - radius, center.y - radius, 2 * radius, 2 * radius});
    }
    // Whether this covers the whole `other` one, and has the same `MinWorldSize`.
    bool Holds(const GfxViewFrustum& other) const {
        return MinX <= other.MinX && MaxX >= other.MaxX && MinY <= other.MinY && MaxY >= other.MaxY
            && MinWorldSize == other.MinWorldSize;
    }
    GfxViewFrustum WithBorder(float border) const;  // larger on each side, by this part of its size
    // The nearest point inside. Its distance from the edges is at least this part of the size.
    Vector2 ClampToFrustum(const Vector2& point, float border) const;
    bool operator==(const GfxViewFrustum&) const = default;
};

}  // namespace qd
