#include "Lib/Engine/Graphics/GfxViewport.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Platform/Graphics/ParticleSystem.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

GfxViewport::GfxViewport(GfxRenderAction& action, const Setup& setup)
    : ViewportMat(setup.SpriteMaterial), mName(setup.Name), mAction(action), mCullingLayer(setup.CullingLayer),
      mDepthNear(setup.DepthNear), mDepthFar(setup.DepthFar), mRefreshFrequency(std::max(setup.RefreshFrequency, 1)),
      mPhase(Gfx::Inst().NextRefreshPhase()) {}

void GfxViewport::Dispose() {
    for (Entry& entry : std::exchange(mBatches, {})) entry.Batch->Dispose();
    mEngineMeshes.clear();
    ViewportMat = ShapeLineMat = nullptr;
    Disposable::Dispose();
}

// ---- Batches ----

GfxInstanceBase* GfxViewport::Find(GfxBatchKind kind, std::string_view key) const {
    for (const Entry& entry : mBatches)
        if (entry.Kind == kind && entry.Key == key && !entry.Batch->IsFull()) return entry.Batch.Get();
    return nullptr;
}

void GfxViewport::Add(GfxBatchKind kind, std::string_view key, const Ref<GfxInstanceBase>& batch) {
    batch->SetActive(IsOn(kind));
    mBatches.insert(std::ranges::upper_bound(mBatches, kind, {}, &Entry::Kind), {kind, std::string(key), batch});
}

void GfxViewport::Remove(const GfxInstanceBase& batch) {
    std::erase_if(mBatches, [&](const Entry& entry) { return entry.Batch.Get() == &batch; });
}

bool GfxViewport::HasShownAnything() const {
    return mModelsShown > 0 || std::ranges::any_of(mBatches, [](const Entry& entry) { return entry.Batch->IsShown(); });
}

void GfxViewport::SetVisibility(GfxBatchKind kind, bool isOn) {
    const uint32_t bit = 1u << static_cast<int>(kind);
    mHiddenKinds = isOn ? mHiddenKinds & ~bit : mHiddenKinds | bit;
    for (const Entry& entry : mBatches)
        if (entry.Kind == kind) entry.Batch->SetActive(isOn);
}

// ---- Models ----

void GfxViewport::AddEngineMesh(SceneObject& object, Whole whole, bool isTop) {
    GfxEngineMesh& mesh = mEngineMeshes.emplace_back(&object);
    for (Renderer* renderer : object.GetAll<Renderer>()) {
        const bool isParticles = dynamic_cast<ParticleSystem*>(renderer) != nullptr;
        // a model can have several renderers; prefers one that doesn't draw particles
        if (mesh.Shown && (isParticles || !mesh.IsParticles)) continue;
        mesh.Shown = renderer;
        mesh.IsParticles = isParticles;
    }
    mesh.IsTop = isTop;
    mesh.IsShared = !mesh.IsParticles && object.Tag() == GfxEngineMesh::SHARED_MATERIAL_TAG;
    object.SetLayer(mCullingLayer);
    if (!object.Parent()) object.SetParent(&mAction.DebuggingSceneObject());
    if (whole == Whole::WITH_SUBTREE)
        for (const Ref<SceneObject>& child : object.Children()) AddEngineMesh(*child, whole, false);
}

void GfxViewport::RemoveEngineMesh(SceneObject& object, Whole whole) {
    std::erase_if(mEngineMeshes, [&](const GfxEngineMesh& mesh) {
        const SceneObject* known = mesh.Object.Get();
        return !known || known == &object || (whole == Whole::WITH_SUBTREE && known->IsInSubtreeOf(object));
    });
    object.SetParent(nullptr);
}

// ---- Drawing a frame ----

// Decides the order in which models are drawn, and their depths. Objects that draw nothing, such as bones, are skipped.
int GfxViewport::OrderModels(int order, int last) {
    const float slice = (mDepthFar - mDepthNear) / static_cast<float>(std::max(mModelsShown, 1));
    mModelsShown = 0;
    bool isNew = false;
    for (const GfxEngineMesh& mesh : mEngineMeshes) {
        isNew |= mesh.IsTop;
        Renderer* renderer = mesh.Shown.Get();
        if (!renderer || !renderer->IsRunning() || !renderer->SharedMaterial()) continue;
        (mesh.IsShared ? renderer->SharedMaterial() : renderer->OwnMaterial())
            ->SetQueue(mesh.IsParticles ? last : std::min(order++, last));
        if (std::exchange(isNew, false)) ++mModelsShown;
        // Each model gets its own slice of the depths. There are as many slices as there were models in the last frame,
        // so new models may share the last slice.
        const float nearest = std::max(mDepthFar - slice * static_cast<float>(mModelsShown), mDepthNear);
        renderer->SetDepthRange({nearest, nearest + slice});
    }
    return order;
}

void GfxViewport::Render(float dt, int order, bool isForced) {
    const int last = order + ORDERS - 1;
    mLayer = order / ORDERS;
    order = OrderModels(order, last);
    // The numbers after `last` belong to the next viewport. If there are too many batches, several get the number
    // `last`.
    const auto next = [&] { return std::min(order++, last); };
    const bool isRefreshed = isForced || (Gfx::Inst().FrameIndex() + mPhase) % mRefreshFrequency == 0;
    for (size_t i = 0; i < mBatches.size(); ++i) {
        if (!IsOn(mBatches[i].Kind)) continue;
        // the batch may be removed while it is drawn
        const Ref<GfxInstanceBase> batch = mBatches[i].Batch;
        batch->Render({mAction, mAction.ViewFrustum, dt * TimeManager::TimeScale, isRefreshed, next()});
    }
}

}  // namespace qd
