// The panes beside the lists of the workshop. They show the selected recipe, item or time token, with buttons for it.
#pragma once
#include "Game/UIControllers/Common/Controls/QuantityPicker.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Game/UIControllers/Common/Order.h"

namespace qd {

class MysteryBoxController;
class WorkshopController;

// A recipe: its product, its ingredients, and the buttons to craft it.
class CraftingRecipeRightPanel : public ZelBehaviour {
    DESCRIBED(CraftingRecipeRightPanel, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Details);
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Ingredient);  // shown instead of the recipe after a tap on an ingredient
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Order);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Info);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Full);   // says that there is no room for more of the product
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Needs);  // names the research that the recipe needs
    // uses the product at once; shown only for tokens that upgrade a ship
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Equip);
    METHOD(OnEquipTokenButtonPressed);
    METHOD(OnInstantButtonPressed);
    METHOD(OnCancelButtonPressed);
    METHOD(OnInfoButtonPressed);
    METHOD(OnBackButtonPressed);
    DESCRIBED_END
    void ShowIngredient(std::string_view type);
    void OnInstantButtonPressed();  // finishes the workshop's present work at once
    void OnCancelButtonPressed();
    void OnInfoButtonPressed();  // shows all details of the product, or of the ingredient that is shown
    void OnEquipTokenButtonPressed();
    void OnBackButtonPressed();                  // from the ingredient back to the recipe
    Event<std::string_view> OnFreeBypassAction;  // the player has crafted a recipe that takes no time
protected:
    void OnCreated() override;
private:
    void ResponseOnRecipe();
    void Refresh();
    void Craft(Order::Way way, std::string_view type);
};

// An item that the player has, or is missing, with the buttons for it.
class CraftingInventoryRightPanel : public ZelBehaviour {
    DESCRIBED(CraftingInventoryRightPanel, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Details);
    REQUIRED_FIELD(WeakRef<QuantityPicker>, m_Quantity);  // how many boxes to open
    REQUIRED_FIELD(WeakRef<SceneObject>, m_BoxButtons);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ComponentButtons);  // the buttons for reusable parts
    // the button that takes a part apart; one of `m_ComponentButtons`
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ScrapComponent);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Find);     // leads to the fleet that has the item
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Use);      // uses the token; shown only for tokens that upgrade a ship
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Extract);  // extracts the core from a ship; shown only for cores
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Recycle);  // recycles an item, if that brings anything
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Recipe);   // leads to the recipe of an item that the player doesn't have
    FIELD(WeakRef<SceneObject>, m_Info);              // hidden for boxes, which have an info button of their own
    METHOD(OnOpenBoxesPressed);
    METHOD(OnOpenAllBoxesPressed);
    METHOD(OnInfoButtonPress);
    METHOD(OnFindFleetPressed);
    METHOD(OnFindPersistentComponentPressed);
    METHOD(OnScrapPersistentCompButtonPressed);
    METHOD(OnScrapClick);
    METHOD(OnEquipTokenButtonPressed);
    METHOD(OnExtractCorePressed);
    METHOD(OnRecipePressed);
    DESCRIBED_END
    void OnOpenBoxesPressed();
    void OnOpenAllBoxesPressed();
    void OnInfoButtonPress();
    void OnFindFleetPressed();
    void OnFindPersistentComponentPressed();
    void OnScrapPersistentCompButtonPressed();
    void OnScrapClick();
    void OnEquipTokenButtonPressed();
    void OnExtractCorePressed();
    void OnRecipePressed();
protected:
    void OnCreated() override;
private:
    void Refresh();
    std::string mShown;
};

// A time token, and the button that uses it.
class CraftingTimeTokenRightPanel : public ZelBehaviour {
    DESCRIBED(CraftingTimeTokenRightPanel, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Details);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Use);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Why);  // says why the token can't be used now
    METHOD(OnApplyTokenPress);
    DESCRIBED_END
    void OnApplyTokenPress();
protected:
    void OnCreated() override;
private:
    void Refresh();
};

}  // namespace qd
