// Sends docked fleets out of the base.
#pragma once
#include <string_view>

namespace qd {

class BaseController;
class BaseFleetController;

namespace FleetLaunch {

// Shows a message if a problem with the repair yard keeps fleets in the base. Returns whether there is one.
bool ShowWarningForFleetAction(const BaseController& base);

// Sends a fleet out for the player. Returns false if the fleet can't leave; a message is shown only if the repair yard
// is the reason. `order` is what the fleet does after it has left, see `FleetOrder`.
bool LaunchFleet(const BaseFleetController* fleet, std::string_view order = {});
// sends the fleet into a run of a campaign
bool LaunchFleetForTLC(const BaseFleetController* fleet, std::string_view runthroughId);
// Whether the player has opened another dialog since the launch. A change of map would close that dialog.
bool HasPlayerGoneOn();

}  // namespace FleetLaunch
}  // namespace qd
