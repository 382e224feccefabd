#pragma once
#include <string_view>

namespace qd {

class Context;

// The combined strength of ships and armed buildings, computed from their definitions.
struct FleetForce {
    int Count = 0;
    float Health = 0, Damage = 0;  // `Health` includes armour and shields; `Damage` is per second
    // Adds a number of equal ships. `ships` has the form "COUNT*HULL,SLOT:PART,SLOT:PART", as in definitions. Unknown
    // parts are ignored.
    void Add(std::string_view ships, float wholeness = 1);
    void AddFleet(const Context* fleet);  // adds the ships in the definition of an enemy's fleet; null adds nothing
    float Strength() const;               // health times damage, so twice as many ships are four times as strong
    bool IsStrongEnoughFor(const FleetForce& enemy) const { return Strength() >= EVEN * enemy.Strength(); }
    // With this fraction of the enemy's strength, a fleet wins half of the battles in which no player gives orders.
    static constexpr float EVEN = 0.85f;
};

}  // namespace qd
