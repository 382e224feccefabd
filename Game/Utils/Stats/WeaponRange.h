#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class Context;

// What the boosters beside a weapon make of its range. Percentages multiply what is left: two of 10 % add 19 %.
class WeaponRange {
public:
    // "boostCategory" and "boostCategoryType" of the weapon: lists with commas.
    WeaponRange(std::string_view categories, std::string_view types) : mCategories(categories), mTypes(types) {}
    void AddBooster(const Context* definition);  // does nothing if it is no booster, or not for such a weapon
    // the hidden equipment of the ship's or building's type, which boosts all its weapons
    void AddHidden(const Context& holder);
    void Apply(float& rangeMin, float& rangeMax) const;
private:
    void Add(const Context& booster);
    const std::string mCategories, mTypes;
    struct Boost {
        float Flat = 0, Kept = 1;
    } mMin, mMax;
};

}  // namespace qd
