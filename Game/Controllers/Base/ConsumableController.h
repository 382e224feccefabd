#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/DataTreeLink.h"

namespace qd {

// A stack of items that the player has: tokens for a module or a hull, upgrades, and materials for crafting. The
// product of a token is the module or hull that the player gets for it.
class ConsumableController : public BaseObjectController {
    using Text = std::string_view;
public:
    enum class ConsumableType { Token, Upgrade, Part, Pattern, Core, Scrap, Fragment, Element };
    // The value of "consumableContext" while the player has no items for that product.
    static constexpr Text STATIC_CONSUMABLE_REDIRECT = ">!/static.consumable";

    void Init() override;
    void Dispose() override;
    void OnPropertySet(Text name, const Value& value) override;

    int Count() const { return mCount; }
    // how many of these items are used in designs that the player hasn't saved yet
    int UsedCount() const { return mUsedCount; }
    void SetUsedValue(int count);
    void IncrementUsedValue(int step) { SetUsedValue(mUsedCount + step); }
    ConsumableType ConsumableObjectType() const { return mConsumableObjectType; }
    // The path of the product's definition, "objects.TYPE"; empty: the item has no product.
    const std::string& ProductTypePath() const { return mProductTypeContextPath; }
    bool IsMaterial() const { return mConsumableObjectType >= ConsumableType::Part; }
    bool HaveValidAmount() const;
    bool IsNewRI() const;
    void RefreshRedirect();  // makes "consumableContext" of the product's definition link to this stack

    static bool HasToken(const Context& definition) {
        return definition.GetValueOrElse("consumableContext.displayCount", 0) != 0;
    }
    static bool IsCraftingMaterial(Text category);
private:
    static constexpr Logger log = Log::GetLoggerForClass<ConsumableController>();
    void Classify();
    void SetupRedirect();
    void CalculateDisplayCount();
    void ResponseOnCount(int count);
    void LinkAnother() const;  // links "consumableContext" to another stack with this product, if there is one
    void CountForReplacedItem(int count) const;
    void TriggerIngredientUpdate() const;
    int GetCurrentPersistentCount() const;

    DataTreeLink mDefinitionLink{*this, STATIC_CONSUMABLE_REDIRECT}, mProductLink{*this, STATIC_CONSUMABLE_REDIRECT};
    std::string mProductTypeContextPath;
    int mCount = 0, mUsedCount = 0;
    int mPrevCount = 0;  // how many items this stack has added to the total "hud.numInventoryItems"
    ConsumableType mConsumableObjectType = ConsumableType::Token;
};

}  // namespace qd
