// What views open of a building.
#pragma once
#include "Game/Doors/Popups.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// What its next level costs and needs.
struct UpgradeModuleInitData : DialogInitProperties {
    explicit UpgradeModuleInitData(std::string_view moduleId) : ModuleId(moduleId) {}
    const std::string ModuleId;
};

// Whether it may go, and what that brings.
struct RecycleModuleInitData : DialogInitProperties {
    explicit RecycleModuleInitData(std::string_view moduleId) : ModuleId(moduleId) {}
    const std::string ModuleId;
};
// Whether what it does may end, and what comes back.
struct CancelProcessInitData : PopupMessageInitData {
    CancelProcessInitData(PopupMessage message, std::string_view moduleId) : PopupMessageInitData(std::move(message), ""), ModuleId(moduleId) {}
    const std::string ModuleId;
};
// The parts of a building are chosen for an unsaved design, an `EditModuleController`.
struct ManageModuleInitData : DialogInitProperties {
    explicit ManageModuleInitData(std::string_view designId) : DesignId(designId) {}
    const std::string DesignId;
};

}  // namespace qd
