#pragma once
#include "Platform/Base/Object.h"
#include <string>
#include <vector>

namespace qd {

class Context;
class ProxyFleet;

// The texts on the star chart about a sector.
namespace SectorTexts {
// A text about fleets, such as "Long Night (26) is in orbit". `text` is how the names of the texts for one, two and
// many fleets begin, such as "[/s.sector_map_fleet_orbiting".
std::string Of(const std::vector<Ref<ProxyFleet>>& fleets, std::string_view text);
std::string About(const std::string& theme);  // a sentence about the sector, or empty if there is none
// the factions that are allowed there, one on each line; empty if all are
std::string Factions(const Context& sector);
std::string Hulls(const Context& sector);  // the ships that are allowed there, such as "Battleship: I to III"
}  // namespace SectorTexts

}  // namespace qd
