#include "Game/Controllers/Base/SocialInviteSystemController.h"
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/ViewType.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Json.h"
#include "QDProto/Enumerations.h"

namespace qd {

static constexpr Logger inviteLog = Log::GetLoggerForClass<SocialInviteSystemController>();

void SocialInviteSystemController::Init() {
    BaseObjectController::Init();
    Node().SetItem("code", "0000");
}
void SocialInviteSystemController::OnPropertySet(Text name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    if (name == "points") (void)value.Read(mPoints);
    if (name != "redeemed" || !value.Read(mReedemed)) return;
    if (std::exchange(mSwitchingAccount, false)) OpenSocialDialog();
}

void SocialInviteSystemController::RequestCode() {
    FrameworkGatewayConnection* framework = doors::Session::FrameworkComms();
    if (framework && !std::exchange(mCodeRequested, true)) framework->GetInviteCode(FrameworkCall::Make<&SocialInviteSystemController::CallbackSocialInviteCode>(this));
}
void SocialInviteSystemController::CallbackSocialInviteCode(const FrameworkResponse& response) {
    if (!response.Successful) {
        mCodeRequested = false;                         // it can be asked for again
        return inviteLog.Error("CallbackSocialInviteCode:: FrameworkResponse Success = false");
    }
    Json answer;
    if (!ParseJson(response.Data, answer) || !answer.is_object()) return;
    const auto code = answer.find("code");
    if (code == answer.end() || !code->is_string()) return inviteLog.Remote("CRITICAL.CallbackSocialInviteCode.code", "Could not get code from json");
    Node().SetPlainText("code", code->get_ref<const std::string&>());
}

void SocialInviteSystemController::OpenSocialDialog() {
    const bool isAllowed = doors::RootView::FeatureState(GameFeatureController::FLAG_SOCIAL_INVITES) != 0 && mReedemed == 0
        && doors::Accounts::PrimaryLoginType() != proto::AuthPlatform::guest && doors::RootView::TutorialState() == TutorialStateType::Inactive;
    if (isAllowed && !UIManager::Inst().DialogPackageWithTagExists("SocialCodeInput"))
        UIManager::Inst().QueueDialog("SocialCodeInput", "UIAssets/Templates/NUX/SupportDialogs/SocialCodeDialog.template", DialogLoadCall::EmptyCall(), 1, 0);
}
void SocialInviteSystemController::CallbackAccountSwitchComplete() {
    if (mReedemed == UNKNOWN) mSwitchingAccount = true;
    else OpenSocialDialog();
}

}  // namespace qd
