// Dialogs that show ships and buildings in other colours.
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// Shows a skin on every hull that can wear it.
struct SkinPreviewInitData : DialogInitProperties {
    explicit SkinPreviewInitData(std::string_view skinPath) : SkinPath(skinPath) {}
    const std::string SkinPath;  // "/objects.SKN_REB_HUL_RED_01"
};

// Shows all skins of one hull or building. The player may choose one to wear.
struct SkinPreviewSFInitData : DialogInitProperties {
    SkinPreviewSFInitData(
        std::string_view itemPath, std::string_view fittedSkin, Ref<CallWith<std::string_view>> onWear)
        : ItemPath(itemPath), FittedSkin(fittedSkin), OnWear(std::move(onWear)) {}
    const std::string ItemPath, FittedSkin;        // "/objects.HullA"; the skin's type, or empty
    const Ref<CallWith<std::string_view>> OnWear;  // gets the type of the skin that the player has chosen
    std::vector<std::string> Spare;  // types of skins that were taken off meanwhile, and can be worn again
};

}  // namespace qd
