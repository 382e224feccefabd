#include "Game/Views/Battle/BattleSpacing.h"
#include "Game/Entity/Combat/Ship.h"
#include "Lib/Core/Math/MathUtils.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Platform/Graphics/Camera.h"

namespace qd {

// How much the slanted view shortens distances on the ground, with some room for the bars above each ship.
static constexpr Vector2 FLAT{1, 0.85f};

// Moves ships apart that are shown too close together. Each call corrects half of the missing distance.
void BattleSpacing::MoveApart() {
    constexpr float TIGHT = 1.05f, HALF = 0.5f;
    for (size_t i = 0; i < mBodies.size(); ++i)
        for (size_t j = i + 1; j < mBodies.size(); ++j) {
            Body &one = mBodies[i], &other = mBodies[j];
            const Vector2 way = one.Place - other.Place;
            const float needed = (one.Radius + other.Radius) * TIGHT, square = dot(way, way);
            if (square >= needed * needed) continue;
            const float distance = std::sqrt(square), missing = (needed - distance) * HALF,
                        weight = other.Radius * other.Radius;
            Vector2 apart = Vector2(i % 2 ? 1 : -1, i % 3 ? 1 : -1) * 0.7f;  // for two ships on the same spot
            if (distance > 1) apart = way / distance;
            const float share = weight / (weight + one.Radius * one.Radius);
            one.Push += apart * (missing * share);
            other.Push -= apart * (missing * (1 - share));
        }
    for (Body& body : mBodies) body.Place += std::exchange(body.Push, {});
}

void BattleSpacing::Grow(const ScrollCamera& scroll) const {
    // Ships are drawn at up to `NEARBY` times their size. `FROM_AFAR` is added to this factor when the camera is far
    // away. `MOST_COVERED` is the share of the screen that ships may cover.
    constexpr float NEARBY = 1.12f, FROM_AFAR = 0.7f, MOST_COVERED = 0.15f, STEP = 0.01f;
    const Camera& camera = *scroll.GameCamera();
    float covered = 0;
    for (const Body& body : mBodies) {
        const float radius = body.Radius / body.Shown->Growth();
        covered += MathUtils::PI * MathUtils::SQRT1_2 * radius * radius;
    }
    const float room = std::sqrt(
        MOST_COVERED * 4 * camera.Size() * camera.Size() * camera.Aspect() / std::max(covered, 1.f));
    const float growth = std::clamp(room, 1.f, NEARBY + FROM_AFAR * std::clamp(scroll.GetZoom(), 0.f, 1.f));
    for (const Body& body : mBodies)
        if (std::abs(body.Shown->Growth() - growth) > STEP) body.Shown->SetGrowth(growth);
}

void BattleSpacing::Update(const std::vector<WeakRef<Ship>>& ships, const ScrollCamera& camera, float dt) {
    constexpr int ROUNDS = 6;
    // `SPEED` says how fast ships move apart, and `RETURN_SPEED` how fast they return to their own positions.
    // `FARTHEST` is how far a ship can be from its own position, in radiuses of the ship.
    constexpr float SPEED = 6, RETURN_SPEED = 0.25f, FARTHEST = 3.5f;
    if (dt <= 0) return;
    mBodies.clear();
    const float home = std::max(1 - RETURN_SPEED * dt, 0.f);
    for (const WeakRef<Ship>& ship : ships)
        if (ship && !ship->IsDead() && !ship->HasEscaped() && !ship->IsFlyingIn())
            mBodies.push_back(
                {ship.Get(), (ship->Pos() - ship->DisplayOffset() * (1 - home)) / FLAT, {}, ship->Length() / 2});
    Grow(camera);
    for (int i = 0; i < ROUNDS; ++i) MoveApart();
    for (const Body& body : mBodies) {
        Vector2 aside = body.Place - (body.Shown->Pos() - body.Shown->DisplayOffset()) / FLAT;
        const float most = FARTHEST * body.Radius, far = length(aside);
        if (far > most) aside *= most / far;
        body.Shown->SetDisplayOffset(mix(body.Shown->DisplayOffset(), aside * FLAT, std::min(SPEED * dt, 1.f)));
    }
}

}  // namespace qd
