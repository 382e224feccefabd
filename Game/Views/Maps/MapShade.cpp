#include "Game/Views/Maps/MapShade.h"
#include "Game/Doors/Hud.h"
#include "Game/Views/Maps/MetaView.h"
#include "Game/Visual/SceneMesh.h"
#include "Platform/Graphics/Camera.h"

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
    const bool isOpen = doors::Hud::IsContextMenuOpen();
    // One of a fleet in its dock is about nothing that is seen here. Afterwards it goes where it was.
    if (isOpen) mLit = mView.WhatMenuIsAbout().value_or(LitSpot{mView.CornerOfPicture(), mView.Unit()});
    const float strength = std::clamp(mStrength + (isOpen ? dt : -dt) / SECONDS, 0.f, 1.f);
    if (std::exchange(mStrength, strength) != strength) Write();
    mObject->SetActive(mStrength > 0);
    mObject->SetLocalPosition({mLit.Middle - Vector2(mView.GameCamera().Object().Position()), 0});
    mObject->SetLocalScale({mLit.Radius, mLit.Radius, 1});
}

// Around a spot with a radius of 1, the last ring far beyond the picture.
void MapShade::Write() {
    constexpr float SHADE = 118;
    static constexpr ColorRing RINGS[] = {{0.95f, 0}, {1.15f, 0.6f}, {1.4f, 1}, {1e4f, 1}};
    AddColorRings(*mMesh, {}, 1, {4, 10, 22, static_cast<uint8_t>(SHADE * mStrength)}, RINGS);
}

}  // namespace qd
