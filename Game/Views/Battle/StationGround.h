#pragma once
#include "Lib/Engine/Graphics/GfxDisplay.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class CombatView;
class GfxTextureAtlas;

// The dark ground below the buildings of a station that is attacked in space.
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
