#pragma once
#include <string_view>

namespace qd {

class MissionsController;

// Shows where the player can work at it: a building or a dialog. False when it leads nowhere.
bool ShowMissionTarget(const MissionsController& missions, std::string_view missionId);

}  // namespace qd
