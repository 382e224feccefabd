#pragma once
#include "Lib/Engine/Graphics/GfxViewFrustum.h"
#include "Lib/Engine/Graphics/GfxViewport.h"
#include "Platform/Text/Font.h"

namespace qd {

class GfxText;
class SpriteWriter;

// All texts of a viewport. They are written anew when one of them, the view or the pages of the font have changed.
// Glyphs are made for the size at which they are seen. If they don't fit into one texture, they take several, which are
// called pages. Each further page has a batch of its own, which shows the same texts.
class GfxFontInstance : public GfxInstanceBase {
public:
    // glyphs are larger than they are drawn, so that they look smooth while they move
    static constexpr float TextureOversampling = 1.5f;
    static float GlyphScale();  // world units per pixel of a glyph
    static GfxFontInstance& Of(GfxViewport& viewport, AlphaBlend mode);
    GfxFontInstance(GfxViewport& viewport, AlphaBlend mode, int page = 0, GfxFontInstance* first = nullptr);
    void Dispose() override;  // also disposes its texts

    // Called by texts.
    void AddText(GfxText& text);
    void RemoveText(const GfxText& text);
    void OnTextChanged() { ++mRevision; }

protected:
    void Update(const GfxFrame& frame) override;

private:
    struct Seen {  // the state in which the mesh was written
        int Revision = -1;
        uint32_t FontGeneration = 0;
        float WorldToScreen = 0;
        GfxViewFrustum Frustum;
        bool operator==(const Seen&) const = default;
    };
    void Write(const GfxText& text, const Vector2& offset, Color32 color, SpriteWriter& writer);
    static std::string KeyOf(AlphaBlend mode, int page);

    GfxViewport& mViewport;  // owns this
    const AlphaBlend mMode;
    const int mPage;
    const WeakRef<GfxFontInstance> mFirst;  // the batch of page 0, which has the texts; null in itself
    std::vector<GfxText*> mTexts;
    int mRevision = 0;
    int mPages = 1;  // how many pages have a batch already
    Seen mSeen;
};

}  // namespace qd
