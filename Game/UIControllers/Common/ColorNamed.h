#pragma once
#include "Platform/Widgets/Theme.h"

namespace qd {

// A colour of the theme, or white when it has none of that name.
inline Color ColorNamed(std::string_view name) {
    const Color* color = Theme::Current().FindColor(name);
    return color ? *color : Color::WHITE;
}

}  // namespace qd
