#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class BaseController;
class Context;

// The lists on the workshop's pages. Each entry is a path in the data tree: "/objects.TYPE" for a definition,
// "/instances.base.ID" for an item that the player has.
namespace CraftingLists {
using Paths = std::vector<std::string>;
enum class Kind { CRAFTING, FUSION };
enum class Items { MATERIALS, OTHERS };

Paths Recipes(Kind kind);                                 // the recipes that the player knows
std::string RecipeFor(Kind kind, std::string_view type);  // the known recipe that makes this type, or empty
// The items that the player has, and ingredients of known recipes that the player doesn't have.
Paths Held(const BaseController& base, Items items);
// one row for each type that never expires, and one for each token that does
Paths TimeTokens(const BaseController& base);
bool IsExpiring(const Context& token);
bool IsMaterial(std::string_view invCategory);
}  // namespace CraftingLists

}  // namespace qd
