#pragma once
#include "Platform/Math/Vector.h"
#include <optional>

namespace qd {

// The area of a ship or building in which it can be hit, as it appears on the display: an ellipse, or the parallelogram
// of a box that is seen at an angle.
struct HullShape {
    Vector2 Middle{0}, Ahead{1, 0}, Aside{0, 1};  // `Ahead` and `Aside` go from the middle to two of the shape's sides
    bool IsRound = true;
    // The points where a line enters and leaves the shape, as parts of the line's length. No value if the line misses
    // the shape.
    struct Crossing {
        float In, Out;
    };
    std::optional<Crossing> Cross(const Vector2& from, const Vector2& to) const;
};

}  // namespace qd
