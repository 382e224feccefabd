#pragma once
#include "Platform/Math/Vector.h"
#include <cstdint>
#include <utility>
#include <vector>

namespace qd {

// Finds out which buildings of a base are linked on the screen. Buildings that touch form a group. Two groups are
// linked by their nearest buildings if these are at most four cells apart.
class BuildingConnections {
public:
    // `GROWN` also links the buildings within each group. `WIRED` only links the groups, and its long links run along a
    // row or column of the grid.
    enum class Kind { GROWN, WIRED };
    struct Building {
        uint32_t Id;
        Vector2 Cell, Size;  // on the grid
        Vector2 Center() const { return Cell + Size / 2.f; }
    };
    // the IDs of two linked buildings; the first one is farther from the grid's corner (0, 0)
    using Pair = std::pair<uint32_t, uint32_t>;
    static std::vector<Pair> Find(const std::vector<Building>& buildings, Kind kind);
};

}  // namespace qd
