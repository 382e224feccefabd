#include "Game/Utils/Prices/ModifiedPrice.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/RootView.h"

namespace qd {

ModifiedPrice::ModifiedPrice(Context& node, std::string_view prefix, std::string_view category)
    : mNode(&node), mTimePath(std::string(prefix) + ".Time.cost"), mCoinsPath(std::string(prefix) + ".Coins.cost"),
      mCategory(category) {
    CostModifier::Inst().OnModifierUpdated.Add<&ModifiedPrice::OnModifierUpdated>(this);
    GameState::OnInstantCosts.Add<&ModifiedPrice::AdjustIfKnown>(this);
}

void ModifiedPrice::Dispose() {
    SafeDispose(mReference);
    mNode = nullptr;
    Disposable::Dispose();
}

void ModifiedPrice::Adjust(int seconds) {
    if (!mNode) return;
    if (!IsAlive(mReference.Get())) mReference = New<ModifiedCostReference>(*mNode);
    CostModifier& modifier = CostModifier::Inst();
    const int time = modifier.ModifyCost(
        mReference.Get(), *mNode, CostModifier::MOD_TIME, mCategory, mTimePath, seconds);
    if (time < 0) return;  // the server hasn't sent the time yet
    const int coins = doors::RootView::CalculateInstantCost(static_cast<float>(time), 0);
    modifier.ModifyCost(mReference.Get(), *mNode, CostModifier::MOD_COINS, mCategory, mCoinsPath, coins);
}

// The server computes the price in coins from the time without discounts. So it is computed again here, from the
// reduced time.
bool ModifiedPrice::OnPropertySet(std::string_view name, const Value& value) {
    int seconds = AS_BEFORE;
    if (name != mCoinsPath && (name != mTimePath || !value.Read(seconds))) return false;
    Adjust(seconds);
    return true;
}

void ModifiedPrice::AdjustIfKnown() {
    if (mNode && mNode->GetValueOrElse(mTimePath, -1) > 0) Adjust();
}

void ModifiedPrice::OnModifierUpdated(std::string_view category, std::string_view, std::string_view currency) {
    if (category == mCategory && currency == CostModifier::MOD_TIME) AdjustIfKnown();
}

}  // namespace qd
