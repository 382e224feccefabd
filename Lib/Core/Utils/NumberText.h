// Numbers as servers, content and players write them.
#pragma once
#include "Platform/Base/Console.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/Text.h"

namespace qd {

// Accepts white space around the number, and a sign. A real number may have an exponent, and "," between the digits
// before its point, so "1,5" is 15. False for anything else and for numbers out of range; `value` then stays as it was.
[[nodiscard]] bool ReadNumber(std::string_view text, double& value);
[[nodiscard]] bool ReadNumber(std::string_view text, float& value);
std::string_view Trimmed(std::string_view text);
// "+5" becomes "5"; "+-5" and "+" stay as they are, since they aren't numbers
std::string_view WithoutPlus(std::string_view number);
template <std::integral I> [[nodiscard]] bool ReadNumber(std::string_view text, I& value) {
    return FromText(WithoutPlus(Trimmed(text)), value);
}

// For texts that must be numbers: throws an `Error` that shows the text.
template <class T> T NumberOf(std::string_view text) {
    T value;
    if (!ReadNumber(text, value)) throw Error("Expected a number, got \"" + std::string(text) + "\"");
    return value;
}

// "1,234.50": with separators between thousands, exactly `decimals` decimals, and halves rounded away from zero.
void AppendGrouped(std::string& builder, double value, int decimals, const Culture& culture = INVARIANT_CULTURE);
void AppendGrouped(std::string& builder, int64_t value, int decimals, const Culture& culture = INVARIANT_CULTURE);

// The 15 significant digits of a double: 0.D1D2D3… times ten to the power of `Point`. The sign is left out.
struct DecimalDigits {
    static constexpr int COUNT = 15;
    explicit DecimalDigits(double value);
    char Text[32] = {};
    int Point;
};

}  // namespace qd
