#include "Game/Visual/SceneMesh.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxBlend.h"
#include "Lib/Engine/Graphics/GfxViewport.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Graphics/Texture.h"

namespace qd {

SceneObject& AddSceneMesh(
    SceneObject& parent, std::string_view layer, const Ref<Material>& look, const Ref<Mesh>& mesh) {
    const Ref<SceneObject> object = New<SceneObject>(layer, &parent);
    auto& renderer = object->Add<MeshRenderer>();
    renderer.SetMaterial(look);
    renderer.SetMesh(mesh);
    Gfx::Inst().GetViewport(layer)->AddEngineMesh(*object, GfxViewport::Whole::NO);
    return *object;
}

Ref<Material> MakeLightLook() {
    const Ref<ZelObject> dot = DataManager::Inst().LoadFromResourcesImmediately("GameAssets/FX/Textures/dot.png");
    const Ref<Material> look = New<Material>("TexturedColorSprite");
    look->Set("_MainTex", Ref<Texture>(dynamic_cast<Texture*>(dot.Get())));
    SetMaterialAlphaBlendMode(*look, AlphaBlend::Add);
    return look;
}

}  // namespace qd
