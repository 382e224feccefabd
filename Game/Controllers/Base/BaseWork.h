#pragma once
#include <string>

namespace qd {

// Kinds of work that players do in their base, mostly with the help of a building. `WhyNot` says whether one is
// possible now. The buttons of the HUD, the menus of buildings, the hints for missions and the dialogs themselves ask
// it.
enum class BaseWork { BUILD, SHIPS, FLEETS, CRAFTING, INVENTORY };

std::string WhyNot(BaseWork work);  // the reason as a text for the player, "[/…]"; empty: it is possible
bool TellIfNot(BaseWork work);      // true: it is possible; false: the player is shown the reason

}  // namespace qd
