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

// Every effect of the game: explosions, engine trails, shots, rings, icons of states. To show one, make it, set its
// position in each frame if it moves, and end it unless it ends by itself:
//
//     FxHandle mFx = FxManager::Inst().CreateFxObject("engines/rebel", position);
//     if (FxObject* fx = mFx.Get()) fx->SetPosition(position);
//     mFx.End();
//
// An effect is the template "GameAssets/FX/NAME" with `FxParams`. `Gfx` updates all of them once a frame. Main thread.
class FxManager : public Singleton<FxManager> {
public:
    void Dispose() override;
    // Empty when there is no such effect, which is logged once. `flags` are added to the flags of the effect's record.
    FxHandle CreateFxObject(std::string_view effect, const Vector2& position, int flags = 0);
    FxHandle CreateFxObject(const Ref<FxDescr>& descr, const Vector2& position, int flags = 0);
    Ref<FxDescr> GetDescr(std::string_view effect);  // null when there is none
    size_t GetNumObjects() const { return mObjects.size(); }
    // The running effects, in the order in which they were made.
    const std::vector<Ref<FxObject>>& Objects() const { return mObjects; }
    void DestroyShortLiveObjects();  // call it before a replay starts again

    // `Gfx` calls this once a frame, when the positions of all effects are set. `dt` is real time.
    void Update(float dt);
    void Reset();  // when a view ends: ends all effects
    void LogCurrentUse() const;
    // 1 while few sprites of effects are in view. With more of them it falls, and effects without the flag `Matters`
    // are drawn smaller.
    float CrowdScale() const { return mCrowdScale; }

    // ---- Set by the current view ----
    void SetIso(const IsoCartXForms* iso) { mIso = iso; }  // null in views without a grid
    const IsoCartXForms* Iso() const { return mIso; }
    void SetLensFlareCamera(Camera* camera);
    float LensFlareSpriteScale = 1;
    Slot<void(float intensity, float decay)> CameraShakeCallbackFunction;

    FxLighting Lighting;
    const ObstacleImpactParams* ObsImpactParams();  // null when content has none

    // ---- Used by effects ----
    inline static float Time = 0;                        // seconds since the last reset, scaled
    inline static bool ShouldCreateNewTrailQuad = true;  // whether trails may get a new quad in this frame
    bool Shows(GfxQuality::Level level) const;           // whether this device shows events of this level
    Vector2 ScreenCenterInWorld{0}, InvCameraView{0};
    SceneObjectPool& SceneObjects();
    struct Found {
        Ref<GfxTextureAtlas> Atlas;  // null when no atlas of effects has the picture
        bool IsLoading = false;
    };
    Found FindAtlas(std::string_view picture);
    // from now on, effects write their sprites into this batch in each frame
    void Show(const Ref<FxSpriteAtlasInstance>& batch);
    FxObject& GetUnusedFxObject(Ref<FxDescr> descr);

private:
    static constexpr Logger log = Log::GetLoggerForClass<FxManager>();
    void Free(const Ref<FxObject>& object);
    void UpdateLensFlareData();
    void Draw();
    void UpdateCrowdScale(float dt);
    void OnAtlasLoaded(Ref<GfxTextureAtlas> atlas, std::string_view url);

    uint32_t mInternalIndexFree = 1;  // numbers are never reused, so that handles of ended effects find nothing
    uint32_t mResets = 0;
    std::vector<Ref<FxObject>> mObjects;
    std::vector<Ref<FxObject>> mFreeObjectsThisFrame;  // not used again before the frame is over
    std::vector<Ref<FxObject>> mFreeObjects;
    std::map<std::string, Ref<FxDescr>, std::less<>> mDescrs;                  // null: there is no such effect
    std::map<std::string, Ref<GfxTextureAtlas>, std::less<>> mTextureAtlases;  // null while the atlas is loading
    std::vector<Ref<FxSpriteAtlasInstance>> mBatches;
    Ref<SceneObjectPool> mSceneObjects;
    struct Impacts;
    Ref<Impacts> mImpacts;
    const IsoCartXForms* mIso = nullptr;
    WeakRef<Camera> mCamera;
    int mFramesToNewTrailQuad = 0;
    float mCrowdScale = 1;
};

}  // namespace qd
