#include "Game/Accounts/UserAccountManager.h"
#include "Game/Accounts/AuthPlatforms.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/Session.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Event/AnswerTimeout.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Platform/Base/Clock.h"

namespace qd {

using proto::AuthPlatform;

UserAccountManager::UserAccountManager() : mLoginData(static_cast<size_t>(AuthPlatform::aso)) {
    for (size_t i = 0; i < mLoginData.size(); ++i) {
        LoginData& data = mLoginData[i];
        data.SocialNetwork = static_cast<AuthPlatform>(i + 1);
        const AuthPlatforms::Row* row = AuthPlatforms::Find(data.SocialNetwork);
        if (row && row->IsAllowed && !(Config::Inst().*row->IsAllowed)) data.State = LoginState::Disabled;
    }
}

// ---- The state of each platform ----

LoginData* UserAccountManager::Find(AuthPlatform platform) {
    const size_t place = static_cast<size_t>(platform) - 1;  // less 1, as `none` has no entry
    return place < mLoginData.size() ? &mLoginData[place] : nullptr;
}

LoginData UserAccountManager::GetLoginData(AuthPlatform platform) const {
    const LoginData* data = const_cast<UserAccountManager*>(this)->Find(platform);
    return data ? *data : LoginData();
}

void UserAccountManager::SetLoginData(AuthPlatform platform, Text authType, Text authData) {
    LoginData* data = Find(platform);
    if (data && data->State != LoginState::Disabled)
        *data = {platform, LoginState::LoggedIn, std::string(authType), std::string(authData),
            Clock::UnixMilliseconds() / 1000};
}

void UserAccountManager::SetLoginState(AuthPlatform platform, LoginState state) {
    LoginData* data = Find(platform);
    if (data && data->State != LoginState::Disabled) data->State = state;
}

void UserAccountManager::DisableNetwork(AuthPlatform platform) {
    log.Info("DisableNetwork: ", platform);
    SetLoginState(platform, LoginState::Disabled);
}

int64_t UserAccountManager::TimeSinceLastLogin_Google() const {
    return Clock::UnixMilliseconds() - mLastLoginTimeGoogle;
}

// ---- Logins ----

void UserAccountManager::Login(AuthPlatform network, LoginResultCallback callback) {
    log.Info("Login: ", network);
    const LoginData data = GetLoginData(network);
    if (LoginInProcess()) {
        log.Warn("Login of ", mRunning, " still runs");
        if (callback) callback->Process(data, LoginResult::Busy);
        return;
    }
    Begin(network, std::move(callback));
    if (data.State == LoginState::Disabled) return OnLoginFailed(network);
    if (data.State == LoginState::LoggedIn && IsFresh(data)) return OnLoginSuccessful(network);
    const Provider* provider = FindProvider(network);
    if (provider && provider->Login) (this->*provider->Login)();
    else OnLoginFailed(network);
}

bool UserAccountManager::IsFresh(const LoginData& data) const {
    const int64_t elapsed = Clock::UnixMilliseconds() / 1000 - data.LastLoginTime;
    const int64_t limit = data.SocialNetwork == AuthPlatform::gpl ? GOOGLE_LOGIN_TIMEOUT - 1 : LOGIN_TIMEOUT;
    return elapsed >= 0 && elapsed <= limit && !data.AuthData.empty() && !doors::Session::IsTokenReconnect();
}

void UserAccountManager::RequestRefreshToken(AuthPlatform network, LoginResultCallback callback) {
    const bool isGoogle = network == AuthPlatform::gpl;
    if (!isGoogle)
        log.Remote("CRITICAL.Game.RequestRefreshToken",
            "Auth code requested for a platform which does not require it: ", network);
    if (!isGoogle || LoginInProcess()) {
        if (callback) callback->Process(GetLoginData(AuthPlatform::gpl), LoginResult::Failed);
        return;
    }
    log.Info("RequestRefreshToken");
    Begin(network, std::move(callback));
    GoogleInit();
}

void UserAccountManager::Begin(AuthPlatform network, LoginResultCallback callback) {
    mRunning = network;
    mIsFailureShown = false;
    mLoginCompleteCallback = std::move(callback);
    ++mLoginNumber;
}

// Lets the login fail if the provider doesn't answer in time. The time doesn't count while the provider's page covers
// the game.
void UserAccountManager::ExpectAnswer() {
    Scheduler::Inst().Register(
        New<AnswerTimeout>(Call::Make<&UserAccountManager::OnNoAnswer>(this, mLoginNumber), ANSWER_SECONDS));
}

void UserAccountManager::OnNoAnswer(int login) {
    if (login != mLoginNumber || !LoginInProcess()) return;
    log.Warn("There is no answer from ", mRunning);
    OnLoginFailed(mRunning);
}

void UserAccountManager::AbandonLogin() {
    mRunning = AuthPlatform::none;
    mLoginCompleteCallback = nullptr;
    CloseWebLogin();
}

void UserAccountManager::OnLoginComplete(AuthPlatform network, LoginResult result) {
    log.Info("OnLoginComplete: ", network, ", ", result);
    // If the game no longer waits for this login, there is nothing to do.
    if (network != mRunning || network == AuthPlatform::none)
        return log.Warn(
            "Critical.Error.UserAccountManger.OnLoginComplete No Callback Set : Callback not setup for Login Complete ",
            network);
    mRunning = AuthPlatform::none;
    mIsFailureShown |= result == LoginResult::Cancelled;
    CloseWebLogin();  // the page is still open if the answer came through the phone's app
    if (const auto callback = std::exchange(mLoginCompleteCallback, nullptr))
        callback->Process(GetLoginData(network), result);
}

void UserAccountManager::OnLoginCancelled() {
    log.Info("Got cancel for web login");
    CloseWebLogin();
    if (LoginInProcess()) OnLoginComplete(mRunning, LoginResult::Cancelled);
}

void UserAccountManager::LogoutOfAccountType(AuthPlatform platform) {
    log.Info("LogoutOfAccountType: ", platform);
    SetLoginState(platform, LoginState::LoggedOut);
    const Provider* provider = FindProvider(platform);
    if (!provider || platform == AuthPlatform::no_auth)
        log.Remote("ERROR.UserAccountManager.Logout", "Unknown account logout type: ", platform);
    else if (provider->Logout) (this->*provider->Logout)();
}

// ---- Functions for lower folders ----

static std::string AuthDataOf(AuthPlatform platform) {
    const LoginData data = UserAccountManager::Inst().GetLoginData(platform);
    return data.State == LoginState::LoggedIn ? data.AuthData : std::string();
}

void UserAccountManager::OpenDoors() {
    doors::Accounts::AuthDataOf.SetFunction<&qd::AuthDataOf>();
    ListenToPhone();
}

}  // namespace qd
