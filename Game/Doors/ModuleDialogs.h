// What views open of a building.
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// What its next level costs and needs.
struct UpgradeModuleInitData : DialogInitProperties {
    explicit UpgradeModuleInitData(std::string_view moduleId) : ModuleId(moduleId) {}
    const std::string ModuleId;
};

// The parts of a building are chosen for an unsaved design, an `EditModuleController`.
struct ManageModuleInitData : DialogInitProperties {
    explicit ManageModuleInitData(std::string_view designId) : DesignId(designId) {}
    const std::string DesignId;
};

}  // namespace qd
