#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class BaseController;
class Context;

// The contents of the lists in the workshop. Each entry is a path in the data tree: "/objects.TYPE" for a definition,
// or "/instances.base.ID" for an item that the player has.
namespace CraftingLists {
using Paths = std::vector<std::string>;
enum class Kind { CRAFTING, FUSION };
enum class Items { MATERIALS, OTHERS };

Paths Recipes(Kind kind);
// the recipe for this type, or empty if the player doesn't know one
std::string RecipeFor(Kind kind, std::string_view type);
// The items that the player has, and missing ingredients of known recipes.
Paths Held(const BaseController& base, Items items);
// The player's time tokens. Tokens that expire are listed one by one. Of the others, only one of each type is listed.
Paths TimeTokens(const BaseController& base);
bool IsExpiring(const Context& token);
bool IsMaterial(std::string_view invCategory);
}  // namespace CraftingLists

}  // namespace qd
