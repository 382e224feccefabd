#pragma once
#include "Lib/Engine/Graphics/GfxBlend.h"
#include "Lib/Engine/Graphics/GfxInstanceBase.h"

namespace qd {

// What a viewport can hold, from the back to the front.
enum class GfxBatchKind { Sprite, Mesh, Shape, FxSprite, FxTrail, Font };

// An object of the scene that belongs to a viewport: a model, or the particles of one. Models are drawn behind the
// batches of the viewport, particles in front of them.
struct GfxEngineMesh {
    // The tag of objects that share their material with others. A change of the material affects all of them.
    static constexpr std::string_view SHARED_MATERIAL_TAG = "ZM_USES_SHARED_MATERIAL";
    WeakRef<SceneObject> Object;
    WeakRef<Renderer> Shown;  // null if the object draws nothing
    bool IsParticles = false, IsShared = false;
    bool IsTop = false;  // whether this is the top object of its model
};

// A named layer of a pass. Objects that are drawn in it find it by its name (`Gfx::GetViewport`) and ask it for the
// batch that fits:
//     viewport.FindOrMake<SpriteBatch>(GfxBatchKind::Sprite, atlas, [&] { return New<SpriteBatch>(viewport, atlas); });
// It owns the batches, and only knows their kinds, not their classes. Main thread.
class GfxViewport : public Disposable {
public:
    struct Setup {
        std::string_view Name;  // must be unique
        int CullingLayer = 0;   // the layer of the scene, which the pass's camera must draw
        // The range of depths for its sprites. It is also divided into slices for the models; the last model gets the
        // nearest slice.
        float DepthNear = 0, DepthFar = 0;
        Ref<Material> SpriteLook = nullptr;  // replaces the usual material
        bool IsInFront = true;               // in front of the other viewports of the pass, or behind them
        int RefreshFrequency = 1;            // its sprites are updated once in so many frames
    };
    GfxViewport(GfxRenderAction& action, const Setup& setup);
    void Dispose() override;  // also disposes its batches

    const std::string& Name() const { return mName; }
    int Layer() const { return mLayer; }  // its index in the pass, which is known after the first frame
    GfxRenderAction& RenderAction() const { return mAction; }
    int CullingLayer() const { return mCullingLayer; }
    float DepthNear() const { return mDepthNear; }
    float DepthFar() const { return mDepthFar; }

    // ---- Settings for batches that are made later ----
    bool AutoSort = false;                    // whether sprites are sorted by their depth
    Ref<Material> ViewportMat, ShapeLineMat;  // materials that sprites and lines copy; null: the usual ones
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
    void Remove(const GfxInstanceBase& batch);  // the batch isn't disposed
    bool HasShownAnything() const;              // whether anything was drawn in the last frame
    // Shows or hides the batches of one kind. `SetFxVisibility` doesn't change trails.
    void SetVisibility(GfxBatchKind kind, bool isOn);
    void SetFxVisibility(bool isOn) { SetVisibility(GfxBatchKind::FxSprite, isOn); }
    void SetFontVisibility(bool isOn) { SetVisibility(GfxBatchKind::Font, isOn); }
    void SetShapeVisibility(bool isOn) { SetVisibility(GfxBatchKind::Shape, isOn); }

    // ---- Models ----
    enum class Whole { NO, WITH_SUBTREE };
    void AddEngineMesh(SceneObject& object, Whole whole) { AddEngineMesh(object, whole, true); }
    void RemoveEngineMesh(SceneObject& object, Whole whole);  // the object then has no parent
    const std::vector<GfxEngineMesh>& EngineMeshes() const { return mEngineMeshes; }

    // Called by its pass. `order` is its first queue number.
    void Render(float dt, int order, bool isForced);
    static constexpr int ORDERS = 1000;  // how many queue numbers a viewport has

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
    std::vector<Entry> mBatches;  // sorted by kind; batches of the same kind keep the order in which they were added
    std::vector<GfxEngineMesh> mEngineMeshes;
    int mModelsShown = 0;  // how many models were drawn in the last frame
    uint32_t mHiddenKinds = 0;
};

}  // namespace qd
