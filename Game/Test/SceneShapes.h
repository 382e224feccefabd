#pragma once
#include "Game/Visual/BackgroundList.h"
#include "Game/Visual/ModuleFireArcMesh.h"
#include "Game/Visual/ShapeLines.h"
#include "Lib/Engine/Graphics/GfxMesh.h"

namespace qd {

// What `GfxScene` shows besides sprites and texts: the space behind it, strokes of each kind, and a model.
class SceneShapes : public Disposable {
public:
    explicit SceneShapes(GfxRenderAction& pass);        // before its other viewports are made
    void AddStrokes();                                  // after them
    void Dispose() override;
    void Update(float dt);

private:
    Ref<GfxShape> Add(std::string_view name, const Vector2& from, const Vector2& to);
    void OnModelLoaded(Ref<GfxDisplay3D>) {}
    void OnAtlasLoaded(Ref<GfxTextureAtlas> atlas);

    GfxRenderAction& mPass;
    Ref<BackgroundList> mBackground;
    std::vector<Ref<GfxShape>> mShapes;
    Ref<ModuleConnectionEffect> mConnections[2];
    Ref<ModuleFireArcMesh> mFireArc;
    Ref<GfxMesh> mModel;
    Ref<GfxShape> mBar;
    float mTime = 0;
};

}  // namespace qd
