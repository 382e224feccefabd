#pragma once
#include <string>

namespace qd::MapNames {

// The name of a map: "Aurelle", "Kessar Reach". A planet whose name isn't known yet has that of its sector.
std::string Of(int mapId);
// Makes "Aurelle 128, 40" of "101,128,40". For a bookmarked planet it returns only the sector.
std::string PlaceOf(std::string_view clientPos);
void SetPlanet(int mapId, std::string_view name);

}  // namespace qd::MapNames
