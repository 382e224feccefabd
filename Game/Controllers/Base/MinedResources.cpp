#include "Game/Controllers/Base/MinedResources.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Utils/Prices/Price.h"
#include "Game/Utils/Prices/ResourceStorage.h"

namespace qd::MinedResources {

static constexpr double NEVER = -1;

static std::vector<Ref<ProductionModuleController>> MinesOf(const BaseController& base, std::string_view resource) {
    auto mines = base.FindAllObjectsOf<ProductionModuleController>();
    std::erase_if(mines, [&](const auto& mine) {
        return !mine->CurrentContext() || mine->Node().GetValueOrElse("type.produces", "") != resource;
    });
    return mines;
}

static double HeldBy(const ProductionModuleController& mine) {
    return std::floor(mine.Node().GetValueOrElse("prod.amount", 0.f));
}

// What the player lacks for a price, as pairs of resource and amount.
static std::vector<std::pair<std::string, double>> MissingFor(const Context& price) {
    std::vector<std::pair<std::string, double>> missing;
    for (const std::string_view resource : price.Keys()) {
        if (resource == "Time" || resource == "Coins") continue;
        const auto amount = static_cast<double>(AmountOf(price, resource) - ResourceStorage(resource).Held);
        if (amount > 0) missing.emplace_back(resource, amount);
    }
    return missing;
}

double SecondsUntil(const BaseController& base, const Context& price) {
    double longest = 0;
    for (const auto& [resource, missing] : MissingFor(price)) {
        double held = 0, aSecond = 0;
        for (const auto& mine : MinesOf(base, resource)) {
            held += HeldBy(*mine);
            const float seconds = mine->Node().GetValueOrElse("prod.duration", 0.f);
            if (mine->IsPowered() && seconds > 0)
                aSecond += mine->Node().GetValueOrElse("cargo_capacity", 0.f) / seconds;
        }
        if (missing > ResourceStorage(resource).FreeSpace() || (held < missing && aSecond <= 0)) return NEVER;
        if (held < missing) longest = std::max(longest, (missing - held) / aSecond);
    }
    return longest;
}

double SecondsUntilFull(const BaseController& base, const Context& price) {
    double first = std::numeric_limits<double>::infinity();
    for (const auto& [resource, missing] : MissingFor(price))
        for (const auto& mine : MinesOf(base, resource)) {
            const float seconds = mine->Node().GetValueOrElse("prod.duration", 0.f),
                        capacity = mine->Node().GetValueOrElse("cargo_capacity", 0.f);
            // a mine that is still being built has no duration yet
            if (mine->IsPowered() && capacity > 0 && seconds > 0)
                first = std::min(first, seconds * (1 - HeldBy(*mine) / capacity));
        }
    return first;
}

bool IsMineFullFor(const BaseController& base, const Context& price) {
    const auto isFull = [](const auto& mine) {
        return mine->IsPowered() && mine->Node().GetValueOrElse("prod.full", 0) == 1 && HeldBy(*mine) > 0;
    };
    return std::ranges::any_of(MissingFor(price), [&](const auto& lack) {
        return lack.second <= ResourceStorage(lack.first).FreeSpace()
            && std::ranges::any_of(MinesOf(base, lack.first), isFull);
    });
}

bool IsMoreThanStoragesHold(const Context& price) {
    return std::ranges::any_of(MissingFor(price), [](const auto& lack) {
        const ResourceStorage store(lack.first);
        return store.Most > 0 && lack.second > store.FreeSpace();
    });
}

void CollectFor(const BaseController& base, const Context& price) {
    for (auto [resource, missing] : MissingFor(price)) {
        auto mines = MinesOf(base, resource);
        std::ranges::sort(mines, std::greater(), [](const auto& mine) { return HeldBy(*mine); });
        for (const auto& mine : mines) {
            if (missing <= 0) break;
            missing -= HeldBy(*mine);
            base.BaseComms()->Bank(mine->Id());
        }
    }
}

bool HasRoomFor(const Context& mine) {
    const ResourceStorage store(mine.GetValueOrElse("type.produces", ""));
    return store.Most == 0 || store.FreeSpace() > 0;  // 0: the server hasn't sent the storage's size
}

}  // namespace qd::MinedResources
