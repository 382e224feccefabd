#pragma once
#include "Game/UIControllers/Common/TableSort/TableSortComponent.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Templates/Template.h"

namespace qd {

class ContextLabelComponent;
class RadioButtonList;

struct TableSortInitData : DialogInitProperties {
    WeakRef<TableSortComponent> Sorting;
};

// The filters of one `TableSortComponent` with their buttons.
class TableFilterSection : public ZelBehaviour {
    DESCRIBED(TableFilterSection, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Filters);
    FIELD(TemplateRef, m_FilterButtonTemplate);
    FIELD(WeakRef<ContextLabelComponent>, m_Title);
    // the buttons "all" and "none"; hidden if a press would change nothing
    FIELD(std::vector<WeakRef<SceneObject>>, m_AllAndNone);
    METHOD(OnSelectAllFilter);
    METHOD(OnSelectNoneFilter);
    DESCRIBED_END
    void Show(const TableSortComponent& sorting);
    TableSortComponent::Choices Choices() const;
    void OnSelectAllFilter() { SetFilterButtonState(true); }
    void OnSelectNoneFilter() { SetFilterButtonState(false); }
private:
    void SetFilterButtonState(bool isSelected);
    // the button of each filter, with the filter's key
    std::vector<std::pair<std::string, WeakRef<MultiStateButton>>> mButtons;
    // The buttons of filters that hide items while selected. The buttons "all" and "none" don't change them.
    std::vector<WeakRef<MultiStateButton>> mHiding;
};

// The popup in which the player chooses how a list is sorted and which items it shows. The choices take effect when the
// popup closes.
class TableSortPopup : public DialogController {
    DESCRIBED(TableSortPopup, DialogController)
public:
    REQUIRED_FIELD(WeakRef<RadioButtonList>, m_SortButtonList);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_TableContainer);
    FIELD(TemplateRef, m_SectionTemplate);
    FIELD(WeakRef<SceneObject>, m_SortTab);  // hidden if there is only one way to sort
    DESCRIBED_END
    void InitDialog(TableSortInitData& record);
    void Close() override;
private:
    WeakRef<TableSortComponent> mSorting;
    std::vector<WeakRef<TableFilterSection>> mSections;
    bool mEventFired = false;
};

}  // namespace qd
