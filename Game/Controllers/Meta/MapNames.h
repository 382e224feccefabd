#pragma once
#include <string>

namespace qd::MapNames {

// "Aurelle", "Kessar Reach"; of a planet that nobody has told of yet its sector's
std::string Of(int mapId);
// "101,128,40" as players read it: "Aurelle 128, 40"; of a planet its sector
std::string PlaceOf(std::string_view clientPos);
void SetPlanet(int mapId, std::string_view name);

}  // namespace qd::MapNames
