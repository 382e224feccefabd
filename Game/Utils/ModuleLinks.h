#pragma once
#include "Platform/Math/Vector.h"
#include <cstdint>
#include <utility>
#include <vector>

namespace qd {

// Which buildings of a base are joined, as follows from where they stand: neighbours are, and groups of them at their
// nearest buildings, if no more than four cells lie between.
class ModuleLinks {
public:
    enum class Kind { GROWN, WIRED };  // wires run straight, and not within a group
    struct Building {
        uint32_t Id;
        Vector2 Cell, Size;  // on the grid
        Vector2 Center() const { return Cell + Size / 2.f; }
    };
    using Pair = std::pair<uint32_t, uint32_t>;  // the one farther from the grid's corner is the first
    static std::vector<Pair> Find(const std::vector<Building>& buildings, Kind kind);
};

}  // namespace qd
