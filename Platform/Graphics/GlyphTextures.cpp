/*
 * Hands out the texture of a glyph page and first copies to it the rows that changed since the
 * last call.
 */
#include "Platform/Graphics/GlyphTextures.h"

namespace qd {

Ref<Texture> GlyphTextures::Page(int page) {
    static std::vector<Ref<PixelTexture>> textures;
    auto& pages = GlyphPages::Shared()->Pages();
    if (page < 0 || page >= static_cast<int>(pages.size())) return nullptr;
    while (textures.size() < pages.size())
        textures.push_back(New<PixelTexture>(GlyphPages::SIDE, GlyphPages::SIDE, PixelFormat::COVERAGE));
    GlyphPages::Page& changed = *pages[static_cast<size_t>(page)];
    Ref<PixelTexture>& texture = textures[static_cast<size_t>(page)];
    texture->SetRows(changed.Pixels, changed.ChangedFrom, changed.ChangedTo);
    // An empty range marks the page as copied, until new glyphs change its rows.
    changed.ChangedFrom = GlyphPages::SIDE;
    changed.ChangedTo = 0;
    return texture;
}

}  // namespace qd
