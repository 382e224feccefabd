#pragma once

namespace qd {

class ObjectController;
class ProxyFleet;

// What the player decides an attack by: how many ships or turrets wait there, and whether the selected fleet is
// stronger. It stands at "meta.contextMenu": "ships" beside the level, "force" in the information; both are empty where
// nobody knows.
void ShowTargetForce(const ObjectController* target, const ProxyFleet* selected);

}  // namespace qd
