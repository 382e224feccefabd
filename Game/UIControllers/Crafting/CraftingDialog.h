#pragma once
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Common/TableSort/TableSortComponent.h"
#include "Game/UIControllers/Crafting/CraftingPanels.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/Components/Values/Labels.h"

namespace qd {

struct CraftingTable {
    DESCRIBED_RECORD(CraftingTable)
    FIELD(WeakRef<DynamicZelTableComponent>, Table);
    FIELD(WeakRef<TableSortComponent>, Sort);
    DESCRIBED_END
    std::vector<std::string> Shown;  // the paths of the visible rows
    int Total = -1;  // how many items there are without the filters, or -1 if the list hasn't been filled yet
};

// The dialog of the workshop, with pages for recipes, items, materials and time tokens. A page is filled when it is
// opened, and updated when the base changes.
class CraftingDialog : public DialogController {
    DESCRIBED(CraftingDialog, DialogController)
public:
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_TabController);
    FIELD(std::vector<CraftingTable>, m_Tables);  // in the order of the tabs
    FIELD(WeakRef<ContextLabelComponent>, m_DialogTitle);
    METHOD(OnHelpButtonPressed);
    DESCRIBED_END
    // Checks whether the dialog can open: crafting is switched on, nobody attacks the base, the recipe is known, and
    // there is a workshop, unless only the player's items are to be shown. If not, shows the player why, or leads to
    // what is missing.
    static bool CanOpen(CraftingInitData& record);
    void InitDialog(CraftingInitData& record);
    // Goes to another page or item in the open dialog. Returns false if the dialog must be opened again, such as for a
    // single recipe.
    bool GoTo(CraftingInitData& record);
    void Close() override;
    void OnHelpButtonPressed();                    // explains what a workshop is for
    void ShowIngredient(const std::string& type);  // shows an ingredient instead of the recipe

    // For scripts: the list of the open page, and the paths in it.
    DynamicZelTableComponent* GetCurrentZelTable() const;
    std::vector<std::string> GetCurrentSortedItemsList() const;
protected:
    void OnFrame() override;
private:
    std::vector<std::string> ListOf(OPEN_TO_TAB tab) const;
    void AddFilters();
    void Refresh(OPEN_TO_TAB tab, bool isByPlayer);
    void FollowPower();  // disables the recipes while the workshop has no power
    void ShowWithoutWorkshop();
    void ResponseOnTab(Tab& tab);
    void ResponseOnFilters(bool isByPlayer);
    void ResponseOnChange() { mIsStale = true; }
    void ResponseOnRemoved(const ObjectController& object);
    void ResponseOnCombat(bool isAttacked) {
        if (isAttacked) CloseAll();
    }
    void ResponseOnBoxes(int opened, int failed, std::string_view items);
    void ResponseOnActivity(std::string_view tag, bool isCompleted);
    void ResponseOnFreeRecipe(std::string_view recipe);
    OPEN_TO_TAB OpenTab() const;
    std::string mSingleItemMode;  // if set, the dialog shows only these recipes
    OPEN_TO_TAB mOpenedToTab = OPEN_TO_TAB::DONT_CARE;
    std::string mWantedItem;  // the item to select when the page is filled
    std::string mGoneKind;    // the type of the selected item, if the player has used up the last one
    // Materials that were used up while the dialog is open. Their rows stay in the list.
    std::vector<std::string> mUsedUp;
    bool mIsStale = false;
};

}  // namespace qd
