// Sending a docked fleet out.
#pragma once
#include <string_view>

namespace qd {

class BaseController;
class BaseFleetController;

namespace FleetLaunch {

// The first thing that keeps a fleet at home. Asking has no effects, so buttons and tabs may do it at any time.
enum class Obstacle { NONE, GONE, EMPTY, REPAIRING, OVERWEIGHT, NOT_READY, YARD_UNPOWERED, YARD_DAMAGED };
Obstacle WhyNot(const BaseFleetController* fleet);

// Tells the player what is wrong with the repair yard; false when nothing is.
bool ShowWarningForFleetAction(const BaseController& base);

// The player's orders. False when it can't go: they are told if that is because of the repair yard.
bool LaunchFleet(const BaseFleetController* fleet, std::string_view order = {});     // what it does out there: see `FleetOrder`
bool LaunchFleetForTLC(const BaseFleetController* fleet, std::string_view runthroughId);      // into a campaign

}  // namespace FleetLaunch
}  // namespace qd
