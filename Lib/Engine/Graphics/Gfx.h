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

// The renderer for the batches of the game. It has the passes of all cameras, their layers (viewports), and everything
// that these share. Once a frame, it updates the positions of the entities and then all batches, which the cameras draw
// after that. Main thread.
class Gfx : public Singleton<Gfx> {
public:
    void Init();
    void DeInit();  // all views must be gone
    void Dispose() override;
    bool IsInitialised() const { return mIsInitialised; }
    void Render(float dt);  // call it once a frame, after everything else; `dt` is real time
    int FrameIndex() const { return mFrameIndex; }

    inline static Slot<void()> UpdateLayers;  // updates the positions of what entities show
    Event<> AfterLayerUpdate;
    GfxParametricCurves ParametricCurves;
    float CurrentWorldToScreenVerticalMultiplier = 1;  // world units per pixel of the screen, as the view is zoomed now

    // ---- Passes ----
    void RegisterRenderAction(GfxRenderAction& action);
    void DeRegisterRenderAction(GfxRenderAction& action);
    void ForgetRenderAction(const GfxRenderAction& action);  // does nothing if the pass isn't registered
    GfxRenderAction* GetRenderAction(std::string_view name) const;
    const std::vector<GfxRenderAction*>& GetRenderActions() const { return mRenderActions; }
    void ForceViewportRefresh();
    SceneObject& RenderActionsObject();  // the parent of all objects that are made for passes

    // ---- Viewports, by their names ----
    void RegisterViewport(GfxViewport& viewport);  // throws when the name is taken
    void DeRegisterViewport(const GfxViewport& viewport);
    GfxViewport* GetViewport(std::string_view name) const;
    int NextRefreshPhase() { return mNextRefreshPhase++; }

    // ---- Materials ----
    // To be cloned, not changed: the file "GameAssets/MaterialTemplates/Font.mat", or else a plain material with the
    // shader of that name.
    Ref<Material> GetMaterialTemplate(std::string_view name);
    // A copy of the material. Callers with the same id share it, as long as one of them holds it.
    Ref<Material> GetDynamicBatchingMaterial(std::string_view id, const Material& original);
    void ClearMaterialsCache() { mDynamicBatchingMaterials.clear(); }

    // ---- Atlases: use `AtlasLoader` ----
    Ref<GfxTextureAtlas> FindTextureAtlas(std::string_view name);  // null while nothing uses it
    Ref<GfxTextureAtlas> GetTextureAtlas(std::string_view name, const Ref<const AtlasFrameParams>& params);
    void UnloadTextures();  // call it when a view ends; textures that are still drawn load again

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
