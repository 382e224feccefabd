// How languages write numbers and letters. The system's locale plays no part.
#pragma once
#include <string>
#include <string_view>

namespace qd {

struct Culture {
    std::string_view Name = "";             // "en-US"
    std::string_view GroupSeparator = ",";  // between thousands
    std::string_view DecimalSeparator = ".";
    std::string_view PercentBefore = "";  // around a percentage; a minus sign stands before both
    std::string_view PercentAfter = " %";
    enum class Letters { COMMON, TURKIC } Casing = Letters::COMMON;  // Turkish pairs i with İ and ı with I
};

// What servers, files and logs use; also every language that isn't in the table.
inline constexpr Culture INVARIANT_CULTURE;

// By the name of a culture or language: "tr-TR" and "tr_TR" are the same.
const Culture& FindCulture(std::string_view name);

// Add `more` in capitals or small letters to what is there. `more` must not lie in `text`.
void AppendUpper(std::string& text, std::string_view more, const Culture& culture = INVARIANT_CULTURE);
void AppendLower(std::string& text, std::string_view more, const Culture& culture = INVARIANT_CULTURE);

}  // namespace qd
