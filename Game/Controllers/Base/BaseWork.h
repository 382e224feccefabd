#pragma once
#include <string>

namespace qd {

// Kinds of work that players do in their base. Most of them need a building. `WhyNot` says whether the work is possible
// now.
enum class BaseWork { BUILD, SHIPS, FLEETS, CRAFTING, INVENTORY };

// why the work isn't possible now, as a text for the player, "[/…]"; empty: it is possible
std::string WhyNot(BaseWork work);
bool CheckAndTell(BaseWork work);  // returns true if the work is possible; else shows the player the reason

}  // namespace qd
