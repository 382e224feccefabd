/*
 * Keeps the tree of entities and creates entities by class name. `Init` builds the root and the
 * table of classes that every creation looks up, and `DeInit` empties both. A parameter file goes
 * from `LoadParams` through `OnParamsLoaded` to `CreateEntity`, which makes the object and then
 * calls `Construct`; the result, or null, reaches the caller's `onLoad`.
 */
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/Entity/InputMode.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/LockInputToEntity.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Entity/Visual.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Platform/Templates/Template.h"

namespace qd {

static float ZoomOfCurrentView() {
    const ISceneView* view = ISceneView::Current();
    const ScrollCamera* camera = view ? view->GetScrollCamera() : nullptr;
    return camera ? camera->CurrentZoomSizeMultiplier() : 0;
}

void EntityManager::Init() {
    // Also clears the table of classes, so a second `Init` drops those that the game has
    // registered.
    DeInit();
    InputManager::CurrentZoomSizeMultiplier.SetFunction<&ZoomOfCurrentView>();
    Gfx::UpdateLayers.Set<&EntityManager::GfxUpdate>(this);
    mRoot = New<Root>();
    mRoot->Id = "root";
    AddScriptDialogLayer();
    Register<Root>("Root");
    Register<Visual>("Visual");
    Register<Layer>("Layer");
    Register<Layer>("LayerGfx");
    Register<LockInputToEntity>("LockInputToEntity");
    mMode = New<Normal>();
    mMode->Init();
}

// The root must have no children yet: `AddChild` appends, so this layer becomes the first child
// and stays in front of those appended later.
void EntityManager::AddScriptDialogLayer() {
    mScriptDialogEntity = New<Layer>("scriptdialog");
    mRoot->AddChild(mScriptDialogEntity);
}

void EntityManager::DeInit() {
    SafeDispose(mRoot);
    SafeDispose(mScriptDialogEntity);
    SafeDispose(mMode);
    mTypes.clear();
}

void EntityManager::Dispose() {
    Singleton::Dispose();
    DeInit();
}

void EntityManager::CleanEntityRoot() {
    if (!mRoot) return;
    // The script dialog layer is a child of the root and is disposed with the rest, so a new one
    // is needed. The root itself and the registered classes remain.
    mRoot->RemoveAllChildren();
    AddScriptDialogLayer();
}

void EntityManager::OnSchedulerRecreated() {
    if (mMode && !Scheduler::Inst().IsRegistered(mMode)) Scheduler::Inst().Register(mMode);
}

SceneObject* EntityManager::EntitySceneObjectRoot() const { return mSceneObjectRoot.Get(); }

void EntityManager::SetEntitySceneObjectRoot(SceneObject* value) { mSceneObjectRoot = value; }

void EntityManager::GfxUpdate() {
    mDrawnLayers.AskEach([](Layer& layer) { return layer.GfxUpdate({}), false; });
}

Ref<Entity> EntityManager::CreateEntityForClass(std::string_view className) const {
    auto found = mTypes.find(className);
    if (found != mTypes.end()) return found->second();
    log.Error("entity type [", className, "] not defined");
    return nullptr;
}

Ref<Entity> EntityManager::CreateEntity(std::string_view className, Ref<const EntityParams> params) {
    Ref<Entity> entity = CreateEntityForClass(className);
    if (entity) entity->Construct(std::move(params));
    return entity;
}

Ref<Entity> EntityManager::CreateBlankEntity(std::string_view id, std::string_view className) {
    // `Construct` runs in here with null parameters and before `Id` is set, so it can't rely on
    // either.
    Ref<Entity> entity = CreateEntity(className, nullptr);
    if (entity) entity->Id = id;
    return entity;
}

void EntityManager::LoadParams(std::string_view url, Ref<EntityCall> onLoad, std::string_view classOverride) {
    DataManager::Inst().Load(url,
        DataManager::LoadedCall::Make<&EntityManager::OnParamsLoaded>(this, url, onLoad, classOverride),
        DataManager::ErrorCall::Make<&EntityManager::OnParamsFailed>(this, onLoad));
}

void EntityManager::OnParamsLoaded(
    Ref<ZelObject> asset, std::string_view url, EntityCall& onLoad, std::string_view classOverride) {
    const auto* file = dynamic_cast<const Template*>(asset.Get());
    // Null covers an asset of another type as well as a template without entity parameters.
    const Ref<EntityParams> params = file ? file->Root().Get<EntityParams>() : nullptr;
    if (!params) {
        log.Error("There are no entity parameters in ", url);
        return onLoad.Process(nullptr);
    }
    // Finish changing the parameters before `CreateEntity`, since the entity gets them as const.
    params->ResourceName = url;
    params->OnInit();
    // If the file names "Visual" and `classOverride` is "Layer", this creates a `Layer`. An
    // unregistered name passes null to `onLoad`.
    onLoad.Process(CreateEntity(classOverride.empty() ? std::string_view(params->Class) : classOverride, params));
}

void EntityManager::OnParamsFailed(std::string_view, EntityCall& onLoad) { onLoad.Process(nullptr); }

}  // namespace qd
