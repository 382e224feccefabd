// The price in coins for finishing work at once.
#include "Game/Data/GameState.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

// Reads the terms of the price formula once. Only a complete load is remembered; after a failure,
// the next call tries again and logs again.
bool GameState::LoadCostData() {
    if (mCostCalcLoaded) return true;
    const Context* time = Context::Root().Exists("objects.Time");
    const auto read = [&](std::string_view key, double& value) {
        return time && ReadNumber(time->GetValueOrElse(key, ""), value);
    };
    // Each value is read in its own statement part, so a missing one doesn't keep the later ones
    // from being read.
    const bool hasDivisor = read("initialDivisor", mCost.InitialDivisor), hasPower = read("powerTerm", mCost.PowerTerm),
               hasFinal = read("finalDivisor", mCost.FinalDivisor),
               hasDiscount = time && time->TryGetValue("discountAmount", mCost.DiscountAmount);
    mCostCalcLoaded = hasDivisor && hasPower && hasFinal && hasDiscount;
    if (!mCostCalcLoaded) log.Error("Failed loading cost data");
    return mCostCalcLoaded;
}

int GameState::CalculateInstantCost(float time, float discount) {
    LoadCostData();
    // Up to this limit finishing is free: with 300 free seconds and a discount of 60, a time of
    // 360 costs 0.
    if (time <= static_cast<float>(mFreeTimeSeconds) + discount) return 0;
    // Clamping at 0 keeps the base of the power below from becoming negative. A time of 1000 with
    // a `DiscountAmount` of 300 and a discount of 100 counts as 600.
    if (mCostDiscountEnabled)
        time = std::max(std::max(time - static_cast<float>(mCost.DiscountAmount), 0.0f) - discount, 0.0f);
    // Rounding happens before and after the scalar. With time 3600, divisor 60, power 1 and final
    // divisor 24, 2.5 becomes 2, and a scalar of 1.5 makes it 3. Work beyond the free limit costs
    // at least 1 coin.
    const double price = std::nearbyint(std::pow(time / mCost.InitialDivisor, mCost.PowerTerm) / mCost.FinalDivisor);
    // `nearbyint` rounds halves to even numbers: 2.5 to 2, and 3.5 to 4
    return std::max(ToInt(std::nearbyint(price * mCoinScalar)), 1);
}

int GameState::CalculateInstantCost(const Context& resources) {
    float time = 0;
    return resources.TryGetValue("Time", time) ? CalculateInstantCost(time) : 0;
}

void GameState::SetupAllStaticCosts() {
    const Ref<Context> objects = Context::Root().Get("objects");
    // The scalar must be read before the loop, because each calculated price uses it.
    if (!ReadNumber(objects->GetValueOrElse("Store.coinScalar", ""), mCoinScalar))
        log.Error("Coin scalar not specified");
    for (std::string_view id : objects->Keys()) {
        Context* object = objects->Exists(id);
        Context* cost = object ? object->Exists("cost") : nullptr;
        if (!cost || dynamic_cast<IImmutableContext*>(cost)) continue;
        // objects that are only sold for coins have their price already
        if (cost->GetValueOrElse("Time", 0) == 0 && cost->GetValueOrElse("Coins", 0) > 0) continue;
        // A nonzero fixed price wins over the calculated one. Objects with a time get here again
        // on later runs, so their earlier price is replaced.
        const int fixed = object->GetValueOrElse("instantOnlyCost", 0);
        cost->SetItem("Coins", fixed != 0 ? fixed : CalculateInstantCost(*cost));
    }
    OnInstantCosts.Raise();
}

void GameState::SetCostDiscountEnabled(bool enabled) {
    if (enabled == mCostDiscountEnabled) return;
    log.Info("Setting cost discount enabled: ", enabled);
    // Must be set before the prices are calculated, since the calculation reads it.
    mCostDiscountEnabled = enabled;
    SetupAllStaticCosts();
}

void GameState::SetFreeTimeSeconds(int seconds) {
    // Set even if the member is unchanged, so that dialogs find a value in any case.
    Context::Root().SetItem("dialog.freeTimeSeconds", seconds);
    if (seconds == mFreeTimeSeconds) return;
    mFreeTimeSeconds = seconds;
    SetupAllStaticCosts();
}

}  // namespace qd
