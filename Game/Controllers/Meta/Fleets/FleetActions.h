#pragma once
#include "Game/Controllers/Meta/Fleets/FleetOrder.h"
#include <optional>

namespace qd {

class MetaObjectController;
enum class ContextButton;

// The orders that buttons give to the player's fleets. Only `Press` and `EscortWithSelected` send any.
namespace FleetActions {

// Returns the order that the button gives to the fleet, or nothing if the fleet can't do it now or the button gives no
// order.
std::optional<FleetOrder> OrderOf(const ProxyFleet& fleet, ContextButton button);
// Why the fleet can't be called back, as a text for the player; empty when it can.
std::string_view WhyNotRecall(const ProxyFleet& fleet);
// Why the fleet can't escort the target: the name of a message, "dialog.messagebox.NAME". Empty when it can.
std::string_view WhyNotEscort(const ProxyFleet& fleet, const MetaObjectController* target);

bool AreEscortsAllowed(int mapId);  // false in some sectors of events

bool Press(ProxyFleet& fleet, ContextButton button);  // returns false if the button isn't about fleets
// if the selected fleet can't escort the target, a message says why
void EscortWithSelected(const MetaObjectController* target);

}  // namespace FleetActions
}  // namespace qd
