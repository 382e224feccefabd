#pragma once
#include "Platform/Math/Vector.h"
#include <optional>

namespace qd {

// What of a ship or building can be hit, as it lies on the display: an ellipse, or a box seen at a slant.
struct HullShape {
    Vector2 Middle{0}, Ahead{1, 0}, Aside{0, 1};  // the last two lead from the middle to two of its sides
    bool IsRound = true;
    // Where the line from one point to another enters and leaves the shape, as fractions of that line. None: it misses.
    struct Crossing {
        float In, Out;
    };
    std::optional<Crossing> Cross(const Vector2& from, const Vector2& to) const;
};

}  // namespace qd
