// Sending a docked fleet out.
#pragma once
#include <string_view>

namespace qd {

class BaseController;
class BaseFleetController;

namespace FleetLaunch {

// Tells the player what is wrong with the repair yard; false when nothing is.
bool ShowWarningForFleetAction(const BaseController& base);

// The player's orders. False when it can't go: they are told if that is because of the repair yard. `order` is what it
// does out there, see `FleetOrder`.
bool LaunchFleet(const BaseFleetController* fleet, std::string_view order = {});
bool LaunchFleetForTLC(const BaseFleetController* fleet, std::string_view runthroughId);  // into a campaign
bool HasPlayerGoneOn();  // since the launch to another dialog, which a change of map would close

}  // namespace FleetLaunch
}  // namespace qd
