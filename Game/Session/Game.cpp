#include "Game/Session/Game.h"
#include "Game/Accounts/GameLoginController.h"
#include "Game/Comms/Phone/GameClientManager.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/SystemMessage.h"
#include "Game/Session/BootTexts.h"
#include "Game/Session/MaintenanceState.h"
#include "Game/Session/RootView.h"
#include "Game/UIControllers/Events/DialogLayers.h"
#include "Game/UIControllers/System/UserFacingErrorMessage.h"
#include "Game/Utils/ProfanityFilter.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Data/ThrottledDataLoader.h"
#include "Lib/Core/Process/DisposeDelayedManager.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Lib/Engine/Comms/PingSampler.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/InputMode.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Device/Application.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Depths.h"
#include "Platform/Widgets/InterfaceRoot.h"

namespace qd {

DESCRIBE(Game)

constexpr int FRAMES_BEFORE_START = 3;                  // the phone's app first tells where the servers are, and something is seen

Game& Game::Start() {
    GameLoginController::OpenDoors();
    auto& root = *New<SceneObject>("Game");
    root.Add<GameClientManager>();
    return root.Add<Game>();
}

void Game::OnCreated() {
    sInst = this;
    const auto step = [this]<auto M>(std::string_view name, double seconds) { return StartSequence::Step{name, seconds, Call::Make<M>(this)}; };
    mStart = New<StartSequence>(std::vector<StartSequence::Step>{
        step.operator()<&Game::OpenInterface>("interface", 0),
        step.operator()<&Game::CheckServers>("servers", 0),             // it has time limits of its own, and messages that wait for the player
        step.operator()<&Game::SignIn>("sign-in", 0),                  // the player may have to choose; each login has its own limit
        step.operator()<&Game::LoadData>("data", 120),
        step.operator()<&Game::ConnectGateway>("gateway", 60),
        step.operator()<&Game::JoinBase>("base", 60),
    });
    mStart->OnTimedOut.Add<&Game::OnStepTimedOut>(this);
    DataManager::Inst().OnManifestDownloadFailed.Add<&Game::OnManifestDownloadFailed>(this);
    CommsEvents::OnCommsDisconnection.Add<&Game::OnCommsDisconnection>(this);
    CommsEvents::OnItemFinishedLoading.Add<&Game::OnItemFinishedLoading>(this);
    doors::Session::DelayedGameQuit.Set<&Game::Quit>(this);
}

void Game::OnZelDestroy() {
    ZelBehaviour::OnZelDestroy();
    CommsEvents::OnCommsDisconnection.Remove<&Game::OnCommsDisconnection>(this);        // what is lost now was meant to be
    MaintenanceState::Cancel();
    EntityManager::Inst().DeInit();
    mStart->Dispose();
    ClientSettingsManager::Inst().OnGameDisconnected(); // it holds the session's way to the server
    SafeDispose(mRootView);
    SafeDispose(mSession);
}

// ---- The frame: the order of all work of the game ----

void Game::OnFrame() {
    TimeManager::Update();
    if (++mFrames == FRAMES_BEFORE_START) mStart->Start();
    MaintenanceState::Update();
    mStart->Update();
    if (mSession) mSession->Update();
    ThrottledDataLoader::Inst().Update();
    Scheduler::Inst().Update();
    InputManager::Inst().Update();
    if (mRootView) mRootView->Update(TimeManager::GetDt());
    EntityManager::Inst().GfxUpdate();
    DisposeDelayedManager::Inst().Update(TimeManager::GetDt());
    PingSampler::Inst().Update();
}

// ---- The start ----

static void CloseDialogOnBack() { UIManager::Inst().CloseCurrentVisibleFullscreenDialog(); }
static bool IsFullScreenDialogOpen() { return UIManager::Inst().IsFullScreenDialogOpen(); }

void Game::OpenInterface() {
    Config::Inst().DEFAULT_LANGUAGE = Config::GetSystemLanguage().Code;
    BootTexts::Load(Config::Inst().DEFAULT_LANGUAGE);
    GameInputMap::Init(Pointing::FINGERS);
    InputManager::Inst().Init();
    SceneObject& uiRoot = InterfaceRoot::All().front()->Object();
    if (const Template* screen = Template::Find("UIAssets/System/LoadingScreen")) AddChild(uiRoot, *screen);
    UserFacingErrorMessage::Inst().OpenDoor();
    InitUIManager(uiRoot);
    EntityManager::Inst().Init();
    Normal::IsInMaintenance.SetFunction<&MaintenanceState::InMaintenanceMode>();
    Normal::ProcessDialogInput.Set<&UIManager::ProcessInput>(&UIManager::Inst());
    Normal::OnBackButtonPress.Set<&UserFacingErrorMessage::OnBackButtonPress>(&UserFacingErrorMessage::Inst());
    Normal::CloseCurrentVisibleFullscreenDialog.SetFunction<&CloseDialogOnBack>();
    ScrollCamera::IsFullScreenDialogOpen.SetFunction<&IsFullScreenDialogOpen>();
    Finish("interface");
}

void Game::Finish(std::string_view step) {
    doors::Hud::ItemFinishedLoading(2);
    mStart->Finish(step);
}

void Game::OnItemFinishedLoading(float steps) { doors::Hud::ItemFinishedLoading(steps); }

void Game::CheckServers() { MaintenanceState::Check(Call::Make<&Game::Finish>(this, "servers")); }

void Game::SignIn() { GameLoginController::Inst().InitAccountLogin(LoginResultCall::Make<&Game::OnUserLoggedIn>(this)); }
void Game::OnUserLoggedIn(const LoginData&, LoginResult) { Finish("sign-in"); }

void Game::LoadData() {
    Context::Init();
    NOT_BUILT("Game.InitialisePlatformComms");
    mSession = New<GatewaySession>();
    mSession->OnAuthenticated.Add<&Game::OnAuthenticated>(this);
    mSession->OnRefused.Add<&Game::OnRefused>(this);
    mSession->OnLive.Add<&Game::OnLive>(this);
    const Ref<MultiStageCallback> all = MultiStageCallback::Create("GameStateLoad", Call::Make<&Game::Finish>(this, "data"));
    ClientSettingsManager::Inst().Init(*mSession->BaseComms(), "config/load/SavedSettingsCfg.txt", all->CreateChildCall("ClientSettings"));
    ProfanityFilter::Inst().Init();                     // nobody waits for it
    const std::string name = "gamestate_en_US";         // the definitions are the same in all languages so far
    DataManager::Inst().Load<&Game::OnDefinitionsLoaded>(DataManager::Inst().GetDescriptorPackUrl(name), this, all->CreateChildCall("GameStatePack"));
    all->Dispose();
}
void Game::OnDefinitionsLoaded(Ref<ZelObject> loaded, MultiStageCallback* stage) {
    const auto* pack = dynamic_cast<BytesAsset*>(loaded.Get());
    const Ref<ZelObject> schemas = DataManager::Inst().LoadFromResourcesImmediately("descriptors/gamestate_en_US/schemas.bytes");
    const auto* hash = dynamic_cast<BytesAsset*>(schemas.Get());
    mGameState = New<GameState>();
    if (!pack || !hash || !mGameState->ReadPack(pack->Bytes, hash->Bytes)) return StopWith("pre_error");
    mRootView = New<RootView>(mSession->BaseComms(), mGameState);
    mSession->SetRootView(*mRootView, *mGameState);
    stage->Dispose();
}

void Game::ConnectGateway() {
    ClientSettingsManager::Inst().InitialiseContext();  // the definitions have replaced the tree, and the settings are there
    InputManager::Inst().WriteControlSchemeContext();
    mRootView->OnGameStateReady();
    mSession->Connect();
}
void Game::JoinBase() {
    mRootView->OnDataReady();
    mSession->JoinBase();
}
void Game::OnLive() {
    if (std::exchange(mIsLive, true)) return;
    Finish("base");
    log.Info("The session is live. Player: ", Config::Inst().USER_ID);
}

// ---- When it can't go on ----

void Game::StopWith(std::string_view textKey) {
    mStart->Stop();
    doors::Hud::DisableLoadingScreen();
    doors::SystemMessages::Show({.Text = std::string(textKey), .Button = "pre_exit", .OnButton = Call::Make<&Game::Quit>(this), .BackKey = SystemMessage::Back::QUITS});
    NOT_BUILT("Game.ReloadGame");                       // then there is a way back from here
}
void Game::OnRefused(std::string_view textKey) { StopWith(textKey); }
void Game::OnStepTimedOut(std::string_view) { StopWith("pre_error"); }
void Game::OnCommsDisconnection(std::string_view message, std::string_view code) {
    log.Warn("The connection is lost: ", message, " (", code, ")");
    StopWith("pre_error_long");
}
void Game::Quit() { Application::Exit(); }

}  // namespace qd
