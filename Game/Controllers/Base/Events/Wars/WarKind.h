#pragma once
#include <span>
#include <string_view>

namespace qd {

// The server's property `Name`, such as "textTheme", chooses an entry of `Place`; without it, `Default` does. `Data` of
// the war's node is a redirect to that entry.
struct WarTheme {
    std::string_view Name, Data, Place, Default;
};

struct WarBoard {
    std::string_view Name;    // a letter, the board's key in the war's node
    std::string_view Prefix;  // the beginning of the board's id on the server, such as "PA_17"
};

// What distinguishes the wars between sectors from those between alliances.
struct WarKind {
    std::span<const WarBoard> Boards;  // in the order of the dialog
    std::string_view ActivityTheme;    // used unless the server names one
    std::string_view Points;           // the text for the points that a battle brings
    std::string_view PrizeTheme;       // the theme of prizes whose places name none
    WarTheme Themes[5];
};

}  // namespace qd
