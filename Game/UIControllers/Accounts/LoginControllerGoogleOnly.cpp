#include "Game/UIControllers/Accounts/LoginControllerGoogleOnly.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/Session.h"
#include "Game/UIControllers/Accounts/AccountLink.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(LoginControllerGoogleOnly)

using proto::AuthPlatform;

void LoginControllerGoogleOnly::GoogleButtonClicked() {
    log.Info("GoogleButtonClicked");
    FrameworkGatewayConnection* framework = doors::Session::FrameworkComms();
    if (framework && mAsking->Begin({}))
        framework->GetActiveLinks(FrameworkCall::Make<&LoginControllerGoogleOnly::OnGetActiveLinks>(this));
}

void LoginControllerGoogleOnly::OnGetActiveLinks(const FrameworkResponse& response) {
    mAsking->End();
    Json json;
    const bool isRead = response.Successful && ParseJson(response.Data, json) && json.is_object();
    const Json links = isRead ? json["activeLinks"] : Json();
    if (!links.is_array()) {
        if (!response.Successful) log.Error("OnGetActiveLinks:: FrameworkResponse Success = false");
        else log.Remote("CRITICAL.OnGetActiveLinks.ValidateLinks", "Could not get activeLinks from json");
        return void(doors::Popups::Show(
            {.Tag = "linking", .Title = "[/s.dialog_mr_title]", .Message = "[/s.accountlink_fail_recieve]"}));
    }
    if (std::ranges::find(links, Json("gpid")) == links.end()) {
        log.Info("No Google account linked to this base");
        const auto linking = New<AccountLinkingInitData>();
        linking->Network = AuthPlatform::gpl;
        linking->IsForGoogleOnly = true;
        Close();  // closes first, since this dialog would cover the next one
        return void(UIManager::Inst().QueueDialog(linking));
    }
    log.Info("This base has a Google account linked");
    UserAccountManager::Inst().Login(
        AuthPlatform::gpl, LoginResultCall::Make<&LoginControllerGoogleOnly::OnUserLoggedInReadyForReload>(this));
}

void LoginControllerGoogleOnly::OnUserLoggedInReadyForReload(const LoginData& data, LoginResult result) {
    if (!TakeAccount(data, result)) return;
    // The session keeps this call, since the dialog won't exist after the reload.
    doors::Session::CallAfterReload(
        Call::Make<&LoginControllerGoogleOnly::OnAccountSwitchComplete>(nullptr, mCallbackOnLoginComplete));
    doors::Session::ReloadGame("Switch to Google Account");
}

void LoginControllerGoogleOnly::OnAccountSwitchComplete(Ref<Call> onLoginComplete) {
    log.Info("OnAccountSwitchComplete");
    const AuthPlatform primary = GameLoginController::Inst().PrimaryLoginType();
    if (primary != AuthPlatform::gpl)
        log.Error("Current Account Type ", primary, " does not match expected type AuthPlatform.gpl");
    if (onLoginComplete) onLoginComplete->Process();
}

}  // namespace qd
