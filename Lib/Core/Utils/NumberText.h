#pragma once
#include "Platform/Base/Console.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/Text.h"

namespace qd {

// These functions accept spaces around the number, a sign and an exponent. A comma separates thousands and is ignored,
// so "1,5" is 15. If the text isn't a number of this type, they return false and `value` doesn't change.
[[nodiscard]] bool ReadNumber(std::string_view text, double& value);
[[nodiscard]] bool ReadNumber(std::string_view text, float& value);
std::string_view Trimmed(std::string_view text);
// Changes "+5" to "5", but not "+-5" and "+", which aren't numbers.
std::string_view WithoutPlus(std::string_view number);
template <std::integral I> [[nodiscard]] bool ReadNumber(std::string_view text, I& value) {
    return FromText(WithoutPlus(Trimmed(text)), value);
}

// Throws an `Error` with the text if it isn't a number.
template <class T> T NumberOf(std::string_view text) {
    T value;
    if (!ReadNumber(text, value)) throw Error("Expected a number, got \"" + std::string(text) + "\"");
    return value;
}

// These functions write numbers such as "1,234.50", always with `decimals` decimals. Halves are rounded away from zero.
void AppendGrouped(std::string& builder, double value, int decimals, const Culture& culture = INVARIANT_CULTURE);
void AppendGrouped(std::string& builder, int64_t value, int decimals, const Culture& culture = INVARIANT_CULTURE);

// The first 15 digits of a number, without its sign. The value is 0.D1D2D3… times ten to the power of `Point`.
struct DecimalDigits {
    static constexpr int COUNT = 15;
    explicit DecimalDigits(double value);
    char Text[32] = {};
    int Point;
};

}  // namespace qd
