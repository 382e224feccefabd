#pragma once
#include <string>

namespace qd {

// Kinds of work that players do in their base, mostly with the help of a building. `WhyNot` says whether one is
// possible now, for the buttons of the HUD, the menus of buildings, the ways that missions show, and the dialogs
// themselves.
enum class BaseWork { BUILD, SHIPS, FLEETS, CRAFTING, INVENTORY };

std::string WhyNot(BaseWork work);  // the reason as the player reads it, "[/…]"; empty: it is possible
bool TellIfNot(BaseWork work);      // true: it is possible; else it shows the reason as a message

}  // namespace qd
