#pragma once
#include "Lib/Engine/Graphics/GfxInstanceBase.h"
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"

namespace qd {

class GfxShape;
struct ShapeParams;

// All strokes of one picture, kind and blending in a viewport. It writes them anew when one of them has changed;
// lightning changes in each frame.
class GfxShapeAtlasInstance : public GfxInstanceBase {
public:
    static GfxShapeAtlasInstance& Of(
        GfxViewport& viewport, const ShapeParams& params, int shapeShareId, const Ref<GfxTextureAtlas>& atlas);
    GfxShapeAtlasInstance(
        GfxViewport& viewport, std::string_view name, const ShapeParams& params, Ref<GfxTextureAtlas> atlas);
    void Dispose() override;

    size_t AddShape(GfxShape& shape);  // returns its number in this batch
    void RemoveShape(const GfxShape& shape);
    void SetDirty() { mDirty = true; }
    const Ref<GfxTextureAtlas>& TextureAtlas() const { return mTextureAtlas; }
    // For looks that mix in another picture, such as a shadow that falls on the strokes.
    void AssignCustomTexture(
        Property textureName, const Ref<Texture>& texture, Property matrixName, const Matrix4& textureMatrix);

private:
    void Update(const GfxFrame& frame) override;

    const Ref<GfxTextureAtlas> mTextureAtlas;
    std::vector<GfxShape*> mShapes;  // they leave when they are disposed
    size_t mArrivals = 0;
    const bool mIsLightning;
    float mPhase = 0;  // of the lightning, from 0 to 1
    bool mDirty = true;
};

}  // namespace qd
