#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// All blueprints of the game, by what they make.
struct BlueprintsInitData : DialogInitProperties {
    explicit BlueprintsInitData(std::string_view blueprint = {}) : TargetBlueprintContextPath(blueprint) {}
    std::string TargetBlueprintContextPath;             // chosen first: "objects.BLU_X"
    int TargetTab = 0;                                  // from 1 on; else the one that the player saw last
    bool CanLoadDialog() override;                      // not while the base is attacked
};

}  // namespace qd
