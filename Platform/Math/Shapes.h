#pragma once
#include "Platform/Math/Vector.h"

namespace qd {

// A rectangle. `x` and `y` are its smallest coordinates.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    static Rect Between(const Vector2& min, const Vector2& max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }
    Vector2 Min() const { return {x, y}; }
    Vector2 Max() const { return {x + width, y + height}; }
    Vector2 Size() const { return {width, height}; }
    Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    bool Contains(const Vector2& point) const {
        return point.x >= x && point.y >= y && point.x < x + width && point.y < y + height;
    }
    bool Overlaps(const Rect& other) const {
        return other.x < x + width && x < other.x + other.width && other.y < y + height && y < other.y + other.height;
    }
    Rect Intersection(const Rect& other) const;  // has the size 0 if the rectangles don't overlap
    bool operator==(const Rect&) const = default;
};
bool ReadValue(Rect& field, const Json& json, Reading& reading);  // reads [x, y, width, height]

struct Ray {
    Vector3 Origin, Direction;  // `Direction` has the length 1
    Vector3 At(float distance) const { return Origin + Direction * distance; }
};

// The plane of all points p for which dot(Normal, p) + Distance = 0.
struct Plane {
    Vector3 Normal;
    float Distance = 0;

    static Plane Through(const Vector3& point, const Vector3& normal) {
        return {Normalized(normal), -dot(Normalized(normal), point)};
    }
    float DistanceTo(const Vector3& point) const { return dot(Normal, point) + Distance; }
    // Returns false if the ray is parallel to the plane or points away from it.
    bool Hit(const Ray& ray, float& distance) const;
};

// A box whose edges are parallel to the axes.
struct Bounds {
    Vector3 Center, Extents;  // `Extents` is half of the box's size

    static Bounds Between(const Vector3& min, const Vector3& max) { return {(min + max) * 0.5f, (max - min) * 0.5f}; }
    Vector3 Min() const { return Center - Extents; }
    Vector3 Max() const { return Center + Extents; }
    Vector3 Size() const { return Extents * 2.0f; }
    void Add(const Vector3& point) { Add({point, {}}); }
    void Add(const Bounds& other);
    Bounds Transformed(const Matrix4& matrix) const;  // returns the smallest box around the transformed one
    bool Hit(const Ray& ray, float& distance) const;  // `distance` is 0 if the ray begins inside the box
};

}  // namespace qd
