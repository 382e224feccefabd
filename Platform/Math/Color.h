#pragma once
#include "Platform/Math/Vector.h"
#include <cstdint>
#include <string_view>

namespace qd {

// Red, green, blue and opacity. They go from 0 to 1, but light can be brighter.
struct Color {
    float r = 0, g = 0, b = 0, a = 0;
    static const Color WHITE, BLACK, CLEAR;

    constexpr Color() = default;
    constexpr Color(float red, float green, float blue, float opacity = 1) : r(red), g(green), b(blue), a(opacity) {}
    explicit constexpr Color(const Vector4& v) : r(v.x), g(v.y), b(v.z), a(v.w) {}
    explicit constexpr operator Vector4() const { return {r, g, b, a}; }
    constexpr Color WithAlpha(float opacity) const { return {r, g, b, opacity}; }
    constexpr bool operator==(const Color&) const = default;
};
constexpr Color operator*(const Color& x, const Color& y) { return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a}; }
constexpr Color operator*(const Color& x, float factor) {
    return {x.r * factor, x.g * factor, x.b * factor, x.a * factor};
}
constexpr Color operator+(const Color& x, const Color& y) { return {x.r + y.r, x.g + y.g, x.b + y.b, x.a + y.a}; }
constexpr Color operator-(const Color& x, const Color& y) { return {x.r - y.r, x.g - y.g, x.b - y.b, x.a - y.a}; }
constexpr Color Mix(const Color& from, const Color& to, float part) { return from + (to - from) * part; }

inline constexpr Color Color::WHITE{1, 1, 1}, Color::BLACK{0, 0, 0}, Color::CLEAR{0, 0, 0, 0};

// A colour with one byte for each channel, as meshes and textures store it.
struct Color32 {
    uint8_t r = 0, g = 0, b = 0, a = 0;

    constexpr Color32() = default;
    constexpr Color32(uint8_t red, uint8_t green, uint8_t blue, uint8_t opacity = 255)
        : r(red), g(green), b(blue), a(opacity) {}
    Color32(const Color& color);  // values outside of 0 to 1 become 0 or 1
    operator Color() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }
    constexpr bool operator==(const Color32&) const = default;
};

// Read a colour that is written as "#RGB", "#RGBA", "#RRGGBB" or "#RRGGBBAA".
[[nodiscard]] bool FromText(std::string_view text, Color32& color);
[[nodiscard]] bool FromText(std::string_view text, Color& color);
void AppendText(std::string& text, const Color32& color);
void AppendText(std::string& text, const Color& color);
bool ReadValue(Color32& field, const Json& json, Reading& reading);
bool ReadValue(Color& field, const Json& json, Reading& reading);

}  // namespace qd
