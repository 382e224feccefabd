#pragma once
#include "Game/Accounts/UserAccountManager.h"
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "QDProto/Enumerations.h"

namespace qd {

enum class AccountStatus { INVALID, LINKED_NOT_PRIMARY, LINKED_PRIMARY, LINKED_DISABLED, NOT_LINKED };

// One row of the list: a way to sign in, and whether it is linked.
class AccountTypeItemController : public ZelBehaviour {
    DESCRIBED(AccountTypeItemController, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<MultiStateButton>, ButtonObject);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, ButtonText);
    FIELD(proto::AuthPlatform, socialNetwork) = proto::AuthPlatform::mock;
    FIELD(bool, disableWhenLinked) = false;
    METHOD(OnButtonClicked);
    DESCRIBED_END
public:
    proto::AuthPlatform Network() const { return socialNetwork; }
    bool IsDisabledWhenLinked() const { return disableWhenLinked; }
    AccountStatus State() const { return mState; }
    void Init(AccountStatus state);
    void OnButtonClicked();
    Event<AccountTypeItemController&> ButtonClickListener;
private:
    AccountStatus mState = AccountStatus::INVALID;
};

// Shows how the player has signed in, and lets them log out or delete the account.
class AccountPagePrimaryAccountItemController : public ZelBehaviour {
    DESCRIBED(AccountPagePrimaryAccountItemController, ZelBehaviour)
    FIELD(WeakRef<SceneObject>, DeleteGuestAccountButton);  // for guests, whose base exists on this device alone
    FIELD(WeakRef<SceneObject>, DeleteAccountButton);       // for all other players
    FIELD(WeakRef<ContextLabelComponent>, PrimaryAccountLabelValue);
    METHOD(OnDeleteGuestAccountClicked);
    METHOD(OnDeleteAccountClicked);
    METHOD(OnLogoutClicked);
    DESCRIBED_END
public:
    void OnDeleteGuestAccountClicked();
    void OnDeleteAccountClicked();
    void OnLogoutClicked();
protected:
    void OnCreated() override;
private:
    void SetPrimaryAccount(proto::AuthPlatform network);
};

// Lists all ways to sign in. The player links an account here, or switches to one that is linked.
class AccountManagementPageController : public ZelBehaviour {
    DESCRIBED(AccountManagementPageController, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Wait);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_License);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Privacy);
    METHOD(OnLicenseAgreementClicked);
    METHOD(OnPrivacyPolicyClicked);
    DESCRIBED_END
public:
    void OnPrivacyPolicyClicked();
    void OnLicenseAgreementClicked();
protected:
    void OnFirstFrame() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<AccountManagementPageController>();
    void GetValidNetworksToLink();
    void AskForNetworks();
    void OnReceiveValidNetworksToLink(const FrameworkResponse& response);
    void OnAccountItemClicked(AccountTypeItemController& item);
    void SwitchToOtherAccount(proto::AuthPlatform network);
    void OnUserLoggedInReadyForReload(const LoginData& data, LoginResult result);
};

}  // namespace qd
