#include "Game/Comms/AnalyticsService.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/SocialInviteSystemController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Accounts/AccountLinkingDialog.h"
#include "Game/UIControllers/Accounts/GuestUpgradePrompt.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/Components/Table/DynamicZelTableItem.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static Ref<SocialInviteSystemController> Invites() { return FindInBase<SocialInviteSystemController>(); }

// ---- Prizes for invited friends ----

class ViralPrizeRowController : public DynamicZelTableContextOnlyItem {
    DESCRIBED(ViralPrizeRowController, DynamicZelTableContextOnlyItem)
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Claim);
    METHOD(OnPrizeClick);
    METHOD(OnRewardClaimClick);
    DESCRIBED_END
public:
    void OnPrizeClick() {
        if (const Context* item = Context::Root().Exists(Path() + ".type")) ItemActions::ShowInfo(*item);
    }

    void OnRewardClaimClick() {
        const Ref<SocialInviteSystemController> invites = Invites();
        const std::string path = Path();
        const auto send = [&] { invites->ClaimSocialInvitePrize(std::string_view(path).substr(path.rfind('.') + 1)); };
        if (invites
            && PendingOrder::Send(
                fmt::format("[{}.state]", path), send, Call::Make<&ViralPrizeRowController::Enable>(this)))
            m_Claim->SetButtonEnabled(false);
    }
private:
    void Enable() { m_Claim->SetButtonEnabled(true); }
};
DESCRIBE(ViralPrizeRowController)

// ---- The player's code ----

class ViralDialogController : public DialogController {
    DESCRIBED(ViralDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Table);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Wait);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_CodeWait);
    METHOD(OnPromptLink);
    METHOD(OnSystemShareText);
    METHOD(OnCopyToClipboard);
    DESCRIBED_END
public:
    static bool CanOpen(InviteFriendsInitData&) {
        return doors::RootView::FeatureState(GameFeatureController::FLAG_SOCIAL_INVITES) != 0 && Invites();
    }

    void InitDialog(InviteFriendsInitData& /*record*/) {
        const Ref<SocialInviteSystemController> invites = Invites();
        if (!invites) return Close();
        invites->OnPrizesReceived.Add<&ViralDialogController::ResponseOnPrizes>(this);
        invites->OnCodeAnswered.Add<&ViralDialogController::ResponseOnCode>(this);
        const Ref<ValueMap> about = New<ValueMap>();
        about->Set("code", invites->Code());
        AnalyticsService::Inst().LogUI("invite_open", about);
        // Guests must link an account before they can invite friends.
        invites->Write({{"isGuest", GuestUpgradePrompt::IsGuest() ? 1 : 0}, {"isCopied", 0}});
        m_Wait->Ask(Call::Make<&SocialInviteSystemController::RequestPrizes>(invites.Get()));
        m_CodeWait->Ask(Call::Make<&SocialInviteSystemController::RequestCode>(invites.Get()));
    }

    void OnPromptLink() { OpenDialog<AccountLinkingInitData>(); }

    void OnSystemShareText() {
        const Ref<SocialInviteSystemController> invites = Invites();
        if (invites && !invites->ShareCode()) OnCopyToClipboard();
    }

    void OnCopyToClipboard() {
        const Ref<SocialInviteSystemController> invites = Invites();
        if (!invites) return;
        invites->CopyToClipboardCode();
        invites->Node().SetItem("isCopied", 1);
    }
private:
    void ResponseOnCode(bool isThere) {
        if (isThere) m_CodeWait->Finish();
        else m_CodeWait->GiveUp();
    }

    void ResponseOnPrizes() {
        const std::string prizes = "/instances.base.SocialInviteSystem.prizes.";
        m_Table->Clear();
        for (int i = 0; Context::Root().Exists(prizes + ToText(i)); ++i) m_Table->AddItem(prizes + ToText(i));
        m_Table->OnDataUpdated();
        m_Wait->Finish();
    }
};
DESCRIBE(ViralDialogController)

// ---- The reward for a friend's code ----

class SocialCodeAcceptedDialogController : public DialogController {
    DESCRIBED(SocialCodeAcceptedDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_ItemPath);
    METHOD(OnShareCodeClicked);
    DESCRIBED_END
public:
    void InitDialog(SocialCodeAcceptedInitData& record) {
        const Ref<Context> node = Context::Root().Get("dialog.socialCodeAccepted");
        node->SetItem("gift", ">!" + record.Item);
        node->SetItem("quantity", record.Quantity);
        m_ItemPath->SetPath("/dialog.socialCodeAccepted");
    }

    void OnShareCodeClicked() {
        Close();
        OpenDialog<InviteFriendsInitData>();
    }
};
DESCRIBE(SocialCodeAcceptedDialogController)

static const RegisteredDialog INVITE_DIALOGS[] = {
    {"SocialInvite", 50, 7, "UIAssets/ViralFeature/ViralDialog.template",
        &RegisteredDialogs::Add<ViralDialogController, InviteFriendsInitData>},
    {"SocialCodeAcceptedPopup", 45, 0, "UIAssets/ViralFeature/SocialCodeAcceptedDialog.template",
        &RegisteredDialogs::Add<SocialCodeAcceptedDialogController, SocialCodeAcceptedInitData>},
};
static const RegisteredDialogs INVITES(INVITE_DIALOGS);

}  // namespace qd
