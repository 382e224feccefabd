#pragma once
#include <string>
#include <vector>

namespace qd {

class Context;

// How much of each kind of damage a ship's shield and phase screen block. This includes the resistance of the hull.
namespace ShipResistances {
struct Row {
    std::string DamageType;        // the path of the kind of damage: "/damageTypes.DMG_SPEC"
    float Shield = 0, Screen = 0;  // 0.25 blocks a quarter of the damage; a negative value increases the damage
};
// Returns the rows in the order that players are used to. Also writes the values to the ship, for example to
// "shieldDamageModifiers.spec", where its stats read them.
std::vector<Row> Update(Context& ship);
}  // namespace ShipResistances

}  // namespace qd
