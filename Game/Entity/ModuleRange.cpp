#include "Game/Entity/ModuleRange.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Engine/Graphics/AtlasLoader.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxViewport.h"

namespace qd {

static constexpr std::string_view LAYER = "buildingsbot";  // between the ground and the buildings

ModuleRange::ModuleRange(std::string_view look) : mLook(GameFactory::Inst().GetModuleFireArcParams(look)) {
    if (mLook) AtlasLoader::Load(mLook->Cap.Url, GfxTextureAtlas::LoadedCall::Make<&ModuleRange::OnAtlasLoaded>(this));
}

void ModuleRange::OnAtlasLoaded(Ref<GfxTextureAtlas> atlas) {
    GfxViewport* viewport = Gfx::Inst().GetViewport(LAYER);
    if (!viewport) return;
    mRing = New<ModuleFireArcMesh>(*viewport, std::move(atlas));
    mRing->SetActive(false);
    viewport->Add(GfxBatchKind::Mesh, "range", mRing);
}

void ModuleRange::Dispose() {
    GfxViewport* viewport = mRing ? Gfx::Inst().GetViewport(LAYER) : nullptr;
    if (viewport) viewport->Remove(*mRing);
    SafeDispose(mRing);
    Disposable::Dispose();
}

void ModuleRange::Update(
    const ModuleFireArcMesh::Ranges& range, const Vector2& gridSize, const Vector2& middle, const IsoCartXForms& iso) {
    if (!mRing) return;
    if (mRing->Active() != (range.Max > 0)) mRing->SetActive(range.Max > 0);
    if (range.Max <= 0) return;
    mRing->SetPosition(middle);
    if (range == mRange && gridSize == mGridSize) return;
    mRange = range;
    mGridSize = gridSize;
    auto footprint = ModuleFootprint::MODULE_SIZE_2x2;
    if (gridSize.x > gridSize.y) footprint = ModuleFootprint::MODULE_SIZE_2x1;
    if (gridSize.x < gridSize.y) footprint = ModuleFootprint::MODULE_SIZE_1x2;
    mRing->Generate(*mLook, footprint, range, iso);
}

}  // namespace qd
