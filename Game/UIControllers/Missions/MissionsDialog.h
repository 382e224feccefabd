#pragma once
#include <string_view>

namespace qd {

class MissionsController;

void SpawnMissionHubDialog(std::string_view missionId);         // which is open at first; may be empty
// Where the player can work at it: a building or a dialog. False when it leads nowhere.
bool ShowMissionTarget(const MissionsController& missions, std::string_view missionId);
// The server has warned that there is no room for what a mission brings: asks whether the player takes it all the same.
void SpawnMissionsResourceFullConfirmationDialog(std::string_view missionId);

}  // namespace qd
