#pragma once
#include "Game/Visual/ModuleFireArcMesh.h"

namespace qd {

// The ring that shows how far a building's weapons reach, while it is chosen or held.
class ModuleRange : public Disposable {
public:
    explicit ModuleRange(std::string_view look);
    void Dispose() override;
    // Once a frame. Hides the ring when `range.Max` is 0.
    void Update(const ModuleFireArcMesh::Ranges& range, const Vector2& gridSize, const Vector2& middle,
        const IsoCartXForms& iso);
private:
    void OnAtlasLoaded(Ref<GfxTextureAtlas> atlas);
    const ModuleFireArcParams* const mLook;
    Ref<ModuleFireArcMesh> mRing;      // null until its picture is loaded
    ModuleFireArcMesh::Ranges mRange;  // this and the next one: what `mRing` was made for
    Vector2 mGridSize{0};
};

}  // namespace qd
