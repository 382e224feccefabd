#include "Game/Session/Game.h"
#include "Game/Accounts/GameLoginController.h"
#include "Game/Audio/AudioCameraPositionTracker.h"
#include "Game/Audio/AudioStateMixer.h"
#include "Game/Comms/Phone/GameClientManager.h"
#include "Game/Controllers/Meta/FleetKind.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/SystemMessage.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/Session/BootTexts.h"
#include "Game/Session/FirstViewLoader.h"
#include "Game/Session/GatewaySession.h"
#include "Game/Session/InterfaceLanguage.h"
#include "Game/Session/LaunchParams.h"
#include "Game/Session/MaintenanceState.h"
#include "Game/Session/PhoneSettings.h"
#include "Game/Session/PlayerState.h"
#include "Game/Session/RootView.h"
#include "Game/Session/ServerCheck.h"
#include "Game/Session/SessionPopups.h"
#include "Game/Session/Teardown.h"
#include "Game/Session/UserInterface.h"
#include "Game/Session/ViewSwitcher.h"
#include "Game/UIControllers/Accounts/AccountLink.h"
#include "Game/UIControllers/Accounts/GuestUpgradePrompt.h"
#include "Game/UIControllers/Common/NewMysteryBoxes.h"
#include "Game/UIControllers/System/InternetStatusComponent.h"
#include "Game/UIControllers/System/LoadingScreen.h"
#include "Game/Utils/Prices/CostModifier.h"
#include "Game/Utils/Prices/DefinitionDiscounts.h"
#include "Game/Utils/ProfanityFilter.h"
#include "Lib/Core/ClientProperties.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Data/ThrottledDataLoader.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Logging/CrashReporter.h"
#include "Lib/Core/Process/DisposeDelayedManager.h"
#include "Lib/Core/Profile/PerformanceManager.h"
#include "Lib/Core/SessionValue.h"
#include "Lib/Core/Utils/Services.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Core/WebService.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/AudioSettings.h"
#include "Lib/Engine/Audio/MusicManager.h"
#include "Lib/Engine/Audio/VoiceActor.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Lib/Engine/Comms/PingSampler.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Script/ScriptManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Device/Application.h"
#include "Platform/Device/Preferences.h"
#include "Platform/Input/Input.h"

namespace qd {

DESCRIBE(Game)

// The game starts in the third frame. By then, the phone's app has passed the addresses of the servers to the game, and
// the first picture is visible.
constexpr int FRAMES_BEFORE_START = 3;
constexpr std::string_view FIRST_STEP_OF_RELOAD = "servers", INSTALL_ID_KEY = "game.installId";

static std::string DevicePlatformName() { return ToText(ClientProperties::GetDevicePlatform()); }

static std::string SocialNetworkName() { return ToText(Config::Inst().SOCIAL_NETWORK); }

static std::string TutorialStateName() { return std::string(EnumName(doors::RootView::TutorialState())); }

static std::string PlayerLevel() {
    std::string level;
    (void)Context::Root().TryGetValue("instances.base.PlayerInfo.playerLevel", level);
    return level;
}

static void DescribePlayer() {
    Services::DevicePlatform.SetFunction<&DevicePlatformName>();
    Services::SocialNetwork.SetFunction<&SocialNetworkName>();
    Services::TutorialState.SetFunction<&TutorialStateName>();
    Services::PlayerLevel.SetFunction<&PlayerLevel>();
}

static void HideBrowserMissing() { doors::SystemMessages::Remove(); }

static void ShowBrowserMissing(std::string_view address) {
    // Until the player is in the game, a popup can't be used, as its texts may not be loaded yet.
    if (const Game* game = Game::Inst(); !game || !game->IsLive())
        return (void)doors::SystemMessages::Show(
            {.Text = BootTexts::Find("pre_browser_missing") + " " + std::string(address),
                .Button = "pre_accept",
                .OnButton = Call::Make<&HideBrowserMissing>(nullptr),
                .BackKey = SystemMessage::Back::PRESSES_BUTTON});
    Context::Root().SetPlainText("dialog.notOpened", address);
    doors::Popups::Show(
        {.Tag = "NO_BROWSER", .Title = "[/s.browser_missing_title]", .Message = "[/s.browser_missing]"});
}

static bool IsAttackingAliens() {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    return fleets && fleets->IsCurrentCombatTarget(FleetKind::CONTEXT_FLEET_ALIEN);
}

// `AudioSettings` exists until the program ends. All other audio objects are created anew for each session.
static void MakeAudioRoot() {
    auto& audio = *New<SceneObject>("Audio");
    // The music of a battle gets wilder if there are at least this many hits a second. Two fleets with three ships each
    // reach 9 hits.
    audio.Add<AudioSettings>().CombatIntensityThreshold = 6;
    audio.Add<AudioListener>();
    audio.Add<AudioCameraPositionTracker>();
    AudioStateMixer::IsAttackingAliens.SetFunction<&IsAttackingAliens>();
}

static void EndAudio() {
    AudioStateMixer::RecreateSingleton();
    AudioEngine::RecreateSingleton();  // ends all sounds
    MusicManager::RecreateSingleton();
    VoiceActor::RecreateSingleton();
    CharacterVoiceManager::RecreateSingleton();
}

Game& Game::Start() {
    sHasQuit = false;
    GameLoginController::OpenDoors();
    auto& root = *New<SceneObject>("Game");
    root.Add<GameClientManager>();
    MakeAudioRoot();
    return root.Add<Game>();
}

void Game::OnCreated() {
    sInst = this;
    Config::Inst().Init();
    if (!Config::Inst().LOG_INCLUDE_TIMESTAMP) Log::SetTimestampIncluded(false);
    ReadPhoneSettings();
    Object().Add<CrashReporter>();
    Config::Inst().INSTALL_ID = Preferences::GetText(INSTALL_ID_KEY);
    if (Config::Inst().INSTALL_ID.empty()) Preferences::SetText(INSTALL_ID_KEY, Config::Inst().INSTALL_ID = MakeGuid());
    const auto step = [this]<auto M>(std::string_view name, double seconds) {
        return StartSequence::Step{name, seconds, Call::Make<M>(this)};
    };
    mStart = New<StartSequence>(std::vector<StartSequence::Step>{
        step.operator()<&Game::OpenInterface>("interface", 0),
        // no time limit for this step: each check has a limit of its own, and its messages wait for the player
        step.operator()<&Game::CheckServers>("servers", 0),
        // no limit here: the player may have to choose a login, and each login has its own limit
        step.operator()<&Game::SignIn>("sign-in", 0),
        step.operator()<&Game::LoadData>("data", 120),
        step.operator()<&Game::ConnectGateway>("gateway", 60),
        step.operator()<&Game::JoinBase>("base", 60),
        step.operator()<&Game::RequestBase>("view", 60),
    });
    mStart->OnTimedOut.Add<&Game::OnStepTimedOut>(this);
    mTeardown = New<Teardown>(
        std::vector<Ref<Call>>{Call::Make<&Game::DisposeConnections>(this), Call::Make<&Game::DisposeView>(this),
            Call::Make<&Game::CleanupSingletons>(this), Call::Make<&Game::CleanupData>(this)});
    mMessages = New<SessionPopups>();

    DataManager::Inst().OnManifestDownloadFailed.Add<&Game::OnContentMissing>(this);
    CommsEvents::OnCommsDisconnection.Add<&Game::OnCommsDisconnection>(this);
    CommsEvents::OnItemFinishedLoading.Add<&Game::OnItemFinishedLoading>(this);
    CommsEvents::OnUserInputGameTimeout.Add<&Game::UserInputGameTimeout>(this);
    CommsEvents::IsDisconnecting.Set<&Game::IsDisconnecting>(this);
    CommsEvents::GameTimeoutSeconds.Set<&Game::GameTimeoutSeconds>(this);
    CommsEvents::SecondsSinceInput.Set<&Game::SecondsSinceInput>(this);
    Application::OnPause.Add<&Game::OnApplicationPause>(this);
    doors::Session::ReloadGame.Set<&Game::ReloadGame>(this);
    doors::Session::ReloadForServer.Set<&Game::ReloadForServer>(this);
    doors::Session::EndSession.Set<&Game::Disconnect>(this);
    doors::Session::DelayedGameQuit.Set<&Game::DelayedGameQuit>(this);
    doors::Session::CallAfterReload.Set<&Game::CallAfterReload>(this);
    GameClientManager::On("HandleDeepLink").Set<&Game::HandleDeepLink>(this);
    doors::Session::Logout.Set<&Game::Logout>(this);
}

void Game::OnZelDestroy() {
    ZelBehaviour::OnZelDestroy();
    sHasQuit = true;
    mTeardown->RunAllStages();  // from now on, lost connections aren't reported
    doors::Popups::ForgetOutcomes();
    NewMysteryBoxes::ForgetOpened();
    SafeDispose(mMessages);
    mTeardown->Dispose();
    mStart->Dispose();
    EndAudio();
    EntityManager::Inst().DeInit();
    Gfx::Inst().DeInit();
}

// ---- The work of a frame, in its order ----

void Game::OnFrame() {
    TimeManager::Update();
    NoteMouse();
    if (++mFrames == FRAMES_BEFORE_START) BeginStart({});
    ServerCheck::Update();
    if (mTeardown->Update()) return;
    mStart->Update();
    constexpr double LONG_ENOUGH = 60;
    if (mIsLive && Clock::Seconds() - mLiveSince > LONG_ENOUGH) mServerReloads = 0;

    static const struct {
        std::string_view Name;
        void (*Run)(Game& game);
    } JOBS[] = {
        // clang-format off
        // all messages from the servers are handled here
        {"GatewayComms", [](Game& game) { if (game.mSession) game.mSession->Update(); }},
        {"Loading", [](Game&) { ThrottledDataLoader::Inst().Update(); }},
        {"Scheduler", [](Game&) { Scheduler::Inst().Update(); }},
        {"Input", [](Game&) { InputManager::Inst().Update(); }},
        {"RootView", [](Game& game) { if (game.mRootView) game.mRootView->Update(TimeManager::GetDt()); }},
        {"AudioEngine", [](Game&) { AudioEngine::Inst().Update(); }},
        {"AudioMixer", [](Game&) { AudioStateMixer::Inst().Update(); }},
        {"DelayedDispose", [](Game&) { DisposeDelayedManager::Inst().Update(TimeManager::GetDt()); }},
        {"Pings", [](Game&) { PingSampler::Inst().Update(); }},
        {"ConnectionWarning", [](Game& game) { InternetStatusComponent::SetGatewayLate(game.mSession && game.mSession->IsLate()); }},
        {"Gfx", [](Game&) { if (Gfx::Inst().IsInitialised()) Gfx::Inst().Render(TimeManager::GetDt()); }},
        // clang-format on
    };

    static const Ref<PerformanceSample> sAll = PerformanceManager::Inst().CreatePerformanceSample("Game.Update");
    static std::array<Ref<PerformanceSample>, std::size(JOBS)> sSamples;
    sAll->Start();
    for (size_t i = 0; i < std::size(JOBS); ++i) {
        if (!sSamples[i]) sSamples[i] = PerformanceManager::Inst().CreatePerformanceSample(JOBS[i].Name, sAll.Get());
        sSamples[i]->Start();
        JOBS[i].Run(*this);
        sSamples[i]->Stop();
    }
    sAll->Stop();
}

// ---- The start ----

void Game::OpenInterface() {
    DescribePlayer();
    WebService::OnNotOpened.SetFunction<&ShowBrowserMissing>();
    StartPhoneServices();
    Log::GetLoggerForClass<Services>().Info("System Info: ", ToText(Services::DeviceInfoDictionary()));
    InterfaceLanguage::Choose();
    const UserInterface interface = UserInterface::Open(Object());
    mBackdrop = interface.Backdrop;
    mLoadingScreen = interface.Waiting;
    Finish("interface");
    ProcessLaunchParams();
}

// Starts a session with the step `from`. As each step has its own time limit, the limit of the loading screen is
// switched off.
void Game::BeginStart(std::string_view from, double delay) {
    mStart->Start(from, delay);
    if (mLoadingScreen) mLoadingScreen->DisableLoadingTimer = mStart->IsRunning();
}

void Game::Finish(std::string_view step) {
    if (IsDisconnecting()) return;
    doors::Hud::ItemFinishedLoading(2);
    mStart->Finish(step);
}

void Game::OnItemFinishedLoading(float steps) { doors::Hud::ItemFinishedLoading(steps); }

void Game::CheckServers() { ServerCheck::Perform(Call::Make<&Game::Finish>(this, "servers")); }

void Game::SignIn() {
    GameLoginController::Inst().InitAccountLogin(LoginResultCall::Make<&Game::OnUserLoggedIn>(this));
}

void Game::OnUserLoggedIn(const LoginData&, LoginResult) { Finish("sign-in"); }

void Game::InitialiseGameCore() {
    if (mSession) return;
    mSession = New<GatewaySession>();
    mSession->OnAuthenticated.Add<&Game::OnAuthenticated>(this);
    mSession->OnRefused.Add<&Game::OnRefused>(this);
    mSession->OnTestGroups.Add<&Game::OnTestGroups>(this);
    mSession->OnTutorialState.Add<&Game::OnTutorialState>(this);
    mSession->OnLive.Add<&Game::OnLive>(this);
    mGameState = New<GameState>();
}

void Game::LoadData() {
    Context::Init();
    InitialiseGameCore();
    const Ref<MultiStageCallback> all = MultiStageCallback::Create(
        "GameStateLoad", Call::Make<&Game::Finish>(this, "data"));
    ClientSettingsManager::Inst().OnSchemaMissing.Add<&Game::OnContentMissing>(this);
    ClientSettingsManager::Inst().Init(
        *mSession->BaseComms(), "config/load/SavedSettingsCfg.txt", all->CreateChildCall("ClientSettings"));
    ProfanityFilter::Inst().Init();
    const Ref<MultiStageCallback> pack = all->CreateChildCall("GameStatePack");
    LoadDefinitions(Config::Inst().DEFAULT_LANGUAGE, pack.Get(), mGameState.Get());
    all->Dispose();
}

void Game::LoadDefinitions(std::string_view language, MultiStageCallback* stage, GameState* gameState) {
    DataManager::Inst().Load(DataManager::Inst().GetDescriptorPackUrl("gamestate_" + std::string(language)),
        DataManager::LoadedCall::Make<&Game::OnDefinitionsLoaded>(this, stage, gameState),
        DataManager::ErrorCall::Make<&Game::OnDefinitionsFailed>(this, language, stage, gameState));
}

void Game::OnDefinitionsFailed(
    std::string_view, std::string_view language, MultiStageCallback* stage, GameState* gameState) {
    constexpr std::string_view ENGLISH = "en_US";
    if (gameState != mGameState.Get()) return stage->DisposeWithoutCalling();
    if (language == ENGLISH) return OnContentMissing();
    LoadDefinitions(ENGLISH, stage, gameState);
}

void Game::OnDefinitionsLoaded(Ref<ZelObject> loaded, MultiStageCallback* stage, GameState* gameState) {
    if (gameState != mGameState.Get()) return stage->DisposeWithoutCalling();  // the session of this request has ended
    const auto* pack = dynamic_cast<BytesAsset*>(loaded.Get());
    const Ref<ZelObject> schemas = DataManager::Inst().LoadFromResourcesImmediately(
        "descriptors/gamestate_en_US/schemas.bytes");
    const auto* hash = dynamic_cast<BytesAsset*>(schemas.Get());
    if (!pack || !hash || !mGameState->ReadPack(pack->Bytes, hash->Bytes)) return OnContentMissing();
    // created anew, as it reads its categories from the definitions
    CostModifier::RecreateSingleton();
    mPrices = New<DefinitionDiscounts>();
    mRootView = New<RootView>(mSession->BaseComms(), mGameState);
    mSession->SetRootView(*mRootView, *mGameState);
    doors::Views::OnViewSwitchComplete.Add<&Game::OnLive>(this);
    stage->Dispose();
}

void Game::ConnectGateway() {
    // must happen after the definitions were loaded, as they replace the data tree
    ClientSettingsManager::Inst().InitialiseContext();
    InputManager::Inst().WriteControlSchemeContext();
    const Config& config = Config::Inst();
    Context& tree = Context::Root();
    tree.SetItem("platformInfo.device", "android");
    tree.SetItem("platformInfo.deviceType", ToText(GfxQualitySettings::Inst().CurrentDevice));
    const bool hasMouse = GfxQualitySettings::Inst().CurrentDevice == proto::DeviceTypes::Desktop;
    tree.SetItem("dialog.inputtext.module_rotate",
        hasMouse ? "[/s.input_mouse_rotate_module]" : "[/s.input_touch_rotate_module]");
    tree.SetItem("dialog.inputtext.isNeeded", 0);
    tree.SetItem("config.displayVersion", fmt::format("{}.{}", config.CLIENT_HARD_VERSION, config.CLIENT_SOFT_VERSION));
    tree.SetItem("config.enforceSingleLanguage", static_cast<int>(!InterfaceLanguage::IsChoice()));
    mRootView->Get<FirstViewLoader>().OnGameStateReady();
    mSession->Connect();
}

// When the player has joined the base, the server sends the state of the tutorial and the player's A/B tests, which
// change definitions. The client doesn't ask for either.
void Game::JoinBase() {
    const Ref<MultiStageCallback> all = MultiStageCallback::Create(
        "MainGameInit", Call::Make<&Game::Finish>(this, "base"));
    mOnABDataLoaded = all->CreateChildCall("OnABDataLoaded");
    mOnTutorialState = all->CreateChildCall("OnTutorialState");
    all->Dispose();
    mSession->JoinBase();
}

// The server has sent the player's A/B tests. After a reload, some servers don't send the state of the tutorial again.
// If it doesn't come within 3 seconds, the state from the player's last session is used, or else the tutorial counts as
// inactive.
void Game::OnTestGroups() {
    SafeDispose(mOnABDataLoaded);
    if (!mStartFinished || !mOnTutorialState) return;
    RunSteps([this, stage = WeakRef<MultiStageCallback>(mOnTutorialState), isFirst = true]() mutable {
        if (std::exchange(isFirst, false)) return Wait::Seconds(3);
        if (stage && stage.Get() == mOnTutorialState.Get()) {
            const bool isSamePlayer = mTutorialPlayer == Config::Inst().USER_ID;
            mRootView->Get<PlayerState>().SetTutorialState(isSamePlayer ? mTutorialState : TutorialStateType::Inactive);
            OnTutorialState();
        }
        return Wait::Done();
    });
}

void Game::OnTutorialState() {
    mTutorialState = doors::RootView::TutorialState();
    mTutorialPlayer = Config::Inst().USER_ID;
    SafeDispose(mOnTutorialState);
}

void Game::RequestBase() {
    mStartFinished = true;
    AudioEngine::Inst().Init();
    AudioStateMixer::Inst().Init();
    mRootView->Get<FirstViewLoader>().OnDataReady();
}

void Game::OnLive() {
    if (mSession) mSession->SendPing();  // loading may have taken so long that the server would close the connection
    if (mIsLive) return ProcessLaunchParams();  // opens links that had to wait until a view is shown
    // This is called when the server has sent the whole base, and when a view is shown. Only the later call continues.
    if (!mRootView || !doors::RootView::IsInitialBaseDataLoaded() || !mRootView->Get<ViewSwitcher>().CurrentView())
        return;
    mIsLive = true;
    mLiveSince = Clock::Seconds();
    mHasTimedOut = false;
    Finish("view");
    mGuestPrompt = New<GuestUpgradePrompt>();
    if (mLoadingScreen) mLoadingScreen->DisableLoadingTimer = false;
    if (mBackdrop) mBackdrop->SetActive(false);
    log.Info(fmt::format("The session is live after {:.2f} s. Player: {}", Clock::Seconds(), Config::Inst().USER_ID));
    for (const Ref<Call>& call : std::exchange(mAfterReload, {})) call->Process();
    ProcessLaunchParams();
}

// ---- When a start can't go on ----

void Game::StopWith(std::string_view textKey) {
    mStart->Stop();
    doors::Hud::DisableLoadingScreen();
    doors::SystemMessages::Show({.Text = std::string(textKey),
        .Button = "pre_exit",
        .OnButton = Call::Make<&Game::GameQuit>(this),
        .BackKey = SystemMessage::Back::QUITS});
}

void Game::OnStepTimedOut(std::string_view step) {
    DataManager::Inst().LogPendingRequests();
    MultiStageCallback::LogDebugInfo();
    const bool isFirst = !std::exchange(mHasTimedOut, true);
    log.Remote(isFirst ? "MultiStageCallback Timed out(FIRST TIME)" : "MultiStageCallback Timed out",
        "MainGameInit has taken too long @", step);
    if (isFirst) ReloadGame("MainGameInit MSC Timed Out");
    else StopWith("pre_error");
}

// ---- The end of a session ----

bool Game::IsDisconnecting() const { return mTeardown->IsUnderWay(); }

void Game::Disconnect(std::string_view reason, Ref<Call> afterwards) {
    mTeardown->Begin(reason, std::move(afterwards));
}

void Game::ReloadGame(std::string_view reason) {
    doors::SystemMessages::RemoveAll();
    Disconnect(reason, Call::Make<&Game::Reconnect>(this, 0.0));
}

void Game::ReloadForServer(std::string_view reason) {
    // how many seconds the game waits before each new start, if servers ask for several in a row
    constexpr double DELAYS[] = {0, 1, 2, 4, 8, 16};
    // the session is ending already; this only notes the reason
    if (IsDisconnecting()) return ReloadGame(reason);
    doors::SystemMessages::RemoveAll();
    if (mServerReloads < std::size(DELAYS))
        return Disconnect(reason, Call::Make<&Game::Reconnect>(this, DELAYS[mServerReloads++]));
    log.Remote("ERROR.Game.ReloadForServer", "The servers asked for ", mServerReloads,
        " new starts in a row, and for another: ", reason);
    mServerReloads = 0;
    Disconnect(reason, Call::Make<&Game::StopWith>(this, "pre_error"));
}

void Game::Reconnect(double delay) {
    doors::Hud::EnableLoadingScreen(ViewType::Base);
    BeginStart(FIRST_STEP_OF_RELOAD, delay);
}

void Game::Logout() {
    log.Info("Triggering logout");
    AccountLink::NoteSessionEnds();
    mAfterReload.clear();
    GameLoginController::Inst().LogoutFromAccount(GameLoginController::By::PLAYER);
    ReloadGame("Account Logout");
}

void Game::OnCommsDisconnection(std::string_view message, std::string_view type) {
    const bool isLinked = type == "alinkc";  // the player has just linked accounts on the page of a login's provider
    if (!isLinked && IsWithinResumeTimeframe()) return ReloadGame("Lost connection while game was paused");
    Disconnect(message, Call::Make<&SessionPopups::DisplayDisconnectionMessage>(mMessages.Get(), message, type));
}

void Game::DisposeConnections() {
    PendingOrder::NoteSessionEnds();
    AccountLink::NoteSessionEnds();
    mStart->Stop();
    ServerCheck::Cancel();
    ScriptManager::Inst().OnGameDisconnect();
    mIsLive = false;
    SafeDispose(mGuestPrompt);
    if (mBackdrop) mBackdrop->SetActive(true);
    for (Ref<MultiStageCallback>* stage : {&mOnABDataLoaded, &mOnTutorialState})
        if (const Ref<MultiStageCallback> open = std::exchange(*stage, nullptr)) open->DisposeWithoutCalling();
    if (UIManager::Inst().IsInitialised()) UIManager::Inst().OnDisconnect();
    ClientSettingsManager::Inst().OnGameDisconnected();
    SafeDispose(mSession);
}

void Game::DisposeView() {
    if (mRootView) mRootView->Get<ViewSwitcher>().DisposeView();
}

void Game::CleanupSingletons() {
    SafeDispose(mRootView);
    EntityManager::Inst().CleanEntityRoot();
    if (GameClientManager* phone = GameClientManager::Inst()) phone->ClearCallbacks();
    DisposeDelayedManager::Inst().DisposeAllNow();
    InputManager& input = InputManager::Inst();
    input.UnregisterFromClientSettingsManager();
    EndAudio();
    ClientSettingsManager::RecreateSingleton();
    if (AudioSettings* audio = AudioSettings::Inst()) audio->Init();
    input.RegisterToClientSettingsManager();
    input.SetLocked(nullptr);
    ResetGameTimeout();
    Scheduler::RecreateSingleton();
    EntityManager::Inst().OnSchedulerRecreated();
    ThrottledDataLoader::RecreateSingleton();
    InternetStatusComponent::Reset();
    SessionValues::ResetAll();
}

void Game::CleanupData() {
    SafeDispose(mPrices);
    // Deletes the definitions. Their texts stay in the data tree, for messages that are shown before the next session.
    mGameState = nullptr;
    DataManager::Inst().ClearCache();
}

// ---- The player's time ----

int Game::GameTimeout() const {
    constexpr int NORMAL = 600, LOCKED = 3600;
    return doors::Session::IsTimeoutLocked() ? LOCKED : NORMAL;
}

void Game::NoteMouse() {
    const Vector2 place = Input::Shared().MousePosition();
    if (std::exchange(mMouse, place) != place) mMouseMovedAt = TimeManager::GetRealTimeSinceStartup();
}

double Game::SecondsSinceInput() const {
    return std::min(InputManager::Inst().IdleTime(), TimeManager::GetRealTimeSinceStartup() - mMouseMovedAt);
}

void Game::ResetGameTimeout() { InputManager::Inst().SetLastInputTime(TimeManager::GetRealTimeSinceStartup()); }

void Game::UserInputGameTimeout() {
    OnCommsDisconnection(fmt::format("Game: User inactive for {} minutes", GameTimeout() / 60), "to");
}

// Whether the game has just come back from a pause. If the connection is lost then, the game reloads without a message.
bool Game::IsWithinResumeTimeframe() const {
    constexpr double TIMEFRAME = 6, LONG_RUN = 5000;
    return TimeManager::GetTimeSeconds() > LONG_RUN && Clock::Seconds() - mLastResumeTime < TIMEFRAME;
}

void Game::OnApplicationPause(bool isPaused) {
    // This uses the real time, since the game's own time hasn't counted the pause yet.
    mLastResumeTime = Clock::Seconds();
    if (!isPaused && MaintenanceState::InMaintenanceMode()) return ReloadGame("Resume while in Maintenance");
    // a message may have sent the player to the device's settings, from which they are coming back now
    if (!isPaused && mStart->Current() == FIRST_STEP_OF_RELOAD && doors::SystemMessages::IsActive())
        return ReloadGame("Resume after a start that has stopped");
    if (!mStartFinished) return;
    InputManager::Inst().ClearInputBuffer();
    InputManager::Inst().SetLocked(nullptr);
    log.Info(isPaused ? "On Application Suspend" : "On Resume Start");
    if (isPaused) return;
    // the player may be coming back from the page of a login, which must not be interrupted
    const bool isConnecting = mStart->IsRunning() || UserAccountManager::Inst().LoginInProcess();
    if (!isConnecting && !(mSession && mSession->SendPing()))
        return ReloadGame("Comms not connected OnApplicationResume");
    ResetGameTimeout();
    ProcessLaunchParams();
}

// ---- Links that lead to a place in the game ----

// Links wait until the view has changed, as the change would close the dialogs that they open.
void Game::ProcessLaunchParams() {
    const bool isReady = IsLive() && !doors::Views::ChangeViewPending();
    LaunchParams::Inst().Process(isReady ? LaunchParams::When::IN_GAME : LaunchParams::When::BEFORE_GAME);
}

void Game::HandleDeepLink(std::string_view link) {
    LaunchParams::Inst().PushManualLaunchCommand(link);
    ProcessLaunchParams();
}

// ---- Quitting ----

void Game::GameQuit() { Application::Exit(); }

void Game::DelayedGameQuit() {
    doors::Hud::EnableLoadingScreen(ViewType::Base);
    RunSteps([isFirst = true]() mutable {
        if (std::exchange(isFirst, false)) return Wait::Seconds(0.5);
        Application::Exit();
        return Wait::Done();
    });
}

}  // namespace qd
