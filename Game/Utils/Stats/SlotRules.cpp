#include "Game/Utils/Stats/SlotRules.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/TBarHelper.h"
#include "Platform/Base/Text.h"

namespace qd::SlotRules {
namespace {

constexpr size_t MOST_ON_ONE_SIDE = 8;

bool IsWeaponSlot(std::string_view type) {
    const Context* slot = DefinitionOf(type);
    return slot && slot->GetValueOrElse("isWeaponSlot", 0) == 1;
}

bool IsSpecialSlot(std::string_view type) { return type == "SP" || type == "PS"; }

// ---- Boosts ----

struct BoostCriteria {
    std::string Category, Type, Weapon;
};

std::vector<BoostCriteria> BoostsOf(const FittedSlot& slot) {
    std::vector<BoostCriteria> criteria;
    const Context* item = DefinitionOf(slot.Item);
    if (!item || item->GetValueOrElse("activeAbility_numCharges", 0) > 0) return criteria;
    const auto listOf = [&](std::string_view key) {
        const std::string text = item->GetValueOrElse(key, "");
        std::vector<std::string> list;
        for (const std::string_view part : Split(text, ','))
            if (!part.empty()) list.emplace_back(part);
        if (list.empty()) list.emplace_back();
        return list;
    };
    const std::string weapon = item->GetValueOrElse("weaponType", "NoWeaponType");
    for (const std::string& category : listOf("boostCategory"))
        for (const std::string& type : listOf("boostCategoryType")) criteria.push_back({category, type, weapon});
    return criteria;
}

bool IsSame(const std::string& a, const std::string& b) { return !a.empty() && a == b; }

// Whether the special item boosts this kind of weapon. The item names either the weapon's category or the weapon's
// type.
bool NamesWeapon(const BoostCriteria& special, const BoostCriteria& weapon, bool isAskedByWeapon) {
    if (special.Category.empty() || weapon.Category.empty()) return false;
    return special.Category == weapon.Category
        || (isAskedByWeapon ? special.Category.find(weapon.Weapon) : weapon.Weapon.find(special.Category))
        != std::string::npos;
}

Boost CompareBoost(const BoostCriteria& special, const BoostCriteria& weapon, bool isAskedByWeapon) {
    // if a special item has a category and a type, it only boosts weapons that have both
    const bool isWhole = !special.Category.empty() && !special.Type.empty();
    const bool isNamed = NamesWeapon(special, weapon, isAskedByWeapon), isOfType = IsSame(special.Type, weapon.Type);
    if (isWhole) return isNamed && isOfType ? Boost::NORMAL : Boost::DISABLED;
    if (isNamed) return Boost::NORMAL;
    return isOfType ? Boost::CATEGORY_TYPE_ONLY : Boost::DISABLED;
}

int PriorityOf(std::string_view slotType) {
    using enum TBarHelper::CATEGORY_FILTERS;
    static constexpr TBarHelper::CATEGORY_FILTERS ORDER[] = {
        Weapons, Hanger, Armor, Shields, Special, Resistance, Mega, Skin};
    return static_cast<int>(std::ranges::find(ORDER, TBarHelper::TabGroupFromSlotType(slotType)) - std::begin(ORDER));
}

}  // namespace

std::vector<FittedSlot> SlotsOf(const Context& definition) {
    std::vector<FittedSlot> slots;
    const std::string list = definition.GetValueOrElse("slots", "");
    for (const std::string_view id : Split(list, ','))
        if (const std::string_view type = id.substr(0, id.find('_'));
            !type.empty() && type != TBarHelper::HIDDEN_WEAPON_SLOT)
            slots.push_back({std::string(id), std::string(type)});
    if (slots.size() > MOST_ON_ONE_SIDE)
        for (FittedSlot& slot : slots) slot.IsInside = !IsWeaponSlot(slot.Type);
    return slots;
}

bool Takes(const FittedSlot& slot, const Context& item) {
    const std::string types = item.GetValueOrElse("equipSlotRestriction", "");
    return std::ranges::any_of(Split(types, ','), [&](std::string_view type) { return type == slot.Type; });
}

std::vector<FireArc::Weapon> ArcsOf(const Context& hull, const FittedSlot& slot) {
    std::vector<FireArc::Weapon> arcs;
    if (!IsWeaponSlot(slot.Type)) return arcs;
    std::string turretName = slot.Id;
    // The first part of a slot's id names its turret, but a hull can replace it: with "LB_01:HB", the slot LB_01 has
    // the turret HB.
    const std::string overrides = hull.GetValueOrElse("weaponSlotOverrides", "");
    for (const std::string_view entry : Split(overrides, ',')) {
        const size_t colon = entry.find(':');
        if (colon == entry.npos || !slot.Id.starts_with(entry.substr(0, colon))) continue;
        turretName.replace(0, colon, entry.substr(colon + 1));
        break;
    }
    const Context* turret = DefinitionOf(std::string_view(turretName).substr(0, turretName.find('_')));
    if (!turret || turret->GetValueOrElse("tag", "") != "TurretInfo") return arcs;
    const Context* weapon = DefinitionOf(slot.Item);
    const auto range = [&](std::string_view key) { return weapon ? weapon->GetValueOrElse(key, 0.f) : 0; };
    constexpr int MOST = 3;  // the highest number of arcs in a definition
    for (int i = 1; i <= std::min(turret->GetValueOrElse("numArcs", 1), MOST); ++i) {
        const std::string number = i == 1 ? "" : std::to_string(i);
        arcs.push_back({std::clamp(turret->GetValueOrElse("arc" + number, 360.f), 0.f, 360.f),
            turret->GetValueOrElse("direction" + number, 0.f), range("rangeMin"), range("rangeMax")});
    }
    return arcs;
}

int FindFor(std::span<const FittedSlot> slots, const Context& item) {
    int found = -1;
    for (size_t i = 0; i < slots.size(); ++i) {
        if (!Takes(slots[i], item)) continue;
        found = static_cast<int>(i);
        if (slots[i].Item.empty()) return found;
    }
    return found;
}

int FindFirst(std::span<const FittedSlot> slots, bool isInside) {
    int best = -1;
    for (size_t i = 0; i < slots.size(); ++i) {
        if (slots[i].IsInside != isInside) continue;
        const auto rank = [&](size_t index) {
            return std::pair(!slots[index].Item.empty(), PriorityOf(slots[index].Type));
        };
        if (best < 0 || rank(i) < rank(static_cast<size_t>(best))) best = static_cast<int>(i);
    }
    return best;
}

Boost BoostOf(std::span<const FittedSlot> slots, size_t index) {
    const FittedSlot& own = slots[index];
    const bool isSpecial = IsSpecialSlot(own.Type);
    Boost best = Boost::DISABLED;
    if (!isSpecial && !IsWeaponSlot(own.Type)) return best;
    for (const BoostCriteria& pair : BoostsOf(own))
        for (const FittedSlot& other : slots) {
            if (isSpecial ? !IsWeaponSlot(other.Type) : !IsSpecialSlot(other.Type)) continue;
            for (const BoostCriteria& partner : BoostsOf(other)) {
                const Boost boost = isSpecial ? CompareBoost(pair, partner, false) : CompareBoost(partner, pair, true);
                if (boost == Boost::NORMAL) return boost;
                if (boost != Boost::DISABLED) best = boost;
            }
        }
    return best;
}

}  // namespace qd::SlotRules
