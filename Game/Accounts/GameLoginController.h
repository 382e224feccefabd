#pragma once
#include "Game/Accounts/UserAccountManager.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// What the sign-in asks of its windows; their components lie on the root of the templates.
class LoginWindow : public DialogController {
public:
    virtual void Init() = 0;                           // offers what can be used now
    virtual void SetLoadingState(bool isLoading) = 0;  // a login runs
};
struct LoginWindowInitData : DialogInitProperties {
    void OnDialogLoaded(DialogController* dialog) override;  // tells the `GameLoginController`
};
class PlayNowWindow : public DialogController {
public:
    virtual void Init(Ref<Call> playNow, Ref<Call> login) = 0;  // one of them is called, once
};

// Decides with which provider the player signs in, at the start and after each failure, and knows the one that counts:
// the primary login. It stays for the whole run. Main thread.
class GameLoginController : public Singleton<GameLoginController> {
    using AuthPlatform = proto::AuthPlatform;
public:
    static constexpr std::string_view PREFS_KEY_ACCOUNT_TYPE = "AuthType", PREFS_ACCOUNT_LOGOUT = "HasLoggedOut";
    static constexpr int64_t GOOGLE_LOGIN_REFRESH_INTERVAL = 3'000'000;  // milliseconds

    GameLoginController();
    // Opens the doors of the account manager, too; call it before the phone says anything.
    static void OpenDoors();

    // Signs the player in as last time, else with Google, else with what they choose. The callback hears of the login
    // that succeeds.
    void InitAccountLogin(LoginResultCallback onSignedIn);
    void InitLoginDialog();
    void InitPlayNowDialog() { InitLoginDialog(); }  // a start only needs the login window
    void OnPlayNowDialogLoaded(SceneObject* dialog);

    AuthPlatform PrimaryLoginType() const { return mPrimaryLoginType; }
    // whose record the gateway gets; ignored where the player never signed in
    void SetPrimaryLoginType(AuthPlatform platform);
    bool PrimaryLoginSet() const { return mPrimaryLoginType != AuthPlatform::none; }
    Event<AuthPlatform> OnPrimaryLoginTypeChanged;

    void RequestRefreshToken(AuthPlatform network, LoginResultCallback callback) {
        UserAccountManager::Inst().RequestRefreshToken(network, std::move(callback));
    }
    void OverrideLoginCallback(LoginResultCallback callback);
    // True when the Google login is too old; then the request waits for a new one, but not for long.
    bool HandleGoogleLoginRefresh(Ref<Call> waitingRequest);

    enum class By { PLAYER, GAME };
    void LogoutFromAccount(By by);       // the next start asks how to sign in
    void SetLoginCancelled(bool value);  // then the next failure leads to the window without a message

    // What the next start begins with.
    void SaveLoginPreference() const;  // the player has signed in
    void ClearLoginPreference() const;
    std::string PlayerPrefsAccountType() const;
    void ClearFacebookPrefs() const;
    void CloseWindow();

    // ---- For the login window ----

    void OnLoginDialogLoaded(DialogController* dialog);
    void OnLoginButtonClicked(AuthPlatform network);
    void OnLoginDialogCancelled();  // the Back key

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
    AuthPlatform mPreviousLoginNetwork = AuthPlatform::mock;  // of the saved preference, once it was used
    bool mAccountSwitchWarningShown = false;
    bool mLoginFailureFromCancel = true;
    WeakRef<LoginWindow> mLoginController;
    LoginResultCallback mCompletionCallback;
    std::vector<Ref<Call>> mWaitingForGoogle;
    RunningTimer mGooglePatience;
    std::optional<double> mGoogleAskedAt;
    bool mIsCoveredForGoogle = false;  // by the loading screen
};

}  // namespace qd
