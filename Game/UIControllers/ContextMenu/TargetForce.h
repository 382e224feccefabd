#pragma once

namespace qd {

class ObjectController;
class ProxyFleet;

// Helps the player decide about an attack. Writes two texts below "meta.contextMenu": "ships" says how many ships and
// turrets the target has, and "force" says whether the selected fleet is stronger. A text is empty if this isn't known.
void ShowTargetForce(const ObjectController* target, const ProxyFleet* selected);

}  // namespace qd
