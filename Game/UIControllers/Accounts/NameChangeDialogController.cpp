#include "Game/UIControllers/Accounts/NameChangeDialogController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Accounts/InviteCode.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/ProfanityFilter.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/Pointer.h"
#include "QDProto/Enumerations.h"

namespace qd {

DESCRIBE(NameChangeDialogController)

void NameChangeDialogController::OnCreated() {
    DialogController::OnCreated();
    mOwn = New<PlayerNameChange>(*m_Name);
    mOwn->OnTaken.Add<&NameChangeDialogController::Close>(this);
    mOwn->OnWaiting.Add<&NameChangeDialogController::RefreshButtons>(this);
    m_Name->OnChecked.Add<&NameChangeDialogController::RefreshButtons>(this);
    const bool hasRedeemed = Context::Root().GetValueOrElse("instances.base.SocialInviteSystem.redeemed", 0) != 0;
    // each player can use only one invitation code
    m_Invite->SetActive(doors::RootView::FeatureState(GameFeatureController::FLAG_SOCIAL_INVITES) != 0
        && doors::Accounts::PrimaryLoginType() != proto::AuthPlatform::guest && !hasRedeemed);
    RefreshButtons();
}

void NameChangeDialogController::OnFirstFrame() {
    DialogController::OnFirstFrame();
    Pointer::Shared().SetFocus(&m_Name->m_Field->Object());
}

void NameChangeDialogController::OnZelDestroy() {
    SafeDispose(mOwn);
    DialogController::OnZelDestroy();
}

// While the name field is empty, Escape closes the whole dialog instead of only taking the focus from the field.
void NameChangeDialogController::OnFrame() {
    DialogController::OnFrame();
    if (Input::Shared().WasKeyPressed(KeyCode::ESCAPE) && Pointer::Shared().IsTextFocused() && m_Name->Name().empty()
        && CurrentCode().empty() && !MisclickGuard::IsInputBlocked(&Object()))
        OnLaterClick();
}

std::string NameChangeDialogController::CurrentCode() const { return std::string(Trimmed(m_Code->GetValue())); }

void NameChangeDialogController::RefreshButtons() {
    const bool hasCode = !CurrentCode().empty();
    m_Accept->SetButtonEnabled(!mOwn->IsWaiting() && m_Name->IsFree() && (!hasCode || mCode == Code::VALID));
    m_Validate->SetButtonEnabled(hasCode && (mCode == Code::NONE || mCode == Code::INVALID));
}

void NameChangeDialogController::OnAcceptNameClick() {
    if (!m_Accept->ButtonEnabled()) return;
    const std::string code = CurrentCode();
    if (code.empty()) return mOwn->Take(m_Name->Name());
    if (!mAsking->Begin({}, Call::Make<&NameChangeDialogController::ResponseOnCodeTimeout>(this))) return;
    ShowCode(Code::HANDED_IN);
    InviteCode::Redeem(
        code, FrameworkCall::Make<&NameChangeDialogController::OnCodeRedeemed>(this, code), mIdReference);
}

void NameChangeDialogController::OnLaterClick() {
    if (doors::RootView::TutorialState() != TutorialStateType::Active) Close();
}

// ---- A friend's code ----

void NameChangeDialogController::ShowCode(Code state) {
    constexpr std::string_view TEXTS[] = {"", "[/s.name_code_checking]", "[/s.viral_social_code_error]",
        "[/s.name_code_valid]", "[/s.name_code_checking]"};
    mCode = state;
    m_CodeFeedback->SetText(TEXTS[static_cast<size_t>(state)]);
    RefreshButtons();
}

void NameChangeDialogController::OnValidateClick() {
    FrameworkGatewayConnection* framework = doors::Session::FrameworkComms();
    if (!m_Validate->ButtonEnabled() || !framework) return;
    const std::string code = CurrentCode();
    if (!mAsking->Begin({}, Call::Make<&NameChangeDialogController::ResponseOnCodeTimeout>(this))) return;
    ShowCode(Code::CHECKING);
    framework->CheckInviteCode(code, FrameworkCall::Make<&NameChangeDialogController::OnCodeChecked>(this, code));
}

void NameChangeDialogController::OnCodeChanged() {
    mAsking->End();
    ShowCode(Code::NONE);
}

// The server hasn't answered. If the code was already found valid, it can still be sent.
void NameChangeDialogController::ResponseOnCodeTimeout() {
    if (mCode == Code::CHECKING) ShowCode(Code::NONE);
    if (mCode == Code::HANDED_IN) ShowCode(Code::VALID);
}

void NameChangeDialogController::OnCodeChecked(const FrameworkResponse& response, std::string_view code) {
    if (!response.Successful) log.Error("CallbackValidateInviteCode:: FrameworkResponse Success = false");
    if (mCode == Code::HANDED_IN || code != CurrentCode()) return;
    Json data;
    const bool isRead = response.Successful && ParseJson(response.Data, data) && data.is_object();
    mIdReference = isRead ? ToText(ToValue(data.value("referringUserid", Json()))) : "";
    ShowCode(response.Successful ? Code::VALID : Code::INVALID);
    mAsking->End();
}

void NameChangeDialogController::OnCodeRedeemed(const FrameworkResponse& response, std::string_view code) {
    if (!response.Successful) {
        log.Error("CallbackSocialInviteCode:: FrameworkResponse Success = false");
        ShowCode(Code::INVALID);
        return mAsking->End();
    }
    mAsking->End();
    InviteCode::LogSubmitted(code);
    m_Code->SetValue("");
    m_Invite->SetActive(false);
    RefreshButtons();
    // While the code was sent, the player may have typed another name, which perhaps isn't free.
    if (m_Name->IsFree()) mOwn->Take(m_Name->Name());
}

static const RegisteredDialog NAME_DIALOGS[] = {
    {"TutNameChange", 1, 0, "UIAssets/NUX/SupportDialogs/NameChangeDialog.template",
        &RegisteredDialogs::Add<NameChangeDialogController, NameChangeInitData>},
};
static const RegisteredDialogs NAME(NAME_DIALOGS);

}  // namespace qd
