#include "Game/UIControllers/Common/SortCategory.h"
#include "Platform/Base/TypeInfo.h"
#include <cmath>

namespace qd {

DESCRIBE_RECORD(SortRule::CustomSortOrderItem)
DESCRIBE_RECORD(SortRule)
DESCRIBE_RECORD(SortCategory)

constexpr std::string_view FACTIONS[] = {"Neutral", "Rebel", "Ivra", "IrSec", "Merc", "IrMil", "IrSpec", "AXIS",
    "Marauder", "Altairian", "Umbra", "Zovazuder", "Altairian,Umbra,Zovazuder", "Altairian,Umbra,Zovazuder,Spectre",
    "Spectre", "Liberatus", "Retrocitors", "RetroSyn", "Alliance", "NightfallCoalition", "Ivra_Expeditionary",
    "Saprophyte", "Guardians", "Corsairs"};
constexpr std::string_view HULLS[] = {"corvette", "frigate", "cruiser", "cutter", "battlecruiser", "battleship",
    "destroyer", "defender", "carrier", "flagship", "dreadnought"};

int SortRule::PositionOf(std::string_view value) const {
    if (customListType == CustomListType::None) {
        const auto found = std::ranges::find(SpecificOrdering, value, &CustomSortOrderItem::Value);
        return found == SpecificOrdering.end() ? 0 : found->Position;
    }
    const std::span<const std::string_view> order = customListType == CustomListType::Hull
        ? std::span<const std::string_view>(HULLS)
        : FACTIONS;
    const auto found = std::ranges::find(order, value);
    return found == order.end() ? 0 : static_cast<int>(found - order.begin());
}

SortRule::Key SortRule::KeyOf(const Context& thing, const Places& places) const {
    Key key;
    if (Comparison == ComparisonType::String) {
        if (StaticTypeOnly || !thing.TryGetValue(places.InThing, key.Text) || key.Text.empty())
            key.Text = thing.GetValueOrElse(places.InType, std::string_view());
        return UseSpecificOrdering ? Key{static_cast<double>(PositionOf(key.Text)), {}} : key;
    }
    const auto read = [&](auto value) {
        return StaticTypeOnly || !thing.TryGetValue(places.InThing, value)
            ? thing.GetValueOrElse(places.InType, decltype(value)())
            : value;
    };
    key.Number = Comparison == ComparisonType::Int ? read(0) : read(0.0f);
    if (std::isnan(key.Number)) key.Number = 0;  // it would have no place in any order
    return key;
}

int SortRule::Compare(const Key& x, const Key& y) const {
    int order = 0;
    if (x.Number != y.Number) order = x.Number < y.Number ? -1 : 1;
    else order = x.Text.compare(y.Text);
    return Descending ? -order : order;
}

int SortCategory::Compare(const Context& x, const Context& y) const {
    for (const SortRule& rule : SortRules) {
        const SortRule::Places places = rule.GetPlaces();
        if (const int result = rule.Compare(rule.KeyOf(x, places), rule.KeyOf(y, places))) return result;
    }
    return 0;
}

// Each value is read once, however often it is compared.
void SortCategory::Sort(std::vector<std::string>& paths) const {
    if (CustomSort) return CustomSort(paths);
    const size_t count = SortRules.size();
    std::vector<SortRule::Key> keys(paths.size() * count);
    std::vector<SortRule::Places> places;
    for (const SortRule& rule : SortRules) places.push_back(rule.GetPlaces());
    struct Row {
        double First;  // most things differ by the first rule's number: their keys needn't be looked up
        uint32_t Place;
    };
    std::vector<Row> order, missing;
    for (uint32_t i = 0; i < paths.size(); ++i) {
        const Context* thing = Context::Root().Exists(paths[i]);
        for (size_t rule = 0; thing && rule < count; ++rule)
            keys[i * count + rule] = SortRules[rule].KeyOf(*thing, places[rule]);
        const double first = count > 0 ? keys[i * count].Number : 0;
        (thing ? order : missing).push_back({count > 0 && SortRules[0].Descending ? -first : first, i});
    }
    std::ranges::stable_sort(order, [&](const Row& a, const Row& b) {
        if (a.First != b.First) return a.First < b.First;
        for (size_t rule = 0; rule < count; ++rule)
            if (const int result = SortRules[rule].Compare(keys[a.Place * count + rule], keys[b.Place * count + rule]))
                return result < 0;
        return false;
    });
    order.insert(order.end(), missing.begin(), missing.end());
    std::vector<std::string> sorted;
    sorted.reserve(paths.size());
    for (const Row& row : order) sorted.push_back(std::move(paths[row.Place]));
    paths = std::move(sorted);
}

}  // namespace qd
