#include "Game/Utils/Prices/Deal.h"
#include "Game/Doors/Popups.h"
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

bool Deal::Covers(const Deal& now) const {
    return Thing == now.Thing && std::ranges::all_of(now.Costs, [&](const auto& cost) {
        const auto agreed = Costs.find(cost.first);
        return cost.second <= (agreed == Costs.end() ? 0 : agreed->second);
    });
}

Deal Deal::Times(int count) const {
    Deal all = *this;
    for (auto& [resource, cost] : all.Costs) cost *= count;
    return all;
}

void Deal::TellIsOff(std::string_view name) {
    doors::Popups::Answer({.Tag = "deal_off", .Title = std::string(name), .Message = "[/s.deal_off]"});
}

void ShownDeal::Choose(Deal deal) {
    mNow = std::move(deal);
    mChangedAt = -GLANCE;
}

void ShownDeal::Show(Deal deal) {
    if (deal == mNow) return;
    // a deal that was shown for less than a glance was hardly seen: then `mBefore` stays
    if (TimeManager::GetTimeSeconds() - mChangedAt >= GLANCE) mBefore = std::move(mNow);
    mNow = std::move(deal);
    mChangedAt = TimeManager::GetTimeSeconds();
}

const Deal& ShownDeal::Meant() const { return TimeManager::GetTimeSeconds() - mChangedAt < GLANCE ? mBefore : mNow; }

}  // namespace qd
