#pragma once
#include "Game/UIControllers/Common/SortCategory.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include <functional>
#include <map>

namespace qd {

class ObjectController;

// One filter that the player can switch on and off. Most filters are for a category of the listed items.
struct FilterState {
    std::string Filter;  // the unique key of the filter
    std::string DisplayName;
    bool Selected = true;
    // Only for filters that a dialog adds: whether an item belongs to the filter. While the filter isn't selected, its
    // items are hidden.
    std::function<bool(const Context&)> Matches = {};
    std::string FilterImage = {};  // the picture on the filter's button; if empty, the picture of the category
    // if false, the filter works the other way round: its items are hidden while it is selected
    bool ShowCustomFilter = true;
    // if true, `Matches` alone decides which items are hidden, whether this filter is selected or not
    bool CustomCheck = false;
    // The group to which this filter belongs, such as "damage". If the player has selected filters of other groups but
    // none of this one, this group hides nothing.
    std::string_view Group = {};
};

// Sorts and filters the items of a list, and stores the player's choices. A dialog calls `ScrapeFilters` with all
// items, and fills its list with the result of `SortList`. After each `OnFiltersChanged` it calls `SortList` again.
class TableSortComponent : public ZelBehaviour {
    DESCRIBED(TableSortComponent, ZelBehaviour)
public:
    FIELD(std::vector<SortCategory>, m_SortFields);
    // the title above the filters in the popup for sorting; empty: the usual title
    FIELD(std::string, filterOverrideName);
    // the filters of these components are also applied to this list
    FIELD(std::vector<WeakRef<TableSortComponent>>, additionalFilterComponents);
    // The name of the client setting that stores the choices, such as "dialog.crafting". If empty, they aren't stored.
    FIELD(std::string, m_ClientSettingsIdentifier);
    // the variants that `SetCurrentSelectedFilters` accepts
    FIELD(std::vector<std::string>, m_MultipleSavedFilterSettings);
    FIELD(std::vector<std::string>, m_IgnoredFilters);
    // The key of an item's categories, whose value is a list such as "Gun,Heavy". It may be in the item or in its type.
    FIELD(std::string, m_FilterContextPath) = "filters";
    // The key that is used for items without a value at `m_FilterContextPath`.
    FIELD(std::string, m_BackupFilterContextPath);
    FIELD(WeakRef<Label>, m_SortedByLabel);
    FIELD(WeakRef<Label>, m_FilterLabel);
    FIELD(WeakRef<MultiStateButton>, m_SortButton);
    FIELD(WeakRef<SceneObject>, m_HidesSome);  // shown while at least one item is hidden by a filter
    // Filters are sorted by the "sortOrder" of their categories. If this is true, the highest one comes first.
    FIELD(bool, m_Descending) = false;
    FIELD(std::string, m_SpecialIgnoreFilter);  // items whose "filter" contains this word are shown in every category
    // if true, the items' categories are ignored, and only the filters that the dialog has added are used
    FIELD(bool, ignoreDefaultFilterContextLookups) = false;
    METHOD(SpawnSortDialog);
    DESCRIBED_END

    // Makes a filter for each category of these items. Filters that exist already stay selected or unselected.
    void ScrapeFilters(const std::vector<std::string>& paths);
    std::vector<std::string> SortList(const std::vector<std::string>& paths);
    std::vector<Ref<ObjectController>> SortList(const std::vector<Ref<ObjectController>>& controllers);
    template <class Row> std::vector<Row> SortRows(const std::vector<Row>& rows, std::string Row::* path) {
        std::vector<std::string> paths;
        std::map<std::string_view, const Row*> byPath;
        for (const Row& row : rows) {
            paths.push_back(row.*path);
            byPath.emplace(row.*path, &row);
        }
        std::vector<Row> sorted;
        for (const std::string& shown : SortList(paths)) sorted.push_back(*byPath.at(shown));
        return sorted;
    }

    void AddCustomFilter(FilterState filter);
    // the next call of `ScrapeFilters` removes the filters that the dialog has added
    void ClearCustomFilters() { mCustomFilterRules.clear(); }
    // Adds a way to sort. If its `Selected` is true, the list is sorted this way at once.
    void AddCustomSort(SortCategory category);
    void Reveal(const std::string& path);  // switches off the filters that hide this item
    bool IsFilterSelected(std::string_view key) const;
    const std::vector<FilterState>& Filters() const { return mFilterStates; }
    const SortCategory* CurrentCategory() const {
        return mSortCategory >= 0 ? &m_SortFields[static_cast<size_t>(mSortCategory)] : nullptr;
    }
    int CurrentCategoryIndex() const { return mSortCategory; }

    void SaveSettings();  // also called after each change by the player
    // Each tab of a dialog can have its own saved choices. `variant` is the name under which they are saved.
    void SetCurrentSelectedFilters(std::string_view variant);
    void ToggleSort(bool isVisible) { Object().SetActive(isVisible); }
    void SpawnSortDialog();
    using Choices = std::map<std::string, bool, std::less<>>;  // the keys of filters, and whether they are selected
    // `category` is the index of the way to sort. `filters` has an entry for this component, and then one for each of
    // `additionalFilterComponents`.
    void SetChoices(int category, const std::vector<Choices>& filters);

    Event<bool> OnFiltersChanged;  // passes true if the player has changed the choices
protected:
    void OnCreated() override;
private:
    bool TakeChoices(const Choices& selected);
    void FilterList(std::vector<ListedItem>& things) const;
    std::vector<ContextPath> FilterPlaces() const;
    bool Passes(std::string_view value) const;
    bool IsLeftOpen(const FilterState& filter) const;
    void ChooseUsualCategory();
    void UpdateLabels();
    void LoadSettings();
    std::string FilterSetting() const { return m_ClientSettingsIdentifier + mAdditionalFilterString + ".filter"; }
    std::vector<FilterState> mFilterStates, mCustomFilterRules;
    std::string mAdditionalFilterString;  // "." and the variant; appended to the name of the client setting
    int mSortCategory = -1;               // index of the way to sort; -1 means that the items keep their order
    bool mLoaded = false;
};

}  // namespace qd
