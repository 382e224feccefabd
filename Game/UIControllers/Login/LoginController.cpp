#include "Game/UIControllers/Login/LoginController.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/MisclickGuard.h"

namespace qd {

DESCRIBE(LoginController)

using proto::AuthPlatform;

void LoginController::Init() {
    log.Info("Init");
    const std::pair<SceneObject*, AuthPlatform> buttons[] = {{FacebookButton.Get(), AuthPlatform::fbg},
        {ZMLButton.Get(), AuthPlatform::zmp}, {GoogleButton.Get(), AuthPlatform::gpl},
        {SteamButton.Get(), AuthPlatform::stm}, {GuestButton.Get(), AuthPlatform::guest}};
    for (const auto& [button, platform] : buttons)
        if (button && UserAccountManager::Inst().IsNetworkDisabled(platform)) button->SetActive(false);
    ShowState();
}

void LoginController::ShowState() {
    MenuSceneObject->SetActive(!mIsLoading);
    LoadingSceneObject->SetActive(mIsLoading);
}

void LoginController::SetLoadingState(bool isLoading) {
    if (std::exchange(mIsLoading, isLoading) == isLoading) return;
    if (isLoading) ShowState();
    else Init();  // the list of ways to sign in may have changed
}

void LoginController::SignIn(AuthPlatform platform) {
    log.Info("Chosen: ", platform);
    GameLoginController::Inst().OnLoginButtonClicked(platform);
    SetLoadingState(true);
}

bool LoginController::ProcessInput(ACTION_TYPE action) {
    if (action != ACTION_TYPE::GoBackDialog) return LoginWindow::ProcessInput(action);
    if (!mIsLoading && !MisclickGuard::HasJustClosed()) GameLoginController::Inst().OnLoginDialogCancelled();
    return true;
}

}  // namespace qd
