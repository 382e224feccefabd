// Text in which some parts run from right to left ("bidirectional"), as in Hebrew and Arabic. Strings have their
// characters in the order in which they are typed. These functions find the order in which they are drawn.
#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace qd {

// Whether the character may belong to a script that runs from right to left. If a text has no such character, it can be
// drawn as it is.
inline bool IsRightToLeft(char32_t character) {
    return character >= 0x590
        && (character < 0x900 || (character >= 0xFB1D && character < 0xFE00)
            || (character >= 0xFE70 && character < 0xFEFF) || (character >= 0x10800 && character < 0x11000)
            || (character >= 0x1E800 && character < 0x1F000));
}
bool HasRightToLeft(std::string_view text);
// The first letter of a text decides its direction.
bool BeginsRightToLeft(std::string_view text);

struct BidiCharacter {
    char32_t Shown;  // the character to draw, such as a joined letter or a mirrored bracket
    // Odd if the character runs from right to left. In an English text, this is 1 for Hebrew words, and 2 for numbers
    // between them.
    uint8_t Level = 0;
    uint8_t Paragraph = 0;
};

// Sets the levels of a paragraph's characters, and replaces letters by their joined forms. Before the call, `Shown`
// must have the characters as they were typed.
void ResolveBidi(std::span<BidiCharacter> paragraph);

// Returns the positions of a line's characters, in the order in which they are drawn from left to right.
std::vector<uint32_t> VisualIndices(std::span<const BidiCharacter> line);

// Returns a line with its characters in the order in which they are drawn from left to right.
std::string VisualOrder(std::string_view line);

// Puts special characters around a value, such as a player's name, that will be inserted into a text. Otherwise, a
// Hebrew name could change the order of the other words.
std::string BidiIsolated(std::string_view value);
// If `text` is a single value that `BidiIsolated` has returned, removes the special characters around it. Other texts
// stay as they are.
std::string_view WithoutBidiIsolation(std::string_view text);

}  // namespace qd
