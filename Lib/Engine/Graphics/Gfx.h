#pragma once
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Graphics/GfxBlend.h"
#include "Lib/Engine/Graphics/GfxParametricCurves.h"
#include "Platform/Base/Event.h"
#include "Platform/Base/Slot.h"
#include <map>
#include <string>

namespace qd {

class AtlasFrameParams;
class GfxRenderAction;
class GfxText;
class GfxTextureAtlas;
class GfxViewport;
class Material;
class SceneObject;
struct TextParamsData;

// Draws the sprites, models and visual effects of the game. Each camera that shows them has a `GfxRenderAction` with
// its layers, which are called viewports. This class manages them and everything that they share. Main thread.
class Gfx : public Singleton<Gfx> {
public:
    void Init();
    void DeInit();  // all views must have been closed before
    void Dispose() override;
    bool IsInitialised() const { return mIsInitialised; }
    // Call this once a frame, after everything else. `dt` is real time, even if a replay is paused.
    void Render(float dt);
    int FrameIndex() const { return mFrameIndex; }

    inline static Slot<void()> UpdateLayers;  // tells all entities to update what they show
    Event<> AfterLayerUpdate;
    GfxParametricCurves ParametricCurves;
    // how many units of the game's world a pixel shows at the current zoom
    float CurrentWorldToScreenVerticalMultiplier = 1;

    // ---- Passes ----
    void RegisterRenderAction(GfxRenderAction& action);
    void DeRegisterRenderAction(GfxRenderAction& action);
    void ForgetRenderAction(const GfxRenderAction& action);  // does nothing if the action isn't registered
    GfxRenderAction* GetRenderAction(std::string_view name) const;
    const std::vector<GfxRenderAction*>& GetRenderActions() const { return mRenderActions; }
    void ForceViewportRefresh();
    SceneObject& RenderActionsObject();  // the parent of the scene objects of all render actions

    // ---- Viewports, by their names ----
    void RegisterViewport(GfxViewport& viewport);  // throws if there is already a viewport with this name
    void DeRegisterViewport(const GfxViewport& viewport);
    GfxViewport* GetViewport(std::string_view name) const;
    int NextRefreshPhase() { return mNextRefreshPhase++; }

    // ---- Materials ----
    // For the name "MaterialTemplates/Font", returns the material "GameAssets/MaterialTemplates/Font.mat". If there is
    // no such file, returns a plain material with the shader "Font". Clone the result before you change it.
    Ref<Material> GetMaterialTemplate(std::string_view name);
    // Returns a copy of a material, which all callers with the same `id` share. It is destroyed with its last user.
    Ref<Material> GetDynamicBatchingMaterial(std::string_view id, const Material& original);
    void ClearMaterialsCache() { mDynamicBatchingMaterials.clear(); }

    // ---- Atlases: use `AtlasLoader` ----
    Ref<GfxTextureAtlas> FindTextureAtlas(std::string_view name);  // null if nothing uses this atlas
    Ref<GfxTextureAtlas> GetTextureAtlas(std::string_view name, const Ref<const AtlasFrameParams>& params);
    void UnloadTextures();  // frees memory when a view ends; textures that the next view uses are loaded again

    // ---- Texts ----
    Ref<GfxText> CreateText(float fontSize, std::string_view viewport);
    Ref<GfxText> CreateText(const TextParamsData& params);

    // ---- The screen ----
    static int RenderWidth();
    static int RenderHeight();

private:
    bool mIsInitialised = false;
    int mFrameIndex = 0;
    int mNextRefreshPhase = 0;
    std::vector<GfxRenderAction*> mRenderActions;  // sorted by `Order`
    std::map<std::string, GfxViewport*, std::less<>> mViewports;
    std::map<std::string, Ref<Material>, std::less<>> mMaterialTemplates;
    std::map<std::string, WeakRef<Material>, std::less<>> mDynamicBatchingMaterials;
    std::map<std::string, WeakRef<GfxTextureAtlas>, std::less<>> mTextureAtlases;
    WeakRef<SceneObject> mRenderActionsObject;
};

}  // namespace qd
