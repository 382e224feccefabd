#pragma once
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"
#include "Lib/Engine/Graphics/GfxViewFrustum.h"
#include "Lib/Engine/Graphics/GfxViewport.h"
#include "Platform/Graphics/QuadWriter.h"

namespace qd {

class GfxSprite;

// Draws all sprites in a viewport that use the same atlas. Usually only changed sprites are written into the mesh. The
// mesh also contains sprites just outside of the visible area, so small movements of the camera don't change it.
class GfxSpriteAtlasInstance : public GfxInstanceBase {
public:
    static GfxSpriteAtlasInstance& Of(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas);
    GfxSpriteAtlasInstance(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas);
    void Dispose() override;  // also disposes the sprites

    const Ref<GfxTextureAtlas>& TextureAtlas() const { return mTextureAtlas; }
    void ForceRefresh() { mForceRefresh = true; }
    int Layer() const { return mViewport.Layer(); }

    // Called by sprites.
    void AddSprite(GfxSprite& sprite);
    void RemoveSprite(GfxSprite& sprite);
    void OnSpriteChanged(GfxSprite& sprite);

protected:
    void Update(const GfxFrameInfo& frame) override;

private:
    struct Place {
        Rect Area = {}, Uv = {};
        Color32 Tint = {};
        float Depth = 0;
        int Quad = -1;  // the index of its quad in the mesh; -1 if it is far outside of the visible area
        bool IsVisible = false;
        uint32_t Number = 0;          // increases with each sprite that is added
        GfxSprite* Sprite = nullptr;  // null after the sprite has been removed
    };
    void AddSoftEdges();
    void Read(Place& place);
    void Animate(float seconds);
    bool IsWrittenFor(const GfxViewFrustum& frustum) const;
    bool RewriteChanged(const GfxViewFrustum& frustum);  // False if all sprites must be written again.
    void RewriteAll(const GfxViewFrustum& frustum);
    void DropEmptyPlaces();
    void Sort();
    float DepthOf(const Place& place, int quad) const;

    const GfxViewport& mViewport;  // the owner of this object
    const Ref<GfxTextureAtlas> mTextureAtlas;
    const float mDepthNear, mDepthRange;
    const bool mAutoSort;
    const bool mHasDualTint;
    Ref<Material> mSoftMaterial;                          // draws the transparent parts of all sprites
    std::vector<Place> mPlaces;                           // a sprite keeps its index until it is removed
    std::vector<uint32_t> mOrder, mFreePlaces, mChanged;  // indices of `mPlaces`
    std::vector<std::pair<uint64_t, uint32_t>> mSorting;
    std::vector<GfxSprite*> mAnimated;
    size_t mCount = 0;
    uint32_t mArrivals = 0;
    float mElapsed = 0;                            // seconds since the sprites were last updated
    bool mForceRefresh = false, mIsWhole = false;  // if `mIsWhole` is false, all sprites must be written again
    bool mIsSorted = true;
    GfxViewFrustum mWritten;  // the area that the mesh contains, which is larger than the visible area
};

}  // namespace qd
