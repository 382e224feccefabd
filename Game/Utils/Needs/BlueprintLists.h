#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace qd {

// Which blueprints the player can look for: those of the game's version that make something one can have.
namespace BlueprintLists {
enum class BlueprintTabs { Hull, Weapon, Armor, Shield, Special };
constexpr int TAB_COUNT = 5;
BlueprintTabs TabOf(std::string_view invCategory);  // formations and unknown categories are listed with the hulls
std::vector<std::string> Of(BlueprintTabs tab, int version);  // places, "objects.BLU_X"
}  // namespace BlueprintLists

}  // namespace qd
