#pragma once
#include "Lib/Engine/Graphics/GfxBlend.h"
#include "Lib/Engine/Graphics/GfxInstanceBase.h"

namespace qd {

// from back to front
enum class GfxBatchKind { Sprite, Mesh, Shape, FxSprite, FxTrail, Font };

// A scene object in a viewport: a part of a model, or its particles. Parts of models are drawn behind the viewport's
// batches, and particles in front of them.
struct GfxEngineMesh {
    // The tag of objects that share a material.
    static constexpr std::string_view SHARED_MATERIAL_TAG = "ZM_USES_SHARED_MATERIAL";
    WeakRef<SceneObject> Object;
    WeakRef<Renderer> Shown;  // null if the object draws nothing
    bool IsParticles = false, IsShared = false;
    bool IsTop = false;  // whether this is the root object of its model
};

// A layer in the picture of a camera. `Gfx::GetViewport` finds a viewport by its name. Each viewport owns its batches.
// Main thread.
//
// To draw something, ask the viewport for the right batch:
//     viewport.FindOrMake<SpriteBatch>(GfxBatchKind::Sprite, atlas, [&] { return New<SpriteBatch>(viewport, atlas); });
class GfxViewport : public Disposable {
public:
    struct Setup {
        std::string_view Name;  // must be unique
        int CullingLayer = 0;   // the camera must show this layer of the scene
        // The range of depths that this viewport uses. Within it, each model has its own depth.
        float DepthNear = 0, DepthFar = 0;
        Ref<Material> SpriteMaterial = nullptr;  // replaces the usual material of sprites
        bool IsInFront = true;                   // false: behind the other viewports
        // Sprites are updated only every so many frames; 1: in each frame.
        int RefreshFrequency = 1;
    };
    GfxViewport(GfxRenderAction& action, const Setup& setup);
    void Dispose() override;  // also disposes the batches

    const std::string& Name() const { return mName; }
    // the index of this viewport in its `GfxRenderAction`; known after the first frame
    int Layer() const { return mLayer; }
    GfxRenderAction& RenderAction() const { return mAction; }
    int CullingLayer() const { return mCullingLayer; }
    float DepthNear() const { return mDepthNear; }
    float DepthFar() const { return mDepthFar; }

    // ---- Settings for batches that are added later ----
    bool AutoSort = false;
    Ref<Material> ViewportMat, ShapeLineMat;  // materials for sprites and lines; null: the usual ones
    DepthCompare FxDepthCompare = DepthCompare::Always;

    // ---- Batches ----
    // Returns a batch of this kind and key that isn't full. If there is none, adds the batch that `make` returns.
    template <class B, class F> B& FindOrMake(GfxBatchKind kind, std::string_view key, F make) {
        if (GfxInstanceBase* found = Find(kind, key)) return static_cast<B&>(*found);
        const Ref<B> made = make();
        Add(kind, key, made);
        return *made;
    }
    GfxInstanceBase* Find(GfxBatchKind kind, std::string_view key) const;
    void Add(GfxBatchKind kind, std::string_view key, const Ref<GfxInstanceBase>& batch);
    void Remove(const GfxInstanceBase& batch);  // doesn't dispose the batch
    bool HasShownAnything() const;
    // Show or hide all batches of one kind. `SetFxVisibility` doesn't affect trails.
    void SetVisibility(GfxBatchKind kind, bool isOn);
    void SetFxVisibility(bool isOn) { SetVisibility(GfxBatchKind::FxSprite, isOn); }
    void SetFontVisibility(bool isOn) { SetVisibility(GfxBatchKind::Font, isOn); }
    void SetShapeVisibility(bool isOn) { SetVisibility(GfxBatchKind::Shape, isOn); }

    // ---- Models ----
    enum class Whole { NO, WITH_SUBTREE };
    void AddEngineMesh(SceneObject& object, Whole whole) { AddEngineMesh(object, whole, true); }
    void RemoveEngineMesh(SceneObject& object, Whole whole);  // afterwards the object has no parent
    const std::vector<GfxEngineMesh>& EngineMeshes() const { return mEngineMeshes; }

    // Batches are drawn in the order of their numbers. `order` is the first number that this viewport may use.
    void Render(float dt, int order, bool isForced);
    static constexpr int ORDERS = 1000;  // how many order numbers a viewport can use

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
    GfxRenderAction& mAction;  // the owner of this object
    const int mCullingLayer;
    int mLayer = 0;
    const float mDepthNear, mDepthFar;
    // different phases spread the updates of several viewports over different frames
    const int mRefreshFrequency, mPhase;
    std::vector<Entry> mBatches;  // sorted by kind; within a kind, in the order in which they were added
    std::vector<GfxEngineMesh> mEngineMeshes;
    int mModelsShown = 0;
    uint32_t mHiddenKinds = 0;
};

}  // namespace qd
