#pragma once
#include "Platform/Base/Disposable.h"
#include <string_view>

namespace qd {

class CommonView;

enum class SceneViewMode { COMBAT, COMBAT_BASE, BASE, SECTOR };

// One of the game's own views, without a server: the components of a scene say what is there, and the view shows it.
class SceneStage : public Disposable {
public:
    // sectors count from 0, and each has a light of its own
    static Ref<SceneStage> Make(SceneViewMode mode, int sectorIndex);
    virtual CommonView& View() const = 0;
    virtual void Tell(std::string_view /*lines*/) {}  // passes on lines as if the server of a base or map had sent them
    virtual void Update(float dt) = 0;                // to be called before the view is updated
};

}  // namespace qd
