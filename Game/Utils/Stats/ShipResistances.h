#pragma once
#include <string>
#include <vector>

namespace qd {

class Context;

// How much of each kind of damage a ship's shield and phase screen keep off: what they are made for, and what its hull
// adds to that.
namespace ShipResistances {
struct Row {
    std::string DamageType;        // its place: "/damageTypes.DMG_SPEC"
    float Shield = 0, Screen = 0;  // 0.25 keeps off a quarter; below 0 the damage is even greater
};
// In the order in which players know them; also written into the ship, "shieldDamageModifiers.spec", for its stats.
std::vector<Row> Update(Context& ship);
}  // namespace ShipResistances

}  // namespace qd
