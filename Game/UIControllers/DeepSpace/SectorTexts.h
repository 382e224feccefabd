#pragma once
#include "Platform/Base/Object.h"
#include <string>
#include <vector>

namespace qd {

class Context;
class ProxyFleet;

// What the star chart says of a sector.
namespace SectorTexts {
// "Long Night (26) is in orbit": "[/s.sector_map_fleet_orbiting" is the beginning of the texts for one, two and many.
std::string Of(const std::vector<Ref<ProxyFleet>>& fleets, std::string_view text);
std::string About(const std::string& theme);  // a sentence; empty where nobody knows
std::string Factions(const Context& sector);  // a line each; empty when all may come
std::string Hulls(const Context& sector);     // "Battleship: I to III"
}  // namespace SectorTexts

}  // namespace qd
