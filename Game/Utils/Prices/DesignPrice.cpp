#include "Game/Utils/Prices/DesignPrice.h"
#include "Game/Data/BaseNames.h"

namespace qd {

static int Owned(std::string_view resource) { return Context::Root().GetValueOrElse("instances.base." + std::string(resource) + ".cur", 0); }

bool DesignPrice::CanPay(const Context& design) {
    return std::ranges::all_of(BaseNames::RESOURCE_TYPES_ALL, [&](std::string_view resource) {
        return resource == "Time" || resource == "Coins" || design.GetValueOrElse("cost." + std::string(resource) + ".cost", 0) <= Owned(resource);
    });
}
int DesignPrice::Coins(const Context& design) { return design.GetValueOrElse("cost.Time.cost", -1) < 0 ? -1 : design.GetValueOrElse("cost.Coins.cost", -1); }
bool DesignPrice::CanPayCoins(const Context& design) {
    const int price = Coins(design);
    return price >= 0 && price <= Owned("Coins");
}

}  // namespace qd
