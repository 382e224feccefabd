#pragma once
#include "Game/Controllers/Base/Ships/PartCatalogue.h"
#include "Game/UIControllers/Common/PaperDoll/OutfitArea.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"

namespace qd {

// Lists the parts that fit into the slots of an `OutfitArea`, which contains this component. There is a tab for each
// kind of slot, and a row for each kind of part. Each row compares its part with the one in the chosen slot.
//
// The values of a row are in the data tree at "dialog.outfit.parts.TYPE", where TYPE is the type of the part. A value
// that is missing there comes from the part's definition.
class DoubleiController : public DynamixZelTableSelectedItemAction {
    DESCRIBED(DoubleiController, DynamixZelTableSelectedItemAction)
public:
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Items);
    FIELD(WeakRef<DynamixZelTableSelectedItemAction>, m_Follow);  // another panel that also shows the chosen part
    DESCRIBED_END

    // Lists these parts. Without this call, the list shows all parts that fit the design.
    void SetItems(const std::vector<std::string>& types) { Show(PartCatalogue::Sort(types)); }
    void SelectTab(TBarHelper::CATEGORY_FILTERS tab);
    // also opens the tab of the part; returns false if the part isn't in the list
    bool SelectItem(std::string_view itemType);
    std::string ChosenItem() const;
    // Opens a popup that compares the part with the one in the chosen slot, and offers to fit, remove or research it.
    void ShowDetails(const std::string& itemType);
    // if the part needs a blueprint, opens `ShowDetails` instead
    void Research(std::string_view itemType);
    // Shows or hides the other levels of a part. `first` is the part in the row that is always visible.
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
    std::string ShownPartOf(const GenericCategory& category) const;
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
    void Refresh();
    void Write(const std::string& itemType, const Kind& kind);

    std::vector<Kind> mKinds;
    std::vector<std::string> mListed;  // the types of the rows, in their order
    // the part whose details are open, if it can't be fitted; otherwise empty
    std::string mMissing;
    std::vector<TBarHelper::CATEGORY_FILTERS> mShownTabs;
    TBarHelper::CATEGORY_FILTERS mTab = TBarHelper::None;
    WeakRef<BaseObjectController> mWeighed;
    // `mIsChoosing`: this class chooses a row itself, which doesn't count as a tap. `mHasTimes`: a row shows how long a
    // research still takes.
    bool mIsChoosing = false, mHasTimes = false;
};

// The buttons on each row of the list. They show the part's details, show its other levels and begin its research.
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
