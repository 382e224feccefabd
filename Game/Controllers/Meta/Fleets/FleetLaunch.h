// Sending a docked fleet out.
#pragma once
#include <string_view>

namespace qd {

class BaseController;
class BaseFleetController;

namespace FleetLaunch {

// Tells the player what is wrong with the repair yard; false when nothing is.
bool ShowWarningForFleetAction(const BaseController& base);

// Orders of the player. False when the fleet can't go: they are told if that is because of the repair yard. `order` is
// what the fleet does once it is out, see `FleetOrder`.
bool LaunchFleet(const BaseFleetController* fleet, std::string_view order = {});
bool LaunchFleetForTLC(const BaseFleetController* fleet, std::string_view runthroughId);  // into a campaign
// whether the player has opened another dialog since the launch, which a change of map would close
bool HasPlayerGoneOn();

}  // namespace FleetLaunch
}  // namespace qd
