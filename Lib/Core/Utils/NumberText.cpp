/*
 * Reads numbers from text and writes them with grouped thousands and a fixed count of decimals.
 * Reading trims the text, drops a plus sign and thousands separators and leaves the rest to
 * `FromText`. Writing turns a value into plain digits and the place of its decimal point, rounds
 * these digits if it came from a double, and passes them to `AppendDigits`.
 */
#include "Lib/Core/Utils/NumberText.h"
#include <cmath>
#include <cstring>
#include <fmt/format.h>

namespace qd {

std::string_view Trimmed(std::string_view text) {
    constexpr std::string_view SPACE = " \t\n\v\f\r";
    const size_t first = text.find_first_not_of(SPACE);
    return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(SPACE) + 1 - first);
}

std::string_view WithoutPlus(std::string_view number) {
    // Without the check for a minus, "+-5" would turn into the valid number "-5".
    return number.size() > 1 && number[0] == '+' && number[1] != '-' ? number.substr(1) : number;
}

bool ReadNumber(std::string_view text, double& value) {
    text = WithoutPlus(Trimmed(text));
    if (text.find(',') == text.npos) return FromText(text, value);
    std::string plain;
    bool isWhole = true;
    for (const char letter : text) {
        const bool isDigit = letter >= '0' && letter <= '9';
        // Drops a comma only in the whole part and after a digit: "1,234.5" becomes "1234.5", but
        // ",5" and "1.5,0" keep theirs.
        if (letter == ',' && isWhole && !plain.empty() && plain.back() != '-') continue;
        isWhole = isWhole && (isDigit || letter == '-');
        plain += letter;
    }
    return FromText(plain, value);
}

bool ReadNumber(std::string_view text, float& value) {
    double read;
    // 1e39 fits a double but is infinite as a float, so the check follows the conversion.
    if (!ReadNumber(text, read) || !std::isfinite(static_cast<float>(read))) return false;
    value = static_cast<float>(read);
    return true;
}

DecimalDigits::DecimalDigits(double value) {
    // such as "1.23400000000000e+05"
    *fmt::format_to_n(Text, sizeof Text - 1, "{:.{}e}", std::abs(value), COUNT - 1).out = 0;
    // Removes the decimal point, so that the 15 digits are adjacent and the exponent begins at
    // `COUNT + 1`. 123400 has the exponent 5 and `Point` 6, as it is 0.1234 times ten to the power
    // of 6.
    std::memmove(Text + 1, Text + 2, sizeof Text - 2);
    int exponent = 0;
    (void)FromText(WithoutPlus(Text + COUNT + 1), exponent);
    Point = exponent + 1;
}

// `digits` has no zeros at its end. The decimal point follows after the first `point` digits.
static void AppendDigits(
    std::string& builder, bool isNegative, std::string_view digits, int point, int decimals, const Culture& culture) {
    // Places outside the digits are zeros, which fills up both 0.001 and 1000.
    auto digit = [&](int index) {
        return index >= 0 && index < static_cast<int>(digits.size()) ? digits.data()[index] : '0';
    };
    if (isNegative) builder += '-';
    if (point <= 0) builder += '0';
    for (int i = 0; i < point; ++i) {
        if (i > 0 && (point - i) % 3 == 0) builder += culture.GroupSeparator;
        builder += digit(i);
    }
    if (decimals > 0) builder += culture.DecimalSeparator;
    for (int i = 0; i < decimals; ++i) builder += digit(point + i);
}

void AppendGrouped(std::string& builder, int64_t value, int decimals, const Culture& culture) {
    char text[24];
    const char* end = std::to_chars(text, text + sizeof text, value).ptr;
    // Skips the minus sign in the text instead of negating the value, which would overflow for the
    // smallest one.
    const char* start = text + (value < 0);
    AppendDigits(builder, value < 0, {start, end}, static_cast<int>(end - start), decimals, culture);
}

void AppendGrouped(std::string& builder, double value, int decimals, const Culture& culture) {
    if (!std::isfinite(value)) return AppendText(builder, value);
    DecimalDigits digits(value);
    char* text = digits.Text;
    // How many digits remain; the one after them decides on rounding. At -1, even the first digit
    // is too small to matter.
    const int kept = std::clamp(digits.Point + decimals, -1, DecimalDigits::COUNT);
    // Rounds the decimal digits, not the binary value: 2.675 becomes 2.68, although a double stores it as slightly
    // less.
    bool isUp = kept >= 0 && kept < DecimalDigits::COUNT && text[kept] >= '5';
    int last = kept;
    // Carries over nines, which are cut off because missing digits are written as zeros: 1.995
    // with two decimals becomes the single digit 2, written as "2.00".
    while (isUp && last > 0) {
        isUp = text[last - 1] == '9';
        if (isUp) --last;
        else ++text[last - 1];
    }
    if (isUp) {  // rounding up has turned 9.99 into 10.0
        text[0] = '1';
        last = 1;
        ++digits.Point;
    }
    const std::string_view rounded(text, static_cast<size_t>(std::max(last, 0)));
    // Prevents "-0.00" for a value such as -0.001.
    const bool isZero = rounded.find_first_not_of('0') == rounded.npos;
    AppendDigits(builder, value < 0 && !isZero, rounded, digits.Point, decimals, culture);
}

}  // namespace qd
