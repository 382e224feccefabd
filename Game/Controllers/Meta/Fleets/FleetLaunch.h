// Sends fleets out of the base.
#pragma once
#include <string_view>

namespace qd {

class BaseController;
class BaseFleetController;

namespace FleetLaunch {

// Shows a message if fleets can't leave because of the repair yard. Returns whether this is so.
bool ShowWarningForFleetAction(const BaseController& base);

// Sends a fleet out of the base. Returns false if it can't leave; there is only a message if this is because of the
// repair yard. `order` is what the fleet does then, see `FleetOrder`.
bool LaunchFleet(const BaseFleetController* fleet, std::string_view order = {});
// sends the fleet to a run of a campaign
bool LaunchFleetForTLC(const BaseFleetController* fleet, std::string_view runthroughId);
// Whether the player has opened another dialog since the launch. Another map would close that dialog.
bool HasPlayerOpenedSomethingElse();

}  // namespace FleetLaunch
}  // namespace qd
