#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class BaseController;
class Context;

// What the pages of the workshop list, as places of the data tree: "/objects.TYPE" for definitions,
// "/instances.base.ID" for what the player holds.
namespace CraftingLists {
using Paths = std::vector<std::string>;
enum class Kind { CRAFTING, FUSION };
enum class Items { MATERIALS, OTHERS };

Paths Recipes(Kind kind);                                 // those that the player knows
std::string RecipeFor(Kind kind, std::string_view type);  // the known recipe that makes this type, or empty
// What the player has, and the ingredients of known recipes that the player lacks.
Paths Held(const BaseController& base, Items items);
Paths TimeTokens(const BaseController& base);  // one of each kind that lasts, and all that expire
bool IsExpiring(const Context& token);
bool IsMaterial(std::string_view invCategory);
}  // namespace CraftingLists

}  // namespace qd
