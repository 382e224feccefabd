// How languages write numbers and letters. The system's locale plays no part.
#pragma once
#include <string>
#include <string_view>

namespace qd {

struct Culture {
    std::string_view Name = "";             // "en-US"
    std::string_view GroupSeparator = ",";  // between thousands
    std::string_view DecimalSeparator = ".";
    std::string_view PercentBefore = "";  // texts before and after a percentage; a minus sign comes before both
    std::string_view PercentAfter = " %";
    enum class Letters { COMMON, TURKIC } Casing = Letters::COMMON;  // Turkish pairs i with İ and ı with I
};

// The form that servers, files and logs use, and the one for languages that aren't in the table.
inline constexpr Culture INVARIANT_CULTURE;

// By the name of a culture or language: "tr-TR" and "tr_TR" are the same.
const Culture& FindCulture(std::string_view name);

// These append `more` to `text`, in capitals or in small letters. `more` must not be a part of `text`.
void AppendUpper(std::string& text, std::string_view more, const Culture& culture = INVARIANT_CULTURE);
void AppendLower(std::string& text, std::string_view more, const Culture& culture = INVARIANT_CULTURE);

}  // namespace qd
