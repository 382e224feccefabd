#pragma once
#include "Platform/Base/Slot.h"
#include "Platform/Widgets/TextKinds.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

enum class TextOverflow {
    FREE,  // the label has the size of its text
    // The text becomes smaller until it fits with whole words; if it would be too small to read, it is cut off instead.
    SHRINK,
    GROW,   // lines break at the label's width, and its height follows
    CLAMP,  // text that doesn't fit is cut off and ends with "…"
};
enum class TextPlace { TOP, MIDDLE, BOTTOM };

class TextLayout;
struct TextSettings;
struct TextStyle;

// Shows a text. Its look comes from a style of the theme, and the label's own fields replace values of that style. Its
// layout is made when its size is needed, at the latest before it is drawn.
class Label : public Widget {
    DESCRIBED(Label, Widget)
    FIELD(std::string, m_Text);
    FIELD(std::string, m_Style) = "body";
    FIELD(int, m_FontSize) = 0;  // 0: the size in the style
    FIELD(TextOverflow, m_Overflow) = TextOverflow::SHRINK;
    FIELD(TextAlignment, m_Align) = TextAlignment::CENTER;
    FIELD(TextPlace, m_Place) = TextPlace::MIDDLE;
    FIELD(int, m_MaxLines) = 0;  // 0: as many as fit
    FIELD(MarkUp, m_MarkUp) = MarkUp::READ;
    FIELD(bool, m_IsLocalised) = false;  // true: `m_Text` is the key of the text to show
    DESCRIBED_END
public:
    Label();
    ~Label() override;
    static inline Slot<std::string(std::string_view)> FindText;  // returns the text for a key, for localised labels

    const std::string& Text() const { return m_Text; }
    void SetText(std::string_view value);
    // The text as it is shown. Places of characters are counted in its bytes.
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

    // By how much its text is smaller than the font size, because it had to fit.
    float ContentScale() {
        Layout();
        return mContentScale;
    }
    bool IsCut();  // whether the text ends with "…" because it didn't fit

    void Process();  // makes the layout now if anything has changed, and raises `OnProcessed`
    // Makes the layout of all labels that have changed; called once a frame, before they are drawn.
    static void ProcessWaiting();
    int CharacterAt(const Vector3& world);    // -1 if there is no text
    size_t NearestGap(const Vector3& world);  // the place of the caret after a tap there
    // The place of a caret before that character: on the baseline, in the coordinates of the label's object.
    Vector2 PositionOf(size_t character);
    // The rectangles that the text between two places covers. If both places are the same, that is the place of the
    // caret.
    std::vector<Rect> AreasOf(size_t from, size_t to);
    float WidthOf(std::string_view text);  // the width that another text would have on one line in the same style
    std::vector<size_t> LinesOf(std::string_view text);  // the bytes at which the lines of another text would begin
    // Returns the place in another text that is so many lines below `place`, or above it if `lines` is negative.
    size_t PlaceBeside(std::string_view text, size_t place, int lines);
    int LinesThatFit();  // the number of lines for which there is room, at least one
    float LineHeight();
    std::string_view SpanAt(const Vector3& world);  // the NAME of the [url=NAME] at that point; empty: none

    Event<> OnProcessed;  // raised when the text has got a new layout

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
    const TextLayout& LayOut(std::string_view text);  // makes the layout of another text, in the same style and width
    void Fit(int pixelSize, const Vector2& room);
    void KeepNumber(const TextSettings& settings);
    int LinesIn(float pixels) const;
    Vector2 Start() const;  // the left top of the text, in the coordinates of the label's object
    Vector2 ToLayout(const Vector3& world);

    static std::vector<WeakRef<Label>> sWaiting;
    std::string mProcessed;
    bool mIsShortened = false;  // whether a part in the middle of the text was left out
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
