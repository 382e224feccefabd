#include "Game/Views/Maps/MapShade.h"
#include "Game/Views/Maps/MetaView.h"
#include "Game/Visual/SceneMesh.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/QuadWriter.h"
#include <numbers>

namespace qd {

MapShade::MapShade(const MetaView& view)
    : mView(view),
      mObject(&AddSceneMesh(view.GameCamera().Object(), "shade", New<Material>("TexturedColorSprite"), mMesh)) {
    mObject->SetActive(false);
}

void MapShade::Dispose() {
    if (const Ref<SceneObject> object = std::exchange(mObject, nullptr)) object->Destroy();
    Disposable::Dispose();
}

void MapShade::Update(float dt) {
    constexpr float SECONDS = 0.2f;
    const bool isOpen = mView.IsMenuOpen();
    mStrength = std::clamp(mStrength + (isOpen ? dt : -dt) / SECONDS, 0.f, 1.f);
    if (isOpen) mLit = mView.WhatMenuIsAbout();  // else it goes where it was
    if (!mObject) return;
    mObject->SetActive(mStrength > 0);
    if (mStrength > 0) Write();
}

// Rings of colour around what is lit, the last one far beyond the picture.
void MapShade::Write() {
    constexpr int PARTS = 48;
    constexpr float FAR = 1e5f;
    constexpr Color32 SHADE(4, 10, 22, 158);

    static constexpr struct {
        float Radius, Strength;
    } RINGS[] = {{0.95f, 0}, {1.15f, 0.6f}, {1.4f, 1}};

    const Vector2 middle = mLit.Middle - Vector2(mView.GameCamera().Object().Position());
    SpriteWriter writer(*mMesh);
    const auto corner = [&](size_t ring, int part) -> SpriteVertex {
        const bool isLast = ring == std::size(RINGS);
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(part) / PARTS,
                    radius = isLast ? FAR : RINGS[ring].Radius * mLit.Radius,
                    strength = (isLast ? 1 : RINGS[ring].Strength) * mStrength;
        const Color32 color(SHADE.r, SHADE.g, SHADE.b, static_cast<uint8_t>(strength * static_cast<float>(SHADE.a)));
        return {{middle + Vector2(std::cos(angle), std::sin(angle)) * radius, 0}, {0, 0}, color};
    };
    for (size_t ring = 0; ring < std::size(RINGS); ++ring)
        for (int part = 0; part < PARTS; ++part)
            writer.Add(
                {corner(ring, part), corner(ring, part + 1), corner(ring + 1, part), corner(ring + 1, part + 1)});
}

}  // namespace qd
