/*
 * Intersects and transforms boxes and rectangles, and finds where rays hit planes and boxes.
 */
#include "Platform/Math/Shapes.h"
#include <glm/common.hpp>
#include <glm/vector_relational.hpp>

namespace qd {

Rect Rect::Intersection(const Rect& other) const {
    const Vector2 min = glm::max(Min(), other.Min());
    // The outer `max` prevents negative sizes: for 0 to 2 and 3 to 5, both ends become 3.
    return Between(min, glm::max(min, glm::min(Max(), other.Max())));
}

bool ReadValue(Rect& field, const Json& json, Reading& reading) {
    Vector4 numbers;
    if (!ReadValue(numbers, json, reading)) return false;
    field = {numbers.x, numbers.y, numbers.z, numbers.w};
    return true;
}

bool Plane::Hit(const Ray& ray, float& distance) const {
    const float slope = dot(Normal, ray.Direction);
    // An almost parallel ray gets the distance 0, which counts as a miss.
    distance = std::abs(slope) < 1e-6f ? 0.0f : -DistanceTo(ray.Origin) / slope;
    return distance > 0;
}

void Bounds::Add(const Bounds& other) { *this = Between(glm::min(Min(), other.Min()), glm::max(Max(), other.Max())); }

Bounds Bounds::Transformed(const Matrix4& matrix) const {
    Vector3 extents(0);
    // Adds up how far each edge reaches along the axes. Absolute values keep turned edges from
    // cancelling each other out.
    for (int axis = 0; axis < 3; ++axis) extents += glm::abs(Vector3(matrix[axis])) * Extents[axis];
    return {TransformPoint(matrix, Center), extents};
}

bool Bounds::Hit(const Ray& ray, float& distance) const {
    // Starting at 0 leaves out everything behind the ray's origin.
    float enter = 0, leave = std::numeric_limits<float>::infinity();
    for (int axis = 0; axis < 3; ++axis) {
        const float offset = Center[axis] - ray.Origin[axis], direction = ray.Direction[axis];
        // The ray is parallel to two sides of the box, so it can only hit the box if it runs between them.
        if (direction == 0) {
            if (std::abs(offset) > Extents[axis]) return false;
            continue;
        }
        // `abs` keeps the nearer side first even if the direction is negative. The box is hit if
        // the stretches of all axes overlap.
        const float middle = offset / direction, half = std::abs(Extents[axis] / direction);
        enter = std::max(enter, middle - half);
        leave = std::min(leave, middle + half);
    }
    distance = enter;
    return enter <= leave;
}

}  // namespace qd
