#pragma once
#include "Game/UIControllers/Common/SortCategory.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include <functional>
#include <map>

namespace qd {

class ObjectController;

// One filter that the player can switch. Most come from the items themselves: each category that is among them.
struct FilterState {
    std::string Filter;  // its key, which no other one has
    std::string DisplayName;
    bool Selected = true;
    // For filters that a dialog adds: the items that are hidden while the filter isn't selected.
    std::function<bool(const Context&)> Matches = {};
    std::string FilterImage = {};  // of its button; none: that of the category
    bool ShowCustomFilter = true;  // false: hides them while it is selected
    bool CustomCheck = false;      // hides them in either case
    // "damage": a group of filters. While none of the group is selected, but one outside it is, the group hides
    // nothing.
    std::string_view About = {};
};

// Sorts and filters what a list shows, and keeps the player's choices. A dialog calls `ScrapeFilters` with all items,
// then fills its list with what `SortList` answers, again after each `OnFiltersChanged`.
class TableSortComponent : public ZelBehaviour {
    DESCRIBED(TableSortComponent, ZelBehaviour)
public:
    FIELD(std::vector<SortCategory>, m_SortFields);
    FIELD(std::string, filterOverrideName);  // how its filters are called in the popup
    FIELD(std::vector<WeakRef<TableSortComponent>>, additionalFilterComponents);  // whose filters hold, too
    // "dialog.crafting": the choices are kept under it; none: they aren't
    FIELD(std::string, m_ClientSettingsIdentifier);
    FIELD(std::vector<std::string>, m_MultipleSavedFilterSettings);  // for `SetCurrentSelectedFilters`
    FIELD(std::vector<std::string>, m_IgnoredFilters);               // never offered
    // "Gun,Heavy": an item's categories, here or in its type
    FIELD(std::string, m_FilterContextPath) = "filters";
    FIELD(std::string, m_BackupFilterContextPath);  // read if an item has none there
    FIELD(WeakRef<Label>, m_SortedByLabel);
    FIELD(WeakRef<Label>, m_FilterLabel);
    FIELD(WeakRef<MultiStateButton>, m_SortButton);
    FIELD(WeakRef<SceneObject>, m_HidesSome);                // seen while a filter takes something away
    FIELD(bool, m_Descending) = false;                       // the filters, by their categories' "sortOrder"
    FIELD(std::string, m_SpecialIgnoreFilter);               // items whose "filter" has this always stay
    FIELD(bool, ignoreDefaultFilterContextLookups) = false;  // only the dialog's own filters hold
    METHOD(SpawnSortDialog);
    DESCRIBED_END

    void ScrapeFilters(const std::vector<std::string>& paths);  // from the root; what the player chose stays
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
    void ClearCustomFilters() { mCustomFilterRules.clear(); }  // seen with the next scrape
    // A sort category of the dialog's own, perhaps with code in place of rules. A selected one holds at once.
    void AddCustomSort(SortCategory category);
    void Reveal(const std::string& path);  // an item that the player comes for: what hides it is switched off
    bool IsFilterSelected(std::string_view key) const;
    const std::vector<FilterState>& Filters() const { return mFilterStates; }
    const SortCategory* CurrentCategory() const {
        return mSortCategory >= 0 ? &m_SortFields[static_cast<size_t>(mSortCategory)] : nullptr;
    }
    int CurrentCategoryIndex() const { return mSortCategory; }

    void SaveSettings();                                                // also with each choice of the player
    void SetCurrentSelectedFilters(std::string_view variant);           // each variant keeps its own choices
    void ToggleSort(bool isVisible) { Object().SetActive(isVisible); }  // the button and its labels
    void SpawnSortDialog();
    using Choices = std::map<std::string, bool, std::less<>>;            // by the filters' keys
    void SetChoices(int category, const std::vector<Choices>& filters);  // its own, then the additional components'

    Event<bool> OnFiltersChanged;  // true: by the player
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
    std::string mAdditionalFilterString;  // ".VARIANT"
    int mSortCategory = -1;               // -1: the items stay in their order
    bool mLoaded = false;
};

}  // namespace qd
