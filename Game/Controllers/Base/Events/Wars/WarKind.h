#pragma once
#include <span>
#include <string_view>

namespace qd {

// Where a property such as "textTheme" leads, and where it does without one.
struct WarTheme {
    std::string_view Name, Data, Place, Default;
};

struct WarBoard {
    std::string_view Name;    // a letter, by which the war's node has it
    std::string_view Prefix;  // of the name by which the server knows it
};

// What distinguishes the wars between sectors from those between alliances.
struct WarKind {
    std::span<const WarBoard> Boards;  // in the order of the dialog
    std::string_view ActivityTheme;    // unless the server names one
    std::string_view Points;           // what a battle brings
    std::string_view PrizeTheme;       // of places that have none of their own
    WarTheme Themes[5];
};

}  // namespace qd
