/*
 * Reads groups of effects from template files and joins them into one list. GroupList copies an
 * entity's own groups, then AddExternal follows the references depth first, so the groups of a
 * file come before those it refers to. IsFor tells whether an effect of a group suits a skin.
 */
#include "Lib/Engine/Graphics/FxGroupParams.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(FxGroupParams::Item)
DESCRIBE_RECORD(FxGroupParams)
DESCRIBE_RECORD(FxGroupsParams)
DESCRIBE(FxGroupsBehaviourParams)

bool ReadValue(GroupIndexType& field, const Json& json, Reading& reading) {
    // The explicit template argument selects the general reader; a plain call would come back to
    // this function without end.
    if (!json.is_array()) return ReadValue<GroupIndexType>(field, json, reading);
    std::vector<GroupIndexType> kinds;
    const bool isGood = ReadValue(kinds, json, reading);
    field = GroupIndexType::None;
    // Exhaust and Selection, for example, give 1 | 4 = 5.
    for (GroupIndexType kind : kinds) field = field | kind;
    return isGood;
}

bool FxGroupParams::Item::IsFor(std::string_view skin) const {
    // "red, blue" matches "blue". An empty skin only matches items without one, never a gap
    // between commas.
    return Skin.empty() || Skin == skin
        || (!skin.empty()
            && std::ranges::any_of(Split(Skin, ','), [skin](std::string_view name) { return Trimmed(name) == skin; }));
}

// Adds the groups of these template files, and those of the files to which they refer. `inside` contains the files that
// are being read at the moment, since files that refer to each other would otherwise cause an endless loop.
static void AddGroupsOf(
    std::vector<FxGroupParams>& list, const std::vector<TemplateRef>& external, std::vector<const void*>& inside) {
    static constexpr Logger log = Log::GetLoggerForClass<FxGroupsParams>();
    for (const TemplateRef& reference : external) {
        const Template* found = reference.Get();
        const auto* carrier = found ? found->Root().Get<FxGroupsBehaviourParams>() : nullptr;
        if (!carrier) continue;
        // Only files on the current path count as a loop. A file reached by two separate ways is
        // allowed and adds its groups twice.
        if (std::ranges::find(inside, carrier) != inside.end()) {
            log.Error("Effect groups lead back to themselves: ", found->Root().Name());
            continue;
        }
        const FxGroupsParams& groups = carrier->FxGroups;
        list.insert(list.end(), groups.FxGroups.begin(), groups.FxGroups.end());
        inside.push_back(carrier);
        AddGroupsOf(list, groups.ExternalFxGroups, inside);
        inside.pop_back();
    }
}

void FxGroupsParams::AddExternal(std::vector<FxGroupParams>& list, const std::vector<TemplateRef>& external) {
    std::vector<const void*> inside;
    AddGroupsOf(list, external, inside);
}

std::vector<FxGroupParams> FxGroupsParams::GroupList() const {
    std::vector<FxGroupParams> list = FxGroups;
    AddExternal(list, ExternalFxGroups);
    return list;
}

}  // namespace qd
