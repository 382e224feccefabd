#pragma once
#include "Game/Accounts/UserAccountManager.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Base class of the window in which the player chooses how to sign in. In the window's template, this component is on
// the root object.
class LoginWindow : public DialogController {
public:
    virtual void Init() = 0;  // shows the logins that can be used now
    virtual void SetLoadingState(bool isLoading) = 0;
};
struct LoginWindowInitData : DialogInitProperties {
    void OnDialogLoaded(DialogController* dialog) override;  // passes the window to the `GameLoginController`
};
class PlayNowWindow : public DialogController {
public:
    virtual void Init(Ref<Call> playNow, Ref<Call> login) = 0;  // the window calls one of them, once
};

// Decides with which provider the player signs in, at the start and after each failure. The provider whose login
// succeeds is the primary login until the game is closed. Main thread.
class GameLoginController : public Singleton<GameLoginController> {
    using AuthPlatform = proto::AuthPlatform;
public:
    static constexpr std::string_view PREFS_KEY_ACCOUNT_TYPE = "AuthType", PREFS_ACCOUNT_LOGOUT = "HasLoggedOut";
    static constexpr int64_t GOOGLE_LOGIN_REFRESH_INTERVAL = 3'000'000;  // milliseconds

    GameLoginController();
    // Connects the functions in `doors::Accounts`, and the handlers for messages from the phone's app. Call this before
    // the app sends its first message, which may be the player's login.
    static void OpenDoors();

    // Signs the player in with the provider that they used last, or with Google if there is none. If that fails, or
    // if the player has signed out, they choose a provider.
    void InitAccountLogin(LoginResultCallback onSignedIn);
    void InitLoginDialog();
    void InitPlayNowDialog() { InitLoginDialog(); }
    void OnPlayNowDialogLoaded(SceneObject* dialog);

    AuthPlatform PrimaryLoginType() const { return mPrimaryLoginType; }
    // Chooses the provider whose login record is sent to the game server. Does nothing if the player has never signed
    // in with this provider.
    void SetPrimaryLoginType(AuthPlatform platform);
    bool PrimaryLoginSet() const { return mPrimaryLoginType != AuthPlatform::none; }
    Event<AuthPlatform> OnPrimaryLoginTypeChanged;

    void RequestRefreshToken(AuthPlatform network, LoginResultCallback callback) {
        UserAccountManager::Inst().RequestRefreshToken(network, std::move(callback));
    }
    void OverrideLoginCallback(LoginResultCallback callback);
    // If the Google login is too old, renews it and returns true. `waitingRequest` is processed after the renewal, or
    // after a few seconds without an answer.
    bool HandleGoogleLoginRefresh(Ref<Call> waitingRequest);

    enum class By { PLAYER, GAME };
    void LogoutFromAccount(By by);       // the next start asks how to sign in
    void SetLoginCancelled(bool value);  // if true, the next failure opens the login window without a message

    // Saves the provider with which the next start of the game signs in.
    void SaveLoginPreference() const;
    void ClearLoginPreference() const;
    std::string PlayerPrefsAccountType() const;
    void ClearFacebookPrefs() const;
    void CloseWindow();

    // ---- For the login window ----

    void OnLoginDialogLoaded(DialogController* dialog);
    void OnLoginButtonClicked(AuthPlatform network);
    void OnLoginDialogCancelled();  // the player has pressed the Back key

private:
    static constexpr Logger log = Log::GetLoggerForClass<GameLoginController>();
    void InitDefaultLogin();
    bool HasRequiredLoginNetwork() const;
    bool AttemptPreviousLogin();
    void Login(AuthPlatform network);
    void LoginAfterWarning(AuthPlatform network);
    void OnPlayNowPressed() { Login(AuthPlatform::guest); }
    void OnLoginComplete(const LoginData& data, LoginResult result);
    void ShowLoginFailedDialog(std::string_view textKey);
    void OnLoginFailedDialogClosed();
    bool RequiresGoogleLoginRefresh() const;
    void OnGoogleRefreshComplete(const LoginData& data, LoginResult result);
    void SendWhatWaitedForGoogle();
    void OnLoginChangedEvent(const LoginData& data, LoginResult result);
    void Quit();
    static void OnGoogleReconnectRequired(std::string_view);
    bool IsWindowOpen() const { return mLoginController && !mLoginController->IsDisposed(); }

    AuthPlatform mPrimaryLoginType = AuthPlatform::none;
    // The saved provider with which this run began. `mock`: there was none.
    AuthPlatform mPreviousLoginNetwork = AuthPlatform::mock;
    bool mAccountSwitchWarningShown = false;
    bool mLoginFailureFromCancel = true;
    WeakRef<LoginWindow> mLoginController;
    LoginResultCallback mCompletionCallback;
    std::vector<Ref<Call>> mWaitingForGoogle;
    RunningTimer mGoogleWaitTimer;
    std::optional<double> mGoogleAskedAt;
    bool mIsCoveredForGoogle = false;  // the loading screen is shown until Google answers
};

}  // namespace qd
