#pragma once
#include <string_view>

namespace qd {

// The server has warned that there is no room for a mission's reward. Asks whether the player wants to collect it
// anyway.
void SpawnMissionsResourceFullConfirmationDialog(std::string_view missionId);

}  // namespace qd
