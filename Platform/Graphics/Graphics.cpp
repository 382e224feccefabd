/*
 * Draws whole-target fills, lines of text and single meshes by handing them to `Painter`. `Blit`
 * picks its own target, while `DrawLabel` and `DrawNow` draw into the painter's current view and
 * do nothing if it has no target. `DrawLabel` replaces that view for a while and restores it at
 * the end.
 */
#include "Platform/Graphics/Graphics.h"
#include "Platform/Base/Text.h"
#include "Platform/Graphics/GlyphTextures.h"
#include "Platform/Graphics/Painter.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/RenderTexture.h"
#include "Platform/Graphics/Screen.h"

namespace qd {

ShaderValues& Graphics::Globals() {
    static ShaderValues values;
    return values;
}

void Graphics::EnableKeyword(Keyword keyword) { Painter::GlobalKeywords() |= keyword.Bit(); }

void Graphics::Blit(const Ref<Texture>& source, const Ref<RenderTexture>& target, const Ref<Material>& material) {
    Framebuffer* memory = target ? target->Buffer() : Screen::Target();
    if (!memory) return;
    static const Ref<Material> copy = New<Material>("Copy");
    Painter::FillTarget(*memory, source, material ? *material : *copy);
}

void Graphics::DrawLabel(
    std::string_view text, const Vector2& pixel, int size, const Color32& color, FontWeight weight) {
    const Painter::View before = Painter::Current();
    if (!before.Target) return;
    static const Ref<Mesh> quads = New<Mesh>();
    static const Ref<Material> look = New<Material>("Font");
    static std::vector<const Glyph*> glyphs;
    SizedFont& font = (weight == FontWeight::BOLD ? Font::Bold() : Font::Plain())->AtSize(size);
    glyphs.clear();
    while (!text.empty()) glyphs.push_back(&font.Get(NextCharacter(text)));

    const float width = static_cast<float>(before.Target->GetFormat().Width),
                height = static_cast<float>(before.Target->GetFormat().Height);
    // In this view, a unit is a pixel and (0, 0) is the bottom left corner. For 800 x 600 pixels,
    // that corner is moved to (-400, -300), which puts the middle of the picture at the origin.
    Painter::Begin({before.Target,
        Orthographic(height / 2, width / height, -1, 1)
            * PlacementMatrix({-width / 2, -height / 2, 0}, Quaternion(1, 0, 0, 0), Vector3(1))});
    // `pixel.y` counts from the top, the view from the bottom: 600 - 20 - an ascent of 15 gives
    // 565. Whole pixels keep the glyphs sharp.
    const float baseline = std::round(height - pixel.y - font.Ascent());
    // A draw call has one glyph texture, so the text is drawn page by page.
    for (int page = 0; page < static_cast<int>(GlyphPages::Shared()->Pages().size()); ++page) {
        float pen = pixel.x;
        size_t count = 0;
        {
            SpriteWriter writer(*quads);
            for (const Glyph* glyph : glyphs) {
                if (glyph->Page == page && glyph->Width > 0) {
                    writer.Add(
                        {std::round(pen) + glyph->Left, baseline + static_cast<float>(glyph->Top - glyph->Height),
                            static_cast<float>(glyph->Width), static_cast<float>(glyph->Height)},
                        GlyphTextures::Uv(*glyph), color);
                    ++count;
                }
                // Glyphs of other pages and blank ones move the pen too, or the rest would be
                // misplaced. The pen keeps its fraction, so rounding errors don't add up: steps of
                // 7.4 are drawn at 7, 15 and 22.
                pen += glyph->Advance;
            }
        }
        if (count == 0) continue;
        static const Property MAIN_TEXTURE = "_MainTex";
        look->Set(MAIN_TEXTURE, GlyphTextures::Page(page));
        Painter::Draw({.DrawnMesh = quads.Get(), .DrawnMaterial = look.Get()});
    }
    Painter::Begin(before);
}

void Graphics::DrawNow(Mesh& mesh, Material& material, const Matrix4& place) {
    if (Painter::Current().Target) Painter::Draw({.DrawnMesh = &mesh, .DrawnMaterial = &material, .World = &place});
}

}  // namespace qd
