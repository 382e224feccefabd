#pragma once
#include "Game/Controllers/Meta/Fleets/FleetOrder.h"
#include <optional>

namespace qd {

class MetaObjectController;
enum class ContextButton;

// The orders that buttons give to the player's fleets. Only `Press` and `EscortWithSelected` send orders.
namespace FleetActions {

// The order that the button gives to the fleet. No value: the fleet can't do it now, or the button gives no order.
std::optional<FleetOrder> OrderOf(const ProxyFleet& fleet, ContextButton button);
// Why the fleet can't return to the base, as a text for the player; empty: it can.
std::string_view WhyNotRecall(const ProxyFleet& fleet);
// Why the fleet can't escort the target, as the tag of the popup that explains it; empty: it can.
std::string_view WhyNotEscort(const ProxyFleet& fleet, const MetaObjectController* target);

bool AreEscortsAllowed(int mapId);  // false in some sectors that exist only during an event

bool Press(ProxyFleet& fleet, ContextButton button);  // returns false if the button isn't for fleets
// Orders the selected fleet to escort the target. If it can't, a message says why.
void EscortWithSelected(const MetaObjectController* target);

}  // namespace FleetActions
}  // namespace qd
