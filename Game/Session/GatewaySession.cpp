#include "Game/Session/GatewaySession.h"
#include "Game/Accounts/GameLoginController.h"
#include "Game/Comms/Framework/CachedFrameworkCallManager.h"
#include "Game/Comms/Phone/GameClientManager.h"
#include "Game/Controllers/Meta/MetaConnections.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/ViewClosing.h"
#include "Game/Doors/Views.h"
#include "Game/Session/RootView.h"
#include "Game/Session/ServerLineRouter.h"
#include "Game/Session/VersionPrompts.h"
#include "Lib/Core/ClientProperties.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/Services.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Script/ScriptManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include "Platform/Device/Device.h"
#include "QDProto/Lines.h"
#include <fmt/chrono.h>

namespace qd {

GatewaySession::GatewaySession()
    : mGatewayComms(New<GameServiceProvider>()), mPlatformComms(New<AndroidPlatformComms>()) {
    mPelorixComms = New<PelorixGatewayConnection>(*mGatewayComms);
    mFrameworkComms = New<FrameworkGatewayConnection>(*mGatewayComms);
    mBaseComms = New<BaseGatewayConnection>(*mGatewayComms);
    mSectorComms = New<SectorGatewayConnection>(*mGatewayComms);
    mBaseComms->OnLine.Set<&GatewaySession::DispatchBase>(this);
    mPlatformComms->SetFrameworkComms(mFrameworkComms.Get());
    mAnalyticsComms = New<AnalyticsComms>(Config::Inst().FRAMEWORK_EXTERNAL_API_HOST_ROOT + "/analytics");
    AnalyticsService::Inst().Init(*mGatewayComms, *mAnalyticsComms);

    mLines = New<SessionLines>(*this);
    mFirstTimeMetrics = New<FirstTimeMetrics>(*mBaseComms);
    mLogin = New<GatewayLogin>(*this);
    mGatewayComms->OnAuthenticated.Add<&GatewayLogin::OnAnswer>(mLogin.Get());
    mGatewayComms->OnConnectionChanged.Add<&GatewaySession::OnGatewayConnectionChanged>(this);
    mGatewayComms->OnBroadcastMessage.Add<&GatewaySession::OnGatewayBroadcastMessage>(this);

    doors::Accounts::PlatformComms.SetObject(mPlatformComms.Get());
    doors::Session::IsTokenReconnect.SetFunction<&GatewayLogin::IsTokenReconnect>();
    Services::GatewayConnection.Set<&GameServiceProvider::ConnectionDetails>(mGatewayComms.Get());
    GameClientManager::On("OnRegisterPushToken").Set<&GatewaySession::OnPushToken>(this);
    doors::Views::OnViewSwitchComplete.Add<&GatewaySession::ShowUnreadBroadcasts>(this);
    doors::Views::OnReady.Add<&GatewaySession::ShowUnreadBroadcasts>(this);  // for battles, only this event is raised
    Config::Inst().OnSendChatLanguage.Add<&GatewaySession::SendChatLanguageToBaseServer>(this);
}

void GatewaySession::Dispose() {
    if (IsDisposed()) return;
    Disposable::Dispose();
    AnalyticsService::Inst().OnGameDisconnected();
    CachedFrameworkCallManager::Inst().OnGameDisconnected();
    mGatewayComms->SetUserTriggeredDisconnect(true);
    mGatewayComms->ClearAllRepeatingMessages();
    mGatewayComms->SendDisconnectToGateway();
    SafeDispose(mLogin);
    SafeDispose(mLines);
    SafeDispose(mFirstTimeMetrics);
    SafeDispose(mPlatformComms);
    SafeDispose(mPelorixComms);
    SafeDispose(mFrameworkComms);
    SafeDispose(mBaseComms);
    SafeDispose(mSectorComms);
    SafeDispose(mAnalyticsComms);
    mGatewayComms->Dispose();
}

void GatewaySession::StartStore() { PlatformComms()->DynamicOffers(1); }

void GatewaySession::SetRootView(RootView& rootView, GameState& gameState) {
    mRootView = &rootView;
    doors::RootView::OnFullBaseDataLoaded.Add<&GatewaySession::StartStore>(this);
    mGameState = &gameState;
}

// ---- Signing in ----

void GatewaySession::Connect() {
    const Config& config = Config::Inst();
    mGatewayComms->Connect(
        config.GATEWAY_SERVER_HOSTNAME_SSL, config.GATEWAY_SERVER_IP_SSL, config.GATEWAY_SERVER_PORTS_SSL());
}

void GatewaySession::OnGatewayConnectionChanged(bool isConnected) {
    if (!isConnected) return;
    log.Info("Connected to gateway, requesting authentication");
    mPingOtherServices = New<RepeatingProcess>(
        Call::Make<&GatewaySession::SendKeepAliveOtherServices>(this), PING_DURATION_BASE);
    mGatewayComms->SendPingRepeating(PING_DURATION_GATEWAY);
    const Config& config = Config::Inst();
    mGatewayComms->Authenticate(ClientProperties::GetDevicePlatform(), config.SOCIAL_NETWORK,
        ClientProperties::GetDistributionPlatform(), config.AUTH_TYPE, config.AUTH_DATA, config.CLIENT_IP);
}

void GatewaySession::OnGatewayAuthenticationComplete(Text playerId, bool isNew) {
    log.Info("OnGatewayAuthenticationComplete. PlayerId: ", playerId, ", IsNew: ", isNew);
    InputManager::Inst().SetLastInputTime(TimeManager::GetRealTimeSinceStartup());
    mFrameworkComms->KeepAliveRepeating(PING_DURATION_BASE);
    mGatewayComms->SendPing();
    SendKeepAliveOtherServices();
    SendClientInfo();
    mIdForJoining = Config::Inst().USER_ID;
    Config::Inst().SetPlayerId(playerId);
    mPlatformComms->SetPlayerId(playerId);
    if (isNew) mPlatformComms->CallInstallPixels(playerId);
    GameLoginController::Inst().SaveLoginPreference();
    GameLoginController::Inst().CloseWindow();
    OnAuthenticated.Raise();
}

void GatewaySession::JoinBase() {
    mBaseComms->ConnectToBase(mIdForJoining);
    mBaseComms->PingRepeating(PING_DURATION_BASE);
}

void GatewaySession::SendKeepAliveOtherServices() {
    if (mRootView) mRootView->Get<MetaConnections>().SendMetaKeepAlive();
}

void GatewaySession::SendClientInfo() {
    const Config& config = Config::Inst();
    const auto info = New<ValueMap>();
    info->Items = {
        // clang-format off
        {"systemInfo", Services::DeviceInfoDictionary()},
        {"os", Device::OperatingSystem()},
        {"ip", config.CLIENT_IP},
        {"buildMark", config.BUILD_MARK},
        {"model", Device::Profile().Model},
        {"buildId", config.BUILD_MARK},
        {"developmentBuild", ToText(Config::IS_DEVELOPMENT_BUILD)},
        {"userId", config.IsUserIdLastKnown() ? config.USERID_OrLastKnown : config.USER_ID},
        {"sessionId", config.SESSION_ID},
        {"clientSessionGUID", Services::CLIENT_SESSION_GUID()},
        {"socialNet", ToText(config.SOCIAL_NETWORK)},
        {"environment", config.BUILD_ENV},
        {"date", fmt::format("{:%a %b %d %H:%M:%S GMT+00:00 %Y}", fmt::gmtime(static_cast<std::time_t>(Clock::UnixMilliseconds() / 1000)))},
        {"gameUpTime", Services::UpTimeText(TimeManager::GetTimeSeconds())},
        {"qualitySettings", Services::QualitySettings()},
        {"bundleId", config.HOCKEY_APP_BUNDLEID},
        {"version", config.HOCKEY_APP_APPVERSION},
        // clang-format on
    };
    AnalyticsService::Inst().LogEvent("client_info", *info);
}

// Registers this device for the player's push messages, once for each player who signs in on it.
void GatewaySession::RecordDeviceToken() {
    const std::string& token = Config::Inst().PUSH_TOKEN;
    if (Config::Inst().IsUserIdLastKnown() || token.empty()) return;
    if (std::exchange(sDeviceOf, Config::Inst().USER_ID) == Config::Inst().USER_ID) return;
    log.Info("The player's messages come to this device");
    mFrameworkComms->SetPush(WriteJson({{"token", token}, {"platform", "android"}}));
}

void GatewaySession::SendChatLanguageToBaseServer() {
    if (!mBaseComms->Connected()) return log.Error("SendChatLanguageToBaseServer failed");
    log.Info("SendChatLanguageToBaseServer: ", Config::Inst().ChatLanguage());
    mBaseComms->SetChatLanguage(Config::Inst().ChatLanguage());
}

// ---- Messages of the servers ----

void GatewaySession::OnGatewayBroadcastMessage(int type, Text text) {
    constexpr int POPUP = 1, MIN_VERSION_BUMP = 2;
    log.Info("OnGatewayBroadcastMessage Type: ", type, ", Message: ", text);
    if (type == POPUP) text.empty() ? CloseBroadcasts() : ShowBroadcast(text);
    if (type == MIN_VERSION_BUMP && !Config::Inst().IsClientVersionValid(text))
        doors::Session::EndSession(
            "MinVersion bumped and need update", Call::Make<&VersionPrompts::ShowMinVersionDialog>(nullptr));
}

static std::string BroadcastTag(size_t number) { return "svrbroadcast" + ToText(number); }

static bool IsBroadcastPopupOpen(size_t number) {
    return UIManager::Inst().DialogPackageWithTagExists(doors::Popups::GetGenericPopupTag(BroadcastTag(number)));
}

// Shows a message of the servers in front of all dialogs. Several messages may be open at once.
void GatewaySession::ShowBroadcast(Text text) {
    PendingOrder::HideNoAnswerPopups();
    for (size_t i = 0; i < mBroadcasts.size(); ++i)
        if (mBroadcasts[i] == text && (IsBroadcastPopupOpen(i) || std::ranges::count(mUnreadBroadcasts, i) > 0)) return;
    mBroadcasts.emplace_back(text);
    OpenBroadcast(mBroadcasts.size() - 1);
}

void GatewaySession::OpenBroadcast(size_t number) {
    const std::string tag = BroadcastTag(number), place = "dialogs." + tag;
    // some texts read the message from the first place, others from the second
    for (const std::string& each : {place, std::string("dialogs.svrbroadcast")})
        Context::Root().SetPlainText(each + ".msg", mBroadcasts[number]);
    doors::Popups::Show({.Tag = tag,
        .Callback = PopupCall::Make<&GatewaySession::OnBroadcastAnswer>(this, number),
        .ContextPath = "/" + place,
        .ContextString = "/dialog.messagebox.svrbroadcast"});
}

// When the view changes, all messages are closed. Those that the player hasn't answered are shown again in the new
// view.
void GatewaySession::OnBroadcastAnswer(Text button, size_t number) {
    if (button.empty() && IsViewClosing()) mUnreadBroadcasts.push_back(number);
}

void GatewaySession::ShowUnreadBroadcasts() {
    for (const size_t number : std::exchange(mUnreadBroadcasts, {}))
        if (!mBroadcasts[number].empty()) OpenBroadcast(number);
}

// An empty message from the servers closes all earlier ones.
void GatewaySession::CloseBroadcasts() {
    for (size_t i = 0; i < mBroadcasts.size(); ++i) {
        mBroadcasts[i].clear();
        UIManager::Inst().CloseDialogWithTag(doors::Popups::GetGenericPopupTag(BroadcastTag(i)));
    }
}

void GatewaySession::DispatchBase(Tokens line) {
    if (line.empty() || IsDisposed() || CommsEvents::IsDisconnecting()) return;
    if (doors::RootView::IsInitialBaseDataLoaded()) log.Info("dispatchBase: [", WithoutPasses(JoinTokens(line)), "]");
    if (mLines->Dispatch(line) || line[0].starts_with(' ')) return;
    if (!ScriptManager::Inst().Dispatch(line) && mRootView) mRootView->Get<ServerLineRouter>().Dispatch(line);
    if (line[0] == "ista") OnTutorialState.Raise();
    if (line[0] == "hs") OnBaseLoaded();
}

void GatewaySession::OnBaseLoaded() {
    CachedFrameworkCallManager::Inst().OnGameReady(*mFrameworkComms);
    mFirstTimeMetrics->OnBaseLoaded();
    OnLive.Raise();
}

}  // namespace qd
