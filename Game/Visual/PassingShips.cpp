#include "Game/Visual/PassingShips.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/Graphics/GfxBlend.h"
#include "Lib/Engine/Graphics/GfxMesh.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Graphics/Texture.h"

namespace qd {

static constexpr std::string_view LAYER = "backgroundShips";

const PassingShips::Group PassingShips::GROUPS[] = {
    {{"rebel_cruiser", "rebel_corvette", "rebel_corvette"}, {11, 6.5f, 6.5f}, {1.3f, -0.22f}, {0.5f, -1.3f}},
    {{"ivra_frigate", "ivra_corvette", "ivra_corvette"}, {9, 6, 6}, {-0.5f, -1.3f}, {-1.3f, -0.2f}},
    {{"rebel_carrier", "rebel_cutter", "rebel_cutter"}, {14, 6, 6}, {0.5f, -1.35f}, {1.35f, -0.25f}},
    {{"rebel_frigate", "rebel_frigate", "rebel_cutter"}, {8, 8, 6}, {-1.3f, -0.25f}, {-0.5f, -1.3f}},
};

PassingShips::PassingShips(GfxRenderAction& pass, int cullingLayer) {
    GfxViewport& layer = pass.CreateViewport({.Name = LAYER, .CullingLayer = cullingLayer});
    GfxViewport& lights = pass.CreateViewport({.Name = "backgroundShipLights", .CullingLayer = cullingLayer});
    mScene = New<SceneObject>("PassingShips", &pass.Object());
    auto& sun = mScene->Add<DirectionalLight>();
    mScene->SetLocalRotation(LookRotation({0.66f, 0.7f, 0.2f}));        // for which hulls are made
    sun.SetColor({3.5f, 3.1f, 2.6f});
    sun.SetLayers({1u << layer.CullingLayer()});

    const Ref<SceneObject> object = New<SceneObject>("Exhausts", &pass.Object());
    const Ref<ZelObject> dot = DataManager::Inst().LoadFromResourcesImmediately("GameAssets/FX/Textures/dot.png");
    const Ref<Material> look = New<Material>("TexturedColorSprite");
    look->Set("_MainTex", Ref<Texture>(dynamic_cast<Texture*>(dot.Get())));
    SetMaterialAlphaBlendMode(*look, AlphaBlend::Add);
    auto& renderer = object->Add<MeshRenderer>();
    renderer.SetMaterial(look);
    renderer.SetMesh(mExhausts = New<Mesh>());
    lights.AddEngineMesh(*object, GfxViewport::Whole::NO);
    Load();
}
void PassingShips::Dispose() {
    SafeDispose(mShips);
    if (mScene) mScene->Destroy();
    mScene = nullptr;
    Disposable::Dispose();
}
void PassingShips::Load() {
    SafeDispose(mShips);
    mShips.clear();
    for (const char* hull : GROUPS[mGroup].Hulls) {
        const Ref<GfxMesh>& ship = mShips.emplace_back(New<GfxMesh>());
        ship->Init(LAYER);
        ship->Load("GameAssets/Ship/" + std::string(hull) + "/hull", GfxMesh::LoadedCall::Make<&PassingShips::OnLoaded>(this));
    }
}

void PassingShips::Update(float dt, const Vector2& half) {
    constexpr float UNITS_A_SECOND = 17, DEPTH = -200, BEHIND = 62, ASIDE = 46, LENGTH = 5.4f;         // of half a hull
    const Group& group = GROUPS[mGroup];
    const Vector2 from = group.From * half, to = group.To * half, way = normalize(to - from), side(-way.y, way.x);
    mWay += dt * UNITS_A_SECOND / distance(from, to);
    SpriteWriter lights(*mExhausts);
    const float heading = glm::degrees(std::atan2(way.x, way.y / 0.70710678f));     // on the tilted plane on which they fly
    const Quaternion rotation = FromEuler({135, 0, 0}) * FromEuler({0, 0, heading});
    for (size_t i = 0; i < mShips.size(); ++i) {
        const Vector2 place = mix(from, to, mWay) - (i ? way * BEHIND + side * (i == 1 ? ASIDE : -ASIDE) : Vector2(0));
        const float scale = group.Scales[i];
        mShips[i]->SetTransform({place, DEPTH}, Vector3(scale), rotation);
        const Vector2 exhaust = place + Vector2(rotation * Vector3(0, LENGTH * scale, 0));
        for (const float size : {1.1f, 3.f}) {
            const Rect area = Rect::Between(exhaust - scale * size, exhaust + scale * size);
            lights.Add(area, {0, 0, 1, 1}, Color32(110, 200, 255, static_cast<uint8_t>(size > 2 ? 90 : 255)));
        }
    }
    if (mWay < 1) return;
    mWay = 0;
    mGroup = (mGroup + 1) % std::size(GROUPS);
    Load();
}

}  // namespace qd
