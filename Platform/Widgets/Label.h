#pragma once
#include "Platform/Base/Slot.h"
#include "Platform/Widgets/TextKinds.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

enum class TextOverflow {
    FREE,  // the label becomes as large as its text
    // The letters become smaller until all words fit. If they would be too small to read, the text is cut off instead.
    SHRINK,
    GROW,   // lines end at the label's width, and the label becomes as high as its text
    CLAMP,  // text that doesn't fit is replaced by "…"
};
enum class TextPlace { TOP, MIDDLE, BOTTOM };

class TextLayout;
struct TextSettings;
struct TextStyle;

// Shows a text. Its look comes from a style in the theme. Fields of the label replace values of that style. The text is
// laid out when its size is needed, at the latest before it is drawn.
class Label : public Widget {
    DESCRIBED(Label, Widget)
    FIELD(std::string, m_Text);
    FIELD(std::string, m_Style) = "body";
    FIELD(int, m_FontSize) = 0;  // 0: as the style says
    FIELD(TextOverflow, m_Overflow) = TextOverflow::SHRINK;
    FIELD(TextAlignment, m_Align) = TextAlignment::CENTER;
    FIELD(TextPlace, m_Place) = TextPlace::MIDDLE;
    FIELD(int, m_MaxLines) = 0;  // 0: as many lines as fit
    FIELD(MarkUp, m_MarkUp) = MarkUp::READ;
    // whether `m_Text` is the key of a text, which is then shown in the player's language
    FIELD(bool, m_IsLocalised) = false;
    DESCRIBED_END
public:
    Label();
    ~Label() override;
    // returns the text for a key, in the player's language
    static inline Slot<std::string(std::string_view)> FindText;

    const std::string& Text() const { return m_Text; }
    void SetText(std::string_view value);
    // The text as it is shown. The position of a character is the number of bytes before it in this text.
    const std::string& ProcessedText() {
        Layout();
        return mProcessed;
    }
    int FontSize() const;
    void SetStyle(std::string_view value);
    TextOverflow Overflow() const { return m_Overflow; }
    void SetOverflow(TextOverflow value) { Set(m_Overflow, value); }
    TextAlignment Alignment() const { return m_Align; }
    void SetAlignment(TextAlignment value) { Set(m_Align, value); }
    void SetMaxLines(int value) { Set(m_MaxLines, value); }
    void SetMarkUp(MarkUp value) { Set(m_MarkUp, value); }
    bool IsLocalised() const { return m_IsLocalised; }
    void SetLocalised(bool value) { Set(m_IsLocalised, value); }

    // The size of the letters as a share of the font size. It is below 1 if the text only fits with smaller letters.
    float ContentScale() {
        Layout();
        return mContentScale;
    }
    bool IsCut();  // whether a part of the text was replaced by "…"

    void Process();  // lays out the text now if anything has changed, and raises `OnProcessed`
    // Lays out the texts of all labels that have changed. Called once a frame, before the interface is drawn.
    static void ProcessWaiting();
    int CharacterAt(const Vector3& world);    // returns -1 if there is no text
    size_t NearestGap(const Vector3& world);  // returns where the caret goes after a tap at this point
    // Returns the position of a caret before this character, on the baseline. It is in the coordinates of the label's
    // object.
    Vector2 PositionOf(size_t character);
    // Returns the rectangles that the text between two places covers. If both places are the same, returns where the
    // caret is.
    std::vector<Rect> AreasOf(size_t from, size_t to);
    // returns how wide another text would be in this label's style, on a single line
    float WidthOf(std::string_view text);
    // lays out another text; returns the bytes at which its lines begin
    std::vector<size_t> LinesOf(std::string_view text);
    // Returns the position that is this number of lines below `place`, or above it if the number is negative.
    size_t PlaceLinesAway(std::string_view text, size_t place, int lines);
    int LinesThatFit();  // at least 1
    float LineHeight();
    // returns the NAME of the [url=NAME] at this point, or an empty text
    std::string_view SpanAt(const Vector3& world);

    Event<> OnProcessed;

    void Draw(InterfaceWriter& writer) override;
    void ScaleChanged() override { MarkStale(); }

protected:
    void OnEnabled() override;
    void UpdateSize() override;
    void SizeChanged() override;

private:
    template <class T> void Set(T& field, T value) {
        if (std::exchange(field, value) != value) MarkStale();
    }
    void MarkStale();
    const TextStyle& Style() const;
    const TextLayout& Layout();
    const TextLayout& LayOut(std::string_view text);  // lays out another text in the same style and width
    void Fit(int pixelSize, const Vector2& room);
    void ShortenBeforeEnding(const TextSettings& settings);
    int LinesIn(float pixels) const;
    Vector2 Start() const;  // the top left corner of the text, in the coordinates of the label's object
    Vector2 ToLayout(const Vector3& world);

    static std::vector<WeakRef<Label>> sWaiting;
    std::string mProcessed;
    bool mIsShortened = false;  // whether "…" replaces a part in the middle of the text
    const std::unique_ptr<TextLayout> mLayout;
    int mPixelSize = 1;
    float mContentScale = 1;
    float mUnitsPerPixel = 1, mWorldScale = 1, mScaleDrawn = 0;
    float mRootUnits = 0;
    Color mTint;
    TextEffect mEffect = TextEffect::NONE;
    uint32_t mGlyphsSeen = 0;
    bool mIsWaiting = false, mIsUntold = false, mIsResized = false;
};

}  // namespace qd
