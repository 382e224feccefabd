// Functions for numbers, angles, points and rectangles. Angles are in radians, unless a comment says degrees.
#pragma once
#include "Platform/Math/Shapes.h"
#include <algorithm>
#include <cmath>
#include <span>
#include <string>
#include <string_view>

namespace qd {

namespace MathUtils {
inline constexpr float PI = 3.1415927f, TWO_PI = 6.2831855f, TO_RADIANS = 0.017453292f, TO_DEGREES = 57.295776f;
inline constexpr float EPSILON = 0.001f, SQRT1_2 = 0.70710677f;

constexpr float ToDegrees(float radians) { return radians * TO_DEGREES; }
constexpr float ToRadians(float degrees) { return degrees * TO_RADIANS; }

// Rounds up to a multiple of `alignment`, which must be a power of two.
constexpr int AlignTo(int value, int alignment) { return (value + alignment - 1) & -alignment; }
constexpr int Sign(float value) { return value < 0 ? -1 : 1; }
constexpr int iMax(int a, int b) { return b < a ? a : b; }
// unlike `std::clamp`, these functions allow a `max` below `min`
constexpr int iClamp(int value, int min, int max) { return value < min ? min : std::min(value, max); }
constexpr float Clamp(float value, float min, float max) { return value < min ? min : std::min(value, max); }
constexpr float Saturate(float value) { return Clamp(value, 0, 1); }
inline float Frac(float value) { return value - std::trunc(value); }  // negative for a negative value
float SmoothStep(float from, float to, float value);

float WrapAngle(float angle);  // returns the same angle between -PI and PI
inline Vector2 Vec2FromAngle(float angle) { return {std::cos(angle), std::sin(angle)}; }
float Heading(float angle);  // converts to degrees, from 0 up to but not including 360
// Turns `start` towards `end`: `part` is 0 for `start` and 1 for `end`. Both vectors have the length 1. If they are
// opposite, the result turns to the right.
Vector2 Slerp(const Vector2& start, const Vector2& end, float part);
// The angle in degrees. Positive if `to` is to the left of `from`; 180 if they are opposite.
float VectorAngle(const Vector2& from, const Vector2& to);
// `rotation` contains the cosine and the sine of the angle.
inline Vector2 Rotate(const Vector2& v, const Vector2& rotation) {
    return {v.x * rotation.x - v.y * rotation.y, v.x * rotation.y + v.y * rotation.x};
}
inline Vector2 Rotate(const Vector2& v, float angle) { return Rotate(v, Vec2FromAngle(angle)); }
inline Vector2 GetRotatedVector(const Vector2& v, float angle) { return Rotate(v, angle); }
inline Vector2 GetRightPerp(const Vector2& v) { return {-v.y, v.x}; }
inline Vector2 GetLeftPerp(const Vector2& v) { return {v.y, -v.x}; }
inline Vector2 ToVector2(const Vector3& v) { return {v.x, v.y}; }
inline Vector3 ToVector3(const Vector2& v) { return {v.x, v.y, 0}; }

bool IsPointInEllipse(const Vector2& point, const Vector2& center, float halfWidth, float halfHeight);
bool IsPointInPolygon(const Vector2& point, std::span<const Vector2> corners);
bool IsPointInAABB(const Rect& rect, const Vector2& point);  // false for points on the edge
// Whether the line from a to b crosses or touches the line from c to d. Also true for two parts of one straight line,
// even with a gap between them.
bool CrossOverCheck(const Vector2& a, const Vector2& b, const Vector2& c, const Vector2& d);

// Reads a text such as "1.5,2". Throws if the text has another form.
Vector2 Vector2FromString(std::string_view text);
Rect RectFromString(std::string_view text);
}  // namespace MathUtils

namespace RectUtils {
// Points on the edges with the largest x or y are outside.
inline bool IsInside(const Rect& rect, const Vector2& point) { return rect.Contains(point); }
inline Vector2 GetCenter(const Rect& rect) { return rect.Center(); }
Rect CenterScaled(const Rect& rect, float factor);
bool Intersects(const Rect& rect, const Rect& other);  // true also if the rectangles only touch
// empty if the text doesn't have exactly four numbers
Rect FromString(std::string_view text);
}  // namespace RectUtils

// A cell in the grid of a base.
struct Vec2 {
    int X = 0, Y = 0;
    static const Vec2 zero, one;

    constexpr Vec2() = default;
    constexpr Vec2(int x, int y) : X(x), Y(y) {}
    explicit Vec2(const Vector2& v) : X(static_cast<int>(v.x)), Y(static_cast<int>(v.y)) {}
    int magnitude() const { return static_cast<int>(std::sqrt(static_cast<float>(X * X) + static_cast<float>(Y * Y))); }
    constexpr int sqrMagnitude() const { return X * X + Y * Y; }
    Vector2 ToVector2() const { return {X, Y}; }
    constexpr Vec2 operator-(const Vec2& other) const { return {X - other.X, Y - other.Y}; }
    constexpr bool operator==(const Vec2&) const = default;
};
inline constexpr Vec2 Vec2::zero, Vec2::one{1, 1};
void AppendText(std::string& text, const Vec2& value);  // such as "(3,-2)"

struct Size {
    int Width = 0, Height = 0;
    constexpr bool operator==(const Size&) const = default;
};

}  // namespace qd
