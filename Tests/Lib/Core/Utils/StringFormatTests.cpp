/*
 * Checks how durations, numbers and percentages are written, and how short format strings apply
 * operators to a text. ProcessTextFormat takes the text first and the format second, and returns
 * the result or throws an Error. Output depends on two shared settings: the current culture
 * decides separators, percent signs and upper case, and the names of time units are those last
 * read by ProcessLocalisedTimeValues. A test that changes either must set it back to English,
 * since the other tests expect that.
 */
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Core/Utils/TextFormat.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedLog.h"
#include <cmath>
#include <gtest/gtest.h>

namespace qd {

using namespace StringUtil;

// Sets the player's language while this object exists.
struct SpokenLanguage {
    explicit SpokenLanguage(std::string_view name) { Config::Inst().CURRENT_CULTURE = &FindCulture(name); }

    // Goes back to English and not to the language set before, so these objects must not be
    // nested.
    ~SpokenLanguage() { Config::Inst().CURRENT_CULTURE = &FindCulture("en-US"); }
};

TEST(StringFormat, WritesDurationsInAllFormats) {
    // The columns differ in how many units they keep and in padding: after days, hours have two
    // digits in the first column but one in the shorter forms. Both combat timers let minutes run
    // past 59, so 3600 is 60:00. For -65 most columns show only the remainder of the division by
    // 60, -5, while the timers stay at zero.
    struct {
        int seconds;
        const char *time, *fleet, *highest, *two, *three, *full, *combat, *replay;
    } rows[] = {
        // clang-format off
        {0, "0s", "0s", "0s", "0s", "0s", "", "0:00", "00:00:00"},
        {5, "5s", "5s", "5s", "5s", "5s", "5 Sec", "0:05", "00:00:05"},
        {59, "59s", "59s", "59s", "59s", "59s", "59 Sec", "0:59", "00:00:59"},
        {60, "1m 00s", "1m", "1m", "1m 00s", "1m 00s", "1 Min", "1:00", "00:01:00"},
        {65, "1m 05s", "1m", "1m", "1m 05s", "1m 05s", "1 Min 5 Sec", "1:05", "00:01:05"},
        {600, "10m 00s", "10m", "10m", "10m 00s", "10m 00s", "10 Min", "10:00", "00:10:00"},
        {3599, "59m 59s", "59m", "59m", "59m 59s", "59m 59s", "59 Min 59 Sec", "59:59", "00:59:59"},
        {3600, "1h 00m 00s", "1h", "1h", "1h 00m", "1h 00m 00s", "1 Hour", "60:00", "00:60:00"},
        {3665, "1h 01m 05s", "1h", "1h", "1h 01m", "1h 01m 05s", "1 Hour 1 Min 5 Sec", "61:05", "00:61:05"},
        {86399, "23h 59m 59s", "23h", "23h", "23h 59m", "23h 59m 59s", "23 Hour 59 Min 59 Sec", "1439:59", "00:1439:59"},
        {86400, "1d 00h 00m 00s", "1d", "1d", "1d 0h", "1d 0h 00m", "1 Day", "1440:00", "00:1440:00"},
        {90061, "1d 01h 01m 01s", "1d", "1d", "1d 1h", "1d 1h 01m", "1 Day 1 Hour 1 Min 1 Sec", "1501:01", "00:1501:01"},
        {-65, "-5s", "-65s", "-5s", "-5s", "-5s", "", "0:00", "00:00:00"},
        // clang-format on
    };

    for (const auto& row : rows) {
        SCOPED_TRACE(row.seconds);
        EXPECT_EQ(FormatTime(row.seconds), row.time);
        EXPECT_EQ(FormatFleetTimeStr(row.seconds), row.fleet);
        EXPECT_EQ(FormatTimeHighestUnitStr(row.seconds), row.highest);
        EXPECT_EQ(FormatTimeTwoHighestUnitsStr(row.seconds), row.two);
        EXPECT_EQ(FormatTimeThreeHighestUnitsStr(row.seconds), row.three);
        EXPECT_EQ(FormatTimeFullUnitStr(row.seconds), row.full);
        EXPECT_EQ(FormatCombatTimer(row.seconds), row.combat);
        EXPECT_EQ(FormatCombatReplayTimer(row.seconds), row.replay);
    }
    // Fleet times round halves to the even number, so both 1.5 and 2.5 give 2.
    EXPECT_EQ(FormatFleetTimeStr(0.5f) + FormatFleetTimeStr("1.5") + FormatFleetTimeStr(2.5), "0s2s2s");
    // This format rounds up, so 0.4 becomes 1 and -1.5 becomes -1. Exactly -1 means an endless
    // time, also when given as text.
    EXPECT_EQ(FormatTimeHighestUnitStr(0.4f) + FormatTimeHighestUnitStr(-1.5) + FormatTimeHighestUnitStr("-1"),
        "1s-1sInfinity");
    // Only the form with two units treats -1 as endless.
    EXPECT_EQ(FormatTimeThreeHighestUnitsStr(-1) + FormatTimeTwoHighestUnitsStr(-1), "-1sInfinity");
}

static std::map<std::string_view, const char*> sTexts;

// Throws for a key that isn't in the map, so a request for an unexpected text fails the test.
static std::string ExpandInTest(std::string_view path) { return sTexts.at(path); }

TEST(StringFormat, TranslatesUnitsOfTime) {
    const std::map<std::string_view, const char*> english = {{"[/s.seconds_short]", "s"}, {"[/s.minutes_short]", "m"},
        {"[/s.hours_short]", "h"}, {"[/s.days_short]", "d"}, {"[/s.infinity]", "Infinity"},
        {"[/s.time_unit_second]", "Sec"}, {"[/s.time_unit_minute]", "Min"}, {"[/s.time_unit_hour]", "Hour"},
        {"[/s.time_unit_day]", "Day"}};
    ExpandText.SetFunction<ExpandInTest>();
    sTexts = english;
    sTexts["[/s.days_short]"] = " j";
    sTexts["[/s.time_unit_minute]"] = "minutes";
    // Units are read here and then kept, so changed texts have no effect on the formats until this
    // is called again.
    ProcessLocalisedTimeValues();
    // The space belongs to the translated " j". The short units are appended as they are, whereas
    // the full units below get a space of their own.
    EXPECT_EQ(FormatTimeTwoHighestUnitsStr(90061), "1 j 1h");
    EXPECT_EQ(FormatTimeFullUnitStr(60), "1 minutes");
    sTexts = english;
    // Must run before ExpandText is cleared. The line after that shows that the stored units no
    // longer need it.
    ProcessLocalisedTimeValues();
    ExpandText.Clear();
    EXPECT_EQ(FormatTimeTwoHighestUnitsStr(90061), "1d 1h");
}

TEST(StringFormat, ShortensLargeNumbers) {
    std::pair<double, const char*> rows[] = {{999.9, "999.9"}, {1000, "1.00K"}, {1234, "1.23K"}, {12345, "12.3K"},
        {123456, "123K"}, {1234567, "1.23M"}, {-12300, "-12.3K"}, {1.23e11, "123B"}, {1.5e12, "1.50B"},
        {1.5e15, "1.50B"}, {0, "0"}, {1234.5, "1.23K"}, {-INFINITY, "-Infinity"}};
    for (const auto& [value, text] : rows) EXPECT_EQ(FormatThreeSigDigits(value), text);
    EXPECT_EQ(RoundDownToSignificantFigures(123456, 3), 123000);
    EXPECT_EQ(RoundUpToSignificantFigures(123456, 3), 124000);
    // Rounding up may carry into a new digit.
    EXPECT_EQ(RoundUpToSignificantFigures(999999, 3), 1000000);
    // Rounding up to 1.80e308 would exceed the largest double, about 1.798e308, so the digits stay
    // at 179.
    EXPECT_EQ(ProcessTextFormat("1.791e308", "M"), "179B");
    EXPECT_EQ(RoundDownToSignificantFigures(1e-320, 3), 1e-320);
}

// Numbers of three digits must stay as they are, even if "K" and "M" shorten larger ones.
TEST(StringFormat, ShortenedNumbersKeepTheirFirstThreeDigits) {
    constexpr std::string_view SUFFIXES = "KMB";
    for (int power = 1; power < 10; ++power)
        for (int digits = 100; digits < 1000; ++digits) {
            // For example, 123 with one zero is 1230 and must give "1.23K", with two zeros "12.3K"
            // and with three "123K". The fourth zero moves on to "1.23M".
            const std::string value = ToText(digits) + std::string(static_cast<size_t>(power), '0');
            std::string expected = ToText(digits);
            if (power % 3) expected.insert(static_cast<size_t>(power % 3), ".");
            expected += SUFFIXES[static_cast<size_t>(power - 1) / 3];
            ASSERT_EQ(ProcessTextFormat(value, "K"), expected);
            // "M" rounds up, so the smallest error above the exact value would already turn 1.23K
            // into 1.24K.
            ASSERT_EQ(ProcessTextFormat(value, "M"), expected);
            const std::string decimal = ToText(digits / 100) + "." + ToText(digits).substr(1);
            // Compares numbers, not texts, so that trailing zeros don't matter.
            ASSERT_EQ(NumberOf<double>(ProcessTextFormat(decimal, "M")), NumberOf<double>(decimal));
        }
}

TEST(StringFormat, NumbersAndPercentagesFollowTheLanguage) {
    // 9007199254740993 is 2^53 + 1, which a double can't hold, and the double nearest to 2.675 is
    // slightly smaller than it. Both rows only pass if the digits of the text itself are used. The
    // format ".2" keeps English separators in German, unlike "Z" and "K". Turkish puts the percent
    // sign before the number, but after a minus.
    struct {
        const char *language, *format, *text, *result;
    } rows[] = {
        {"en-US", ",", "1234567", "1,234,567"},
        {"en-US", ",", "1234.5", "1,235"},
        {"en-US", ",", "-0.4", "0"},
        {"en-US", ",", "9007199254740993", "9,007,199,254,740,993"},
        {"fr-FR", ",", "1234567", "1\u00A0234\u00A0567"},
        {"de-DE", ",", " 1234567 ", "1.234.567"},
        {"de-DE", "K", "1234567", "1,23M"},
        {"de-DE", ".2", "1234.567", "1,234.57"},
        {"en-US", "F", "12.5", "13 %"},
        {"en-US", "Z", "12.5", "12.50 %"},
        {"en-US", "F", "-3", "-3 %"},
        {"en-US", "F", "-0", "0 %"},
        {"de-DE", "Z", "1234.565", "1.234,57 %"},
        {"tr-TR", "F", "12.5", "%13"},
        {"tr-TR", "F", "-12.5", "-%13"},
        {"ko-KR", "F", "12.5", "13%"},
        {"en-US", "I", "12.9", "12 %"},
        {"tr-TR", "U", "istila", "İSTİLA"},
        {"en-US", ".1", "9.96", "10.0"},
        {"en-US", ".2", "0.006", "0.01"},
        {"en-US", ".2", "0.0049", "0.00"},
        {"en-US", ".2", "2.675", "2.68"},
        {"en-US", ".0", "1e21", "1,000,000,000,000,000,000,000"},
    };

    for (const auto& row : rows) {
        SpokenLanguage language(row.language);
        EXPECT_EQ(ProcessTextFormat(row.text, row.format), row.result) << row.text << " in " << row.language;
    }
    EXPECT_EQ(FormatNumberPlacesStr("1234.5", Decimals::TWO), "1,234.50");
    // A text without a number is returned unchanged.
    EXPECT_EQ(FormatNumberPlacesStr(" "), " ");
}

TEST(StringFormat, WritesRatiosAsPercentages) {
    // Rounds away from zero, so 0.123 gives 13 and -0.123 gives -13, but ignores float noise:
    // 0.070000005 is 7.0000005 percent, which a plain ceiling would turn into 8.
    std::pair<float, int> rows[] = {
        {0.25f, 25}, {0.123f, 13}, {-0.123f, -13}, {0.070000005f, 7}, {0.06999999f, 7}, {0, 0}};
    for (const auto& [ratio, percentage] : rows) EXPECT_EQ(PercentageAbsCeil(ratio), percentage) << ratio;
    EXPECT_EQ(ProcessTextFormat("0.25", "%") + " " + ProcessTextFormat("0", "%"), "25.00001 0");
}

TEST(TextFormat, AppliesAllOperators) {
    // Operators run from left to right, each on the result of the one before: "+(2.5)a+(1)" turns
    // -9 into -6.5, then 6.5, then 7.5. A default value, as in "LE=", doesn't change the text.
    // Limits are a maximum in "<5>", a minimum in "<,5>" and both in "<2,8>".
    struct {
        // "K" rounds down and "M" up, so 123456 gives 123K and 124K. Lengths count characters, not
        // bytes, as "äöü" shows. Ordinals look at the last two digits, so 12,013 ends in "th"
        // although 3 ends in "rd". "X" only removes a tag that is closed on the same line.
        const char *format, *text, *result;
    } rows[] = {
        // clang-format off
        {"", "abc", "abc"}, {"::", "abc", "abc"}, {"E=", "abc", "abc"}, {"U", "abc", "ABC"}, {"::U", "abc", "ABC"}, {"l", "ABC", "abc"},
        {"LE=", "3", "III"}, {"L", "0", ""}, {"L", "", ""}, {"L", "21", "21"}, {"L", "-1", "-1"},
        {"p", "0.25", "25"}, {"P", "0.25", "75"}, {"i", "0.25", "0.75"}, {"a", "-2.5", "2.5"},
        {"<5>", "7", "5"}, {"<5>", "3", "3"}, {"<,5>", "3", "5"}, {"<,5>", "7", "7"}, {"<2,8>", "10", "8"}, {"<2,8>U", "1", "2"},
        {"s(up,flat,down)", "5", "up"}, {"s(up,flat,down)", "0", "flat"}, {"s(up,flat,down)", "-2", "down"}, {"s(!/s.yes,x,y)", "1", "[/s.yes]"},
        {"s(#6ED24E'>+,#FFB659'>,#FF5959'>)", "4", "#6ED24E'>+"},
        {"+(2.5)", "1", "3.5"}, {"+(2.5)a+(1)", "-9", "7.5"}, {"/(3,5)", "{0} of {1}", "3 of 5"}, {"/((3),5)", "{1} {0}", "5 (3)"},
        {"|1", "a:b:c", "b"}, {"|", "a:b:c", "a"}, {"|2", "a:b", ""}, {"|2", "a:b:", ""}, {"|1U", "a:b", "b"}, {"|19U", "a:b", "B"}, {"|1", "", ""},
        {"N11", "Big_Bad_Bob_Jones", "Big Bad Bob"}, {"N", "Big_Bad_Bob_Jones", "Big Bad Bob Jones"}, {"N0", "a_b", "a b"},
        {"-3", "abcdef", "abc"}, {"-3U", "abcdef", "ABCDEF"}, {"-x", "abcdefghijklmnopqrstuvwxy", "abcdefghijklmnopqrst"}, {"-2", "äöü", "äö"},
        {".2", "3.14159", "3.14"}, {"_1", "-12.34", "-12.3 %"}, {"f", "three word title", "three"}, {"f", "three", "three"},
        {"K", "123456", "123K"}, {"M", "123456", "124K"}, {"#", "FF0000", "#ff0000"}, {"#", "0xF80", "#f80"}, {"#", "#F80", "#f80"},
        {"&", "15 ships", "+15 ships"}, {"&", "-3.50%", "-3.5%"}, {"&", "00", "+0"}, {"&", "5", "5"}, {"&", "1.5.2", "+1.5.2"}, {"&", "12.x", "+12.x"},
        {"o", "1", "1st"}, {"o", "2", "2nd"}, {"o", "3", "3rd"}, {"o", "4", "4th"}, {"o", "11", "11th"}, {"o", "21", "21st"}, {"o", "111", "111th"},
        {"o", "1,002", "1,002nd"}, {"o", "12,013", "12,013th"}, {"o", "0", "0th"}, {"o", "x", "x"},
        {"G", "1.29", "12"}, {"g", "-1.5", "-9"}, {"S", "1000", "1.66"}, {"T", "2.5", "2.50s"}, {"C", "3665", "1 Hour 1 Min 5 Sec"}, {"t", "0.2", "1s"},
        {"R_ ", "a_b_", "a b "}, {"R–-U", "a–b", "A-B"}, {"X", "a <b>bold</b> x<y\n> <<i>>", "a bold x<y\n> >"}, {"X", "<<\n<", "<<\n<"},
        // clang-format on
    };

    CapturedLog captured;
    for (const auto& row : rows)
        EXPECT_EQ(ProcessTextFormat(row.text, row.format), row.result) << row.format << " on " << row.text;
    // Valid formats must neither report nor log anything.
    EXPECT_EQ(captured.Reports() + captured.Lines(), "");
}

TEST(TextFormat, InvalidFormatsAreReportedOrRefused) {
    CapturedLog captured;
    // Too many limits are reported and leave the text as it is, whereas the incomplete or
    // malformed formats below throw.
    EXPECT_EQ(ProcessTextFormat("10", "<1,2,3>"), "10");
    EXPECT_EQ(
        captured.Reports(), "GAME.ASSERT: Assertion failed: Operation has invalid number of properties. <1,2,3>\n");
    for (const char* format : {"+", "+(1", "+1", "+)", "s(a,b,c", "/(", "<5", ".", ".x", "_", "R", "Rx", "--1", "N-5"})
        EXPECT_THROW(ProcessTextFormat("1", format), Error) << format;
}

// A label can be drawn before its values exist. Most formats then show the text as it is, some refuse it.
TEST(TextFormat, OperatorsForNumbersKeepOrRefuseOtherTexts) {
    const std::string_view refusing = "+,<KMas";
    const std::map<char, std::string_view> changing = {{'#', "#none"}, {'U', "NONE"}, {'l', "none"}};
    // These operators need parameters to be valid. Without them the format itself would be
    // refused, whatever the text.
    const std::map<char, std::string> parameters = {
        {'<', "1>"}, {'s', "(a,b,c)"}, {'+', "(1)"}, {'/', "()"}, {'R', "xy"}, {'.', "1"}, {'_', "1"}};
    for (const char letter : std::string_view("#%&+,-./<CFGIKLMNPRSTUXZ_acfghiloprstv|")) {
        const auto own = parameters.find(letter);
        const std::string format = letter + (own == parameters.end() ? std::string() : own->second);
        for (const char* language : {"en-US", "de-DE", "tr-TR"})
            for (const char* text : {"None", "", "-1", "1e30", "NaN"}) {
                SpokenLanguage spoken(language);
                SCOPED_TRACE(format + " on " + text + " in " + language);
                // Tells "-1" and "1e30" by their first character, so "NaN" counts as a text that
                // isn't a number.
                const bool isNumber = *text == '-' || *text == '1';
                // The thousands format is the exception: it refuses words but accepts an empty
                // text.
                const bool isRefused = !isNumber && refusing.find(letter) != refusing.npos
                    && !(letter == ',' && !*text);
                if (isRefused) {
                    EXPECT_THROW(ProcessTextFormat(text, format), Error);
                    continue;
                }
                // Reaching the next line is already a check, since an Error would end the test.
                // Only the result for "None" is compared.
                const std::string result = ProcessTextFormat(text, format);
                if (std::string_view(text) == "None") {
                    EXPECT_EQ(result, changing.contains(letter) ? changing.at(letter) : "None");
                }
            }
    }
}

// The default follows "E=" and is a single character, so "YES" gives "Y". An empty default differs
// from none at all, and an E without "=" right after it is an error.
TEST(TextFormat, ReadsDefaultValues) {
    EXPECT_EQ(ExtractDefaultValue("LE="), "");
    EXPECT_EQ(ExtractDefaultValue("LE=0"), "0");
    EXPECT_EQ(ExtractDefaultValue("E=YES"), "Y");
    EXPECT_EQ(ExtractDefaultValue("LT"), std::nullopt);
    EXPECT_THROW(ExtractDefaultValue("LE"), Error);
    EXPECT_THROW(ExtractDefaultValue("EE=1"), Error);
}

TEST(StringFormat, ReusedTextsAllocateNothing) {
    std::string builder;
    auto fill = [&] {
        // Clearing keeps the memory of the string, so the second run has room for the whole text.
        builder.clear();
        AppendTime(builder, 90061);
        AppendNumberPlacesStr(builder, "1234567.5", Decimals::TWO);
        AppendPercentageStrFloat(builder, 12.5f);
        AppendThreeSigDigits(builder, 123456);
        AppendTextFormat(builder, "1234567.25 and more than fits", "-25U");
        AppendTextFormat(builder, "90061", "c");
    };
    // The first run lets the string grow to its full size. Only the second is counted and must not
    // allocate.
    fill();
    const size_t before = CountAllocations();
    fill();
    EXPECT_EQ(CountAllocations(), before);
    EXPECT_EQ(builder, "1d 01h 01m 01s1,234,567.5013 %123K1234567.25 AND MORE 1d 1h");
}

}  // namespace qd
