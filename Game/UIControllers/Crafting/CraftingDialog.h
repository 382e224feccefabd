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
    std::vector<std::string> Shown;
    int Total = -1;  // the number of items including those that a filter hides; -1 if the list hasn't been filled yet
};

// The dialog of the workshop, with pages for recipes, items, materials and time tokens. A page is filled when it is
// opened, and updated when the base changes.
class CraftingDialog : public DialogController {
    DESCRIBED(CraftingDialog, DialogController)
public:
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_TabController);
    FIELD(std::vector<CraftingTable>, m_Tables);
    FIELD(WeakRef<ContextLabelComponent>, m_DialogTitle);
    METHOD(OnHelpButtonPressed);
    DESCRIBED_END
    // Whether the dialog can open. If it can't, shows the player the reason, or where to get what is missing. A
    // workshop isn't needed to show only the player's items.
    static bool CanOpen(CraftingInitData& record);
    void InitDialog(CraftingInitData& record);
    // Shows another page or item in the open dialog. Returns false if the dialog must be opened again, for example to
    // show a single recipe.
    bool GoTo(CraftingInitData& record);
    void Close() override;
    void OnHelpButtonPressed();
    void ShowIngredient(const std::string& type);  // shows this ingredient of the recipe in place of the recipe

    // For scripts: the list on the open page, and the paths of its rows.
    DynamicZelTableComponent* GetCurrentZelTable() const;
    std::vector<std::string> GetCurrentSortedItemsList() const;
protected:
    void OnFrame() override;
private:
    std::vector<std::string> ListOf(OPEN_TO_TAB tab) const;
    void AddFilters();
    void Refresh(OPEN_TO_TAB tab, bool isByPlayer);
    void UpdateRecipeTabs();  // disables the recipes while the workshop has no power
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
    std::string mSingleItemMode;  // if not empty, the dialog shows only these recipes, whose ids are separated by ";"
    OPEN_TO_TAB mOpenedToTab = OPEN_TO_TAB::DONT_CARE;
    std::string mWantedItem;
    std::string mUsedUpType;  // if the player has used up the selected item, its type
    // Materials that were used up while the dialog is open. Their rows stay in the list.
    std::vector<std::string> mUsedUp;
    bool mIsStale = false;
};

}  // namespace qd
