#include "Lib/Engine/Graphics/GfxMeshBuilder.h"
#include "Lib/Core/Data/ContentAddress.h"
#include "Lib/Core/Data/DataManager.h"

namespace qd {

GfxMeshBuilder::GfxMeshBuilder(std::string_view name, Ref<Material> material)
    : mPrimitive(New<GfxPrimitive>(name, nullptr)) {
    mPrimitive->SetMaterial(std::move(material));
    mPrimitive->SetVisible(false);
}

void GfxMeshBuilder::Dispose() {
    mMeshPieces.clear();
    mPrimitive->Dispose();
    Disposable::Dispose();
}

void GfxMeshBuilder::MeshPiece::SetVisible(bool value) {
    if (std::exchange(mVisible, value) != value && mBuilder) mBuilder->mDirty = true;
}

void GfxMeshBuilder::MeshPiece::SetMatrix(const Matrix4& value) {
    if (std::exchange(mMatrix, value) != value && mBuilder) mBuilder->mDirty = true;
}

void GfxMeshBuilder::MeshPiece::Dispose() {
    if (GfxMeshBuilder* builder = std::exchange(mBuilder, nullptr).Get()) builder->RemoveMeshPiece(*this);
    Disposable::Dispose();
}

Ref<GfxMeshBuilder::MeshPiece> GfxMeshBuilder::AddMeshPiece(std::string_view meshUrl) {
    const Ref<ZelObject> model = DataManager::Inst().LoadFromResourcesImmediately(
        std::string(ContentAddress::StripExtension(meshUrl)) + ".fbx");
    auto piece = New<MeshPiece>(*this, dynamic_cast<SceneObject*>(model.Get()));
    if (!piece->mModel) log.Error("Failed to load mesh: ", meshUrl);
    mMeshPieces.push_back(piece);
    mDirty = true;
    return piece;
}

void GfxMeshBuilder::RemoveMeshPiece(const MeshPiece& piece) {
    if (std::erase_if(mMeshPieces, [&](const Ref<MeshPiece>& held) { return held.Get() == &piece; })) mDirty = true;
}

void GfxMeshBuilder::Append(const MeshPiece& piece) {
    for (const MeshRenderer* renderer : piece.mModel->GetAllBelow<MeshRenderer>(Inactive::INCLUDE)) {
        if (!renderer->GetMesh()) continue;
        const auto first = static_cast<uint32_t>(mVertices.size());
        const Matrix4 place = piece.mMatrix * renderer->Object().WorldMatrix();
        for (ModelVertex vertex : renderer->GetMesh()->Vertices<ModelVertex>()) {
            vertex.Position = TransformPoint(place, vertex.Position);
            mVertices.push_back(vertex);
        }
        for (uint32_t index : renderer->GetMesh()->Triangles()) mTriangles.push_back(first + index);
    }
}

bool GfxMeshBuilder::Update() {
    if (!std::exchange(mDirty, false)) return false;
    mVertices.clear();
    mTriangles.clear();
    for (const Ref<MeshPiece>& piece : mMeshPieces)
        if (piece->mVisible && piece->mModel) Append(*piece);
    Mesh& mesh = *mPrimitive->GetMesh();
    mesh.SetShape(MeshShape::TRIANGLES);
    mesh.SetVertices(std::span<const ModelVertex>(mVertices));
    mesh.SetTriangles(mTriangles);
    mesh.CalculateBounds();
    mPrimitive->SetVisible(!mTriangles.empty());
    return true;
}

}  // namespace qd
