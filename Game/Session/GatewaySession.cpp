#include "Game/Session/GatewaySession.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Session/RootView.h"
#include "Lib/Core/ClientProperties.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Lib/Engine/Comms/GatewayConnection.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Culture.h"
#include "Platform/Device/Secrets.h"
#include "QDProto/Gateway.h"

namespace qd {

GatewaySession::GatewaySession() : mGatewayComms(New<GameServiceProvider>()), mPlatformComms(New<AndroidPlatformComms>()) {
    mGatewayComms->OnAuthenticated.Add<&GatewaySession::OnGatewayAuthenticated>(this);
    mGatewayComms->OnConnectionChanged.Add<&GatewaySession::OnGatewayConnectionChanged>(this);
    mGatewayComms->OnBroadcastMessage.Add<&GatewaySession::OnGatewayBroadcastMessage>(this);
    mPelorixComms = New<PelorixGatewayConnection>(*mGatewayComms, *this);
    mFrameworkComms = New<FrameworkGatewayConnection>(*mGatewayComms);
    mBaseComms = New<BaseGatewayConnection>(*mGatewayComms, *this);
    mSectorComms = New<SectorGatewayConnection>(*mGatewayComms, *this);
    mPlatformComms->SetFrameworkComms(mFrameworkComms.Get());
    NOT_BUILT("AnalyticsService.Init");
}
void GatewaySession::Dispose() {
    if (IsDisposed()) return;
    Disposable::Dispose();
    mGatewayComms->SetUserTriggeredDisconnect(true);
    mGatewayComms->SendDisconnectToGateway();
    SafeDispose(mPlatformComms);
    SafeDispose(mPelorixComms);
    SafeDispose(mFrameworkComms);
    SafeDispose(mBaseComms);
    SafeDispose(mSectorComms);
    mGatewayComms->Dispose();
}
void GatewaySession::SetRootView(RootView& rootView, GameState& gameState) {
    mRootView = &rootView;
    mGameState = &gameState;
}

void GatewaySession::Connect() {
    const Config& config = Config::Inst();
    mGatewayComms->Connect(config.GATEWAY_SERVER_HOSTNAME_SSL, config.GATEWAY_SERVER_IP_SSL, config.GATEWAY_SERVER_PORTS_SSL());
}
void GatewaySession::OnGatewayConnectionChanged(bool isConnected) {
    if (!isConnected) return;
    log.Info("Connected to gateway, requesting authentication");
    mGatewayComms->SendPingRepeating(PING_DURATION_GATEWAY);
    const Config& config = Config::Inst();
    mGatewayComms->Authenticate(ClientProperties::GetDevicePlatform(), config.SOCIAL_NETWORK, ClientProperties::GetDistributionPlatform(), config.AUTH_TYPE,
        config.AUTH_DATA, config.CLIENT_IP);
}

// ---- The answer to the sign-in: "LOGIN_SUCCESS_GUEST|data" ----

struct GatewaySession::LoginCode {
    std::string_view Code, RefusedBecause;              // the key of a text; empty: it goes by whether the answer says "authenticated"
};
const GatewaySession::LoginCode GatewaySession::LOGIN_CODES[] = {
    {"LOGIN_SUCCESS", {}}, {"LOGIN_SUCCESS_GUEST", {}}, {"INVALID_LOGIN", "accountlink_loginfail"}, {"SUSPENDED", "user_banned_title"},
    {"CLOSED_BETA", "login_fail_closed_beta"}, {"INSTALL_FAILURE", "install_failed"},
};

void GatewaySession::OnGatewayAuthenticated(const proto::AuthenticationResponse& response) {
    const std::string_view answer = response.code.Specified() ? std::string_view(*response.code) : std::string_view();
    const size_t bar = answer.find('|');
    std::string code;
    AppendUpper(code, answer.substr(0, bar));
    log.Info("Authentication Response. Success: ", *response.authenticated, ", IsNew: ", *response.isNew, ", Code: ", code);      // what follows the bar may be a secret

    const auto* known = std::ranges::find(LOGIN_CODES, code, &LoginCode::Code);
    if (known == std::end(LOGIN_CODES) && !code.empty()) log.Remote("ERROR.Game.OnGatewayAuthenticated.LoginCode", "Unknown login code: ", code);
    if (!*response.authenticated || (known != std::end(LOGIN_CODES) && !known->RefusedBecause.empty())) {
        GatewayConnection::ClearGatewayNodeId();
        OnRefused.Raise(known != std::end(LOGIN_CODES) && !known->RefusedBecause.empty() ? known->RefusedBecause : "accountlink_loginfail");
        return;
    }
    if (code == "LOGIN_SUCCESS_GUEST" && bar != answer.npos && !Secrets::Set("GuestToken", std::string(answer.substr(bar + 1))))
        log.Warn("The guest account can't be kept beyond this run");
    if (response.redirectNodeId.Specified() && !response.redirectNodeId->empty()) {
        GatewayConnection::SetGatewayNodeId(*response.redirectNodeId);
        return doors::Session::ReloadGame("Gateway redirecting to correct node...");
    }
    Config::Inst().SESSION_ID = *response.sessionId;
    Config::Inst().SetPlayerId(*response.playerid);
    OnAuthenticated.Raise();
}

// ---- The base ----

void GatewaySession::JoinBase() {
    mBaseComms->ConnectToBase(Config::Inst().USER_ID);
    mBaseComms->PingRepeating(PING_DURATION_BASE);
}
void GatewaySession::DispatchBase(std::span<const Text> line) {
    if (line.empty() || CommsEvents::IsDisconnecting()) return;
    if (doors::RootView::IsInitialBaseDataLoaded()) log.Info("dispatchBase: [", JoinTokens(line), "]");
    try {
        const Text code = line[0];
        if (code == "clsj" && line.size() > 1) ClientSettingsManager::Inst().LoadServerSettingsFromJSON(JoinTokens(line, 1));    // commas of its own
        else if (code == "cls" && line.size() > 2) ClientSettingsManager::Inst().LoadServerSetting(line[1], JoinTokens(line, 2));
        else {
            if (mRootView) mRootView->DispatchBase(line);
            if (code == "abt") OnTestGroups.Raise();
            if (code == "ista") OnTutorialState.Raise();
            if (code == "hs") OnLive.Raise();
        }
    } catch (const std::exception& error) {
        log.Error("Failed processing message: ", JoinTokens(line));
        log.Remote("CRITICAL.Game.DispatchBase", "Failed processing base message (see log for info). Stack Top: ",
            ExceptionUtil::GetTopLineForLog(error), " Error: ", error);
    }
}

// ---- Maps and social services ----

void GatewaySession::DispatchMeta(Text line, std::span<const Text> tokens, int mapId) { NOT_BUILT("RootView.DispatchMeta", line, tokens, mapId); }
void GatewaySession::DispatchPrivateMessaging(Text text) { NOT_BUILT("RootView.DispatchPrivateMessaging", text); }
void GatewaySession::DispatchSocialFriends(Text text) { NOT_BUILT("RootView.DispatchSocialFriends", text); }
void GatewaySession::DispatchChat(Text text) { NOT_BUILT("RootView.DispatchChat", text); }
void GatewaySession::DispatchBProxy(Text text) { NOT_BUILT("RootView.DispatchBProxy", text); }
void GatewaySession::DispatchAlliance(Text text) { NOT_BUILT("RootView.DispatchAlliance", text); }
void GatewaySession::DispatchGameInfo(Text text) { NOT_BUILT("RootView.DispatchGameInfo", text); }
void GatewaySession::DispatchOnlineStatus(Text text) { NOT_BUILT("RootView.DispatchOnlineStatus", text); }

void GatewaySession::OnGatewayBroadcastMessage(int type, std::string_view text) {
    log.Info("OnGatewayBroadcastMessage Type: ", type, ", Message: ", text);
    if (type != 1) return NOT_BUILT("GameEventManager.ShowMinVersionDialog", type);
    Context::Root().SetPlainText("dialogs.svrbroadcast.msg", text);
    doors::Popups::Add({.Tag = "svrbroadcast" + ToText(Clock::Seconds()), .ContextPath = "dialogs.svrbroadcast", .ContextString = "/dialog.messagebox.svrbroadcast"});
}

}  // namespace qd
