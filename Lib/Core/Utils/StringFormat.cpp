/*
 * Turns durations, numbers, percentages and names into texts by appending them to a builder.
 * Functions that take a Quantity append its text unchanged if it holds no number; otherwise they
 * round the number and pass it on to a shared helper, such as AppendUnits for durations or
 * AppendPercent for percentages. The unit names are shared state: they are English until
 * ProcessLocalisedTimeValues runs with ExpandText set, so that call should come before the first
 * duration is shown in another language. The player's number style is read from Config whenever it
 * is needed.
 */
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Core/Config.h"
#include <cmath>

namespace qd {

// Looked up again for each text, so a change of CURRENT_CULTURE shows in the next one. It is
// dereferenced without a check, so it must be set before numbers are written.
static const Culture& PlayersCulture() { return *Config::Inst().CURRENT_CULTURE; }

// ---- Seconds ----

namespace {
// The order from largest to smallest matters: these values index Counts, Short and Full, and the
// loops move to a smaller unit by adding 1.
enum Unit { DAY, HOUR, MINUTE, SECOND, UNIT_COUNT };

// The names stand in the order of Unit. The English ones remain in use if ExpandText isn't set.
struct UnitNames {
    std::string Short[UNIT_COUNT] = {"d", "h", "m", "s"};
    std::string Full[UNIT_COUNT] = {"Day", "Hour", "Min", "Sec"};
    std::string Infinity = "Infinity";
};

UnitNames sUnits;

// Days, hours, minutes and seconds. If the given number of seconds is negative, so are all four.
struct Duration {
    // Each remainder removes the larger units first. For example, 93784 seconds give 1 day, 7384 /
    // 3600 = 2 hours, 184 / 60 = 3 minutes and 4 seconds.
    explicit Duration(int64_t seconds)
        : Counts{seconds / 86400, seconds % 86400 / 3600, seconds % 3600 / 60, seconds % 60} {}

    // Returns the largest unit with a count above zero. The loop stops at SECOND without testing
    // it, so a duration of zero, or a negative one, gives SECOND and the result is always a valid
    // index.
    int Highest() const {
        int unit = DAY;
        while (unit < SECOND && Counts[unit] <= 0) ++unit;
        return unit;
    }

    int64_t Counts[UNIT_COUNT];
};
}  // namespace

Slot<std::string(std::string_view)> StringUtil::ExpandText;

void StringUtil::ProcessLocalisedTimeValues() {
    if (!ExpandText) return;
    // The pointers lead into sUnits, so the loop below replaces the names in place. Calling the
    // function again after a change of language replaces them again.
    const std::pair<std::string*, std::string_view> texts[] = {
        {&sUnits.Short[SECOND], "[/s.seconds_short]"},
        {&sUnits.Short[MINUTE], "[/s.minutes_short]"},
        {&sUnits.Short[HOUR], "[/s.hours_short]"},
        {&sUnits.Short[DAY], "[/s.days_short]"},
        {&sUnits.Infinity, "[/s.infinity]"},
        {&sUnits.Full[SECOND], "[/s.time_unit_second]"},
        {&sUnits.Full[MINUTE], "[/s.time_unit_minute]"},
        {&sUnits.Full[HOUR], "[/s.time_unit_hour]"},
        {&sUnits.Full[DAY], "[/s.time_unit_day]"},
    };
    for (const auto& [text, path] : texts) *text = ExpandText(path);
}

// Only 0 to 9 get a leading zero. Larger and negative values are written as they are.
static void AppendTwoDigits(std::string& builder, int64_t value) {
    if (value >= 0 && value < 10) builder += '0';
    AppendText(builder, value);
}

// Writes a duration such as "2h 05m 09s". It begins with the largest unit that isn't zero, and has `count` units.
// Minutes and seconds have two digits, except in the first unit. With `padsHours`, so do hours.
static void AppendUnits(std::string& builder, Quantity seconds, int count, bool padsHours = false) {
    if (!seconds.IsNumber) return AppendText(builder, seconds.Text);
    // Rounding up comes before the split, so that the carry reaches the larger units: 59.2 becomes
    // 60 and is shown as "1m 00s", not as "60s".
    const Duration duration(ToLong(std::ceil(seconds.Number)));
    const int first = duration.Highest();
    // The limit keeps short durations within the array: 125 seconds with a count of 4 begin at
    // MINUTE and give just "2m 05s". Units of zero after the first are still written, and smaller
    // units beyond the count are dropped without rounding, so 7199 seconds with a count of 1 give
    // "1h".
    for (int unit = first; unit < std::min(first + count, +UNIT_COUNT); ++unit) {
        if (unit > first) builder += ' ';
        if (unit > first && (unit > HOUR || padsHours)) AppendTwoDigits(builder, duration.Counts[unit]);
        else AppendText(builder, duration.Counts[unit]);
        builder += sUnits.Short[unit];
    }
}

void StringUtil::AppendTime(std::string& builder, Quantity seconds) { AppendUnits(builder, seconds, 4, true); }

void StringUtil::AppendTimeThreeHighestUnitsStr(std::string& builder, Quantity seconds) {
    AppendUnits(builder, seconds, 3);
}

void StringUtil::AppendTimeTwoHighestUnitsStr(std::string& builder, Quantity seconds) {
    // The value -1 stands for an endless duration, and must be caught before AppendUnits would
    // write it as a number.
    if (seconds.IsNumber && seconds.Number == -1) builder += sUnits.Infinity;
    else AppendUnits(builder, seconds, 2);
}

void StringUtil::AppendTimeHighestUnitStr(std::string& builder, Quantity seconds) {
    if (seconds.IsNumber && seconds.Number == -1) builder += sUnits.Infinity;
    else AppendUnits(builder, seconds, 1);
}

void StringUtil::AppendFleetTimeStr(std::string& builder, Quantity seconds) {
    if (!seconds.IsNumber) return AppendText(builder, seconds.Text);
    const int64_t nearest = ToLong(std::nearbyint(seconds.Number));  // halves are rounded to the even number
    const Duration duration(nearest);
    const int unit = duration.Highest();
    // Below a minute both values are the same. For a negative duration the unit is SECOND too, and
    // `nearest` keeps the whole amount: -90 gives "-90s", where the count of seconds alone would
    // be -30.
    AppendText(builder, unit == SECOND ? nearest : duration.Counts[unit]);
    builder += sUnits.Short[unit];
}

void StringUtil::AppendTimeFullUnitStr(std::string& builder, Quantity seconds) {
    if (!seconds.IsNumber) return AppendText(builder, seconds.Text);
    const Duration duration(ToLong(std::ceil(seconds.Number)));
    // The builder may already hold other text, so its length at the start tells whether a unit has
    // been written yet and a space is needed.
    const size_t start = builder.size();
    for (int unit = DAY; unit < UNIT_COUNT; ++unit) {
        // Zero units are left out, also in the middle: 86405 seconds give "1 Day 5 Sec". A
        // duration of zero therefore appends nothing at all.
        if (duration.Counts[unit] <= 0) continue;
        if (builder.size() > start) builder += ' ';
        AppendText(builder, duration.Counts[unit]);
        (builder += ' ') += sUnits.Full[unit];
    }
}

void StringUtil::AppendTimeSecondStr(std::string& builder, Quantity seconds) {
    // Without a group separator, 1234.5 is written as "1234.50s", whatever the player's language
    // is.
    static constexpr Culture UNGROUPED{.GroupSeparator = ""};
    if (!seconds.IsNumber) return AppendText(builder, seconds.Text);
    AppendGrouped(builder, seconds.Number, 2, UNGROUPED);
    builder += sUnits.Short[SECOND];
}

void StringUtil::AppendCombatTimer(std::string& builder, int seconds) {
    // Minutes aren't split into hours, so 3665 seconds give 61 and 5. Both parts are kept from
    // going below zero, so a timer that has run out stays at "0:00".
    AppendText(builder, std::max(seconds / 60, 0));
    builder += ':';
    AppendTwoDigits(builder, std::max(seconds % 60, 0));
}

void StringUtil::AppendCombatReplayTimer(std::string& builder, int seconds) {
    // Below 600 seconds the minutes have a single digit, and the prefix supplies the missing zero:
    // 65 gives "00:0" and "1:05", together "00:01:05". The first "00" never counts up, since the
    // minutes run on past 59.
    builder += seconds < 600 ? "00:0" : "00:";
    AppendCombatTimer(builder, seconds);
}

// ---- Numbers ----

static constexpr int PlacesOf(StringUtil::Decimals decimals) { return decimals == StringUtil::Decimals::TWO ? 2 : 0; }

void StringUtil::AppendNumberPlacesStr(std::string& builder, std::string_view text, Decimals decimals) {
    int64_t whole;
    // A blank text has to be handled first, because NumberOf throws for a text without a number.
    // Its spaces are kept.
    if (Trimmed(text).empty()) builder += text;
    else if (ReadNumber(text, whole)) AppendGrouped(builder, whole, PlacesOf(decimals), PlayersCulture());
    else AppendGrouped(builder, NumberOf<double>(text), PlacesOf(decimals), PlayersCulture());
}

void StringUtil::AppendNumberStr(std::string& builder, Quantity value, int places) {
    if (value.IsNumber) AppendGrouped(builder, value.Number, places);
    else builder += value.Text;
}

void StringUtil::AppendThreeSigDigits(std::string& builder, double value) {
    const DecimalDigits digits(value);
    // Infinity, NaN and numbers with up to three digits before the decimal point get no suffix.
    if (!std::isfinite(value) || digits.Point <= 3) return AppendText(builder, value);
    // Gives the 1 to 3 digits that stand before the separator. For 12345, Point is 5 and the
    // result is 2, so "12", the separator and "3" are followed by "K". The remaining digits are
    // cut off, not rounded.
    const int whole = (digits.Point - 1) % 3 + 1;
    if (value < 0) builder += '-';
    builder.append(digits.Text, static_cast<size_t>(whole));
    if (whole < 3) {
        builder += PlayersCulture().DecimalSeparator;
        builder.append(digits.Text + whole, static_cast<size_t>(3 - whole));
    }
    if (digits.Point > 9) builder += 'B';
    else builder += digits.Point > 6 ? 'M' : 'K';
}

// The tiny error that multiplying by `scale` can cause is removed before rounding. Otherwise rounding up could turn
// 10,100,000 into 10,200,000.
template <double (*ROUND)(double)> static double RoundToFigures(double value, int figures) {
    // The logarithm of zero is minus infinity, which would make the scale useless.
    if (value == 0) return value;
    // The scale moves the wanted figures in front of the decimal point. For 1234 and two figures,
    // the logarithm is rounded up to 4, the scale is 0.01 and the scaled value 12.34, which
    // becomes 13 or 12 and then 1300 or 1200.
    const double scale = std::pow(10, figures - std::ceil(std::log10(std::abs(value))));
    const double scaled = value * scale, nearest = std::round(scaled);
    // The tolerance is relative, only a few times the precision of a double, so a real fraction
    // such as that of 12.34 still reaches ROUND.
    const double rounded = (std::abs(scaled - nearest) <= std::abs(scaled) * 1e-15 ? nearest : ROUND(scaled)) / scale;
    return std::isfinite(rounded) ? rounded : value;  // for the largest numbers, the multiplication overflows
}

// Up means towards positive infinity, not away from zero: -1234 with two figures gives -1200,
// while rounding down gives -1300.
double StringUtil::RoundUpToSignificantFigures(double value, int figures) {
    return RoundToFigures<std::ceil>(value, figures);
}

double StringUtil::RoundDownToSignificantFigures(double value, int figures) {
    return RoundToFigures<std::floor>(value, figures);
}

void StringUtil::AppendUnitConversionFactor(std::string& builder, Quantity value, float factor) {
    // The product is a float, which can't hold every whole number above 16,777,216, so large
    // results may be slightly off. ToLong then cuts 3.75 to 3.
    if (value.IsNumber) AppendText(builder, ToLong(static_cast<float>(value.Number) * factor));
    else builder += value.Text;
}

void StringUtil::AppendUnitConversionFactorFloat(std::string& builder, Quantity value, float factor) {
    // The factor of 100 keeps two decimals through the cut: 1.239 becomes 123.9, then 123, and
    // finally 1.23. The last division uses double.
    if (value.IsNumber)
        AppendText(builder, static_cast<double>(ToLong(static_cast<float>(value.Number) * factor * 100.f)) / 100);
    else builder += value.Text;
}

void StringUtil::AppendNumberSign(std::string& builder, std::string_view text) {
    // Finds a number at the beginning of the text: an optional sign, and at least two digits, which may have a decimal
    // point between them.
    auto digitsFrom = [&](size_t start) {
        // Counts the digits from `start` on. The search returns npos if the text ends with digits,
        // hence the minimum with the size.
        return std::min(text.find_first_not_of("0123456789", start), text.size()) - start;
    };
    const size_t start = text.starts_with('+') || text.starts_with('-');
    const size_t whole = digitsFrom(start);
    size_t end = start + whole;
    // A point belongs to the number only if a digit follows, so the full stop in "15." stays in
    // the rest of the text.
    if (whole > 0 && end < text.size() && text[end] == '.' && digitsFrom(end + 1) > 0) end += 1 + digitsFrom(end + 1);
    float value;
    // The length leaves out the sign but includes a decimal point, so "1.5" qualifies and "5"
    // doesn't.
    if (end - start < 2 || !ReadNumber(text.substr(0, end), value)) return AppendText(builder, text);
    // The sign is written afresh and the number without it, so "+15" doesn't get a second plus.
    // Leading zeros are lost: "007" becomes "+7".
    builder += value >= 0 ? '+' : '-';
    AppendText(builder, std::abs(value));
    builder += text.substr(end);
}

// ---- Percentages ----

static void AppendPercent(std::string& builder, bool isNegative, auto appendNumber) {
    // The minus comes before a leading percent mark, as in "-%12", so `appendNumber` must write
    // the absolute value.
    if (isNegative) builder += '-';
    builder += PlayersCulture().PercentBefore;
    appendNumber();
    builder += PlayersCulture().PercentAfter;
}

void StringUtil::AppendPercentageStrFloat(std::string& builder, Quantity percent, Decimals decimals) {
    if (!percent.IsNumber) return AppendText(builder, percent.Text);
    const auto value = static_cast<float>(percent.Number);
    // The number goes through text because AppendNumberPlacesStr takes one. It also applies the
    // player's separators.
    AppendPercent(builder, value < 0, [&] { AppendNumberPlacesStr(builder, ToText(std::abs(value)), decimals); });
}

void StringUtil::AppendPercentageStrInt(std::string& builder, Quantity percent) {
    if (!percent.IsNumber) return AppendText(builder, percent.Text);
    // Cutting comes before the test of the sign, so that -0.4 becomes zero and is shown without a
    // minus.
    const double value = std::trunc(percent.Number);
    AppendPercent(builder, value < 0, [&] { AppendGrouped(builder, std::abs(value), 0, PlayersCulture()); });
}

void StringUtil::AppendPercentStr(std::string& builder, Quantity percent, int places) {
    if (!percent.IsNumber) return AppendText(builder, percent.Text);
    AppendPercent(builder, percent.Number < 0, [&] { AppendGrouped(builder, std::abs(percent.Number), places); });
}

void StringUtil::AppendPercentageFloat(std::string& builder, Quantity ratio) {
    if (!ratio.IsNumber) return AppendText(builder, ratio.Text);
    const float percent = static_cast<float>(ratio.Number) * 100.f;
    float shown = 0;
    // The correction points away from zero on both sides. Zero gets none, and NaN, which passes
    // neither test, is shown as 0.
    if (percent > 0) shown = percent + 0.00001f;
    else if (percent < 0) shown = percent - 0.00001f;
    AppendText(builder, shown);
}

int StringUtil::PercentageAbsCeil(float ratio) {
    const float percent = ratio * 100.f, size = std::abs(percent);
    // A remainder of up to 0.0001 counts as a rounding error: 12.00005 gives 12, but 12.3 gives
    // 13.
    const float whole = std::fmod(size, 1.f) <= 0.0001f ? std::floor(size) : std::ceil(size);
    // The rounding used the absolute value, so the sign is put back here: -0.123 gives -13.
    return ToInt(std::copysign(whole, percent));
}

void StringUtil::AppendPercentageAbsCeil(std::string& builder, Quantity ratio) {
    if (ratio.IsNumber) AppendText(builder, PercentageAbsCeil(static_cast<float>(ratio.Number)));
    else builder += ratio.Text;
}

void StringUtil::AppendPercentageAbsCeilOneMinus(std::string& builder, Quantity ratio) {
    // The subtraction leaves a small error that PercentageAbsCeil absorbs: a ratio of 0.9 gives
    // about 10.000002 percent, which is shown as 10, not 11.
    if (ratio.IsNumber) AppendText(builder, PercentageAbsCeil(1.f - static_cast<float>(ratio.Number)));
    else builder += ratio.Text;
}

// ---- Words, names and markup ----

void StringUtil::AppendNumberOrdinal(std::string& builder, std::string_view text) {
    static constexpr std::string_view SUFFIXES[] = {"th", "st", "nd", "rd"};
    std::string plain(text);
    // Commas would stop the text from being read as a number. They are removed from the copy only,
    // so the output keeps them.
    std::erase(plain, ',');
    builder += text;
    int64_t number;
    if (!ReadNumber(plain, number)) return;
    // Despite its name, `tens` holds the last two digits. Taking the remainder first keeps
    // std::abs from overflowing for the lowest 64-bit number.
    const auto tens = std::abs(number % 100), last = tens % 10;
    // Numbers that end in 10 to 19 take "th" before the last digit is looked at: 112 gives
    // "112th", but 102 gives "102nd".
    builder += tens / 10 == 1 || last > 3 ? "th" : SUFFIXES[last];
}

std::string IntExtensions::ToRomanNumerals(int value) {
    // The values must fall from top to bottom, with pairs such as 900 included, because the loop
    // takes the largest one that fits: 1994 becomes M, CM, XC and IV.
    static constexpr std::pair<int, std::string_view> ROMAN_NUMERAL_MAPPINGS[] = {
        {1000, "M"},
        {900, "CM"},
        {500, "D"},
        {400, "CD"},
        {100, "C"},
        {90, "XC"},
        {50, "L"},
        {40, "XL"},
        {10, "X"},
        {9, "IX"},
        {5, "V"},
        {4, "IV"},
        {1, "I"},
    };
    std::string text;
    for (const auto& [number, numeral] : ROMAN_NUMERAL_MAPPINGS)
        for (; value >= number; value -= number) text += numeral;
    return text;
}

void StringUtil::AppendRomanNumeralStr(std::string& builder, std::string_view text) {
    int number;
    // Zero passes even when Roman numerals are switched off, and then adds nothing, since
    // ToRomanNumerals returns an empty text for it.
    if (!ReadNumber(text, number) || number < 0 || number > 20 || (number > 0 && !Config::Inst().ALLOW_ROMAN_NUMERALS))
        builder += text;
    else builder += IntExtensions::ToRomanNumerals(number);
}

void StringUtil::AppendTrimStringToLength(std::string& builder, std::string_view text, std::string_view length) {
    int characters = 20;
    (void)ReadNumber(length, characters);
    // The cast below would turn a negative length into a huge one.
    if (characters < 0) throw Error("A text can't be cut to " + ToText(characters) + " characters");
    builder += Utf16Prefix(text, static_cast<size_t>(characters));
}

void StringUtil::AppendPlayerName(std::string& builder, std::string_view name, std::string_view length) {
    const size_t start = builder.size();
    // Here an empty length means no cut, whereas AppendTrimStringToLength would fall back to 20
    // characters. "0" means no cut either.
    if (length.empty() || length == "0") builder += name;
    else AppendTrimStringToLength(builder, name, length);
    // Starts at the name, so that underscores already in the builder stay.
    std::replace(builder.begin() + static_cast<ptrdiff_t>(start), builder.end(), '_', ' ');
}

void StringUtil::AppendColorStr(std::string& builder, std::string_view colour) {
    // Both notations lead to the same form: "0xFF8000" and "#FF8000" give "#ff8000".
    if (colour.starts_with("0x") || colour.starts_with("0X")) colour.remove_prefix(2);
    if (!colour.starts_with('#')) builder += '#';
    AppendLower(builder, colour);
}

// The colour is inserted as it is, without the conversion that AppendColorStr does.
void StringUtil::AppendFontColour(std::string& builder, std::string_view text, std::string_view colour) {
    builder += "<font color = '";
    builder += colour;
    builder += "'>";
    builder += text;
    builder += "</font>";
}

void StringUtil::AppendWithoutHTML(std::string& builder, std::string_view text) {
    while (!text.empty()) {
        const size_t open = std::min(text.find('<'), text.size());
        // The search begins at the "<", so a ">" before it is ordinary text. Without any "<" it
        // finds nothing, and the whole rest is appended at once.
        const size_t end = text.find_first_of(">\n", open);  // a tag ends on the same line
        const bool isTag = end != text.npos && text[end] == '>';
        // If no tag was closed on this line, the "<" is kept as text: "1 < 2" stays whole, up to
        // the line break or the end.
        builder += text.substr(0, isTag ? open : end);
        text.remove_prefix(std::min(end, text.size()));
        if (isTag) text.remove_prefix(1);
        else if (!text.empty()) {
            builder += '\n';
            text.remove_prefix(1);
        }
    }
}

}  // namespace qd
