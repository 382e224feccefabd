#pragma once
#include "Game/Utils/HullShape.h"
#include <string_view>

namespace qd {

class CombatStrickerController;
struct FireArc;

// What the effects in a battle, such as beams and shots, need to know about a ship or building. Positions are those on
// the display, except in functions with "Server" in their name.
class ICombatEntity {
public:
    virtual ~ICombatEntity() = default;
    virtual bool IsDead() const = 0;
    virtual bool HasEscaped() const = 0;
    virtual Vector3 DrawnPlace() const = 0;
    virtual HullShape Shape() const = 0;  // its middle is at `DrawnPlace`
    // the position of the slot, or the middle of the ship or building if its picture doesn't show the slot
    virtual Vector3 GetWeaponSlotPosition(std::string_view slot) const = 0;
    virtual Vector2 GetServerPos() const = 0;
    virtual float GetServerRadius() const = 0;
    virtual Vector2 GetServerRotation() const = 0;  // a unit vector
    virtual bool CheckInFireArc(const FireArc& arc) const;
    // Shows that a beam damages this squadron of the ship: destroyed craft explode. Returns the position of the craft
    // at which the beam ends, or no value if the squadron isn't visible.
    virtual std::optional<Vector3> BurnSquadron(const CombatStrickerController& /*craft*/) const { return {}; }
    virtual void AddHit(const Vector2& /*place*/) {}
};

}  // namespace qd
