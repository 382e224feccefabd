#include "Game/Session/GatewaySession.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/Session.h"
#include "Game/Session/RootView.h"
#include "Lib/Core/ClientProperties.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Comms/GatewayConnection.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Culture.h"
#include "Platform/Device/Secrets.h"
#include "QDProto/Gateway.h"

namespace qd {

GatewaySession::GatewaySession() : mGatewayComms(New<GameServiceProvider>()) {
    mGatewayComms->OnConnectionChanged.Add<&GatewaySession::OnGatewayConnectionChanged>(this);
    mGatewayComms->OnAuthenticated.Add<&GatewaySession::OnGatewayAuthenticated>(this);
    mGatewayComms->OnBroadcastMessage.Add<&GatewaySession::OnGatewayBroadcastMessage>(this);
    mBaseComms = New<BaseGatewayConnection>(*mGatewayComms, *this);
    NOT_BUILT("Game.InitComms: the sector, framework and social channels, AnalyticsService.Init");
}
void GatewaySession::Dispose() {
    if (IsDisposed()) return;
    Disposable::Dispose();
    mGatewayComms->SetUserTriggeredDisconnect(true);
    mGatewayComms->SendDisconnectToGateway();
    SafeDispose(mBaseComms);
    mGatewayComms->Dispose();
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
void GatewaySession::DispatchBase(std::span<const std::string_view> tokens) {
    const std::string_view code = tokens.empty() ? std::string_view() : tokens[0];
    if (code == "clsj" && tokens.size() > 1) {          // a document with commas of its own
        std::string json(tokens[1]);
        for (const std::string_view part : tokens.subspan(2)) (json += ',') += part;
        ClientSettingsManager::Inst().LoadServerSettingsFromJSON(json);
    } else if (code == "cls" && tokens.size() > 2) {    // a value may have commas, too
        std::string value(tokens[2]);
        for (const std::string_view part : tokens.subspan(3)) (value += ',') += part;
        ClientSettingsManager::Inst().LoadServerSetting(tokens[1], value);
    } else if (code == "abt") {
        OnTestGroups.Raise();
    } else if (code == "ista") {
        OnTutorialState.Raise();
    } else if (code == "hs") {
        OnLive.Raise();
    } else if (View) {
        View->DispatchBase(tokens);
    }
}
void GatewaySession::DispatchPrivateMessaging(std::string_view line) { NOT_BUILT("PrivateMessageController.Dispatch", line); }
void GatewaySession::DispatchSocialFriends(std::string_view line) { NOT_BUILT("FriendsController.Dispatch", line); }

void GatewaySession::OnGatewayBroadcastMessage(int type, std::string_view text) {
    log.Info("OnGatewayBroadcastMessage Type: ", type, ", Message: ", text);
    if (type != 1) return NOT_BUILT("GameEventManager.ShowMinVersionDialog", type);
    Context::Root().SetPlainText("dialogs.svrbroadcast.msg", text);
    doors::Popups::Add({.Tag = "svrbroadcast" + ToText(Clock::Seconds()), .ContextPath = "dialogs.svrbroadcast", .ContextString = "/dialog.messagebox.svrbroadcast"});
}

}  // namespace qd
