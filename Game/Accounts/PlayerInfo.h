#pragma once
#include <string_view>

namespace qd {

// Applies the data that the phone's app may pass to the game before it starts: a login that the player already has, and
// the addresses of the servers. Values that `document` doesn't have stay as they are. It holds credentials: never log
// it.
void SetPlayerInfo(std::string_view document);

}  // namespace qd
