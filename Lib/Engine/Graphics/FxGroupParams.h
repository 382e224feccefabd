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
constexpr bool Meet(GroupIndexType a, GroupIndexType b) { return static_cast<int>(a) & static_cast<int>(b); }
bool ReadValue(GroupIndexType& field, const Json& json, Reading& reading);  // a name or a list of names

// Effects at several slots of a visual, which begin and end together.
struct FxGroupParams {
    DESCRIBED_RECORD(FxGroupParams)
    struct Item {
        DESCRIBED_RECORD(Item)
        FIELD(std::string, Fx);
        FIELD(std::string, Skin);  // a skin, or several with commas between them; empty: all skins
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

// The groups of one visual: its own, and those of templates with `FxGroupsBehaviourParams`.
struct FxGroupsParams {
    DESCRIBED_RECORD(FxGroupsParams)
    FIELD(std::vector<FxGroupParams>, FxGroups);
    FIELD(std::vector<TemplateRef>, ExternalFxGroups);
    DESCRIBED_END

    std::vector<FxGroupParams> GroupList() const;  // copies of all
    // Adds the groups of templates to the list of a visual, such as those of a ship's equipment.
    static void AddExternal(std::vector<FxGroupParams>& list, const std::vector<TemplateRef>& external);
};

// Gives a template groups of effects that visuals can use.
class FxGroupsBehaviourParams : public ZelBehaviour {
    DESCRIBED(FxGroupsBehaviourParams, ZelBehaviour)
public:
    FIELD(FxGroupsParams, FxGroups);
    DESCRIBED_END
};

}  // namespace qd
