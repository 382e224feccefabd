// Dialogs that show ships and buildings in other colours.
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// Shows a skin on each hull that it fits.
struct SkinPreviewInitData : DialogInitProperties {
    explicit SkinPreviewInitData(std::string_view skinPath) : SkinPath(skinPath) {}
    const std::string SkinPath;  // such as "/objects.SKN_REB_HUL_RED_01"
};

// Shows all skins of a hull or building, from which the player may choose one.
struct SkinPickerInitData : DialogInitProperties {
    SkinPickerInitData(std::string_view itemPath, std::string_view fittedSkin, Ref<CallWith<std::string_view>> onWear)
        : ItemPath(itemPath), FittedSkin(fittedSkin), OnWear(std::move(onWear)) {}
    // the path of the hull or building, such as "/objects.HullA", and the type of its present skin, which may be empty
    const std::string ItemPath, FittedSkin;
    const Ref<CallWith<std::string_view>> OnWear;  // gets the type of the skin that the player has chosen
    std::vector<std::string> Spare;  // types of skins that the player has taken off in this dialog, and can use again
};

}  // namespace qd
