#include "Game/Session/ViewSwitcher.h"
#include "Game/Audio/AudioStateMixer.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MapNames.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Session/PowerSaving.h"
#include "Game/UIControllers/System/LoadingScreen.h"
#include "Game/Utils/MetaUtils.h"
#include "Game/Views/Base/BaseView.h"
#include "Game/Views/Maps/PlanetView.h"
#include "Game/Views/Maps/SectorView.h"
#include "Game/Views/ViewSwitchWorker.h"
#include "Lib/Core/Process/DisposeDelayedManager.h"
#include "Lib/Core/Profile/PerformanceManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Script/ScriptManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Graphics/Window.h"
#include <malloc.h>

namespace qd {

constexpr float SWITCH_DELAY = 0.0333f, MAX_WAIT = 10;  // seconds
constexpr std::string_view BASE_TIMEOUT = "BaseSilent";

ViewSwitcher::ViewSwitcher() {
    doors::RootView::CurrentViewType.Set<&ViewSwitcher::CurrentViewType>(this);
    doors::RootView::IsInBase.Set<&ViewSwitcher::IsInBase>(this);
    doors::Views::RequestView.Set<&ViewSwitcher::RequestView>(this);
    doors::Views::RequestBaseView.Set<&ViewSwitcher::RequestBaseView>(this);
    doors::Views::RequestMetaView.Set<&ViewSwitcher::RequestMetaView>(this);
    doors::Views::CurrentMapId.Set<&ViewSwitcher::CurrentMapId>(this);
    doors::Views::ChangeViewPending.Set<&ViewSwitcher::ChangeViewPending>(this);
    ISceneView::Current.Set<&ViewSwitcher::CurrentView>(this);
    UIManager::ViewName.Set<&ViewSwitcher::ViewName>(this);
    UIManager::OnShowSceneObjects.Set<&ViewSwitcher::ShowSceneObjects>(this);
}

void ViewSwitcher::Dispose() {
    Disposable::Dispose();
    mNextRequest.reset();
    mTimedOut.reset();
    mCurrentRequest.reset();
    SafeDispose(mCurrentView);
    mTransition->Dispose();
}

void ViewSwitcher::DisposeView() {
    mNextRequest.reset();
    mTimedOut.reset();
    mCurrentRequest.reset();
    ShutDownCurrentView();
    mTransition->Drop();
    mCurrentViewType = ViewType::None;
}

// ---- Requests ----

// `worker` moves the camera when the new view opens. Returns false if it can't work in this kind of view.
static bool IsValidView(ViewType view, Worker* worker, std::string& problem) {
    if (worker)
        worker->ForAllWorkers([&](Worker& part) {
            if (const auto* made = dynamic_cast<const ViewSwitchWorker*>(&part); made && !made->IsValidView(view))
                problem = TypeName(typeid(part));
        });
    return problem.empty();
}

void ViewSwitcher::RequestView(ViewRequest request) {
    const ViewType view = request.Kind;
    if (std::string problem; !IsValidView(view, request.SwitchWorker.Get(), problem)) {
        log.Remote("ERROR.RootView.RequestView", "Invalid view '", view, "' for worker: ", problem);
        request.SwitchWorker = nullptr;
    }
    log.Info("RequestView: ", view);
    mTimedOut.reset();
    if (IsDisposed()) return log.Info("Ignoring request to change view as RootView is disposed");
    UIManager& dialogs = UIManager::Inst();
    // If the view of an earlier request hasn't opened yet, a new request for the same view replaces the earlier one.
    const auto takesPlaceOf = [&](std::optional<ViewRequest>& earlier) {
        if (!earlier || earlier->Kind != view || earlier->MapId != request.MapId) return false;
        if (!request.SwitchWorker) request.SwitchWorker = earlier->SwitchWorker;
        earlier = std::move(request);
        dialogs.CloseDialogWithTag("PlayerSettings");
        return true;
    };
    if (takesPlaceOf(mNextRequest)) return;
    if (takesPlaceOf(mCurrentRequest)) return mNextRequest.reset();
    if (view == ViewType::Base && !AskForBase()) return log.Error("Failed to view base");
    if (const Ref<BaseController> base = doors::RootView::Base(); base && view != ViewType::Base)
        base->SetReadyForBattleCompleteSplash(false);
    // If the player hasn't seen a toast yet, such as the result of the last battle, it stays open in the next view.
    const IToastDialog* toast = dialogs.CurrentToast();
    if (toast && toast->WasSeen()) dialogs.ClearCurrentToast();
    mNextRequest = std::move(request);
    mWaitsForServer = view == ViewType::Base;
    mWaited = 0;
    mDelay = SWITCH_DELAY;
    CoverChange(view);
}

bool ViewSwitcher::AskForBase() {
    const Ref<BaseController> base = doors::RootView::Base();
    const Ref<BaseGatewayConnection> comms = base ? base->BaseComms() : nullptr;
    if (!comms || !comms->Ready() || !comms->Connected()) return false;
    if (const Ref<FleetManager> fleets = doors::RootView::Fleets()) fleets->Camera().Stop();
    comms->ViewBase(!std::exchange(base->DataRequested, true));  // the whole base is only requested the first time
    return true;
}

void ViewSwitcher::RequestBaseView(Ref<Worker> viewSwitchWorker) {
    HUDNotificationManager::EndNotices("pveBattleReport");
    RequestView({.Kind = ViewType::Base, .SwitchWorker = std::move(viewSwitchWorker), .Make = [] {
                     return New<BaseView>(*doors::RootView::Base());
                 }});
}

// Connects to the map again, since a move of the player's base closes all maps.
static Ref<CommonView> MakeMetaView(int mapId) {
    const Ref<MetaConnectionHandle> map = doors::Maps::Connect(mapId, MetaConnectionType::Spectator);
    if (MetaUtils::IsSectorMap(mapId)) return New<SectorView>(map);
    return New<PlanetView>(
        map, doors::Maps::Connect(MetaUtils::GetSectorMap(mapId), MetaConnectionType::FleetExtended));
}

// `ShowOutcome` opens the message again if it was closed by a change of view.
static void ShowSectorClosed(std::string_view sector, std::string_view why) {
    doors::Popups::ShowOutcome({.Tag = "sectorClosed", .Title = std::string(sector), .Message = std::string(why)});
}

// If the sector of that map is gone or its gate is closed, shows a message and returns true. A player who has a fleet
// there can still open the sector.
static bool ShowIfSectorClosed(int mapId) {
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    if (!events || !MetaUtils::IsNonResidentialSector(mapId)) return false;
    const int sector = MetaUtils::GetSectorMap(mapId);
    const Ref<EventSector> known = events->Find(sector);
    const bool isLocked = known && known->Node().GetValueOrElse("lockState", -1) == 1 && !doors::Maps::Find(mapId);
    if (events->HasSector(sector) && !isLocked) return false;
    bool isUnknown = false;  // true if it isn't known when the sector opens
    const std::string opens = isLocked ? known->Node().Process("[/s.activity_closed]", isUnknown) : "";
    ShowSectorClosed(known ? known->Node().GetValueOrElse("shortName", "") : MapNames::Of(sector),
        "[/s.map_sector_closed]" + (isUnknown || opens.empty() ? "" : " " + opens + "."));
    return true;
}

void ViewSwitcher::RequestMetaView(int mapId, Ref<Worker> viewSwitchWorker) {
    if (mapId < 100) {
        log.Remote("ERROR.RequestMetaView", "Requested to connect to an invalid map id");
        return RequestBaseView(nullptr);
    }
    // a player who is in a battle must be able to leave it
    const bool isBattle = KindOf(mCurrentViewType).Display == DisplayMode::BATTLE;
    if (ShowIfSectorClosed(mapId)) return isBattle ? RequestBaseView(nullptr) : void();
    const ViewType kind = MetaUtils::IsSectorMap(mapId) ? ViewType::Sector : ViewType::Planet;
    // Connects before the view is created, so that the map's server can send its data in the meantime.
    if (const Ref<MetaConnectionHandle> early = doors::Maps::Connect(mapId, MetaConnectionType::Spectator)) {
        // the connection ends with the request, even if the view was never created
        const std::shared_ptr<void> held(nullptr, [early](void*) { early->Dispose(); });
        return RequestView(
            {.Kind = kind, .MapId = mapId, .SwitchWorker = std::move(viewSwitchWorker), .Make = [mapId, held] {
                 return MakeMetaView(mapId);
             }});
    }
    log.Error("There is no connection to map ", mapId);
    if (isBattle) RequestBaseView(nullptr);
}

void ViewSwitcher::ResponseOnBaseView() {
    if (mTimedOut && !mNextRequest) {  // the base's server has answered after the time limit
        mNextRequest = std::exchange(mTimedOut, std::nullopt);
        mWaitsForServer = true;
        UIManager::Inst().CloseDialogWithTag(doors::Popups::GetGenericPopupTag(BASE_TIMEOUT));
        CoverChange(ViewType::Base);
    }
    if (!mNextRequest || !std::exchange(mWaitsForServer, false)) return;
    log.Info("Response from server. Switching to Base View");
}

// Stops waiting for the base's server, and asks the player whether to try again. If the server answers while the
// question is open, the base is shown after all.
void ViewSwitcher::StopWaitingForBase() {
    log.Remote("ERROR.ViewSwitcher.BaseTimeout", "The base's server doesn't answer");
    mTimedOut = std::exchange(mNextRequest, std::nullopt);
    mTransition->Drop();
    doors::Hud::DisableLoadingScreen();
    doors::Popups::Add({.Tag = std::string(BASE_TIMEOUT),
        .Title = "[/s.base_silent_title]",
        .Message = "[/s.base_silent]",
        .Buttons = {{"[/s.retry]", "retry"}, popups::CANCEL},
        .Callback = PopupCall::Make<&ViewSwitcher::OnBaseTimeoutAnswer>(this)});
}

void ViewSwitcher::OnBaseTimeoutAnswer(std::string_view button) {
    const std::optional<ViewRequest> timedOut = std::exchange(mTimedOut, std::nullopt);
    if (button == "retry") RequestBaseView(timedOut ? timedOut->SwitchWorker : nullptr);
}

// ---- The switch ----

// The order of views from near to far: base, planet, sector. A change between them is shown as zooming in or out.
static int ZoomLevelOf(ViewType view) {
    static constexpr ViewType PLACES[] = {ViewType::Base, ViewType::Planet, ViewType::Sector};
    const auto* found = std::ranges::find(PLACES, view);
    return found == std::end(PLACES) ? -1 : static_cast<int>(found - PLACES);
}

// The position of the player's base or planet on the screen, as parts of the screen's width and height.
static Vector2 HomeOnScreen() {
    const IShownMap* map = doors::Maps::Shown();
    const auto seen = map ? ISceneView::Current()->OnScreen(map->HomePos()) : std::nullopt;
    return seen ? clamp(*seen / Vector2(Screen::Width(), Screen::Height()), Vector2(0), Vector2(1)) : Vector2(0.5f);
}

void ViewSwitcher::CoverChange(ViewType to) {
    // seconds; most changes of view take less time, so the picture of the loading screen isn't shown for them
    constexpr float WITHOUT_PICTURE = 1.5f;
    doors::Hud::EnableLoadingScreen(to);
    const int from = ZoomLevelOf(mCurrentViewType), goal = ZoomLevelOf(to);
    if (!mCurrentView || from < 0 || goal < 0) return mTransition->Drop();
    mTransition->Begin(goal < from ? ViewTransition::Way::DOWN : ViewTransition::Way::UP, HomeOnScreen());
    LoadingScreen::DelayPicture(WITHOUT_PICTURE);
}

void ViewSwitcher::Update(float dt) {
    if (const bool isFullscreen = IsFullscreen(); std::exchange(mLastFullscreenState, isFullscreen) != isFullscreen)
        doors::Views::OnFullscreenStateChanged.Raise(isFullscreen);
    if (mNextRequest && !mWaitsForServer && !mCurrentRequest && mDelay <= 0) {
        mCurrentRequest = std::exchange(mNextRequest, std::nullopt);
        mStep = Step::SHUT_DOWN;
        mChangeViewPending = true;
    } else mDelay -= dt;
    if (mNextRequest && mWaitsForServer && mCurrentView && !mCurrentRequest
        && (mWaited += std::min(dt, 1.f)) > MAX_WAIT)
        StopWaitingForBase();
    if (mCurrentRequest) ChangeView();
    if (const Ref<CommonView> view = mCurrentView) view->Update(dt);
    if (!doors::Hud::IsLoadingScreenActive()) {
        // If another view was requested during the last change of view, the screen is covered until that view is ready.
        if (mNextRequest) CoverChange(mNextRequest->Kind);
        else if (mCurrentView && !mCurrentRequest) mTransition->End(HomeOnScreen());
    }
    mTransition->Update(dt);
}

void ViewSwitcher::ChangeView() {
    switch (mStep) {
        case Step::SHUT_DOWN:
            mTransition->CloseOld();
            UIManager::Inst().LockView();
            ScriptManager::Inst().OnViewChangeInitiated(mCurrentRequest->Kind);
            ShutDownCurrentView();
            mCurrentViewType = mCurrentRequest->Kind;
            SetCurrentMapId(mCurrentRequest->MapId);
            doors::Views::OnViewTypeChanged.Raise(mCurrentViewType);
            DisposeDelayedManager::Inst().DisposeAllNow();
            mStep = Step::TIDY;
            break;
        case Step::TIDY:
            malloc_trim(0);
            mStep = Step::MAKE;
            break;
        case Step::MAKE: MakeView(*std::exchange(mCurrentRequest, std::nullopt)); break;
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
    Gfx::Inst().ClearMaterialsCache();
    Gfx::Inst().UnloadTextures();
}

void ViewSwitcher::MakeView(ViewRequest request) {
    log.Info("Loading view: ", request.Kind);
    Context::Root().SetItem("hud.currentView", EnumName(request.Kind));
    if (!request.Make) return;
    const ViewKind& kind = KindOf(request.Kind);
    const PowerSaving::Change powerSaving = PowerSaving::AdjustBatterySettings();
    PerformanceManager::Inst().ResetBuckets();
    mCurrentView = request.Make();  // set before `Init`, as objects that `Init` creates use the current view
    mCurrentView->Init(request.SwitchWorker ? std::move(request.SwitchWorker) : New<DefaultViewSwitchWorker>());
    if (!kind.Music.empty()) AudioStateMixer::Inst().SetCurrentView(kind.Music);
    doors::Hud::ItemFinishedLoading(1);
    if (kind.EndsChange) OnViewLoaded();
    PowerSaving::CreateBatterySettingsNotification(powerSaving);
    if (request.Kind != ViewType::Base) return;
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms())
        comms->CheckTriggeredOffer(std::exchange(sHasShownBase, true) ? 1 : 0);
}

void ViewSwitcher::OnViewLoaded() {
    UIManager::Inst().SetHUDVisible();
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms()) comms->RequestRecentAttackers();
    Context::Root().SetItem("currentView.view", EnumName(mCurrentViewType));
    mChangeViewPending = false;
    doors::Views::OnViewSwitchComplete.Raise(*mCurrentView);
}

// ---- Functions for other folders ----

bool ViewSwitcher::IsFullscreen() {
    const Window* window = Window::Current();
    return window && window->IsFullScreen();
}

bool ViewSwitcher::IsInBase() const {
    return doors::RootView::IsInitialBaseDataLoaded() && mCurrentViewType == ViewType::Base;
}

void ViewSwitcher::ShowSceneObjects(bool show) {
    if (mCurrentView) mCurrentView->ShowSceneObjects(show);
}

}  // namespace qd
