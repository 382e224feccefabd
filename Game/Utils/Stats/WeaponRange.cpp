#include "Game/Utils/Stats/WeaponRange.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// Whether a booster works on a weapon. Both texts are lists of categories, separated by commas: `boosted` is the
// booster's list, and `own` is the weapon's. If the booster has no list, it works on all weapons.
static bool BoostsWeapon(std::string_view boosted, std::string_view own) {
    const auto list = Split(own, ',');
    const auto has = [&](std::string_view one) { return !one.empty() && std::ranges::find(list, one) != list.end(); };
    return boosted.find_first_not_of(',') == boosted.npos || std::ranges::any_of(Split(boosted, ','), has);
}

void WeaponRange::Add(const Context& booster) {
    mMin.Flat += booster.GetValueOrElse("weaponBoost_rangeMin", 0.f);
    mMax.Flat += booster.GetValueOrElse("weaponBoost_rangeMax", 0.f);
    mMin.Kept *= 1 - booster.GetValueOrElse("weaponBoost_rangeMinPercent", 0.f);
    mMax.Kept *= 1 - booster.GetValueOrElse("weaponBoost_rangeMaxPercent", 0.f);
}

void WeaponRange::AddBooster(const Context* definition) {
    if (definition && definition->GetValueOrElse("category", "") == "weaponbooster"
        && BoostsWeapon(definition->GetValueOrElse("boostCategory", ""), mCategories)
        && BoostsWeapon(definition->GetValueOrElse("boostCategoryType", ""), mTypes))
        Add(*definition);
}

void WeaponRange::AddHidden(const Context& holder) {
    const std::string hidden = holder.GetValueOrElse("type.hiddenEquipment", "");
    if (const Context* booster = hidden.empty() ? nullptr : Context::Root().Exists("objects." + hidden)) Add(*booster);
}

void WeaponRange::Apply(float& rangeMin, float& rangeMax) const {
    rangeMin = mMin.Flat + (2 - mMin.Kept) * rangeMin;
    rangeMax = mMax.Flat + (2 - mMax.Kept) * rangeMax;
}

}  // namespace qd
