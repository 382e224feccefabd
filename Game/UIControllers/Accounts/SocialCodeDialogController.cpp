#include "Game/UIControllers/Accounts/SocialCodeDialogController.h"
#include "Game/Controllers/Base/SocialInviteSystemController.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/UIControllers/Accounts/InviteCode.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(SocialCodeDialogController)

void SocialCodeDialogController::OnCreated() {
    DialogController::OnCreated();
    ShowFeedback({});
}

std::string SocialCodeDialogController::CurrentCode() const { return std::string(Trimmed(m_Code->GetValue())); }

void SocialCodeDialogController::ShowFeedback(std::string_view feedback) {
    m_Feedback->SetText(feedback);
    m_Accept->SetButtonEnabled(!mOrder->IsWaiting() && !CurrentCode().empty());
}

void SocialCodeDialogController::OnAcceptClick() {
    if (!m_Accept->ButtonEnabled()) return;
    if (!mOrder->Begin({}, Call::Make<&SocialCodeDialogController::OnCodeChanged>(this))) return;
    ShowFeedback("[/s.name_code_checking]");
    const std::string code = CurrentCode();
    InviteCode::Redeem(code, FrameworkCall::Make<&SocialCodeDialogController::OnCodeRedeemed>(this, code));
}

void SocialCodeDialogController::OnCodeRedeemed(const FrameworkResponse& response, std::string_view code) {
    mOrder->End();
    if (!response.Successful) {
        log.Error("CallbackSocialInviteCode:: FrameworkResponse Success = false");
        return ShowFeedback("[/s.viral_social_code_error]");
    }
    InviteCode::LogSubmitted(code);
    Close();
}

void SocialCodeDialogController::Close() {
    // `IsDisposed` is true if the dialog closes because the session ends. Then the player will be asked again.
    if (!IsDisposed()) SocialInviteSystemController::NoteAnswered();
    DialogController::Close();
}

static const RegisteredDialog CODE_DIALOGS[] = {
    {"SocialCodeInput", 1, 0, "UIAssets/NUX/SupportDialogs/SocialCodeDialog.template",
        &RegisteredDialogs::Add<SocialCodeDialogController, SocialCodeInitData>},
};
static const RegisteredDialogs CODE(CODE_DIALOGS);

}  // namespace qd
