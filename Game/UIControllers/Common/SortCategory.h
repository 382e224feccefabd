// How the player's lists are sorted.
#pragma once
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Describe.h"
#include <functional>

namespace qd {

// One value by which things are compared.
struct SortRule {
    enum class ComparisonType { Float, String, Int };
    enum class CustomListType { None, Faction, Hull };  // a known order of texts in place of the alphabet
    struct CustomSortOrderItem {
        DESCRIBED_RECORD(CustomSortOrderItem)
        FIELD(std::string, Value);
        FIELD(int, Position) = 0;
        DESCRIBED_END
    };
    DESCRIBED_RECORD(SortRule)
    FIELD(std::string, DataName);  // looked for in the thing, then in its type
    FIELD(bool, Descending) = false;
    FIELD(ComparisonType, Comparison) = ComparisonType::Float;
    FIELD(bool, StaticTypeOnly) = false;  // only in its type
    FIELD(bool, UseSpecificOrdering) = false;
    FIELD(std::vector<CustomSortOrderItem>, SpecificOrdering);
    FIELD(CustomListType, customListType) = CustomListType::None;
    DESCRIBED_END
    struct Key {
        double Number = 0;
        std::string Text;
    };  // the value of one thing
    struct Places {
        ContextPath InThing, InType;
    };  // prepared once for many things
    Places GetPlaces() const { return {ContextPath(DataName), ContextPath("type." + DataName)}; }
    Key KeyOf(const Context& thing, const Places& places) const;
    int Compare(const Key& x, const Key& y) const;  // negative, 0 or positive
    bool HasNumbers() const { return Comparison != ComparisonType::String || UseSpecificOrdering; }
    uint32_t RankOf(const Key& key) const;  // of a number: ranks sort as the keys do
private:
    int PositionOf(std::string_view value) const;  // one that isn't listed is like the first
};

// A row of a list, looked up once.
struct ListedThing {
    static std::vector<ListedThing> At(const std::vector<std::string>& paths);  // from the root
    static std::vector<std::string> PathsOf(const std::vector<ListedThing>& things);
    const std::string* Path;  // in the list that was given
    const Context* Thing;     // null when it isn't there
};

// An entry of a list's sorting menu. Things that are equal by all rules keep their order.
struct SortCategory {
    DESCRIBED_RECORD(SortCategory)
    FIELD(std::string, DisplayName);
    FIELD(std::vector<SortRule>, SortRules);
    FIELD(bool, Selected) = false;  // at first
    DESCRIBED_END
    std::function<void(std::vector<ListedThing>& things)> CustomSort;  // in place of the rules
    void Sort(std::vector<ListedThing>& things) const;                 // what isn't there comes last
};

}  // namespace qd
