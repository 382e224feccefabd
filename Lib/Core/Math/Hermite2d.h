#pragma once
#include "Platform/Math/Vector.h"
#include <vector>

namespace qd {

// A smooth path through its points. `Evaluate` takes a place on it from 0 to 1, and each stretch between two points has
// an equal share of that range.
class Hermite2d {
public:
    std::vector<Vector2> Points;
    float Tightness = 0.5f;  // how tight the path turns at inner points
    Vector2 StartTangent{}, EndTangent{};

    void Reset() {
        Tightness = 0.5f;
        Points.clear();
    }  // the tangents aren't scaled
    void AddPoint(const Vector2& point) { Points.push_back(point); }
    void AddPoint(float x, float y) { Points.emplace_back(x, y); }
    void SetStartTangent(float x, float y) { StartTangent = {x, y}; }
    void SetEndTangent(float x, float y) { EndTangent = {x, y}; }
    float GetEndX() const { return Points.at(Points.size() - 1).x; }
    float GetEndY() const { return Points.at(Points.size() - 1).y; }

    // The length of the straight lines between the points; 0 for a precision below 1.
    float GetLength(float precision = 1) const;
    Vector2 Evaluate(float s) const;  // (0, 0), and a report, with fewer than two points
};

}  // namespace qd
