#include "Game/UIControllers/Common/TableSort/TableSortComponent.h"
#include "Game/Controllers/ObjectController.h"
#include "Game/UIControllers/Common/TableSort/TableSortPopup.h"
#include "Lib/Core/Utils/TextFormat.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include <set>
#include <unordered_map>

namespace qd {

DESCRIBE(TableSortComponent)

void TableSortComponent::OnCreated() {
    ChooseUsualCategory();
    UpdateLabels();
}

// Chooses the category by which the list is sorted at first. A hidden page fills its list before `OnCreated` runs, so
// this is called when the list is filled, too.
void TableSortComponent::ChooseUsualCategory() {
    if (mSortCategory >= 0) return;
    for (size_t i = 0; i < m_SortFields.size(); ++i)
        if (m_SortFields[i].Selected) mSortCategory = static_cast<int>(i);
}

// ---- Making the filters ----

std::vector<ContextPath> TableSortComponent::FilterPlaces() const {
    std::vector<ContextPath> places;
    for (const std::string& path : {m_FilterContextPath, m_BackupFilterContextPath})
        if (!path.empty()) {
            places.emplace_back(path);
            places.emplace_back("type." + path);
        }
    return places;
}

static std::string_view FilterValue(const Context& item, const std::vector<ContextPath>& places) {
    for (const ContextPath& place : places)
        if (const std::string_view value = item.Item(place).Text(); !value.empty()) return value;
    return {};
}

static int OrderOfCategory(const FilterState& filter) {
    return Context::Root().GetValueOrElse("categories." + filter.Filter + ".sortOrder", 0);
}

void TableSortComponent::ScrapeFilters(const std::vector<std::string>& paths) {
    ChooseUsualCategory();
    std::vector<FilterState> found;
    std::set<std::string, std::less<>> values, keys(m_IgnoredFilters.begin(), m_IgnoredFilters.end());
    const std::vector<ContextPath> places = FilterPlaces();
    for (const std::string& path : paths) {
        const Context* item = Context::Root().Exists(path);
        const std::string_view value = item ? FilterValue(*item, places) : std::string_view();
        if (value.empty() || values.contains(value)) continue;
        std::string packed(value);
        values.insert(packed);
        std::erase(packed, ' ');
        for (const std::string_view key : Split(packed, ',')) {
            if (key.empty() || !keys.emplace(key).second) continue;
            const Context* category = Context::Root().Exists("categories." + std::string(key));
            if (!category) continue;
            const std::string name = category->GetValueOrElse("name", "");
            const auto before = std::ranges::find(mFilterStates, key, &FilterState::Filter);
            found.push_back({.Filter = std::string(key),
                .DisplayName = name.empty() ? std::string(key) : category->Process(name),
                .Selected = before == mFilterStates.end() || before->Selected});
        }
    }
    std::ranges::stable_sort(found, [this](int a, int b) { return m_Descending ? a > b : a < b; }, OrderOfCategory);
    for (FilterState& custom : mCustomFilterRules) {
        const auto before = std::ranges::find(mFilterStates, custom.Filter, &FilterState::Filter);
        if (before != mFilterStates.end()) custom.Selected = before->Selected;
        found.push_back(custom);
    }
    mFilterStates = std::move(found);
    // An empty list has no filters to which the saved choices could be applied. So they are loaded once the list has
    // items.
    if (paths.empty()) mLoaded = false;
    else if (!std::exchange(mLoaded, true)) LoadSettings();
    UpdateLabels();
    for (const auto& other : additionalFilterComponents)
        if (other) other->ScrapeFilters(paths);
}

void TableSortComponent::AddCustomFilter(FilterState filter) {
    if (std::ranges::find(mFilterStates, filter.Filter, &FilterState::Filter) == mFilterStates.end())
        mFilterStates.push_back(filter);
    mCustomFilterRules.push_back(std::move(filter));
}

void TableSortComponent::AddCustomSort(SortCategory category) {
    if (category.Selected) mSortCategory = static_cast<int>(m_SortFields.size());
    m_SortFields.push_back(std::move(category));
    UpdateLabels();
}

void TableSortComponent::Reveal(const std::string& path) {
    const Context* item = Context::Root().Exists(path);
    if (!item) return;
    const std::string_view value = FilterValue(*item, FilterPlaces());
    for (FilterState& filter : mFilterStates)
        if (filter.Matches ? filter.Matches(*item) : value.find(filter.Filter) != value.npos)
            filter.Selected = filter.ShowCustomFilter;
    UpdateLabels();
}

bool TableSortComponent::IsFilterSelected(std::string_view key) const {
    const auto found = std::ranges::find(mFilterStates, key, &FilterState::Filter);
    return found != mFilterStates.end() && found->Selected;
}

void TableSortComponent::UpdateLabels() {
    const auto show = [](const WeakRef<Label>& label, std::string_view text, const std::string& value) {
        if (!label) return;
        label->SetText(Context::Filled(text, {value}));
    };
    if (const SortCategory* category = CurrentCategory())
        show(m_SortedByLabel, "[/s.sort_by]", Context::Root().Process(category->DisplayName));
    // The text names the selected filters. Those that hide their items come last.
    std::string names, left;
    bool showsAll = true;
    for (const FilterState& filter : mFilterStates) {
        if (filter.ShowCustomFilter) showsAll &= filter.Selected;
        std::string& list = filter.ShowCustomFilter ? names : left;
        if (filter.Selected) (list += list.empty() ? "" : ", ") += filter.DisplayName;
    }
    if (m_HidesSome) m_HidesSome->SetActive(!showsAll || !left.empty());
    if (showsAll) names = left.empty() ? Context::Root().Process("[/s.sort_everything]") : left;
    else if (!left.empty()) (names += names.empty() ? "" : ", ") += left;
    if (names.empty()) names = Context::Root().Process("[/s.sort_nothing]");
    show(m_FilterLabel, "[/s.sort_showing]", names);
}

// ---- Applying the filters ----

// Whether the selected filters show an item with these categories. An item is also shown if none of its categories has
// a filter, since the player couldn't select one.
bool TableSortComponent::Passes(std::string_view value) const {
    bool hasFilter = false;
    for (const FilterState& filter : mFilterStates) {
        if (filter.Matches || value.find(filter.Filter) == value.npos) continue;
        if (filter.Selected) return true;
        hasFilter = true;
    }
    return !hasFilter;
}

bool TableSortComponent::IsLeftOpen(const FilterState& filter) const {
    const auto isAny = [&](auto isMeant) {
        return std::ranges::any_of(mFilterStates, [&](const FilterState& other) {
            return other.Selected && other.ShowCustomFilter && isMeant(other.Group == filter.Group);
        });
    };
    return !filter.Group.empty() && !isAny(std::identity()) && isAny(std::logical_not());
}

void TableSortComponent::FilterList(std::vector<ListedItem>& things) const {
    std::vector<const FilterState*> own;
    for (const FilterState& filter : mFilterStates)
        if (filter.Matches && (filter.CustomCheck || filter.ShowCustomFilter != filter.Selected) && !IsLeftOpen(filter))
            own.push_back(&filter);
    if (ignoreDefaultFilterContextLookups && own.empty()) return;
    const std::vector<ContextPath> places = FilterPlaces();
    // Many items have the same value, so the result for each value is kept.
    std::unordered_map<std::string_view, bool> known;
    std::erase_if(things, [&](const ListedItem& thing) {
        const Context* item = thing.Thing;
        if (!item) return true;
        const bool isSpecial = !m_SpecialIgnoreFilter.empty()
            && item->Item("filter").Text().find(m_SpecialIgnoreFilter) != std::string_view::npos;
        if (!ignoreDefaultFilterContextLookups && !isSpecial) {
            const std::string_view value = FilterValue(*item, places);
            const auto [entry, isNew] = known.try_emplace(value, false);
            if (isNew) entry->second = !value.empty() && Passes(value);
            if (!entry->second) return true;
        }
        return std::ranges::any_of(own, [&](const FilterState* filter) { return filter->Matches(*item); });
    });
}

std::vector<std::string> TableSortComponent::SortList(const std::vector<std::string>& paths) {
    if (m_SortButton) m_SortButton->SetButtonEnabled(!paths.empty());
    std::vector<ListedItem> shown = ListedItem::At(paths);
    FilterList(shown);
    for (const auto& other : additionalFilterComponents)
        if (other) other->FilterList(shown);
    if (const SortCategory* category = CurrentCategory()) category->Sort(shown);
    return ListedItem::PathsOf(shown);
}

std::vector<Ref<ObjectController>> TableSortComponent::SortList(const std::vector<Ref<ObjectController>>& controllers) {
    struct Row {
        std::string Path;
        Ref<ObjectController> Controller;
    };

    std::vector<Row> rows;
    for (const auto& controller : controllers) rows.push_back({controller->FullContextStr(), controller});
    std::vector<Ref<ObjectController>> shown;
    for (Row& row : SortRows(rows, &Row::Path)) shown.push_back(std::move(row.Controller));
    return shown;
}

// ---- The player's choices ----

void TableSortComponent::SpawnSortDialog() {
    auto record = New<TableSortInitData>();
    record->Sorting = this;
    UIManager::Inst().QueueDialog(record);
}

bool TableSortComponent::TakeChoices(const Choices& selected) {
    bool isChanged = false;
    for (FilterState& filter : mFilterStates)
        if (const auto choice = selected.find(filter.Filter); choice != selected.end())
            isChanged |= std::exchange(filter.Selected, choice->second) != choice->second;
    if (isChanged) UpdateLabels();
    return isChanged;
}

void TableSortComponent::SetChoices(int category, const std::vector<Choices>& filters) {
    bool isChanged = false;
    if (category >= 0 && category < std::ssize(m_SortFields) && std::exchange(mSortCategory, category) != category)
        isChanged = true;
    if (isChanged) UpdateLabels();
    for (size_t i = 0; i < filters.size(); ++i) {
        TableSortComponent* whose = i == 0 ? this : nullptr;
        if (i > 0 && i <= additionalFilterComponents.size()) whose = additionalFilterComponents[i - 1].Get();
        if (whose) isChanged |= whose->TakeChoices(filters[i]);
    }
    if (!isChanged) return;
    SaveSettings();  // the dialog may be closed at any time
    OnFiltersChanged.Raise(true);
}

// The player's choices are saved as a text:
// - "5:+Gun,Shield": there were five filters, and only these two were selected
// - "5:-Gun": all of them were selected except this one
// - "5:*": all were selected
// - "5:/": none was selected
// - "!": there are no saved choices
// The characters in `SEPARATORS` have a meaning in this text, so they are escaped in the keys of filters.

constexpr std::string_view SEPARATORS = "%,:";

static std::string EscapeKey(std::string_view key) {
    std::string text;
    for (const char c : key) {
        if (SEPARATORS.find(c) == SEPARATORS.npos) text += c;
        else text += fmt::format("%{:02X}", c);
    }
    return text;
}

void TableSortComponent::SetCurrentSelectedFilters(std::string_view variant) {
    if (std::ranges::find(m_MultipleSavedFilterSettings, variant) == m_MultipleSavedFilterSettings.end()) return;
    // Each variant, such as a tab of the dialog, has its own choices.
    if (const std::string kept = std::exchange(mAdditionalFilterString, "." + std::string(variant));
        kept != mAdditionalFilterString)
        mFilterStates.clear();
    mLoaded = false;
}

void TableSortComponent::SaveSettings() {
    for (const auto& other : additionalFilterComponents)
        if (other) other->SaveSettings();
    // the page was never opened, so its choices were never loaded, and saving would overwrite them
    if (m_ClientSettingsIdentifier.empty() || !mLoaded) return;
    ClientSettingsManager& settings = ClientSettingsManager::Inst();
    if (mSortCategory >= 0) settings.SetSetting(m_ClientSettingsIdentifier + ".sort", mSortCategory);
    const auto selected = static_cast<size_t>(std::ranges::count(mFilterStates, true, &FilterState::Selected)),
               count = mFilterStates.size();
    const bool listsSelected = selected <= count - selected;
    std::string keys;
    for (const FilterState& filter : mFilterStates)
        if (filter.Selected == listsSelected) {
            if (!keys.empty()) keys += ",";
            keys += EscapeKey(filter.Filter);
        }
    std::string choice = (listsSelected ? "+" : "-") + keys;
    if (selected == count) choice = "*";
    else if (selected == 0) choice = "/";
    settings.SetSetting(FilterSetting(), fmt::format("{}:{}", count, choice));
}

void TableSortComponent::LoadSettings() {
    if (m_ClientSettingsIdentifier.empty()) return;
    const ClientSettingsManager& settings = ClientSettingsManager::Inst();
    if (!m_SortFields.empty() && settings.HasSetting(m_ClientSettingsIdentifier + ".sort")) {
        const int category = settings.GetSettingOrElse(m_ClientSettingsIdentifier + ".sort", 0);
        mSortCategory = category >= 0 && category < std::ssize(m_SortFields) ? category : 0;
    }
    const std::string saved = settings.GetSettingOrElse(FilterSetting(), "");
    std::string_view choice = saved;
    if (const size_t colon = choice.find(':'); colon != choice.npos) {
        // If the text begins with the number of filters, it is valid only for the same number.
        if (int count = 0; FromText(choice.substr(0, colon), count) && count != std::ssize(mFilterStates)) return;
        choice.remove_prefix(colon + 1);
    }
    if (choice.empty() || choice[0] == '!') return;
    const char mode = choice[0];
    const std::vector<std::string_view> keys = Split(choice.substr(1), ',');
    const auto isListed = [&keys](const FilterState& filter) {
        return std::ranges::find(keys, EscapeKey(filter.Filter)) != keys.end();
    };
    // The choices may have been saved for another event, whose list had other filters. If none of those filters exists
    // here, applying the choices would hide all items.
    if (mode == '+' && std::ranges::none_of(mFilterStates, isListed)) return;
    for (FilterState& filter : mFilterStates)
        filter.Selected = mode == '*' || (mode != '/' && isListed(filter) == (mode == '+'));
}

}  // namespace qd
