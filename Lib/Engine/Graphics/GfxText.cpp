/*
 * Turns a text with placeholders into the line that is shown, and keeps its size and area up to
 * date. A new text or context sets up the bindings again and then runs `UpdateBind`, which fills
 * in the values, replaces display codes, shortens the result and puts it into visual order.
 * Changes of the look are reported to the font instance of the viewport, if there is one.
 * `AlignedArea` uses the sizes that `Measure` has stored, so `Measure` has to run first.
 */
#include "Lib/Engine/Graphics/GfxText.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxFontInstance.h"
#include "Platform/Text/Bidi.h"
#include "Platform/Text/DisplayCodes.h"
#include "Platform/Text/NameEnding.h"

namespace qd {

GfxText::GfxText(float fontSize, std::string_view viewport) : mFontSize(static_cast<int>(std::nearbyint(fontSize))) {
    GfxViewport* layer = Gfx::Inst().GetViewport(viewport);
    if (!layer) return;
    mFontInstance = &GfxFontInstance::Of(*layer, AlphaBlend::Lerp);
    mFontInstance->AddText(*this);
}

GfxText::~GfxText() {
    if (mFontInstance) mFontInstance->RemoveText(*this);
}

void GfxText::Dispose() {
    // The pointer is cleared first, so the destructor doesn't remove the text a second time.
    if (mFontInstance) std::exchange(mFontInstance, nullptr)->RemoveText(*this);
    Context::RemoveContextBinds(mBinds, *this);
    GfxDisplay::Dispose();
}

void GfxText::Changed() {
    if (mFontInstance) mFontInstance->OnTextChanged();
}

// ---- The text ----

void GfxText::SetText(std::string_view text) {
    mText = text;
    RecreateBinds();
}

void GfxText::SetContext(Context* context) {
    mContext = context;
    RecreateBinds();
}

void GfxText::RecreateBinds() {
    Context::RemoveContextBinds(mBinds, *this);
    // Only a text with a bracket is bound. `UpdateBind` runs in any case, because a plain text has
    // to be shown too.
    if (mContext && mText.find('[') != std::string::npos)
        Context::SetContextBinds(mBinds, *this, mContext.Get(), "", mText);
    UpdateBind();
}

void GfxText::UpdateBind() {
    std::string text = mContext ? mContext->Process(mText) : mText;
    if (text == mUnescapedText) return;
    mUnescapedText = text;
    for (const auto& [character, code] : DISPLAY_CODES)
        for (size_t at = text.find(code); at != std::string::npos; at = text.find(code, at + 1))
            text.replace(at, code.size(), 1, character);
    // The cut must come before the reordering, since it relies on the end of the string being the
    // end of the text.
    mProcessedText = VisualOrder(Shortened(std::move(text)));
    mMeasuredSize = 0;
    Changed();
}

void GfxText::SetMaxWidth(float width) {
    if (std::exchange(mMaxWidth, width) == width) return;
    // With the same text, `UpdateBind` would return early and keep the result for the old width.
    mUnescapedText.clear();
    UpdateBind();
}

std::string GfxText::Shortened(std::string text) const {
    if (mMaxWidth <= 0) return text;
    SizedFont& font = GetFont().AtSize(mFontSize);
    const auto fits = [&](std::string_view rest) {
        float width = 0;
        while (!rest.empty()) width += font.Get(NextCharacter(rest)).Advance;
        return width <= mMaxWidth;
    };
    const size_t end = EndOfName(text);
    // If `EndOfName` returns 6 for "Castle 12", the first try is "Castl… 12" and the last one "C…
    // 12". If none of them fits, the whole text is returned.
    for (size_t kept = fits(text) ? 0 : Utf16Length(std::string_view(text).substr(0, end)); kept > 1; --kept) {
        const std::string_view begin = Utf16Prefix(text, kept - 1);
        std::string shorter = std::string(begin) + "…" + text.substr(end);
        if (!begin.ends_with(' ') && fits(shorter)) return shorter;
    }
    return text;
}

// ---- Size and position ----

void GfxText::SetScale(float scale) {
    // ignores tiny changes, since the text would otherwise be measured in each frame while the player zooms
    if (std::abs(scale - mScale) <= 0.0001f) return;
    // `mScale` stays at the last accepted value, so many tiny steps add up until they count.
    mScale = scale;
    Changed();
}

void GfxText::SetSize(const Vector2& size) {
    mSize = size;
    UpdateVisualPos();
}

void GfxText::SetIndent(const Rect& margins) {
    mTextIndent = margins;
    UpdateVisualPos();
}

void GfxText::SetAlphaOverride(int index, uint8_t alpha) {
    Change(mAlphaOverrideIndex, index);
    Change(mAlphaOverride, alpha);
}

void GfxText::UpdateVisualPos() {
    const Rect& margins = mTextIndent;
    const Vector2 corner = mPosition - mHotSpot + margins.Min(), size = mSize - margins.Min() - margins.Size();
    Change(mArea, {corner.x, corner.y, size.x, size.y});
}

Rect GfxText::AlignedArea() const {
    const float scale = GfxFontInstance::GlyphScale();
    Rect area{mArea.x, mArea.y, mTextWidth * scale, mTextHeight * scale};
    // A text that is wider than the box gets a negative shift: if it is centred, a width of 260 in
    // a box of 200 begins 30 to the left of the box.
    if (mAlignment & AlignRight) area.x += mArea.width - area.width;
    else if (mAlignment & AlignCenter) area.x += (mArea.width - area.width) * 0.5f;
    if (mAlignment & AlignBottomVertical) area.y += mArea.height;
    else if (mAlignment & AlignCenterVertical) area.y += (mArea.height - area.height) * 0.5f;
    return area;
}

Font& GfxText::GetFont() const { return mIsBold ? *Font::Bold() : *Font::Plain(); }

void GfxText::SetBold(bool isBold) {
    if (std::exchange(mIsBold, isBold) == isBold) return;
    mMeasuredSize = 0;
    Changed();
}

int GfxText::CurrentFontSize() const {
    const float size = static_cast<float>(mFontSize) * mScale * GfxFontInstance::TextureOversampling
        / Gfx::Inst().CurrentWorldToScreenVerticalMultiplier;
    // The lower limit of 1 also keeps the size apart from 0, which marks a text that must be
    // measured.
    return static_cast<int>(std::nearbyint(std::clamp(size, 1.f, static_cast<float>(Font::MAX_SIZE))));
}

void GfxText::Measure(int size) {
    if (std::exchange(mMeasuredSize, size) == size) return;
    SizedFont& font = GetFont().AtSize(size);
    const Glyph& space = font.Get(' ');
    mTextWidth = mTextHeight = mTextMaxY = 0;
    bool isFirst = true;
    for (std::string_view rest = mProcessedText; !rest.empty();) {
        const Glyph* found = font.Find(NextCharacter(rest));
        const Glyph& glyph = found ? *found : space;
        mTextWidth += glyph.Advance;
        mTextHeight = std::max(mTextHeight, static_cast<float>(glyph.Height));
        // The first glyph that is found sets the value even if it is negative: tops of -2 and -5
        // give -2, not the initial 0. Characters that the font lacks take the space's width and
        // are left out here.
        if (found) mTextMaxY = isFirst ? glyph.Top : std::max(mTextMaxY, static_cast<float>(glyph.Top));
        isFirst = isFirst && !found;
    }
}

}  // namespace qd
