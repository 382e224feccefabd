// Places the characters of a text in lines. Positions are pixels, from the left top of the whole text, y upwards. Lines
// keep their characters in the order of the text, also where they run from right to left.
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
    float Width = 0;   // lines break at this width; 0: only where the text says so
    int MaxLines = 0;  // the last one ends with "…" when there is more; 0: any number
    TextAlignment Alignment = TextAlignment::LEFT;
    bool IsTight = false;  // lines are aligned to the widest one, and not to the whole width
    Color32 Tint = {255, 255, 255};
    MarkUp Reading = MarkUp::READ;
};

class TextLayout {
public:
    struct Character {
        const Glyph* Shape;  // valid as long as `GlyphPages::Generation` stays the same
        float Pen;           // where the character begins
        uint32_t At;         // its first byte in the text
        Color32 Tint;
        bool IsUnderlined;
    };
    struct Line {
        uint32_t First, End;  // the line's characters; `End` is behind the last one
        uint32_t From, To;    // the line's bytes in the text; a line break belongs to none
        float Width;          // without blanks at its end
        float Baseline;
    };
    struct Span {  // what [url=name] encloses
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
    bool BreaksWords() const { return mBreaksWords; }  // true: a word is longer than a line

    // Places of characters count the bytes of the text, mark-up included.
    int CharacterAt(const Vector2& point) const;    // -1 beside the text
    Vector2 PositionOf(size_t character) const;     // where a caret in front of it stands: its left end on the baseline
    size_t NearestGap(const Vector2& point) const;  // where the caret goes after a tap there
    size_t LineOf(size_t character) const;
    float Advance() const;  // the width of the longest line, with blanks at its end
    // What is seen of a line from one place to another: several pieces where it is read in both directions.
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
    // Where a caret stands in front of that character, or behind the last one.
    float CaretAt(const Line& line, uint32_t index) const;

    std::vector<Character> mCharacters;  // never shrinks, so that a new text takes no new memory
    uint32_t mCount = 0;
    std::vector<Line> mLines;
    std::vector<Span> mSpans;
    // Filled only if a part runs from right to left: all characters, with room for "…".
    std::vector<BidiCharacter> mOrder;
    Vector2 mSize{0};
    float mLineHeight = 0, mFirstBaseline = 0;
    bool mIsCut = false, mBreaksWords = false, mHasUnderlines = false, mIsMixed = false;
};

}  // namespace qd
