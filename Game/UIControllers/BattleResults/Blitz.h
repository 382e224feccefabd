#pragma once
#include <string_view>

namespace qd {

// Offers instant victories over the enemy that was beaten in this battle. Returns false if there is no such offer.
bool AnnounceBlitzOf(std::string_view battleId);

}  // namespace qd
