#include "Game/Session/ViewSwitcher.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/Hud.h"
#include "Game/Session/RootView.h"
#include "Game/Views/BaseView.h"
#include "Lib/Core/Process/DisposeDelayedManager.h"
#include "Lib/Core/Profile/PerformanceManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include <malloc.h>

namespace qd {

constexpr float SWITCH_DELAY = 0.0333f;                 // seconds

void ViewSwitcher::Dispose() {
    Disposable::Dispose();
    mWaiting.reset();
    mSwitches.clear();
    mPendingBaseViewWorker = nullptr;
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

void ViewSwitcher::RequestView(ViewType view, Ref<Worker> viewSwitchWorker) {
    log.Info("RequestView: ", view);
    if (IsDisposed()) return log.Info("Ignoring request to change view as RootView is disposed");
    if (view != ViewType::Base && view != ViewType::None) return NOT_BUILT("PlanetView, SectorView, CombatView: the base stays", view);
    UIManager& dialogs = UIManager::Inst();
    if (view == mRequestedViewType) return dialogs.CloseDialogWithTag("PlayerSettings");
    dialogs.ClearCurrentToast();
    mRequestedViewType = view;
    if (view == ViewType::Base) RequestBase(std::move(viewSwitchWorker));
    else SetCurrentView(view, std::move(viewSwitchWorker));
}
void ViewSwitcher::RequestBase(Ref<Worker> viewSwitchWorker) {
    const Ref<BaseController> base = mRootView.Base();
    BaseGatewayConnection* comms = base ? base->BaseComms() : nullptr;
    if (!comms || !comms->Ready() || !comms->Connected()) return log.Error("Failed to view base");
    mWaiting.reset();
    mPendingBaseViewWorker = std::move(viewSwitchWorker);
    comms->ViewBase(!std::exchange(base->DataRequested, true));         // all of it the first time only
}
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
    if (mWaiting && mWaiting->Delay <= 0) {
        mSwitches.push_back(*std::exchange(mWaiting, std::nullopt));
    } else if (mWaiting) mWaiting->Delay -= dt;
    if (!mSwitches.empty()) ChangeView();
    if (const Ref<CommonView> view = mCurrentView) view->Update(dt);
}

void ViewSwitcher::ChangeView() {
    switch (mStep) {
        case Step::SHUT_DOWN:
            UIManager::Inst().LockView();
            ShutDownCurrentView();
            mRequestedViewType = ViewType::None;
            mCurrentViewType = mSwitches.front().View;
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

void ViewSwitcher::ShutDownCurrentView() {
    log.Info("ShutdownCurrentView: ", mCurrentViewType);
    if (!mCurrentView) return;
    PerformanceManager::Inst().ReportBuckets(EnumName(mCurrentViewType));
    SafeDispose(mCurrentView);
    Gfx::Inst().ClearMaterialsCache();
    Gfx::Inst().UnloadTextures();
}

void ViewSwitcher::MakeView(Switch& change) {
    log.Info("Loading view: ", change.View);
    Context::Root().SetItem("hud.currentView", EnumName(change.View));
    if (change.View != ViewType::Base) return;
    PerformanceManager::Inst().ResetBuckets();
    mCurrentView = New<BaseView>(*mRootView.Base());
    mCurrentView->OnControllerDataLoaded.Add<&RootView::ProcessPendingFeedCalls>(&mRootView);
    mCurrentView->Init(std::move(change.SwitchWorker));
    NOT_BUILT("AudioStateMixer.CurrentView, RootView.SetHUDInCombatMode");
    doors::Hud::ItemFinishedLoading(1);
    OnViewLoaded();
    if (BaseGatewayConnection* comms = mRootView.Base()->BaseComms()) comms->CheckTriggeredOffer(std::exchange(sHasShownBase, true) ? 1 : 0);
}

// The same for base, planet and sector.
void ViewSwitcher::OnViewLoaded() {
    UIManager::Inst().SetHUDVisible();
    if (BaseGatewayConnection* comms = mRootView.Base()->BaseComms()) comms->RequestRecentAttackers();
    Context::Root().SetItem("currentView.view", EnumName(mCurrentViewType));
    mChangeViewPending = false;
    NOT_BUILT("RootView.DisplayMysteryBoxPopups, RootView.RequestWhatsNew, a repair that the base offers");
    OnViewSwitchComplete.Raise(*mCurrentView);
}

}  // namespace qd
