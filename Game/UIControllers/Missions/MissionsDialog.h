#pragma once
#include <string_view>

namespace qd {

// Called if there is no room for the reward of a mission. Asks the player whether to collect it anyway.
void SpawnMissionsResourceFullConfirmationDialog(std::string_view missionId);

}  // namespace qd
