#pragma once
#include "Lib/Engine/Graphics/GfxDisplay.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class CombatView;
class GfxTextureAtlas;

// The ground below a station that is attacked in space: dark blocks under all of its buildings.
class StationGround : public Disposable {
public:
    explicit StationGround(CombatView& view);
    void Dispose() override;
private:
    void Show(Ref<GfxTextureAtlas> atlas);
    CombatView& mView;
    std::vector<Ref<GfxDisplay>> mBlocks;
};

}  // namespace qd
