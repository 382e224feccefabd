// Converts numbers, durations and names to texts for the player. `FormatX(value)` returns a new text. `AppendX(builder,
// value)` appends to an existing one, which avoids allocating memory. Main thread.
#pragma once
#include "Lib/Core/Utils/NumberText.h"
#include "Platform/Base/Slot.h"

namespace qd {

// A number, or a text that may contain one. A text without a number is shown as it is.
struct Quantity {
    template <class N>
        requires std::is_arithmetic_v<N>
    Quantity(N number) : Number(static_cast<double>(number)), IsNumber(true) {}
    Quantity(std::string_view text) : Text(text), IsNumber(ReadNumber(text, Number)) {}
    Quantity(const std::string& text) : Quantity(std::string_view(text)) {}
    Quantity(const char* text) : Quantity(std::string_view(text)) {}
    std::string_view Text;
    double Number = 0;
    bool IsNumber;
};

namespace StringUtil {
// Replaces keys such as "[/s.hours_short]" by texts in the player's language. The data tree supplies this function.
extern Slot<std::string(std::string_view)> ExpandText;
void ProcessLocalisedTimeValues();  // loads the names of the units of time in the player's language

template <class... P> std::string Formatted(
    void (*append)(std::string&, P...), const std::type_identity_t<P>&... values) {
    std::string text;
    append(text, values...);
    return text;
}

// ---- Durations in seconds, which are rounded up ----

void AppendTime(std::string& builder, Quantity seconds);          // such as "1d 01h 01m 01s"
void AppendFleetTimeStr(std::string& builder, Quantity seconds);  // such as "1d"; rounds to the nearest second, not up
void AppendTimeHighestUnitStr(std::string& builder, Quantity seconds);        // such as "1d"; -1 gives "Infinity"
void AppendTimeTwoHighestUnitsStr(std::string& builder, Quantity seconds);    // such as "1d 1h"; -1 gives "Infinity"
void AppendTimeThreeHighestUnitsStr(std::string& builder, Quantity seconds);  // such as "1d 1h 01m"
void AppendTimeFullUnitStr(std::string& builder, Quantity seconds);           // such as "1 Day 1 Hour 1 Min 1 Sec"
void AppendTimeSecondStr(std::string& builder, Quantity seconds);             // such as "2.50s"
void AppendCombatTimer(std::string& builder, int seconds);                    // such as "61:05"
void AppendCombatReplayTimer(std::string& builder, int seconds);              // such as "00:61:05"

inline std::string FormatTime(Quantity seconds) { return Formatted(AppendTime, seconds); }
inline std::string FormatFleetTimeStr(Quantity seconds) { return Formatted(AppendFleetTimeStr, seconds); }
inline std::string FormatTimeHighestUnitStr(Quantity seconds) { return Formatted(AppendTimeHighestUnitStr, seconds); }
inline std::string FormatTimeTwoHighestUnitsStr(Quantity seconds) {
    return Formatted(AppendTimeTwoHighestUnitsStr, seconds);
}
inline std::string FormatTimeThreeHighestUnitsStr(Quantity seconds) {
    return Formatted(AppendTimeThreeHighestUnitsStr, seconds);
}
inline std::string FormatTimeFullUnitStr(Quantity seconds) { return Formatted(AppendTimeFullUnitStr, seconds); }
inline std::string FormatTimeSecondStr(Quantity seconds) { return Formatted(AppendTimeSecondStr, seconds); }
inline std::string FormatCombatTimer(int seconds) { return Formatted(AppendCombatTimer, seconds); }
inline std::string FormatCombatReplayTimer(int seconds) { return Formatted(AppendCombatReplayTimer, seconds); }

// ---- Numbers ----

enum class Decimals { NONE, TWO };
// Writes "1,235" in the form of the player's language, or nothing for an empty text. Throws if the text isn't a number.
void AppendNumberPlacesStr(std::string& builder, std::string_view text, Decimals decimals = Decimals::NONE);
// Writes "1,234.57", which is the same in all languages.
void AppendNumberStr(std::string& builder, Quantity value, int places);
void AppendThreeSigDigits(std::string& builder, double value);  // such as "1.23K"; also uses M and B
// Multiplies the value by `factor`, and cuts off the decimals.
void AppendUnitConversionFactor(std::string& builder, Quantity value, float factor);
// Multiplies the value by `factor`, and cuts off all but two decimals.
void AppendUnitConversionFactorFloat(std::string& builder, Quantity value, float factor);
// Changes "15 ships" to "+15 ships". A number with a single digit gets no sign.
void AppendNumberSign(std::string& builder, std::string_view text);
double RoundUpToSignificantFigures(double value, int figures);
double RoundDownToSignificantFigures(double value, int figures);

inline std::string FormatNumberPlacesStr(std::string_view text, Decimals decimals = Decimals::NONE) {
    return Formatted(AppendNumberPlacesStr, text, decimals);
}
inline std::string FormatNumberStr(Quantity value, int places) { return Formatted(AppendNumberStr, value, places); }
inline std::string FormatThreeSigDigits(double value) { return Formatted(AppendThreeSigDigits, value); }
inline std::string FormatUnitConversionFactor(Quantity value, float factor) {
    return Formatted(AppendUnitConversionFactor, value, factor);
}
inline std::string FormatUnitConversionFactorFloat(Quantity value, float factor) {
    return Formatted(AppendUnitConversionFactorFloat, value, factor);
}
inline std::string FormatNumberSign(std::string_view text) { return Formatted(AppendNumberSign, text); }

// ---- Percentages: "12 %", "%12" in Turkish ----

void AppendPercentageStrFloat(std::string& builder, Quantity percent, Decimals decimals = Decimals::NONE);
void AppendPercentageStrInt(std::string& builder, Quantity percent);  // cuts off the decimals
// Writes the number with "," and "." as in English, also in other languages.
void AppendPercentStr(std::string& builder, Quantity percent, int places);
// These functions convert a ratio to a percentage, and write it without "%". `AppendPercentageFloat` adds 0.00001 to
// the percentage, so that a rounding error can't make it too small.
void AppendPercentageFloat(std::string& builder, Quantity ratio);
void AppendPercentageAbsCeil(std::string& builder, Quantity ratio);
void AppendPercentageAbsCeilOneMinus(std::string& builder, Quantity ratio);
int PercentageAbsCeil(float ratio);  // rounds away from zero: 0.123 gives 13

inline std::string FormatPercentageStrFloat(Quantity percent, Decimals decimals = Decimals::NONE) {
    return Formatted(AppendPercentageStrFloat, percent, decimals);
}
inline std::string FormatPercentageStrInt(Quantity percent) { return Formatted(AppendPercentageStrInt, percent); }
inline std::string FormatPercentStr(Quantity percent, int places) {
    return Formatted(AppendPercentStr, percent, places);
}
inline std::string FormatPercentageFloat(Quantity ratio) { return Formatted(AppendPercentageFloat, ratio); }
inline std::string FormatPercentageAbsCeil(Quantity ratio) { return Formatted(AppendPercentageAbsCeil, ratio); }
inline std::string FormatPercentageAbsCeilOneMinus(Quantity ratio) {
    return Formatted(AppendPercentageAbsCeilOneMinus, ratio);
}

// ---- Words, names and markup ----

void AppendNumberOrdinal(std::string& builder, std::string_view text);  // such as "1,002nd"
// Writes numbers up to 20 as Roman numerals, if the configuration allows this. Higher numbers are written as they are.
void AppendRomanNumeralStr(std::string& builder, std::string_view text);
// Replaces each "_" by a space.
void AppendPlayerName(std::string& builder, std::string_view name, std::string_view length = {});
// Cuts the text to `length` characters, or to 20 if `length` isn't a number.
void AppendTrimStringToLength(std::string& builder, std::string_view text, std::string_view length);
void AppendColorStr(std::string& builder, std::string_view colour);  // such as "#ff8000"
void AppendFontColour(std::string& builder, std::string_view text, std::string_view colour);
void AppendWithoutHTML(std::string& builder, std::string_view text);

inline std::string FormatNumberOrdinal(std::string_view text) { return Formatted(AppendNumberOrdinal, text); }
inline std::string FormatRomanNumeralStr(std::string_view text) { return Formatted(AppendRomanNumeralStr, text); }
inline std::string FormatPlayerName(std::string_view name) { return Formatted(AppendPlayerName, name, {}); }
inline std::string FormatTrimStringToLength(std::string_view text, std::string_view length) {
    return Formatted(AppendTrimStringToLength, text, length);
}
inline std::string FormatColorStr(std::string_view colour) { return Formatted(AppendColorStr, colour); }
inline std::string AddFontColour(std::string_view text, std::string_view colour) {
    return Formatted(AppendFontColour, text, colour);
}
inline std::string StripHTML(std::string_view text) { return Formatted(AppendWithoutHTML, text); }
}  // namespace StringUtil

namespace IntExtensions {
std::string ToRomanNumerals(int value);  // also for large numbers; "" for 0 and below
}

}  // namespace qd
