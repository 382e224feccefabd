#pragma once
#include "Lib/Engine/Graphics/GfxViewFrustum.h"
#include "Lib/Engine/Graphics/GfxViewport.h"
#include "Platform/Text/Font.h"

namespace qd {

class GfxText;
class SpriteWriter;

// Draws all texts of a viewport. The images of letters are created in the size in which they are seen. If they don't
// fit into one texture, more textures (pages) are added, each with its own batch.
class GfxFontInstance : public GfxInstanceBase {
public:
    // images of letters are larger than needed, so they look smooth while they move
    static constexpr float TextureOversampling = 1.5f;
    static float GlyphScale();  // units of the game's world per pixel of a letter's image
    static GfxFontInstance& Of(GfxViewport& viewport, AlphaBlend mode);
    GfxFontInstance(GfxViewport& viewport, AlphaBlend mode, int page = 0, GfxFontInstance* first = nullptr);
    void Dispose() override;  // also disposes the texts

    // Called by texts.
    void AddText(GfxText& text);
    void RemoveText(const GfxText& text);
    void OnTextChanged() { ++mRevision; }

protected:
    void Update(const GfxFrameInfo& frame) override;

private:
    struct Seen {  // what the mesh depends on; it is written again when any of this changes
        int Revision = -1;
        uint32_t FontGeneration = 0;
        float WorldToScreen = 0;
        GfxViewFrustum Frustum;
        bool operator==(const Seen&) const = default;
    };
    void Write(const GfxText& text, const Vector2& offset, Color32 color, SpriteWriter& writer);
    static std::string KeyOf(AlphaBlend mode, int page);

    GfxViewport& mViewport;  // the owner of this object
    const AlphaBlend mMode;
    const int mPage;
    // the object for the first page, which has the list of texts; null in that object itself
    const WeakRef<GfxFontInstance> mFirst;
    std::vector<GfxText*> mTexts;
    int mRevision = 0;
    int mPages = 1;  // the number of pages that have a batch
    Seen mSeen;
};

}  // namespace qd
