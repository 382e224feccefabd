#pragma once
#include "Game/Accounts/AccountLinkingController.h"
#include "Game/Accounts/UserAccountManager.h"
#include "Lib/Engine/Event/Process.h"
#include "Platform/Base/Disposable.h"

namespace qd {

// Handles the result of a sign-in. After a success, the game always starts with this account from now on. After a
// failure, it shows an error and returns false.
bool TakeAccount(const LoginData& data, LoginResult result);

// Links an account of another provider, such as Google, to the player's base. If that account has a base, too, the
// player chooses which of the two to keep. The dialog's values are in the data tree below `CONTEXT_PATH`.
//
// If the dialog is closed before the server has answered, this object exists until the answer comes. Main thread.
class AccountLink : public Disposable {
    using AuthPlatform = proto::AuthPlatform;
    using Text = std::string_view;
public:
    static constexpr Text CONTEXT_PATH = "dialog.accountlinking";
    enum class Bases { BOTH_USED, OTHER_IS_NEW, OWN_IS_NEW };
    enum class Base { OWN, OTHER };

    explicit AccountLink(FrameworkGatewayConnection& framework);
    // Call this when the dialog closes. If the other account wasn't linked, the player is signed out of it.
    void Dispose() override;
    static bool IsUnderWay() { return sUnderWay.Get() && sUnderWay->mFramework; }
    // Called when the session ends. If a link is under way, a popup in the next session says that its outcome is
    // unknown.
    static void NoteSessionEnds();

    void SignIn(AuthPlatform network);
    void Choose(Base kept);  // selects the base to keep; the player can still change it
    void ForgetChoice();
    void LinkChosen();
    void LinkToNewAccount();  // the other account has no base yet, so the player's base stays

    Event<> OnSignInFailed;
    Event<Bases> OnBasesKnown;
    Event<Text> OnFailed;  // linking has failed; the value is the error text for the player
    Event<> OnLinked;      // the accounts are linked; not raised if a new session begins
private:
    static constexpr Logger log = Log::GetLoggerForClass<AccountLink>();
    void OnLoginComplete(const LoginData& data, LoginResult result);
    void OnBasesReceived(const std::vector<AccountBaseData>& bases);
    void OnError(Text forPlayer, Text forLog);
    void WaitFor(void (AccountLink::*onTimeout)());
    void OnComparisonTimeout();
    void OnLinkTimeout();
    void EndLink();
    void OnAnswered(const FrameworkResponse& response);
    void WriteBase(Text place, const AccountBaseData& base, AuthPlatform network, int coinsOfOther) const;
    void WriteKept(int own, int other) const;
    void WriteNetwork(Text whose, AuthPlatform network) const;
    void SignOutOfOther();
    void Send(int keptPlayer);

    const WeakRef<FrameworkGatewayConnection> mFramework;
    const Ref<AccountLinkingController> mLinking;
    const AuthPlatform mOwnNetwork;
    AuthPlatform mOtherNetwork = AuthPlatform::none;
    LoginData mOtherLogin;
    AccountBaseData mOwn, mOther;
    std::optional<Base> mKept;
    bool mIsLinked = false, mIsLeft = false;  // `mIsLeft`: the dialog has been closed
    bool mIsSigningIn = false;
    RunningTimer mWaitTimer;
    static inline Ref<AccountLink> sUnderWay;
};

}  // namespace qd
