#pragma once
#include <span>
#include <string_view>

namespace qd {

// A theme that the server chooses for the war. The server's value `Name`, such as "textTheme", is a theme in the list
// at `Place`. Without it, the war has the theme `Default`. `Data` of the war's node links to the theme.
struct WarTheme {
    std::string_view Name, Data, Place, Default;
};

struct WarBoard {
    std::string_view Name;    // a letter, which is the key of the board's node below the war's node
    std::string_view Prefix;  // the beginning of the board's id on the server: "PA" in "PA_17"
};

// The differences between wars of sectors and wars of alliances.
struct WarKind {
    std::span<const WarBoard> Boards;
    std::string_view ActivityTheme;  // used until the server sends another one
    std::string_view Points;         // the text that says how many points a battle has earned
    std::string_view PrizeTheme;     // the theme of prizes whose place has no theme of its own
    WarTheme Themes[5];
};

}  // namespace qd
