#pragma once
#include "Platform/Math/Vector.h"
#include <array>
#include <vector>

namespace qd::ships {

// Triangles that share their points; counter-clockwise seen from outside.
struct Triangles {
    std::vector<Vector3> Points;
    std::vector<std::array<int, 3>> Faces;
    int Add(const Vector3& point) { Points.push_back(point); return static_cast<int>(Points.size()) - 1; }
    std::vector<std::pair<int, int>> FindEdges() const;            // where no other triangle follows
};

// Draws points together until there are so few, those first whose loss changes the shape least.
void Simplify(Triangles& shape, size_t mostPoints);

}  // namespace qd::ships
