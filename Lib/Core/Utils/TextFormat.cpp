/*
 * A format works like a small program whose letters rewrite a text one after another.
 * AppendTextFormat keeps the current text at the end of `builder`, copies it aside for each
 * letter, and lets the operator found in OPERATORS append the new version in its place. Operators
 * with arguments cut them off the front of the remaining format, so the loop goes on behind them.
 * An argument that isn't closed throws an `Error`.
 */
#include "Lib/Core/Utils/TextFormat.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/StringFormat.h"
#include <cmath>

namespace qd {

using namespace StringUtil;

namespace {
// Each letter of a format stands for a way to change a text. An `Operator` changes `text` in one of these ways, and
// appends the result to `builder`. `rest` is the part of the format after the letter, from which the operator takes its
// arguments.
using Operator = void (*)(std::string& builder, std::string_view text, std::string_view& rest);

// Gives an append function the signature of `Operator`. The VALUES are fixed at compile time, so
// one function can serve several letters, as `F` and `Z` do with different decimals.
template <auto APPEND, auto... VALUES> void Plain(std::string& builder, std::string_view text, std::string_view&) {
    APPEND(builder, text, VALUES...);
}

// `count` must not exceed the size of `rest`: `substr` would shorten the result, but
// `remove_prefix` has no such check.
std::string_view Take(std::string_view& rest, size_t count) {
    const std::string_view taken = rest.substr(0, count);
    rest.remove_prefix(count);
    return taken;
}

std::string_view TakeCharacter(std::string_view& rest) {
    if (rest.empty()) throw Error("The format ends where an operator needs one more character");
    // Moves a copy forward, so that the difference in size is the length of the character in
    // bytes, which can be above 1 outside ASCII.
    std::string_view behind = rest;
    (void)NextCharacter(behind);
    return Take(rest, rest.size() - behind.size());
}

// Only one character is taken as the number of places. In `.12` the places are 1, and the main
// loop then skips the `2`, which has no operator.
template <auto APPEND> void WithPlaces(std::string& builder, std::string_view text, std::string_view& rest) {
    APPEND(builder, text, NumberOf<int>(TakeCharacter(rest)));
}

template <auto APPEND> void WithLength(std::string& builder, std::string_view text, std::string_view& rest) {
    // The digits of the length stay in `rest`. This does no harm: they aren't letters of a format and are skipped.
    APPEND(builder, text, rest);
}

[[noreturn]] void FailToClose(char letter, std::string_view rest) {
    throw Error("An operator isn't closed in the format \"" + (letter + std::string(rest)) + "\"");
}

// Returns the argument in brackets that follows the letter, and removes it from `rest`. `close` is the position of the
// closing bracket.
std::string_view TakeArgument(char letter, std::string_view& rest, size_t close) {
    DebugUtils::Assert(rest.starts_with('(') && close != rest.npos,
        "Invalid Format String.  Operation must be wrapped in Brackets: ", letter, rest);
    // A `close` of 0 has to stop here too, since `close - 1` below would wrap around to the
    // largest size.
    if (close == rest.npos || close == 0) FailToClose(letter, rest);
    // With `(1.5)t` and `close` 4, `(1.5)` is removed, `1.5` is returned and `t` stays for the
    // next round.
    return Take(rest, close + 1).substr(1, close - 1);
}

void Add(std::string& builder, std::string_view text, std::string_view& rest) {
    const std::string_view argument = TakeArgument('+', rest, rest.find(')'));
    AppendText(builder, NumberOf<float>(text) + NumberOf<float>(argument));
}

void Fill(std::string& builder, std::string_view text, std::string_view& rest) {
    // The last bracket of the whole format counts here, so the values may contain brackets
    // themselves. In return, no later operator may use a `)`: `/(a)+(1)` would be read as the
    // single argument `a)+(1`.
    const std::string_view argument = TakeArgument('/', rest, rest.rfind(')'));
    const std::vector<std::string_view> values = Split(argument, ',');
    builder += FillPlaceholders(text, std::span<const std::string_view>(values));
}

void ChooseBySign(std::string& builder, std::string_view text, std::string_view& rest) {
    const std::string_view argument = TakeArgument('s', rest, rest.find(')'));
    std::string_view choices[3];
    const size_t count = Split(argument, ',', choices);
    DebugUtils::Assert(
        count == 3, "Invalid String Format.  Operation must have three values within (pos,neutral,neg). :", argument);
    const auto value = NumberOf<float>(text);
    // The middle choice stands for zero. With `s(up,same,down)`, the text `-3` gives `down` and
    // `0` gives `same`.
    std::string_view choice = choices[1];
    if (value > 0) choice = choices[0];
    else if (value < 0) choice = choices[2];
    if (!choice.starts_with('!')) {
        builder += choice;
        return;
    }
    builder += '[';  // the data tree replaces a path in brackets by its value later
    builder += choice.substr(1);
    builder += ']';
}

void Clamp(std::string& builder, std::string_view text, std::string_view& rest) {
    const size_t close = rest.find('>');
    DebugUtils::Assert(close != rest.npos, "Invalid Format String.  Number Range must be wrapped in <> :", '<', rest);
    if (close == rest.npos) FailToClose('<', rest);
    const std::string_view range = Take(rest, close + 1).substr(0, close);
    const auto value = NumberOf<float>(text);
    std::string_view ends[2];
    const size_t count = Split(range, ',', ends);
    // A single number is an upper limit, and a number behind a comma is a lower one: 7 becomes 5
    // with `<5>`, and 3 becomes 5 with `<,5>`.
    if (range.starts_with(',')) AppendText(builder, std::max(value, NumberOf<float>(range.substr(1))));
    else if (count == 1) AppendText(builder, std::min(value, NumberOf<float>(range)));
    else if (count == 2) {
        const auto low = NumberOf<float>(ends[0]), high = NumberOf<float>(ends[1]);
        AppendText(builder, value < low ? low : std::min(value, high));
    } else {
        DebugUtils::Assert(false, "Operation has invalid number of properties. ", '<', range, '>', rest);
        builder += text;
    }
}

void Replace(std::string& builder, std::string_view text, std::string_view& rest) {
    // The order of the two declarations matters: the first character is the one to be replaced.
    // `R,.` turns `1,5` into `1.5`.
    const std::string_view old = TakeCharacter(rest), now = TakeCharacter(rest);
    for (size_t at = text.find(old); at != text.npos; at = text.find(old)) {
        builder += text.substr(0, at);
        builder += now;
        // The search goes on behind the match and doesn't see the inserted character, so the loop
        // ends even if both characters are equal.
        text.remove_prefix(at + old.size());
    }
    builder += text;
}

void PickField(std::string& builder, std::string_view text, std::string_view& rest) {
    size_t field = 0;
    while (!rest.empty() && rest[0] >= '1' && rest[0] <= '8')
        field = std::min<size_t>(field * 10 + static_cast<size_t>(Take(rest, 1)[0] - '0'), 1'000'000);
    if (!rest.empty()) rest.remove_prefix(1);  // skips the character that marks the end of the number
    // Fields are counted from 0. In `a:b:c`, field 1 is `b`; a field behind the last one appends
    // nothing.
    for (; field > 0; --field) {
        const size_t colon = text.find(':');
        if (colon == text.npos) return;
        text.remove_prefix(colon + 1);
    }
    builder += text.substr(0, text.find(':'));
}

template <auto APPEND> void InCase(std::string& builder, std::string_view text, std::string_view&) {
    APPEND(builder, text, *Config::Inst().CURRENT_CULTURE);
}

template <auto ROUND> void Compact(std::string& builder, std::string_view text, std::string_view&) {
    AppendThreeSigDigits(builder, ROUND(NumberOf<double>(text), 3));
}

void Absolute(std::string& builder, std::string_view text, std::string_view&) {
    AppendText(builder, std::abs(NumberOf<float>(text)));
}

void OneMinus(std::string& builder, std::string_view text, std::string_view&) {
    float value;
    // A text that isn't a number passes through unchanged, and `value` is read only after
    // ReadNumber has succeeded. `0.25` becomes `0.75`.
    if (ReadNumber(text, value)) AppendText(builder, 1 - value);
    else builder += text;
}

void PerTenMinutes(std::string& builder, std::string_view text, std::string_view&) {
    AppendUnitConversionFactorFloat(builder, text, 1 / 600.f);
}

void FirstWord(std::string& builder, std::string_view text, std::string_view&) {
    builder += text.substr(0, text.find(' '));
}

// Built at compile time and indexed by character code. Characters that aren't set here stay null,
// which is how AppendTextFormat recognises what to skip.
constexpr auto OPERATORS = [] {
    std::array<Operator, 128> table{};
    table['#'] = Plain<AppendColorStr>;
    table['%'] = Plain<AppendPercentageFloat>;
    table['&'] = Plain<AppendNumberSign>;
    table['+'] = Add;
    table[','] = Plain<AppendNumberPlacesStr, Decimals::NONE>;
    table['-'] = WithLength<AppendTrimStringToLength>;
    table['.'] = WithPlaces<AppendNumberStr>;
    table['/'] = Fill;
    table['<'] = Clamp;
    table['C'] = Plain<AppendTimeFullUnitStr>;
    table['F'] = Plain<AppendPercentageStrFloat, Decimals::NONE>;
    table['G'] = Plain<AppendUnitConversionFactor, 10>;
    table['I'] = Plain<AppendPercentageStrInt>;
    table['K'] = Compact<RoundDownToSignificantFigures>;
    table['L'] = Plain<AppendRomanNumeralStr>;
    table['M'] = Compact<RoundUpToSignificantFigures>;
    table['N'] = WithLength<AppendPlayerName>;
    table['P'] = Plain<AppendPercentageAbsCeilOneMinus>;
    table['R'] = Replace;
    table['S'] = PerTenMinutes;
    table['T'] = Plain<AppendTimeSecondStr>;
    table['U'] = InCase<AppendUpper>;
    table['X'] = Plain<AppendWithoutHTML>;
    table['Z'] = Plain<AppendPercentageStrFloat, Decimals::TWO>;
    table['_'] = WithPlaces<AppendPercentStr>;
    table['a'] = Absolute;
    table['c'] = Plain<AppendTimeTwoHighestUnitsStr>;
    table['f'] = FirstWord;
    table['g'] = Plain<AppendUnitConversionFactor, 6>;
    table['h'] = Plain<AppendTimeHighestUnitStr>;
    table['i'] = OneMinus;
    table['l'] = InCase<AppendLower>;
    table['o'] = Plain<AppendNumberOrdinal>;
    table['p'] = Plain<AppendPercentageAbsCeil>;
    table['r'] = Plain<AppendFleetTimeStr>;
    table['s'] = ChooseBySign;
    table['t'] = Plain<AppendTime>;
    table['v'] = Plain<AppendTimeThreeHighestUnitsStr>;
    table['|'] = PickField;
    return table;
}();
}  // namespace

void StringUtil::AppendTextFormat(std::string& builder, std::string_view text, std::string_view format) {
    // static, so that each call can use the memory of the last one
    static std::string sSpare;
    const size_t start = builder.size();
    builder += text;
    // During this call the memory belongs to `current`, so a call from within an operator couldn't
    // overwrite the text.
    std::string current = std::move(sSpare);
    while (!format.empty()) {
        const auto letter = static_cast<unsigned char>(format[0]);
        format.remove_prefix(1);
        const Operator apply = letter < OPERATORS.size() ? OPERATORS[letter] : nullptr;
        if (!apply) continue;
        // The copy must come before the cut, as the operator reads `current` while it writes to
        // `builder`. With the text `-5` and the format `a+(1)`, the text becomes `5` and then `6`,
        // behind whatever the caller had put there.
        current.assign(builder, start);
        builder.resize(start);
        apply(builder, current, format);
    }
    sSpare = std::move(current);
}

std::string StringUtil::ProcessTextFormat(std::string_view text, std::string_view format) {
    return Formatted(AppendTextFormat, text, format);
}

// The default starts two characters after the `E` begins: `tE:none` gives `none`, and `tE:` gives
// an empty text, which isn't the same as no default. The result points into `format` and must not
// outlive its characters.
std::optional<std::string_view> StringUtil::ExtractDefaultValue(std::string_view format) {
    std::string_view pieces[2];
    if (Split(format, 'E', pieces) == 1) return std::nullopt;
    if (pieces[1].empty())
        throw Error("No default value behind the \"E\" of the format \"" + std::string(format) + "\"");
    return pieces[1].substr(1);
}

}  // namespace qd
