#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace qd {

// The marks of a hull: its versions, each of which can be upgraded to the next one.
namespace HullMarks {
std::string LineOf(std::string_view hullType);  // the first mark of this hull; empty if it isn't a hull
// The marks that the player's level of technology allows, beginning with the first one.
std::vector<std::string> AvailableOf(std::string_view hullType);
}  // namespace HullMarks

}  // namespace qd
