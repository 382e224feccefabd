/*
 * Builds rotations and matrices from angles, axes and directions, and converts vectors to and from
 * text and JSON. FromEuler and ToEuler are counterparts that share one order of axes, y * x * z,
 * so a change to one needs the same change in the other. Rotations in JSON pass through FromEuler
 * too.
 */
#include "Platform/Math/Vector.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"
#include <glm/ext/matrix_clip_space.hpp>

namespace qd {

Quaternion AngleAxis(float degrees, const Vector3& axis) {
    return glm::angleAxis(glm::radians(degrees), Normalized(axis));
}

Quaternion FromEuler(const Vector3& degrees) {
    return AngleAxis(degrees.y, AXIS_Y) * AngleAxis(degrees.x, AXIS_X) * AngleAxis(degrees.z, AXIS_Z);
}

Vector3 ToEuler(const Quaternion& rotation) {
    const glm::mat3 m = glm::mat3_cast(rotation);  // glm's matrices are indexed as m[column][row]
    // In the product y * x * z, m[2][1] is -sin(x), while m[0][1] and m[1][1] are cos(x) times the
    // sine and cosine of z. The root of their squares isn't negative, so x comes out between -90
    // and 90: (100, 0, 0) returns as about (80, 180, 180), which is the same rotation.
    const float cosine = std::hypot(m[0][1], m[1][1]);
    Vector3 angles(std::atan2(-m[2][1], cosine), std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1]));
    if (cosine < 0.0001f) {  // looking straight up or down, y and z rotate about the same axis, so y is enough
        angles.y = std::atan2(-m[0][2], m[0][0]);
        angles.z = 0;
    }
    for (int i = 0; i < 3; ++i) {
        const float degrees = glm::degrees(angles[i]);
        // -90 becomes 270. A rounding error such as -0.000001 becomes 0, since adding 360 to it
        // would give 360 itself as a float.
        angles[i] = degrees < -0.00001f ? degrees + 360 : std::max(degrees, 0.0f);
    }
    return angles;
}

Quaternion LookRotation(const Vector3& forward, const Vector3& up) {
    const Vector3 z = Normalized(forward);
    if (z == Vector3()) return Quaternion(1, 0, 0, 0);
    Vector3 x = Normalized(cross(up, z));
    // If `up` is 0 or parallel to z, another axis that can't be parallel to z replaces it. Looking
    // straight up or straight down, x is then (1, 0, 0) in both cases.
    if (x == Vector3()) x = Normalized(cross(std::abs(z.y) < 0.9f ? AXIS_Y : -AXIS_Z * std::copysign(1.0f, z.y), z));
    return glm::quat_cast(glm::mat3(x, cross(z, x), z));
}

Matrix4 PlacementMatrix(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
    const glm::mat3 turn = glm::mat3_cast(rotation);
    // Scaling the columns of the rotation makes the scale act first, along the object's own axes,
    // then the rotation, then the move.
    return Matrix4(Vector4(turn[0] * scale.x, 0), Vector4(turn[1] * scale.y, 0), Vector4(turn[2] * scale.z, 0),
        Vector4(position, 1));
}

Matrix4 PlacementMatrix(
    const Matrix4& parent, const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
    // Without rotation and scale, the parent's axes stay as they are and only the last column
    // changes, which saves a matrix product.
    if (rotation != Quaternion(1, 0, 0, 0) || scale != Vector3(1))
        return parent * PlacementMatrix(position, rotation, scale);
    return Matrix4(parent[0], parent[1], parent[2], parent * Vector4(position, 1));
}

Matrix4 Perspective(float verticalDegrees, float aspect, float near, float far) {
    return glm::perspectiveLH_NO(glm::radians(verticalDegrees), aspect, near, far);
}

Matrix4 Orthographic(float halfHeight, float aspect, float near, float far) {
    return glm::orthoLH_NO(-halfHeight * aspect, halfHeight * aspect, -halfHeight, halfHeight, near, far);
}

Vector3 ProjectPoint(const Matrix4& matrix, const Vector3& point) {
    const Vector4 projected = matrix * Vector4(point, 1);
    // With a perspective matrix, w is the distance along the view. Where it is 0, the point has no
    // place on the screen and is returned undivided.
    return projected.w == 0 ? Vector3(projected) : Vector3(projected) / projected.w;
}

template <glm::length_t N> static bool ReadVector(glm::vec<N, float>& field, const Json& json, Reading& reading) {
    glm::vec<N, float> vector;
    if (!json.is_array() || json.size() != N || !std::ranges::all_of(json, &Json::is_number))
        return Expected(FillPlaceholders("{0} numbers", N), json, reading);
    for (glm::length_t i = 0; i < N; ++i) vector[i] = json[static_cast<size_t>(i)].get<float>();
    // Assigned only after all checks, so a failed read leaves the field as it was.
    field = vector;
    return true;
}

bool ReadValue(Vector2& field, const Json& json, Reading& reading) { return ReadVector(field, json, reading); }

bool ReadValue(Vector3& field, const Json& json, Reading& reading) { return ReadVector(field, json, reading); }

bool ReadValue(Vector4& field, const Json& json, Reading& reading) { return ReadVector(field, json, reading); }

bool ReadValue(Quaternion& field, const Json& json, Reading& reading) {
    Vector3 degrees;
    if (!ReadVector(degrees, json, reading)) return false;
    field = FromEuler(degrees);
    return true;
}

}  // namespace qd

namespace glm {

template <length_t N> static void AppendVector(std::string& text, const vec<N, float>& value) {
    for (length_t i = 0; i < N; ++i) {
        text += i == 0 ? "(" : ", ";
        // The prefix is needed: inside this namespace, the plain name finds the overloads for
        // vectors, not the one for numbers.
        qd::AppendText(text, value[i]);
    }
    text += ')';
}

void AppendText(std::string& text, const vec2& value) { AppendVector(text, value); }

void AppendText(std::string& text, const vec3& value) { AppendVector(text, value); }

void AppendText(std::string& text, const vec4& value) { AppendVector(text, value); }

}  // namespace glm
