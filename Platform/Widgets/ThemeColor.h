#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Math/Color.h"

namespace qd {

struct Reading;

// A colour that content writes as "#FFB659", or as the name of one of the theme's colours, such as "accent".
struct ThemeColor : Color {
    ThemeColor() = default;
    constexpr ThemeColor(const Color& color) : Color(color) {}
};
bool ReadValue(ThemeColor& field, const Json& json, Reading& reading);

}  // namespace qd
