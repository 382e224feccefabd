// What views open of a building.
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// What its next level costs and needs.
struct UpgradeModuleInitData : DialogInitProperties {
    explicit UpgradeModuleInitData(std::string_view moduleId) : ModuleId(moduleId) {}
    const std::string ModuleId;
};

}  // namespace qd
