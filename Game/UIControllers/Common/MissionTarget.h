#pragma once
#include <string>

namespace qd {

class Context;
class MissionsController;

// Writes the id of the thing that the mission requires to "hud.missionTarget" in the data tree. Menus and dialogs then
// offer this thing first.
void WriteMissionTarget(const MissionsController& missions, std::string_view missionId);
// Before some fights, the player should add ships to a fleet or repair it. Writes a text about this to
// "hud.missionNeed" in the data tree, and the path of a fleet that must be repaired to "hud.missionFleet".
void WriteMissionNeed(const MissionsController& missions, std::string_view missionId);
std::string MissionNeed(const Context& mission);
// Whether the player can do the mission now or soon. For a fight, the enemy must be on the map. One of the fleets
// must be strong enough, or the player must soon be able to build another ship for it.
bool IsWithinReach(const Context& mission);
// whether the enemy of the mission was sought a short while ago, and wasn't on any map
bool IsEnemyGone(const Context& mission);
// whether the player lacks resources for the mission and the mines won't produce them soon
bool LacksPrice(const Context& mission);
// Opens the building or the dialog in which the player can do the mission. Returns false if there is none.
bool ShowMissionTarget(const MissionsController& missions, std::string_view missionId);

}  // namespace qd
