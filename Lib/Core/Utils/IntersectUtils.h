// Whether and where a line meets circles, boxes and the reach of weapons. A line goes from `start` to `start + way`.
// `parts` are places on the line: 0 is its start, 1 its end. They are written in any case; pass null if you don't need
// them.
#pragma once
#include "Lib/Core/Utils/FireArc.h"

namespace qd::IntersectUtils {

// Both lines are infinitely long.
bool LineLineIntersect(
    const Vector2& start1, const Vector2& way1, const Vector2& start2, const Vector2& way2, Vector2* parts);

// Returns 0 if the line doesn't meet the circle, 1 if it enters the circle or starts inside and goes towards the
// middle, and -1 if it starts inside and goes away from the middle. `parts` are the places where the line, made
// endless, enters and leaves the circle.
int LineCircleIntersect(
    const Vector2& start, const Vector2& way, const Vector2& center, float radius, Vector2* parts = nullptr);

// If `way` has no length in x or y, the line counts as inside the box in that direction, wherever it starts.
bool LineAABBIntersect(
    const Vector2& start, const Vector2& way, const Vector2& center, const Vector2& extents, Vector2* parts = nullptr);
bool LineRoudedAABBIntersect(const Vector2& start, const Vector2& way, const Vector2& center, const Vector2& extents,
    float cornerRadius, Vector2* parts = nullptr);

// ---- Weapons ----

bool CircleIntersectArc(const Vector2& center, float radius, const FireArc& arc);
// If this returns true, compare `parts`, too: the line meets the arc only if it enters the arc before it leaves it.
bool LineIntersectArc(const Vector2& start, const Vector2& way, const FireArc& arc, Vector2* parts);
// False when the weapon can't hit the target. `direction` leads to the middle of the target. `cosine` belongs to the
// angle between the middle of the arc and the direction of fire, which is limited to the arc.
bool GetFireDir(const Vector2& target, float radius, const FireArc& arc, Vector2& direction, float& cosine);

// ---- Distances ----

// positive to the left
float GetLinePointSignedDistance(const Vector2& start, const Vector2& way, const Vector2& point);
// positive to the left
float SignedDistToEdge(const Vector2& point, const Vector2& from, const Vector2& to);
// Where the edge is nearest to the point: 0 is the start of the edge, 1 its end.
float EdgePointClosestToPos(const Vector2& point, const Vector2& from, const Vector2& to);
inline bool IsLeftSide(const Vector2& way, const Vector2& point) { return way.x * point.y - way.y * point.x < 0; }

}  // namespace qd::IntersectUtils
