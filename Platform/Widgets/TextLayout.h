// Arranges the characters of a text in lines. Positions are in pixels from the top left of the whole text; y grows
// upwards. The characters of a line are stored in the order of the text, even if they are drawn from right to left.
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
    float Width = 0;   // the width at which a line ends; 0: lines only end where the text has a line break
    int MaxLines = 0;  // text that needs more lines is replaced by "…"; 0: no limit
    TextAlignment Alignment = TextAlignment::LEFT;
    // whether lines are aligned within the longest line; otherwise, they are aligned within `Width`
    bool IsTight = false;
    Color32 Tint = {255, 255, 255};
    MarkUp Reading = MarkUp::READ;
};

class TextLayout {
public:
    struct Character {
        const Glyph* Shape;  // valid until `GlyphPages::Generation` changes
        float Pen;           // where the character begins, in pixels
        uint32_t At;         // the character's first byte in the text
        Color32 Tint;
        bool IsUnderlined;
    };
    struct Line {
        uint32_t First, End;  // the line's characters; `End` isn't included
        uint32_t From, To;    // the line's bytes in the text, without the line break
        float Width;          // without spaces at its end
        float Baseline;
    };
    struct Span {  // the text of a link, [url=name]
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
    bool IsCut() const { return mIsCut; }              // whether a part of the text was replaced by "…"
    bool BreaksWords() const { return mBreaksWords; }  // whether a word is longer than a line

    // Characters are named by their position in the text, in bytes and including mark-up.
    int CharacterAt(const Vector2& point) const;  // returns -1 if there is no text at this point
    // Returns the position of a caret before this character: its left end on the baseline.
    Vector2 PositionOf(size_t character) const;
    size_t NearestGap(const Vector2& point) const;  // returns where the caret goes after a tap at this point
    size_t LineOf(size_t character) const;
    float Advance() const;  // the width of the longest line, including spaces at its end
    // Visible text between two places of a line. It can consist of several pieces if the line contains, for example,
    // both English and Arabic.
    struct Piece {
        float Left, Right;
    };
    std::vector<Piece> PiecesOf(size_t line, size_t from, size_t to) const;

private:
    struct LayoutState;
    enum class Pass { PLAIN, READ, ORDERED };
    template <Pass PASS> bool PlaceAll(std::string_view text, const TextSettings& settings);
    void Turn(const Line& line);
    bool IsFromRight(uint32_t index) const { return mIsMixed && mOrder[index].Level & 1; }
    void EndLine(LayoutState& state, uint32_t next, size_t nextFrom);
    void Cut(LayoutState& state, size_t at);
    bool ReadMarkUp(LayoutState& state, char32_t& character);
    void Align(const TextSettings& settings);
    const Line* LineAt(float y) const;
    // Returns where the caret is before a character, or after the last one.
    float CaretAt(const Line& line, uint32_t index) const;

    std::vector<Character> mCharacters;  // never becomes smaller, so that a new text allocates no memory
    uint32_t mCount = 0;
    std::vector<Line> mLines;
    std::vector<Span> mSpans;
    // The characters with their directions, and one more entry for "…". Only used if a part of the text runs from
    // right to left.
    std::vector<BidiCharacter> mOrder;
    Vector2 mSize{0};
    float mLineHeight = 0, mFirstBaseline = 0;
    bool mIsCut = false, mBreaksWords = false, mHasUnderlines = false, mIsMixed = false;
};

}  // namespace qd
