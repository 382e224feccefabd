/*
 * Computes the area that an orthographic camera sees, enlarges it by a border, and moves points
 * into it.
 */
#include "Lib/Engine/Graphics/GfxViewFrustum.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

void GfxViewFrustum::Update(const Camera& camera) {
    if (!camera.IsOrthographic()) return;
    // `Size` is half the height: 5 with an aspect of 2 gives an area 20 wide and 10 high.
    const Vector2 half = Vector2(camera.Aspect(), 1) * camera.Size(), center(camera.Object().Position());
    MinX = center.x - half.x;
    MaxX = center.x + half.x;
    MinY = center.y - half.y;
    MaxY = center.y + half.y;
    MinWorldSize = camera.Size() / camera.TargetSize().y * GfxQualitySettings::Inst().MinSpriteScreenSize;
}

GfxViewFrustum GfxViewFrustum::WithBorder(float border) const {
    const Vector2 more = Vector2(Width(), Height()) * border;
    return {MinX - more.x, MaxX + more.x, MinY - more.y, MaxY + more.y, MinWorldSize};
}

Vector2 GfxViewFrustum::ClampToFrustum(const Vector2& point, float border) const {
    const Vector2 inset = Vector2(Width(), Height()) * border;
    // The minimum is applied last, so it wins if a border above 0.5 makes the limits cross.
    return max(min(point, Vector2(MaxX, MaxY) - inset), Vector2(MinX, MinY) + inset);
}

}  // namespace qd
