#pragma once
#include "Game/Visual/ShieldMesh.h"

namespace qd {

class IModuleController;
class ModuleParams;

// The energy shield over a building: that of the first shield fitted to it.
class ModuleShield {
public:
    // Once a frame. `ground` is the building's rectangle on the display. A shield that is no longer up fades out.
    void Update(const IModuleController& module, const ModuleParams* look, const Rect& ground, bool isUp);
    void Hide();
private:
    static std::string TypeOf(const IModuleController& module);  // empty when it has none
    std::string mType;                                           // of the shield that `mInstance` shows
    Ref<ShieldMesh::Instance> mInstance;                         // null when content has no such type
    float mStrength = 0;                                         // from 0 to 1
};

}  // namespace qd
