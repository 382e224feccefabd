#include "Game/Views/CommonView.h"
#include "Game/Controllers/GameController.h"
#include "Game/Data/ViewParams.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/ViewType.h"
#include "Game/Doors/Views.h"
#include "Game/Visual/SceneBackground.h"
#include "Game/Visual/ScenePass.h"
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Lib/Core/Profile/PerformanceManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"

namespace qd {

CommonView::CommonView(GameController& controller) : mController(&controller) {}

void CommonView::Init(Ref<Worker> viewSwitchWorker) {
    mViewSwitchWorker = std::move(viewSwitchWorker);
    mViewDataLoaded = MultiStageCallback::Create(TypeName(typeid(*this)) + ".ViewLoading", Call::Make<&CommonView::OnViewFinishedLoading>(this));
    mScene = New<SceneObject>("View");
    const Ref<SceneObject> camera = New<SceneObject>("GameCamera", mScene.Get());
    mGameCamera = &camera->Add<Camera>();
    mGameCamera->SetNearAndFar(-1000, 1000);
    mGameCamera->SetMain(true);
    camera->Add<InvertCamera>();                        // y grows downwards, as in all views
    mScrollCamera = &camera->Add<ScrollCamera>();
    mGamePass = &camera->Add<GfxRenderAction>();
    mGamePass->Name = "Game";
    mGamePass->SetCamera(mGameCamera.Get());
    Gfx::Inst().RegisterRenderAction(*mGamePass);
    FxManager::Inst().SetLensFlareCamera(mGameCamera.Get());
    FxManager::Inst().CameraShakeCallbackFunction.Set<&ScrollCamera::CameraShakeCallback>(mScrollCamera.Get());
    mScreenEffects = New<ScreenEffects>(*mGameCamera);
    mPostprocess = Postprocess::Create(*mGameCamera, mScreenEffects->Pass());
    mRootEntity = New<ViewRoot>();
    mRootEntity->Id = TypeName(typeid(*this));
    if (Entity* root = EntityManager::Inst().EntityRoot()) root->AddChild(mRootEntity);
    doors::Hud::ItemFinishedLoading(1);
}
void CommonView::Dispose() {
    if (IsDisposed()) return;
    Disposable::Dispose();
    if (const Ref<MultiStageCallback> stage = std::exchange(mViewDataLoaded, nullptr)) stage->DisposeWithoutCalling();
    mViewSwitchWorker = nullptr;
    if (mScrollCamera) mScrollCamera->Dispose();
    if (mRootEntity) mRootEntity->Unlink();
    SafeDispose(mRootEntity);
    SafeDispose(mBackground);
    if (mGamePass) {                                    // now, so that the next view can have layers of the same names
        FxManager::Inst().Reset();
        mGamePass->Reset();
        Gfx::Inst().DeRegisterRenderAction(*mGamePass);
    }
    SafeDispose(mPostprocess);
    SafeDispose(mScreenEffects);
    if (mScene) mScene->Destroy();
    OnViewDisposed.Raise();
}

// ---- Loading ----

Ref<MultiStageCallback> CommonView::LoadingStage(std::string_view name) { return mViewDataLoaded ? mViewDataLoaded->CreateChildCall(name) : nullptr; }
void CommonView::ControllerDataLoaded() {
    SafeDispose(mViewDataLoaded);
    if (!IsDisposed()) doors::Views::OnControllerDataLoaded.Raise();
}

void CommonView::Update(float dt) {
    PerformanceManager::Inst().Update(dt);
    UpdateViewSwitchWorker();
    if (mScrollCamera) mScrollCamera->OnUpdate(dt);
    UpdateParametricCurves();
    if (mPostprocess) mPostprocess->GfxUpdate();
    if (mBackground) mBackground->Update();
    if (!mWaitForVisualsToLoaded || !IsLoaded()) return;
    mWaitForVisualsToLoaded = false;
    doors::Hud::DisableLoadingScreen();
    OnReady.Raise();
}

void CommonView::UpdateViewSwitchWorker() {
    static constexpr std::string_view REPORT = "CommonView.UpdateViewSwitchWorker";
    const Ref<Worker> worker = mViewSwitchWorker;
    if (!worker) return;
    WorkResult result = WorkResult::Failed;
    try {
        result = worker->DoWork();
        if (result == WorkResult::Running) return;
        if (result == WorkResult::Completed) log.Info("Finished view switch");
        else {
            std::string info;
            worker->WorkerInfo(info);
            log.Error("Failed view switch: ", info);
            log.Remote("ERROR." + std::string(REPORT), "View switch failed. View: ", TypeName(typeid(*this)));
        }
    } catch (const std::exception& error) {
        log.Remote("CRITICAL." + std::string(REPORT), "Exception thrown while processing view switch: ", error.what());
    }
    if (mViewSwitchWorker == worker) mViewSwitchWorker = nullptr;
}
void CommonView::ShowBackground(std::string_view resourceName, float scrollSpeed) {
    SafeDispose(mBackground);
    mBackground = New<SceneBackground>(resourceName, *mScene, *mGameCamera, scrollSpeed);
}
bool CommonView::IsLoaded() const { return !mBackground || mBackground->IsLoaded(); }
void CommonView::ShowSceneObjects(bool show) {
    if (mScene) mScene->SetActive(show);
}

// ---- The camera ----

void CommonView::UpdateParametricCurves() {
    GfxParametricCurves& shown = Gfx::Inst().ParametricCurves;
    shown.Clear();
    const CommonViewParams* params = GetCommonViewParams();
    if (!params || !mScrollCamera) return;
    for (const auto& curve : params->ParametricCurves.Curves) shown.Set(curve.Name, curve.Curve.Evaluate(mScrollCamera->GetZoom()));
}

void CommonView::InitCameraPosition(SceneObject& camera) { camera.SetPosition({0, 0, camera.Position().z}); }
void CommonView::SetScrollPos(Vector2& position, SceneObject& camera) {
    position = clamp(position, mController->Bounds().Min(), mController->Bounds().Max());
    camera.SetPosition({position, camera.Position().z});
}
Vector2 CommonView::ScreenToGamePos(const Vector2& screen, const Camera& camera) const { return Vector2(camera.ScreenToWorld({screen, 0})); }

// ---- Sounds ----

static void PlayIn(std::initializer_list<ViewType> views, std::string_view bank) {
    if (std::ranges::find(views, doors::RootView::CurrentViewType()) != views.end()) AudioEngine::PlayBank(bank);
}
void CommonView::PlayProcessStartSound(std::string_view name) {
    static constexpr std::pair<std::string_view, std::string_view> BANKS[] = {{"build", "uimodulebuild"}, {"research", "uitechresearch"}, {"conship", "uishipbuild"},
        {"craft", "uishipbuild"}, {"upgrade", "uimoduleupgrade"}, {"concomp", "uimoduleupgrade"}, {"repairfleet", "uirepair"}};
    if (name == "repair") return PlayIn({ViewType::Base}, "uirepair");
    const auto* bank = std::ranges::find(BANKS, name, &std::pair<std::string_view, std::string_view>::first);
    if (bank != std::end(BANKS)) AudioEngine::PlayBank(bank->second);
}
void CommonView::PlayProcessCompleteSound(std::string_view name) {
    if (name == "repair") PlayIn({ViewType::Base}, "uirepaircomplete");
    if (name == "repairfleet") PlayIn({ViewType::Base, ViewType::Planet, ViewType::Sector}, "uirepaircomplete");
}

// ---- Input ----

void CommonView::SetSelectedEntity(Entity* entity) {
    const Ref<Entity> last = mSelectedEntity.Hold();
    if (last.Get() == entity) return;
    mSelectedEntity = entity;
    if (last) last->Deselect();
    if (entity) entity->Select();
}
void CommonView::Select(const ObjectController* object) { SetSelectedEntity(object ? GetEntityFromController(*object) : nullptr); }
bool CommonView::OnSystemAction(ACTION_TYPE action) { return action == ACTION_TYPE::GoBackDialog && GoBack(); }
bool CommonView::OnEmptySpaceAction(ACTION_TYPE action) {
    if (action == ACTION_TYPE::SelectFleetTab) return doors::Hud::SelectFleetTab(InputManager::Inst().LastNumKey());
    NOT_BUILT("RootView.OpenDeepSpaceUI");
    return doors::Hud::TriggerContextMenuFromKey(static_cast<int>(action));
}

// Closes what is open, then leaves the view.
bool CommonView::GoBack() {
    UIManager& dialogs = UIManager::Inst();
    const bool isTutorial = doors::RootView::TutorialState() == TutorialStateType::Active;
    const bool isAskedToQuit = dialogs.DialogPackageWithTagExistsAndVisible(doors::Popups::GetGenericPopupTag("quitgame"));
    NOT_BUILT("ScriptTriggerController.IsTriggerRunning: then it may be cancelled");
    if ((isAskedToQuit || !isTutorial) && dialogs.CloseCurrentVisibleFullscreenDialog()) return true;
    NOT_BUILT("ChatUIController.OnExpandClick");
    switch (isTutorial ? ViewType::Base : doors::RootView::CurrentViewType()) {
        case ViewType::Base: return doors::Session::SpawnQuitGamePopup(), true;
        case ViewType::Planet: case ViewType::Sector: return doors::Views::RequestBaseView(nullptr), true;
        default: NOT_BUILT("RootView.RequestPreviousView"); return false;
    }
}

}  // namespace qd
