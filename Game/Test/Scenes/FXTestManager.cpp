#include "Game/Test/Scenes/FXTestManager.h"
#include "Game/Test/SampleData.h"
#include "Game/UIControllers/Conditions/Conditions.h"
#include "Game/Views/CommonView.h"
#include "Lib/Core/Data/ThrottledDataLoader.h"
#include "Lib/Core/Process/DisposeDelayedManager.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(FXTestManager)

void FXTestManager::OnCreated() {
    Instance = this;
    Context::Init();
    if (const std::string problem = SampleData::LoadDefinitions(); !problem.empty())
        Log::GetLoggerForClass<FXTestManager>().Error(problem);
    RegisterExpressions();
    Gfx::Inst().Init();
    GameInputMap::Init(Pointing::FINGERS);
    InputManager::Inst().Init();
    EntityManager::Inst().Init();
}

void FXTestManager::OnFirstFrame() {
    mStage = SceneStage::Make(viewMode, sectorIndex);
    TimeManager::TimeScale = std::clamp(timeScale, 0.f, 1.f);
    ScrollCamera* scroll = mStage->View().GetScrollCamera();
    if (scroll && scrollZoomWorldSizeMinMultiplier > 0)
        scroll->SetWorldZoomSizes(scrollZoomWorldSizeMax, scrollZoomWorldSizeMinMultiplier);
    StartComponents();
}

void FXTestManager::OnZelDestroy() {
    StopComponents();
    SafeDispose(mStage);
    TimeManager::TimeScale = 1;
    EntityManager::Inst().DeInit();
    DisposeDelayedManager::Inst().DisposeAllNow();
    Scheduler::RecreateSingleton();
    if (Instance == this) Instance = nullptr;
    ZelBehaviour::OnZelDestroy();
}

void FXTestManager::OnFrame() {
    TimeManager::Update();
    const float dt = TimeManager::GetDt();
    ThrottledDataLoader::Inst().Update();
    Scheduler::Inst().Update();
    InputManager::Inst().Update();
    for (FXTestComponent* component : Components()) component->Update(TimeManager::GetDtScaled());
    if (mStage) mStage->Update(TimeManager::GetDtScaled());
    if (mStage) mStage->View().Update(dt);
    PlaceCamera();
    DisposeDelayedManager::Inst().Update(dt);
    Gfx::Inst().Render(dt);
}

// Moves the camera to the middle of all objects that are shown, as soon as everything is loaded.
void FXTestManager::PlaceCamera() {
    ScrollCamera* scroll = mStage && cameraZoom >= 0 && !mIsPlaced && !IsLoading() ? mStage->View().GetScrollCamera()
                                                                                   : nullptr;
    if (!scroll) return;
    mIsPlaced = true;
    Vector2 least(std::numeric_limits<float>::max()), most(-least);
    for (const FXTestComponent* component : ActiveComponents()) {
        least = min(least, component->SeenAt());
        most = max(most, component->SeenAt());
    }
    scroll->SetZoom(cameraZoom);
    if (least.x <= most.x) scroll->JumpTo((least + most) / 2.f);
}

// ---- Components of the scene ----

std::vector<FXTestComponent*> FXTestManager::Components() const {
    std::vector<FXTestComponent*> found;
    Object().VisitSubtree(Inactive::INCLUDE, [&](SceneObject& object) {
        if (auto* component = object.Get<FXTestComponent>()) found.push_back(component);
        return false;
    });
    return found;
}

std::vector<FXTestComponent*> FXTestManager::ActiveComponents() const {
    std::vector<FXTestComponent*> found = Components();
    std::erase_if(found, [](const FXTestComponent* component) { return !component->IsReady(); });
    return found;
}

bool FXTestManager::IsLoading() const {
    return !mStage || std::ranges::any_of(Components(), &FXTestComponent::IsLoading);
}

void FXTestManager::StartComponents() { std::ranges::for_each(Components(), &FXTestComponent::Startup); }

void FXTestManager::StopComponents() { std::ranges::for_each(Components(), &FXTestComponent::Shutdown); }

void FXTestManager::ReloadComponents() { std::ranges::for_each(Components(), &FXTestComponent::Reload); }

}  // namespace qd
