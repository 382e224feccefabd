#include "Game/Views/Battle/StationGround.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Views/Base/BaseGround.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Engine/Graphics/AtlasLoader.h"
#include <set>

namespace qd {

static constexpr GroundPicture BLOCK{"deck_0", 64};

StationGround::StationGround(CombatView& view) : mView(view) {
    AtlasLoader::Load(BLOCK.Name, GfxTextureAtlas::LoadedCall::Make<&StationGround::Show>(this));
}

void StationGround::Dispose() {
    for (const Ref<GfxDisplay>& block : std::exchange(mBlocks, {}))
        if (block) block->Dispose();
    Disposable::Dispose();
}

void StationGround::Show(Ref<GfxTextureAtlas> atlas) {
    static constexpr Color32 DARK(120, 124, 144);
    constexpr float CELLS = 4;                 // the sides of the ground's square blocks, in cells
    std::set<std::pair<float, float>> places;  // sorted, so that blocks in the back are drawn first
    for (const Ref<CombatModuleController>& module : mView.BattleController().Modules()) {
        if (module->IsField()) continue;
        const Vector2 first = glm::floor(module->GridPos() / CELLS),
                      last = glm::floor((module->GridPos() + module->GridSize() - 1.f) / CELLS);
        for (float y = first.y; y <= last.y; ++y)
            for (float x = first.x; x <= last.x; ++x) places.emplace(y - x, x);
    }
    for (const auto& [depth, x] : places) {
        const Ref<GfxDisplay> block = LayOnGround(mView.Iso(), atlas, BLOCK, Vector2(x, depth + x) * CELLS);
        if (!block) continue;
        block->SetColor(DARK);
        mBlocks.push_back(block);
    }
}

}  // namespace qd
