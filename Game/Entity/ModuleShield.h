#pragma once
#include "Game/Visual/ShieldMesh.h"

namespace qd {

class IModuleController;
class ModuleParams;

// The energy shield over a building. Its look is that of the first shield that is fitted to the building.
class ModuleShield {
public:
    // Call this once a frame. `ground` is the building's rectangle on the display. If `isUp` is false, the shield fades
    // out.
    void Update(const IModuleController& module, const ModuleParams* look, const Rect& ground, bool isUp);
    void Hide();
private:
    static std::string TypeOf(const IModuleController& module);  // empty for a building without a shield
    std::string mType;
    Ref<ShieldMesh::Instance> mInstance;  // null if the game has no shield of this type
    float mStrength = 0;                  // from 0 to 1
};

}  // namespace qd
