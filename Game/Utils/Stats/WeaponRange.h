#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class Context;

// Computes the range of a weapon together with its boosters. Each further booster has less effect: two boosters of 10 %
// add 19 %, not 20 %.
class WeaponRange {
public:
    // The values "boostCategory" and "boostCategoryType" of the weapon, which are lists with commas.
    WeaponRange(std::string_view categories, std::string_view types) : mCategories(categories), mTypes(types) {}
    // does nothing if `definition` isn't a booster, or doesn't fit this weapon
    void AddBooster(const Context* definition);
    // Adds the hidden equipment of a type of ship or building, which boosts all of its weapons.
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
