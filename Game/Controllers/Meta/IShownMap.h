#pragma once
#include "Platform/Math/Vector.h"

namespace qd {

class MetaController;
class MetaObjectController;
class ProxyFleet;
struct FleetTarget;

// What the fleets need from the map on the screen. `MetaView` implements it, and sets `doors::Maps::Shown`.
class IShownMap {
public:
    virtual ~IShownMap() = default;
    virtual MetaController& ShownController() const = 0;
    virtual void Follow(MetaObjectController* object) = 0;  // the camera follows the object; null: it follows nothing
    virtual void OnNoFleetSelected() = 0;
    // Finds such a fleet and shows it. Returns false if the map has none.
    virtual bool FindTarget(const FleetTarget& target) = 0;
    // Marks the place to which the fleet will fly, until the server confirms the order.
    virtual void ShowOrder(const ProxyFleet& fleet, Vector2 to) = 0;
    // The position of the player's base, in the map's units. The sound of a launch comes from there.
    virtual Vector2 HomePos() const = 0;
};

}  // namespace qd
