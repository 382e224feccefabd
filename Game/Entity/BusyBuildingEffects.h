#pragma once
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Platform/Math/Vector.h"
#include <string>

namespace qd {

class Context;
class ModuleStatusFxParams;

// Shows up to two effects on a building that is busy, for example with research. The first effect follows the progress
// of the work.
class BusyBuildingEffects {
public:
    // Call this once a frame. `progress` is from 0 to 1.
    void Show(const ModuleStatusFxParams& params, const Context& building, float progress, const Vector2& place);
    void End();
private:
    struct Effect {
        std::string Name;
        FxHandle Fx;
    };
    static void Change(Effect& effect, std::string_view name, int flags, const Vector2& place);
    Effect mProgress, mBeside;
    float mSeconds = 0;
};

}  // namespace qd
