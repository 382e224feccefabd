#include "Game/UIControllers/Accounts/AccountLinkingDialog.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/SocialInviteSystemController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/UIControllers/Accounts/AccountLink.h"
#include "Game/UIControllers/Accounts/LoginControllerGoogleOnly.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/LayoutTable.h"

namespace qd {

using proto::AuthPlatform;

class AccountLinkingDialogController : public DialogController {
    DESCRIBED(AccountLinkingDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Wait);
    METHOD(OnFacebookClicked);
    METHOD(OnZelmoraLiveClicked);
    METHOD(OnGooglePlusClicked);
    METHOD(OnAppleSSOClicked);
    METHOD(OnSteamClicked);
    METHOD(OnCurrentBaseSelected);
    METHOD(OnOtherBaseSelected);
    METHOD(OnConfirmWithKeepDeleteDisplay);
    METHOD(OnCancelKeepDeleteDisplay);
    METHOD(OnConfirmBaseSelectionConfirm);
    METHOD(OnConfirmBaseSelectionCancel);
    DESCRIBED_END

    static bool CanOpen(AccountLinkingInitData&) {
        doors::Hud::DisableLoadingScreen();
        if (!Config::Inst().ALLOW_ACCOUNT_LINKING)
            doors::Popups::Show({.Tag = "linking", .Title = "[/s.invite_link]", .Message = "[/s.accountlink_off]"});
        return Config::Inst().ALLOW_ACCOUNT_LINKING && !AccountLink::IsUnderWay();
    }

    void InitDialog(AccountLinkingInitData& record);

    void OnFacebookClicked() { SignIn(AuthPlatform::fbg); }

    void OnZelmoraLiveClicked() { SignIn(AuthPlatform::zmp); }

    void OnGooglePlusClicked() { SignIn(AuthPlatform::gpl); }

    void OnAppleSSOClicked() { SignIn(AuthPlatform::aso); }

    void OnSteamClicked() { SignIn(AuthPlatform::stm); }

    void OnCurrentBaseSelected() { Choose(AccountLink::Base::OWN); }

    void OnOtherBaseSelected() { Choose(AccountLink::Base::OTHER); }

    void OnConfirmWithKeepDeleteDisplay() { GoTo(Step::CONFIRMATION); }

    void OnCancelKeepDeleteDisplay() { ReturnToBases(); }

    void OnConfirmBaseSelectionConfirm();

    void OnConfirmBaseSelectionCancel() { ReturnToBases(); }

    void BackButtonClose() override;
    void Close() override;
protected:
    void OnCreated() override;
    void OnZelDestroy() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<AccountLinkingDialogController>();
    enum class Step { ASKING, LOADING, PROVIDERS, COMPARISON, SINGLE_BASE, CHOSEN, CONFIRMATION };
    static constexpr AuthPlatform NETWORKS[] = {
        AuthPlatform::fbg, AuthPlatform::zmp, AuthPlatform::gpl, AuthPlatform::stm, AuthPlatform::aso};

    static void Write(std::string_view key, ContextValue value) {
        Context::Root().SetItem(std::string(AccountLink::CONTEXT_PATH) + "." + std::string(key), std::move(value));
    }

    void GoTo(Step step);
    void AskForNetworks();
    void RequestNetworks();
    void OnReceiveValidAccounts(const FrameworkResponse& response);
    void SignIn(AuthPlatform network);
    void OnLoginFailed();
    void OnBasesKnown(AccountLink::Bases bases);
    void OnNewAccountConfirmed(std::string_view button);
    void Choose(AccountLink::Base kept);
    void ReturnToBases();
    void ReturnToStart();  // so that the player can sign in to another account

    void OnFailed(std::string_view text) {
        ShowMessage(text, Call::Make<&AccountLinkingDialogController::Close>(this));
    }

    void OnLinked();
    void ResponseOnSuccessRead();
    void ShowMessage(std::string_view text, Ref<Call> onRead);

    static void OnMessageRead(std::string_view /*button*/, Ref<Call> onRead) {
        if (onRead) onRead->Process();
    }

    Ref<AccountLink> mLink;
    Step mStep = Step::LOADING, mBases = Step::COMPARISON;
    AuthPlatform mNetwork = AuthPlatform::none;  // the provider that the dialog's caller has chosen, if any
    bool mIsForGoogleOnly = false;
    Ref<Call> mOnClosed;
    bool mIsSending = false;  // the order to link the accounts was sent, so the Back key no longer closes the dialog
};
DESCRIBE(AccountLinkingDialogController)

// ---- Opening the dialog ----

void AccountLinkingDialogController::OnCreated() {
    DialogController::OnCreated();
    doors::Hud::SetLoadingScreenTimeOut(false);
    // Made before `InitDialog` is called, since widgets bind to values that `AccountLink` writes.
    if (FrameworkGatewayConnection* framework = doors::Session::FrameworkComms()) mLink = New<AccountLink>(*framework);
    for (const AuthPlatform network : NETWORKS) Write(EnumName(network), 0);
    GoTo(Step::LOADING);
}

void AccountLinkingDialogController::OnZelDestroy() {
    doors::Hud::SetLoadingScreenTimeOut(true);
    DialogController::OnZelDestroy();
    SafeDispose(mLink);
    if (const Ref<Call> onClosed = std::exchange(mOnClosed, nullptr)) onClosed->Process();
}

void AccountLinkingDialogController::InitDialog(AccountLinkingInitData& record) {
    AccountLinkingAnalytics::LogFunnelStage_OpenDialog();
    if (!mLink) return Close();  // without a session nothing can be linked
    mNetwork = record.Network;
    mIsForGoogleOnly = record.IsForGoogleOnly;
    mOnClosed = record.OnClosed;
    mLink->OnSignInFailed.Add<&AccountLinkingDialogController::OnLoginFailed>(this);
    mLink->OnBasesKnown.Add<&AccountLinkingDialogController::OnBasesKnown>(this);
    mLink->OnFailed.Add<&AccountLinkingDialogController::OnFailed>(this);
    mLink->OnLinked.Add<&AccountLinkingDialogController::OnLinked>(this);
    if (mNetwork == AuthPlatform::none) AskForNetworks();
    else SignIn(mNetwork);
}

// ---- Showing steps and messages ----

void AccountLinkingDialogController::GoTo(Step step) {
    mStep = step;
    Write("step", EnumName(step));
    Write("behind", EnumName(step == Step::CHOSEN ? mBases : step));
}

void AccountLinkingDialogController::ShowMessage(std::string_view text, Ref<Call> onRead) {
    doors::Popups::Add({.Tag = "ACCOUNT_LINKING_SIMPLE_MESSAGE",
        .Title = "[/s.dialog_mr_title_uppercase]",
        .Message = std::string(text),
        .Callback = PopupCall::Make<&AccountLinkingDialogController::OnMessageRead>(nullptr, std::move(onRead))});
}

void AccountLinkingDialogController::BackButtonClose() {
    if (mIsSending) return;
    switch (mStep) {
        case Step::COMPARISON:
        case Step::SINGLE_BASE: return ReturnToStart();
        case Step::CHOSEN:
        case Step::CONFIRMATION: return ReturnToBases();
        default: return Close();
    }
}

void AccountLinkingDialogController::Close() {
    if (!IsDisposed()) AccountLinkingAnalytics::LogFunnelStage_UserClose();
    DialogController::Close();
}

// ---- Signing in to the other account ----

void AccountLinkingDialogController::AskForNetworks() {
    GoTo(Step::ASKING);
    m_Wait->Ask(Call::Make<&AccountLinkingDialogController::RequestNetworks>(this));
}

void AccountLinkingDialogController::RequestNetworks() {
    FrameworkGatewayConnection* framework = doors::Session::FrameworkComms();
    if (!framework) return OnFailed("[/s.accountlink_fail_recieve]");
    framework->GetValidLinks(FrameworkCall::Make<&AccountLinkingDialogController::OnReceiveValidAccounts>(this));
}

void AccountLinkingDialogController::OnReceiveValidAccounts(const FrameworkResponse& response) {
    if (mStep != Step::ASKING) return;  // only the first answer counts
    m_Wait->Finish();
    if (!response.Successful) {
        log.Error("OnReceiveValidAccounts. FrameworkResponse was unsuccessful");
        return OnFailed("[/s.accountlink_fail_recieve]");
    }
    const std::vector<AuthPlatform> networks = AccountLinkingController::ParseFrameworkNetworkList(
        "validLinks", response.Data);
    bool hasAny = false;
    for (const AuthPlatform network : NETWORKS) {
        const bool isOffered = std::ranges::find(networks, network) != networks.end()
            && !UserAccountManager::Inst().IsNetworkDisabled(network);
        Write(EnumName(network), isOffered ? 1 : 0);
        hasAny |= isOffered;
    }
    for (LayoutTable* table : Object().GetAllInSubtree<LayoutTable>(Inactive::INCLUDE)) table->RepositionLater();
    log.Info("Valid links parsed. AtLeastOneNetwork: ", hasAny);
    if (!hasAny) return OnFailed("[/s.accountlink_no_valid_networks]");
    GoTo(Step::PROVIDERS);
}

void AccountLinkingDialogController::SignIn(AuthPlatform network) {
    GoTo(Step::LOADING);
    mLink->SignIn(network);
}

void AccountLinkingDialogController::OnLoginFailed() {
    if (UserAccountManager::Inst().IsFailureShown()) return ReturnToStart();
    ShowMessage("[/s.accountlink_loginfail]", Call::Make<&AccountLinkingDialogController::ReturnToStart>(this));
}

void AccountLinkingDialogController::ReturnToStart() {
    if (mNetwork == AuthPlatform::none) return AskForNetworks();
    Close();
    if (mIsForGoogleOnly) OpenDialog<LinkToGoogleInitData>();
}

// ---- Choosing a base ----

void AccountLinkingDialogController::OnBasesKnown(AccountLink::Bases bases) {
    if (bases != AccountLink::Bases::OTHER_IS_NEW)
        return GoTo(mBases = bases == AccountLink::Bases::OWN_IS_NEW ? Step::SINGLE_BASE : Step::COMPARISON);
    doors::Popups::Add({.Tag = "CONFIRM_LINK_EMPTY_ACCOUNT",
        .Title = "[/s.empty_account_link]",
        .Message = "[/s.account_linking_no_data_found]",
        .Buttons = {{"[/s.account_linking_empty]", "link"}, {"[/s.contextbutton_cancel:U]", "cancel"}},
        .Callback = PopupCall::Make<&AccountLinkingDialogController::OnNewAccountConfirmed>(this),
        .ContextPath = "/" + std::string(AccountLink::CONTEXT_PATH)});
}

void AccountLinkingDialogController::OnNewAccountConfirmed(std::string_view button) {
    if (button != "link") return ReturnToStart();
    mIsSending = true;
    mLink->LinkToNewAccount();
}

void AccountLinkingDialogController::Choose(AccountLink::Base kept) {
    mLink->Choose(kept);
    GoTo(Step::CHOSEN);
}

void AccountLinkingDialogController::ReturnToBases() {
    mLink->ForgetChoice();
    GoTo(mBases);
}

void AccountLinkingDialogController::OnConfirmBaseSelectionConfirm() {
    GoTo(Step::LOADING);
    mIsSending = true;
    mLink->LinkChosen();
}

void AccountLinkingDialogController::OnLinked() {
    ShowMessage("[/s.accountlink_success]", Call::Make<&AccountLinkingDialogController::ResponseOnSuccessRead>(this));
}

void AccountLinkingDialogController::ResponseOnSuccessRead() {
    Close();
    if (auto* invites = FindInBase<SocialInviteSystemController>()) invites->OpenSocialDialog();
}

static const RegisteredDialog LINKING_DIALOGS[] = {
    {"Account Linking", 50, 4, "GameAssets/UI/Desktop/AccountLinking/AccountLinkingDialog.template",
        &RegisteredDialogs::Add<AccountLinkingDialogController, AccountLinkingInitData>},
    {"LINK_TO_GOOGLE", 50, 0, "UIAssets/Android-LoginWindowGPLonly.template",
        &RegisteredDialogs::Add<LoginControllerGoogleOnly, LinkToGoogleInitData>},
};
static const RegisteredDialogs LINKING(LINKING_DIALOGS);

}  // namespace qd
