#pragma once
#include "Platform/Graphics/Texture.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Text/Font.h"

namespace qd {

// The pages with the fonts' glyphs, as textures. Main thread.
class GlyphTextures {
public:
    // Returns the page's texture. It has all glyphs that were requested so far.
    static Ref<Texture> Page(int page);
    static Rect Uv(const Glyph& glyph) {  // from the bottom left, as `SpriteWriter` needs it
        constexpr float STEP = 1.0f / GlyphPages::SIDE;
        return {glyph.X * STEP, 1 - (glyph.Y + glyph.Height) * STEP, glyph.Width * STEP, glyph.Height * STEP};
    }
    // For the shader "Interface", whose meshes have both pictures from "_MainTex" and glyphs from "_FontTex".
    static Rect InterfaceUv(const Glyph& glyph) {
        Rect uv = Uv(glyph);
        uv.x += 2;
        return uv;
    }
};

}  // namespace qd
