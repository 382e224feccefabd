#pragma once
#include <string_view>

namespace qd {

// The server has warned that there is no room for what a mission brings: asks whether the player takes it all the same.
void SpawnMissionsResourceFullConfirmationDialog(std::string_view missionId);

}  // namespace qd
