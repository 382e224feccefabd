#pragma once
#include <string>

namespace qd::MapNames {

// The name of a map, such as "Aurelle" or "Kessar Reach". For a planet whose name the server hasn't sent yet, this is
// the name of its sector.
std::string Of(int mapId);
// Returns a position as players read it, such as "Aurelle 128, 40". `clientPos` has the number of the map and the
// coordinates. For a bookmark of a planet, returns only the name of the sector.
std::string PlaceOf(std::string_view clientPos);
void SetPlanet(int mapId, std::string_view name);

}  // namespace qd::MapNames
