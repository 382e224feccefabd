#include "Game/UIControllers/Accounts/AccountManagementPage.h"
#include "Game/Accounts/AccountLinkingController.h"
#include "Game/Accounts/AuthPlatforms.h"
#include "Game/Accounts/GameLoginController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/UIControllers/Accounts/AccountLink.h"
#include "Game/UIControllers/Accounts/AccountLinkingDialog.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/WebService.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/LayoutTable.h"

namespace qd {

DESCRIBE(AccountTypeItemController)
DESCRIBE(AccountPagePrimaryAccountItemController)
DESCRIBE(AccountManagementPageController)

using proto::AuthPlatform;

// ---- One way to sign in ----

void AccountTypeItemController::Init(AccountStatus state) {
    mState = state;
    std::string name(EnumName(state));
    for (char& letter : name) letter = letter == '_' ? '_' : static_cast<char>(letter - 'A' + 'a');
    ButtonText->SetText("[/s.account_page_status_" + name + "]");
    ButtonObject->SetButtonEnabled(state == AccountStatus::LINKED_NOT_PRIMARY || state == AccountStatus::NOT_LINKED);
}

void AccountTypeItemController::OnButtonClicked() { ButtonClickListener.Raise(*this); }

// ---- How the player has signed in ----

void AccountPagePrimaryAccountItemController::OnCreated() {
    GameLoginController::Inst()
        .OnPrimaryLoginTypeChanged.Add<&AccountPagePrimaryAccountItemController::SetPrimaryAccount>(this);
    SetPrimaryAccount(GameLoginController::Inst().PrimaryLoginType());
}

void AccountPagePrimaryAccountItemController::SetPrimaryAccount(AuthPlatform network) {
    if (DeleteGuestAccountButton) DeleteGuestAccountButton->SetActive(network == AuthPlatform::guest);
    if (DeleteAccountButton) DeleteAccountButton->SetActive(network != AuthPlatform::guest);
    if (PrimaryAccountLabelValue) PrimaryAccountLabelValue->SetText(AuthPlatforms::AuthPlatformToLocalisedKey(network));
}

static void DeleteGuestAccount() {
    UserAccountManager::Inst().ClearGuestToken();
    doors::Session::Logout();
}

static void Logout() { doors::Session::Logout(); }

void AccountPagePrimaryAccountItemController::OnDeleteGuestAccountClicked() {
    doors::Popups::Ask({.Tag = "GiveUpBase",
                           .Title = "[/s.delete_guest_token_title]",
                           .Message = "[/s.delete_guest_token_warning]",
                           .Buttons = {{"[/s.delete_guest_token_keep]", "no"},
                               {"[/s.account_page_delete_guest]", "yes", ButtonType::Red}}},
        Call::Make<&DeleteGuestAccount>(nullptr));
}

// Quits the game once the server has received the order. If the game quit earlier, the order could be lost.
static void QuitIfDeleted(BaseGatewayConnection& comms, int ackNumber) {
    if (comms.HasAck(ackNumber)) doors::Session::DelayedGameQuit();
}

static void DeleteAccount(std::string_view button) {
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    if (button != "Ok" || !comms) return;
    comms->DeleteAccount(Context::Root().Process("[/s.account_deletion_confirmation_dialog_body]"));
    // The next start of the game must not sign in by itself, or it would make a new base in place of the deleted one.
    GameLoginController::Inst().ClearLoginPreference();
    const int ackNumber = comms->RequestTutorialVersion();
    (void)New<PendingOrder>(PendingOrder::From::ELSEWHERE)
        ->BeginWithAck({}, Call::Make<&QuitIfDeleted>(nullptr, comms, ackNumber));
}

static void ConfirmDeletion() {
    doors::Popups::Add({.Tag = "ACCOUNT_DELETION_CONFIRM",
        .Title = "[/s.account_deletion_confirmation_dialog_title]",
        .Message = "[/s.account_deletion_last_step]",
        .Buttons = {{"[/s.delete_account_dialog_button_cancel]", "no"},
            {"[/s.account_deletion_confirmation_dialog_button_ok]", "Ok", ButtonType::Red}},
        .Callback = PopupCall::Make<&DeleteAccount>(nullptr)});
}

void AccountPagePrimaryAccountItemController::OnDeleteAccountClicked() {
    doors::Popups::Ask({.Tag = "ACCOUNT_DELETION",
                           .Title = "[/s.delete_account_dialog_title]",
                           .Message = "[/s.delete_account_dialog_body]",
                           .Buttons = {{"[/s.delete_account_dialog_button_cancel]", "no"},
                               {"[/s.delete_account_dialog_button_confirm]", "yes", ButtonType::Red}}},
        Call::Make<&ConfirmDeletion>(nullptr));
}

void AccountPagePrimaryAccountItemController::OnLogoutClicked() {
    doors::Popups::Ask({.Tag = "AccountPageConfirmation",
                           .Title = "[/s.account_logout_title]",
                           .Message = "[/s.account_logout_warning]",
                           .Buttons = {{"[/s.account_page_logout]", "yes"}, popups::CANCEL}},
        Call::Make<&qd::Logout>(nullptr));
}

// ---- The list ----

void AccountManagementPageController::OnFirstFrame() {
    m_License->SetActive(!Config::Inst().LICENSE_AGREEMENT_URL.empty());
    m_Privacy->SetActive(!Config::Inst().PRIVACY_POLICY_URL.empty());
    for (AccountTypeItemController* item : Object().GetAllInSubtree<AccountTypeItemController>(Inactive::INCLUDE))
        item->ButtonClickListener.Add<&AccountManagementPageController::OnAccountItemClicked>(this);
    GetValidNetworksToLink();
}

void AccountManagementPageController::GetValidNetworksToLink() {
    m_Wait->Object().SetActive(true);
    m_Wait->Ask(Call::Make<&AccountManagementPageController::AskForNetworks>(this));
}

void AccountManagementPageController::AskForNetworks() {
    log.Info("GetValidNetworksToLink");
    if (FrameworkGatewayConnection* framework = doors::Session::FrameworkComms())
        framework->GetValidLinks(
            FrameworkCall::Make<&AccountManagementPageController::OnReceiveValidNetworksToLink>(this));
}

void AccountManagementPageController::OnReceiveValidNetworksToLink(const FrameworkResponse& response) {
    if (!response.Successful) {
        log.Error("OnReceiveValidNetworksToLink FrameworkResponse returned Unsuccessful");
        return m_Wait->GiveUp();
    }
    m_Wait->Finish();
    m_Wait->Object().SetActive(false);
    const std::vector<AuthPlatform> open = AccountLinkingController::ParseFrameworkNetworkList(
        "validLinks", response.Data);
    for (AccountTypeItemController* item : Object().GetAllInSubtree<AccountTypeItemController>(Inactive::INCLUDE)) {
        const AuthPlatform network = item->Network();
        using enum AccountStatus;
        AccountStatus status = LINKED_NOT_PRIMARY;
        if (!Config::Inst().ALLOW_ACCOUNT_LINKING || UserAccountManager::Inst().IsNetworkDisabled(network))
            status = INVALID;
        else if (network == GameLoginController::Inst().PrimaryLoginType()) status = LINKED_PRIMARY;
        else if (std::ranges::find(open, network) != open.end()) status = NOT_LINKED;
        else if (item->IsDisabledWhenLinked()) status = LINKED_DISABLED;
        log.Info("Account: ", network, " State:", status);
        item->Object().SetActive(status != INVALID);
        if (status != INVALID) item->Init(status);
    }
    for (LayoutTable* table : Object().GetAllInSubtree<LayoutTable>()) table->RepositionLater();
}

void AccountManagementPageController::OnAccountItemClicked(AccountTypeItemController& item) {
    log.Info("Account Item Pressed. Network: ", item.Network(), ", State: ", item.State());
    if (item.State() == AccountStatus::NOT_LINKED) {
        const auto linking = New<AccountLinkingInitData>();
        linking->Network = item.Network();
        linking->OnClosed = Call::Make<&AccountManagementPageController::GetValidNetworksToLink>(this);
        UIManager::Inst().QueueDialog(linking);
    }
    if (item.State() == AccountStatus::LINKED_NOT_PRIMARY) SwitchToOtherAccount(item.Network());
}

void AccountManagementPageController::SwitchToOtherAccount(AuthPlatform network) {
    log.Info("SwitchToOtherAccount: ", network);
    UserAccountManager::Inst().Login(
        network, LoginResultCall::Make<&AccountManagementPageController::OnUserLoggedInReadyForReload>(this));
}

void AccountManagementPageController::OnUserLoggedInReadyForReload(const LoginData& data, LoginResult result) {
    if (TakeAccount(data, result))
        doors::Session::ReloadGame("Switched " + ToText(data.SocialNetwork) + " to Primary Login Type");
}

void AccountManagementPageController::OnLicenseAgreementClicked() {
    WebService::SpawnExternalUrl(Config::Inst().LICENSE_AGREEMENT_URL);
}

static void ShowPrivacyPolicy() { WebService::SpawnExternalUrl(Config::Inst().PRIVACY_POLICY_URL); }

void AccountManagementPageController::OnPrivacyPolicyClicked() {
    doors::Popups::Ask({.Tag = "PrivacyPolicyDialog",
                           .Title = "[/s.privacy_title]",
                           .Message = "[/s.privacy_text]",
                           .Buttons = {{"[/s.whatsnew_read]", "yes"}, popups::CANCEL}},
        Call::Make<&ShowPrivacyPolicy>(nullptr));
}

static const RegisteredDialog ACCOUNT_DIALOGS[] = {
    {"Accounts", 50, 5, "GameAssets/UI/Desktop/AccountLinking/AccountsDialog.template",
        &RegisteredDialogs::Add<DialogController, AccountsInitData>},
};
static const RegisteredDialogs ACCOUNT(ACCOUNT_DIALOGS);

}  // namespace qd
