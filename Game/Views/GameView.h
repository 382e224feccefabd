#pragma once
#include "Game/Data/ViewParams.h"
#include "Game/Views/CommonView.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Game/Entity/Footprint.h"

namespace qd {

class DeckLights;
class GfxDisplay;
class GfxTextureAtlas;
class BaseObject;
class GridMarks;
class Module;
class PowerLines;
class ScreenLight;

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
    void SetPoweredDistance(int cells);
    void OnCreateControllerObject(ObjectController& object);            // gives it its entity, if it has a place here
    void SetHomePlanetContext(const Context* planetType);       // the definition says how the planet below looks
protected:
    virtual void OnModuleTapped(ControlledEntity& module) { SetSelectedEntity(&module); }
    virtual void OnPlacementModuleLoaded(Module& /*module*/) {}         // one that the server has announced, and that needs a place
    void RequestGround() { mIsGroundOld = true; }
private:
    const CommonViewParams* GetCommonViewParams() const override { return mLook.Get(); }
    static constexpr float TILE_SIZE = 96, VIEW_ANGLE = 45, CELLS = Footprint::GRID_SIZE;          // pictures are drawn for this tile size
    static std::string GetParamsUrl(const ObjectController& object);            // of its look; empty when it has none
    void CreateLayers();
    void ShowPlatform(Ref<GfxTextureAtlas> atlas);
    void ShowBlocks(Ref<GfxTextureAtlas> atlas);
    Ref<GfxDisplay> LayOnGround(const Ref<GfxTextureAtlas>& atlas, std::string_view name, float tileSize, const Vector2& cell) const;
    void LoadObject(ObjectController& object);
    void OnGridObjectLoaded(Ref<Entity> entity, std::string_view url, ObjectController& object, MultiStageCallback* stage);
    void OnFootprintTapped(BaseObject& footprint);
    void OnModulePickup();
    void DrawGround();
    void FindPowerLines();

    int SectorIndex() const;

    const RealtimeParameters<GameViewParams> mParams{GameViewParams::URL};
    Ref<const GameViewParams> mLook;                    // its defaults where content has none
    const IsoCartXForms mIso{TILE_SIZE, VIEW_ANGLE};
    std::string mPlanetLook;
    Ref<Layer> mModuleEntityLayer;
    std::vector<Ref<GfxDisplay>> mGround;
    Ref<DeckLights> mLights;
    Ref<GridMarks> mMarks;
    bool mIsAnyHeld = false;                            // a building, by the player
    Ref<PowerLines> mPowerLines;
    Ref<ScreenLight> mScreenLight;
    int mPoweredDistance = 2;                           // cells; the server may say another one
    bool mIsGroundOld = true;
};

}  // namespace qd
