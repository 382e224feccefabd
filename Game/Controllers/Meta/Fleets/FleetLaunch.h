#pragma once
#include <string_view>

namespace qd {

class BaseController;
class BaseFleetController;

namespace FleetLaunch {

// Shows a message if fleets can't leave because of the repair yard. Returns whether this is so.
bool ShowWarningForFleetAction(const BaseController& base);

// Sends a fleet out of the base to carry out `order`, see `FleetOrder`. Returns false if the fleet can't leave. The
// player gets a message only if the repair yard is the reason.
bool LaunchFleet(const BaseFleetController* fleet, std::string_view order = {});
// sends the fleet to the campaign that the player is playing
bool LaunchFleetForTLC(const BaseFleetController* fleet, std::string_view runthroughId);
// Whether the player has opened another dialog since the last launch. The game then doesn't switch to the fleet's map,
// since this would close the dialog.
bool HasPlayerOpenedSomethingElse();

}  // namespace FleetLaunch
}  // namespace qd
