#include "Platform/Text/ReadingOrder.h"
#include "Platform/Base/Text.h"
#include <fribidi.h>
#include <numeric>

namespace qd {
namespace {

std::vector<FriBidiCharType> KindsOf(const std::vector<FriBidiChar>& text) {
    std::vector<FriBidiCharType> kinds(text.size());
    fribidi_get_bidi_types(text.data(), static_cast<FriBidiStrIndex>(text.size()), kinds.data());
    for (FriBidiCharType& kind : kinds)
        if (FRIBIDI_IS_EXPLICIT(kind)) kind = FRIBIDI_TYPE_BN;  // else marks in a name could turn a whole line
    return kinds;
}

std::vector<FriBidiChar> CharactersOf(std::string_view text) {
    std::vector<FriBidiChar> characters;
    while (!text.empty()) characters.push_back(NextCharacter(text));
    return characters;
}

std::vector<FriBidiChar> ShownOf(std::span<const OrderedCharacter> text) {
    std::vector<FriBidiChar> characters;
    for (const OrderedCharacter& character : text) characters.push_back(character.Shown);
    return characters;
}

}  // namespace

bool HasRunsFromRight(std::string_view text) {
    while (!text.empty()) {
        if (static_cast<signed char>(text.front()) >= 0) text.remove_prefix(1);
        else if (RunsFromRight(NextCharacter(text))) return true;
    }
    return false;
}

bool BeginsFromRight(std::string_view text) {
    if (!HasRunsFromRight(text)) return false;
    const std::vector<FriBidiCharType> kinds = KindsOf(CharactersOf(text));
    return fribidi_get_par_direction(kinds.data(), static_cast<FriBidiStrIndex>(kinds.size())) == FRIBIDI_PAR_RTL;
}

void ReadOrder(std::span<OrderedCharacter> paragraph) {
    const auto length = static_cast<FriBidiStrIndex>(paragraph.size());
    std::vector<FriBidiChar> text = ShownOf(paragraph);
    const std::vector<FriBidiCharType> kinds = KindsOf(text);
    std::vector<FriBidiBracketType> brackets(paragraph.size());
    std::vector<FriBidiLevel> levels(paragraph.size());
    std::vector<FriBidiArabicProp> joins(paragraph.size());
    FriBidiParType direction = FRIBIDI_PAR_ON;  // the paragraph's first letter decides
    fribidi_get_bracket_types(text.data(), length, kinds.data(), brackets.data());
    if (!fribidi_get_par_embedding_levels_ex(kinds.data(), brackets.data(), length, &direction, levels.data())) return;
    fribidi_get_joining_types(text.data(), length, joins.data());
    fribidi_join_arabic(kinds.data(), length, levels.data(), joins.data());
    fribidi_shape(
        FRIBIDI_FLAG_SHAPE_MIRRORING | FRIBIDI_FLAGS_ARABIC, levels.data(), length, joins.data(), text.data());
    for (size_t i = 0; i < paragraph.size(); ++i)
        paragraph[i] = {text[i], static_cast<uint8_t>(levels[i]), FRIBIDI_IS_RTL(direction) != 0};
}

std::vector<uint32_t> FromLeft(std::span<const OrderedCharacter> line) {
    std::vector<FriBidiStrIndex> places(line.size());
    std::iota(places.begin(), places.end(), 0);
    if (line.empty()) return {};
    std::vector<FriBidiLevel> levels;
    for (const OrderedCharacter& character : line) levels.push_back(static_cast<FriBidiLevel>(character.Level));
    const std::vector<FriBidiCharType> kinds = KindsOf(ShownOf(line));
    [[maybe_unused]] const FriBidiLevel highest = fribidi_reorder_line(0, kinds.data(),
        static_cast<FriBidiStrIndex>(line.size()), 0, line.front().Paragraph ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR,
        levels.data(), nullptr, places.data());
    return {places.begin(), places.end()};
}

std::string AsSeen(std::string_view line) {
    if (!HasRunsFromRight(line)) return std::string(line);
    std::vector<OrderedCharacter> characters;
    for (const FriBidiChar character : CharactersOf(line)) characters.push_back({character});
    ReadOrder(characters);
    std::string seen;
    for (const uint32_t place : FromLeft(characters)) {
        const FriBidiChar shown = characters[place].Shown;
        constexpr FriBidiCharType UNSEEN = FRIBIDI_MASK_EXPLICIT | FRIBIDI_MASK_ISOLATE | FRIBIDI_MASK_BN;
        if (!(fribidi_get_bidi_type(shown) & UNSEEN)) AppendCharacter(seen, shown);
    }
    return seen;
}

constexpr std::string_view APART = "\u2068", UNTIL_HERE = "\u2069";

std::string Apart(std::string_view value) {
    if (!HasRunsFromRight(value)) return std::string(value);
    return std::string(APART).append(value).append(UNTIL_HERE);
}

std::string_view WithoutMarksAround(std::string_view text) {
    if (!text.starts_with(APART) || text.find(UNTIL_HERE) + UNTIL_HERE.size() != text.size()) return text;
    return text.substr(APART.size(), text.size() - APART.size() - UNTIL_HERE.size());
}

}  // namespace qd
