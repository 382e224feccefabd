#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace qd {

// The marks of a hull: its versions, each of which can be upgraded to the next one.
namespace HullMarks {
std::string FirstMarkOf(std::string_view hullType);  // the first version of this hull; empty if `hullType` isn't a hull
// The versions that the player's level of technology allows, beginning with the first one.
std::vector<std::string> AvailableOf(std::string_view hullType);
}  // namespace HullMarks

}  // namespace qd
