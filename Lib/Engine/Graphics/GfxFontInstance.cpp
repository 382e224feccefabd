/*
 * Writes the letters of a viewport's texts as quads into one mesh per page of the font's texture.
 * The batch for page 0 owns the list of texts and the revision number, which goes up whenever a
 * text is added, removed or changed. Batches for further pages read both from it and draw just the
 * glyphs on their own page. `Update` compares what the mesh depends on with the last frame and
 * lets `Write` fill the mesh again only after a change.
 */
#include "Lib/Engine/Graphics/GfxFontInstance.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxText.h"
#include "Platform/Graphics/GlyphTextures.h"
#include "Platform/Graphics/QuadWriter.h"

namespace qd {

static Ref<Material> FontLook(AlphaBlend mode) {
    Ref<Material> look = Gfx::Inst().GetMaterialTemplate("MaterialTemplates/Font")->Clone();
    look->Set("_UVOffsets", Vector2(0.25f / GlyphPages::SIDE));
    SetMaterialAlphaBlendMode(*look, mode);
    return look;
}

std::string GfxFontInstance::KeyOf(AlphaBlend mode, int page) {
    return FillPlaceholders("dynamic font_alpha:{0}_{1}", mode, page);
}

GfxFontInstance& GfxFontInstance::Of(GfxViewport& viewport, AlphaBlend mode) {
    return viewport.FindOrMake<GfxFontInstance>(
        GfxBatchKind::Font, KeyOf(mode, 0), [&] { return New<GfxFontInstance>(viewport, mode); });
}

GfxFontInstance::GfxFontInstance(GfxViewport& viewport, AlphaBlend mode, int page, GfxFontInstance* first)
    : GfxInstanceBase(viewport, "dynamic font", FontLook(mode)), mViewport(viewport), mMode(mode), mPage(page),
      mFirst(first) {}

void GfxFontInstance::Dispose() {
    // The list is moved out first, so that a call of `RemoveText` during the loop can't change the
    // vector that is being walked. The temporary `Ref` keeps each text alive until its `Dispose`
    // has returned.
    for (GfxText* text : std::exchange(mTexts, {})) Ref(text)->Dispose();
    GfxInstanceBase::Dispose();
}

void GfxFontInstance::AddText(GfxText& text) {
    mTexts.push_back(&text);
    OnTextChanged();
}

void GfxFontInstance::RemoveText(const GfxText& text) {
    std::erase(mTexts, &text);
    OnTextChanged();
}

// With a multiplier of 3, a pixel of a letter's image covers 3 / 1.5 = 2 units.
float GfxFontInstance::GlyphScale() { return Gfx::Inst().CurrentWorldToScreenVerticalMultiplier / TextureOversampling; }

void GfxFontInstance::Update(const GfxFrameInfo& frame) {
    GfxFontInstance& first = mFirst ? *mFirst : *this;
    // The font's generation is read before any glyph is looked up. If it changes during the
    // update, the next frame sees a difference and writes the mesh again.
    const Seen seen{first.mRevision, GlyphPages::Shared()->Generation(),
        Gfx::Inst().CurrentWorldToScreenVerticalMultiplier, frame.Frustum};
    // Stores the new state and compares the old one in one step. The initial revision of -1
    // differs from the first real one, 0, so the first update always writes.
    if (std::exchange(mSeen, seen) == seen) return;
    {
        SpriteWriter writer(GetMesh());
        for (GfxText* text : first.mTexts) {
            if (!text->IsVisible() || text->Text().empty()) continue;
            // The text may have become longer, so it is measured before the test whether it is visible.
            text->Measure(text->CurrentFontSize());
            if (!frame.Frustum.IsAreaVisible(text->AlignedArea())) continue;
            constexpr Color32 SHADE(4, 10, 22);
            const Color32 color = text->GetColor();
            // The shade is two dark copies, written before the text so that the text covers them.
            // At a scale of 2 they are shifted by 2.4 units to either side and by 2.4 in y. They
            // share the text's alpha and fade with it.
            for (const float side : {-1.f, 1.f})
                if (text->mIsShaded)
                    Write(
                        *text, Vector2(side, 1) * (text->Scale() * 1.2f), {SHADE.r, SHADE.g, SHADE.b, color.a}, writer);
            Write(*text, {}, color, writer);
        }
    }
    static const Property TEXTURE = "_MainTex";
    ShowTexture(TEXTURE, GlyphTextures::Page(mPage));
}

void GfxFontInstance::Write(const GfxText& text, const Vector2& offset, Color32 color, SpriteWriter& writer) {
    const float scale = GlyphScale(), baseline = text.Alignment() & GfxText::AlignBottomVertical ? 0 : text.mTextMaxY;
    SizedFont& font = text.GetFont().AtSize(text.mMeasuredSize);
    const Rect area = text.AlignedArea();
    float pen = area.x + offset.x;
    int index = 0;
    for (std::string_view rest = text.Text(); !rest.empty(); ++index) {
        // `color` is a copy that is not reset, so the override holds from this character to the
        // end of the text: with index 5, the first five keep their alpha.
        if (index == text.mAlphaOverrideIndex) color.a = text.mAlphaOverride;
        const Glyph* glyph = font.Find(NextCharacter(rest));
        // A character without a glyph leaves a gap as wide as a space.
        if (!glyph) {
            pen += font.Get(' ').Advance * scale;
            continue;
        }
        // Glyphs of other pages are not drawn here but still move the pen, so all pages agree on
        // the positions. If page 2 turns up while `mPages` is 1, the first batch makes those for
        // pages 1 and 2 below.
        if (glyph->Width && glyph->Page == mPage) {
            const Rect uv = GlyphTextures::Uv(*glyph);
            writer.Add({pen + static_cast<float>(glyph->Left) * scale,
                           area.y + offset.y + (baseline - static_cast<float>(glyph->Top)) * scale,
                           glyph->Width * scale, glyph->Height * scale},
                {uv.x, uv.y + uv.height, uv.width, -uv.height}, color);
        }
        // Each page of the font's texture has its own batch. The batch for a new page comes later in the list than this
        // one, so it is still updated in this frame.
        for (; !mFirst && glyph->Page >= mPages; ++mPages)
            mViewport.FindOrMake<GfxFontInstance>(GfxBatchKind::Font, KeyOf(mMode, mPages),
                [&] { return New<GfxFontInstance>(mViewport, mMode, mPages, this); });
        pen += glyph->Advance * scale;
    }
}

}  // namespace qd
