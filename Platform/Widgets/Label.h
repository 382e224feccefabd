#pragma once
#include "Platform/Base/Slot.h"
#include "Platform/Widgets/TextKinds.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

enum class TextOverflow {
    // clang-format off
    FREE,                                               // the label is as large as its text
    SHRINK,                                             // its text becomes smaller until it fits with whole words, but never too small to read: then it is cut off
    GROW,                                               // lines break at its width, and its height follows
    CLAMP,                                              // what doesn't fit is cut off, with "…"
    // clang-format on
};
enum class TextPlace { TOP, MIDDLE, BOTTOM };

class TextLayout;
struct TextSettings;
struct TextStyle;

// A text. Its look comes from a style of the theme, and what is set here holds over that. It is laid out when somebody
// asks for its size, at the latest before it is drawn.
class Label : public Widget {
    DESCRIBED(Label, Widget)
    FIELD(std::string, m_Text);
    FIELD(std::string, m_Style) = "body";
    FIELD(int, m_FontSize) = 0;  // 0: the style's
    FIELD(TextOverflow, m_Overflow) = TextOverflow::SHRINK;
    FIELD(TextAlignment, m_Align) = TextAlignment::CENTER;
    FIELD(TextPlace, m_Place) = TextPlace::MIDDLE;
    FIELD(int, m_MaxLines) = 0;  // 0: as many as there is room for
    FIELD(MarkUp, m_MarkUp) = MarkUp::READ;
    FIELD(bool, m_IsLocalised) = false;  // `m_Text` is the key of the text to show
    DESCRIBED_END
public:
    Label();
    ~Label() override;
    static inline Slot<std::string(std::string_view)> FindText;  // finds the text of a key, for localised labels

    const std::string& Text() const { return m_Text; }
    void SetText(std::string_view value);
    // The text as it is laid out. Places of characters count its bytes.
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

    // How much smaller its text is than its font size says, because it had to shrink.
    float ContentScale() {
        Layout();
        return mContentScale;
    }
    bool IsCut();  // it ends with "…"

    void Process();                // lays it out now if anything has changed, and raises `OnProcessed`
    static void ProcessWaiting();  // lays out all labels that have changed; once a frame, before they are drawn
    int CharacterAt(const Vector3& world);    // -1 where there is no text
    size_t NearestGap(const Vector3& world);  // where the caret goes after a tap there
    // Where a caret in front of that character stands: on the baseline, seen from the label's object.
    Vector2 PositionOf(size_t character);
    // Where its text between two places is seen; where a caret stands when they are the same.
    std::vector<Rect> AreasOf(size_t from, size_t to);
    float WidthOf(std::string_view text);  // the width that another text would have on one line, in the same look
    std::vector<size_t> LinesOf(std::string_view text);  // at which bytes the lines of another text would begin
    // The place so many lines below one of another text; above it when `lines` is negative.
    size_t PlaceBeside(std::string_view text, size_t place, int lines);
    int LinesThatFit();  // how many lines there is room for, at least one
    float LineHeight();
    std::string_view SpanAt(const Vector3& world);  // the NAME of the [url=NAME] there; empty: none

    Event<> OnProcessed;  // raised when the text was laid out anew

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
    const TextLayout& LayOut(std::string_view text);  // lays out another text, in the same look and width
    void Fit(int pixelSize, const Vector2& room);
    void KeepNumber(const TextSettings& settings);
    int LinesIn(float pixels) const;
    Vector2 Start() const;  // the text's left top, seen from its object
    Vector2 ToLayout(const Vector3& world);

    static std::vector<WeakRef<Label>> sWaiting;
    std::string mProcessed;
    bool mIsShortened = false;  // the text was shortened in its middle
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
