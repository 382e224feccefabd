#include "Game/Entity/Combat/MegaShip.h"
#include "Game/Visual/ShipHull.h"
#include "Lib/Engine/Graphics/GfxMeshBuilder.h"

namespace qd {

Ref<GfxMeshBuilder> MegaShip::BuildMesh(const VisualParams& params) {
    const auto* look = dynamic_cast<const MegaShipParams*>(&params);
    if (!look) return nullptr;
    const auto builder = New<GfxMeshBuilder>(look->Material);
    bool isEmpty = true;
    for (const auto& [mesh, skin] : PIECES) {
        const SkinParams* piece = params.GetMeshSkinParamsForName(mesh, skin);
        DebugUtils::Assert(
            piece, "Megaship ", params.ResourceName, " doesn't contain requested mesh-skin piece: ", mesh, "-", skin);
        if (!piece) continue;
        builder->AddMeshPiece(piece->EngineObjectName);
        isEmpty = false;
    }
    if (!isEmpty) return builder;
    log.Error("Failed to build mesh ", params.ResourceName);
    return nullptr;
}

Ref<GfxDisplay3D> MegaShip::CreateDisplay3D(std::string_view url, Ref<Display3DCall> onLoaded) {
    const Ref<GfxMeshBuilder> pieces = BuildMesh(*GetVisualParams());
    if (!pieces) return nullptr;
    const auto hull = New<ShipHull>();
    hull->Init(Ref(GetVisualParams()));
    hull->SetPieces(pieces);
    hull->Load(url, std::move(onLoaded), Skin());
    return hull;
}

// A model can have pieces that this ship doesn't show. Their attachment points are left out.
bool MegaShip::ShouldUseDummy(const Dummy& dummy) const {
    if (dummy.MeshName.empty()) return Ship::ShouldUseDummy(dummy);
    const auto* piece = std::ranges::find(PIECES, dummy.MeshName, &PieceInfo::MeshName);
    return piece != std::end(PIECES) && (dummy.SkinName.empty() || dummy.SkinName == piece->SkinName);
}

}  // namespace qd
