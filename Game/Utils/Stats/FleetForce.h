#pragma once
#include <string_view>

namespace qd {

class Context;

// What ships and armed buildings have together, as far as their definitions tell: enough to say who is stronger.
struct FleetForce {
    int Count = 0;
    float Health = 0, Damage = 0;  // with plates and shields; damage per second
    // "2*HullA,LB_01:GunA,AM_01:Plates", as definitions and designs have it. Unknown parts count nothing.
    void Add(std::string_view ships, float wholeness = 1);
    void AddFleet(const Context* fleet);  // the ships that the definition of an enemy's fleet names; null is nobody
    float Strength() const;               // health times damage: twice as many ships are four times as strong
    bool IsMatchFor(const FleetForce& enemy) const { return Strength() >= EVEN * enemy.Strength(); }
    // a fleet with this part of the enemy's strength wins half of its battles without an order
    static constexpr float EVEN = 0.85f;
};

}  // namespace qd
