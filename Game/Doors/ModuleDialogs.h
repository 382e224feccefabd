#pragma once
#include "Game/Doors/Popups.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Lists the buildings that can be built.
struct ConstructInitData : DialogInitProperties {
    explicit ConstructInitData(std::string_view moduleType = {}) : ModuleType(moduleType) {}
    const std::string ModuleType;
};

// Shows what the next level of a building costs and needs.
struct UpgradeModuleInitData : DialogInitProperties {
    explicit UpgradeModuleInitData(std::string_view moduleId) : ModuleId(moduleId) {}
    const std::string ModuleId;
};

// Asks whether to recycle a building, and says what that brings.
struct RecycleModuleInitData : DialogInitProperties {
    explicit RecycleModuleInitData(std::string_view moduleId) : ModuleId(moduleId) {}
    const std::string ModuleId;
};
// Asks whether to cancel a building's work, and shows what the player gets back.
struct CancelProcessInitData : PopupMessageInitData {
    CancelProcessInitData(PopupMessage message, std::string_view moduleId, std::string_view work)
        : PopupMessageInitData(std::move(message), ""), ModuleId(moduleId), Work(work) {}
    const std::string ModuleId;
    const std::string Work;  // which work to cancel, such as "upgrade", since the building may also be under repair
};
// Lets the player choose the parts of a building. `designId` is the id of an `EditModuleController`, which holds the
// design until it is saved.
struct ManageModuleInitData : DialogInitProperties {
    explicit ManageModuleInitData(std::string_view designId) : DesignId(designId) {}
    const std::string DesignId;
};

// Lists what a lab can research. Without a `labId`, the lab for `researchType` opens; if the player doesn't have it,
// they are shown how to build it.
struct ResearchDialogInitData : DialogInitProperties {
    explicit ResearchDialogInitData(std::string_view labId, std::string_view researchType = {})
        : LabId(labId), ResearchType(researchType) {}
    std::string LabId;
    const std::string ResearchType;  // if set, the list shows only this research at first: "RES_GunB"
};

// The pages of the workshop. `DONT_CARE` opens the page that the player saw last.
enum class OPEN_TO_TAB { DONT_CARE = -1, CRAFTING, INVENTORY, FUSION, MATERIALS, TIME_TOKENS };
// The workshop. A player who doesn't have one is shown how to build it.
struct CraftingInitData : DialogInitProperties {
    explicit CraftingInitData(OPEN_TO_TAB section = OPEN_TO_TAB::DONT_CARE, std::string_view recipe = {})
        : Section(section), Recipe(recipe) {}
    const OPEN_TO_TAB Section;
    std::string Recipe;  // the id of the only recipe that is shown, or several ids: "RECIPE_A;RECIPE_B"
    std::vector<std::string> OtherRecipes;  // other recipes for the same item, of which the best one is shown
    std::string Item;                       // the path of the item that is selected: "/instances.base.12"
};

// Lists items that shorten the work of an object in the base. `building` is its path, "/instances.base.12".
struct TimeTokensUsageDialogInitData : DialogInitProperties {
    explicit TimeTokensUsageDialogInitData(std::string_view building, std::string_view targetTimeToken = {});
    const std::string BuildingContextPath, TargetTimeToken;  // `TargetTimeToken` is selected at first; may be empty
};

}  // namespace qd
