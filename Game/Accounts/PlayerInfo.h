#pragma once
#include <string_view>

namespace qd {

// Takes over what the phone's app may say before a start: how the player is signed in already, and where the servers
// are. What `document` leaves out stays as it is. It holds credentials: never log it.
void SetPlayerInfo(std::string_view document);

}  // namespace qd
