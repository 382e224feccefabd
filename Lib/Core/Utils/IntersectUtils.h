// These functions test whether and where a line meets circles, boxes and the areas that weapons can hit. A line goes
// from `start` to `start + way`. `parts` receives positions on the line, from 0 at its start to 1 at its end, and can
// be null.
#pragma once
#include "Lib/Core/Utils/FireArc.h"

namespace qd::IntersectUtils {

// Treats both lines as endless. False if they are parallel.
bool LineLineIntersect(
    const Vector2& start1, const Vector2& way1, const Vector2& start2, const Vector2& way2, Vector2* parts);

// Returns 0 if the line doesn't meet the circle. Returns -1 if the line starts inside the circle and goes away from its
// middle; otherwise 1. `parts` receives the positions where the line enters and leaves the circle. If the line starts
// inside, the first position is 0. The second one can lie beyond the end of the line.
int LineCircleIntersect(
    const Vector2& start, const Vector2& way, const Vector2& center, float radius, Vector2* parts = nullptr);

// Whether the line meets the box. For a horizontal or vertical line, the result can be true although the line passes
// beside the box.
bool LineAABBIntersect(
    const Vector2& start, const Vector2& way, const Vector2& center, const Vector2& extents, Vector2* parts = nullptr);
bool LineRoudedAABBIntersect(const Vector2& start, const Vector2& way, const Vector2& center, const Vector2& extents,
    float cornerRadius, Vector2* parts = nullptr);

// ---- Weapons ----

bool CircleIntersectArc(const Vector2& center, float radius, const FireArc& arc);
// Finds where the line meets the area. The line misses the area if the result is false, or if `parts->x` is larger than
// `parts->y`.
bool LineIntersectArc(const Vector2& start, const Vector2& way, const FireArc& arc, Vector2* parts);
// Whether the weapon can hit the target, a circle with this `radius`. `direction` receives the direction from the
// weapon to the target's middle. `cosine` receives the cosine of the angle between this direction and the middle of the
// weapon's area. If the direction is outside of the area, `cosine` is that of the nearer edge.
bool GetFireDir(const Vector2& target, float radius, const FireArc& arc, Vector2& direction, float& cosine);

// ---- Distances ----

// positive if the point is to the left of the line
float GetLinePointSignedDistance(const Vector2& start, const Vector2& way, const Vector2& point);
// positive if the point is to the left of the edge
float SignedDistToEdge(const Vector2& point, const Vector2& from, const Vector2& to);
// The position on the edge that is nearest to the point: 0 is the start of the edge, 1 its end.
float EdgePointClosestToPos(const Vector2& point, const Vector2& from, const Vector2& to);
inline bool IsLeftSide(const Vector2& way, const Vector2& point) { return way.x * point.y - way.y * point.x < 0; }

}  // namespace qd::IntersectUtils
