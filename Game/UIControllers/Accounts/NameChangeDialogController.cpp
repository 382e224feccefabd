#include "Game/UIControllers/Accounts/NameChangeDialogController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Accounts/InviteCode.h"
#include "Game/UIControllers/Dialogs/DialogList.h"
#include "Game/Utils/ProfanityFilter.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Base/TypeInfo.h"
#include "QDProto/Enumerations.h"

namespace qd {

DESCRIBE(NameChangeDialogController)

static char32_t ValidateNameCharacter(std::string_view text, int, char32_t typed) { return ProfanityFilter::Inst().ValidateNameCharacter(text, typed); }
// As it travels.
static std::string WithUnderscores(std::string_view name) {
    std::string text(name);
    std::ranges::replace(text, ' ', '_');
    return text;
}

void NameChangeDialogController::OnCreated() {
    DialogController::OnCreated();
    m_Name->Validate.SetFunction<&ValidateNameCharacter>();
    doors::RootView::OnNameValidate.Add<&NameChangeDialogController::OnNameValidate>(this);
    m_Invite->SetActive(doors::RootView::FeatureState(GameFeatureController::FLAG_SOCIAL_INVITES) != 0 && doors::Accounts::PrimaryLoginType() != proto::AuthPlatform::guest);
    ShowState(Name::NONE);
}
std::string NameChangeDialogController::CurrentName() const { return std::string(Trimmed(m_Name->GetValue())); }
std::string NameChangeDialogController::CurrentCode() const { return std::string(Trimmed(m_Code->GetValue())); }

void NameChangeDialogController::ShowState(Name state) {
    constexpr std::string_view TEXTS[] = {"", "[/s.name_short]", "[/s.name_long]", "[/s.name_checking]", "[/s.engine_name_change_error]", "[/s.name_free]"};
    mState = state;
    Context::Scratch().SetItem("i0", ProfanityFilter::Inst().MaxNameChar);
    m_Feedback->SetText(Context::Scratch().Process(TEXTS[static_cast<size_t>(state)]));
    RefreshButtons();
}
void NameChangeDialogController::RefreshButtons() {
    const bool hasCode = !CurrentCode().empty();
    m_Accept->SetButtonEnabled(mState == Name::FREE && (!hasCode || mCode == Code::VALID));
    m_Validate->SetButtonEnabled(hasCode && (mCode == Code::NONE || mCode == Code::INVALID));
}
void NameChangeDialogController::OnNameChanged() {
    const std::string name = CurrentName();
    const ProfanityFilter& filter = ProfanityFilter::Inst();
    const bool isShort = static_cast<int>(Utf16Length(name)) < filter.MinNameChar, isLong = !isShort && !filter.IsCorrectSizeBaseName(name);
    mNameCheckTimer = isShort || isLong ? 0 : mCheckDelay;
    ShowState(isShort ? Name::SHORT : isLong ? Name::LONG : Name::CHECKING);
}
void NameChangeDialogController::OnFrame() {
    constexpr float ASK_AGAIN = 5;
    if (mNameCheckTimer <= 0 || (mNameCheckTimer -= TimeManager::GetDt()) > 0) return;
    const std::string name = CurrentName();
    const ProfanityFilter& filter = ProfanityFilter::Inst();
    if (!filter.IsAcceptableBaseName(name)) return ShowState(Name::TAKEN);
    mNameCheckTimer = ASK_AGAIN;                        // the answer may be lost, or the connection
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms()) comms->ValidatePlayerName(name);
}
void NameChangeDialogController::OnNameValidate(std::string_view name, bool isFree) {
    if (mState != Name::CHECKING || WithUnderscores(name) != WithUnderscores(CurrentName())) return;       // it is about what was typed before
    mNameCheckTimer = 0;
    ShowState(isFree ? Name::FREE : Name::TAKEN);
}
void NameChangeDialogController::OnAcceptNameClick() {
    if (!m_Accept->ButtonEnabled()) return;
    const std::string code = CurrentCode();
    if (code.empty()) return TakeName();
    ShowCode(Code::HANDED_IN);
    InviteCode::Redeem(code, FrameworkCall::Make<&NameChangeDialogController::OnCodeRedeemed>(this, code));
}
void NameChangeDialogController::TakeName() {
    doors::RootView::BaseComms()->ChangePlayerName(CurrentName());
    Close();
}
void NameChangeDialogController::OnLaterClick() {
    if (doors::RootView::TutorialState() != TutorialStateType::Active) Close();
}
void NameChangeDialogController::BackButtonClose() {
    if (doors::RootView::TutorialState() == TutorialStateType::Inactive) doors::Session::SpawnQuitGamePopup();
}

// ---- A friend's code ----

void NameChangeDialogController::ShowCode(Code state) {
    constexpr std::string_view TEXTS[] = {"", "[/s.name_code_checking]", "[/s.viral_social_code_error]", "[/s.name_code_valid]", "[/s.name_code_checking]"};
    mCode = state;
    m_CodeFeedback->SetText(TEXTS[static_cast<size_t>(state)]);
    RefreshButtons();
}
void NameChangeDialogController::OnValidateClick() {
    FrameworkGatewayConnection* framework = doors::Session::FrameworkComms();
    if (!m_Validate->ButtonEnabled() || !framework) return;
    const std::string code = CurrentCode();
    ShowCode(Code::CHECKING);
    framework->CheckInviteCode(code, FrameworkCall::Make<&NameChangeDialogController::OnCodeChecked>(this, code));
}
void NameChangeDialogController::OnCodeChecked(const FrameworkResponse& response, std::string_view code) {
    if (!response.Successful) log.Error("CallbackValidateInviteCode:: FrameworkResponse Success = false");
    if (mCode == Code::CHECKING && code == CurrentCode()) ShowCode(response.Successful ? Code::VALID : Code::INVALID);
}
void NameChangeDialogController::OnCodeRedeemed(const FrameworkResponse& response, std::string_view code) {
    if (!response.Successful) {
        log.Error("CallbackSocialInviteCode:: FrameworkResponse Success = false");
        return ShowCode(Code::INVALID);
    }
    NOT_BUILT("SocialFriendsController.RequstFriendshpByIdOnly, for the friend whom the check named");
    InviteCode::LogSubmitted(code);
    m_Code->SetValue("");                               // it counts once
    m_Invite->SetActive(false);
    RefreshButtons();
    if (mState == Name::FREE) TakeName();               // else another one was typed meanwhile
}

static const DialogRow NAME_DIALOGS[] = {
    {"TutNameChange", 1, 0, "UIAssets/NUX/SupportDialogs/NameChangeDialog.template", &DialogList::Add<NameChangeDialogController, NameChangeInitData>},
};
static const DialogList NAME(NAME_DIALOGS);

}  // namespace qd
