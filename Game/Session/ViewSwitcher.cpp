#include "Game/Session/ViewSwitcher.h"
#include "Game/Audio/AudioStateMixer.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Session/PowerSaving.h"
#include "Game/Views/BaseView.h"
#include "Game/Views/ViewSwitchWorker.h"
#include "Lib/Core/Process/DisposeDelayedManager.h"
#include "Lib/Core/Profile/PerformanceManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Graphics/Window.h"
#include <malloc.h>

namespace qd {

constexpr float SWITCH_DELAY = 0.0333f;                 // seconds

ViewSwitcher::ViewSwitcher() {
    doors::RootView::CurrentViewType.Set<&ViewSwitcher::CurrentViewType>(this);
    doors::RootView::IsInBase.Set<&ViewSwitcher::IsInBase>(this);
    doors::Views::RequestBaseView.Set<&ViewSwitcher::RequestBaseView>(this);
    doors::Views::RequestMetaView.Set<&ViewSwitcher::RequestMetaView>(this);
    doors::Views::CurrentMapId.Set<&ViewSwitcher::CurrentMapId>(this);
    doors::Views::ChangeViewPending.Set<&ViewSwitcher::ChangeViewPending>(this);
    ICommonView::Current.Set<&ViewSwitcher::CurrentView>(this);
    UIManager::ViewName.Set<&ViewSwitcher::ViewName>(this);
    UIManager::OnShowSceneObjects.Set<&ViewSwitcher::ShowSceneObjects>(this);
}
void ViewSwitcher::Dispose() {
    Disposable::Dispose();
    mWaiting.reset();
    mSwitches.clear();
    mPendingBaseViewWorker = nullptr;
    mCallInBase = nullptr;
    SafeDispose(mCurrentView);
}
void ViewSwitcher::DisposeView() {
    mWaiting.reset();
    mSwitches.clear();
    mStep = Step::SHUT_DOWN;
    ShutDownCurrentView();
    mCurrentViewType = mRequestedViewType = ViewType::None;
}

// ---- Requests ----

// One that is meant for another view could wait for that for ever.
static bool IsValidView(ViewType view, Worker* worker, std::string& problem) {
    if (worker)
        worker->ForAllWorkers([&](Worker& part) {
            if (const auto* made = dynamic_cast<const ViewSwitchWorker*>(&part); made && !made->IsValidView(view)) problem = TypeName(typeid(part));
        });
    return problem.empty();
}

void ViewSwitcher::RequestView(ViewType view, Ref<Worker> viewSwitchWorker) {
    if (std::string problem; !IsValidView(view, viewSwitchWorker.Get(), problem)) {
        log.Remote("ERROR.RootView.RequestView", "Invalid view '", view, "' for worker: ", problem);
        viewSwitchWorker = nullptr;
    }
    log.Info("RequestView: ", view);
    if (IsDisposed()) return log.Info("Ignoring request to change view as RootView is disposed");
    if (view != ViewType::Base && view != ViewType::None) return NOT_BUILT("PlanetView, SectorView, CombatView: the base stays. Game/Visual has what they draw: see its README", view);
    UIManager& dialogs = UIManager::Inst();
    if (view == mRequestedViewType) return dialogs.CloseDialogWithTag("PlayerSettings");
    if (const Ref<BaseController> base = doors::RootView::Base(); base && view != ViewType::Base) base->SetReadyForBattleCompleteSplash(false);
    dialogs.ClearCurrentToast();
    mRequestedViewType = view;
    if (view == ViewType::Base) RequestBase(std::move(viewSwitchWorker));
    else SetCurrentView(view, std::move(viewSwitchWorker));
}
void ViewSwitcher::RequestBase(Ref<Worker> viewSwitchWorker) {
    const Ref<BaseController> base = doors::RootView::Base();
    const Ref<BaseGatewayConnection> comms = base ? base->BaseComms() : nullptr;
    if (!comms || !comms->Ready() || !comms->Connected()) return log.Error("Failed to view base");
    NOT_BUILT("FleetManager.FollowFleet", nullptr);
    mWaiting.reset();
    mPendingBaseViewWorker = std::move(viewSwitchWorker);
    comms->ViewBase(!std::exchange(base->DataRequested, true));         // all of it the first time only
}
void ViewSwitcher::RequestBaseView(Ref<Worker> viewSwitchWorker) {
    if (HUDNotificationManager* notices = HUDNotificationManager::Current()) notices->RemoveAllNotificationsByType("pveBattleReport");
    RequestView(ViewType::Base, viewSwitchWorker ? std::move(viewSwitchWorker) : New<DefaultBaseViewSwitchWorker>());
}
void ViewSwitcher::RequestMetaView(int mapId, Ref<Worker> viewSwitchWorker) {
    if (mapId < 100) {
        log.Remote("ERROR.RequestMetaView", "Requested to connect to an invalid map id");
        return RequestBaseView(nullptr);
    }
    NOT_BUILT("PlanetView, SectorView", mapId, viewSwitchWorker);
}
void ViewSwitcher::CallInBase(Ref<Call> call) { mCallInBase = std::move(call); }
void ViewSwitcher::ResponseOnBaseView() {
    if (mRequestedViewType != ViewType::Base) return;
    log.Info("Response from server. Switching to Base View");
    SetCurrentView(ViewType::Base, std::exchange(mPendingBaseViewWorker, nullptr));
}
void ViewSwitcher::SetCurrentView(ViewType view, Ref<Worker> viewSwitchWorker) {
    mChangeViewPending = true;
    doors::Hud::EnableLoadingScreen(view);
    mPendingBaseViewWorker = nullptr;
    mWaiting = Switch{view, std::move(viewSwitchWorker), SWITCH_DELAY};
}

// ---- The switch ----

void ViewSwitcher::Update(float dt) {
    if (const bool isFullscreen = IsFullscreen(); std::exchange(mLastFullscreenState, isFullscreen) != isFullscreen) doors::Views::OnFullscreenStateChanged.Raise(isFullscreen);
    if (mWaiting && mWaiting->Delay <= 0) {
        mSwitches.push_back(*std::exchange(mWaiting, std::nullopt));
    } else if (mWaiting) mWaiting->Delay -= dt;
    if (!mSwitches.empty()) ChangeView();
    if (const Ref<CommonView> view = mCurrentView) view->Update(dt);
    if (mCallInBase && IsInBase() && !mChangeViewPending && !doors::Hud::IsLoadingScreenActive()) std::exchange(mCallInBase, nullptr)->Process();
}

void ViewSwitcher::ChangeView() {
    switch (mStep) {
        case Step::SHUT_DOWN:
            UIManager::Inst().LockView();
            ShutDownCurrentView();
            mRequestedViewType = ViewType::None;
            mCurrentViewType = mSwitches.front().View;
            SetCurrentMapId(NO_MAP);
            DisposeDelayedManager::Inst().DisposeAllNow();
            mStep = Step::TIDY;
            break;
        case Step::TIDY:
            malloc_trim(0);
            mStep = Step::MAKE;
            break;
        case Step::MAKE:
            Switch change = std::move(mSwitches.front());
            mSwitches.pop_front();
            mStep = Step::SHUT_DOWN;
            MakeView(change);
            break;
    }
}

void ViewSwitcher::SetCurrentMapId(int mapId) {
    if (std::exchange(mCurrentMapId, mapId) != mapId) doors::Views::OnMapIdChanged.Raise();
}
void ViewSwitcher::ShutDownCurrentView() {
    log.Info("ShutdownCurrentView: ", mCurrentViewType);
    if (!mCurrentView) return;
    PerformanceManager::Inst().ReportBuckets(EnumName(mCurrentViewType));
    SafeDispose(mCurrentView);
    NOT_BUILT("RootView.DisposeBattleComms, BattleReplayStream.Dispose: unless another battle follows");
    Gfx::Inst().ClearMaterialsCache();
    Gfx::Inst().UnloadTextures();
}

void ViewSwitcher::MakeView(Switch& change) {
    log.Info("Loading view: ", change.View);
    Context::Root().SetItem("hud.currentView", EnumName(change.View));
    if (change.View != ViewType::Base) return;
    const PowerSaving::Change powerSaving = PowerSaving::AdjustBatterySettings();
    PerformanceManager::Inst().ResetBuckets();
    mCurrentView = New<BaseView>(*doors::RootView::Base());
    mCurrentView->Init(std::move(change.SwitchWorker));
    AudioStateMixer::Inst().SetCurrentView("base");
    NOT_BUILT("RootView.SetHUDInCombatMode");
    doors::Hud::ItemFinishedLoading(1);
    OnViewLoaded();
    PowerSaving::CreateBatterySettingsNotification(powerSaving);
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms()) comms->CheckTriggeredOffer(std::exchange(sHasShownBase, true) ? 1 : 0);
}

// The same for base, planet and sector.
void ViewSwitcher::OnViewLoaded() {
    UIManager::Inst().SetHUDVisible();
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms()) comms->RequestRecentAttackers();
    Context::Root().SetItem("currentView.view", EnumName(mCurrentViewType));
    mChangeViewPending = false;
    if (HUDNotificationManager* notices = HUDNotificationManager::Current()) notices->SetGameMode(mCurrentViewType);
    doors::Views::OnViewSwitchComplete.Raise(*mCurrentView);
}

// ---- What others ask ----

bool ViewSwitcher::IsFullscreen() {
    const Window* window = Window::Current();
    return window && window->IsFullScreen();
}
bool ViewSwitcher::IsInBase() const { return doors::RootView::IsInitialBaseDataLoaded() && mCurrentViewType == ViewType::Base; }
void ViewSwitcher::ShowSceneObjects(bool show) {
    if (mCurrentView) mCurrentView->ShowSceneObjects(show);
}

}  // namespace qd
