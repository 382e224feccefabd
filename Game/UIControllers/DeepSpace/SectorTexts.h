#pragma once
#include "Platform/Base/Object.h"
#include <string>
#include <vector>

namespace qd {

class Context;
class ProxyFleet;

namespace SectorTexts {
// Returns a sentence about fleets, such as "Long Night (26) is in orbit". `text` is the beginning of a placeholder,
// such as "[/s.sector_map_fleet_orbiting". The end of the placeholder depends on the number of fleets.
std::string Of(const std::vector<Ref<ProxyFleet>>& fleets, std::string_view text);
std::string About(const std::string& theme);  // a sentence about the sector, or empty if there is none
// The factions whose ships may enter the sector, one on each line. Empty if all may.
std::string Factions(const Context& sector);
std::string Hulls(const Context& sector);  // the ships that may enter the sector, such as "Battleship: I to III"
}  // namespace SectorTexts

}  // namespace qd
