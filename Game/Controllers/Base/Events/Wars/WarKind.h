#pragma once
#include <string_view>

namespace qd {

// Where a property such as "textTheme" leads, and where it does without one.
struct WarTheme {
    std::string_view Name, Data, Place, Default;
};

// What distinguishes the wars between sectors from those between alliances.
struct WarKind {
    std::string_view Boards;         // a letter each, in the order of the dialog
    std::string_view Prefixes[4];    // by which the server knows them, in the same order
    std::string_view ActivityTheme;  // unless the server names one
    std::string_view Points;         // what a battle brings
    WarTheme Themes[5];
};

}  // namespace qd
