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

// The same vertices and triangles without those that turn their back.
static Ref<Mesh> FacesAgainst(const Mesh& whole, const Vector3& viewAxis) {
    const std::span<const ModelVertex> vertices = whole.Vertices<ModelVertex>();
    const std::span<const uint32_t> triangles = whole.Triangles();
    std::vector<ModelVertex> seen;
    std::vector<uint32_t> corners, places(vertices.size(), ~0u);
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const ModelVertex &a = vertices[triangles[i]], &b = vertices[triangles[i + 1]], &c = vertices[triangles[i + 2]];
        const Vector3 across = cross(b.Position - a.Position, c.Position - a.Position);
        if (dot(across, viewAxis) * dot(across, a.Normal + b.Normal + c.Normal) > 0) continue;
        for (size_t corner = 0; corner < 3; ++corner) {
            uint32_t& place = places[triangles[i + corner]];
            if (place == ~0u) place = static_cast<uint32_t>(seen.size()), seen.push_back(vertices[triangles[i + corner]]);
            corners.push_back(place);
        }
    }
    Ref<Mesh> mesh = New<Mesh>();
    mesh->SetVertices<ModelVertex>(seen);
    mesh->SetTriangles(corners);
    mesh->SetBounds(whole.GetBounds());
    return mesh;
}
void FlyingShip::LeaveOutHiddenFaces(const Vector3& viewAxis) {
    if (!HasLoaded() || !std::exchange(mHasAllFaces, false)) return;
    for (MeshRenderer* renderer : mModel->Root()->GetAllBelow<MeshRenderer>(Inactive::INCLUDE))
        if (renderer->GetMesh() && !renderer->GetMesh()->Vertices<ModelVertex>().empty())
            renderer->SetMesh(FacesAgainst(*renderer->GetMesh(), inverse(glm::mat3(renderer->Object().WorldMatrix())) * viewAxis));
}
void FlyingShip::ReceiveLight() {
    if (mModel) FxManager::Inst().Lighting.AddSHMaterialTarget({.Model = mModel.Get(), .Materials = mMaterials, .Environment = &mSurroundings});
}

}  // namespace qd
