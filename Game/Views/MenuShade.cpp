#include "Game/Views/MenuShade.h"
#include "Game/Doors/Hud.h"
#include "Game/Visual/SceneMesh.h"
#include "Platform/Graphics/Camera.h"

namespace qd {

MenuShade::MenuShade(Camera& camera, std::string_view layer, Finder findLit)
    : mCamera(&camera), mFindLit(std::move(findLit)),
      mObject(&AddSceneMesh(camera.Object(), layer, New<Material>("VertexColor"), mMesh)) {
    mObject->SetActive(false);
}

void MenuShade::Dispose() {
    if (const Ref<SceneObject> object = std::exchange(mObject, nullptr)) object->Destroy();
    Disposable::Dispose();
}

void MenuShade::Update(float dt) {
    constexpr float SECONDS = 0.2f;
    if (!mObject || !mCamera) return;
    const bool isOpen = doors::Hud::IsContextMenuOpen();
    if (isOpen) mLit = mFindLit();  // once the menu is closed, the shade fades out in the same place
    const float strength = std::clamp(mStrength + (isOpen ? dt : -dt) / SECONDS, 0.f, 1.f);
    if (std::exchange(mStrength, strength) != strength) Write();
    mObject->SetActive(mStrength > 0);
    mObject->SetLocalPosition({mLit.Middle - Vector2(mCamera->Object().Position()), 0});
    mObject->SetLocalScale({mLit.Radius, mLit.Radius * mLit.Height, 1});
}

// Writes the rings of shade around a spot with a radius of 1. The last ring reaches far beyond the picture.
void MenuShade::Write() {
    constexpr float SHADE = 118;
    static constexpr ColorRing RINGS[] = {{0.95f, 0}, {1.15f, 0.6f}, {1.4f, 1}, {1e4f, 1}};
    AddColorRings(*mMesh, {}, 1, {4, 10, 22, static_cast<uint8_t>(SHADE * mStrength)}, RINGS);
}

}  // namespace qd
