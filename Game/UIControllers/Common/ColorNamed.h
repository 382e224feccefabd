#pragma once
#include "Platform/Widgets/Theme.h"

namespace qd {

// The theme's colour with this name, or white if there is none.
inline Color ColorNamed(std::string_view name) {
    const Color* color = Theme::Current().FindColor(name);
    return color ? *color : Color::WHITE;
}

}  // namespace qd
