#pragma once
#include "Lib/Engine/Graphics/GfxBlend.h"
#include "Lib/Engine/Graphics/GfxInstanceBase.h"

namespace qd {

// What a viewport can hold, from the back to the front.
enum class GfxBatchKind { Sprite, Mesh, Shape, FxSprite, FxTrail, Font };

// An object of the scene that a viewport puts behind its batches: a model, or the particles of one, which come in front
// of all.
struct GfxEngineMesh {
    // The tag of an object whose material others draw with, too: they all follow it.
    static constexpr std::string_view SHARED_MATERIAL_TAG = "ZM_USES_SHARED_MATERIAL";
    WeakRef<SceneObject> Object;
    WeakRef<Renderer> Shown;  // null where there is nothing to draw
    bool IsParticles = false, IsShared = false;
    bool IsTop = false;  // the top object of its model
};

// A named layer of a pass. Objects that are drawn in it find it by its name (`Gfx::GetViewport`) and ask it for the
// batch that fits:
//     viewport.FindOrMake<SpriteBatch>(GfxBatchKind::Sprite, atlas, [&] { return New<SpriteBatch>(viewport, atlas); });
// It owns the batches, and only knows their kinds, not their classes. Main thread.
class GfxViewport : public Disposable {
public:
    struct Setup {
        std::string_view Name;  // no other viewport may have it
        int CullingLayer = 0;   // of the scene, which the pass's camera must see
        // The depths of its sprites. Each of its models gets a slice of them, the last one the nearest.
        float DepthNear = 0, DepthFar = 0;
        Ref<Material> SpriteLook = nullptr;  // in place of the usual one
        bool IsInFront = true;               // in front of the pass's other viewports, else behind them
        int RefreshFrequency = 1;            // its sprites are renewed once in so many frames
    };
    GfxViewport(GfxRenderAction& action, const Setup& setup);
    void Dispose() override;  // its batches, too

    const std::string& Name() const { return mName; }
    int Layer() const { return mLayer; }  // its place in its pass, once that was drawn
    GfxRenderAction& RenderAction() const { return mAction; }
    int CullingLayer() const { return mCullingLayer; }
    float DepthNear() const { return mDepthNear; }
    float DepthFar() const { return mDepthFar; }

    // ---- For batches that are made later ----
    bool AutoSort = false;                    // sprites lie over each other by their depth
    Ref<Material> ViewportMat, ShapeLineMat;  // copied by sprites and by lines; none: the usual ones
    DepthCompare FxDepthCompare = DepthCompare::Always;

    // ---- Batches ----
    // The first one of this kind and key that isn't full; `make` makes it when there is none.
    template <class B, class F> B& FindOrMake(GfxBatchKind kind, std::string_view key, F make) {
        if (GfxInstanceBase* found = Find(kind, key)) return static_cast<B&>(*found);
        const Ref<B> made = make();
        Add(kind, key, made);
        return *made;
    }
    GfxInstanceBase* Find(GfxBatchKind kind, std::string_view key) const;
    void Add(GfxBatchKind kind, std::string_view key, const Ref<GfxInstanceBase>& batch);
    void Remove(const GfxInstanceBase& batch);  // without disposing it
    bool HasShownAnything() const;              // in the frame before
    // Shows or hides its batches of that kind. `SetFxVisibility` leaves trails as they are.
    void SetVisibility(GfxBatchKind kind, bool isOn);
    void SetFxVisibility(bool isOn) { SetVisibility(GfxBatchKind::FxSprite, isOn); }
    void SetFontVisibility(bool isOn) { SetVisibility(GfxBatchKind::Font, isOn); }
    void SetShapeVisibility(bool isOn) { SetVisibility(GfxBatchKind::Shape, isOn); }

    // ---- Models ----
    enum class Whole { NO, WITH_SUBTREE };
    void AddEngineMesh(SceneObject& object, Whole whole) { AddEngineMesh(object, whole, true); }
    void RemoveEngineMesh(SceneObject& object, Whole whole);  // leaves it at the top of the scene
    const std::vector<GfxEngineMesh>& EngineMeshes() const { return mEngineMeshes; }

    // Called by its pass. `order` is its first queue number.
    void Render(float dt, int order, bool isForced);
    static constexpr int ORDERS = 1000;  // queue numbers of one viewport

private:
    struct Entry {
        GfxBatchKind Kind;
        std::string Key;
        Ref<GfxInstanceBase> Batch;
    };
    void AddEngineMesh(SceneObject& object, Whole whole, bool isTop);
    int OrderModels(int order, int last);  // returns the next free number
    bool IsOn(GfxBatchKind kind) const { return !(mHiddenKinds >> static_cast<int>(kind) & 1); }

    const std::string mName;
    GfxRenderAction& mAction;  // owns this
    const int mCullingLayer;
    int mLayer = 0;
    const float mDepthNear, mDepthFar;
    const int mRefreshFrequency, mPhase;  // the phase spreads the updates of several viewports over different frames
    std::vector<Entry> mBatches;          // by kind, then in the order in which they came
    std::vector<GfxEngineMesh> mEngineMeshes;
    int mModelsShown = 0;  // in the last frame
    uint32_t mHiddenKinds = 0;
};

}  // namespace qd
