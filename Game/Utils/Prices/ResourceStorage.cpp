#include "Game/Utils/Prices/ResourceStorage.h"
#include "Game/Data/BaseNames.h"

namespace qd {

ResourceStorage::ResourceStorage(std::string_view resource) {
    const Context* store = Context::Root().Exists("instances.base." + std::string(resource));
    if (!store) return;
    Held = store->GetValueOrElse("cur", 0);
    Most = store->GetValueOrElse("max", 0);
}

bool IsRefundLost(const Context& definition) {
    return std::ranges::any_of(BaseNames::RESOURCE_TYPES_MAIN, [&](std::string_view resource) {
        const int amount = definition.GetValueOrElse("refund." + std::string(resource), 0);
        return Refund(amount, ResourceStorage(resource)).Lost > 0;
    });
}

}  // namespace qd
