#pragma once
#include "Game/Utils/Prices/CostModifier.h"

namespace qd {

// Discounts that the server grants for a limited time. They are in a list in the data tree: "modCount" has their
// number, and each discount has a node below "mods".
class IncentiveDiscounts {
public:
    explicit IncentiveDiscounts(std::string_view source) : mSource(source) {}
    // replaces the last discounts by those in the list; returns false if there is no such list
    bool Apply(const std::string& list);
    void End();
    // Returns the discounts in a list without granting them. Also writes two values for texts to the node of each
    // discount: "desc" says what the discount is for, "percent" how large it is.
    static std::vector<CostModifier::CurrentModifier> Read(const std::string& list, std::string_view source);
private:
    const std::string_view mSource;
    std::vector<CostModifier::CurrentModifier> mModifiers;
};

}  // namespace qd
