#pragma once
#include <string_view>

namespace qd {

// Offers further attacks on the enemy that was beaten in this battle, in a dialog that also shows the victory. Returns
// false if there is no such offer.
bool AnnounceBlitzOf(std::string_view battleId);

}  // namespace qd
