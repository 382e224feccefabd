// How `UserAccountManager` signs in with each provider. Nothing here may log a token, the title of a page or a name.
#include "Game/Accounts/UserAccountManager.h"
#include "Game/Accounts/UsernamePasswordForm.h"
#include "Game/Comms/Phone/GameClientManager.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/SystemMessage.h"
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Process/ThreadManager.h"
#include "Lib/Core/Utils/CommandLineArgs.h"
#include "Lib/Engine/Components/Web/WebView.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Device/Phone.h"
#include "Platform/Device/PhoneServices.h"
#include "Platform/Device/Preferences.h"
#include "Platform/Device/Secrets.h"

namespace qd {

using proto::AuthPlatform;
static constexpr std::string_view ACCESS_TOKEN = "access_token", AUTH_CODE = "auth_code", ID_TOKEN = "id_token",
                                  SIGNED_REQUEST = "signed_request";
// Keys of `Secrets`, the device's protected store.
static constexpr std::string_view GUEST_TOKEN = "GuestToken", USERNAME_PASSWORD = "temp_username_password";

const UserAccountManager::Provider UserAccountManager::PROVIDERS[] = {
    // clang-format off
    {AuthPlatform::fbg, &UserAccountManager::FacebookInit, &UserAccountManager::FacebookLogout},
    {AuthPlatform::zmp, &UserAccountManager::StartWebViewLogin, &UserAccountManager::ClearWebviewCookies},
    {AuthPlatform::no_auth, &UserAccountManager::NoAuthInit},
    {AuthPlatform::ios, nullptr},  // Game Center doesn't exist on this phone
    {AuthPlatform::mock, &UserAccountManager::MockInit},
    {AuthPlatform::gpl, &UserAccountManager::GoogleInit, &UserAccountManager::GoogleLogout},
    {AuthPlatform::guest, &UserAccountManager::GuestInit},
    {AuthPlatform::stm, &UserAccountManager::StartWebViewLogin, &UserAccountManager::ClearWebviewCookies},
    {AuthPlatform::login, &UserAccountManager::TempUsernamePasswordInit, &UserAccountManager::TempUsernamePasswordLogout},
    {AuthPlatform::aso, &UserAccountManager::StartWebViewLogin, &UserAccountManager::ClearWebviewCookies},
    // clang-format on
};

const UserAccountManager::Provider* UserAccountManager::FindProvider(AuthPlatform platform) {
    const Provider* found = std::ranges::find(PROVIDERS, platform, &Provider::Platform);
    return found == std::end(PROVIDERS) ? nullptr : found;
}

void UserAccountManager::Complete(AuthPlatform platform, Text authType, Text authData) {
    SetLoginData(platform, authType, authData);
    OnLoginSuccessful(platform);
}

// ---- Answers from the phone's app ----

void UserAccountManager::OnTokenFromPhone(AuthPlatform platform, Text authType, Text token) {
    if (token == "unsupported") DisableNetwork(platform);
    if (token.empty() || token == "unsupported" || token == "cancel") return OnLoginFailed(platform);
    if (platform == AuthPlatform::gpl) mLastLoginTimeGoogle = Clock::UnixMilliseconds();
    Complete(platform, authType, token);
}

void UserAccountManager::OnGoogleLogin(Text token) { Inst().OnTokenFromPhone(AuthPlatform::gpl, AUTH_CODE, token); }

void UserAccountManager::OnFacebookWebLogin(Text token) {
    Inst().OnTokenFromPhone(AuthPlatform::fbg, ACCESS_TOKEN, token);
}

void UserAccountManager::OnZMLWebLogin(Text token) { Inst().OnTokenFromPhone(AuthPlatform::zmp, ACCESS_TOKEN, token); }

void UserAccountManager::OnAppleSSOLogin(Text token) { Inst().OnTokenFromPhone(AuthPlatform::aso, ID_TOKEN, token); }

void UserAccountManager::OnCancelWebLogin(Text) { Inst().OnLoginCancelled(); }

void UserAccountManager::ListenToPhone() {
    GameClientManager::On("OnGoogleLoginComplete").SetFunction<&UserAccountManager::OnGoogleLogin>();
    GameClientManager::On("GoogleWebLogin").SetFunction<&UserAccountManager::OnGoogleLogin>();
    GameClientManager::On("FacebookWebLogin").SetFunction<&UserAccountManager::OnFacebookWebLogin>();
    GameClientManager::On("ZMLWebLogin").SetFunction<&UserAccountManager::OnZMLWebLogin>();
    GameClientManager::On("AppleWebLogin").SetFunction<&UserAccountManager::OnAppleSSOLogin>();
    GameClientManager::On("CancelWebLogin").SetFunction<&UserAccountManager::OnCancelWebLogin>();
}

// ---- Google ----

void UserAccountManager::GoogleInit() {
    DebugUtils::Assert(!mGoogleLoginDisabled, "Request to login via google but google login is currently unsupported");
    ExpectAnswer();
    // The phone can open Google's window only between two frames.
    ThreadManager::RunInMainThread([] { Inst().RequestGoogleLogin(); });
}

void UserAccountManager::RequestGoogleLogin() {
    try {
        Phone::Invoke(PhoneClass::INTERFACE, "EngineLoginRequest", {Config::Inst().GOOGLE_CLIENT_ID, AUTH_CODE});
    } catch (const std::exception& error) {
        mGoogleLoginDisabled = true;
        log.Remote("Critical.Error.PlatformLogin_GooglePlay: Failed to Call Native Code", error);
        OnLoginFailed(AuthPlatform::gpl);
    }
}

void UserAccountManager::GoogleLogout() {
    try {
        Phone::Invoke(PhoneClass::INTERFACE, "EngineLogoutRequest");
    } catch (const std::exception& error) {
        log.Remote("CRITICAL.UserAccountManager.GoogleLogout", "Failed to call native code: ", error);
    }
}

// ---- The social network ----

void UserAccountManager::FacebookInit() {
    if (!Phone::Social) return OnLoginFailed(AuthPlatform::fbg);
    ExpectAnswer();
    if (Phone::Social->IsInitialised()) return OnFacebookInitialised();
    Phone::Social->Initialise(
        Config::Inst().FB_APPID, "en_US", Call::Make<&UserAccountManager::OnFacebookInitialised>(this));
}

void UserAccountManager::OnFacebookInitialised() {
    Phone::Social->SetDataOptions({"LDU"}, 0, 0);
    if (Phone::Social->IsSignedIn()) return OnFacebookLogin();
    Phone::Social->SignIn(
        {"email", "user_friends"}, CallWith<Text>::Make<&UserAccountManager::FacebookLoginCallback>(this));
}

void UserAccountManager::FacebookLoginCallback(Text problem) {
    mIsFailureShown = problem.empty() && !Phone::Social->IsSignedIn();  // a player who has cancelled needs no message
    if (problem.empty()) return OnFacebookLogin();
    log.Remote("Error.PlatformLogin_Facebook.FacebookLoginCallback", problem);
    OnLoginFailed(AuthPlatform::fbg);
}

void UserAccountManager::OnFacebookLogin() {
    const std::string token = Phone::Social->IsSignedIn() ? Phone::Social->AccessToken() : "";
    if (!token.empty()) return Complete(AuthPlatform::fbg, ACCESS_TOKEN, token);
    log.Error("User not logged into Facebook. Possibly cancelled by user");
    OnLoginFailed(AuthPlatform::fbg);
}

void UserAccountManager::FacebookLogout() {
    if (Phone::Social && Phone::Social->IsSignedIn()) Phone::Social->SignOut();
    else
        log.Warn("ERROR.UserAccountManager.FacebookLogout. Failed to logout to facebook as user is already logged out");
}

// ---- Guests, and players of a developer's server ----

void UserAccountManager::GuestInit() {
    const std::string token = Secrets::Get(GUEST_TOKEN);
    if (token.empty()) log.Warn("No guest token found. Creating new guest account");
    Complete(AuthPlatform::guest, "guestid", token);
}

void UserAccountManager::SaveGuestToken(Text token) {
    if (!Secrets::Set(GUEST_TOKEN, std::string(token))) log.Warn("The guest account can't be kept beyond this run");
}

void UserAccountManager::ClearGuestToken() { (void)Secrets::Set(GUEST_TOKEN, ""); }

void UserAccountManager::MockInit() {
    Complete(AuthPlatform::mock, "mockid",
        CommandLineArgs::Inst().GetOption("mockid", ToText(Preferences::GetInt("pref_mock_id", 1000))));
}

void UserAccountManager::NoAuthInit() { Complete(AuthPlatform::no_auth, "", Config::Inst().USER_ID); }

void UserAccountManager::TempUsernamePasswordInit() {
    if (const std::string known = Secrets::Get(USERNAME_PASSWORD); !known.empty())
        return Complete(AuthPlatform::login, "login", known);
    HideLoadingScreen();
    const auto form = New<LoginUsernamePasswordDialogInitData>();
    form->UsernameMinChars = form->PasswordMinChars = 1;
    form->UsernameMaxChars = form->PasswordMaxChars = 999;
    form->CompleteCallback = CallWith<const UsernamePasswordResult&>::Make<&UserAccountManager::OnUsernamePassword>(
        this);
    if (!UIManager::Inst().QueueDialog(form)) OnLoginFailed(AuthPlatform::login);
}

void UserAccountManager::OnUsernamePassword(const UsernamePasswordResult& typed) {
    if (!typed.Result) return OnLoginFailed(AuthPlatform::login);
    ShowLoadingScreen();
    const std::string authData = typed.Username + typed.Password;
    Complete(AuthPlatform::login, "login", authData);
    (void)Secrets::Set(USERNAME_PASSWORD, authData);
}

void UserAccountManager::TempUsernamePasswordLogout() { (void)Secrets::Set(USERNAME_PASSWORD, ""); }

// ---- Sign-ins on a provider's page ----

enum class LoginPageResult { NOTHING, SUCCESS, CANCEL, PROBLEM };

static bool WasCancelled(std::string_view title) {
    return title == "CANCEL" || title == WebView::WEBVIEW_CLOSED_STRING;
}

// Reads the result of a login from the title of the provider's page. After a successful login, the whole title is
// the player's credential.
static LoginPageResult ReadZmlTitle(std::string_view& title) {
    if (WasCancelled(title)) return LoginPageResult::CANCEL;
    const bool isToken = !title.empty()
        && std::ranges::all_of(title, [](unsigned char c) { return std::isxdigit(c) != 0; });
    return isToken ? LoginPageResult::SUCCESS : LoginPageResult::NOTHING;
}

static LoginPageResult ReadAppleTitle(std::string_view& title) {
    if (WasCancelled(title)) return LoginPageResult::CANCEL;
    if (!title.starts_with("code=")) return LoginPageResult::NOTHING;
    title.remove_prefix(5);
    return LoginPageResult::SUCCESS;
}

static LoginPageResult ReadSteamPageTitle(std::string_view& title) {
    if (title.find("success:") != title.npos) return LoginPageResult::SUCCESS;
    if (EqualIgnoringCase(title, "false") || EqualIgnoringCase(title, "cancel")
        || title == WebView::WEBVIEW_CLOSED_STRING)
        return LoginPageResult::CANCEL;
    return EqualIgnoringCase(title, "error") ? LoginPageResult::PROBLEM : LoginPageResult::NOTHING;
}

struct UserAccountManager::WebLogin {
    AuthPlatform Platform;
    std::string Config::* Page;
    Text AuthType;
    LoginPageResult (*Read)(Text& title);
};

const UserAccountManager::WebLogin UserAccountManager::WEB_LOGINS[] = {
    {AuthPlatform::zmp, &Config::ZML_LOGIN_PAGE_URL, ACCESS_TOKEN, &ReadZmlTitle},
    {AuthPlatform::aso, &Config::APPLE_LOGIN_URL, ID_TOKEN, &ReadAppleTitle},
    {AuthPlatform::stm, &Config::STEAM_LOGIN_URL, SIGNED_REQUEST, &ReadSteamPageTitle},
};

bool UserAccountManager::IsNetworkDisabled(AuthPlatform platform) const {
    if (GetLoginData(platform).State == LoginState::Disabled) return true;
    if (platform == AuthPlatform::gpl) return !Phone::Has(PhoneClass::INTERFACE, "EngineLoginRequest");
    if (platform == AuthPlatform::fbg) return !Phone::Social || !Phone::Social->CanSignIn();
    const WebLogin* login = std::ranges::find(WEB_LOGINS, platform, &WebLogin::Platform);
    return login != std::end(WEB_LOGINS) && (Config::Inst().*login->Page).empty();
}

void UserAccountManager::HideLoadingScreen() {
    mHasHiddenLoadingScreen = doors::Hud::IsLoadingScreenActive();
    doors::Hud::DisableLoadingScreen();
}

void UserAccountManager::ShowLoadingScreen() {
    if (std::exchange(mHasHiddenLoadingScreen, false)) doors::Hud::EnableLoadingScreen(ViewType::Loading);
}

void UserAccountManager::StartWebViewLogin() {
    const WebLogin* login = std::ranges::find(WEB_LOGINS, mRunning, &WebLogin::Platform);
    const std::string& page = Config::Inst().*login->Page;
    if (page.empty()) return OnLoginFailed(mRunning);
    mWebLogin = login;
    HideLoadingScreen();
    WebView::Inst().Load(page, Call::Make<&UserAccountManager::OnWebViewLoaded>(this),
        Call::Make<&UserAccountManager::OnWebViewClosed>(this));
}

void UserAccountManager::OnWebViewLoaded() {
    WebView::Inst().PageTitle(WebView::TextCall::Make<&UserAccountManager::OnPageTitle>(this));
}

void UserAccountManager::OnWebViewClosed() { OnPageTitle(WebView::WEBVIEW_CLOSED_STRING); }

void UserAccountManager::OnPageTitle(Text title) {
    if (!mWebLogin) return;
    const WebLogin& login = *mWebLogin;
    const LoginPageResult result = login.Read(title);
    if (result == LoginPageResult::NOTHING) return;  // this page isn't the last one of the login
    const std::string authData(title);               // copied, as the page that owns the title is closed next
    CloseWebLogin();
    if (result == LoginPageResult::CANCEL) {
        mIsFailureShown = true;  // the player has cancelled, and needs no message
        return OnLoginFailed(login.Platform);
    }
    if (result == LoginPageResult::PROBLEM) {
        doors::SystemMessages::Show({.Text = "accountlogin_error_steam",
            .Button = "pre_accept",
            .OnButton = Call::Make<&UserAccountManager::FailLogin>(this, login.Platform),
            .BackKey = SystemMessage::Back::PRESSES_BUTTON});
        return;
    }
    ShowLoadingScreen();
    Complete(login.Platform, login.AuthType, authData);
}

void UserAccountManager::FailLogin(AuthPlatform platform) {
    doors::SystemMessages::Remove();
    mIsFailureShown = true;
    OnLoginFailed(platform);
}

void UserAccountManager::CloseWebLogin() {
    if (std::exchange(mWebLogin, nullptr)) WebView::Inst().Disable();
}

void UserAccountManager::ClearWebviewCookies() { WebView::Inst().Disable(); }  // closing the page deletes its cookies

}  // namespace qd
