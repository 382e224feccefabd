#pragma once
#include <string_view>

namespace qd {

// Applies the data that the phone's app may pass to the game before it starts: the player's login, and the addresses of
// the servers. Never log `document`, as it contains credentials.
void SetPlayerInfo(std::string_view document);

}  // namespace qd
