#pragma once
#include <string>
#include <vector>

namespace qd {

class Context;

// How well a ship's shields resist each kind of damage. A ship can have two of them: the usual shield and a phase
// screen. The resistance of the hull is included.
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
