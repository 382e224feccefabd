#pragma once
#include "Platform/Math/Vector.h"
#include <vector>

namespace qd {

// A smooth curve through the given points. `Evaluate` takes a position on the curve: 0 is its start, 1 is its end. Each
// section between two points has an equal share of this range, whatever its length.
class Hermite2d {
public:
    std::vector<Vector2> Points;
    float Tightness = 0.5f;  // how sharply the curve turns at its inner points
    Vector2 StartTangent{}, EndTangent{};

    void Reset() {
        Tightness = 0.5f;
        Points.clear();
    }
    void AddPoint(const Vector2& point) { Points.push_back(point); }
    void AddPoint(float x, float y) { Points.emplace_back(x, y); }
    void SetStartTangent(float x, float y) { StartTangent = {x, y}; }
    void SetEndTangent(float x, float y) { EndTangent = {x, y}; }
    float GetEndX() const { return Points.at(Points.size() - 1).x; }
    float GetEndY() const { return Points.at(Points.size() - 1).y; }

    // The length of the straight lines from point to point. Leave `precision` at 1, as lower values give 0.
    float GetLength(float precision = 1) const;
    Vector2 Evaluate(float s) const;  // needs at least two points, otherwise it reports an error and returns (0, 0)
};

}  // namespace qd
