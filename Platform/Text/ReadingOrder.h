// Hebrew, Arabic and their like run from right to left; numbers and other words among them run from left to right, and
// Arabic letters join. Texts stay in the order in which one writes them: this tells where each character is seen.
#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace qd {

// Whether a text with this character must be ordered at all.
inline bool RunsFromRight(char32_t character) {
    return character >= 0x590
        && (character < 0x900 || (character >= 0xFB1D && character < 0xFE00)
            || (character >= 0xFE70 && character < 0xFEFF) || (character >= 0x10800 && character < 0x11000)
            || (character >= 0x1E800 && character < 0x1F000));
}
bool HasRunsFromRight(std::string_view text);
bool BeginsFromRight(std::string_view text);  // its first letter decides how a whole paragraph runs

struct OrderedCharacter {
    char32_t Shown;         // the form to draw: joined to its neighbours, or a turned bracket
    uint8_t Level = 0;      // odd: from right to left; a part with a higher level lies within one with a lower level
    uint8_t Paragraph = 0;  // the level of its paragraph
};

// Orders a paragraph and joins its letters. Before the call, `Shown` has the characters as they are written.
void ReadOrder(std::span<OrderedCharacter> paragraph);

// The places of a line's characters, from left to right. Each line is ordered by itself.
std::vector<uint32_t> FromLeft(std::span<const OrderedCharacter> line);

// A line in the order in which it is seen, for code that draws characters simply one after another.
std::string AsSeen(std::string_view line);

// Marks a value that is put into a text, so that it doesn't change the order of what is around it. Most need no marks.
std::string Apart(std::string_view value);
std::string_view WithoutMarksAround(std::string_view text);  // undoes `Apart`, for a text that is nothing but the value

}  // namespace qd
