#pragma once
#include "Game/Accounts/AccountLinkingController.h"
#include "Game/Accounts/UserAccountManager.h"
#include "Lib/Engine/Event/Process.h"
#include "Platform/Base/Disposable.h"

namespace qd {

// Makes the account that was just signed in to the one with which the game starts. Tells the player if signing in
// failed, and returns false.
bool TakeAccount(const LoginData& data, LoginResult result);

// Links one more way to sign in to the player's account: signs in there, compares both bases, lets the player choose
// which one stays, and begins a new session if needed. Dialogs show the values that it writes below `CONTEXT_PATH` and
// say what the player chose. Each dialog has one. A link that is under way outlives its dialog and acts on the answer,
// and there is no second one meanwhile. Main thread.
class AccountLink : public Disposable {
    using AuthPlatform = proto::AuthPlatform;
    using Text = std::string_view;
public:
    static constexpr Text CONTEXT_PATH = "dialog.accountlinking";
    enum class Bases { BOTH_USED, OTHER_IS_NEW, OWN_IS_NEW };
    enum class Base { OWN, OTHER };

    explicit AccountLink(FrameworkGatewayConnection& framework);
    // If nothing is linked, signs the player out of the other provider again. A link that was sent still waits for its
    // answer.
    void Dispose() override;
    static bool IsUnderWay() { return sUnderWay.Get() && sUnderWay->mFramework; }  // a link was sent, in this session
    static void NoteSessionEnds();  // if a link is under way, the next session tells that its outcome is unknown

    void SignIn(AuthPlatform network);
    void Choose(Base kept);  // the player can still choose the other base
    void ForgetChoice();
    void LinkChosen();        // does nothing unless a base was chosen
    void LinkToNewAccount();  // for an account without a base, so that none can be lost

    Event<> OnSignInFailed;
    Event<Bases> OnBasesKnown;
    Event<Text> OnFailed;  // the attempt has ended; gets a text for the player
    Event<> OnLinked;      // the session goes on; if a new one is needed, the connection ends instead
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
    bool mIsLinked = false, mIsLeft = false;  // `mIsLeft`: the dialog has gone
    bool mIsSigningIn = false;
    RunningTimer mWaitTimer;
    static inline Ref<AccountLink> sUnderWay;
};

}  // namespace qd
