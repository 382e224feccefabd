#pragma once
#include "Game/Utils/Prices/CostModifier.h"
#include "Platform/Base/Value.h"

namespace qd {

// Applies discounts to the price of one object: the time in "PREFIX.Time.cost", and the coins for finishing at once in
// "PREFIX.Coins.cost". Both are updated when the discounts of the category change (see `CostModifier`). When this
// object is disposed, the server's values are restored.
class ModifiedPrice : public Disposable {
public:
    static constexpr int AS_BEFORE = -1;
    ModifiedPrice(Context& node, std::string_view prefix, std::string_view category);
    void Adjust(int seconds = AS_BEFORE);  // `seconds` is the time without discounts
    // Call it when the server has written a value of the node. Returns false if the value isn't part of this price.
    bool OnPropertySet(std::string_view name, const Value& value);
    void Dispose() override;
private:
    void AdjustIfKnown();
    void OnModifierUpdated(std::string_view category, std::string_view subCategory, std::string_view currency);
    Ref<Context> mNode;
    const std::string mTimePath, mCoinsPath, mCategory;
    Ref<ModifiedCostReference> mReference;
};

}  // namespace qd
