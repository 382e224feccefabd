#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Math/Vector.h"
#include "Platform/Templates/Template.h"

namespace qd {

enum class GroupIndexType {
    None = 0,
    Exhaust = 1,
    Radar = 2,
    Selection = 4,
    AnimActiveState = 8,
    Group05 = 16,
    Group06 = 32
};
constexpr GroupIndexType operator|(GroupIndexType a, GroupIndexType b) {
    return static_cast<GroupIndexType>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr bool HaveCommonGroup(GroupIndexType a, GroupIndexType b) { return static_cast<int>(a) & static_cast<int>(b); }
bool ReadValue(GroupIndexType& field, const Json& json, Reading& reading);  // accepts a name or a list of names

// Several visual effects on one entity, which begin and end together.
struct FxGroupParams {
    DESCRIBED_RECORD(FxGroupParams)
    struct Item {
        DESCRIBED_RECORD(Item)
        FIELD(std::string, Fx);
        // Only shown with this skin. Several skins are separated by commas; if empty, all skins match.
        FIELD(std::string, Skin);
        FIELD(std::string, Slot);
        FIELD(Vector3, Offset);  // relative to the slot
        FIELD(bool, Is3D) = false;
        DESCRIBED_END
        bool IsFor(std::string_view skin) const;
    };
    FIELD(std::string, Name);
    FIELD(GroupIndexType, GroupIndex) = GroupIndexType::None;
    FIELD(std::vector<Item>, Items);
    DESCRIBED_END
};

// All groups of effects for one entity: its own, and those in other template files.
struct FxGroupsParams {
    DESCRIBED_RECORD(FxGroupsParams)
    FIELD(std::vector<FxGroupParams>, FxGroups);
    FIELD(std::vector<TemplateRef>, ExternalFxGroups);
    DESCRIBED_END

    std::vector<FxGroupParams> GroupList() const;
    // Appends the groups in other template files to `list`.
    static void AddExternal(std::vector<FxGroupParams>& list, const std::vector<TemplateRef>& external);
};

// Lets a template file contain groups of effects that other files can use.
class FxGroupsBehaviourParams : public ZelBehaviour {
    DESCRIBED(FxGroupsBehaviourParams, ZelBehaviour)
public:
    FIELD(FxGroupsParams, FxGroups);
    DESCRIBED_END
};

}  // namespace qd
