#include "Game/Visual/FlyingShip.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Fx/SHSetup.h"
#include "Lib/Engine/Graphics/GfxMesh.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Graphics/Texture.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

FlyingShip::FlyingShip(const Look& look) : mScale(look.Scale) {
    const RealtimeParameters<VisualParams> params("GameAssets/Ship/" + std::string(look.Hull) + "/params");
    if (!params.Data()) return;
    for (const Dummy& dummy : params.Data()->Dummies)
        if (dummy.Name.starts_with("exhaust")) mEngines.push_back({dummy.Position, dummy.Radius * mScale / 10, FxManager::Inst().CreateFxObject(look.Engine, {})});
    for (const Engine& engine : mEngines)
        if (FxObject* fx = engine.Fx.Get()) fx->SetVisible(false);
    constexpr float SMALL = 10;                         // seen at some 60 pixels, where a far hull looks the same
    mModel = New<GfxMesh>();
    mModel->Init(look.Viewport);
    mModel->Load(params.Data()->GetState(mScale < SMALL ? "lod" : VisualParams::STATE_NORMAL, "").value_or(""), GfxMesh::LoadedCall::Make<&FlyingShip::OnLoaded>(this));
}
void FlyingShip::OnLoaded(Ref<GfxDisplay3D> model) {
    for (MeshRenderer* renderer : model->Root()->GetAllBelow<MeshRenderer>(Inactive::INCLUDE)) {
        mMaterials.push_back(renderer->OwnMaterial());
        const Ref<Texture> seen = mMaterials.back() ? mMaterials.back()->GetTexture("_Cube") : nullptr;
        if (const auto* surroundings = dynamic_cast<const CubeMap*>(seen.Get())) mSurroundings = ProjectCubeMap(*surroundings);
    }
}
bool FlyingShip::HasLoaded() const { return !mMaterials.empty(); }
void FlyingShip::Dispose() {
    for (Engine& engine : mEngines) engine.Fx.End();
    SafeDispose(mModel);
    Disposable::Dispose();
}

void FlyingShip::Update(const Vector3& position, float degrees, bool isVisible) {
    constexpr float TILT = 135;
    const SceneObject* root = mModel ? mModel->Root() : nullptr;
    if (!root) return;                                  // it loads
    mModel->SetVisible(isVisible);
    mModel->SetTransform(position, Vector3(mScale), FromEuler({TILT, 0, 0}) * FromEuler({0, 0, degrees + 90}));
    for (const Engine& engine : mEngines) {
        FxObject* fx = engine.Fx.Get();
        if (!fx) continue;
        fx->SetVisible(isVisible);
        fx->SetPosition(Vector2(root->ToWorld(engine.Place)));
        fx->Dir = Normalized(Vector2(root->DirectionToWorld(-AXIS_Y))) * 0.01f;
        fx->Intensity = engine.Size;
    }
}
void FlyingShip::ReceiveLight() {
    if (mModel) FxManager::Inst().Lighting.AddSHMaterialTarget({.Model = mModel.Get(), .Materials = mMaterials, .Environment = &mSurroundings});
}

}  // namespace qd
