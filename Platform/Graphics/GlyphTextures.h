#pragma once
#include "Platform/Graphics/Texture.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Text/Font.h"

namespace qd {

// The pages that the fonts write to, as textures. Main thread.
class GlyphTextures {
public:
    // The page's texture, with all glyphs that were asked for until now.
    static Ref<Texture> Page(int page);
    static Rect Uv(const Glyph& glyph) {  // from the bottom left, as `SpriteWriter` takes it
        constexpr float STEP = 1.0f / GlyphPages::SIDE;
        return {glyph.X * STEP, 1 - (glyph.Y + glyph.Height) * STEP, glyph.Width * STEP, glyph.Height * STEP};
    }
    // For the shader "Interface", whose meshes show pictures of "_MainTex" and glyphs of "_FontTex" side by side.
    static Rect InterfaceUv(const Glyph& glyph) {
        Rect uv = Uv(glyph);
        uv.x += 2;
        return uv;
    }
};

}  // namespace qd
