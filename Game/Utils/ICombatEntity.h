#pragma once
#include "Game/Utils/HullShape.h"
#include <string_view>

namespace qd {

class CombatStrickerController;
struct FireArc;

// What fights, as beams, shots and marks see it: a ship, or a building. Places are those of the display unless they are
// the server's.
class ICombatEntity {
public:
    virtual ~ICombatEntity() = default;
    virtual bool IsDead() const = 0;
    virtual bool HasEscaped() const = 0;
    virtual Vector3 DrawnPlace() const = 0;
    virtual HullShape Shape() const = 0;  // there
    // its middle, for a slot that can't be seen
    virtual Vector3 GetWeaponSlotPosition(std::string_view slot) const = 0;
    virtual Vector2 GetServerPos() const = 0;
    virtual float GetServerRadius() const = 0;
    virtual Vector2 GetServerRotation() const = 0;  // a unit vector
    // Whether a weapon that reaches so far can hit it where it is.
    virtual bool CheckInFireArc(const FireArc& arc) const;
    // A beam burns this squadron of it: whoever is lost explodes. Where it meets the rest; none: nobody sees them.
    virtual std::optional<Vector3> BurnSquadron(const CombatStrickerController& /*craft*/) const { return {}; }
    virtual void AddHit(const Vector2& /*place*/) {}  // it shows where it is hurt
};

}  // namespace qd
