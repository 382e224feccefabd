// Vectors, rotations and matrices: the types and functions of GLM (`dot`, `length`, `mix`...), and those that this
// client defines differently. The coordinates are left-handed: x right, y up, +z away from the viewer. Angles are in
// degrees.
#pragma once
#include "Platform/Base/JsonForward.h"
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <string>

namespace qd {

struct Reading;

using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Quaternion = glm::quat;  // `a * b` rotates by b first
using Matrix4 = glm::mat4;     // for column vectors: projection * view * point

inline constexpr Vector3 AXIS_X{1, 0, 0}, AXIS_Y{0, 1, 0}, AXIS_Z{0, 0, 1};

// Returns zero for a vector that is too short to have a direction. `glm::normalize` would divide by its length.
template <glm::length_t N> glm::vec<N, float> Normalized(const glm::vec<N, float>& vector) {
    const float size = glm::length(vector);
    return size > 0.00001f ? vector / size : glm::vec<N, float>();
}

Quaternion FromEuler(const Vector3& degrees);  // rotates about z, then x, then y
Vector3 ToEuler(const Quaternion& rotation);   // each angle is at least 0 and below 360
Quaternion AngleAxis(float degrees, const Vector3& axis);
// No rotation if `forward` has the length 0.
Quaternion LookRotation(const Vector3& forward, const Vector3& up = AXIS_Y);

Matrix4 PlacementMatrix(const Vector3& position, const Quaternion& rotation, const Vector3& scale);
// The same for an object with a parent. For objects that are only moved, and not rotated or scaled, it is faster than
// multiplying the matrices.
Matrix4 PlacementMatrix(
    const Matrix4& parent, const Vector3& position, const Quaternion& rotation, const Vector3& scale);
Matrix4 Perspective(float verticalDegrees, float aspect, float near, float far);
Matrix4 Orthographic(float halfHeight, float aspect, float near, float far);
inline Vector3 TransformPoint(const Matrix4& matrix, const Vector3& point) {
    return Vector3(matrix * Vector4(point, 1));
}
// Divides by w. The result is a point on the screen, from -1 to 1.
Vector3 ProjectPoint(const Matrix4& matrix, const Vector3& point);

// Content writes vectors as lists, [1, 2.5], and rotations as Euler degrees.
bool ReadValue(Vector2& field, const Json& json, Reading& reading);
bool ReadValue(Vector3& field, const Json& json, Reading& reading);
bool ReadValue(Vector4& field, const Json& json, Reading& reading);
bool ReadValue(Quaternion& field, const Json& json, Reading& reading);

}  // namespace qd

namespace glm {                                         // so that the compiler finds it for GLM's types
void AppendText(std::string& text, const vec2& value);  // writes "(1, 2.5)"
void AppendText(std::string& text, const vec3& value);
void AppendText(std::string& text, const vec4& value);
}  // namespace glm
