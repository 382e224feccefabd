#pragma once
#include "Game/Visual/ShieldMesh.h"

namespace qd {

class IModuleController;
class ModuleParams;

// The energy shield over a building: that of the first shield fitted to it.
class ModuleShield {
public:
    // Once a frame. `ground` is the building's, as it is seen.
    void Update(const IModuleController& module, const ModuleParams* look, const Rect& ground);
    void Hide() { SafeDispose(mInstance); }
private:
    static std::string TypeOf(const IModuleController& module);  // empty when it has none
    Ref<ShieldMesh::Instance> mInstance;
};

}  // namespace qd
