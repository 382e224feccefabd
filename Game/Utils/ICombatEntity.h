#pragma once
#include "Game/Utils/HullShape.h"
#include <string_view>

namespace qd {

class CombatStrickerController;
struct FireArc;

// A ship or building in a battle, as beams, shots and marks see it. Places are those of the display, but for the
// functions with "Server" in their name.
class ICombatEntity {
public:
    virtual ~ICombatEntity() = default;
    virtual bool IsDead() const = 0;
    virtual bool HasEscaped() const = 0;
    virtual Vector3 DrawnPlace() const = 0;
    virtual HullShape Shape() const = 0;  // at `DrawnPlace`
    // the middle of the ship or building, if its picture doesn't show the slot
    virtual Vector3 GetWeaponSlotPosition(std::string_view slot) const = 0;
    virtual Vector2 GetServerPos() const = 0;
    virtual float GetServerRadius() const = 0;
    virtual Vector2 GetServerRotation() const = 0;  // a unit vector
    // Whether a weapon with this arc of fire reaches it.
    virtual bool CheckInFireArc(const FireArc& arc) const;
    // Shows that a beam burns this squadron of the ship: strikers that are lost explode. Returns where the beam ends
    // among those that are left, or nothing if the squadron isn't shown.
    virtual std::optional<Vector3> BurnSquadron(const CombatStrickerController& /*craft*/) const { return {}; }
    virtual void AddHit(const Vector2& /*place*/) {}  // shows damage at this place
};

}  // namespace qd
