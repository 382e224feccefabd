#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Math/Color.h"

namespace qd {

struct Reading;

// A colour that content gives as "#FFB659" or by its name in the theme, "accent".
struct ThemeColor : Color {
    ThemeColor() = default;
    constexpr ThemeColor(const Color& color) : Color(color) {}
};
bool ReadValue(ThemeColor& field, const Json& json, Reading& reading);

}  // namespace qd
