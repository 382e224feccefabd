#include "Game/Views/ScreenLight.h"
#include "Game/Visual/SceneMesh.h"
#include "Lib/Engine/Graphics/GfxBlend.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/QuadWriter.h"

namespace qd {

static constexpr std::string_view LAYER = "fx0";  // above all objects of the scene

ScreenLight::ScreenLight(Camera& camera, Color32 light, Color32 shade) : mCamera(&camera) {
    // Both meshes are as large as the picture: x goes from -1 on the left to 1, y from -1 at the top to 1.
    const Ref<Mesh> spot = New<Mesh>(), frame = New<Mesh>();
    static constexpr ColorRing LIGHT[] = {{0, 1}, {0.25f, 0.75f}, {1, 0}};
    AddColorRings(*spot, {-0.75f, -1.15f}, 1.35f, light, LIGHT, {-1, -1, 2, 2});
    {
        SpriteWriter writer(*frame);
        const Color32 clear(shade.r, shade.g, shade.b, 0);
        const auto darken = [&](const Vector2& dark, const Vector2& along, const Vector2& inwards) {
            SpriteVertex* corner = writer.Add();
            corner[0] = {{dark, 0}, {0, 0}, shade};
            corner[1] = {{dark + along, 0}, {0, 0}, shade};
            corner[2] = {{dark + inwards, 0}, {0, 0}, clear};
            corner[3] = {{dark + along + inwards, 0}, {0, 0}, clear};
        };
        darken({-1, -1}, {2, 0}, {0, 0.2f});
        darken({-1, 1}, {2, 0}, {0, -0.38f});
        darken({-1, -1}, {0, 2}, {0.22f, 0});
        darken({1, -1}, {0, 2}, {-0.22f, 0});
    }
    const auto added = New<Material>("VertexColor");
    SetMaterialAlphaBlendMode(*added, AlphaBlend::Add);
    mLight = &AddSceneMesh(camera.Object(), LAYER, added, spot);
    mShade = &AddSceneMesh(camera.Object(), LAYER, New<Material>("VertexColor"), frame);
    Update();
}

void ScreenLight::Dispose() {
    for (Ref<SceneObject>* object : {&mLight, &mShade})
        if (const Ref<SceneObject> held = std::exchange(*object, nullptr)) held->Destroy();
    Disposable::Dispose();
}

void ScreenLight::Update() {
    if (!mCamera) return;
    const Vector3 half(mCamera->Aspect() * mCamera->Size(), mCamera->Size(), 1);
    for (const Ref<SceneObject>& object : {mLight, mShade})
        if (object) object->SetLocalScale(half);
}

}  // namespace qd
