#include "Game/UIControllers/Common/SortCategory.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/TypeInfo.h"
#include <bit>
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
    if (customListType == FixedOrder::None) {
        const auto found = std::ranges::find(SpecificOrdering, value, &CustomSortOrderItem::Value);
        return found == SpecificOrdering.end() ? 0 : found->Position;
    }
    const std::span<const std::string_view> order = customListType == FixedOrder::Hull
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
        if (UseSpecificOrdering) return {static_cast<double>(PositionOf(key.Text)), {}};
        Key letters;
        AppendLower(letters.Text, key.Text);  // otherwise, "Lance" would come before "ion gun"
        return letters;
    }
    const auto read = [&](auto value) {
        return StaticTypeOnly || !thing.TryGetValue(places.InThing, value)
            ? thing.GetValueOrElse(places.InType, decltype(value)())
            : value;
    };
    key.Number = Comparison == ComparisonType::Int ? read(0) : read(0.0f);
    if (std::isnan(key.Number)) key.Number = 0;  // "not a number" can't be compared
    return key;
}

int SortRule::Compare(const Key& x, const Key& y) const {
    int order = 0;
    if (x.Number != y.Number) order = x.Number < y.Number ? -1 : 1;
    else order = x.Text.compare(y.Text);
    return Descending ? -order : order;
}

uint32_t SortRule::RankOf(const Key& key) const {
    constexpr uint32_t SIGN = 1u << 31;
    uint32_t rank = 0;
    if (Comparison == ComparisonType::Float) {
        // adding 0 turns -0 into 0
        const auto bits = std::bit_cast<uint32_t>(static_cast<float>(key.Number) + 0.0f);
        // The bits of a positive float grow with the number, but those of a negative one shrink. This changes the bits
        // so that a greater number always has a greater rank.
        rank = bits & SIGN ? ~bits : bits | SIGN;
    } else rank = static_cast<uint32_t>(static_cast<int>(key.Number)) ^ SIGN;
    return Descending ? ~rank : rank;
}

std::vector<ListedItem> ListedItem::At(const std::vector<std::string>& paths) {
    std::vector<ListedItem> things;
    things.reserve(paths.size());
    for (const std::string& path : paths) things.push_back({&path, Context::Root().Exists(path)});
    return things;
}

std::vector<std::string> ListedItem::PathsOf(const std::vector<ListedItem>& things) {
    std::vector<std::string> paths;
    paths.reserve(things.size());
    for (const ListedItem& thing : things) paths.push_back(*thing.Path);
    return paths;
}

// To be fast, this reads each value only once.
void SortCategory::Sort(std::vector<ListedItem>& things) const {
    if (CustomSort) return CustomSort(things);

    struct Row {
        uint64_t First;
        uint32_t Place;
    };

    size_t ranked = 0;
    while (ranked < 2 && ranked < SortRules.size() && SortRules[ranked].HasNumbers()) ++ranked;
    const size_t others = SortRules.size() - ranked;
    std::vector<SortRule::Places> places;
    for (const SortRule& rule : SortRules) places.push_back(rule.GetPlaces());
    std::vector<SortRule::Key> keys(things.size() * others);
    std::vector<Row> rows;
    rows.reserve(things.size());
    for (uint32_t i = 0; i < things.size(); ++i) {
        if (!things[i].Thing) continue;
        Row row{0, i};
        for (size_t rule = 0; rule < SortRules.size(); ++rule) {
            SortRule::Key key = SortRules[rule].KeyOf(*things[i].Thing, places[rule]);
            if (rule < ranked) row.First = row.First << 32 | SortRules[rule].RankOf(key);
            else keys[i * others + rule - ranked] = std::move(key);
        }
        rows.push_back(row);
    }
    std::ranges::sort(rows, [&](const Row& a, const Row& b) {
        if (a.First != b.First) return a.First < b.First;
        for (size_t i = 0; i < others; ++i)
            if (const int result = SortRules[ranked + i].Compare(
                    keys[a.Place * others + i], keys[b.Place * others + i]))
                return result < 0;
        return a.Place < b.Place;
    });
    std::vector<ListedItem> sorted;
    sorted.reserve(things.size());
    for (const Row& row : rows) sorted.push_back(things[row.Place]);
    std::ranges::copy_if(things, std::back_inserter(sorted), [](const ListedItem& thing) { return !thing.Thing; });
    things = std::move(sorted);
}

}  // namespace qd
