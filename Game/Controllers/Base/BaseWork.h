#pragma once
#include <string>

namespace qd {

// What players do in their base, mostly with the help of a building. Whether that is possible now has one answer, for
// the buttons of the display, the menus of buildings, the ways that missions show, and the dialogs themselves.
enum class BaseWork { BUILD, SHIPS, FLEETS, CRAFTING, INVENTORY };

std::string WhyNot(BaseWork work);  // what the player reads, "[/…]"; empty: it is possible
bool TellIfNot(BaseWork work);      // shows it as a message. True: it is possible

}  // namespace qd
