#include "Game/Session/RootView.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Social/PlayerInfoQueryManager.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/Views.h"
#include "Game/Session/LineRouter.h"
#include "Game/Session/PlayerMaps.h"
#include "Game/Session/TimeoutLocks.h"
#include "Game/Session/ViewSwitcher.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

RootView::RootView(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState)
    : mBaseComms(std::move(baseComms)), mGameState(std::move(gameState)), mBaseController(New<BaseController>(mBaseComms, mGameState)), mViews(New<ViewSwitcher>(*this)),
      mLines(New<LineRouter>(*this)), mMaps(New<PlayerMaps>()), mTimeoutLocks(New<TimeoutLocks>()),
      mPlayerInfoQueryManager(New<PlayerInfoQueryManager>(*mBaseComms)) {
    mBaseController->OnInitialDataLoaded.Add<&RootView::OnInitialBaseDataLoaded>(this);
    OpenDoors();
}
RootView::~RootView() = default;

void RootView::OpenDoors() {
    constexpr int (GameState::*INSTANT_COST)(float, float) = &GameState::CalculateInstantCost;
    doors::RootView::CalculateInstantCost.Set<INSTANT_COST>(mGameState.Get());
    doors::RootView::FreeTimeSeconds.Set<&GameState::FreeTimeSeconds>(mGameState.Get());
    doors::RootView::HomePlanetId.Set<&PlayerMaps::HomePlanet>(mMaps.Get());
    doors::RootView::FeatureState.Set<&RootView::FeatureState>(this);
    doors::RootView::IsInitialBaseDataLoaded.Set<&RootView::IsInitialBaseDataLoaded>(this);
    doors::RootView::IsInBase.Set<&RootView::IsInBase>(this);
    doors::RootView::CurrentViewType.Set<&ViewSwitcher::CurrentViewType>(mViews.Get());
    doors::RootView::TutorialState.Set<&RootView::TutorialState>(this);
    doors::Views::RequestBaseView.Set<&RootView::RequestBaseView>(this);
    doors::Views::RequestMetaView.Set<&RootView::RequestMetaView>(this);
    doors::Session::CreateTimeoutLock.Set<&TimeoutLocks::Create>(mTimeoutLocks.Get());
    doors::Session::IsTimeoutLocked.Set<&TimeoutLocks::IsLocked>(mTimeoutLocks.Get());
    ClientSettingsManager::IsFeatureEnabled.Set<&RootView::IsFeatureEnabled>(this);
    GameFeatureController::SetCostDiscountEnabled.Set<&GameState::SetCostDiscountEnabled>(mGameState.Get());
    ProgressProcess::IsTutorialActive.Set<&RootView::IsTutorialActive>(this);
    UIManager::ViewName.Set<&RootView::ViewName>(this);
    UIManager::OnShowSceneObjects.Set<&RootView::ShowSceneObjects>(this);
}

void RootView::Dispose() {
    if (IsDisposed()) return;
    Disposable::Dispose();                              // first: what is asked for meanwhile is ignored
    SafeDispose(mBaseController);
    for (Disposable* job : std::initializer_list<Disposable*>{mLines.Get(), mViews.Get(), mMaps.Get(), mTimeoutLocks.Get()}) job->Dispose();
}

void RootView::Update(float dt) {
    if (IsDisposed()) return;
    mBaseController->Update(dt);
    mViews->Update(dt);
}
void RootView::DisposeView() { mViews->DisposeView(); }

void RootView::DispatchBase(Tokens line) {
    if (!IsDisposed()) mLines->Dispatch(line);
}
void RootView::OnBasePropertySet(std::string_view id, std::string_view name, const Value& value, bool isInstanceProperty) {
    if (!IsDisposed()) mBaseController->OnBasePropertySet(id, name, value, isInstanceProperty);
}

void RootView::DispatchBProxy(std::string_view text) {
    std::string_view parts[3];                          // the rest may hold blanks
    for (std::string_view& part : parts) {
        const size_t blank = text.find(' ');
        if (blank == text.npos) return;
        part = text.substr(0, blank);
        text.remove_prefix(blank + 1);
    }
    if (parts[1] == "rsp" && parts[2] == "player") mPlayerInfoQueryManager->OnPlayerInfoResponse(parts[0], text);
    else NOT_BUILT("MetaView.DispatchBProxy");
}

void RootView::SetBaseInCombat(bool isInCombat) {
    mBaseInCombat = isInCombat;
    Context::Root().SetItem("dialog.baseInCombat", isInCombat ? 1 : 0);
    log.Info("BASECOMBAT: mBaseInCombat:", isInCombat);
    OnBaseCombatStateChanged.Raise(isInCombat);
}

// ---- The first base ----

void RootView::OnGameStateReady() {
    StringUtil::ProcessLocalisedTimeValues();
    NOT_BUILT("RootView.IVRA_NAME");
}
void RootView::OnDataReady() {
    mBaseController->OnDataReady();
    mBaseController->RefreshInstancesContext();
    NOT_BUILT("RootView.SendFrameworkPlayerSettingsRequest; the scopes of messages, the alliance and friends");
    mIsDataReady = true;
    RequestFirstBaseView();
}
void RootView::SetTutorialState(TutorialStateType state) {
    log.Info("ResponseOnIsTutorial. isTutorial: ", state == TutorialStateType::Active);
    mTutorialState = state;
    Context::Root().SetItem("dialog.tutorialState", EnumName(state));
    NOT_BUILT("the avatar's upload after a tutorial; announcements and offers that wait for its end");
    RequestFirstBaseView();
}
void RootView::RequestFirstBaseView() {                 // by whichever comes second
    if (!mIsDataReady || mTutorialState == TutorialStateType::Unknown || std::exchange(mHasRequestedBase, true)) return;
    RequestBaseView();
}

void RootView::OnInitialBaseDataLoaded(bool isFullData) {
    NOT_BUILT("the dialogs that are always there: ChatHUD, FleetTabs, MainHUD, NotificationHUD, ContextMenu");
    if (!isFullData) return;
    if (!mLines->InitialPersistentEventsReceived()) mBaseComms->RequestFeedEvents();
    OnFullBaseDataLoaded.Raise();
}

// ---- Views ----

void RootView::RequestBaseViewWith(Ref<Worker> viewSwitchWorker) { mViews->RequestView(ViewType::Base, std::move(viewSwitchWorker)); }
void RootView::RequestMetaView(int mapId) {
    if (mapId < 100) {
        log.Remote("ERROR.RequestMetaView", "Requested to connect to an invalid map id");
        return RequestBaseView();
    }
    NOT_BUILT("PlanetView, SectorView", mapId);
}
void RootView::ProcessPendingFeedCalls() { mLines->ProcessPendingFeedCalls(); }
void RootView::ShowSceneObjects(bool show) {
    if (const Ref<CommonView> view = mViews->CurrentView()) view->ShowSceneObjects(show);
}
std::string RootView::ViewName() const { return std::string(EnumName(mViews->CurrentViewType())); }

// ---- What others ask of the base ----

int RootView::FeatureState(int flag) const {
    const GameFeatureController* features = mBaseController->GetMainBaseObject<GameFeatureController>(BaseNames::TAG_GAME_FEATURES);
    return features ? features->GetState(static_cast<GameFeatureController::Flag>(flag)) : 0;
}
bool RootView::IsFeatureEnabled(std::string_view flag) const { return FeatureState(GameFeatureController::GetFeatureFlag(flag)) != 0; }
bool RootView::IsInitialBaseDataLoaded() const { return mBaseController->InitialDataLoaded(); }
bool RootView::IsInBase() const { return IsInitialBaseDataLoaded() && mViews->CurrentViewType() == ViewType::Base; }

}  // namespace qd
