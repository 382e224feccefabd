#pragma once
#include "Game/UIControllers/Common/TableSort/TableSortComponent.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Templates/Template.h"

namespace qd {

class ContextLabelComponent;
class RadioButtonList;

struct TableSortInitData : DialogInitProperties {
    WeakRef<TableSortComponent> Sorting;  // the component whose choices the popup offers
};

// The filters of one `TableSortComponent` with their buttons.
class TableSortSection : public ZelBehaviour {
    DESCRIBED(TableSortSection, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Filters);
    FIELD(TemplateRef, m_FilterButtonTemplate);
    FIELD(WeakRef<ContextLabelComponent>, m_Title);
    FIELD(std::vector<WeakRef<SceneObject>>, m_AllAndNone);  // "all" and "none", hidden if they would change nothing
    METHOD(OnSelectAllFilter);
    METHOD(OnSelectNoneFilter);
    DESCRIBED_END
    void Show(const TableSortComponent& sorting);
    TableSortComponent::Choices Choices() const;
    void OnSelectAllFilter() { SetFilterButtonState(true); }
    void OnSelectNoneFilter() { SetFilterButtonState(false); }
private:
    void SetFilterButtonState(bool isSelected);
    std::vector<std::pair<std::string, WeakRef<MultiStateButton>>> mButtons;  // by their filters' keys
    // buttons of filters that hide items while selected; "all" and "none" leave these buttons alone
    std::vector<WeakRef<MultiStateButton>> mHiding;
};

// The popup in which the player chooses how a list is sorted, and what it shows. The choices take effect when the popup
// closes.
class TableSortPopup : public DialogController {
    DESCRIBED(TableSortPopup, DialogController)
public:
    REQUIRED_FIELD(WeakRef<RadioButtonList>, m_SortButtonList);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_TableContainer);
    FIELD(TemplateRef, m_SectionTemplate);
    FIELD(WeakRef<SceneObject>, m_SortTab);  // hidden where there is only one way to sort
    DESCRIBED_END
    void InitDialog(TableSortInitData& record);
    void Close() override;
private:
    WeakRef<TableSortComponent> mSorting;
    std::vector<WeakRef<TableSortSection>> mSections;
    bool mEventFired = false;
};

}  // namespace qd
