#pragma once
#include "Platform/Math/Vector.h"

namespace qd {

class MetaController;
class MetaObjectController;
class ProxyFleet;
struct FleetTarget;

// What fleets ask of the map on the screen. `MetaView` implements it, and sets `doors::Maps::Shown`.
class IShownMap {
public:
    virtual ~IShownMap() = default;
    virtual MetaController& ShownController() const = 0;
    virtual void Follow(MetaObjectController* object) = 0;  // with the camera; null: nothing
    virtual void OnNoFleetSelected() = 0;
    // Finds such a fleet and shows it; false when there is none.
    virtual bool FindTarget(const FleetTarget& target) = 0;
    // marks where the fleet will fly, until the server confirms it
    virtual void ShowOrder(const ProxyFleet& fleet, Vector2 to) = 0;
    // the player's base, in the map's units: launches sound from there
    virtual Vector2 HomePos() const = 0;
};

}  // namespace qd
