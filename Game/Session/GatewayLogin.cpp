#include "Game/Session/GatewayLogin.h"
#include "Game/Accounts/GameLoginController.h"
#include "Game/Comms/Phone/FBAppEvents.h"
#include "Game/Comms/Phone/FireBaseEvents.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/SupportInitData.h"
#include "Game/Doors/SystemMessage.h"
#include "Game/Session/GatewaySession.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Lib/Engine/Comms/GatewayConnection.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/Json.h"
#include "QDProto/Gateway.h"

namespace qd {

static void ForgetLogin() {
    GameLoginController::Inst().LogoutFromAccount(GameLoginController::By::GAME);
    GameLoginController::Inst().SetLoginCancelled(false);
}

// Saves the guest's token for the next login. Without the token, the guest would start as a new player.
static void SaveGuestToken(std::string_view token) {
    UserAccountManager::Inst().SaveGuestToken(token);
    UserAccountManager::Inst().ForceFullLoginOnNextAttempt_GUEST();
}

// ---- Reading the answer ----

struct GatewayLogin::Row {
    Text Code;
    Then (GatewayLogin::*Run)(const Answer& answer);
};

const GatewayLogin::Row GatewayLogin::CODES[] = {
    {"LOGIN_SUCCESS", &GatewayLogin::OnSuccess},
    {"LOGIN_SUCCESS_GUEST", &GatewayLogin::OnGuestSuccess},
    {"INVALID_LOGIN", &GatewayLogin::OnInvalidLogin},
    {"REFRESH_TOKEN_EXPIRED", &GatewayLogin::OnRefreshTokenExpired},
    {"INSTALL_FAILURE", &GatewayLogin::OnInstallFailure},
    {"SUSPENDED", &GatewayLogin::OnSuspended},
    {"CLOSED_BETA", &GatewayLogin::OnClosedBeta},
};

GatewayLogin::Answer::Answer(const proto::AuthenticationResponse& response)
    : IsAuthenticated(*response.authenticated), IsNew(*response.isNew), PlayerId(*response.playerid),
      Node(*response.redirectNodeId) {
    const Text text = *response.code;
    const size_t bar = text.find('|');
    AppendUpper(Code, text.substr(0, bar));
    if (bar != text.npos) Data = text.substr(bar + 1);
}

GatewayLogin::GatewayLogin(GatewaySession& session) : mSession(&session) {}

void GatewayLogin::OnAnswer(const proto::AuthenticationResponse& response) {
    const Answer answer(response);
    const std::string platform = ToText(Config::Inst().SOCIAL_NETWORK);
    Context::Root().SetItem("platformInfo.authPlatform", platform);
    Context::Root().SetItem("platformInfo.authPlatformStr", "[/s." + platform + "]");
    Config::Inst().SESSION_ID = *response.sessionId;
    log.Info("Authentication Response. Success: ", answer.IsAuthenticated, ", PlayerId: ", answer.PlayerId,
        ", IsNew: ", answer.IsNew, ", Code: ", answer.Code);
    UserAccountManager::Inst().PlayerInstallTime = *response.installTime;
    log.Info("player install time: ", *response.installTime);

    if (!answer.Node.empty()) return Redirect(answer);
    if (!answer.IsAuthenticated) GatewayConnection::ClearGatewayNodeId();
    if (!answer.Code.empty()) {
        const auto* row = std::ranges::find(CODES, answer.Code, &Row::Code);
        if (row == std::end(CODES))
            log.Remote("ERROR.Game.OnGatewayAuthenticated.LoginCode", "Unknown login code: ", answer.Code);
        else if ((this->*row->Run)(answer) == Then::STOP) return;
    }
    if (!answer.IsAuthenticated) return OnRefusedWithoutReason(answer);
    sIsTokenReconnect = false;
    if (answer.IsNew) FBAppEvents::LogRegistration(answer.PlayerId, platform);
    else FireBaseEvents::LogLoginEvent();
    mSession->OnGatewayAuthenticationComplete(answer.PlayerId, answer.IsNew);
}

void GatewayLogin::Redirect(const Answer& answer) {
    GatewayConnection::SetGatewayNodeId(answer.Node);
    // Servers for development run on one computer and differ by their ports, which follow from the number in a server's
    // name, such as 12 in "node12a".
    if (const size_t length = answer.Node.size(); Config::Inst().BUILD_ENV == "sandbox" && length > 2) {
        const Text digits = Text(answer.Node).substr(length - 3, 2);
        if (int number = 0; FromText(digits, number)) {
            log.Info("Setting local monolith id to redirect using different ports. ", digits, " | ", number);
            Config::Inst().LocalMonolithId = number;
        }
    }
    if (answer.IsAuthenticated) {
        if (answer.Code == "LOGIN_SUCCESS_GUEST") SaveGuestToken(answer.Data);
        GameLoginController::Inst().SaveLoginPreference();
    }
    doors::Session::ReloadForServer("Gateway redirecting to correct node...");
}

// ---- Answers with which the player can go on ----

GatewayLogin::Then GatewayLogin::OnSuccess(const Answer&) {
    log.Info("Received successfull login from framework");
    return Then::GO_ON;
}

GatewayLogin::Then GatewayLogin::OnGuestSuccess(const Answer& answer) {
    log.Info("Received successfull guest login from framework");
    SaveGuestToken(answer.Data);
    return Then::GO_ON;
}

// The server has refused the player's token, perhaps because it is too old. A player with a Google account is signed in
// once more, with a new token.
GatewayLogin::Then GatewayLogin::OnInvalidLogin(const Answer&) {
    log.Info("Framework returned invalid login");
    if (Config::Inst().SOCIAL_NETWORK != proto::AuthPlatform::gpl || sIsTokenReconnect) return Then::GO_ON;
    log.Remote("WARN.Game.OnGatewayAuthenticated", "First token failed, retrying with new token");
    sIsTokenReconnect = true;
    doors::Session::ReloadGame("Retrying with new token");
    return Then::STOP;
}

// The player has allowed the servers to use their Google account, but this permission has ended. Asks the player for it
// again.
GatewayLogin::Then GatewayLogin::OnRefreshTokenExpired(const Answer& answer) {
    log.Info("Requesting refresh token");
    GameLoginController::Inst().RequestRefreshToken(Config::Inst().SOCIAL_NETWORK,
        LoginResultCall::Make<&GatewayLogin::OnGoogleRefreshTokenReceived>(this, answer.PlayerId, answer.IsNew));
    return Then::STOP;
}

void GatewayLogin::OnGoogleRefreshTokenReceived(const LoginData& data, LoginResult result, Text playerId, bool isNew) {
    if (result != LoginResult::Success) {
        ForgetLogin();
        return doors::Session::ReloadGame("Failed request for refresh token");
    }
    log.Info("Received refresh token");
    mSession->FrameworkComms()->PutAuthorisationCode(
        WriteJson({{"auth_code", data.AuthData}, {"auth_platform", ToText(Config::Inst().SOCIAL_NETWORK)}}),
        FrameworkCall::Make<&GatewayLogin::OnRefreshTokenSentResponse>(this, playerId, isNew));
}

void GatewayLogin::OnRefreshTokenSentResponse(const FrameworkResponse& response, Text playerId, bool isNew) {
    log.Info("Refresh Token Sent. Success: ", response.Successful);
    if (response.Successful) mSession->OnGatewayAuthenticationComplete(playerId, isNew);
    else CommsEvents::OnCommsDisconnection.Raise("Invalid refresh token", "dc");
}

// ---- Answers that keep the player out ----

static void OnInstallFailedRetry(std::string_view) {
    ForgetLogin();
    doors::Session::ReloadGame("Install failed");
}

static void ShowInstallFailedMessage() {
    doors::Hud::DisableLoadingScreen();
    doors::Popups::Add({.Tag = "InstallFailed",
        .Title = "[/s.retry:U]",
        .Message = "[/s.install_failed]",
        .Buttons = {{.Label = "[/s.retry]", .Id = "Retry", .IsBackButtonDefault = true}},
        .Callback = PopupCall::Make<&OnInstallFailedRetry>(nullptr)});
}

GatewayLogin::Then GatewayLogin::OnInstallFailure(const Answer&) {
    log.Remote("ERROR.Game.OnGatewayAuthenticated.InstallFailure", "Unable to install user to game");
    GameLoginController::Inst().ClearLoginPreference();
    doors::Session::EndSession("Failed gateway authentication", Call::Make<&ShowInstallFailedMessage>(nullptr));
    return Then::STOP;
}

static void OnClosedBetaPopupClosed(std::string_view) {
    ForgetLogin();
    doors::Session::ReloadGame("Closed Beta. Account not included");
}

static void ShowClosedBetaMessage() {
    doors::Hud::DisableLoadingScreen();
    doors::Popups::AddError({.Tag = "closedbeta_invalid_account",
        .Title = "[/s.engine_generic_error:U]",
        .Message = "[/s.login_fail_closed_beta]",
        .Buttons = {{.Label = "[/s.ok]", .Id = "ok", .Type = ButtonType::Red, .IsBackButtonDefault = true}},
        .Callback = PopupCall::Make<&OnClosedBetaPopupClosed>(nullptr)});
}

GatewayLogin::Then GatewayLogin::OnClosedBeta(const Answer&) {
    GameLoginController::Inst().ClearLoginPreference();
    doors::Session::EndSession("Closed Beta. Account not included", Call::Make<&ShowClosedBetaMessage>(nullptr));
    return Then::STOP;
}

// The message for suspended players has a button for support. The dialog of support must open in front of the message.
static constexpr DialogInitLayerOverride SUSPENSION_LAYER{50, 1};

static void OpenSupportDialog(std::string_view button) {
    if (button == "write") OpenDialog<SupportInitData>();
}

// Shows why the player is suspended. The answer's data is {"timeleft": "3600", "message": "..."}. If no time is left,
// the player is suspended for ever.
GatewayLogin::Then GatewayLogin::OnSuspended(const Answer& answer) {
    log.Info("User is currently suspended");
    GameLoginController::Inst().ClearLoginPreference();
    Json data;
    const auto read = [&](const char* key) {
        const auto found = data.is_object() ? data.find(key) : data.end();
        return found == data.end() || !found->is_primitive() ? std::string() : ToText(ToValue(*found));
    };
    if (!ParseJson(answer.Data, data)) data = Json();
    int seconds = 0;
    if (const std::string timeLeft = read("timeleft"); !FromText(timeLeft, seconds))
        log.Remote("ERROR.Game.ShowSuspendedAuthMessage.Parse", "Failed to parse timeLeft parameter: ", timeLeft);
    std::string text = Context::Filled(
        seconds == 0 ? "[/s.user_banned_perm]" : "[/s.user_banned]", {StringUtil::FormatTime(seconds)});
    if (const std::string reason = read("message"); !reason.empty()) (text += "\n\n") += reason;
    else log.Warn("No reason for Suspended account");
    log.Info("User suspended: ", text);

    // plain text: placeholders in the message of the server are not replaced
    Context::Root().SetPlainText("dialogs.suspended.msg", text);
    mSession->OnRefused.Raise();
    doors::Hud::DisableLoadingScreen();
    // support gets this id with the player's message
    if (!answer.PlayerId.empty()) Config::Inst().SetPlayerId(answer.PlayerId);
    doors::Popups::Add({.Tag = "SUSPENDED_USER",
                           .Title = "[/s.user_banned_title]",
                           .Message = "[/dialogs.suspended.msg]",
                           .Buttons = {{.Label = "[/s.support_title]", .Id = "write"}},
                           .Callback = PopupCall::Make<&OpenSupportDialog>(nullptr),
                           .CanCloseOnButtonInput = false,
                           .QuitGameOnClose = true},
        SUSPENSION_LAYER);
    return Then::STOP;
}

static void ReloadAfterRefusal() { doors::Session::ReloadGame("FrameworkAuthFailedDialogClosed"); }

void GatewayLogin::OnRefusedWithoutReason(const Answer& answer) {
    log.Info("Gateway Authentication returned false. Login failed but no response code specified");
    log.Remote("Game.OnGatewayAuthenticated response.authenticated == false", answer.Code);
    mSession->OnRefused.Raise();
    GameLoginController::Inst().ClearLoginPreference();
    ForgetLogin();
    doors::Hud::DisableLoadingScreen();
    doors::SystemMessages::Show({.Text = "accountlink_loginfail",
        .Button = "pre_accept",
        .OnButton = Call::Make<&ReloadAfterRefusal>(nullptr),
        .BackKey = SystemMessage::Back::PRESSES_BUTTON});
}

}  // namespace qd
