#pragma once
#include "Game/Accounts/GameLoginController.h"
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/LinkToGoogleInitData.h"
#include "Game/UIControllers/Accounts/AccountLinkingDialog.h"

namespace qd {

// Opened by features that need a Google account. Signs in with the one that is linked to this base, or offers to link
// one. Then the game reloads and calls `OnLoginComplete`, which the feature has passed in.
class LoginControllerGoogleOnly : public DialogController {
    DESCRIBED(LoginControllerGoogleOnly, DialogController)
    METHOD(GoogleButtonClicked);
    DESCRIBED_END
public:
    void InitDialog(LinkToGoogleInitData& record) { mCallbackOnLoginComplete = record.OnLoginComplete; }
    void GoogleButtonClicked();
private:
    static constexpr Logger log = Log::GetLoggerForClass<LoginControllerGoogleOnly>();
    void OnGetActiveLinks(const FrameworkResponse& response);
    void OnUserLoggedInReadyForReload(const LoginData& data, LoginResult result);
    static void OnAccountSwitchComplete(Ref<Call> onLoginComplete);
    const Ref<PendingOrder> mAsking = New<PendingOrder>();
    Ref<Call> mCallbackOnLoginComplete;
};

}  // namespace qd
