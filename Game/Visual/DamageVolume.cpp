/*
 * Spreads the damage of a ship over its parts. Hits are collected until the next Update, which
 * counts each for the nearest part and then lowers the health of the parts by their share of all
 * hits so far.
 */
#include "Game/Visual/DamageVolume.h"
#include "Lib/Engine/Graphics/GfxRenderActionDebug.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

static Vector3 PlaceOf(const DamageVolume::Volume& volume, const SceneObject& ship) {
    return ship.Position() + ship.Rotation() * volume.Center;
}

void DamageVolume::Update(const SceneObject& ship, float health) {
    // Without a new hit the parts keep their health, even if that of the ship has changed.
    if (mUnprocessedHits.empty() || mVolumes.empty()) return;
    for (const Vector2& hit : mUnprocessedHits)
        ++std::ranges::min_element(mVolumes, {}, [&](const Volume& volume) {
            return distance(hit, Vector2(PlaceOf(volume, ship)));
        })->HitCount;
    mUnprocessedHits.clear();
    int all = 0;
    for (const Volume& volume : mVolumes) all += volume.HitCount;
    // With a ship's health of 0.4, a part with 3 of 4 hits goes to 1 - 0.6 * 0.75 = 0.55. `all`
    // can't be zero, as a hit was just counted.
    for (Volume& volume : mVolumes)
        volume.Health = std::min(
            volume.Health, 1 + (health - 1) * static_cast<float>(volume.HitCount) / static_cast<float>(all));
}

Vector4 DamageVolume::GetHealth4() const {
    return mVolumes.size() == 3 ? Vector4(mVolumes[0].Health, mVolumes[1].Health, mVolumes[2].Health, 0) : Vector4(0);
}

void DamageVolume::DebugRender(GfxRenderActionDebug& debug, const SceneObject& ship) const {
    for (const Volume& volume : mVolumes) {
        const auto dimmed = [&](uint8_t channel) {
            return static_cast<uint8_t>(static_cast<float>(channel) * volume.Health);
        };
        debug.AddSphere(PlaceOf(volume, ship), volume.Radius, 10,
            {dimmed(volume.Color.r), dimmed(volume.Color.g), dimmed(volume.Color.b), dimmed(volume.Color.a)});
    }
}

}  // namespace qd
