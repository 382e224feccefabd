// What is chosen in the workshop's lists, and what can be done with it.
#pragma once
#include "Game/UIControllers/Common/Controls/QuantityPicker.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Game/UIControllers/Common/Order.h"

namespace qd {

class MysteryBoxController;
class WorkshopController;

// A recipe: what it makes and takes, and the buttons that begin it.
class CraftingRecipeRightPanel : public ZelBehaviour {
    DESCRIBED(CraftingRecipeRightPanel, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Details);
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Ingredient);  // replaces the recipe after a tap on one of its ingredients
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Order);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Info);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Full);   // says that the player can't keep more of the product
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Needs);  // names the research that the recipe needs
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Equip);  // a button that uses the product, if that upgrades a ship
    METHOD(OnEquipTokenButtonPressed);
    METHOD(OnInstantButtonPressed);
    METHOD(OnCancelButtonPressed);
    METHOD(OnInfoButtonPressed);
    METHOD(OnBackButtonPressed);
    DESCRIBED_END
    void ShowIngredient(std::string_view type);
    void OnInstantButtonPressed();  // finishes the workshop's present work
    void OnCancelButtonPressed();
    void OnInfoButtonPressed();  // all about the recipe's product, or about the ingredient that is shown
    void OnEquipTokenButtonPressed();
    void OnBackButtonPressed();                  // back to the recipe
    Event<std::string_view> OnFreeBypassAction;  // a recipe that takes no time was made
protected:
    void OnCreated() override;
private:
    void ResponseOnRecipe();
    void Refresh();
    void Craft(Order::Way way, std::string_view type);
};

// An item that the player has or could have, with buttons for what can be done with it.
class CraftingInventoryRightPanel : public ZelBehaviour {
    DESCRIBED(CraftingInventoryRightPanel, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Details);
    REQUIRED_FIELD(WeakRef<QuantityPicker>, m_Quantity);  // how many boxes to open
    REQUIRED_FIELD(WeakRef<SceneObject>, m_BoxButtons);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ComponentButtons);  // the buttons for reusable parts
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ScrapComponent);    // one of these, which takes parts apart
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Find);              // leads to the fleet that has the item
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Use);               // uses a token that upgrades a ship
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Extract);           // extracts a core from a ship
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Recycle);           // takes an item apart if that brings anything
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Recipe);            // leads to the recipe of an item that the player lacks
    FIELD(WeakRef<SceneObject>, m_Info);  // hidden for boxes, which have an info button of their own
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
