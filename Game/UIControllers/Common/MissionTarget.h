#pragma once
#include <string>

namespace qd {

class Context;
class MissionsController;

// Writes what the mission asks for to "hud.missionTarget", so that menus and dialogs offer that first.
void TellMissionTarget(const MissionsController& missions, std::string_view missionId);
// Writes what has to be done before the mission, in words, to "hud.missionNeed", and the path of the fleet that this is
// about to "hud.missionFleet".
void TellMissionNeed(const MissionsController& missions, std::string_view missionId);
std::string MissionNeed(const Context& mission);  // the same words; empty: nothing
// Whether the player can get on with the mission now: its enemy is there and some fleet is a match for it, or its price
// is held or nearly dug, and the building that makes it has time.
bool IsWithinReach(const Context& mission);
bool LacksPrice(const Context& mission);  // and the mines won't have it soon
// Shows where the player can work at it: a building or a dialog. False when it leads nowhere.
bool ShowMissionTarget(const MissionsController& missions, std::string_view missionId);

}  // namespace qd
