// Vectors, rotations and matrices: GLM's types and functions (`dot`, `length`, `mix`...), and what this client does its
// own way. Left-handed: x right, y up, +z away from the viewer. Angles are degrees.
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
using Quaternion = glm::quat;  // `a * b` turns by b first
using Matrix4 = glm::mat4;     // for column vectors: projection * view * point

inline constexpr Vector3 AXIS_X{1, 0, 0}, AXIS_Y{0, 1, 0}, AXIS_Z{0, 0, 1};

// Zero for a vector that is too short to have a direction, where `glm::normalize` divides by it.
template <glm::length_t N> glm::vec<N, float> Normalized(const glm::vec<N, float>& vector) {
    const float size = glm::length(vector);
    return size > 0.00001f ? vector / size : glm::vec<N, float>();
}

Quaternion FromEuler(const Vector3& degrees);  // turns about z, then x, then y
Vector3 ToEuler(const Quaternion& rotation);   // each from 0, below 360
Quaternion AngleAxis(float degrees, const Vector3& axis);
Quaternion LookRotation(const Vector3& forward, const Vector3& up = AXIS_Y);  // no turn for a direction of length zero

Matrix4 PlacementMatrix(const Vector3& position, const Quaternion& rotation, const Vector3& scale);
// The same, below a parent. It is faster than a multiplication where something only moves, as most things do.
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

namespace glm {                                         // the compiler looks here for functions that take GLM's types
void AppendText(std::string& text, const vec2& value);  // writes "(1, 2.5)"
void AppendText(std::string& text, const vec3& value);
void AppendText(std::string& text, const vec4& value);
}  // namespace glm
