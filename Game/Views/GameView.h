#pragma once
#include "Game/Views/CommonView.h"
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Platform/Graphics/Mesh.h"

namespace qd {

class DeckLights;
class GfxDisplay;
class GfxTextureAtlas;
class GridFootprint;
class Module;

// The isometric grid on which a base stands: the player's own, or the one of a battle. What stands on it is an entity of the module
// layer.
class GameView : public CommonView {
public:
    explicit GameView(GameController& controller);
    void Init(Ref<Worker> viewSwitchWorker) override;
    void Update(float dt) override;
    void Dispose() override;

    const IsoCartXForms& Iso() const { return mIso; }
    Layer& ModuleEntityLayer() const { return *mModuleEntityLayer; }
    void ScrollToBaseObject(const Entity& target, float time);          // seconds
    void OnCreateControllerObject(ObjectController& object);            // gives it its entity, if it has a place here
protected:
    virtual void OnModuleTapped(ControlledEntity& module) { SetSelectedEntity(&module); }
    virtual void OnPlacementModuleLoaded(Module& /*module*/) {}         // one that the server has announced, and that needs a place
private:
    static constexpr float TILE_SIZE = 96, VIEW_ANGLE = 45, CELLS = 20, ZOOM_MAX = 2100;           // pictures are drawn for this tile size
    static std::string GetParamsUrl(const ObjectController& object);            // of its look; empty when it has none
    void CreateLayers();
    void ShowPlatform(Ref<GfxTextureAtlas> atlas);
    void LoadObject(ObjectController& object);
    void OnGridObjectLoaded(Ref<Entity> entity, std::string_view url, ObjectController& object, MultiStageCallback* stage);
    void OnFootprintTapped(GridFootprint& footprint);
    void OnModulePickup() { SetSelectedEntity(nullptr); }
    Ref<Mesh> MakeMesh(std::string_view layer);
    void DrawGround();
    void UpdateLights();
    void RequestGround() { mIsGroundOld = true; }

    const IsoCartXForms mIso{TILE_SIZE, VIEW_ANGLE};
    Ref<Layer> mModuleEntityLayer;
    Ref<Mesh> mGround, mMarks;                          // below the buildings, and above them
    Ref<GfxDisplay> mPlatform;
    Ref<DeckLights> mLights;
    bool mIsGroundOld = true;
};

}  // namespace qd
