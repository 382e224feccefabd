#include "Game/UIControllers/Common/SortCategory.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(SortRule::CustomSortOrderItem)
DESCRIBE_RECORD(SortRule)
DESCRIBE_RECORD(SortCategory)

constexpr std::string_view FACTIONS[] = {"Neutral", "Rebel", "Ivra", "IrSec", "Merc", "IrMil", "IrSpec", "AXIS", "Marauder", "Altairian", "Umbra", "Zovazuder",
    "Altairian,Umbra,Zovazuder", "Altairian,Umbra,Zovazuder,Spectre", "Spectre", "Liberatus", "Retrocitors", "RetroSyn", "Alliance", "NightfallCoalition",
    "Ivra_Expeditionary", "Saprophyte", "Guardians", "Corsairs"};
constexpr std::string_view HULLS[] = {"corvette", "frigate", "cruiser", "cutter", "battlecruiser", "battleship", "destroyer", "defender", "carrier", "flagship", "dreadnought"};

int SortRule::PositionOf(std::string_view value) const {
    if (customListType == CustomListType::None) {
        const auto found = std::ranges::find(SpecificOrdering, value, &CustomSortOrderItem::Value);
        return found == SpecificOrdering.end() ? 0 : found->Position;
    }
    const std::span<const std::string_view> order = customListType == CustomListType::Hull ? std::span<const std::string_view>(HULLS) : FACTIONS;
    const auto found = std::ranges::find(order, value);
    return found == order.end() ? 0 : static_cast<int>(found - order.begin());
}

int SortRule::Compare(const Context& x, const Context& y) const {
    const std::string inType = "type." + DataName;
    const auto sign = [&](auto a, auto b) { return (a < b ? -1 : b < a ? 1 : 0) * (Descending ? -1 : 1); };
    if (Comparison == ComparisonType::String) {
        const auto text = [&](const Context& of) {
            std::string value = StaticTypeOnly ? std::string() : of.GetValueOrElse(DataName, std::string_view());
            return value.empty() ? of.GetValueOrElse(inType, std::string_view()) : value;
        };
        const std::string a = text(x), b = text(y);
        return UseSpecificOrdering ? sign(PositionOf(a), PositionOf(b)) : sign(a, b);
    }
    const auto number = [&](const Context& of) {
        float value = 0;
        if (StaticTypeOnly || !of.TryGetValue(DataName, value)) value = of.GetValueOrElse(inType, 0.0f);
        return value;
    };
    return sign(number(x), number(y));
}

int SortCategory::Compare(const Context& x, const Context& y) const {
    for (const SortRule& rule : SortRules)
        if (const int result = rule.Compare(x, y)) return result;
    return 0;
}
void SortCategory::Sort(std::vector<std::string>& paths) const {
    std::ranges::stable_sort(paths, [this](const std::string& a, const std::string& b) {
        const Context* x = Context::Root().Exists(a);
        const Context* y = Context::Root().Exists(b);
        return x && y ? Compare(*x, *y) < 0 : x && !y;
    });
}

}  // namespace qd
