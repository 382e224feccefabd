#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Core/Singleton.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Event.h"
#include "QDProto/Enumerations.h"

namespace qd {

struct UsernamePasswordResult;

enum class LoginState { Uninitialised, LoggedIn, LoggedOut, Disabled };
enum class LoginResult { Invalid, Success, Failed, Cancelled, UserChanged, Error, Busy };

// The player's account at one platform.
struct LoginData {
    proto::AuthPlatform SocialNetwork = proto::AuthPlatform::none;
    LoginState State = LoginState::Uninitialised;
    std::string AuthType = {};
    std::string AuthData = {};  // the credential; never log it
    int64_t LastLoginTime = 0;  // seconds since 1970
};
using LoginResultCall = CallWith<const LoginData&, LoginResult>;
using LoginResultCallback = Ref<LoginResultCall>;

// Signs the player in with one identity provider at a time, and keeps their credentials for all providers. It exists
// until the game is closed, so that a login survives a reload. Main thread.
class UserAccountManager : public Singleton<UserAccountManager> {
    using AuthPlatform = proto::AuthPlatform;
    using Text = std::string_view;
public:
    // For how many seconds a login is valid before the player must sign in anew.
    static constexpr int64_t LOGIN_TIMEOUT = 1800, GOOGLE_LOGIN_TIMEOUT = 300;
    // A provider without a login page must answer within this number of seconds, since the loading screen hides by
    // itself after 60 seconds.
    static constexpr double ANSWER_SECONDS = 50;

    UserAccountManager();
    static void OpenDoors();  // also registers the handlers for messages from the phone's app

    // The callback gets the result once. While another login is running, the result is `Busy` for `Login` and `Failed`
    // for `RequestRefreshToken`.
    void Login(AuthPlatform network, LoginResultCallback callback);
    void RequestRefreshToken(AuthPlatform network, LoginResultCallback callback);  // only Google supports this
    bool IsFailureShown() const { return mIsFailureShown; }  // the player knows already that the last login failed
    void AbandonLogin();  // doesn't process the login's callback, as its owner is gone
    bool LoginInProcess() const { return mRunning != AuthPlatform::none; }
    void LogoutOfAccountType(AuthPlatform platform);

    LoginData GetLoginData(AuthPlatform platform) const;
    void SetLoginData(AuthPlatform platform, Text authType, Text authData);
    void SetLoginState(AuthPlatform platform, LoginState state);
    void DisableNetwork(AuthPlatform platform);  // not offered any more for the rest of the run
    // true if the provider was disabled or this device doesn't support it
    bool IsNetworkDisabled(AuthPlatform platform) const;
    void ForceFullLoginOnNextAttempt_GUEST() { SetLoginState(AuthPlatform::guest, LoginState::LoggedOut); }
    void SetGoogleLoginToForced() { SetLoginState(AuthPlatform::gpl, LoginState::LoggedOut); }
    int64_t TimeSinceLastLogin_Google() const;  // milliseconds

    // The key of the guest account, which comes from the gateway. A player who loses it loses the account.
    void SaveGuestToken(Text token);
    void ClearGuestToken();

    int PlayerInstallTime = 0;  // when the player installed the game, in seconds since 1970
    // the player has signed in to another account while the game runs
    Event<const LoginData&, LoginResult> OnLoginChanged;

private:
    static constexpr Logger log = Log::GetLoggerForClass<UserAccountManager>();
    struct Provider {
        proto::AuthPlatform Platform;
        void (UserAccountManager::*Login)();             // null: the login fails
        void (UserAccountManager::*Logout)() = nullptr;  // null: the provider doesn't have to be informed
    };
    static const Provider PROVIDERS[];
    static const Provider* FindProvider(AuthPlatform platform);
    struct WebLogin;
    static const WebLogin WEB_LOGINS[];

    LoginData* Find(AuthPlatform platform);
    bool IsFresh(const LoginData& data) const;
    void Begin(AuthPlatform network, LoginResultCallback callback);
    void ExpectAnswer();
    void OnNoAnswer(int login);
    void OnLoginSuccessful(AuthPlatform network) { OnLoginComplete(network, LoginResult::Success); }
    void OnLoginFailed(AuthPlatform network) { OnLoginComplete(network, LoginResult::Failed); }
    // The player has cancelled in the phone's app. This ends the running login, at whichever provider it is.
    void OnLoginCancelled();
    void OnLoginComplete(AuthPlatform network, LoginResult result);
    void Complete(AuthPlatform platform, Text authType, Text authData);

    // ---- The phone's app ----

    static void ListenToPhone();
    static void OnGoogleLogin(Text token);
    static void OnFacebookWebLogin(Text token);
    static void OnZMLWebLogin(Text token);
    static void OnAppleSSOLogin(Text token);
    static void OnCancelWebLogin(Text);
    void OnTokenFromPhone(AuthPlatform platform, Text authType, Text token);

    // ---- The providers ----

    void GoogleInit();
    void RequestGoogleLogin();
    void GoogleLogout();
    void FacebookInit();
    void OnFacebookInitialised();
    void FacebookLoginCallback(Text problem);
    void OnFacebookLogin();
    void FacebookLogout();
    void GuestInit();
    void MockInit();
    void NoAuthInit();
    void TempUsernamePasswordInit();
    void OnUsernamePassword(const UsernamePasswordResult& typed);
    void TempUsernamePasswordLogout();

    // ---- Providers with a login page, whose title tells the result ----

    void HideLoadingScreen();  // as the loading screen would cover the page on which the player signs in
    // Shows the loading screen again if `HideLoadingScreen` has hidden it.
    void ShowLoadingScreen();
    void StartWebViewLogin();
    void OnWebViewLoaded();
    void OnWebViewClosed();
    void OnPageTitle(Text title);
    void FailLogin(AuthPlatform platform);  // called once the player has closed the error message
    void CloseWebLogin();
    void ClearWebviewCookies();

    std::vector<LoginData> mLoginData;
    AuthPlatform mRunning = AuthPlatform::none;
    LoginResultCallback mLoginCompleteCallback;
    bool mIsFailureShown = false;
    int mLoginNumber = 0;
    const WebLogin* mWebLogin = nullptr;  // the provider whose login page is open; null: none
    int64_t mLastLoginTimeGoogle = 0;     // milliseconds since 1970
    bool mGoogleLoginDisabled = false;    // calling the phone's app has failed before
    bool mHasHiddenLoadingScreen = false;
};

}  // namespace qd
