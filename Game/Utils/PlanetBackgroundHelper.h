#pragma once
#include "Lib/Core/Math/ColorUtils.h"
#include "Platform/Base/Text.h"

namespace qd {

// The planet and the star behind a planet's map. The server sends these values as one text, separated by semicolons. A
// `LineTable` can read them as one parameter of a method.
struct PlanetBackgroundHelper {
    std::string PlanetType, StarType;
    Vector3 PlanetColor{}, StarColor{};
    float StarDistance = 0;  // the distance in units of the sector's map
};
inline bool FromText(std::string_view text, PlanetBackgroundHelper& value) {
    std::string_view parts[5];
    if (Split(text, ';', parts) < std::size(parts) || !FromText(parts[2], value.StarDistance)) return false;
    value.PlanetType = parts[0];
    value.PlanetColor = ColorUtils::HexToVec3(parts[1]);
    value.StarType = parts[3];
    value.StarColor = ColorUtils::HexToVec3(parts[4]);
    return true;
}

}  // namespace qd
