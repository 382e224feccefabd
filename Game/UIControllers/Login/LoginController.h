#pragma once
#include "Game/Accounts/GameLoginController.h"

namespace qd {

// Shows a button for each way to sign in. While the player is being signed in, says so. `GameLoginController` opens and
// closes this window.
class LoginController : public LoginWindow {
    DESCRIBED(LoginController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<SceneObject>, MenuSceneObject);
    REQUIRED_FIELD(WeakRef<SceneObject>, LoadingSceneObject);
    FIELD(WeakRef<SceneObject>, FacebookButton);
    FIELD(WeakRef<SceneObject>, ZMLButton);
    FIELD(WeakRef<SceneObject>, GoogleButton);
    FIELD(WeakRef<SceneObject>, SteamButton);
    FIELD(WeakRef<SceneObject>, GuestButton);
    METHOD(OnGuestPressed);
    METHOD(OnZELLoginPressed);
    METHOD(OnFBLoginPressed);
    METHOD(OnGoogleLoginPressed);
    METHOD(OnAppleLoginPressed);
    METHOD(OnSteamPressed);
    DESCRIBED_END

    void Init() override;
    void SetLoadingState(bool isLoading) override;
    bool ProcessInput(ACTION_TYPE action) override;
    void OnGuestPressed() { SignIn(proto::AuthPlatform::guest); }
    void OnZELLoginPressed() { SignIn(proto::AuthPlatform::zmp); }
    void OnFBLoginPressed() { SignIn(proto::AuthPlatform::fbg); }
    void OnGoogleLoginPressed() { SignIn(proto::AuthPlatform::gpl); }
    void OnAppleLoginPressed() { SignIn(proto::AuthPlatform::aso); }
    void OnSteamPressed() { SignIn(proto::AuthPlatform::stm); }
private:
    static constexpr Logger log = Log::GetLoggerForClass<LoginController>();
    void SignIn(proto::AuthPlatform platform);
    void ShowState();
    bool mIsLoading = false;
};

}  // namespace qd
