#pragma once
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Graphics/GfxDisplay.h"

namespace qd {

class Font;
class GfxFontInstance;

// A line of text in a viewport, made by `Gfx::CreateText`. The text can contain placeholders in brackets. `SetContext`
// says where their values come from.
class GfxText : public GfxDisplay, public IBindable {
public:
    enum TextOptions : int {
        None = 0,
        AlignLeft = 2,
        AlignRight = 4,
        AlignCenter = 8,
        AlignJustify = 16,
        AlignCenterVertical = 32,
        AlignBottomVertical = 128,
        AlignMask = 190,
    };
    GfxText(float fontSize, std::string_view viewport);  // if the viewport doesn't exist, nothing is drawn
    ~GfxText() override;
    void Dispose() override;

    void SetText(std::string_view text) override;
    // the text that is shown, with the values of its placeholders
    const std::string& Text() const { return mProcessedText; }
    void SetContext(Context* context) override;
    void UpdateBind() override;
    void RecreateBinds() override;

    int Alignment() const { return mAlignment; }
    void SetAlignment(int options) { Change(mAlignment, options & AlignMask); }
    void SetScale(float scale) override;
    float Scale() const { return mScale; }
    int FontSize() const { return mFontSize; }
    void SetSize(const Vector2& size) override;    // the text's box; a longer text is drawn beyond it
    void SetIndent(const Rect& margins) override;  // left, top, right and bottom
    void SetBold(bool isBold);
    // The largest width of the text at a scale of 1; 0 means no limit. A longer text is shortened. If it ends with a
    // number, the number stays.
    void SetMaxWidth(float width);
    // Adds a dark shadow, for texts on a bright background.
    void SetShaded(bool isShaded) { Change(mIsShaded, isShaded); }
    void SetColor(Color32 color) override { Change(mColor, color); }
    void SetVisible(bool visible) override { Change(mIsVisible, visible); }
    // Sets the opacity of all characters from `index` on, for texts that appear letter by letter. If `index` is -1, all
    // characters keep their normal opacity.
    void SetAlphaOverride(int index, uint8_t alpha);
    Rect AlignedArea() const;  // the area that the text covered when it was last drawn

protected:
    void UpdateVisualPos() override;

private:
    friend class GfxFontInstance;
    template <class T> void Change(T& field, const T& value) {
        if (field == value) return;
        field = value;
        Changed();
    }
    void Changed();
    Font& GetFont() const;
    std::string Shortened(std::string text) const;
    int CurrentFontSize() const;  // the font size for the current zoom
    void Measure(int size);

    WeakRef<GfxFontInstance> mFontInstance;
    std::string mText, mUnescapedText, mProcessedText;
    const int mFontSize;
    float mScale = 1;
    bool mIsBold = false, mIsShaded = false;
    int mAlignment = AlignLeft;
    Rect mTextIndent;
    Vector2 mSize{};
    float mMaxWidth = 0;
    int mAlphaOverrideIndex = -1;
    uint8_t mAlphaOverride = 255;
    int mMeasuredSize = 0;  // the font size with which the text was measured; 0: the text must be measured
    float mTextWidth = 0, mTextHeight = 0, mTextMaxY = 0;  // in pixels, with this font size
    WeakRef<Context> mContext;
    BoundNodes mBinds;
};

}  // namespace qd
