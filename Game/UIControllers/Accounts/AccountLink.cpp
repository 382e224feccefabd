#include "Game/UIControllers/Accounts/AccountLink.h"
#include "Game/Accounts/AuthPlatforms.h"
#include "Game/Accounts/GameLoginController.h"
#include "Game/Comms/Phone/FireBaseEvents.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/SocialInviteSystemController.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Lib/Engine/Event/AnswerTimeout.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

using proto::AuthPlatform;

static constexpr std::string_view FAILED = "[/s.accountlink_fail]";

static std::string PathOf(std::string_view below, std::string_view key = {}) {
    std::string path(AccountLink::CONTEXT_PATH);
    ((path += '.') += below) += key;
    return path;
}

AccountLink::AccountLink(FrameworkGatewayConnection& framework)
    : mFramework(&framework), mLinking(New<AccountLinkingController>(framework)),
      mOwnNetwork(GameLoginController::Inst().PrimaryLoginType()) {
    mLinking->OnBaseComparisonReceived.Add<&AccountLink::OnBasesReceived>(this);
    mLinking->OnAccountLinkComplete.Add<&AccountLink::OnAnswered>(this);
    mLinking->OnError.Add<&AccountLink::OnError>(this);
    // Writes empty values to the data tree. The dialog's labels read them as soon as it opens.
    for (const std::string_view place : {"bases.0", "bases.1", "bases.confirm"})
        WriteBase(place, {}, AuthPlatform::none, 0);
    WriteKept(-1, -1);
    WriteNetwork("local", mOwnNetwork);
    WriteNetwork("remote", AuthPlatform::none);
    for (const std::string_view key : {"keep", "lose"})
        Context::Root().SetPlainText(PathOf("bases.confirm.decision.", key), "");
}

void AccountLink::Dispose() {
    if (IsDisposed()) return;
    if (sUnderWay.Get() == this) {
        mIsLeft = true;
        return;
    }
    Disposable::Dispose();
    // stops a login that is still running, since it would block the next one
    if (mIsSigningIn) UserAccountManager::Inst().AbandonLogin();
    if (!mIsLinked) SignOutOfOther();
    mLinking->Dispose();
    Context::Root().ClearData(CONTEXT_PATH);
}

void AccountLink::WaitFor(void (AccountLink::*onTimeout)()) {
    constexpr double MAX_WAIT = 30;
    const Ref<Call> call = onTimeout == &AccountLink::OnLinkTimeout
        ? Call::Make<&AccountLink::OnLinkTimeout>(this)
        : Call::Make<&AccountLink::OnComparisonTimeout>(this);
    mWaitTimer = New<AnswerTimeout>(call, MAX_WAIT);
}

void AccountLink::OnComparisonTimeout() { OnFailed.Raise(FAILED); }

static void Tell(std::string_view message, std::string_view title = "[/s.dialog_mr_title_uppercase]") {
    doors::Popups::ShowOutcome(
        {.Tag = "ACCOUNT_LINKING_SIMPLE_MESSAGE", .Title = std::string(title), .Message = std::string(message)});
}

static void TellLinkOutcomeUnknown() { Tell("[/s.accountlink_unknown]", "[/s.order_silent_title]"); }

// The link may or may not have been made, so the game reloads to find out which base the player has now.
void AccountLink::OnLinkTimeout() { doors::Session::ReloadGame("Nobody said whether the accounts are linked"); }

void AccountLink::NoteSessionEnds() {
    if (!sUnderWay) return;
    sUnderWay->EndLink();
    doors::Session::CallAfterReload(Call::Make<&TellLinkOutcomeUnknown>(nullptr));
}

void AccountLink::OnError(Text forPlayer, Text /*forLog*/) {
    mWaitTimer = nullptr;
    if (mIsLeft) Tell(forPlayer);
    else OnFailed.Raise(forPlayer);
}

void AccountLink::EndLink() {
    const Ref<AccountLink> ended = std::exchange(sUnderWay, nullptr);
    mWaitTimer = nullptr;
    if (mIsLeft) Dispose();
}

void AccountLink::SignOutOfOther() {
    if (const AuthPlatform network = std::exchange(mOtherNetwork, AuthPlatform::none); network != AuthPlatform::none)
        UserAccountManager::Inst().LogoutOfAccountType(network);
}

// ---- Signing in to the other account ----

void AccountLink::SignIn(AuthPlatform network) {
    log.Info("LoginToAccount: ", network);
    AccountLinkingAnalytics::LogFunnelStage_SelectNetwork(network);
    if (mOtherNetwork != network) SignOutOfOther();
    WriteNetwork("remote", network);
    mIsSigningIn = true;
    UserAccountManager::Inst().Login(network, LoginResultCall::Make<&AccountLink::OnLoginComplete>(this));
}

void AccountLink::OnLoginComplete(const LoginData& data, LoginResult result) {
    log.Info("OnLoginComplete. Network: ", data.SocialNetwork, " | Result: ", result);
    AccountLinkingAnalytics::LogFunnelStage_LoggedIn(data.SocialNetwork);
    mIsSigningIn = false;
    if (result != LoginResult::Success) return OnSignInFailed.Raise();
    mOtherNetwork = data.SocialNetwork;
    mOtherLogin = data;
    WaitFor(&AccountLink::OnComparisonTimeout);
    mLinking->GetBaseComparison(EnumName(data.SocialNetwork), data.AuthType, data.AuthData);
}

// ---- Comparing the two bases ----

void AccountLink::OnBasesReceived(const std::vector<AccountBaseData>& bases) {
    mWaitTimer = nullptr;
    const auto own = std::ranges::find_if(bases, &AccountBaseData::IsLocalAccount);
    if (bases.size() != 2 || own == bases.end()) {
        log.Remote(
            "ERROR.AccountLink.OnBasesReceived", "Expected the player's base and another one. Received ", bases.size());
        return OnFailed.Raise(FAILED);
    }
    mOwn = *own;
    mOther = own == bases.begin() ? bases.back() : bases.front();
    WriteBase("bases.0", mOwn, mOwnNetwork, mOther.TotalCoins);
    WriteBase("bases.1", mOther, mOtherNetwork, mOwn.TotalCoins);
    if (mOther.FreshAccount) AccountLinkingAnalytics::LogFunnelStage_EmptyRemoteAccount();
    else AccountLinkingAnalytics::LogFunnelStage_CompareBasesShown(ToText(mOwn.Id) + ":" + ToText(mOther.Id));
    Bases used = Bases::BOTH_USED;
    if (mOther.FreshAccount) used = Bases::OTHER_IS_NEW;
    else if (mOwn.FreshAccount) used = Bases::OWN_IS_NEW;
    OnBasesKnown.Raise(used);
}

void AccountLink::Choose(Base kept) {
    mKept = kept;
    const bool isOwn = kept == Base::OWN;
    log.Info(isOwn ? "picked current base" : "picked other base");
    AccountLinkingAnalytics::LogFunnelStage_BaseSelected();
    WriteKept(isOwn, !isOwn);
    WriteBase("bases.confirm", isOwn ? mOwn : mOther, isOwn ? mOwnNetwork : mOtherNetwork,
        isOwn ? mOther.TotalCoins : mOwn.TotalCoins);
    Context& root = Context::Root();
    root.SetPlainText(PathOf("bases.confirm.decision.keep"), EnumName(isOwn ? mOwnNetwork : mOtherNetwork));
    root.SetPlainText(PathOf("bases.confirm.decision.lose"), EnumName(isOwn ? mOtherNetwork : mOwnNetwork));
}

void AccountLink::ForgetChoice() {
    mKept.reset();
    WriteKept(-1, -1);
}

// ---- Sending the link ----

void AccountLink::LinkChosen() {
    if (!mKept) return log.Error("BaseIndex not set before attempting to link");
    AccountLinkingAnalytics::LogFunnelStage_ConfirmSelection();
    Send(*mKept == Base::OWN ? mOwn.Id : mOther.Id);
}

void AccountLink::LinkToNewAccount() { Send(mOwn.Id); }

void AccountLink::Send(int keptPlayer) {
    if (IsUnderWay()) return;
    sUnderWay = this;
    WaitFor(&AccountLink::OnLinkTimeout);
    static constexpr std::pair<AuthPlatform, void (*)()> TOLD[] = {
        {AuthPlatform::fbg, &FireBaseEvents::LogBindingFacebook}, {AuthPlatform::zmp, &FireBaseEvents::LogBindingZML},
        {AuthPlatform::gpl, &FireBaseEvents::LogBindingGoogle}, {AuthPlatform::stm, &FireBaseEvents::LogBindingSteam}};
    for (const auto& [network, tell] : TOLD)
        if (network == mOtherNetwork) tell();
    mLinking->StartAccountLinking(
        ToText(keptPlayer), EnumName(mOtherNetwork), mOtherLogin.AuthType, mOtherLogin.AuthData);
}

static void AskWhoHasInvited() {
    if (auto* invites = FindInBase<SocialInviteSystemController>()) invites->CallbackAccountSwitchComplete();
}

// The server has linked the accounts or has refused to. Linking them begins a new session in three cases: the player
// was a guest, the other account is a Google account, or the player keeps the base of the other account.
void AccountLink::OnAnswered(const FrameworkResponse& response) {
    AccountLinkingAnalytics::LogFunnelStage_AccountLinkComplete(response.Successful);
    mIsLinked = response.Successful;
    const Ref<AccountLink> self = this;
    EndLink();
    if (!response.Successful) return;  // `OnError` has already shown the error
    const bool isGuest = mOwnNetwork == AuthPlatform::guest, isChanged = isGuest || mOtherNetwork == AuthPlatform::gpl;
    if (isGuest) UserAccountManager::Inst().ClearGuestToken();
    if (isChanged) {
        log.Info("Local Login is ", mOwnNetwork, ", Switching to ", mOtherNetwork);
        GameLoginController::Inst().SetPrimaryLoginType(mOtherNetwork);
        GameLoginController::Inst().SaveLoginPreference();
    }
    if (!isChanged && mKept != Base::OTHER) return mIsLeft ? Tell("[/s.accountlink_success]") : OnLinked.Raise();
    if (mKept != Base::OTHER) doors::Session::CallAfterReload(Call::Make<&AskWhoHasInvited>(nullptr));
    CommsEvents::OnCommsDisconnection.Raise("Account link successful.", "alinkc");
}

// ---- Values for the dialogs ----

void AccountLink::WriteBase(Text place, const AccountBaseData& base, AuthPlatform network, int coinsOfOther) const {
    const Ref<Context> node = Context::Root().Get(PathOf(place));
    node->SetPlainText("network", EnumName(network));
    node->SetPlainText("name", base.Name);
    node->SetItem("id", base.Id);
    node->SetItem("level", std::max(base.Level, 0));  // -1: the level isn't known
    node->SetItem("coins", base.TotalCoins);
    node->SetItem("pluscoins", coinsOfOther);
    node->SetItem("mapid", base.PlanetId);
}

bool TakeAccount(const LoginData& data, LoginResult result) {
    if (result == LoginResult::Success) {
        GameLoginController::Inst().SetPrimaryLoginType(data.SocialNetwork);
        GameLoginController::Inst().SaveLoginPreference();
        return true;
    }
    if (!UserAccountManager::Inst().IsFailureShown())
        doors::Popups::Add(
            {.Tag = "SwitchFailed", .Title = "[/s.dialog_mr_title]", .Message = "[/s.accountlink_loginfail]"});
    return false;
}

void AccountLink::WriteKept(int own, int other) const {
    Context::Root().SetItem(PathOf("bases.0.keep"), own);
    Context::Root().SetItem(PathOf("bases.1.keep"), other);
}

void AccountLink::WriteNetwork(Text whose, AuthPlatform network) const {
    Context::Root().SetItem(PathOf("bases.source.", whose),
        network == AuthPlatform::none ? "" : AuthPlatforms::AuthPlatformToLocalisedKey(network));
}

}  // namespace qd
