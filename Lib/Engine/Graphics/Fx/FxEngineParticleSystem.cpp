#include "Lib/Engine/Graphics/Fx/FxEngineParticleSystem.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Fx/FxParams.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxViewport.h"
#include "Platform/Graphics/ParticleSystem.h"

namespace qd {

static constexpr Logger particlesLog = Log::GetLoggerForClass<FxEngineParticleSystem>();

FxEngineParticleSystem::FxEngineParticleSystem(const FxObjectEventParams& event, const FxObject& owner)
    : mEvent(&event), mIsVisible(owner.IsVisible()) {
    GfxViewport* viewport = Gfx::Inst().GetViewport(event.EngineParticleSystemData.ViewportName);
    if (!viewport) {
        particlesLog.Error("The particles ", event.Url, " have no viewport");
        return;
    }
    mRoot = FxManager::Inst().SceneObjects().Alloc(event.Url);
    if (!mRoot) return;
    viewport->AddEngineMesh(*mRoot, GfxViewport::Whole::WITH_SUBTREE);
    Update(owner);
    for (ParticleSystem* system : mRoot->GetAllInSubtree<ParticleSystem>(Inactive::INCLUDE)) system->Play();
    mRoot->SetActive(mIsVisible);
}

void FxEngineParticleSystem::Update(const FxObject& owner) {
    if (!mRoot) return;
    if (std::exchange(mIsVisible, owner.IsVisible()) != owner.IsVisible()) mRoot->SetActive(mIsVisible);
    mRoot->SetLocalPosition({owner.Pos + mEvent->Offset, owner.PosZ});
    mRoot->SetLocalRotation(LookRotation(Vector3(owner.Dir, 0) + mRotationOffset));
}

void FxEngineParticleSystem::Reset() {
    const Ref<SceneObject> root = std::exchange(mRoot, nullptr);
    if (!root) return;
    for (ParticleSystem* system : root->GetAllInSubtree<ParticleSystem>(Inactive::INCLUDE)) {
        system->Stop();
        system->Clear();
    }
    if (GfxViewport* viewport = Gfx::Inst().GetViewport(mEvent->EngineParticleSystemData.ViewportName))
        viewport->RemoveEngineMesh(*root, GfxViewport::Whole::WITH_SUBTREE);
    FxManager::Inst().SceneObjects().Free(mEvent->Url, *root);
}

}  // namespace qd
