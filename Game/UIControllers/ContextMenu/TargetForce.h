#pragma once

namespace qd {

class ObjectController;
class ProxyFleet;

// Helps the player decide about an attack. Writes how many ships or turrets the target has to "meta.contextMenu.ships",
// and whether the selected fleet is stronger to "meta.contextMenu.force". Both are empty if they aren't known.
void ShowTargetForce(const ObjectController* target, const ProxyFleet* selected);

}  // namespace qd
