#pragma once
#include "Game/Visual/ShieldMesh.h"

namespace qd {

class IModuleController;
class ModuleParams;

// The energy shield over a building: that of the first shield fitted to it.
class ModuleShield {
public:
    // Once a frame. `ground` is the building's, as it is seen. One that isn't up any more fades.
    void Update(const IModuleController& module, const ModuleParams* look, const Rect& ground, bool isUp);
    void Hide();
private:
    static std::string TypeOf(const IModuleController& module);  // empty when it has none
    std::string mType;                                           // that was asked for
    Ref<ShieldMesh::Instance> mInstance;                         // null: nobody knows that type
    float mStrength = 0;                                         // from 0 to 1
};

}  // namespace qd
