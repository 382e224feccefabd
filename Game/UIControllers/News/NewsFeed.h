#pragma once
#include <string_view>

namespace qd {

// The makers' news for players, in a page inside the game; without an address the usual ones. The player has an hour to read.
void OpenCommunityNewsFeedDialog(std::string_view urlOverride);

}  // namespace qd
