#include "Game/Views/CommonView.h"
#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/GameController.h"
#include "Game/Data/ViewParams.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/MapDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/Visual/SceneBackground.h"
#include "Game/Visual/ScenePass.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Lib/Core/Profile/PerformanceManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Entity/Visual.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Widgets/MisclickGuard.h"

namespace qd {

CommonView::CommonView(GameController& controller) : mController(&controller) {}

void CommonView::Init(Ref<Worker> viewSwitchWorker) {
    mViewSwitchWorker = std::move(viewSwitchWorker);
    mViewDataLoaded = MultiStageCallback::Create(
        TypeName(typeid(*this)) + ".ViewLoading", Call::Make<&CommonView::OnViewFinishedLoading>(this));
    mScene = New<SceneObject>("View");
    mCameras = MakeCameras();
    Camera& camera = GameCamera();
    camera.SetMain(true);
    mScrollCamera = &camera.Object().Add<ScrollCamera>();
    if (mCameras.Depth.Get() != &camera) {
        mCameras.Depth->SetDepth(camera.Depth() - 0.5f);
        mDepthPass = &AddPass("Depth", *mCameras.Depth);
        mCameras.Depth->SetLayers({0});  // `CreateLayers` adds the layers that this camera draws
        camera.SetClearing(Clearing::DEPTH);
    }
    mGamePass = &AddPass("Game", camera);
    FxManager::Inst().SetLensFlareCamera(&camera);
    FxManager::Inst().CameraShakeCallbackFunction.Set<&ScrollCamera::CameraShakeCallback>(mScrollCamera.Get());
    mUIEffectsPass = New<UIEffectsPass>(camera);
    mPostprocess = Postprocess::Create(camera, mUIEffectsPass->Pass());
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
    mSubsystems.Dispose();
    if (mRootEntity) mRootEntity->Unlink();
    SafeDispose(mRootEntity);
    SafeDispose(mBackground);
    if (mGamePass) FxManager::Inst().Reset();
    EndPass(mGamePass);
    EndPass(mDepthPass);
    SafeDispose(mPostprocess);
    SafeDispose(mUIEffectsPass);
    if (mScene) mScene->Destroy();
}

// ---- Cameras and layers ----

Camera& CommonView::AddCamera(std::string_view name) {
    const Ref<SceneObject> object = New<SceneObject>(name, mScene.Get());
    Camera& camera = object->Add<Camera>();
    camera.SetMirrored(true);
    return camera;
}

Cameras CommonView::MakeCameras() {
    Camera& flat = AddCamera("GameCamera");
    flat.SetNearAndFar(-1000, 1000);
    return {&flat, &flat, &flat};
}

void CommonView::LookDown(Camera& camera, const Vector2& place, float tilt, float distance) {
    SceneObject& object = camera.Object();
    object.SetRotation(FromEuler({tilt, 0, 0}));
    object.SetPosition(Vector3(place, 0) - object.Forward() * distance);
}

GfxRenderAction& CommonView::AddPass(std::string_view name, Camera& camera) {
    auto& pass = camera.Object().Add<GfxRenderAction>();
    pass.Name = name;
    pass.SetCamera(&camera);
    Gfx::Inst().RegisterRenderAction(pass);
    return pass;
}

// The layers are removed at once, so that the next view can have layers of the same names.
void CommonView::EndPass(WeakRef<GfxRenderAction>& pass) {
    if (!pass) return;
    pass->Reset();
    Gfx::Inst().DeRegisterRenderAction(*pass);
}

static void HideFrom(Camera& camera, uint32_t layers) { camera.SetLayers({camera.Layers().Bits & ~layers}); }

void CommonView::CreateLayers(std::span<const ViewLayer> layers) {
    static constexpr ViewLayer IN_FRONT[] = {{"overlay", ViewLayer::FLEET}, {"overlay1", ViewLayer::FLEET}};
    const GfxQualitySettings& quality = GfxQualitySettings::Inst();
    const int refresh[] = {1, quality.ViewportRefreshHigh, quality.ViewportRefreshLow};
    const Ref<Material> sorted = Gfx::Inst().GetMaterialTemplate("MaterialTemplates/TexturedColorSpriteTint")->Clone();
    const auto create = [&](const ViewLayer& layer) {
        const bool isSorted = layer.Sorts == ViewLayer::BY_DEPTH,
                   isDeep = layer.SeenBy == ViewLayer::DEPTH && mDepthPass;
        GfxRenderAction& pass = isDeep ? *mDepthPass : *mGamePass;
        GfxViewport& made = pass.CreateViewport({.Name = layer.Name,
            .CullingLayer = layer.CullingLayer,
            .DepthNear = layer.Near,
            .DepthFar = layer.Far,
            .SpriteMaterial = isSorted ? sorted : nullptr,
            .RefreshFrequency = refresh[layer.IsRenewed]});
        made.AutoSort = isSorted;
        if (!isDeep) return;
        mCameras.Depth->SetLayers({mCameras.Depth->Layers().Bits | 1u << layer.CullingLayer});
        HideFrom(GameCamera(), 1u << layer.CullingLayer);
    };
    std::ranges::for_each(layers, create);
    std::ranges::for_each(IN_FRONT, create);
}

Layer& CommonView::AddEntityLayer(const Ref<Layer>& layer) {
    layer->SetCamera(&GameCamera());
    mRootEntity->AddChild(layer);
    return *layer;
}

SceneBackground& CommonView::ShowBackground(std::string_view resourceName, float scrollSpeed) {
    SafeDispose(mBackground);
    mBackground = New<SceneBackground>(resourceName, *mScene, *mCameras.Depth, scrollSpeed);
    HideFrom(GameCamera(), 1u << SceneBackground::CULLING_LAYER | 1u << SceneBackground::PLANET_LAYER);
    return *mBackground;
}

// ---- Loading ----

Ref<MultiStageCallback> CommonView::LoadingStage(std::string_view name) {
    return mViewDataLoaded ? mViewDataLoaded->CreateChildCall(name) : nullptr;
}

void CommonView::ControllerDataLoaded() {
    SafeDispose(mViewDataLoaded);
    if (!IsDisposed()) doors::Views::OnControllerDataLoaded.Raise();
}

void CommonView::Update(float dt) {
    PerformanceManager::Inst().Update(dt);
    UpdateViewSwitchWorker();
    if (mScrollCamera) mScrollCamera->OnUpdate(dt);
    ZoomCameras();
    UpdateParametricCurves();
    if (mPostprocess) mPostprocess->GfxUpdate();
    if (mDepthPass) mCameras.Depth->SetTarget(GameCamera().Target());
    if (mBackground) mBackground->Update();
    mSubsystems.Update(dt);
    if (!mWaitForVisualsToLoaded || !IsLoaded()) return;
    mWaitForVisualsToLoaded = false;
    doors::Hud::DisableLoadingScreen();
    OnReady.Raise();
    doors::Views::OnReady.Raise();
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

static bool HasLoaded(const Entity& entity) {
    if (entity.IsDisposed()) return true;
    if (const auto* visual = dynamic_cast<const Visual*>(&entity))
        return !visual->GetVisualParams() || visual->HasDisplay();
    return std::ranges::all_of(entity.Children(), [](const Ref<Entity>& child) { return HasLoaded(*child); });
}

bool CommonView::IsLoaded() const { return HasLoaded(*mRootEntity) && (!mBackground || mBackground->IsLoaded()); }

void CommonView::ShowSceneObjects(bool show) {
    if (mScene) mScene->SetActive(show);
}

// ---- The camera ----

void CommonView::UpdateParametricCurves() {
    GfxParametricCurves& shown = Gfx::Inst().ParametricCurves;
    shown.Clear();
    const CommonViewParams* params = GetCommonViewParams();
    if (!params || !mScrollCamera) return;
    for (const auto& curve : params->ParametricCurves.Curves)
        shown.Set(curve.Name, curve.Curve.Evaluate(mScrollCamera->GetZoom()));
}

void CommonView::ZoomCameras() {
    GameCamera().SetSize(mCameras.Scrolls->Size());  // entities and the ground below them have the same scale
    PlaceCameras();
}

void CommonView::InitCameraPosition(SceneObject& camera) { camera.SetPosition({0, 0, camera.Position().z}); }

void CommonView::SetScrollPos(Vector2& position, SceneObject& /*camera*/) {
    position = clamp(position, mController->Bounds().Min(), mController->Bounds().Max());
    SceneObject& flat = GameCamera().Object();
    flat.SetPosition({position, flat.Position().z});
    ZoomCameras();
}

Vector2 CommonView::ScreenToGamePos(const Vector2& screen, const Camera& camera) const {
    return Vector2(mCameras.Scrolls->IsOrthographic() ? camera.ScreenToWorld({screen, 0}) : FromDisplayPos3(screen));
}

Vector2 CommonView::ToDisplayPos(const Vector2& game) const {
    if (mCameras.Scrolls->IsOrthographic()) return game;
    const Vector3 seen = mCameras.Scrolls->WorldToScreen({game, 0});
    // the position of a point behind the camera is mirrored
    const Vector2 screen = seen.z < 0 ? -Vector2(seen) : Vector2(seen);
    return Vector2(GameCamera().ScreenToWorld({screen, 0}));
}

Vector3 CommonView::FromDisplayPos3(const Vector2& screen) const {
    constexpr Plane GAME{{0, 0, 1}};
    const Ray ray = mCameras.Scrolls->ScreenRay(screen);
    float distance = 0;
    (void)GAME.Hit(ray, distance);  // also finds a position for a ray that points above the horizon
    return ray.At(distance);
}

// ---- Input ----

void CommonView::SetSelectedEntity(Entity* entity) {
    const Ref<Entity> last = mSelectedEntity.Hold();
    if (last.Get() == entity) return;
    mSelectedEntity = entity;
    if (last) last->Deselect();
    if (entity) entity->Select();
}

void CommonView::Select(const ObjectController* object) {
    SetSelectedEntity(object ? GetEntityFromController(*object) : nullptr);
}

bool CommonView::OnSystemAction(ACTION_TYPE action) { return action == ACTION_TYPE::GoBackDialog && GoBack(); }

bool CommonView::OnEmptySpaceAction(ACTION_TYPE action) {
    if (doors::Hud::AreShortcutKeysOff()) return false;
    if (action == ACTION_TYPE::SelectFleetTab) return doors::Hud::SelectFleetTab(InputManager::Inst().LastNumKey());
    const bool isAtHome = KindOf(doors::RootView::CurrentViewType()).Display == DisplayMode::HOME
        && !UIManager::Inst().IsFullScreenDialogOpen();
    if (action == ACTION_TYPE::OpenDeepSpaceUI && isAtHome) {
        if (doors::RootView::FeatureState(GameFeatureController::FLAG_DEEP_SPACE_UI)) OpenDialog<StarChartInitData>();
        return true;
    }
    return doors::Hud::TriggerContextMenuFromKey(static_cast<int>(action));
}

// Closes the open dialog, menu or notice, such as a battle's result; if there is none, leaves the view.
bool CommonView::GoBack() {
    UIManager& dialogs = UIManager::Inst();
    if (doors::Hud::IsContextMenuOpen() && dialogs.GetCurrentVisibleFullscreenDialogTag().empty()
        && !doors::Hud::IsLoadingScreenActive())
        return doors::Hud::SelectObject(nullptr), true;
    const bool isTutorial = doors::RootView::TutorialState() == TutorialStateType::Active;
    const bool isAskedToQuit = dialogs.DialogPackageWithTagExistsAndVisible(
        doors::Popups::GetGenericPopupTag("quitgame"));
    if (const auto triggers = ScriptTriggerController::Current(); triggers && triggers->IsTriggerRunning()
        && dialogs.GetCurrentVisibleFullscreenDialogTag().empty()
        && Context::Root().GetValueOrElse("dialog.tut.isHere", 1) == 1) {
        const PopupMessage question{.Tag = std::string(ScriptTriggerController::SKIP_QUESTION),
            .Title = "[/s.dialog_tutSkip_title]",
            .Message = "[/s.dialog_tutSkip_message]",
            .Buttons = {{"[/s.dialog_tutSkip_stay]", "no"}, {"[/s.dialog_tutSkip_skip]", "yes"}},
            .ForceInteractableInTutorial = true};
        if (doors::Popups::Ask(
                question, Call::Make<&ScriptTriggerController::Cancel>(triggers.Get(), triggers->ActiveTrigger())))
            return true;
    }
    if ((isAskedToQuit || !isTutorial) && dialogs.CloseCurrentVisibleFullscreenDialog()) return true;
    if (doors::Chat::IsOpen()) return doors::Chat::Close(), true;
    // While a view opens, the Back key does nothing, since a player who presses it twice by mistake would leave the new
    // view.
    if (doors::Hud::IsLoadingScreenActive()) return true;
    if (IToastDialog* notice = dialogs.CurrentToast(); notice && notice->WasSeen())
        return MisclickGuard::NoteClosed(), notice->Close(), true;
    return isTutorial ? doors::Session::SpawnQuitGamePopup(), true : LeaveView();
}

// Called for the Back key. While the base is attacked, the key is ignored just after a dialog has closed, since the
// player probably meant to close that dialog.
bool CommonView::LeaveView() {
    if (!doors::RootView::BaseInCombat() || !MisclickGuard::HasJustClosed()) doors::Views::GoHome();
    return true;
}

// ---- Sounds ----

void CommonView::PlayProcessStartSound(std::string_view work) const {
    static constexpr std::pair<std::string_view, std::string_view> BANKS[] = {{"build", "uimodulebuild"},
        {"research", "uitechresearch"}, {"conship", "uishipbuild"}, {"craft", "uishipbuild"},
        {"upgrade", "uimoduleupgrade"}, {"concomp", "uimoduleupgrade"}, {"repairfleet", "uirepair"},
        {"repair", "uirepair"}};
    const auto* bank = std::ranges::find(BANKS, work, &std::pair<std::string_view, std::string_view>::first);
    if (bank != std::end(BANKS)) AudioEngine::PlayBank(bank->second);
}

}  // namespace qd
