#pragma once
#include "Game/Utils/Prices/CostModifier.h"

namespace qd {

// Applies discounts to the prices in definitions: "cost.Time" and "cost.Coins" of everything that the player can order
// by its type, such as a building. While a discount is valid, these values are the full amounts times the best discount
// of their kind, and "baseCost" has the full amounts. One object does this for the whole session. Objects that have a
// price of their own, such as designs, use `ModifiedPrice` instead.
class DefinitionPrices : public Disposable {
public:
    DefinitionPrices();
    static std::string CategoryOf(const Context& definition);  // the category of discounts that apply to it, or empty
private:
    void Adjust(std::string_view category, std::string_view subCategory, std::string_view currency);
};

}  // namespace qd
