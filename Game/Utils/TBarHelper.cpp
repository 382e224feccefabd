#include "Game/Utils/TBarHelper.h"
#include "Game/Utils/GameContextUtils.h"
#include "Platform/Base/Text.h"

namespace qd {

TBarHelper::CATEGORY_FILTERS TBarHelper::TabGroupFromSlotType(std::string_view slotTypes) {
    for (const std::string_view type : Split(slotTypes, ',')) {
        if (type == HIDDEN_WEAPON_SLOT) return None;
        const std::string group = type.empty()
            ? ""
            : TextAt(Context::Root(), "objects." + std::string(type) + ".shipFactoryTabGroup");
        for (int i = None; i <= ModuleSkin; ++i)
            if (const auto filter = static_cast<CATEGORY_FILTERS>(i);
                !group.empty() && EqualIgnoringCase(group, EnumName(filter)))
                return filter;
    }
    return Weapons;
}

TBarHelper::CATEGORY_FILTERS TBarHelper::DetermineTabGroup(const Context& definition) {
    const std::string slots = TextAt(definition, "equipSlotRestriction");
    return slots.empty() ? None : TabGroupFromSlotType(slots);
}

}  // namespace qd
