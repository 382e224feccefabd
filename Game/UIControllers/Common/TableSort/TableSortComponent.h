#pragma once
#include "Game/UIControllers/Common/SortCategory.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include <functional>
#include <map>

namespace qd {

class ObjectController;

// One filter that the player can switch on and off. Most are the categories of the listed items.
struct FilterState {
    std::string Filter;  // the filter's key, which is unique
    std::string DisplayName;
    bool Selected = true;
    // For filters that a dialog adds: the items that are hidden while the filter isn't selected.
    std::function<bool(const Context&)> Matches = {};
    std::string FilterImage = {};  // the button's picture; if empty, that of the category
    bool ShowCustomFilter = true;  // false: hides the items that it matches while the filter is selected
    bool CustomCheck = false;      // hides the items that it matches, whether the filter is selected or not
    // The group of filters to which this one belongs, such as "damage". If no filter of the group is selected, but a
    // filter outside the group is, the group hides nothing.
    std::string_view About = {};
};

// Sorts and filters what a list shows, and stores the player's choices. A dialog calls `ScrapeFilters` with all items,
// and then fills its list with the result of `SortList`. It does the latter again after each `OnFiltersChanged`.
class TableSortComponent : public ZelBehaviour {
    DESCRIBED(TableSortComponent, ZelBehaviour)
public:
    FIELD(std::vector<SortCategory>, m_SortFields);
    FIELD(std::string, filterOverrideName);  // the title of its filters in the popup
    // components whose filters apply to this list, too
    FIELD(std::vector<WeakRef<TableSortComponent>>, additionalFilterComponents);
    // The client setting that keeps the choices, such as "dialog.crafting". If empty, they aren't kept.
    FIELD(std::string, m_ClientSettingsIdentifier);
    FIELD(std::vector<std::string>, m_MultipleSavedFilterSettings);  // the variants for `SetCurrentSelectedFilters`
    FIELD(std::vector<std::string>, m_IgnoredFilters);               // the keys of filters that are never offered
    // The key of an item's categories, such as "Gun,Heavy". The value may be in the item or in its type.
    FIELD(std::string, m_FilterContextPath) = "filters";
    FIELD(std::string, m_BackupFilterContextPath);  // another key, for items without categories at the first one
    FIELD(WeakRef<Label>, m_SortedByLabel);
    FIELD(WeakRef<Label>, m_FilterLabel);
    FIELD(WeakRef<MultiStateButton>, m_SortButton);
    FIELD(WeakRef<SceneObject>, m_HidesSome);   // shown while filters hide some items
    FIELD(bool, m_Descending) = false;          // sorts the filters backwards by their categories' "sortOrder"
    FIELD(std::string, m_SpecialIgnoreFilter);  // items with this word in "filter" are always shown
    FIELD(bool, ignoreDefaultFilterContextLookups) = false;  // only filters that the dialog has added apply
    METHOD(SpawnSortDialog);
    DESCRIBED_END

    // Makes a filter for each category of these items. The player's choices stay.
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
    void ClearCustomFilters() { mCustomFilterRules.clear(); }  // takes effect with the next `ScrapeFilters`
    // Adds a way to sort, perhaps with code in place of rules. If it is `Selected`, it is used at once.
    void AddCustomSort(SortCategory category);
    void Reveal(const std::string& path);  // switches off the filters that hide this item
    bool IsFilterSelected(std::string_view key) const;
    const std::vector<FilterState>& Filters() const { return mFilterStates; }
    const SortCategory* CurrentCategory() const {
        return mSortCategory >= 0 ? &m_SortFields[static_cast<size_t>(mSortCategory)] : nullptr;
    }
    int CurrentCategoryIndex() const { return mSortCategory; }

    void SaveSettings();                                       // is also called after each choice of the player
    void SetCurrentSelectedFilters(std::string_view variant);  // each variant keeps its own choices
    void ToggleSort(bool isVisible) { Object().SetActive(isVisible); }  // shows or hides the button and its labels
    void SpawnSortDialog();
    using Choices = std::map<std::string, bool, std::less<>>;  // whether filters are selected, by their keys
    // `filters` contains the choices for this component's own filters, followed by those for each additional component.
    void SetChoices(int category, const std::vector<Choices>& filters);

    Event<bool> OnFiltersChanged;  // true if the player has changed them
protected:
    void OnCreated() override;
private:
    bool TakeChoices(const Choices& selected);
    void FilterList(std::vector<ListedThing>& things) const;
    std::vector<ContextPath> FilterPlaces() const;
    bool Passes(std::string_view value) const;
    bool IsLeftOpen(const FilterState& filter) const;
    void ChooseUsualCategory();
    void UpdateLabels();
    void LoadSettings();
    std::string FilterSetting() const { return m_ClientSettingsIdentifier + mAdditionalFilterString + ".filter"; }
    std::vector<FilterState> mFilterStates, mCustomFilterRules;
    std::string mAdditionalFilterString;  // ".VARIANT", a part of the setting's name
    int mSortCategory = -1;               // -1: the items stay in their order
    bool mLoaded = false;
};

}  // namespace qd
