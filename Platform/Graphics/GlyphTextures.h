#pragma once
#include "Platform/Graphics/Texture.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Text/Font.h"

namespace qd {

// Textures with the glyphs of all fonts. A texture is called a page here. Main thread only.
class GlyphTextures {
public:
    static Ref<Texture> Page(int page);
    static Rect Uv(const Glyph& glyph) {  // measured from the bottom left, as `SpriteWriter` needs it
        constexpr float STEP = 1.0f / GlyphPages::SIDE;
        return {glyph.X * STEP, 1 - (glyph.Y + glyph.Height) * STEP, glyph.Width * STEP, glyph.Height * STEP};
    }
    // For the shader "Interface", which draws pictures and glyphs from two textures. 2 is added to x, which tells the
    // shader to use the texture with the glyphs.
    static Rect InterfaceUv(const Glyph& glyph) {
        Rect uv = Uv(glyph);
        uv.x += 2;
        return uv;
    }
};

}  // namespace qd
