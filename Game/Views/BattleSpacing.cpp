#include "Game/Views/BattleSpacing.h"
#include "Game/Entity/Combat/Ship.h"

namespace qd {

static constexpr Vector2 FLAT{1, 0.85f};                 // how the ground is seen, with room for the bars above each ship

void BattleSpacing::Update(const std::vector<WeakRef<Ship>>& ships, float dt) {
    constexpr float TIGHT = 0.9f, SPEED = 5, HOMESICK = 0.6f, FARTHEST = 1.6f;         // parts of the radius; the speeds a second
    if (dt <= 0) return;
    mBodies.clear();
    for (const WeakRef<Ship>& ship : ships)
        if (ship && !ship->IsDead() && !ship->HasEscaped() && !ship->IsFlyingIn()) mBodies.push_back({ship.Get(), ship->Pos() / FLAT, {}, ship->Length() / 2});
    for (size_t i = 0; i < mBodies.size(); ++i)
        for (size_t j = i + 1; j < mBodies.size(); ++j) {
            Body &one = mBodies[i], &other = mBodies[j];
            const Vector2 way = one.Place - other.Place;
            const float needed = (one.Radius + other.Radius) * TIGHT, square = dot(way, way);
            if (square >= needed * needed) continue;
            const float distance = std::sqrt(square), missing = needed - distance, weight = other.Radius * other.Radius;
            const Vector2 apart = distance > 1 ? way / distance : Vector2(i % 2 ? 1 : -1, i % 3 ? 1 : -1) * 0.7f;
            const float share = weight / (weight + one.Radius * one.Radius);
            one.Push += apart * (missing * share);
            other.Push -= apart * (missing * (1 - share));
        }
    const float step = std::min(SPEED * dt, 0.5f), home = std::max(1 - HOMESICK * dt, 0.f);
    for (const Body& body : mBodies) {
        Vector2 aside = body.Shown->Aside() / FLAT * home + body.Push * step;
        const float most = FARTHEST * body.Radius, far = length(aside);
        if (far > most) aside *= most / far;
        body.Shown->SetAside(aside * FLAT);
    }
}

}  // namespace qd
