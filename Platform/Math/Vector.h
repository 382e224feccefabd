// Vectors, rotations and matrices. The types and most functions (`dot`, `length`, `mix` and so on) are from the library
// GLM. The coordinates are left-handed: x leads right, y up, and +z away from the viewer. Angles are in degrees.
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
using Quaternion = glm::quat;  // `a * b` rotates by b first, then by a
using Matrix4 = glm::mat4;     // `a * b` applies b first, then a

inline constexpr Vector3 AXIS_X{1, 0, 0}, AXIS_Y{0, 1, 0}, AXIS_Z{0, 0, 1};

// Returns a vector of the length 1, or 0 if the vector is too short to have a direction.
template <glm::length_t N> glm::vec<N, float> Normalized(const glm::vec<N, float>& vector) {
    const float size = glm::length(vector);
    return size > 0.00001f ? vector / size : glm::vec<N, float>();
}

Quaternion FromEuler(const Vector3& degrees);  // rotates about z first, then x, then y
Vector3 ToEuler(const Quaternion& rotation);   // angles are from 0 to 360, without 360
Quaternion AngleAxis(float degrees, const Vector3& axis);
// Returns the rotation that turns +z to `forward`. If `forward` has the length 0, nothing is rotated.
Quaternion LookRotation(const Vector3& forward, const Vector3& up = AXIS_Y);

Matrix4 PlacementMatrix(const Vector3& position, const Quaternion& rotation, const Vector3& scale);
// Returns the product of the parent's matrix and the object's own.
Matrix4 PlacementMatrix(
    const Matrix4& parent, const Vector3& position, const Quaternion& rotation, const Vector3& scale);
Matrix4 Perspective(float verticalDegrees, float aspect, float near, float far);
Matrix4 Orthographic(float halfHeight, float aspect, float near, float far);
inline Vector3 TransformPoint(const Matrix4& matrix, const Vector3& point) {
    return Vector3(matrix * Vector4(point, 1));
}
// Returns a point on the screen. Inside the picture, its coordinates are from -1 to 1.
Vector3 ProjectPoint(const Matrix4& matrix, const Vector3& point);

// JSON has vectors as lists, such as [1, 2.5], and rotations as three angles in degrees.
bool ReadValue(Vector2& field, const Json& json, Reading& reading);
bool ReadValue(Vector3& field, const Json& json, Reading& reading);
bool ReadValue(Vector4& field, const Json& json, Reading& reading);
bool ReadValue(Quaternion& field, const Json& json, Reading& reading);

}  // namespace qd

namespace glm {                                         // so that the compiler finds these functions for GLM's types
void AppendText(std::string& text, const vec2& value);  // appends "(1, 2.5)"
void AppendText(std::string& text, const vec3& value);
void AppendText(std::string& text, const vec4& value);
}  // namespace glm
