#pragma once

namespace qd {

class ObjectController;
class ProxyFleet;

// Shows what helps to decide about an attack: how many ships or turrets the target has, and whether the selected fleet
// is stronger. Written to "meta.contextMenu": "ships" stands beside the level, "force" in the information. Both are
// empty if they aren't known.
void ShowTargetForce(const ObjectController* target, const ProxyFleet* selected);

}  // namespace qd
