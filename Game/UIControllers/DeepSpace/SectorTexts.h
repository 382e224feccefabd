#pragma once
#include "Platform/Base/Object.h"
#include <string>
#include <vector>

namespace qd {

class Context;
class ProxyFleet;

// What the star chart says of a sector.
namespace SectorTexts {
// "Long Night (26) is in orbit". `text` begins the names of the texts for one, two and many,
// "[/s.sector_map_fleet_orbiting".
std::string Of(const std::vector<Ref<ProxyFleet>>& fleets, std::string_view text);
std::string About(const std::string& theme);  // a sentence about the sector; empty if there is none
std::string Factions(const Context& sector);  // which factions may come, a line each; empty if all may
std::string Hulls(const Context& sector);     // which ships may come, "Battleship: I to III"
}  // namespace SectorTexts

}  // namespace qd
