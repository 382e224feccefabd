#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace qd {

// The blueprints that the player can look for. Blueprints for later versions of the game are left out, and so are those
// whose product no player can get.
namespace BlueprintLists {
enum class BlueprintTabs { Hull, Weapon, Armor, Shield, Special };
constexpr int TAB_COUNT = 5;
BlueprintTabs TabOf(std::string_view invCategory);  // formations and unknown categories are on the tab of the hulls
std::vector<std::string> Of(BlueprintTabs tab, int version);  // paths of blueprints, such as "objects.BLU_X"
}  // namespace BlueprintLists

}  // namespace qd
