#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/LinkToSelf.h"

namespace qd {

// A stack of items that the player holds: tokens that bring a module or a hull, upgrades, and what is used for
// crafting. The definition of what it brings leads here, as "consumableContext".
class ConsumableController : public BaseObjectController {
    using Text = std::string_view;
public:
    enum class ConsumableType { Token, Upgrade, Part, Pattern, Core, Scrap, Fragment, Element };
    // Where a definition leads while the player has none.
    static constexpr Text STATIC_CONSUMABLE_REDIRECT = ">!/static.consumable";

    void Init() override;
    void Dispose() override;
    void OnPropertySet(Text name, const Value& value) override;

    int Count() const { return mCount; }
    int UsedCount() const { return mUsedCount; }  // how many are used by designs that aren't saved yet
    void SetUsedValue(int count);
    void IncrementUsedValue(int step) { SetUsedValue(mUsedCount + step); }
    ConsumableType ConsumableObjectType() const { return mConsumableObjectType; }
    // The definition of what it brings, "objects.TYPE"; empty: nothing.
    const std::string& ProductTypePath() const { return mProductTypeContextPath; }
    bool IsMaterial() const { return mConsumableObjectType >= ConsumableType::Part; }
    bool HaveValidAmount() const;
    bool IsNewRI() const;
    void RefreshRedirect();  // lets the definition of what it brings lead to this stack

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
    void LinkAnother() const;  // lets that definition lead to another stack, if one brings the same
    void ShowFreeReplaced(int count) const;
    void TriggerIngredientUpdate() const;
    int GetCurrentPersistentCount() const;

    LinkToSelf mDefinitionLink{*this, STATIC_CONSUMABLE_REDIRECT}, mProductLink{*this, STATIC_CONSUMABLE_REDIRECT};
    std::string mProductTypeContextPath;
    int mCount = 0, mUsedCount = 0;
    int mPrevCount = 0;  // how many of "hud.numInventoryItems" are of this stack
    ConsumableType mConsumableObjectType = ConsumableType::Token;
};

}  // namespace qd
