#include "Game/UIControllers/Accounts/SocialCodeDialogController.h"
#include "Game/Comms/AnalyticsService.h"
#include "Game/Doors/Session.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(SocialCodeDialogController)

void InviteCode::Redeem(std::string_view code, FrameworkCallback onAnswer) {
    if (FrameworkGatewayConnection* framework = doors::Session::FrameworkComms()) framework->PutInviteCode(WriteJson({{"code", code}}), std::move(onAnswer));
    else onAnswer->Process(FrameworkResponse{});
}
void InviteCode::LogSubmitted(std::string_view code) {
    const auto about = New<ValueMap>();
    about->Set("code", code);
    AnalyticsService::Inst().LogUI("invite_submit", about);
}

void SocialCodeDialogController::OnCreated() {
    DialogController::OnCreated();
    ShowFeedback({});
}
std::string SocialCodeDialogController::CurrentCode() const { return std::string(Trimmed(m_Code->GetValue())); }
void SocialCodeDialogController::ShowFeedback(std::string_view feedback) {
    m_Feedback->SetText(feedback);
    m_Accept->SetButtonEnabled(!mIsWaiting && !CurrentCode().empty());
}
void SocialCodeDialogController::OnAcceptClick() {
    if (!m_Accept->ButtonEnabled()) return;
    mIsWaiting = true;
    ShowFeedback("[/s.name_code_checking]");
    const std::string code = CurrentCode();
    InviteCode::Redeem(code, FrameworkCall::Make<&SocialCodeDialogController::OnCodeRedeemed>(this, code));
}
void SocialCodeDialogController::OnCodeRedeemed(const FrameworkResponse& response, std::string_view code) {
    mIsWaiting = false;
    if (!response.Successful) {
        log.Error("CallbackSocialInviteCode:: FrameworkResponse Success = false");
        return ShowFeedback("[/s.viral_social_code_error]");
    }
    InviteCode::LogSubmitted(code);
    Close();
}

}  // namespace qd
