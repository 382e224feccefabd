// Places the characters of a text in lines. Positions are in pixels, from the left top of the whole text, with y
// upwards. Lines keep their characters in the order of the text, even if they run from right to left.
#pragma once
#include "Platform/Math/Color.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Text/Bidi.h"
#include "Platform/Text/Font.h"
#include "Platform/Widgets/TextKinds.h"
#include <span>

namespace qd {

struct TextSettings {
    int PixelSize = 16;
    bool IsBold = false;
    float Width = 0;   // the width at which lines break; 0: only at line breaks in the text
    int MaxLines = 0;  // the last line ends with "…" if there is more text; 0: any number
    TextAlignment Alignment = TextAlignment::LEFT;
    bool IsTight = false;  // lines are aligned to the longest one instead of the whole width
    Color32 Tint = {255, 255, 255};
    MarkUp Reading = MarkUp::READ;
};

class TextLayout {
public:
    struct Character {
        const Glyph* Shape;  // valid as long as `GlyphPages::Generation` stays the same
        float Pen;           // where the character begins
        uint32_t At;         // the character's first byte in the text
        Color32 Tint;
        bool IsUnderlined;
    };
    struct Line {
        uint32_t First, End;  // the line's characters; `End` comes after the last one
        uint32_t From, To;    // the line's bytes in the text; a line break doesn't belong to any line
        float Width;          // without blanks at its end
        float Baseline;
    };
    struct Span {  // the text within [url=name]
        uint32_t From, To;
        std::string Name;
    };

    void Place(std::string_view text, const TextSettings& settings);

    std::span<const Character> Characters() const { return std::span(mCharacters).first(mCount); }
    std::span<const Line> Lines() const { return mLines; }
    bool HasUnderlines() const { return mHasUnderlines; }
    std::span<const Span> Spans() const { return mSpans; }
    const Vector2& Size() const { return mSize; }
    float LineHeight() const { return mLineHeight; }
    bool IsCut() const { return mIsCut; }              // ends with "…"
    bool BreaksWords() const { return mBreaksWords; }  // whether a word is longer than a line

    // Places of characters are counted in bytes of the text, including mark-up.
    int CharacterAt(const Vector2& point) const;  // -1 if there is no text at that point
    // The place of a caret before that character: its left end on the baseline.
    Vector2 PositionOf(size_t character) const;
    size_t NearestGap(const Vector2& point) const;  // the place of the caret after a tap there
    size_t LineOf(size_t character) const;
    float Advance() const;  // the width of the longest line, including blanks at its end
    // The visible text of a line between two places. It has several pieces if the line is read in both directions.
    struct Piece {
        float Left, Right;
    };
    std::vector<Piece> PiecesOf(size_t line, size_t from, size_t to) const;

private:
    struct Run;
    enum class Pass { PLAIN, READ, ORDERED };
    template <Pass PASS> bool PlaceAll(std::string_view text, const TextSettings& settings);
    void Turn(const Line& line);
    bool IsFromRight(uint32_t index) const { return mIsMixed && mOrder[index].Level & 1; }
    void EndLine(Run& run, uint32_t next, size_t nextFrom);
    void Cut(Run& run, size_t at);
    bool ReadMarkUp(Run& run, char32_t& character);
    void Align(const TextSettings& settings);
    const Line* LineAt(float y) const;
    // The place of a caret before that character, or after the last one.
    float CaretAt(const Line& line, uint32_t index) const;

    std::vector<Character> mCharacters;  // never shrinks, so that a new text allocates no memory
    uint32_t mCount = 0;
    std::vector<Line> mLines;
    std::vector<Span> mSpans;
    // Only filled if a part runs from right to left: all characters, with room for "…".
    std::vector<BidiCharacter> mOrder;
    Vector2 mSize{0};
    float mLineHeight = 0, mFirstBaseline = 0;
    bool mIsCut = false, mBreaksWords = false, mHasUnderlines = false, mIsMixed = false;
};

}  // namespace qd
