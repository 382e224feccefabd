#include "Game/Utils/Prices/PriceQuote.h"
#include "Game/Doors/Popups.h"
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

bool PriceQuote::Covers(const PriceQuote& now) const {
    return Item == now.Item && std::ranges::all_of(now.Costs, [&](const auto& cost) {
        const auto agreed = Costs.find(cost.first);
        return cost.second <= (agreed == Costs.end() ? 0 : agreed->second);
    });
}

PriceQuote PriceQuote::Times(int count) const {
    PriceQuote all = *this;
    for (auto& [resource, cost] : all.Costs) cost *= count;
    return all;
}

void PriceQuote::ShowNothingBought(std::string_view name) {
    doors::Popups::ShowOutcome({.Tag = "nothing_bought", .Title = std::string(name), .Message = "[/s.nothing_bought]"});
}

void ShownQuote::OnSelected(PriceQuote quote) {
    mNow = std::move(quote);
    mChangedAt = -REACTION_TIME;
}

void ShownQuote::OnUpdated(PriceQuote quote) {
    if (quote == mNow) return;
    // The player can't have reacted to a price that was visible for only a moment. In this case `mBefore` keeps the
    // older price.
    if (TimeManager::GetTimeSeconds() - mChangedAt >= REACTION_TIME) mBefore = std::move(mNow);
    mNow = std::move(quote);
    mChangedAt = TimeManager::GetTimeSeconds();
}

const PriceQuote& ShownQuote::Meant() const {
    return TimeManager::GetTimeSeconds() - mChangedAt < REACTION_TIME ? mBefore : mNow;
}

}  // namespace qd
