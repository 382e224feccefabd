#pragma once
#include <string_view>

namespace qd {

// Further attacks on who was beaten in that battle: their dialog tells of the victory, too. False when there are none.
bool AnnounceBlitzOf(std::string_view battleId);

}  // namespace qd
