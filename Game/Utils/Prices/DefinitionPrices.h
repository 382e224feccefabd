#pragma once
#include "Game/Utils/Prices/CostModifier.h"

namespace qd {

// What the player can order by its type, such as a building, costs what its definition says: "cost.Time" and
// "cost.Coins". While a discount runs, both are the full ones times the best discount of their kind, for everybody who
// shows or asks them. "baseCost" holds the full ones meanwhile. One object does that for the whole session; what has a
// price of its own, such as a design, has a `ModifiedPrice`.
class DefinitionPrices : public Disposable {
public:
    DefinitionPrices();
    static std::string CategoryOf(const Context& definition);  // the category of discounts that hold for it, or empty
private:
    void Adjust(std::string_view category, std::string_view subCategory, std::string_view currency);
};

}  // namespace qd
