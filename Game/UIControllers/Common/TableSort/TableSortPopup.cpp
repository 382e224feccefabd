#include "Game/UIControllers/Common/TableSort/TableSortPopup.h"
#include "Game/UIControllers/Common/Bound/ItemParts.h"
#include "Game/UIControllers/Common/Radio/RadioButtonList.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(TableFilterSection)
DESCRIBE(TableSortPopup)

static const RegisteredDialog SORT_DIALOGS[] = {{"SortPopup", 45, 0, "UIAssets/UI/Sorting/SortingPopupDialog.template",
    &RegisteredDialogs::Add<TableSortPopup, TableSortInitData>}};
static const RegisteredDialogs SORTING(SORT_DIALOGS);

void TableFilterSection::Show(const TableSortComponent& sorting) {
    if (m_Title)
        m_Title->SetText(sorting.filterOverrideName.empty() ? "[/s.sort_filters]" : sorting.filterOverrideName);
    const Template* made = m_FilterButtonTemplate.Get();
    if (!made) return;
    for (const FilterState& filter : sorting.Filters()) {
        SceneObject& object = AddRowTo(*m_Filters, *made);
        auto* button = object.Get<MultiStateButton>();
        mButtons.emplace_back(filter.Filter, button);
        if (!filter.ShowCustomFilter) mHiding.emplace_back(button);
        if (button) button->SetSelected(filter.Selected);
        if (auto* label = object.GetInSubtree<ContextLabelComponent>(Inactive::INCLUDE))
            label->SetText(filter.DisplayName);
        auto* category = object.GetInSubtree<ContextCategoryBindComponent>(Inactive::INCLUDE);
        if (!category) continue;
        if (filter.Matches) category->OverrideImage(filter.FilterImage);
        else category->SetCategory(filter.Filter);
    }
    for (const auto& button : m_AllAndNone)
        if (button) button->SetActive(mHiding.size() < mButtons.size());
}

TableSortComponent::Choices TableFilterSection::Choices() const {
    TableSortComponent::Choices choices;
    for (const auto& [key, button] : mButtons) choices[key] = button && button->Selected();
    return choices;
}

void TableFilterSection::SetFilterButtonState(bool isSelected) {
    for (const auto& [key, button] : mButtons)
        if (button && std::ranges::none_of(mHiding, [&](const auto& one) { return one.Get() == button.Get(); }))
            button->SetSelected(isSelected);
}

void TableSortPopup::InitDialog(TableSortInitData& record) {
    mSorting = record.Sorting;
    if (!mSorting) return Close();
    for (const SortCategory& category : mSorting->m_SortFields)
        m_SortButtonList->AddButton(category.DisplayName, ToText(m_SortButtonList->GetRadioButtonListLength()));
    m_SortButtonList->SelectButtonByIdentifier(ToText(std::max(mSorting->CurrentCategoryIndex(), 0)));
    if (m_SortTab) m_SortTab->SetActive(mSorting->m_SortFields.size() > 1);
    std::vector<TableSortComponent*> all{mSorting.Get()};
    for (const auto& other : mSorting->additionalFilterComponents) all.push_back(other.Get());
    for (const TableSortComponent* sorting : all) {
        const Template* made = m_SectionTemplate.Get();
        auto* section = made && sorting && !sorting->Filters().empty()
            ? AddRowTo(*m_TableContainer, *made).Get<TableFilterSection>()
            : nullptr;
        mSections.emplace_back(section);
        if (section) section->Show(*sorting);
    }
}

void TableSortPopup::Close() {
    if (!std::exchange(mEventFired, true) && mSorting) {
        int category = -1;
        if (!FromText(m_SortButtonList->SelectedItem(), category)) category = -1;
        std::vector<TableSortComponent::Choices> filters;
        for (const auto& section : mSections)
            filters.push_back(section ? section->Choices() : TableSortComponent::Choices());
        mSorting->SetChoices(category, filters);
    }
    DialogController::Close();
}

}  // namespace qd
