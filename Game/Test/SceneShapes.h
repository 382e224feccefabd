#pragma once
#include "Game/Visual/BackgroundList.h"
#include "Game/Visual/FlyingShip.h"
#include "Game/Visual/ModuleFireArcMesh.h"
#include "Game/Visual/ShapeLines.h"
#include "Game/Visual/Striker.h"
#include "Lib/Engine/Graphics/Fx/FxLighting.h"

namespace qd {

// The part of `GfxScene` that isn't sprites or texts: the background, lines of each kind, a ship with a lamp that flies
// around it, and the ship's squadron.
class SceneShapes : public Disposable, public IFxLightObject {
public:
    // call it before the scene's other viewports are created, so that the background is behind them
    explicit SceneShapes(GfxRenderAction& pass);
    void AddStrokes();  // call it after the other viewports were created
    void Dispose() override;
    void Update(float dt);

    // ---- IFxLightObject: the lamp ----
    Vector3 GetLightPosition() const override;
    bool IsLightFinished() const override { return IsDisposed(); }
    bool IsLightVisible() const override { return true; }

private:
    Ref<GfxShape> Add(std::string_view name, const Vector2& from, const Vector2& to);
    void AddShip();
    void FlySquadron(float dt);
    void OnAtlasLoaded(Ref<GfxTextureAtlas> atlas);

    GfxRenderAction& mPass;
    Ref<BackgroundList> mBackground;
    std::vector<Ref<GfxShape>> mShapes;
    Ref<ModuleConnectionEffect> mConnections[2];
    Ref<ModuleFireArcMesh> mFireArc;
    Ref<FlyingShip> mShip;
    Ref<Striker> mSquadron;
    Ref<GfxShape> mBar;
    float mTime = 0;
};

}  // namespace qd
