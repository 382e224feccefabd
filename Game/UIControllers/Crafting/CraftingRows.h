#pragma once
#include "Game/Utils/Needs/RecipeCheck.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Table/DynamicZelTableItem.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

// Shows the state of a recipe: its ingredients, whether the player has them, and whether the workshop is making it now.
// This object's path must lead to the recipe.
class RecipeView : public ContextBindComponent {
    DESCRIBED(RecipeView, ContextBindComponent)
public:
    REQUIRED_FIELD(WeakRef<LayoutTable>, m_Ingredients);
    FIELD(TemplateRef, m_Ingredient);  // contains a `RecipeIngredient`
    FIELD(int, m_Most) = 9;  // how many ingredients are shown; `m_More` says how many are left out, such as "+4"
    FIELD(WeakRef<Label>, m_More);
    FIELD(WeakRef<Sprite>, m_StateIcon);
    FIELD(WeakRef<Label>, m_StateText);
    FIELD(WeakRef<InterfaceElement>, m_Picture);  // less opaque while the recipe can't be crafted
    FIELD(WeakRef<SceneObject>, m_Craft);         // the button that crafts the recipe; hidden while this isn't possible
    METHOD(OnCraftButtonPressed);
    DESCRIBED_END
    void OnCraftButtonPressed();
protected:
    std::string_view GetBindString() override;
    void UpdateValue(Context& recipe) override;
private:
    void ShowState(const Context& recipe, const RecipeCheck& check);
    std::string mBindString;
};

// Shows how much of an ingredient the player has and needs, such as "12/20". The text is red if they have too little. A
// tap shows where to get more.
class RecipeIngredient : public ZelBehaviour {
    DESCRIBED(RecipeIngredient, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<Label>, m_Count);
    METHOD(OnItemPressed);
    DESCRIBED_END
    void Show(const RecipeCheck::Part& part);
    void OnItemPressed();
private:
    std::string mType;
};

// Shows how many spare items of a type the player has, or how long an item lasts if it expires. This object's path must
// lead to the item.
class HeldItemsLabel : public ContextBindComponent {
    DESCRIBED(HeldItemsLabel, ContextBindComponent)
public:
    FIELD(WeakRef<InterfaceElement>, m_Picture);  // less opaque if the player has none
    DESCRIBED_END
protected:
    // No value says how many boxes of one type the player has. But "/hud.numInventoryItems" changes whenever the player
    // gets or opens a box.
    std::string_view GetBindString() override {
        return "[tag][consumableInstance.displayCount][numFreeTotal][count][cur][type.cur][timer.rem][/hud.numInventoryItems]";
    }
    void UpdateValue(Context& context) override;
};

// A row in a list of items. `m_Shown` says what the row shows: "type" stands for the item's definition, and an empty
// text for the item itself.
class CraftingInventoryTableItem : public DynamicZelTableContextButton {
    DESCRIBED(CraftingInventoryTableItem, DynamicZelTableContextButton)
public:
    FIELD(std::string, m_Shown) = "type";
    DESCRIBED_END
protected:
    void OnCreate() override;
};

}  // namespace qd
