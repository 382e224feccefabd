#pragma once
#include "Platform/Math/Vector.h"
#include <vector>

namespace qd {

// A smooth path through its points, each stretch between two of them with the same share of the way from 0 to 1.
class Hermite2d {
public:
    std::vector<Vector2> Points;
    float Tightness = 0.5f;  // how tight the path turns at inner points
    Vector2 StartTangent{}, EndTangent{};

    void Reset() {
        Tightness = 0.5f;
        Points.clear();
    }  // the tangents stay as they are
    void AddPoint(const Vector2& point) { Points.push_back(point); }
    void AddPoint(float x, float y) { Points.emplace_back(x, y); }
    void SetStartTangent(float x, float y) { StartTangent = {x, y}; }
    void SetEndTangent(float x, float y) { EndTangent = {x, y}; }
    float GetEndX() const { return Points.at(Points.size() - 1).x; }
    float GetEndY() const { return Points.at(Points.size() - 1).y; }

    // The straight ways from point to point together; 0 for a precision below 1.
    float GetLength(float precision = 1) const;
    Vector2 Evaluate(float s) const;  // (0, 0), and a report, with fewer than two points
};

}  // namespace qd
