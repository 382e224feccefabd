// How a language writes numbers, and its capital and small letters. The system's own settings have no effect.
#pragma once
#include <string>
#include <string_view>

namespace qd {

struct Culture {
    std::string_view Name = "";  // "en-US"
    std::string_view GroupSeparator = ",";
    std::string_view DecimalSeparator = ".";
    std::string_view PercentBefore = "";  // "%" in a language that writes "-%5"
    std::string_view PercentAfter = " %";
    enum class Letters { COMMON, TURKIC } Casing = Letters::COMMON;  // Turkish pairs i with İ and ı with I
};

// For servers, files and logs, and for languages that aren't in the table.
inline constexpr Culture INVARIANT_CULTURE;

// Finds the rules for a language by a name such as "tr-TR" or "tr_TR". The language alone, "tr", isn't enough.
const Culture& FindCulture(std::string_view name);

// Append `more` to `text`, in capital or in small letters. `more` must not be a part of `text`.
void AppendUpper(std::string& text, std::string_view more, const Culture& culture = INVARIANT_CULTURE);
void AppendLower(std::string& text, std::string_view more, const Culture& culture = INVARIANT_CULTURE);

}  // namespace qd
