#pragma once
#include <string_view>

namespace qd {

// Offers instant victories over the enemy that was beaten in this battle. The dialog with the offer also shows the
// victory. Returns false if there is no such offer.
bool AnnounceBlitzOf(std::string_view battleId);

}  // namespace qd
