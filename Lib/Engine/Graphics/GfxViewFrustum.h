#pragma once
#include "Platform/Math/Shapes.h"

namespace qd {

class Camera;

// The visible area of a camera, in units of the game's world. What touches its edge counts as visible.
struct GfxViewFrustum {
    float MinX = 0, MaxX = 0, MinY = 0, MaxY = 0;
    float MinWorldSize = 0;  // anything whose width and height are both smaller isn't drawn

    void Update(const Camera& camera);  // does nothing if the camera has perspective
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
    // Whether this area contains the `other` one. Both must have the same `MinWorldSize`.
    bool Holds(const GfxViewFrustum& other) const {
        return MinX <= other.MinX && MaxX >= other.MaxX && MinY <= other.MinY && MaxY >= other.MaxY
            && MinWorldSize == other.MinWorldSize;
    }
    GfxViewFrustum WithBorder(float border) const;  // adds a border on all sides; 0.1 is a tenth of the area's size
    // The nearest point within the area. A `border` of 0.1 keeps it away from the edges by a tenth of the area's size.
    Vector2 ClampToFrustum(const Vector2& point, float border) const;
    bool operator==(const GfxViewFrustum&) const = default;
};

}  // namespace qd
