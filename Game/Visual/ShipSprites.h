#pragma once
#include "Lib/Engine/Graphics/GfxMeshAtlasInstance.h"

namespace qd {

struct ShipSprite {
    // The ship's pictures for all headings, in the order of `ShipPictureRules`. Null until they are loaded.
    const GfxTextureAtlasInfo* Headings = nullptr;
    Vector3 Place{0};
    float Degrees = 0, Scale = 0;
    Color32 Tint = {255, 255, 255};
    bool IsVisible = false;
};

// All ships that a viewport shows as pictures of one atlas, drawn by a single draw call. Main thread.
class ShipSprites : public GfxMeshAtlasInstance {
public:
    static ShipSprites& Of(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas);
    ShipSprites(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas);
    void Add(const ShipSprite& picture) { mPictures.push_back(&picture); }
    void Remove(const ShipSprite& picture) { std::erase(mPictures, &picture); }

protected:
    void Update(const GfxFrameInfo& frame) override;
private:
    std::vector<const ShipSprite*> mPictures;
};

}  // namespace qd
