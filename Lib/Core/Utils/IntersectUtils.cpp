/*
 * Finds where lines meet circles, boxes, rounded boxes and ring-shaped weapon areas by solving for
 * the part t in `start + way * t`. The simple tests are the steps of the larger ones: the rounded
 * box starts from the plain box and corrects both ends with circles at the corners, and the weapon
 * area is cut down by its outer circle, its inner circle and then its two edges. Signs of cross
 * products decide on which side of an edge a point lies. Nothing is stored between calls.
 */
#include "Lib/Core/Utils/IntersectUtils.h"
#include "Lib/Core/Logger.h"
#include <cmath>

namespace qd {

// Positive if `w` is turned from `v` in the direction from the x axis to the y axis: (1, 0) and
// (0, 1) give 1.
static float Cross(const Vector2& v, const Vector2& w) { return v.x * w.y - v.y * w.x; }

static float SquaredLength(const Vector2& v) { return dot(v, v); }

// ---- Distances ----

float IntersectUtils::GetLinePointSignedDistance(const Vector2& start, const Vector2& way, const Vector2& point) {
    // The cross product is the distance times the length of `way`, so `way` must not be zero.
    return Cross(way, point - start) / length(way);
}

float IntersectUtils::SignedDistToEdge(const Vector2& point, const Vector2& from, const Vector2& to) {
    Vector2 along = to - from;
    const float size = length(along);
    if (size > 0.001f) along /= size;
    const float place = dot(point - from, along), side = Cross(along, point - from);
    // Beside the edge, the perpendicular distance counts. Beyond an end, it is the distance to
    // that end with the sign of the side: for the edge (0, 0) to (10, 0), the point (13, 4) gives
    // 5.
    if (place >= 0 && place <= size) return side;
    return std::copysign(distance(point, place < 0 ? from : to), side < 0 ? -1.f : 1.f);
}

float IntersectUtils::EdgePointClosestToPos(const Vector2& point, const Vector2& from, const Vector2& to) {
    const float size = distance(from, to);
    // So short an edge counts as a single point, which also avoids a division by zero.
    if (size < 0.001f) return 0;
    const float place = dot(point - from, (to - from) / size);
    if (place < 0) return 0;
    return place >= size ? 1 : place / size;
}

// ---- Lines and shapes ----

bool IntersectUtils::LineLineIntersect(
    const Vector2& start1, const Vector2& way1, const Vector2& start2, const Vector2& way2, Vector2* parts) {
    // The divisor for both positions. With `way1` (10, 0) from (0, 0) and `way2` (0, 10) from (4,
    // -5) it is -100, and the positions are -40 / -100 = 0.4 and -50 / -100 = 0.5.
    const float parallel = Cross(way2, way1);
    const bool isCrossing = std::abs(parallel) > 0.001f;
    const Vector2 between = start2 - start1;
    if (parts) *parts = isCrossing ? Vector2(Cross(way2, between), Cross(way1, between)) / parallel : Vector2();
    return isCrossing;
}

int IntersectUtils::LineCircleIntersect(
    const Vector2& start, const Vector2& way, const Vector2& center, float radius, Vector2* parts) {
    Vector2 unread;
    Vector2& t = parts ? *parts : unread;
    t = {};
    const Vector2 offset = start - center;
    // The coefficients of a * t² + 2 * b * t + c = 0. `c` is negative if the line starts inside
    // the circle, and `b` is negative if it approaches the middle. From (-10, 0) with the way (20,
    // 0) and radius 5 around (0, 0), they are 400, -200 and 75, so t is 0.25 and 0.75.
    const float a = SquaredLength(way), b = dot(offset, way), c = SquaredLength(offset) - radius * radius;
    // A line of almost no length is a point, which only hits from inside. Both positions then stay
    // 0.
    if (a < 0.001f) return c < 0;
    const float root = b * b - a * c;
    if (root < 0) return 0;
    t = {(-b - std::sqrt(root)) / a, (std::sqrt(root) - b) / a};
    // The line starts outside, so it must enter before its end. The positions are already written,
    // even if the result is 0.
    if (t.x >= 0) return t.x < 1;
    if (t.y <= 0) return 0;
    t.x = 0;
    return b >= 0 ? -1 : 1;
}

bool IntersectUtils::LineAABBIntersect(
    const Vector2& start, const Vector2& way, const Vector2& center, const Vector2& extents, Vector2* parts) {
    // An axis along which the line hardly moves keeps this wide range and so sets no limit.
    Vector2 in(-1000), out(1000);
    for (int axis = 0; axis < 2; ++axis) {
        if (std::abs(way[axis]) <= 0.001f) continue;
        const float first = (center[axis] - extents[axis] - start[axis]) / way[axis],
                    second = (center[axis] + extents[axis] - start[axis]) / way[axis];
        in[axis] = std::min(first, second);
        out[axis] = std::max(first, second);
    }
    // The line is in the box only while it is within the ranges of both axes: from the later entry
    // to the earlier exit. The entry is negative if the line starts inside.
    const Vector2 t(std::max(in.x, in.y), std::min(out.x, out.y));
    if (parts) *parts = t;
    return t.x < 1 && t.x <= t.y && t.y >= 0;
}

// Corrects the position `t` where a line meets a box whose corners are rounded. Returns false if the line passes a
// rounded corner without touching it.
static bool FixCornersIntersect(const Vector2& start, const Vector2& way, const Vector2& center, const Vector2& extents,
    float cornerRadius, float& t) {
    const Vector2 inner = extents - cornerRadius, place = start + way * t - center;
    auto isCorner = [&](const Vector2& p) { return std::abs(p.x) > inner.x && std::abs(p.y) > inner.y; };
    if (std::abs(place.x) <= 0.1f || std::abs(place.y) <= 0.1f || !isCorner(place)) return true;
    // The centre of the circle that rounds the corner nearest to `place`.
    const Vector2 corner(place.x < 0 ? -inner.x : inner.x, place.y < 0 ? -inner.y : inner.y);
    Vector2 crossings;
    const int code = IntersectUtils::LineCircleIntersect(start, way, center + corner, cornerRadius, &crossings);
    if (code == 0) return false;
    // The line starts within the rounding and moves outwards, so its entry lies behind it and
    // becomes the start.
    if (code == -1 && t < 0 && crossings.x == 0) return t = 0, true;
    for (const float crossing : {crossings.x, crossings.y}) {
        const Vector2 p = start + way * crossing - center;
        // Only the quarter circle at this same corner is part of the outline; crossings elsewhere
        // on the circle don't count.
        if (crossing >= 0 && isCorner(p) && (p.x < 0) == (place.x < 0) && (p.y < 0) == (place.y < 0))
            return t = crossing, true;
    }
    return false;
}

bool IntersectUtils::LineRoudedAABBIntersect(const Vector2& start, const Vector2& way, const Vector2& center,
    const Vector2& extents, float cornerRadius, Vector2* parts) {
    Vector2 unread;
    Vector2& t = parts ? *parts : unread;
    if (!LineAABBIntersect(start, way, center, extents, &t)) return false;
    const bool comesIn = FixCornersIntersect(start, way, center, extents, cornerRadius, t.x);
    const bool goesOut = FixCornersIntersect(start, way, center, extents, cornerRadius, t.y);
    // One end is enough: a line that starts inside can have its entry behind it in a corner that
    // it never meets, and still leave through a side.
    return comesIn || goesOut;
}

// ---- Weapons ----

bool IntersectUtils::CircleIntersectArc(const Vector2& center, float radius, const FireArc& arc) {
    if (arc.MinRange >= arc.MaxRange) return false;
    const float away = SquaredLength(center - arc.Center), outer = arc.MaxRange + radius, inner = arc.MinRange - radius;
    if (away > outer * outer || (arc.MaxRange > radius && away < inner * inner)) return false;
    if (!arc.HasEdges()) return true;
    // For an arc of less than 180 degrees, points inside have a positive distance to the left edge
    // and a negative one to the right edge. With the left edge (1, 0) and the right edge (0, 1),
    // this holds for the direction (1, 1).
    auto distanceTo = [&](const Vector2& edge) {
        return SignedDistToEdge(center, arc.Center + edge * arc.MinRange, arc.Center + edge * arc.MaxRange);
    };
    // An arc of less than 180 degrees: the circle is outside if it lies wholly beyond one of the two edges.
    const float left = distanceTo(arc.LeftEdge), right = distanceTo(arc.RightEdge);
    if (Cross(arc.RightEdge, arc.LeftEdge) < 0) return !(left < 0 && radius < -left) && !(right > 0 && radius < right);
    // A wider arc: the circle is only outside if it lies wholly beyond both edges.
    return !(left < 0 && radius <= -left && right >= 0 && radius <= right);
}

bool IntersectUtils::LineIntersectArc(const Vector2& start, const Vector2& way, const FireArc& arc, Vector2* parts) {
    Vector2 unread;
    Vector2& t = parts ? *parts : unread;
    t = {0, 1};
    // The small radius lets points on the border count as inside despite rounding errors.
    auto isInside = [&](float part) { return CircleIntersectArc(start + way * part, 0.01f, arc); };
    const float nearest = arc.MinRange * arc.MinRange;
    // If both ends are within the inner circle, so is everything between them.
    if (SquaredLength(start - arc.Center) < nearest && SquaredLength(start + way - arc.Center) < nearest) return false;

    Vector2 outer, inner;
    if (!LineCircleIntersect(start, way, arc.Center, arc.MaxRange, &outer)) return false;
    const float in = std::max(outer.x, 0.f), out = std::min(outer.y, 1.f);
    const bool comesIn = isInside(in);
    if (comesIn) t.x = in;
    if (outer.y > 0 && isInside(out)) t.y = out;
    if (arc.MinRange > 0 && LineCircleIntersect(start, way, arc.Center, arc.MinRange, &inner) && isInside(inner.x)) {
        DebugUtils::Assert(comesIn, "o1 is false");
        // The line runs into the inner circle, so the result ends there. A second stretch beyond
        // the hole isn't reported, as `parts` holds only one.
        if (inner.x != 0) t.y = inner.x;
        else t.x = inner.y;
    }
    if (!arc.HasEdges()) return true;

    for (const bool isLeft : {true, false}) {
        const Vector2& edge = isLeft ? arc.LeftEdge : arc.RightEdge;
        const Vector2 edgeStart = arc.Center + edge * arc.MinRange, edgeWay = edge * (arc.MaxRange - arc.MinRange);
        Vector2 crossing;
        if (!LineLineIntersect(start, way, edgeStart, edgeWay, &crossing)) continue;
        // `crossing.x` is the position on the line and `crossing.y` that on the edge. Both must
        // lie within their lengths, since `LineLineIntersect` treats them as endless.
        if (crossing.x < 0 || crossing.x >= 1 || crossing.y < 0 || crossing.y >= 1) continue;
        // From the inner side of the edge, the line leaves the area at the crossing; from the
        // outer side, it enters there.
        const bool startsInside = (Cross(edgeWay, start - edgeStart) >= 0) == isLeft;
        if (startsInside) t.y = std::min(t.y, crossing.x);
        else t.x = std::max(t.x, crossing.x);
    }
    return true;
}

bool IntersectUtils::GetFireDir(
    const Vector2& target, float radius, const FireArc& arc, Vector2& direction, float& cosine) {
    direction = Normalized(target - arc.Center);
    cosine = dot(direction, arc.Direction);
    // A cosine close to -1 stands for a weapon that fires all around, where nothing needs
    // limiting. Otherwise a smaller cosine means a larger angle than the area allows: with a 90
    // degree arc, a target right behind changes from -1 to about 0.71. `direction` still points at
    // the target.
    if (arc.CosHalfAngle > -0.999f && cosine < arc.CosHalfAngle)
        cosine = dot(
            arc.Direction, dot(direction, arc.LeftEdge) > dot(direction, arc.RightEdge) ? arc.LeftEdge : arc.RightEdge);
    // Independent of the cosine, as a large target can reach into the area while its middle is
    // outside.
    return CircleIntersectArc(target, radius, arc);
}

}  // namespace qd
