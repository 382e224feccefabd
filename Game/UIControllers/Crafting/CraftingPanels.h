// The panes beside the lists of the workshop. They show the selected recipe, item or time token, and buttons for what
// the player can do with it.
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
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Ingredient);  // replaces the recipe after a tap on one of its ingredients
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Order);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Info);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Full);  // says that the storage has no room for more of the product
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Needs);
    // uses the product immediately; only for tokens that upgrade a ship
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Equip);
    METHOD(OnEquipTokenButtonPressed);
    METHOD(OnInstantButtonPressed);
    METHOD(OnCancelButtonPressed);
    METHOD(OnInfoButtonPressed);
    METHOD(OnBackButtonPressed);
    DESCRIBED_END
    void ShowIngredient(std::string_view type);
    void OnInstantButtonPressed();  // for coins, finishes the recipe that the workshop is making now
    void OnCancelButtonPressed();
    void OnInfoButtonPressed();  // shows all details of the product or of the ingredient
    void OnEquipTokenButtonPressed();
    void OnBackButtonPressed();                  // returns from the ingredient to the recipe
    Event<std::string_view> OnFreeBypassAction;  // the player has crafted a recipe that takes no time
protected:
    void OnCreated() override;
private:
    void ResponseOnRecipe();
    void Refresh();
    void Craft(Order::Way way, std::string_view type);
};

// Shows an item that the player has or lacks, and buttons for it.
class CraftingInventoryRightPanel : public ZelBehaviour {
    DESCRIBED(CraftingInventoryRightPanel, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Details);
    REQUIRED_FIELD(WeakRef<QuantityPicker>, m_Quantity);  // how many boxes to open
    REQUIRED_FIELD(WeakRef<SceneObject>, m_BoxButtons);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ComponentButtons);  // the buttons for a reusable part
    // the button that recycles a part; it is one of `m_ComponentButtons`
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ScrapComponent);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Find);     // shows a fleet that carries the item
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Use);      // uses the token; only for tokens that upgrade a ship
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Extract);  // only for cores, which can be extracted from a ship
    // recycles the item; hidden if the player would get nothing for it
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Recycle);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Recipe);  // opens the recipe for an item that the player doesn't have
    FIELD(WeakRef<SceneObject>, m_Info);             // hidden for boxes, which have another button for information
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

class CraftingTimeTokenRightPanel : public ZelBehaviour {
    DESCRIBED(CraftingTimeTokenRightPanel, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Details);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Use);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Why);
    METHOD(OnApplyTokenPress);
    DESCRIBED_END
    void OnApplyTokenPress();
protected:
    void OnCreated() override;
private:
    void Refresh();
};

}  // namespace qd
