#pragma once
#include <string>

namespace qd {

class Context;
class MissionsController;

// Writes what the mission requires to "hud.missionTarget", so that menus and dialogs offer it first.
void TellMissionTarget(const MissionsController& missions, std::string_view missionId);
// Writes to "hud.missionNeed" what the player must do before the mission, as a text, and to "hud.missionFleet" the path
// of the fleet that this is about.
void TellMissionNeed(const MissionsController& missions, std::string_view missionId);
// returns the text of "hud.missionNeed"; empty if nothing has to be done
std::string MissionNeed(const Context& mission);
// Whether the player can do the mission now. Either its enemy is there and one of the fleets is strong enough, or its
// price can soon be paid and the building that makes the item isn't busy for long.
bool IsWithinReach(const Context& mission);
bool LacksPrice(const Context& mission);  // true if the mines won't have produced the missing resources soon, either
// Opens the building or the dialog with which the player can do the mission. False if there is none.
bool ShowMissionTarget(const MissionsController& missions, std::string_view missionId);

}  // namespace qd
