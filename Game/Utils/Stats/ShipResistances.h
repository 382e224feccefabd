#pragma once
#include <string>
#include <vector>

namespace qd {

class Context;

// How much of each kind of damage a ship's shield blocks, and how much its phase screen, a second shield. This includes
// the resistance of the hull.
namespace ShipResistances {
struct Row {
    std::string DamageType;        // the path of the kind of damage: "/damageTypes.DMG_SPEC"
    float Shield = 0, Screen = 0;  // 0.25 blocks a quarter of the damage; a negative value increases the damage
};
// Returns a row for each kind of damage, in the order in which players see them. Also writes the values to the ship's
// node in the data tree, where dialogs read them.
std::vector<Row> Update(Context& ship);
}  // namespace ShipResistances

}  // namespace qd
