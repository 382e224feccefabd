#pragma once
#include "Platform/Base/Disposable.h"
#include <string_view>

namespace qd {

class CommonView;

enum class SceneViewMode { COMBAT, COMBAT_BASE, BASE, SECTOR };

// One of the game's own views, without a server. The components of a scene create the objects that the view shows.
class SceneStage : public Disposable {
public:
    // Sectors count from 0. Each has its own light.
    static Ref<SceneStage> Make(SceneViewMode mode, int sectorIndex);
    virtual CommonView& View() const = 0;
    virtual void HandleLines(std::string_view /*lines*/) {}
    virtual void Update(float dt) = 0;  // call it before the view is updated
};

}  // namespace qd
