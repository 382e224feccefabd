#include "Game/Utils/HullShape.h"
#include <algorithm>
#include <cmath>

namespace qd {

static std::optional<HullShape::Crossing> CrossCircle(const Vector2& from, const Vector2& way) {
    const float square = dot(way, way), along = -dot(from, way), root = along * along - square * (dot(from, from) - 1);
    if (square <= 0 || root < 0) return std::nullopt;
    return HullShape::Crossing{(along - std::sqrt(root)) / square, (along + std::sqrt(root)) / square};
}

static std::optional<HullShape::Crossing> CrossBox(const Vector2& from, const Vector2& way) {
    constexpr float NOTHING = 1e-6f, FAR = 1e9f;
    HullShape::Crossing crossing{-FAR, FAR};
    for (const int axis : {0, 1}) {
        if (std::abs(way[axis]) < NOTHING) {
            if (std::abs(from[axis]) > 1) return std::nullopt;
            continue;
        }
        const float one = (-1 - from[axis]) / way[axis], other = (1 - from[axis]) / way[axis];
        crossing.In = std::max(crossing.In, std::min(one, other));
        crossing.Out = std::min(crossing.Out, std::max(one, other));
    }
    return crossing.In <= crossing.Out ? std::optional(crossing) : std::nullopt;
}

std::optional<HullShape::Crossing> HullShape::Cross(const Vector2& from, const Vector2& to) const {
    const float area = Ahead.x * Aside.y - Ahead.y * Aside.x;
    if (area == 0) return std::nullopt;
    // Converts to units in which an ellipse is a circle with the radius 1, and a parallelogram is the square around it.
    const auto measure = [&](const Vector2& way) {
        return Vector2(way.x * Aside.y - way.y * Aside.x, Ahead.x * way.y - Ahead.y * way.x) / area;
    };
    const Vector2 begin = measure(from - Middle), way = measure(to - from);
    std::optional<Crossing> crossing = IsRound ? CrossCircle(begin, way) : CrossBox(begin, way);
    if (!crossing || crossing->Out < 0 || crossing->In > 1) return std::nullopt;
    return Crossing{std::max(crossing->In, 0.f), std::min(crossing->Out, 1.f)};
}

}  // namespace qd
