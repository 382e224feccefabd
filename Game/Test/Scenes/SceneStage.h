#pragma once
#include "Platform/Base/Disposable.h"
#include <string_view>

namespace qd {

class CommonView;

enum class SceneViewMode { COMBAT, COMBAT_BASE, BASE, SECTOR };

// One of the game's own views without a server: a scope that is told what the components of a scene say, and the view
// that shows it.
class SceneStage : public Disposable {
public:
    static Ref<SceneStage> Make(SceneViewMode mode, int sectorIndex);  // each sector has its light, from 0 on
    virtual CommonView& View() const = 0;
    virtual void Tell(std::string_view /*lines*/) {}  // as the server of a base or map does
    virtual void Update(float dt) = 0;                // before its view's
};

}  // namespace qd
