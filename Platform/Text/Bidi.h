// Bidirectional text: Hebrew, Arabic and some other scripts run from right to left, numbers and foreign words among
// them from left to right, and Arabic letters join. Strings keep their characters in the order in which they are typed;
// these functions compute the order in which they are drawn.
#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace qd {

// Whether the character may belong to a script that runs from right to left. Texts without any need no reordering.
inline bool IsRightToLeft(char32_t character) {
    return character >= 0x590
        && (character < 0x900 || (character >= 0xFB1D && character < 0xFE00)
            || (character >= 0xFE70 && character < 0xFEFF) || (character >= 0x10800 && character < 0x11000)
            || (character >= 0x1E800 && character < 0x1F000));
}
bool HasRightToLeft(std::string_view text);
// By the text's first letter, which decides the direction of a whole paragraph.
bool BeginsRightToLeft(std::string_view text);

struct BidiCharacter {
    char32_t Shown;         // the character to draw: a letter joined to its neighbours, or a mirrored bracket
    uint8_t Level = 0;      // odd: from right to left; a part with a higher level is inside one with a lower level
    uint8_t Paragraph = 0;  // the level of its paragraph
};

// Computes the levels of a paragraph's characters, and joins its letters. Before the call, `Shown` has the characters
// as they were typed.
void ResolveBidi(std::span<BidiCharacter> paragraph);

// The indices of a line's characters in the order in which they are drawn, from left to right.
std::vector<uint32_t> VisualIndices(std::span<const BidiCharacter> line);

// A line with its characters in the order in which they are drawn, from left to right.
std::string VisualOrder(std::string_view line);

// Encloses a value in isolate characters, so that it doesn't change the order of the text that it is put into. Only
// text that runs from right to left needs them.
std::string BidiIsolated(std::string_view value);
// Removes what `BidiIsolated` has added, for a text that is only the value.
std::string_view WithoutBidiIsolation(std::string_view text);

}  // namespace qd
