#include "Game/Views/Battle/BattleCamera.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Widgets/InterfaceRoot.h"

namespace qd {

// The HUD covers a strip at each edge of the screen: `ABOVE`, `BELOW` and `ASIDE` are the widths of these strips.
// `FREE_HEIGHT` is the height of the free part between them. `HIGHER` says how far the middle of this part lies above
// the middle of the screen. All are shares of the screen's height.
static constexpr float ABOVE = 0.11f, BELOW = 0.225f, FREE_HEIGHT = 1 - ABOVE - BELOW, HIGHER = (BELOW - ABOVE) / 2,
                       ASIDE = 0.08f;

// The width of the HUD at each side, as a share of the picture's height. In a tall window the HUD is smaller.
static float Sides(const Camera& camera, float width) {
    return std::min(camera.Aspect() * InterfaceRoot::HEIGHT / InterfaceRoot::WIDTH, 1.f) * width;
}

BattleCamera::BattleCamera(ScrollCamera& camera) : mCamera(&camera) {}

float BattleCamera::ZoomFor(const Vector2& size) const {
    const Camera& camera = *mCamera->GameCamera();
    const float wanted = std::max(
                    size.y / FREE_HEIGHT, size.x / (camera.Aspect() - Sides(camera, 2 * ASIDE + mRadarWidth))),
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

// The position of the camera at which all ships lie in the free part of the picture, beside the radar if it is shown.
Vector2 BattleCamera::PlaceFor(const Rect& ships) const {
    const Camera& camera = *mCamera->GameCamera();
    const float height = 2 * camera.Size(), right = height * (camera.Aspect() / 2 - Sides(camera, ASIDE + mRadarWidth));
    return ships.Center() + Vector2(std::max(ships.width / 2 - right, 0.f), HIGHER * height);
}

Vector2 BattleCamera::FreeHalf() const {
    const Camera& camera = *mCamera->GameCamera();
    return Vector2(camera.Aspect() - Sides(camera, 2 * ASIDE + mRadarWidth), FREE_HEIGHT) * camera.Size();
}

bool BattleCamera::Sees(const Vector2& place) const {
    if (!mCamera || !mCamera->GameCamera()) return true;
    const Vector2 middle = mCamera->InternalGamePos() - Vector2(0, HIGHER * 2 * mCamera->GameCamera()->Size());
    return glm::all(glm::lessThan(abs(place - middle), FreeHalf()));
}

void BattleCamera::LookForFight(bool isSeen, float dt) {
    constexpr float TIME_TO_LOOK_AROUND = 1.5f;  // seconds
    mSecondsOutOfView = isSeen || !mIsMovedByPlayer ? 0 : mSecondsOutOfView + dt;
    if (mSecondsOutOfView < TIME_TO_LOOK_AROUND || !mCamera) return;
    mCamera->ClearFollowTarget();
    mIsMovedByPlayer = false;
    mZoom = mCamera->GetZoom();
}

// How fast the camera must move: 0 while all ships are in the free part of the picture, 1 once some are well outside.
float BattleCamera::Urgency(const Rect& ships) const {
    constexpr float MARGIN = 0.1f;
    const Vector2 free = FreeHalf(), reach = abs(PlaceFor(ships) - mCamera->InternalGamePos()) + ships.Size() / 2.f;
    return std::clamp((std::max(reach.x / free.x, reach.y / free.y) - 1) / MARGIN, 0.f, 1.f);
}

void BattleCamera::Follow(const Rect& ships, Radar radar, float dt) {
    // How quickly the camera follows the ships: `SPEED` while all of them are visible, and up to `FAST` if some aren't.
    constexpr float ZOOM_CHANGED = 0.001f, SPEED = 0.9f, FAST = 2.5f;
    constexpr float RADAR_WIDTH = 0.2f;  // a share of the picture's height
    // the width is negative when all ships have escaped
    if (mIsMovedByPlayer || ships.width < 0 || !mCamera || !mCamera->GameCamera()) return;
    if (!mIsFirst && std::abs(mCamera->GetZoom() - mZoom) > ZOOM_CHANGED) return Release();
    mRadarWidth = radar == Radar::SHOWN ? RADAR_WIDTH : 0;
    const float part = std::exchange(mIsFirst, false) ? 1 : std::min(std::lerp(SPEED, FAST, Urgency(ships)) * dt, 1.f);
    mCamera->SetZoom(std::lerp(mCamera->GetZoom(), ZoomFor(ships.Size()), part));
    mCamera->JumpTo(mix(mCamera->InternalGamePos(), PlaceFor(ships), part));
    mZoom = mCamera->GetZoom();
}

}  // namespace qd
