#include "Game/UIControllers/Accounts/NameChangeDialogController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/ViewType.h"
#include "Game/Utils/ProfanityFilter.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(NameChangeDialogController)

static constexpr std::string_view NAME_DIALOG = "TutNameChange";
static char32_t ValidateNameCharacter(std::string_view text, int, char32_t typed) { return ProfanityFilter::Inst().ValidateNameCharacter(text, typed); }
// As it travels.
static std::string WithUnderscores(std::string_view name) {
    std::string text(name);
    std::ranges::replace(text, ' ', '_');
    return text;
}

void NameChangeDialogController::Open() {
    if (!UIManager::Inst().DialogPackageWithTagExists(NAME_DIALOG))
        UIManager::Inst().QueueDialog(NAME_DIALOG, "UIAssets/Templates/NUX/SupportDialogs/NameChangeDialog.template", DialogLoadCall::EmptyCall(), 1, 0);
}
void NameChangeDialogController::OnCreated() {
    DialogController::OnCreated();
    m_Name->Validate.SetFunction<&ValidateNameCharacter>();
    doors::RootView::OnNameValidate.Add<&NameChangeDialogController::OnNameValidate>(this);
    NOT_BUILT("GameFeatureController.FLAG_SOCIAL_INVITES: a player who has signed in may enter a friend's code, too");
    ShowState(Name::NONE);
}
std::string NameChangeDialogController::CurrentName() const { return std::string(Trimmed(m_Name->GetValue())); }

void NameChangeDialogController::ShowState(Name state) {
    constexpr std::string_view TEXTS[] = {"", "[/s.name_short]", "[/s.name_checking]", "[/s.engine_name_change_error]", "[/s.name_free]"};
    mState = state;
    m_Feedback->SetText(TEXTS[static_cast<size_t>(state)]);
    m_Accept->SetButtonEnabled(state == Name::FREE);
}
void NameChangeDialogController::OnNameChanged() {
    const bool isShort = static_cast<int>(Utf16Length(CurrentName())) < ProfanityFilter::Inst().MinNameChar;
    mNameCheckTimer = isShort ? 0 : mCheckDelay;
    ShowState(isShort ? Name::SHORT : Name::CHECKING);
}
void NameChangeDialogController::OnFrame() {
    constexpr float ASK_AGAIN = 5;
    if (mNameCheckTimer <= 0 || (mNameCheckTimer -= TimeManager::GetDt()) > 0) return;
    const std::string name = CurrentName();
    const ProfanityFilter& filter = ProfanityFilter::Inst();
    if (!filter.IsAcceptableBaseName(name) || !filter.IsCorrectSizeBaseName(name)) return ShowState(Name::TAKEN);
    doors::RootView::BaseComms()->ValidatePlayerName(name);
    mNameCheckTimer = ASK_AGAIN;                        // the answer may be lost
}
void NameChangeDialogController::OnNameValidate(std::string_view name, bool isFree) {
    if (mState != Name::CHECKING || WithUnderscores(name) != WithUnderscores(CurrentName())) return;       // it is about what was typed before
    mNameCheckTimer = 0;
    ShowState(isFree ? Name::FREE : Name::TAKEN);
}
void NameChangeDialogController::OnAcceptNameClick() {
    if (mState != Name::FREE) return;
    doors::RootView::BaseComms()->ChangePlayerName(CurrentName());
    Close();
}
void NameChangeDialogController::OnLaterClick() {
    if (doors::RootView::TutorialState() != TutorialStateType::Active) Close();
}
void NameChangeDialogController::BackButtonClose() {
    if (doors::RootView::TutorialState() == TutorialStateType::Inactive) doors::Session::SpawnQuitGamePopup();
}

}  // namespace qd
