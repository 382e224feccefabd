#include "Game/Views/Maps/MapShade.h"
#include "Game/Views/Maps/MetaView.h"
#include "Game/Visual/SceneMesh.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/QuadWriter.h"
#include <numbers>

namespace qd {

MapShade::MapShade(const MetaView& view)
    : mView(view), mObject(&AddSceneMesh(view.GameCamera().Object(), "shade", New<Material>("VertexColor"), mMesh)) {
    mObject->SetActive(false);
}

void MapShade::Dispose() {
    if (const Ref<SceneObject> object = std::exchange(mObject, nullptr)) object->Destroy();
    Disposable::Dispose();
}

void MapShade::Update(float dt) {
    constexpr float SECONDS = 0.2f;
    if (!mObject) return;
    const std::optional<LitSpot> lit = mView.WhatMenuIsAbout();
    if (lit) mLit = *lit;  // else it goes where it was
    const float strength = std::clamp(mStrength + (lit ? dt : -dt) / SECONDS, 0.f, 1.f);
    if (std::exchange(mStrength, strength) != strength) Write();
    mObject->SetActive(mStrength > 0);
    mObject->SetLocalPosition({mLit.Middle - Vector2(mView.GameCamera().Object().Position()), 0});
    mObject->SetLocalScale({mLit.Radius, mLit.Radius, 1});
}

// Rings of colour around a spot with a radius of 1, the last one far beyond the picture.
void MapShade::Write() {
    constexpr int PARTS = 48;
    constexpr Color32 SHADE(4, 10, 22, 118);

    static constexpr struct {
        float Radius, Strength;
    } RINGS[] = {{0.95f, 0}, {1.15f, 0.6f}, {1.4f, 1}, {1e4f, 1}};

    SpriteWriter writer(*mMesh);
    const auto corner = [&](size_t ring, int part) -> SpriteVertex {
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(part) / PARTS;
        const Color32 color(SHADE.r, SHADE.g, SHADE.b,
            static_cast<uint8_t>(RINGS[ring].Strength * mStrength * static_cast<float>(SHADE.a)));
        return {{Vector2(std::cos(angle), std::sin(angle)) * RINGS[ring].Radius, 0}, {0, 0}, color};
    };
    for (size_t ring = 0; ring + 1 < std::size(RINGS); ++ring)
        for (int part = 0; part < PARTS; ++part)
            writer.Add(
                {corner(ring, part), corner(ring, part + 1), corner(ring + 1, part), corner(ring + 1, part + 1)});
}

}  // namespace qd
