// Whether and where a line meets circles, boxes and the reach of weapons. A line goes from `start` to `start + way`.
// `parts` are places on it: 0 is its start, 1 its end. They are always written; pass null if nobody reads them.
#pragma once
#include "Lib/Core/Utils/FireArc.h"

namespace qd::IntersectUtils {

// Both lines are endless.
bool LineLineIntersect(
    const Vector2& start1, const Vector2& way1, const Vector2& start2, const Vector2& way2, Vector2* parts);

// 0: it doesn't meet the circle; 1: it comes in, or starts inside and goes towards the middle; -1: it starts inside and
// goes away. `parts` is where it comes in and out, also when it doesn't get there.
int LineCircleIntersect(
    const Vector2& start, const Vector2& way, const Vector2& center, float radius, Vector2* parts = nullptr);

// A way of no length in x or y counts as inside in that direction, wherever it starts.
bool LineAABBIntersect(
    const Vector2& start, const Vector2& way, const Vector2& center, const Vector2& extents, Vector2* parts = nullptr);
bool LineRoudedAABBIntersect(const Vector2& start, const Vector2& way, const Vector2& center, const Vector2& extents,
    float cornerRadius, Vector2* parts = nullptr);

// ---- Weapons ----

bool CircleIntersectArc(const Vector2& center, float radius, const FireArc& arc);
// True isn't enough: the line meets the arc only if it also comes in before it goes out, see `parts`.
bool LineIntersectArc(const Vector2& start, const Vector2& way, const FireArc& arc, Vector2* parts);
// False when the weapon can't hit the target. `cosine` is that of the angle between the arc's middle and the
// direction of fire, which goes no further than the arc's edge. `direction` always leads to the target's middle.
bool GetFireDir(const Vector2& target, float radius, const FireArc& arc, Vector2& direction, float& cosine);

// ---- Distances ----

// positive to the left
float GetLinePointSignedDistance(const Vector2& start, const Vector2& way, const Vector2& point);
// positive to the left
float SignedDistToEdge(const Vector2& point, const Vector2& from, const Vector2& to);
// Where the nearest point lies on the edge, from 0 to 1.
float EdgePointClosestToPos(const Vector2& point, const Vector2& from, const Vector2& to);
inline bool IsLeftSide(const Vector2& way, const Vector2& point) { return way.x * point.y - way.y * point.x < 0; }

}  // namespace qd::IntersectUtils
