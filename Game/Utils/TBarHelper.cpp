/*
 * Finds an item's group by looking up its slot types in the data tree and matching the group's
 * name, in any case, to an enum value.
 */
#include "Game/Utils/TBarHelper.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Text.h"

namespace qd {

TBarHelper::CATEGORY_FILTERS TBarHelper::TabGroupFromSlotType(std::string_view slotTypes) {
    for (const std::string_view type : Split(slotTypes, ',')) {
        // Types after this one no longer count, but an earlier type with a group wins.
        if (type == HIDDEN_WEAPON_SLOT) return None;
        const std::string group = type.empty()
            ? ""
            : Context::Root().GetValueOrElse("objects." + std::string(type) + ".shipFactoryTabGroup", "");
        // Values added after `ModuleSkin` are only found if this bound moves too.
        for (int i = None; i <= ModuleSkin; ++i)
            if (const auto filter = static_cast<CATEGORY_FILTERS>(i);
                !group.empty() && EqualIgnoringCase(group, EnumName(filter)))
                return filter;
    }
    return Weapons;
}

TBarHelper::CATEGORY_FILTERS TBarHelper::DetermineTabGroup(const Context& definition) {
    const std::string slots = definition.GetValueOrElse("equipSlotRestriction", "");
    // Without this check, items without slots would land in `Weapons`.
    return slots.empty() ? None : TabGroupFromSlotType(slots);
}

}  // namespace qd
