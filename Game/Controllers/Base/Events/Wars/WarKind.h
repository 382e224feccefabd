#pragma once
#include <span>
#include <string_view>

namespace qd {

// A part of the war's look, such as its texts. `Place` is the list of themes for this part. The server writes the key
// of one theme to the value `Name` of the war's node. The client then links the value `Data` to that theme. Until then,
// `Data` is linked to the theme `Default`.
struct WarTheme {
    std::string_view Name, Data, Place, Default;
};

struct WarBoard {
    std::string_view Name;    // a letter: the key of this ranking in the war's node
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
