#pragma once
#include "Lib/Core/Utils/FireArc.h"
#include "Lib/Engine/GameData/Context.h"
#include <span>

namespace qd {

// A slot of a hull or module, and the item in it.
struct FittedSlot {
    std::string Id, Type;    // the slot and its type, such as "LB_01" and "LB"
    std::string Item = {};   // the type of the item, such as "GunA"; empty: the slot is free
    bool IsInside = false;   // whether the slot is shown on the second page, with the inside of the hull
    bool IsSpare = false;    // whether the item comes from the player's stock, and is used up
    bool IsTooMany = false;  // whether the player doesn't have enough of this item
};

// Rules about which items fit into which slots, and which items boost others. The functions only read the definitions.
namespace SlotRules {

// The slots of a hull or module. Unless all slots fit on one page, weapons are outside, and all other items inside.
std::vector<FittedSlot> SlotsOf(const Context& definition);
bool Takes(const FittedSlot& slot, const Context& item);
// The arcs into which a weapon in this slot can fire, with the range of the weapon, or a range of 0 if the slot is
// free. Slots for other items have no arcs.
std::vector<FireArc::Weapon> ArcsOf(const Context& hull, const FittedSlot& slot);
// The index of the slot that the item would be put into: the first free slot that it fits, else the last occupied one.
// -1 if it fits none.
int FindFor(std::span<const FittedSlot> slots, const Context& item);
// The index of the slot that is selected at first. Free slots come first, then weapons, hangars, armour and the other
// kinds.
int FindFirst(std::span<const FittedSlot> slots, bool isInside);

// Whether a special item boosts a weapon. Dialogs show this at the slots of both. `NORMAL`: the item boosts the
// weapon's kind of damage. `CATEGORY_TYPE_ONLY`: the item boosts all weapons that fire in the same way, such as all
// beams.
enum class Boost { DISABLED, NORMAL, CATEGORY_TYPE_ONLY };
Boost BoostOf(std::span<const FittedSlot> slots, size_t index);

}  // namespace SlotRules
}  // namespace qd
