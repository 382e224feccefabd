// The sorting of the player's lists.
#pragma once
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Describe.h"
#include <functional>

namespace qd {

// One value by which the items of a list are compared.
struct SortRule {
    enum class ComparisonType { Float, String, Int };
    enum class CustomListType { None, Faction, Hull };  // texts with a fixed order of their own instead of the alphabet
    struct CustomSortOrderItem {
        DESCRIBED_RECORD(CustomSortOrderItem)
        FIELD(std::string, Value);
        FIELD(int, Position) = 0;
        DESCRIBED_END
    };
    DESCRIBED_RECORD(SortRule)
    FIELD(std::string, DataName);  // the key of the value in the item, or else in its type
    FIELD(bool, Descending) = false;
    FIELD(ComparisonType, Comparison) = ComparisonType::Float;
    FIELD(bool, StaticTypeOnly) = false;  // looks for the value in the item's type alone
    FIELD(bool, UseSpecificOrdering) = false;
    FIELD(std::vector<CustomSortOrderItem>, SpecificOrdering);
    FIELD(CustomListType, customListType) = CustomListType::None;
    DESCRIBED_END
    struct Key {
        double Number = 0;
        std::string Text;
    };  // the value of one item
    struct Places {
        ContextPath InThing, InType;
    };  // made once for all items
    Places GetPlaces() const { return {ContextPath(DataName), ContextPath("type." + DataName)}; }
    Key KeyOf(const Context& thing, const Places& places) const;
    int Compare(const Key& x, const Key& y) const;  // negative, 0 or positive
    bool HasNumbers() const { return Comparison != ComparisonType::String || UseSpecificOrdering; }
    uint32_t RankOf(const Key& key) const;  // for numbers only; ranks have the same order as the keys
private:
    int PositionOf(std::string_view value) const;  // a value that isn't listed is treated like the first one
};

// An item of a list, whose node is looked up only once.
struct ListedThing {
    static std::vector<ListedThing> At(const std::vector<std::string>& paths);  // absolute paths
    static std::vector<std::string> PathsOf(const std::vector<ListedThing>& things);
    const std::string* Path;  // points into the given list
    const Context* Thing;     // null if the item doesn't exist
};

// An entry of a list's sorting menu. Items that are equal by all rules keep their order.
struct SortCategory {
    DESCRIBED_RECORD(SortCategory)
    FIELD(std::string, DisplayName);
    FIELD(std::vector<SortRule>, SortRules);
    FIELD(bool, Selected) = false;  // true for the entry that is selected at first
    DESCRIBED_END
    std::function<void(std::vector<ListedThing>& things)> CustomSort;  // used instead of the rules
    void Sort(std::vector<ListedThing>& things) const;                 // items that don't exist come last
};

}  // namespace qd
