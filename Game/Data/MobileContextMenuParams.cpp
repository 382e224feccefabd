/*
 * Looks up what a building's menu shows in `BaseData`, where names and states may be lists with
 * blanks between the words. The results point into that data, so they are valid only while it
 * stays unchanged.
 */
#include "Game/Data/MobileContextMenuParams.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(MobileContextMenuParams::UpdateStates)
DESCRIBE_RECORD(MobileContextMenuParams::DynamicButton)
DESCRIBE_RECORD(MobileContextMenuParams::InfoStruct)
DESCRIBE_RECORD(MobileContextMenuParams::ProcessStruct)
DESCRIBE_RECORD(MobileContextMenuParams::ModuleStateStruct)
DESCRIBE_RECORD(MobileContextMenuParams::ModuleContextStruct)
DESCRIBE_RECORD(MobileContextMenuParams::DisabledStateStruct)
DESCRIBE_RECORD(MobileContextMenuParams::ButtonStateStruct)
DESCRIBE(MobileContextMenuParams)

static bool Names(std::string_view list, std::string_view name) {
    // Compares whole words, so "Dock" doesn't match the list "DockYard Wall".
    const auto names = Split(list, ' ');
    return std::ranges::find(names, name) != std::end(names);
}

const MobileContextMenuParams::ModuleStateStruct* MobileContextMenuParams::GetDataForState(
    std::string_view moduleTag, std::string_view state) const {
    for (const ModuleContextStruct& entry : BaseData) {
        if (!Names(entry.Name, moduleTag)) continue;
        const auto found = std::ranges::find_if(
            entry.States, [&](const ModuleStateStruct& each) { return Names(each.State, state); });
        // If an entry fits the tag but lacks the state, the search goes on, so several entries can
        // share out the states of one building.
        if (found != entry.States.end()) return &*found;
    }
    return nullptr;
}

MobileContextMenuParams::TitleDetails MobileContextMenuParams::GetTitleDetails(std::string_view moduleTag) const {
    const auto found = std::ranges::find_if(
        BaseData, [&](const ModuleContextStruct& entry) { return Names(entry.Name, moduleTag); });
    // Unlike the search by state, only the first entry with this tag counts here. Without one,
    // generic placeholders are used.
    if (found == BaseData.end()) return {"[type.name]", "[type.level:LE=]"};
    return {found->Title, found->Level};
}

}  // namespace qd
