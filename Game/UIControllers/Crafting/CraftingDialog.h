#pragma once
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Crafting/CraftingPanels.h"
#include "Game/UIControllers/TableSort/TableSortComponent.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

struct CraftingInitData : DialogInitProperties {
    using OPEN_TO_TAB = WorkshopController::OPEN_TO_TAB;
    OPEN_TO_TAB Section = OPEN_TO_TAB::DONT_CARE;       // the one that was open last
    std::string Recipe;                                 // only this one is shown, or several, "RECIPE_A;RECIPE_B"
    std::string Item;                                   // "/instances.base.12": chosen in its page
};

struct CraftingTable {
    DESCRIBED_RECORD(CraftingTable)
    FIELD(WeakRef<DynamicZelTableComponent>, Table);
    FIELD(WeakRef<TableSortComponent>, Sort);
    DESCRIBED_END
    std::vector<std::string> Shown;                     // its rows
    int Total = -1;                                     // before filtering; -1: it was never filled
};

// The workshop: recipes, what the player holds, materials and time tokens, a page each. A page is filled when it is opened and follows the
// base from then on.
class CraftingDialog : public DialogController {
    DESCRIBED(CraftingDialog, DialogController)
public:
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_TabController);
    FIELD(std::vector<CraftingTable>, m_Tables);        // in the order of the tabs
    FIELD(WeakRef<ContextLabelComponent>, m_DialogTitle);
    METHOD(OnHelpButtonPressed);
    DESCRIBED_END
    using OPEN_TO_TAB = WorkshopController::OPEN_TO_TAB;
    // Opens the workshop, or says why not: there is none yet, its feature is off, the base is attacked, the recipe isn't known. Of several
    // recipes the best one is shown.
    static void Open(OPEN_TO_TAB section, std::string_view recipe = {}, std::span<const std::string> otherRecipes = {});
    static void OpenRecipe(std::string_view recipe) { Open(OPEN_TO_TAB::DONT_CARE, recipe); }
    static void OpenRecipes() { Open(OPEN_TO_TAB::CRAFTING); }
    static void OpenInventory() { Open(OPEN_TO_TAB::INVENTORY); }
    static void OpenAtBox(std::string_view boxId);      // it is chosen there
    static bool HasWorkshop();

    void InitDialog(CraftingInitData& record);
    void Close() override;
    void OnHelpButtonPressed();                         // what a workshop is for
    void ShowIngredient(const std::string& type);       // in place of the recipe that takes it

    // For scripts: the open page's list and what stands in it.
    DynamicZelTableComponent* GetCurrentZelTable() const;
    std::vector<std::string> GetCurrentSortedItemsList() const;
protected:
    void OnFrame() override;
private:
    std::vector<std::string> ListOf(OPEN_TO_TAB tab) const;
    void AddFilters();
    void Refresh(OPEN_TO_TAB tab, bool isByPlayer);
    void ResponseOnTab(Tab& tab);
    void ResponseOnFilters(bool isByPlayer);
    void ResponseOnChange() { mIsStale = true; }
    void ResponseOnRemoved(const ObjectController& object);
    void ResponseOnCombat(bool isAttacked) { if (isAttacked) CloseAll(); }
    void ResponseOnBoxes(int opened, int failed, std::string_view items);
    void ResponseOnActivity(std::string_view tag, bool isCompleted);
    void ResponseOnFreeRecipe(std::string_view recipe);
    OPEN_TO_TAB OpenTab() const;
    std::string mSingleItemMode;                        // the recipes that alone are shown
    OPEN_TO_TAB mOpenedToTab = OPEN_TO_TAB::DONT_CARE;
    std::string mWantedItem;                            // that its page chooses once it is filled
    std::vector<std::string> mUsedUp;                   // materials whose last one went while the dialog is open: their rows stay
    bool mIsStale = false;
};

}  // namespace qd
