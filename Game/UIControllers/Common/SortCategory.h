#pragma once
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Describe.h"
#include <functional>

namespace qd {

// One value by which the items of a list are compared.
struct SortRule {
    enum class ComparisonType { Float, String, Int };
    // texts that are sorted in a fixed order instead of by the alphabet
    enum class FixedOrder { None, Faction, Hull };
    struct CustomSortOrderItem {
        DESCRIBED_RECORD(CustomSortOrderItem)
        FIELD(std::string, Value);
        FIELD(int, Position) = 0;
        DESCRIBED_END
    };
    DESCRIBED_RECORD(SortRule)
    FIELD(std::string, DataName);  // the key of the value, in the item or in its type
    FIELD(bool, Descending) = false;
    FIELD(ComparisonType, Comparison) = ComparisonType::Float;
    FIELD(bool, StaticTypeOnly) = false;  // reads the value only from the item's type
    FIELD(bool, UseSpecificOrdering) = false;
    FIELD(std::vector<CustomSortOrderItem>, SpecificOrdering);
    FIELD(FixedOrder, customListType) = FixedOrder::None;
    DESCRIBED_END
    struct Key {
        double Number = 0;
        std::string Text;
    };
    struct Places {
        ContextPath InThing, InType;
    };  // the paths of the value in the item and in the item's type
    Places GetPlaces() const { return {ContextPath(DataName), ContextPath("type." + DataName)}; }
    Key KeyOf(const Context& thing, const Places& places) const;
    // negative if `x` comes first, positive if `y` does, 0 if they are equal
    int Compare(const Key& x, const Key& y) const;
    bool HasNumbers() const { return Comparison != ComparisonType::String || UseSpecificOrdering; }
    uint32_t RankOf(const Key& key) const;  // only for numbers
private:
    // the text's place in the fixed order; 0 if the order doesn't contain it
    int PositionOf(std::string_view value) const;
};

// An item of a list. Its node in the data tree is looked up only once.
struct ListedItem {
    static std::vector<ListedItem> At(const std::vector<std::string>& paths);  // the paths must be absolute
    static std::vector<std::string> PathsOf(const std::vector<ListedItem>& things);
    const std::string* Path;  // points into the list that `At` was given
    const Context* Thing;     // null if the item doesn't exist
};

// An entry of the menu in which the player chooses how a list is sorted.
struct SortCategory {
    DESCRIBED_RECORD(SortCategory)
    FIELD(std::string, DisplayName);
    FIELD(std::vector<SortRule>, SortRules);
    FIELD(bool, Selected) = false;
    DESCRIBED_END
    std::function<void(std::vector<ListedItem>& things)> CustomSort;  // replaces the rules if it is set
    void Sort(std::vector<ListedItem>& things) const;                 // items that don't exist come last
};

}  // namespace qd
