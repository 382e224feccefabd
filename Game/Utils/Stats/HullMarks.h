#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace qd {

// The player's hulls come in marks, of which each upgrades to the next.
namespace HullMarks {
std::string LineOf(std::string_view hullType);  // the first hull of its line; empty for no hull
// The marks that the player's level of technology allows, from the first on.
std::vector<std::string> AvailableOf(std::string_view hullType);
}  // namespace HullMarks

}  // namespace qd
