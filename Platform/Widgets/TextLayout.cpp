/*
 * Arranges a text in lines and answers questions about where its characters are. `Place` fills
 * `mCharacters`, `mLines` and `mSpans`, and the position methods below only read them, so they
 * describe the text that was placed last. Reading and breaking lines happen in one loop, whose
 * progress is in `LayoutState`. Texts with characters that run from right to left need further
 * passes and are then reordered line by line. Positions in the text are bytes and include mark-up,
 * while indices of characters don't. Y is 0 at the top and falls with each line.
 */
#include "Platform/Widgets/TextLayout.h"
#include "Platform/Base/Text.h"
#include "Platform/Text/DisplayCodes.h"

namespace qd {
namespace {

constexpr char32_t ELLIPSIS = 0x2026;

// A blank may stick out past the width of its line, and a line can end after it.
bool IsBlank(char32_t character) { return character == ' ' || character == '\t' || character == 0x3000; }

// Whether the character is Chinese or Japanese. There are no spaces between words in these languages.
bool IsUnspaced(char32_t character) {
    return character >= 0x2E80
        && (character < 0xA000 || (character >= 0xF900 && character < 0xFB00)
            || (character >= 0xFF00 && character < 0xFFF0) || character >= 0x20000);
}

bool IsOneOf(char32_t character, std::u32string_view list) { return list.find(character) != list.npos; }

// These characters may not begin a line, and those of `StaysWithNext` may not end one. Both matter
// only at breaks beside a character for which `IsUnspaced` is true.
bool StaysWithLast(char32_t character) {
    return IsOneOf(character, U"、。，．！？：；）〕］｝〉》」』】ー々…·!?,.:;)]}%");
}

bool StaysWithNext(char32_t character) { return IsOneOf(character, U"（〔［｛〈《「『【([{"); }

// Whether a short number comes next that ends the text or a sentence, such as "4" in "bridge 4.". Such a number
// shouldn't be alone on a line.
bool EndsInNumber(std::string_view rest) {
    // "4." and "12" at the end count as short numbers, but "4th" doesn't, since a letter follows,
    // nor does "2024.", which has too many digits.
    constexpr size_t MAX_DIGITS = 3;
    size_t digits = 0;
    while (digits < rest.size() && rest[digits] >= '0' && rest[digits] <= '9') ++digits;
    return digits > 0 && digits <= MAX_DIGITS
        && (digits == rest.size() || IsOneOf(char32_t(rest[digits]), U"\n.,;:!?)"));
}

// Leaves `text` as it is on failure, so that the caller can try one mark after another.
bool Skip(std::string_view& text, std::string_view start) {
    if (!text.starts_with(start)) return false;
    text.remove_prefix(start.size());
    return true;
}

std::string_view Trim(std::string_view text, std::string_view marks) {
    while (!text.empty() && marks.find(text.front()) != marks.npos) text.remove_prefix(1);
    while (!text.empty() && marks.find(text.back()) != marks.npos) text.remove_suffix(1);
    return text;
}

bool ReadHex(std::string_view digits, Color32& color) {
    char text[9] = "#";
    // The buffer holds "#" and eight digits, so longer input has to be refused before it is
    // copied.
    if (digits.size() > 8) return false;
    digits.copy(text + 1, digits.size());
    return FromText(std::string_view(text, digits.size() + 1), color);
}

}  // namespace

// ---- Arranging characters in lines ----

struct TextLayout::LayoutState {
    const TextSettings& Settings;
    const std::string_view Text;
    // Both are the bold font if the settings ask for bold text, and mark-up for bold then changes
    // nothing.
    SizedFont* Fonts[2];  // normal and bold
    SizedFont* Current;
    Color32 Tint;
    std::array<Color32, 16> Outer = {};  // earlier colours, to which the text returns when the mark-up for `Tint` ends
    // Also counts the levels for which `Outer` has no room, so that every end of a colour still
    // matches its beginning.
    size_t Colors = 0;
    int Bold = 0, Underlined = 0;
    size_t At = 0;  // the next byte to read
    float Pen = 0;
    // Null at the start of a line and after a change of font, where there is no pair to kern.
    const Glyph* Last = nullptr;
    char32_t LastCharacter = 0;
    // `First` is the index of the line's first character, and `From` is the byte at which the line
    // begins. They differ as soon as there is mark-up, a line break or a character of several
    // bytes.
    uint32_t First = 0;
    size_t From = 0;
    // the last place where the current line can end; if there is none, this isn't greater than `First`
    uint32_t Break = 0;
    // The last place where the line could end before a short number, such as the 4 in "bridge 4.". The line only ends
    // there if it can't end anywhere else.
    uint32_t BreakBeforeNumber = 0;
    bool IsFull = false;
};

void TextLayout::Place(std::string_view text, const TextSettings& settings) {
    // A failed first pass leaves half a layout behind, which the next pass clears. `Turn` has to
    // run before `Align`, because it sets the pens anew from the line's start.
    if (!PlaceAll<Pass::PLAIN>(text, settings)) {
        PlaceAll<Pass::READ>(text, settings);
        PlaceAll<Pass::ORDERED>(text, settings);
        for (const Line& line : mLines) Turn(line);
    }
    Align(settings);
}

// Most texts are read only once, in `Pass::PLAIN`. It returns false if it finds a character that runs from right to
// left, since the form and width of such a character depend on its neighbours. `Pass::READ` then reads all characters,
// and `Pass::ORDERED` places them.
template <TextLayout::Pass PASS> bool TextLayout::PlaceAll(std::string_view text, const TextSettings& settings) {
    mIsMixed = PASS != Pass::PLAIN;
    mCount = 0;
    mLines.clear();
    mSpans.clear();
    mSize = Vector2(0);
    mIsCut = mBreaksWords = mHasUnderlines = false;
    // Each character takes at least one byte, and a cut adds one ellipsis. With this room, the
    // loop can write without checking the size.
    if (mCharacters.size() < text.size() + 1) mCharacters.resize(text.size() + 1);

    SizedFont &plain = Font::Plain()->AtSize(settings.PixelSize), &bold = Font::Bold()->AtSize(settings.PixelSize);
    SizedFont& first = settings.IsBold ? bold : plain;
    LayoutState state{
        .Settings = settings, .Text = text, .Fonts = {&first, &bold}, .Current = &first, .Tint = settings.Tint};
    mLineHeight = std::ceil(first.LineHeight());
    // Centres the font's height in the line. A line height of 20, an ascent of 14 and a descent of
    // 4 give -15, which leaves 1 free above and below.
    mFirstBaseline = -std::round((mLineHeight + first.Ascent() - first.Descent()) / 2);
    if constexpr (PASS == Pass::READ) mOrder.clear();
    size_t paragraph = 0;

    while (state.At < text.size() && !state.IsFull) {
        const size_t at = state.At;
        char32_t character = static_cast<unsigned char>(text[at]);
        if ((character == '[' || character == '<' || character == '&') && settings.Reading == MarkUp::READ) {
            if (ReadMarkUp(state, character)) continue;
        } else if (character < 0x80) {
            ++state.At;
        } else {
            std::string_view rest = text.substr(at);
            character = NextCharacter(rest);
            state.At = text.size() - rest.size();
            if (PASS == Pass::PLAIN && IsRightToLeft(character)) return false;
        }
        // `Pass::ORDERED` looks up `mOrder` by `mCount`, so this pass has to collect exactly the
        // characters that the other one places. That is why line breaks and control characters are
        // left out here too.
        if constexpr (PASS == Pass::READ) {
            if (character == '\n') ResolveBidi(std::span(mOrder).subspan(std::exchange(paragraph, mOrder.size())));
            else if (character >= ' ' || character == '\t') mOrder.push_back({character == '\t' ? ' ' : character});
            continue;
        }
        if (character == '\n') {
            if (settings.MaxLines && static_cast<int>(mLines.size()) + 1 == settings.MaxLines) Cut(state, at);
            else EndLine(state, mCount, state.At);
            continue;
        }
        if (character < ' ' && character != '\t') continue;

        // Uses the form that suits the neighbours if the font has it, otherwise the plain
        // character.
        const Glyph* joined = PASS == Pass::ORDERED ? state.Current->Find(mOrder[mCount].Shown) : nullptr;
        const char32_t alone = character == '\t' ? ' ' : character;
        const Glyph& shape = joined ? *joined : state.Current->Get(alone);
        // Kerning applies only to characters with an even level, which run from left to right.
        if (state.Last && (PASS != Pass::ORDERED || mOrder[mCount].Level % 2 == 0))
            state.Pen += state.Current->Kerning(*state.Last, shape);
        const bool isBlank = IsBlank(character);
        if ((character >= 0x2E80 || state.LastCharacter >= 0x2E80)
            && (IsUnspaced(character) || IsUnspaced(state.LastCharacter)) && !StaysWithLast(character)
            && !StaysWithNext(state.LastCharacter))
            state.Break = mCount;
        // The first character of a line is placed even if it is too wide. Otherwise a very small
        // width would give empty lines without end.
        if (settings.Width > 0 && state.Pen + shape.Advance > settings.Width + 0.01f && !isBlank
            && mCount > state.First) {
            if (settings.MaxLines && static_cast<int>(mLines.size()) + 1 == settings.MaxLines) {
                Cut(state, at);
                break;
            }
            // In "the bridge 4.", the place after "the " is a normal break, and the one before
            // "4." is only a reserve. If the full stop doesn't fit, "bridge 4." moves to the next
            // line as a whole. Places left over from earlier lines aren't greater than `First` and
            // so don't count.
            const uint32_t known = state.Break > state.First ? state.Break : state.BreakBeforeNumber;
            const uint32_t next = known > state.First ? known : mCount;
            mBreaksWords |= next != known;
            // The characters behind the break move to the new line and keep their distances. If
            // the first of them was at 60 and the pen at 85, the pen goes on at 25. It is worked
            // out now because `EndLine` sets it to 0.
            const float shift = next < mCount ? mCharacters[next].Pen : state.Pen, pen = state.Pen - shift;
            EndLine(state, next, next < mCount ? mCharacters[next].At : at);
            for (uint32_t i = next; i < mCount; ++i) mCharacters[i].Pen -= shift;
            state.Pen = pen;
        }
        // fields are set one by one, which is faster than copying a whole struct
        Character& placed = mCharacters[mCount++];
        placed.Shape = &shape;
        placed.Pen = state.Pen;
        placed.At = static_cast<uint32_t>(at);
        placed.Tint = state.Tint;
        placed.IsUnderlined = state.Underlined > 0;
        state.Pen += shape.Advance;
        state.Last = &shape;
        state.LastCharacter = character;
        // `mCount` already includes the blank, so the blank stays at the end of the old line.
        if (isBlank) (EndsInNumber(text.substr(state.At)) ? state.BreakBeforeNumber : state.Break) = mCount;
    }
    if constexpr (PASS == Pass::READ) {
        ResolveBidi(std::span(mOrder).subspan(paragraph));
        // A spare entry for the ellipsis, needed if the text is cut at a line break behind its
        // last character.
        mOrder.push_back({});
        return true;
    }
    // Runs for an empty text too, or after a final line break, so that the caret has a line to
    // stand in.
    if (!state.IsFull) EndLine(state, mCount, text.size());
    // A link that was never closed reaches to the end of the text.
    for (Span& span : mSpans) span.To = std::min(span.To, static_cast<uint32_t>(text.size()));
    return true;
}

// Ends a line before the character `next`, which begins at the byte `nextFrom` of the text.
void TextLayout::EndLine(LayoutState& state, uint32_t next, size_t nextFrom) {
    // Glyphs without width at the end, such as spaces, don't count for the line's width, so they
    // don't disturb the alignment.
    uint32_t seen = next;
    while (seen > state.First && mCharacters[seen - 1].Shape->Width == 0) --seen;
    const float width = seen > state.First ? mCharacters[seen - 1].Pen + mCharacters[seen - 1].Shape->Advance : 0;
    // The line break belongs to neither line: the old one ends before it, and the new one begins
    // behind it.
    const bool isBroken = nextFrom > state.From && nextFrom <= state.Text.size() && state.Text[nextFrom - 1] == '\n';
    mLines.push_back({state.First, next, static_cast<uint32_t>(state.From),
        static_cast<uint32_t>(isBroken ? nextFrom - 1 : nextFrom), width,
        mFirstBaseline - mLineHeight * static_cast<float>(mLines.size())});
    mSize.x = std::max(mSize.x, width);
    state.First = next;
    state.From = nextFrom;
    state.Pen = 0;
    state.Last = nullptr;
    state.LastCharacter = 0;
}

// Shortens the last line so that "…" fits at its end. `at` is the byte of the first character that doesn't fit.
void TextLayout::Cut(LayoutState& state, size_t at) {
    const Glyph& ellipsis = state.Current->Get(ELLIPSIS);
    const float width = state.Settings.Width;
    // Removes characters until the ellipsis fits and doesn't follow a space. With a width of 100
    // and an ellipsis of 12, the pen has to go back to 88 or less. Without a width, only spaces
    // are removed.
    while (mCount > state.First
        && (mCharacters[mCount - 1].Shape->Width == 0 || (width > 0 && state.Pen + ellipsis.Advance > width))) {
        at = mCharacters[--mCount].At;
        state.Pen = mCharacters[mCount].Pen;
    }
    if (mIsMixed) mOrder[mCount] = {ELLIPSIS, mOrder[state.First].Paragraph, mOrder[state.First].Paragraph};
    mCharacters[mCount++] = {&ellipsis, state.Pen, static_cast<uint32_t>(at), state.Tint, false};
    // The last line takes in the rest of the text, so places that were cut off still belong to a
    // line.
    EndLine(state, mCount, state.Text.size());
    state.IsFull = mIsCut = true;
}

// Places the characters of a line in the order in which they are drawn. Some run from right to left.
void TextLayout::Turn(const Line& line) {
    if (line.First == line.End) return;
    const std::span<Character> characters(&mCharacters[line.First], line.End - line.First);
    const std::span<const BidiCharacter> order(&mOrder[line.First], characters.size());
    // Differences between neighbouring starts keep the kerning, which the advances alone would
    // lose. The extra entry at the end gives the last character its width.
    std::vector<float> starts;
    for (const Character& character : characters) starts.push_back(character.Pen);
    starts.push_back(starts.back() + characters.back().Shape->Advance);
    // In a line that begins at the right, spaces at its end lie to the left of the other text.
    float pen = order.front().Paragraph & 1 ? line.Width - starts.back() : 0;
    for (const uint32_t place : VisualIndices(order)) {
        characters[place].Pen = pen;
        pen += starts[place + 1] - starts[place];
    }
}

void TextLayout::Align(const TextSettings& settings) {
    mSize.y = mLineHeight * static_cast<float>(mLines.size());
    if (settings.Alignment == TextAlignment::LEFT) return;
    // Without a width, or if the layout is tight, lines are aligned to the longest one. In a room
    // of 100, a line of 60 moves by 20 if centred and by 40 if it is at the right.
    const float room = settings.Width > 0 && !settings.IsTight ? settings.Width : mSize.x,
                part = settings.Alignment == TextAlignment::CENTER ? 0.5f : 1;
    for (const Line& line : mLines)
        for (uint32_t i = line.First; i < line.End; ++i) mCharacters[i].Pen += (room - line.Width) * part;
}

// ---- Mark-up ----

// Reads mark-up and returns true. If there is none, reads one character into `character` and returns false.
bool TextLayout::ReadMarkUp(LayoutState& state, char32_t& character) {
    const std::string_view whole = state.Text.substr(state.At);
    std::string_view rest = whole;
    // Null returns to the colour outside, and surplus ends are ignored. The mark-up's alpha is
    // multiplied by that of the settings, so coloured parts fade together with the rest.
    const auto setColor = [&](const Color32* color) {
        if (color) {
            state.Outer[std::min(state.Colors++, state.Outer.size() - 1)] = state.Tint;
            state.Tint = {color->r, color->g, color->b, static_cast<uint8_t>(color->a * state.Settings.Tint.a / 255)};
        } else if (state.Colors) state.Tint = state.Outer[std::min(--state.Colors, state.Outer.size() - 1)];
        return true;
    };
    const auto setBold = [&](int step) {
        state.Bold = std::max(state.Bold + step, 0);
        SizedFont* font = state.Fonts[state.Bold > 0];
        if (font != state.Current) state.Last = nullptr;
        state.Current = font;
        return true;
    };
    const auto underline = [&](int step) {
        mHasUnderlines = true;
        state.Underlined = std::max(state.Underlined + step, 0);
        return true;
    };
    bool isRead = false;
    if (character == '&') {
        for (const auto& [shown, code] : DISPLAY_CODES)
            if (rest.starts_with(code)) {
                // The code stands for one visible character, so the caller places it like any
                // other.
                character = static_cast<unsigned char>(shown);
                state.At += code.size();
                return false;
            }
    } else if (character == '<') {
        if (Skip(rest, "<b>")) isRead = setBold(1);
        else if (Skip(rest, "</b>")) isRead = setBold(-1);
        else if (Skip(rest, "<u>")) isRead = underline(1);
        else if (Skip(rest, "</u>")) isRead = underline(-1);
        else if (Skip(rest, "</font>")) isRead = setColor(nullptr);
        else if (const size_t end = rest.find('>'); rest.starts_with("<font") && end != rest.npos) {
            // Takes what follows the equals sign and strips the quotes: <font color = '#FF8000'>
            // gives FF8000.
            const std::string_view value = Trim(
                rest.substr(std::min(rest.find('='), end), end - std::min(rest.find('='), end)), "= '\"#");
            Color32 color = state.Tint;
            // An unreadable colour keeps the tint but still opens a level, so that its </font>
            // doesn't end an outer colour.
            if (!ReadHex(value, color)) color = state.Tint;
            rest.remove_prefix(end + 1);
            isRead = setColor(&color);
        }
    } else if (Color32 color; rest.size() > 7 && rest[7] == ']' && ReadHex(rest.substr(1, 6), color)) {
        rest.remove_prefix(8);
        isRead = setColor(&color);
    } else if (Skip(rest, "[-]")) isRead = setColor(nullptr);
    else if (Skip(rest, "[b]")) isRead = setBold(1);
    else if (Skip(rest, "[/b]")) isRead = setBold(-1);
    else if (const size_t end = rest.find(']'); rest.starts_with("[url=") && end != rest.npos) {
        const auto from = static_cast<uint32_t>(state.At + end + 1);
        mSpans.push_back({from, ~0u, std::string(rest.substr(5, end - 5))});
        rest.remove_prefix(end + 1);
        isRead = true;
    } else if (Skip(rest, "[/url]")) {
        // The smaller value wins, so a second [/url] can't lengthen a link that has already ended.
        if (!mSpans.empty()) mSpans.back().To = std::min(mSpans.back().To, static_cast<uint32_t>(state.At));
        isRead = true;
    }
    // If nothing was recognised, only the bracket or ampersand itself is consumed, and it is shown
    // as text.
    state.At += isRead ? whole.size() - rest.size() : 1;
    return isRead;
}

// ---- Positions of characters ----

const TextLayout::Line* TextLayout::LineAt(float y) const {
    const float place = -y / std::max(mLineHeight, 1.0f);
    return place >= 0 && place < static_cast<float>(mLines.size()) ? &mLines[static_cast<size_t>(place)] : nullptr;
}

float TextLayout::CaretAt(const Line& line, uint32_t index) const {
    if (line.First == line.End) return 0;
    const bool isBehind = index >= line.End;
    if (isBehind) index = line.End - 1;
    const Character& character = mCharacters[index];
    // The caret is at the left edge of a character that runs from left to right, and at the right
    // edge of one that runs the other way. Behind the last character, it is the opposite edge.
    return character.Pen + (isBehind != IsFromRight(index) ? character.Shape->Advance : 0);
}

int TextLayout::CharacterAt(const Vector2& point) const {
    const Line* line = LineAt(point.y);
    for (uint32_t i = line ? line->First : 0; line && i < line->End; ++i)
        if (point.x >= mCharacters[i].Pen && point.x < mCharacters[i].Pen + mCharacters[i].Shape->Advance)
            return static_cast<int>(mCharacters[i].At);
    return -1;
}

size_t TextLayout::LineOf(size_t character) const {
    size_t line = mLines.empty() ? 0 : mLines.size() - 1;
    while (line > 0 && mLines[line].From > character) --line;
    return line;
}

Vector2 TextLayout::PositionOf(size_t character) const {
    if (mLines.empty()) return Vector2(0);
    const Line& line = mLines[LineOf(character)];
    // Bytes of mark-up have no character, so a place inside it leads to the next character that
    // was placed.
    uint32_t index = line.First;
    while (index < line.End && mCharacters[index].At < character) ++index;
    return {CaretAt(line, index), line.Baseline};
}

size_t TextLayout::NearestGap(const Vector2& point) const {
    if (mLines.empty()) return 0;
    const Line* line = LineAt(point.y);
    // Points above the text count as being in the first line, and points below it in the last.
    if (!line) line = point.y > 0 ? &mLines.front() : &mLines.back();
    size_t nearest = line->To;
    float least = std::abs(point.x - CaretAt(*line, line->End));
    for (uint32_t i = line->First; i < line->End; ++i) {
        const float distance = std::abs(point.x - CaretAt(*line, i));
        if (distance >= least) continue;
        least = distance;
        nearest = mCharacters[i].At;
    }
    return nearest;
}

float TextLayout::Advance() const {
    float longest = 0;
    for (const Line& line : mLines) {
        // Unlike the width of a line, this includes spaces at its end. They can have negative pens
        // in a line that begins at the right.
        float left = 0, right = 0;
        for (const Character& character : Characters().subspan(line.First, line.End - line.First)) {
            left = std::min(left, character.Pen);
            right = std::max(right, character.Pen + character.Shape->Advance);
        }
        longest = std::max(longest, right - left);
    }
    return longest;
}

std::vector<TextLayout::Piece> TextLayout::PiecesOf(size_t line, size_t from, size_t to) const {
    std::vector<Piece> pieces;
    // An empty line inside the range still gives a piece, though one without width.
    if (mLines[line].First == mLines[line].End && mLines[line].From >= from && mLines[line].From < to) return {{0, 0}};
    for (uint32_t i = mLines[line].First; i < mLines[line].End; ++i) {
        const Character& character = mCharacters[i];
        if (character.At < from || character.At >= to) continue;
        pieces.push_back({character.Pen, character.Pen + character.Shape->Advance});
    }
    // In mixed text, the order of reading isn't the order on the screen, so pieces are sorted
    // before neighbours are joined. Pieces 0 to 5, 5 to 9 and 20 to 24 become 0 to 9 and 20 to 24.
    std::ranges::sort(pieces, {}, &Piece::Left);
    size_t last = 0;
    for (const Piece& piece : pieces) {
        if (piece.Left > pieces[last].Right + 1) pieces[++last] = piece;
        else pieces[last].Right = std::max(pieces[last].Right, piece.Right);
    }
    if (!pieces.empty()) pieces.resize(last + 1);
    return pieces;
}

}  // namespace qd
