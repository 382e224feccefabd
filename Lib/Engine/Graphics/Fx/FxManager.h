#pragma once
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Core/Utils/SceneObjectPool.h"
#include "Lib/Engine/Graphics/Fx/FxObject.h"
#include <map>

namespace qd {

class Camera;
class ObstacleImpactParams;
class FxSpriteAtlasInstance;
class GfxTextureAtlas;

// Shows all effects of the game, such as explosions, engine trails and shots. Their parameters are in the template
// files "GameAssets/FX/NAME". Main thread.
//     FxHandle mFx = FxManager::Inst().CreateFxObject("engines/rebel", position);
//     if (FxObject* fx = mFx.Get()) fx->SetPosition(position);  // in each frame, if the effect moves
//     mFx.End();                                                // unless the effect ends by itself
class FxManager : public Singleton<FxManager> {
public:
    void Dispose() override;
    // An unknown effect is logged once, and the result is then empty. `flags` are added to those in the effect's
    // parameters.
    FxHandle CreateFxObject(std::string_view effect, const Vector2& position, int flags = 0);
    FxHandle CreateFxObject(const Ref<FxDescr>& descr, const Vector2& position, int flags = 0);
    Ref<FxDescr> GetDescr(std::string_view effect);  // null if there is no such effect
    size_t GetNumObjects() const { return mObjects.size(); }
    // In the order in which they were created.
    const std::vector<Ref<FxObject>>& Objects() const { return mObjects; }
    void DestroyShortLiveObjects();  // call this before a replay is started again

    // `Gfx` calls this once a frame, after all positions have been set. `dt` is real time, even if a replay is paused.
    void Update(float dt);
    void Reset();  // ends all effects; called when a view ends
    void LogCurrentUse() const;
    // 1 while there are few effects. If there are many, it is lower, and effects without the flag `Matters` are drawn
    // smaller.
    float CrowdScale() const { return mCrowdScale; }

    // ---- Set by the current view ----
    void SetIso(const IsoCartXForms* iso) { mIso = iso; }  // null in views without a grid
    const IsoCartXForms* Iso() const { return mIso; }
    void SetLensFlareCamera(Camera* camera);
    float LensFlareSpriteScale = 1;
    Slot<void(float intensity, float decay)> CameraShakeCallbackFunction;

    FxLighting Lighting;
    const ObstacleImpactParams* ObsImpactParams();  // null if there is no file with these parameters

    // ---- Used by effects ----
    inline static float Time = 0;  // seconds since the last `Reset`; follows the speed of a replay
    inline static bool ShouldCreateNewTrailQuad = true;  // whether trails may begin new quads in this frame
    // True if the graphics quality of this device is at least `level`. For `LowOnly`, it must be `Low`.
    bool Shows(GfxQuality::Level level) const;
    Vector2 ScreenCenterInWorld{0}, InvCameraView{0};
    SceneObjectPool& SceneObjects();
    struct Found {
        Ref<GfxTextureAtlas> Atlas;  // null if there is no such picture
        bool IsLoading = false;
    };
    Found FindAtlas(std::string_view picture);
    // From now on, this batch is drawn, and effects write their sprites into it in each frame.
    void Show(const Ref<FxSpriteAtlasInstance>& batch);
    FxObject& GetUnusedFxObject(Ref<FxDescr> descr);

private:
    static constexpr Logger log = Log::GetLoggerForClass<FxManager>();
    void Free(const Ref<FxObject>& object);
    void UpdateLensFlareData();
    void Draw();
    void UpdateCrowdScale(float dt);
    void OnAtlasLoaded(Ref<GfxTextureAtlas> atlas, std::string_view url);

    // The number of the next effect. An `FxObject` that is used again gets a new number, so old handles can tell that
    // their effect has ended.
    uint32_t mInternalIndexFree = 1;
    uint32_t mResets = 0;
    std::vector<Ref<FxObject>> mObjects;
    std::vector<Ref<FxObject>> mFreeObjectsThisFrame;  // can be used again after this frame
    std::vector<Ref<FxObject>> mFreeObjects;
    std::map<std::string, Ref<FxDescr>, std::less<>> mDescrs;                  // null if an effect doesn't exist
    std::map<std::string, Ref<GfxTextureAtlas>, std::less<>> mTextureAtlases;  // null while an atlas is being loaded
    std::vector<Ref<FxSpriteAtlasInstance>> mBatches;
    Ref<SceneObjectPool> mSceneObjects;
    struct ImpactParams;
    Ref<ImpactParams> mImpactParams;
    const IsoCartXForms* mIso = nullptr;
    WeakRef<Camera> mCamera;
    int mFramesToNewTrailQuad = 0;
    float mCrowdScale = 1;
};

}  // namespace qd
