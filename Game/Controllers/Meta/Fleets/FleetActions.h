#pragma once
#include "Game/Controllers/Meta/Fleets/FleetOrder.h"
#include <optional>

namespace qd {

class MetaObjectController;
enum class ContextButton;

// The orders that buttons give to the player's fleets. Only `Press` and `EscortWithSelected` send any.
namespace FleetActions {

// The order that the button gives to the fleet. Nothing when the fleet can't do that now, or the button gives no order.
std::optional<FleetOrder> OrderOf(const ProxyFleet& fleet, ContextButton button);
// Why the fleet can't be called back, as a text for the player; empty when it can.
std::string_view WhyNotRecall(const ProxyFleet& fleet);
// Why the fleet can't escort the target: the name of a message, "dialog.messagebox.NAME". Empty when it can.
std::string_view WhyNotEscort(const ProxyFleet& fleet, const MetaObjectController* target);

bool AreEscortsAllowed(int mapId);  // false in some sectors of events

bool Press(ProxyFleet& fleet, ContextButton button);          // false: the button isn't about fleets
void EscortWithSelected(const MetaObjectController* target);  // the player is told if that is impossible

}  // namespace FleetActions
}  // namespace qd
