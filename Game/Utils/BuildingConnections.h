#pragma once
#include "Platform/Math/Vector.h"
#include <cstdint>
#include <utility>
#include <vector>

namespace qd {

// Finds the buildings of a base between which a link is drawn, from their positions. Neighbours are linked. Groups of
// neighbours are linked by their nearest buildings, if these are at most four cells apart.
class BuildingConnections {
public:
    // `GROWN`: links within groups and between them. `WIRED`: only links between groups; long ones run along a row or
    // column of the grid.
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
