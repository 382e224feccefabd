#pragma once
#include "Platform/Math/Vector.h"
#include <cstdint>
#include <utility>
#include <vector>

namespace qd {

// Finds the links between buildings of a base from where they stand. Neighbours are linked, and groups of neighbours by
// their nearest buildings, if these are at most four cells apart.
class ModuleLinks {
public:
    enum class Kind { GROWN, WIRED };  // wires run straight, and only between groups of neighbours
    struct Building {
        uint32_t Id;
        Vector2 Cell, Size;  // on the grid
        Vector2 Center() const { return Cell + Size / 2.f; }
    };
    using Pair = std::pair<uint32_t, uint32_t>;  // the building farther from the grid's corner comes first
    static std::vector<Pair> Find(const std::vector<Building>& buildings, Kind kind);
};

}  // namespace qd
