#pragma once
#include <string_view>

namespace qd {

// Offers further attacks on the enemy that was beaten in that battle. The dialog also tells of the victory. False if no
// attacks are offered.
bool AnnounceBlitzOf(std::string_view battleId);

}  // namespace qd
