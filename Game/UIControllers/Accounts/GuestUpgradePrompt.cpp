#include "Game/UIControllers/Accounts/GuestUpgradePrompt.h"
#include "Game/Accounts/GameLoginController.h"
#include "Game/Doors/Popups.h"
#include "Game/UIControllers/Accounts/AccountLinkingDialog.h"
#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Device/Secrets.h"

namespace qd {

static const ContextPath PLAYER_LEVEL("instances.base.PlayerInfo.playerLevel");

GuestUpgradePrompt::GuestUpgradePrompt() {
    sAskedAfter.erase(After::LEVEL);
    mPreviousLevel = Context::Root().GetValueOrElse(PLAYER_LEVEL, -1);
    RecreateBinds();
    if (IsGuest() && Config::Inst().ALLOW_ACCOUNT_LINKING && Secrets::WillBeLost())
        PromptUserToUpgradeFromGuest(After::LOST_KEY);
}

bool GuestUpgradePrompt::IsGuest() {
    return GameLoginController::Inst().PrimaryLoginType() == proto::AuthPlatform::guest;
}

std::string GuestUpgradePrompt::GetBindString() const { return "[instances.base.PlayerInfo.playerLevel]"; }

void GuestUpgradePrompt::UpdateBind() {
    const int level = Context::Root().GetValueOrElse(PLAYER_LEVEL, -1);
    if (IsGuest() && Config::Inst().ALLOW_ACCOUNT_LINKING) OnGuestLevelUp(level);
    mPreviousLevel = level;
}

void GuestUpgradePrompt::OnGuestLevelUp(int level) {
    constexpr int PROMPT_LEVELS[] = {5, 10, 20};
    log.Info("OnGuestLevelUp - ", mPreviousLevel, " -> ", level);
    if (mPreviousLevel >= 0
        && std::ranges::any_of(PROMPT_LEVELS, [&](int prompt) { return mPreviousLevel < prompt && prompt <= level; }))
        PromptUserToUpgradeFromGuest(After::LEVEL);
}

static void OnPromptAccountLinkButtonPressed(std::string_view button) {
    if (button == "ok") OpenDialog<AccountLinkingInitData>();
}

// Schedules a reminder to link an account. If the device can't store the key with which a guest signs in, the first
// reminder must be the warning about that.
void GuestUpgradePrompt::PromptUserToUpgradeFromGuest(After what) {
    const bool isWarned = what == After::LOST_KEY || !Secrets::WillBeLost() || sAskedAfter.contains(After::LOST_KEY);
    if (!sAskedAfter.contains(what) && isWarned)
        DialogScheduler::Schedule({.Id = "account",
            .What = what == After::LOST_KEY ? DialogScheduler::Kind::NEWS : DialogScheduler::Kind::QUESTION,
            .Open = Call::Make<&GuestUpgradePrompt::Ask>(nullptr, what)});
}

void GuestUpgradePrompt::Ask(After what) {
    if (!IsGuest()) return;
    sAskedAfter.insert(what);
    doors::Popups::Add({.Tag = "PROMPT_TO_ACCOUNT_LINK",
        .Title = "[/s.prompt_account_link_title]",
        .Message = what == After::LOST_KEY ? "[/s.prompt_account_link_lost]" : "[/s.prompt_account_link_body]",
        .Buttons = {{.Label = "[/s.prompt_account_link_now]", .Id = "ok"},
            {.Label = "[/s.not_now]", .Id = "cancel", .Type = ButtonType::Red}},
        .Callback = PopupCall::Make<&OnPromptAccountLinkButtonPressed>(nullptr)});
}

void GuestUpgradePrompt::AskAfterPurchase() {
    if (IsGuest() && Config::Inst().ALLOW_ACCOUNT_LINKING) PromptUserToUpgradeFromGuest(After::PURCHASE);
}

}  // namespace qd
