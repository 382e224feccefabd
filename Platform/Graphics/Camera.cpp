#include "Platform/Graphics/Camera.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(Camera)

void Camera::OnEnabled() { sRunning.push_back(this); }

void Camera::OnDisabled() { std::erase(sRunning, this); }

Camera* Camera::Main() {
    for (Camera* camera : sRunning)
        if (camera->m_IsMain) return camera;
    return nullptr;
}

Vector2 Camera::TargetSize() const {
    return mTarget ? Vector2(mTarget->Width(), mTarget->Height())
                   : Vector2(std::max(Screen::Width(), 1), std::max(Screen::Height(), 1));
}

float Camera::Aspect() const {
    if (mAspect > 0) return mAspect;
    const Vector2 size = TargetSize();
    return size.x / size.y;
}

Matrix4 Camera::ViewMatrix() const {
    return inverse(PlacementMatrix(Object().Position(), Object().Rotation(), Vector3(1)));
}

Matrix4 Camera::ProjectionMatrix() const {
    Matrix4 projection = m_IsOrthographic ? Orthographic(m_Size, Aspect(), m_Near, m_Far)
                                          : Perspective(m_FieldOfView, Aspect(), m_Near, m_Far);
    if (m_IsMirrored) projection[1] *= -1.0f;
    return projection;
}

Vector2 Camera::HalfSizeAt(float depth) const {
    const float height = m_IsOrthographic ? m_Size : std::tan(glm::radians(m_FieldOfView) / 2) * depth;
    return {height * Aspect(), m_IsMirrored ? -height : height};
}

Vector3 Camera::WorldToViewport(const Vector3& point) const {
    const Vector3 seen = TransformPoint(ViewMatrix(), point);
    const Vector2 half = HalfSizeAt(seen.z);
    if (half.x == 0 || half.y == 0) return {0.5f, 0.5f, 0};
    return {Vector2(seen) / half * 0.5f + 0.5f, seen.z};
}

Vector3 Camera::ViewportToWorld(const Vector3& point) const {
    const Vector2 seen = (Vector2(point) * 2.0f - 1.0f) * HalfSizeAt(point.z);
    return Object().Position() + Object().Rotation() * Vector3(seen, point.z);
}

Ray Camera::ViewportRay(const Vector2& point) const {
    const Vector3 origin = ViewportToWorld({point, m_Near});
    return {origin, Normalized(ViewportToWorld({point, m_Near + 1}) - origin)};
}

void Camera::DrawOnce(
    const Ref<Mesh>& mesh, const Matrix4& place, const Ref<Material>& material, const ShaderValues& values) {
    if (mSingleCount == mSingles.size()) mSingles.emplace_back();
    Single& single = mSingles[mSingleCount++];
    single.DrawnMesh = mesh;
    single.DrawnMaterial = material;
    single.Place = place;
    single.Values = values;
}

void Camera::ForgetSingles() {
    for (Single& single : std::span(mSingles).first(std::exchange(mSingleCount, 0))) {
        single.DrawnMesh = nullptr;
        single.DrawnMaterial = nullptr;
        single.Values.Clear();
    }
}

}  // namespace qd
