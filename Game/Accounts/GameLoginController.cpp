#include "Game/Accounts/GameLoginController.h"
#include "Game/Accounts/AuthPlatforms.h"
#include "Game/Accounts/PlayerInfo.h"
#include "Game/Comms/Phone/GameClientManager.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/SystemMessage.h"
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Process/ThreadManager.h"
#include "Lib/Engine/Event/AnswerTimeout.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Device/Preferences.h"

namespace qd {

using proto::AuthPlatform;
static constexpr const char *LOGIN_FAILED = "accountlink_loginfail",
                            *GAME_CENTER_FAILED = "pre_error_gamecenter_bad_state_customer_service";

GameLoginController::GameLoginController() {
    UserAccountManager::Inst().OnLoginChanged.Add<&GameLoginController::OnLoginChangedEvent>(this);
}

// ---- The primary login ----

void GameLoginController::SetPrimaryLoginType(AuthPlatform platform) {
    const LoginData data = UserAccountManager::Inst().GetLoginData(platform);
    if (data.State != LoginState::LoggedIn && data.State != LoginState::LoggedOut)
        return log.Warn("Cannot switch Primary Login Type to ", platform, ". This type is not currently logged in");
    mPrimaryLoginType = platform;
    Config::Inst().SetPlayerIdentity(platform, data.AuthType, data.AuthData);
    OnPrimaryLoginTypeChanged.Raise(platform);
    log.Info("PrimaryLoginType set to ", platform);
}

// ---- The login at the start ----

void GameLoginController::InitAccountLogin(LoginResultCallback onSignedIn) {
    log.Info("InitAccountLogin");
    mWaitingForGoogle.clear();
    mIsCoveredForGoogle = false;
    mGoogleWaitTimer = nullptr;
    UserAccountManager::Inst().AbandonLogin();
    mCompletionCallback = std::move(onSignedIn);
    InitDefaultLogin();
}

void GameLoginController::InitDefaultLogin() {
    if (HasRequiredLoginNetwork()) return Login(AuthPlatform::login);
    if (Preferences::GetInt(PREFS_ACCOUNT_LOGOUT) == 1) {
        log.Info("Account was previous logged out, showing login dialog");
        return InitLoginDialog();
    }
    if (!AttemptPreviousLogin()) Login(AuthPlatform::gpl);
}

bool GameLoginController::HasRequiredLoginNetwork() const { return Config::Inst().FORCE_USERNAME_PASSWORD_LOGIN; }

bool GameLoginController::AttemptPreviousLogin() {
    const std::string saved = PlayerPrefsAccountType();
    if (saved.empty()) return log.Info("Previous Login type not found in player prefs"), false;
    const AuthPlatform network = AuthPlatforms::ReadableStringToAuthPlatform(saved);
    const bool isForDevelopers = network == AuthPlatform::mock || network == AuthPlatform::no_auth;
    if (isForDevelopers && Config::Inst().BUILD_ENV != "sandbox")
        return log.Warn("Prev login was NONE (no_auth) with CFG_FINAL flag."), false;
    mPreviousLoginNetwork = network;
    Login(network);
    return true;
}

void GameLoginController::Login(AuthPlatform network) {
    UserAccountManager::Inst().Login(network, LoginResultCall::Make<&GameLoginController::OnLoginComplete>(this));
}

void GameLoginController::OnLoginComplete(const LoginData& data, LoginResult result) {
    log.Info("OnLoginComplete: ", data.SocialNetwork, ", ", result);
    if (result != LoginResult::Success) {
        if (IsWindowOpen()) mLoginController->Hide();
        if (result == LoginResult::Cancelled || UserAccountManager::Inst().IsFailureShown()) SetLoginCancelled(true);
        const bool isGameCenter = data.SocialNetwork == AuthPlatform::ios && mPreviousLoginNetwork == AuthPlatform::ios;
        return ShowLoginFailedDialog(isGameCenter ? GAME_CENTER_FAILED : LOGIN_FAILED);
    }
    SetPrimaryLoginType(data.SocialNetwork);
    SaveLoginPreference();  // saved at once, since the game may have to restart before the session begins
    if (const auto callback = std::exchange(mCompletionCallback, nullptr)) callback->Process(data, result);
    doors::Hud::PauseLoadingTexts(false);
}

void GameLoginController::OverrideLoginCallback(LoginResultCallback callback) {
    log.Warn("Another one hears of the next login");
    mCompletionCallback = std::move(callback);
}

// ---- Failed logins ----

void GameLoginController::ShowLoginFailedDialog(std::string_view textKey) {
    const bool isSilent = textKey == LOGIN_FAILED && mLoginFailureFromCancel;
    if (textKey == LOGIN_FAILED) SetLoginCancelled(true);
    if (isSilent) return OnLoginFailedDialogClosed();
    doors::Hud::DisableLoadingScreen();
    doors::SystemMessages::Show({.Text = std::string(textKey),
        .Button = "pre_accept",
        .OnButton = Call::Make<&GameLoginController::OnLoginFailedDialogClosed>(this),
        .BackKey = SystemMessage::Back::PRESSES_BUTTON});
}

void GameLoginController::OnLoginFailedDialogClosed() {
    doors::Hud::EnableLoadingScreen(ViewType::None);
    doors::SystemMessages::Remove();
    if (HasRequiredLoginNetwork())
        return ThreadManager::RunInMainThread([self = Ref(this)] { self->Login(AuthPlatform::login); });
    if (!IsWindowOpen()) return InitLoginDialog();
    doors::Hud::DisableLoadingScreen();
    mLoginController->Show();
    mLoginController->SetLoadingState(false);
}

void GameLoginController::SetLoginCancelled(bool value) {
    log.Info("LoginCancelled: ", value);
    mLoginFailureFromCancel = value;
}

// ---- The login window ----

void GameLoginController::InitLoginDialog() {
    if (IsWindowOpen()) return mLoginController->SetLoadingState(false);
    if (HasRequiredLoginNetwork()) return Login(AuthPlatform::login);
    doors::Hud::DisableLoadingScreen();
    OpenDialog<LoginWindowInitData>();
}

void LoginWindowInitData::OnDialogLoaded(DialogController* dialog) {
    GameLoginController::Inst().OnLoginDialogLoaded(dialog);
}

void GameLoginController::OnLoginDialogLoaded(DialogController* dialog) {
    mLoginController = dynamic_cast<LoginWindow*>(dialog);
    if (!mLoginController) return log.Error("There is no login window");
    mLoginController->Init();
    doors::Hud::PauseLoadingTexts(true);
}

void GameLoginController::OnLoginDialogCancelled() {
    if (IsWindowOpen()) mLoginController->SetLoadingState(true);
    doors::Session::DelayedGameQuit();
}

void GameLoginController::OnLoginButtonClicked(AuthPlatform network) {
    log.Info("OnLoginButtonClicked. Previous: ", mPreviousLoginNetwork, ", chosen: ", network,
        ", warned: ", mAccountSwitchWarningShown);
    CloseWindow();
    SetLoginCancelled(false);  // from now on, a failed login shows a message again
    doors::Hud::EnableLoadingScreen(ViewType::Loading);
    if (mPreviousLoginNetwork == AuthPlatform::mock || mPreviousLoginNetwork == network || mAccountSwitchWarningShown)
        return Login(network);
    mAccountSwitchWarningShown = true;
    doors::SystemMessages::Show({.Text = "pre_login_diff_account_warning",
        .Button = "pre_accept",
        .OnButton = Call::Make<&GameLoginController::LoginAfterWarning>(this, network),
        .BackKey = SystemMessage::Back::PRESSES_BUTTON});
}

void GameLoginController::LoginAfterWarning(AuthPlatform network) {
    doors::SystemMessages::Remove();
    Login(network);
}

void GameLoginController::OnPlayNowDialogLoaded(SceneObject* dialog) {
    auto* window = dialog ? dialog->Get<PlayNowWindow>() : nullptr;
    if (window)
        window->Init(Call::Make<&GameLoginController::OnPlayNowPressed>(this),
            Call::Make<&GameLoginController::InitLoginDialog>(this));
}

// ---- What is saved for the next run ----

std::string GameLoginController::PlayerPrefsAccountType() const { return Preferences::GetText(PREFS_KEY_ACCOUNT_TYPE); }

void GameLoginController::SaveLoginPreference() const {
    Preferences::Remove(PREFS_ACCOUNT_LOGOUT);
    if (mPrimaryLoginType == AuthPlatform::none || mPrimaryLoginType == AuthPlatform::no_auth)
        log.Warn("Cannot save account preference. Type not valid");
    else Preferences::SetText(PREFS_KEY_ACCOUNT_TYPE, AuthPlatforms::GetHumanReadableAuthPlatform(mPrimaryLoginType));
    Preferences::Save();
}

void GameLoginController::ClearLoginPreference() const {
    Preferences::Remove(PREFS_KEY_ACCOUNT_TYPE);
    Preferences::Save();
}

void GameLoginController::ClearFacebookPrefs() const {
    if (AuthPlatforms::ReadableStringToAuthPlatform(PlayerPrefsAccountType()) != AuthPlatform::fbg) return;
    for (std::string_view key : {"FBAccessTokenInformationKey", "com.facebook.sdk.v4.FBSDKAccessTokenInformationKey"})
        Preferences::Remove(key);
    Preferences::Save();
}

void GameLoginController::CloseWindow() {
    if (IsWindowOpen()) std::exchange(mLoginController, nullptr)->Close();
}

void GameLoginController::LogoutFromAccount(By by) {
    Preferences::SetInt(PREFS_ACCOUNT_LOGOUT, 1);
    Preferences::Save();
    if (by == By::PLAYER) mAccountSwitchWarningShown = true;
    if (PrimaryLoginSet()) UserAccountManager::Inst().LogoutOfAccountType(mPrimaryLoginType);
}

// ---- Renewing the Google login ----

bool GameLoginController::RequiresGoogleLoginRefresh() const {
    constexpr double PAUSE = 600;  // seconds until a failed renewal is tried again
    return mPrimaryLoginType == AuthPlatform::gpl
        && UserAccountManager::Inst().TimeSinceLastLogin_Google() > GOOGLE_LOGIN_REFRESH_INTERVAL
        && (!mGoogleAskedAt || Clock::Seconds() - *mGoogleAskedAt > PAUSE);
}

// Renews an old Google login before a request for friends or pictures is sent. Even if the renewal fails, the request
// is sent after a few seconds.
bool GameLoginController::HandleGoogleLoginRefresh(Ref<Call> waitingRequest) {
    constexpr double MAX_WAIT = 5;  // seconds
    const bool isRefreshing = !mWaitingForGoogle.empty();
    if (!isRefreshing && !RequiresGoogleLoginRefresh()) return false;
    mWaitingForGoogle.push_back(std::move(waitingRequest));
    if (isRefreshing) return true;
    log.Info("The Google login is too old");
    mGoogleAskedAt = Clock::Seconds();
    UserAccountManager::Inst().SetGoogleLoginToForced();
    mIsCoveredForGoogle = !doors::Hud::IsLoadingScreenActive()
        && KindOf(doors::RootView::CurrentViewType()).Display != DisplayMode::BATTLE;
    if (mIsCoveredForGoogle) doors::Hud::EnableLoadingScreen(ViewType::Loading);
    mGoogleWaitTimer = New<AnswerTimeout>(Call::Make<&GameLoginController::SendWhatWaitedForGoogle>(this), MAX_WAIT);
    UserAccountManager::Inst().Login(
        AuthPlatform::gpl, LoginResultCall::Make<&GameLoginController::OnGoogleRefreshComplete>(this));
    return true;
}

void GameLoginController::OnGoogleRefreshComplete(const LoginData& data, LoginResult result) {
    log.Info("OnGoogleRefreshComplete: ", result);
    if (result == LoginResult::Success) SetPrimaryLoginType(data.SocialNetwork);
    SendWhatWaitedForGoogle();
}

void GameLoginController::SendWhatWaitedForGoogle() {
    mGoogleWaitTimer = nullptr;
    if (std::exchange(mIsCoveredForGoogle, false)) doors::Hud::DisableLoadingScreen();
    for (const Ref<Call>& request : std::exchange(mWaitingForGoogle, {})) request->Process();
}

// ---- Logins that change during the game ----

void GameLoginController::OnLoginChangedEvent(const LoginData& data, LoginResult result) {
    log.Info("OnLoginChangedEvent: ", data.SocialNetwork, ", ", result);
    if (data.SocialNetwork != AuthPlatform::ios) return;
    if (result == LoginResult::UserChanged) doors::Session::ReloadGame("Game Center User changed. Switch to new User");
    if (result != LoginResult::Error) return;
    log.Error("GameCenter was logged in previously but an error has occurred");
    ClearLoginPreference();
    doors::SystemMessages::Show({.Text = GAME_CENTER_FAILED,
        .Button = "pre_exit",
        .OnButton = Call::Make<&GameLoginController::Quit>(this),
        .BackKey = SystemMessage::Back::QUITS});
}

void GameLoginController::Quit() { doors::Session::DelayedGameQuit(); }

void GameLoginController::OnGoogleReconnectRequired(std::string_view) {
    log.Info("Google reconnect required. Current account type: ", Inst().mPrimaryLoginType);
    if (Inst().mPrimaryLoginType == AuthPlatform::gpl) doors::Session::Logout();
}

static AuthPlatform PrimaryLoginTypeNow() { return GameLoginController::Inst().PrimaryLoginType(); }

static bool WaitForGoogle(Ref<Call> request) {
    return GameLoginController::Inst().HandleGoogleLoginRefresh(std::move(request));
}

void GameLoginController::OpenDoors() {
    UserAccountManager::OpenDoors();
    doors::Accounts::PrimaryLoginType.SetFunction<&PrimaryLoginTypeNow>();
    doors::Accounts::HandleGoogleLoginRefresh.SetFunction<&WaitForGoogle>();
    GameClientManager::On("SetPlayerInfo").SetFunction<&SetPlayerInfo>();
    GameClientManager::On("GoogleReconnectRequired").SetFunction<&GameLoginController::OnGoogleReconnectRequired>();
}

}  // namespace qd
