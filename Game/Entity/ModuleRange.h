#pragma once
#include "Game/Visual/ModuleFireArcMesh.h"

namespace qd {

// The ring that shows how far a building's weapons reach. `Module::IsRangeSeen` says when it is shown.
class ModuleRange : public Disposable {
public:
    explicit ModuleRange(std::string_view look);
    void Dispose() override;
    // Call this once a frame. Hides the ring when `range.Max` is 0.
    void Update(const ModuleFireArcMesh::Ranges& range, const Vector2& gridSize, const Vector2& middle,
        const IsoCartXForms& iso);
private:
    void OnAtlasLoaded(Ref<GfxTextureAtlas> atlas);
    const ModuleFireArcParams* const mLook;
    Ref<ModuleFireArcMesh> mRing;  // null until the ring's picture is loaded
    // the range and the size of the building for which `mRing` was made
    ModuleFireArcMesh::Ranges mRange;
    Vector2 mGridSize{0};
};

}  // namespace qd
