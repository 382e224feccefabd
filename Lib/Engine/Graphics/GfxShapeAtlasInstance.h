#pragma once
#include "Lib/Engine/Graphics/GfxInstanceBase.h"
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"

namespace qd {

class GfxShape;
struct ShapeParams;

// Draws all shapes in a viewport that have the same picture, type and blend mode.
class GfxShapeAtlasInstance : public GfxInstanceBase {
public:
    static GfxShapeAtlasInstance& Of(
        GfxViewport& viewport, const ShapeParams& params, int shapeShareId, const Ref<GfxTextureAtlas>& atlas);
    GfxShapeAtlasInstance(
        GfxViewport& viewport, std::string_view name, const ShapeParams& params, Ref<GfxTextureAtlas> atlas);
    void Dispose() override;

    size_t AddShape(GfxShape& shape);
    void RemoveShape(const GfxShape& shape);
    void SetDirty() { mDirty = true; }
    const Ref<GfxTextureAtlas>& TextureAtlas() const { return mTextureAtlas; }
    // For materials that use a second picture, such as a shadow that falls on the shapes.
    void AssignCustomTexture(
        Property textureName, const Ref<Texture>& texture, Property matrixName, const Matrix4& textureMatrix);

private:
    void Update(const GfxFrameInfo& frame) override;

    const Ref<GfxTextureAtlas> mTextureAtlas;
    std::vector<GfxShape*> mShapes;  // shapes remove themselves when they are disposed
    size_t mArrivals = 0;
    const bool mIsLightning;
    float mPhase = 0;  // the progress of the lightning animation, from 0 to 1
    bool mDirty = true;
};

}  // namespace qd
