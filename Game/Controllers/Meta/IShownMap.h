#pragma once
#include "Platform/Math/Vector.h"

namespace qd {

class MetaController;
class MetaObjectController;
class ProxyFleet;
struct FleetQuery;

// What the fleets need from the map on the screen. `MetaView` implements this class, and `doors::Maps::Shown` returns
// it.
class IShownMap {
public:
    virtual ~IShownMap() = default;
    virtual MetaController& ShownController() const = 0;
    virtual void Follow(MetaObjectController* object) = 0;  // the camera follows this object; null: it follows nothing
    virtual void OnNoFleetSelected() = 0;
    // Shows a fleet that fits `target`. Returns false if the map has none.
    virtual bool FindTarget(const FleetQuery& target) = 0;
    // Marks where the fleet will fly, until the server confirms the order.
    virtual void ShowOrder(const ProxyFleet& fleet, Vector2 to) = 0;
    // The position of the player's base or planet. If the map has neither, the gate through which the player's fleets
    // enter. Without such a gate, the middle of the map.
    virtual Vector2 HomePos() const = 0;
};

}  // namespace qd
