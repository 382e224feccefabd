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
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Ingredient);  // in its place, after a tap on something that a recipe takes
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Order);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Info);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Full);   // the word that no more can be kept
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Needs);  // the research that it waits for
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Equip);  // in its place while the player has one that upgrades a ship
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
    void OnBackButtonPressed();                  // to the recipe
    Event<std::string_view> OnFreeBypassAction;  // the recipe that takes no time was made
protected:
    void OnCreated() override;
private:
    void ResponseOnRecipe();
    void Refresh();
    void Craft(Order::Way way, std::string_view type);
};

// Something that the player holds, or could.
class CraftingInventoryRightPanel : public ZelBehaviour {
    DESCRIBED(CraftingInventoryRightPanel, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Details);
    REQUIRED_FIELD(WeakRef<QuantityPicker>, m_Quantity);  // of boxes to open
    REQUIRED_FIELD(WeakRef<SceneObject>, m_BoxButtons);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ComponentButtons);  // for reusable parts
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ScrapComponent);    // among them
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Find);              // the fleet that has it
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Use);               // of a token that upgrades a ship
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Extract);           // of a core
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Recycle);           // of what brings something back
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Recipe);            // of what the player lacks and could make
    FIELD(WeakRef<SceneObject>, m_Info);                       // boxes have a button for it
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

// A time token.
class CraftingTimeTokenRightPanel : public ZelBehaviour {
    DESCRIBED(CraftingTimeTokenRightPanel, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Details);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Use);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Why);  // it can't be used now
    METHOD(OnApplyTokenPress);
    DESCRIBED_END
    void OnApplyTokenPress();
protected:
    void OnCreated() override;
private:
    void Refresh();
};

}  // namespace qd
