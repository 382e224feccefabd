#pragma once
#include <string>

namespace qd::MapNames {

// "Aurelle", "Kessar Reach"; the sector's name for a planet whose own isn't known yet
std::string Of(int mapId);
// "101,128,40" as players read it: "Aurelle 128, 40"; only the sector for a bookmarked planet
std::string PlaceOf(std::string_view clientPos);
void SetPlanet(int mapId, std::string_view name);

}  // namespace qd::MapNames
