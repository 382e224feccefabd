#pragma once
#include "Game/Utils/Prices/CostModifier.h"

namespace qd {

// Discounts that an object of the server grants for a time: a list in the tree with their number, "modCount", and a
// record for each below "mods".
class ActivityDiscounts {
public:
    explicit ActivityDiscounts(std::string_view source) : mSource(source) {}
    bool Apply(const std::string& list);  // replaces the discounts granted before; false: there is no such list
    void End();
    // What is in a list, without granting it. Texts find in each record what it is about, "desc", and by how much it
    // changes that: "percent".
    static std::vector<CostModifier::CurrentModifier> Read(const std::string& list, std::string_view source);
private:
    const std::string_view mSource;
    std::vector<CostModifier::CurrentModifier> mModifiers;
};

}  // namespace qd
