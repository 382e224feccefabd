// The list of parts that a ship or module is outfitted with: `Parts/ItemPicker`.
#pragma once
#include "Game/Controllers/Base/Ships/PartCatalogue.h"
#include "Game/UIControllers/Common/PaperDoll/OutfitArea.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"

namespace qd {

// Lists what the player may put into the slots of the `OutfitArea` above this component. There is a tab for each kind
// of slot, and a row for each kind of part, which opens to show the part's other levels. Choosing a slot opens its tab,
// and choosing a tab selects one of its slots. Each row says how its part differs from the one in the chosen slot. The
// row of a part shows the values at "dialog.outfit.parts.TYPE", which inherit from the part's definition.
class DoubleiController : public DynamixZelTableSelectedItemAction {
    DESCRIBED(DoubleiController, DynamixZelTableSelectedItemAction)
public:
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Items);
    FIELD(WeakRef<DynamixZelTableSelectedItemAction>, m_Follow);  // another panel that shows the chosen part
    DESCRIBED_END

    // Lists these parts instead of those that the design can carry.
    void SetItems(const std::vector<std::string>& types) { Show(PartCatalogue::Sort(types)); }
    void SelectTab(TBarHelper::CATEGORY_FILTERS tab);
    bool SelectItem(std::string_view itemType);  // also opens its tab; false if the list doesn't have it
    std::string ChosenItem() const;              // the chosen part's type, or empty
    // Opens a popup that compares the part with the one in the chosen slot, and offers to fit, remove or research it.
    void ShowDetails(const std::string& itemType);
    // begins the research of a part; if the part has a blueprint, shows the part's details instead
    void Research(std::string_view itemType);
    // Shows or hides the other levels of a kind of part. `first` is the type in the kind's first row.
    void Fold(std::string_view first);
    void OnItemSelected(const Value& item, std::string_view path) override;
protected:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnZelDestroy() override;
private:
    struct Kind {
        GenericCategory Data;
        std::string First;
        bool IsOpen = false;
    };
    OutfitArea* Area() const { return Object().GetInAncestors<OutfitArea>(); }
    const FittedSlot* ChosenSlot() const;
    void ResponseOnDesign();
    void ResponseOnSlot(HullSlot& slot);
    void ResponseOnSlotsChanged();
    void ResponseOnSide();
    void ResponseOnTab();
    void FollowWeight(BaseObjectController* design);
    void OnShipOverweight();
    void OnModuleOverweight();
    void Show(std::vector<GenericCategory> categories);
    void Take(std::vector<GenericCategory> categories);
    std::string FirstOf(const GenericCategory& category) const;
    void ResponseOnBase();
    std::vector<TBarHelper::CATEGORY_FILTERS> TabsOfSlots() const;
    void ShowTabs();
    std::string PictureOf(TBarHelper::CATEGORY_FILTERS tab) const;
    void List(DynamicZelTableComponent::Keep keep);
    void Choose(const std::string& itemType);
    void Fit(std::string_view itemType);
    void TakeOut(std::string_view slotId);
    void OnMissing(std::string_view itemType) { ShowDetails(std::string(itemType)); }
    void OnLeaveAnswer(std::string_view button, std::string_view research);
    void Refresh();  // updates the texts of all rows
    void Write(const std::string& itemType, const Kind& kind);

    std::vector<Kind> mKinds;
    std::vector<std::string> mListed;  // the types of the rows, in their order
    std::string mMissing;              // the part whose details were opened last, if the player couldn't have it
    std::vector<TBarHelper::CATEGORY_FILTERS> mShownTabs;
    TBarHelper::CATEGORY_FILTERS mTab = TBarHelper::None;
    WeakRef<BaseObjectController> mWeighed;
    // `mIsChoosing`: a row is being selected by code, and not by the player. `mHasTimes`: a row shows a countdown.
    bool mIsChoosing = false, mHasTimes = false;
};

// On each row of the list: the buttons for the part's details, the part's other levels and its research.
class PickerRowButtons : public ZelBehaviour {
    DESCRIBED(PickerRowButtons, ZelBehaviour)
    METHOD(OnDetailsClick);
    METHOD(OnFoldClick);
    METHOD(OnResearchClick);
    DESCRIBED_END
public:
    void OnDetailsClick();
    void OnFoldClick();
    void OnResearchClick();
private:
    std::string ItemType() const;
};

}  // namespace qd
