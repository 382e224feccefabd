#pragma once

namespace qd {

class ProxyFleet;
enum class ContextButton;

// What the buttons of a fleet's context menu do. False for one that means nothing to a fleet.
bool PressFleetMenu(ProxyFleet& fleet, ContextButton button);

}  // namespace qd
