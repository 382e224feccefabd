#include "Platform/Text/Bidi.h"
#include "Platform/Base/Text.h"
#include <fribidi.h>
#include <numeric>

namespace qd {
namespace {

std::vector<FriBidiCharType> KindsOf(const std::vector<FriBidiChar>& text) {
    std::vector<FriBidiCharType> kinds(text.size());
    fribidi_get_bidi_types(text.data(), static_cast<FriBidiStrIndex>(text.size()), kinds.data());
    for (FriBidiCharType& kind : kinds)
        // Ignores characters that force a direction, since one in a player's name could reverse the whole line.
        if (FRIBIDI_IS_EXPLICIT(kind)) kind = FRIBIDI_TYPE_BN;
    return kinds;
}

std::vector<FriBidiChar> CharactersOf(std::string_view text) {
    std::vector<FriBidiChar> characters;
    while (!text.empty()) characters.push_back(NextCharacter(text));
    return characters;
}

std::vector<FriBidiChar> ShownOf(std::span<const BidiCharacter> text) {
    std::vector<FriBidiChar> characters;
    for (const BidiCharacter& character : text) characters.push_back(character.Shown);
    return characters;
}

}  // namespace

bool HasRightToLeft(std::string_view text) {
    while (!text.empty()) {
        if (static_cast<signed char>(text.front()) >= 0) text.remove_prefix(1);
        else if (IsRightToLeft(NextCharacter(text))) return true;
    }
    return false;
}

bool BeginsRightToLeft(std::string_view text) {
    if (!HasRightToLeft(text)) return false;
    const std::vector<FriBidiCharType> kinds = KindsOf(CharactersOf(text));
    return fribidi_get_par_direction(kinds.data(), static_cast<FriBidiStrIndex>(kinds.size())) == FRIBIDI_PAR_RTL;
}

void ResolveBidi(std::span<BidiCharacter> paragraph) {
    const auto length = static_cast<FriBidiStrIndex>(paragraph.size());
    std::vector<FriBidiChar> text = ShownOf(paragraph);
    const std::vector<FriBidiCharType> kinds = KindsOf(text);
    std::vector<FriBidiBracketType> brackets(paragraph.size());
    std::vector<FriBidiLevel> levels(paragraph.size());
    std::vector<FriBidiArabicProp> joins(paragraph.size());
    FriBidiParType direction = FRIBIDI_PAR_ON;  // ON: the first letter of the paragraph decides
    fribidi_get_bracket_types(text.data(), length, kinds.data(), brackets.data());
    if (!fribidi_get_par_embedding_levels_ex(kinds.data(), brackets.data(), length, &direction, levels.data())) return;
    fribidi_get_joining_types(text.data(), length, joins.data());
    fribidi_join_arabic(kinds.data(), length, levels.data(), joins.data());
    fribidi_shape(
        FRIBIDI_FLAG_SHAPE_MIRRORING | FRIBIDI_FLAGS_ARABIC, levels.data(), length, joins.data(), text.data());
    for (size_t i = 0; i < paragraph.size(); ++i)
        paragraph[i] = {text[i], static_cast<uint8_t>(levels[i]), FRIBIDI_IS_RTL(direction) != 0};
}

std::vector<uint32_t> VisualIndices(std::span<const BidiCharacter> line) {
    std::vector<FriBidiStrIndex> places(line.size());
    std::iota(places.begin(), places.end(), 0);
    if (line.empty()) return {};
    std::vector<FriBidiLevel> levels;
    for (const BidiCharacter& character : line) levels.push_back(static_cast<FriBidiLevel>(character.Level));
    const std::vector<FriBidiCharType> kinds = KindsOf(ShownOf(line));
    [[maybe_unused]] const FriBidiLevel highest = fribidi_reorder_line(0, kinds.data(),
        static_cast<FriBidiStrIndex>(line.size()), 0, line.front().Paragraph ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR,
        levels.data(), nullptr, places.data());
    return {places.begin(), places.end()};
}

std::string VisualOrder(std::string_view line) {
    if (!HasRightToLeft(line)) return std::string(line);
    std::vector<BidiCharacter> characters;
    for (const FriBidiChar character : CharactersOf(line)) characters.push_back({character});
    ResolveBidi(characters);
    std::string seen;
    for (const uint32_t place : VisualIndices(characters)) {
        const FriBidiChar shown = characters[place].Shown;
        constexpr FriBidiCharType INVISIBLE = FRIBIDI_MASK_EXPLICIT | FRIBIDI_MASK_ISOLATE | FRIBIDI_MASK_BN;
        if (!(fribidi_get_bidi_type(shown) & INVISIBLE)) AppendCharacter(seen, shown);
    }
    return seen;
}

constexpr std::string_view ISOLATE = "\u2068", END_ISOLATE = "\u2069";

std::string BidiIsolated(std::string_view value) {
    if (!HasRightToLeft(value)) return std::string(value);
    return std::string(ISOLATE).append(value).append(END_ISOLATE);
}

std::string_view WithoutBidiIsolation(std::string_view text) {
    if (!text.starts_with(ISOLATE) || text.find(END_ISOLATE) + END_ISOLATE.size() != text.size()) return text;
    return text.substr(ISOLATE.size(), text.size() - ISOLATE.size() - END_ISOLATE.size());
}

}  // namespace qd
