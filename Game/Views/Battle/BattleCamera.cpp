#include "Game/Views/Battle/BattleCamera.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Platform/Graphics/Camera.h"

namespace qd {

// The display of a battle lies over the picture's upper and lower edge. Its lower part is higher, so the free part has
// its middle above that of the picture.
static constexpr float ABOVE = 0.11f, BELOW = 0.225f, FREE_HEIGHT = 1 - ABOVE - BELOW, FREE_WIDTH = 0.92f,
                       HIGHER = (BELOW - ABOVE) / 2;

BattleCamera::BattleCamera(ScrollCamera& camera) : mCamera(&camera) {}

float BattleCamera::ZoomFor(const Vector2& size) const {
    const Camera& camera = *mCamera->GameCamera();
    const float wanted = std::max(size.y / FREE_HEIGHT, size.x / FREE_WIDTH / camera.Aspect()),
                zoom = mCamera->GetZoom();
    const float height = 2 * camera.Size();
    mCamera->SetZoom(0);
    const float least = 2 * camera.Size();
    mCamera->SetZoom(1);
    const float most = 2 * camera.Size();
    mCamera->SetZoom(zoom);
    if (most > least) return std::clamp((wanted - least) / (most - least), 0.f, 1.f);
    return height > 0 ? zoom : 0;
}

void BattleCamera::Follow(const Rect& ships, float dt) {
    constexpr float ZOOM_CHANGED = 0.001f, SPEED = 0.9f;  // a second
    // less than nothing: all have escaped
    if (mIsTaken || ships.width < 0 || !mCamera || !mCamera->GameCamera()) return;
    if (!mIsFirst && std::abs(mCamera->GetZoom() - mZoom) > ZOOM_CHANGED) return Release();
    const float part = std::exchange(mIsFirst, false) ? 1 : std::min(SPEED * dt, 1.f);
    mCamera->SetZoom(std::lerp(mCamera->GetZoom(), ZoomFor(ships.Size()), part));
    const Vector2 middle = ships.Center() + Vector2(0, HIGHER * 2 * mCamera->GameCamera()->Size());
    mCamera->JumpTo(mix(mCamera->InternalGamePos(), middle, part));
    mZoom = mCamera->GetZoom();
}

}  // namespace qd
