/*
 * Loads the pieces of a split model and joins them into one mesh under a single renderer. `Update`
 * requests each address, both loading calls end in `EndPiece`, and the last of them hands the
 * collected models to `Merge` and the result to the caller. The models keep the order of the
 * addresses, whatever order they arrive in.
 */
#include "Lib/Engine/Graphics/GfxMeshBuilder.h"
#include "Lib/Core/Data/ContentAddress.h"
#include "Lib/Core/Data/DataManager.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

void GfxMeshBuilder::Update(Ref<BuiltCall> onBuilt) {
    mOnBuilt = std::move(onBuilt);
    mModels.assign(mUrls.size(), nullptr);
    // Counts one more than there are pieces, so that it can't reach 0 before all pieces have been requested. The call
    // of `EndPiece` below subtracts it again.
    mAwaited = mUrls.size() + 1;
    for (size_t i = 0; i < mUrls.size(); ++i)
        DataManager::Inst().Load(mUrls[i] + ".fbx",
            DataManager::LoadedCall::Make<&GfxMeshBuilder::OnPieceLoaded>(this, i),
            DataManager::ErrorCall::Make<&GfxMeshBuilder::OnPieceFailed>(this));
    EndPiece();
}

void GfxMeshBuilder::OnPieceLoaded(Ref<ZelObject> model, size_t piece) {
    mModels[piece] = std::move(model);
    EndPiece();
}

void GfxMeshBuilder::OnPieceFailed(std::string_view url) {
    log.Error("Failed to load mesh: ", url);
    EndPiece();
}

void GfxMeshBuilder::EndPiece() {
    if (--mAwaited > 0) return;
    // Both members are emptied before the caller's function runs, so that it can start another
    // `Update` without its new state being cleared afterwards.
    const Ref<BuiltCall> onBuilt = std::exchange(mOnBuilt, nullptr);
    onBuilt->Process(Merge(std::exchange(mModels, {}), mLook));
}

Ref<SceneObject> GfxMeshBuilder::Merge(std::span<const Ref<ZelObject>> models, const Ref<Material>& look) {
    std::vector<ModelVertex> vertices;
    std::vector<uint32_t> triangles;
    for (const Ref<ZelObject>& model : models) {
        const auto* piece = dynamic_cast<const SceneObject*>(model.Get());
        // A piece that failed to load left its entry null and is skipped here too.
        if (!piece) continue;
        for (const MeshRenderer* part : piece->GetAllInSubtree<MeshRenderer>(Inactive::INCLUDE)) {
            // Corners count from the start of their own mesh, so they are moved behind the
            // vertices already collected: after 100 vertices, corner 2 becomes 102.
            const auto first = static_cast<uint32_t>(vertices.size());
            const std::span<const ModelVertex> added = part->GetMesh()->Vertices<ModelVertex>();
            vertices.insert(vertices.end(), added.begin(), added.end());
            for (const uint32_t corner : part->GetMesh()->Triangles()) triangles.push_back(first + corner);
        }
    }
    if (triangles.empty()) return nullptr;
    const auto mesh = New<Mesh>();
    mesh->SetVertices(std::span<const ModelVertex>(vertices));
    mesh->SetTriangles(triangles);
    mesh->CalculateBounds();
    const auto whole = New<SceneObject>(SceneObject::Outside(), "Hull");
    MeshRenderer& renderer = whole->Add<MeshRenderer>();
    renderer.SetMesh(mesh);
    renderer.SetMaterial(look);
    return whole;
}

}  // namespace qd
