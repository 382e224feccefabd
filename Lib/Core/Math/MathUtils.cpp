/*
 * Holds stateless helpers for angles, for tests whether points and shapes meet, and for reading
 * vectors and rectangles from text. Whether a border counts as inside differs from test to test.
 */
#include "Lib/Core/Math/MathUtils.h"
#include "Lib/Core/Utils/NumberText.h"

namespace qd {

float MathUtils::SmoothStep(float from, float to, float value) {
    // `from` and `to` must differ, as their distance is the divisor.
    const float part = Clamp((value - from) / (to - from), 0, 1);
    return part * part * (3 - 2 * part);
}

float MathUtils::WrapAngle(float angle) {
    if (!std::isfinite(angle) || std::abs(angle) <= PI) return angle;
    // 4 becomes about -2.28. The clamp catches rounding just beyond PI.
    return Clamp(std::remainder(angle, TWO_PI), -PI, PI);
}

float MathUtils::Heading(float angle) {
    const float degrees = std::fmod(ToDegrees(angle), 360.f);
    // A tiny negative angle plus 360 can round to 360 itself; the second `fmod` turns that into 0.
    return degrees < 0 ? std::fmod(degrees + 360, 360.f) : degrees;
}

// Both vectors must have length 1, because their dot product is used as the cosine.
Vector2 MathUtils::Slerp(const Vector2& start, const Vector2& end, float part) {
    const Vector2 way = end - start;
    if (dot(way, way) < 1e-10f) return end;
    // Rounding can push the product slightly past 1, where `acos` would return NaN.
    const float angle = std::acos(Clamp(dot(start, end), -1, 1)) * part;
    return Rotate(start, dot(end, GetRightPerp(start)) < 0 ? -angle : angle);
}

float MathUtils::VectorAngle(const Vector2& from, const Vector2& to) {
    const float lengths = std::sqrt(dot(from, from) * dot(to, to));
    if (lengths < 1e-15f) return 0;
    const auto angle = static_cast<float>(std::acos(static_cast<double>(Clamp(dot(from, to) / lengths, -1, 1))));
    // `acos` gives no direction, so the cross product adds the sign: from (1, 0) to (0, 1) is +90
    // degrees.
    return angle * 57.29578f * static_cast<float>(Sign(from.x * to.y - from.y * to.x));
}

bool MathUtils::IsPointInEllipse(const Vector2& point, const Vector2& center, float halfWidth, float halfHeight) {
    const Vector2 offset = point - center;
    return offset.x * offset.x / (halfWidth * halfWidth) + offset.y * offset.y / (halfHeight * halfHeight) <= 1;
}

// Counts how many edges a ray towards greater x crosses; an odd number means inside.
bool MathUtils::IsPointInPolygon(const Vector2& point, std::span<const Vector2> corners) {
    bool isInside = false;
    for (size_t i = 0; i < corners.size(); ++i) {
        const Vector2 &a = corners[i], &b = corners[i ? i - 1 : corners.size() - 1];
        // The first condition also rules out horizontal edges, for which the division would be by
        // 0.
        if ((a.y > point.y) != (b.y > point.y) && point.x < (b.x - a.x) * (point.y - a.y) / (b.y - a.y) + a.x)
            isInside = !isInside;
    }
    return isInside;
}

bool MathUtils::IsPointInAABB(const Rect& rect, const Vector2& point) {
    // Points on the border are outside, whereas `Intersects` counts rectangles that merely touch.
    return rect.x < point.x && point.x < rect.x + rect.width && rect.y < point.y && point.y < rect.y + rect.height;
}

bool MathUtils::CrossOverCheck(const Vector2& a, const Vector2& b, const Vector2& c, const Vector2& d) {
    auto cross = [](const Vector2& v, const Vector2& w) { return v.x * w.y - v.y * w.x; };
    const float parallel = cross(b - a, d - c), first = cross(d - c, a - c), second = cross(b - a, a - c);
    if (parallel == 0) return first == 0 && second == 0;
    // The quotients are the crossing's positions along ab and cd, from 0 to 1. For (0, 0)-(2, 2)
    // and (0, 2)-(2, 0) both are -4 / -8 = 0.5.
    return first / parallel >= 0 && first / parallel <= 1 && second / parallel >= 0 && second / parallel <= 1;
}

// `values` can hold at most 4 numbers, the size of `pieces`. Surplus numbers are ignored: "1,2,3"
// read as a vector gives (1, 2).
static void FloatsFromString(std::string_view text, std::span<float> values) {
    std::string_view pieces[4];
    const size_t count = Split(text, ',', pieces);
    if (count < values.size())
        throw Error("Expected " + ToText(values.size()) + " numbers, got \"" + std::string(text) + "\"");
    for (size_t i = 0; i < values.size(); ++i) values[i] = NumberOf<float>(pieces[i]);
}

Vector2 MathUtils::Vector2FromString(std::string_view text) {
    float values[2];
    FloatsFromString(text, values);
    return {values[0], values[1]};
}

Rect MathUtils::RectFromString(std::string_view text) {
    float values[4];
    FloatsFromString(text, values);
    return {values[0], values[1], values[2], values[3]};
}

Rect RectUtils::CenterScaled(const Rect& rect, float factor) {
    const Vector2 size = rect.Size() * factor, corner = rect.Center() - size * 0.5f;
    return {corner.x, corner.y, size.x, size.y};
}

bool RectUtils::Intersects(const Rect& rect, const Rect& other) {
    return rect.Max().x >= other.x && rect.Max().y >= other.y && rect.x <= other.Max().x && rect.y <= other.Max().y;
}

Rect RectUtils::FromString(std::string_view text) {
    // A wrong number of commas gives a default `Rect` here, where `RectFromString` would throw if
    // there were too few.
    return std::ranges::count(text, ',') == 3 ? MathUtils::RectFromString(text) : Rect();
}

void AppendText(std::string& text, const Vec2& value) {
    AppendText(text += '(', value.X);
    AppendText(text += ',', value.Y);
    text += ')';
}

}  // namespace qd
