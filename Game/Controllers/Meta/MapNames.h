#pragma once
#include <string>

namespace qd::MapNames {

// The name of a map, such as "Aurelle" or "Kessar Reach". If a planet's name isn't known yet, the name of its sector is
// returned.
std::string Of(int mapId);
// Turns "101,128,40" into "Aurelle 128, 40". For a bookmark of a planet, returns only the name of the sector.
std::string PlaceOf(std::string_view clientPos);
void SetPlanet(int mapId, std::string_view name);

}  // namespace qd::MapNames
