#pragma once
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"
#include "Lib/Engine/Graphics/GfxViewFrustum.h"
#include "Lib/Engine/Graphics/GfxViewport.h"
#include "Platform/Graphics/QuadWriter.h"

namespace qd {

class GfxSprite;

// All sprites that a viewport shows of one atlas. In each frame only changed sprites are written, unless a sprite is
// added, is removed or gets another depth. Sprites near the view are written, too. So neither a view that moves nor a
// sprite that enters it makes it necessary to write all others anew.
class GfxSpriteAtlasInstance : public GfxInstanceBase {
public:
    static GfxSpriteAtlasInstance& Of(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas);
    GfxSpriteAtlasInstance(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas);
    void Dispose() override;  // also disposes its sprites

    const Ref<GfxTextureAtlas>& TextureAtlas() const { return mTextureAtlas; }
    void ForceRefresh() { mForceRefresh = true; }
    int Layer() const { return mViewport.Layer(); }

    // Called by sprites.
    void AddSprite(GfxSprite& sprite);
    void RemoveSprite(GfxSprite& sprite);
    void OnSpriteChanged(GfxSprite& sprite);

protected:
    void Update(const GfxFrame& frame) override;

private:
    struct Place {  // the data of a sprite that are needed for drawing
        Rect Area = {}, Uv = {};
        Color32 Tint = {};
        float Depth = 0;
        int Quad = -1;  // the index of its quad in the mesh; -1 while the sprite isn't near the view
        bool IsVisible = false;
        uint32_t Number = 0;          // the order in which sprites were added
        GfxSprite* Sprite = nullptr;  // null after the sprite was removed
    };
    void AddSoftEdges();
    void Read(Place& place);
    void Animate(float seconds);
    bool IsWrittenFor(const GfxViewFrustum& frustum) const;
    bool RewriteChanged(const GfxViewFrustum& frustum);  // false if all sprites must be written anew
    void RewriteAll(const GfxViewFrustum& frustum);
    void DropEmptyPlaces();
    void Sort();
    float DepthOf(const Place& place, int quad) const;

    const GfxViewport& mViewport;  // owns this
    const Ref<GfxTextureAtlas> mTextureAtlas;
    const float mDepthNear, mDepthRange;
    const bool mAutoSort;
    const bool mHasDualTint;
    Ref<Material> mSoftLook;                              // draws the mesh a second time, for the soft edges
    std::vector<Place> mPlaces;                           // the index of a sprite never changes
    std::vector<uint32_t> mOrder, mFreePlaces, mChanged;  // indices into `mPlaces`
    std::vector<std::pair<uint64_t, uint32_t>> mSorting;
    std::vector<GfxSprite*> mAnimated;
    size_t mCount = 0;
    uint32_t mArrivals = 0;
    float mElapsed = 0;                            // seconds since the last update of the sprites
    bool mForceRefresh = false, mIsWhole = false;  // not whole: all must be written anew
    bool mIsSorted = true;
    GfxViewFrustum mWritten;  // the area for which the mesh was written, larger than the view
};

}  // namespace qd
