#pragma once
#include "Game/Utils/Prices/CostModifier.h"
#include "Platform/Base/Value.h"

namespace qd {

// How long something takes and what it costs to have it at once: "PREFIX.Time.cost" and "PREFIX.Coins.cost" of a node.
// Both follow the discounts of a category (`CostModifier`) until it is disposed, which gives back what the server said.
class ModifiedPrice : public Disposable {
public:
    static constexpr int AS_BEFORE = -1;
    ModifiedPrice(Context& node, std::string_view prefix, std::string_view category);
    void Adjust(int seconds = AS_BEFORE);  // `seconds` is the time without discounts
    // Call it when the server has written a value of the node. False: the value isn't part of this price.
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
