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
    std::vector<std::string> Shown;  // the paths of its rows
    int Total = -1;                  // how many items there are without filters; -1: not known yet
};

// The workshop: recipes, what the player holds, materials and time tokens, a page each. A page is filled when it is
// opened and follows the base from then on.
class CraftingDialog : public DialogController {
    DESCRIBED(CraftingDialog, DialogController)
public:
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_TabController);
    FIELD(std::vector<CraftingTable>, m_Tables);  // in the order of the tabs
    FIELD(WeakRef<ContextLabelComponent>, m_DialogTitle);
    METHOD(OnHelpButtonPressed);
    DESCRIBED_END
    // True if there is a workshop or only the player's items are wanted, crafting is switched on, nobody attacks the
    // base, and the recipe is known. Else the player is told why not, or led to what is missing.
    static bool CanOpen(CraftingInitData& record);
    void InitDialog(CraftingInitData& record);
    // Turns to another page or item. False if a single recipe is wanted, which has a dialog of its own.
    bool GoTo(CraftingInitData& record);
    void Close() override;
    void OnHelpButtonPressed();                    // explains what a workshop is for
    void ShowIngredient(const std::string& type);  // shows an ingredient in place of the recipe

    // For scripts: the open page's list and what stands in it.
    DynamicZelTableComponent* GetCurrentZelTable() const;
    std::vector<std::string> GetCurrentSortedItemsList() const;
protected:
    void OnFrame() override;
private:
    std::vector<std::string> ListOf(OPEN_TO_TAB tab) const;
    void AddFilters();
    void Refresh(OPEN_TO_TAB tab, bool isByPlayer);
    void FollowPower();  // recipes can't be used while the workshop is without power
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
    std::string mSingleItemMode;  // if set, only these recipes are shown
    OPEN_TO_TAB mOpenedToTab = OPEN_TO_TAB::DONT_CARE;
    std::string mWantedItem;  // the page chooses it once it is filled
    std::string mGoneKind;    // the type of the chosen item, if that has gone
    // materials whose last one went while the dialog is open: their rows stay
    std::vector<std::string> mUsedUp;
    bool mIsStale = false;
};

}  // namespace qd
