#pragma once
#include "Lib/Core/Utils/FireArc.h"
#include "Lib/Engine/GameData/Context.h"
#include <span>

namespace qd {

// A slot of a hull or module, and what stands in it.
struct FittedSlot {
    std::string Id, Type;    // "LB_01", "LB"
    std::string Item = {};   // "GunA"; empty: nothing
    bool IsInside = false;   // shown on the other side of the hull
    bool IsSpare = false;    // the item comes from the player's stock, and is used up
    bool IsTooMany = false;  // the player can't have that many
};

// What fits where, and what helps whom. Plain functions over the definitions.
namespace SlotRules {

// Of a hull's or module's definition. A hull with few slots has only one side; else weapons stand outside, and the rest
// inside.
std::vector<FittedSlot> SlotsOf(const Context& definition);
bool Takes(const FittedSlot& slot, const Context& item);
// The arcs into which a weapon in this slot can fire, with the range of the fitted one, or 0 while the slot is empty.
// Slots for other items have none.
std::vector<FireArc::Weapon> ArcsOf(const Context& hull, const FittedSlot& slot);
// The index of the slot that an item would go to: the first free one that takes it, else the last taken one; -1 for
// none.
int FindFor(std::span<const FittedSlot> slots, const Context& item);
// The index of the slot that is selected at first: free ones come first, then weapons, hangars, armour and so on.
int FindFirst(std::span<const FittedSlot> slots, bool isInside);

// Special items boost weapons of a category; both slots show it.
enum class Boost { DISABLED, NORMAL, CATEGORY_TYPE_ONLY };
Boost BoostOf(std::span<const FittedSlot> slots, size_t index);

}  // namespace SlotRules
}  // namespace qd
