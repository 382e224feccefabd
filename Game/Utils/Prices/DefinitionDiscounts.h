#pragma once
#include "Game/Utils/Prices/CostModifier.h"

namespace qd {

// Applies discounts to the prices in definitions, for example of buildings and research. While a discount is valid,
// "cost.Time" and "cost.Coins" of a definition have the reduced amounts, and "baseCost" has the full ones. Objects with
// a price of their own, such as designs, use `ModifiedPrice` instead. There is one object for each session.
class DefinitionDiscounts : public Disposable {
public:
    DefinitionDiscounts();
    static std::string CategoryOf(const Context& definition);  // the category of discounts that apply to it, or empty
private:
    void Adjust(std::string_view category, std::string_view subCategory, std::string_view currency);
};

}  // namespace qd
