#include "Game/UIControllers/Accounts/GuestUpgradePrompt.h"
#include "Game/Accounts/GameLoginController.h"
#include "Game/Doors/Popups.h"
#include "Game/UIControllers/Accounts/AccountLinkingDialog.h"
#include "Game/UIControllers/Common/QuietMomentProcess.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static const ContextPath PLAYER_LEVEL("instances.base.PlayerInfo.playerLevel");

GuestUpgradePrompt::GuestUpgradePrompt() {
    mPreviousLevel = Context::Root().GetValueOrElse(PLAYER_LEVEL, -1);
    RecreateBinds();
}

void GuestUpgradePrompt::Dispose() {
    Scheduler::Inst().SafeUnregisterAndDispose(mQuietMoment);
    BindableObject::Dispose();
}

bool GuestUpgradePrompt::IsGuest() {
    return GameLoginController::Inst().PrimaryLoginType() == proto::AuthPlatform::guest;
}

std::string GuestUpgradePrompt::GetBindString() const { return "[instances.base.PlayerInfo.playerLevel]"; }

void GuestUpgradePrompt::UpdateBind() {
    const int level = Context::Root().GetValueOrElse(PLAYER_LEVEL, -1);
    if (IsGuest() && Config::Inst().ALLOW_ACCOUNT_LINKING && !mQuietMoment) OnGuestLevelUp(level);
    mPreviousLevel = level;
}

void GuestUpgradePrompt::OnGuestLevelUp(int level) {
    constexpr int PROMPT_LEVELS[] = {5, 10, 20};
    log.Info("OnGuestLevelUp - ", mPreviousLevel, " -> ", level);
    if (mPreviousLevel < 0
        || std::ranges::none_of(PROMPT_LEVELS, [&](int prompt) { return mPreviousLevel < prompt && prompt <= level; }))
        return;
    mQuietMoment = New<QuietMomentProcess>(Call::Make<&GuestUpgradePrompt::PromptUserToUpgradeFromGuest>(this));
    Scheduler::Inst().Register(mQuietMoment);
}

static void OnPromptAccountLinkButtonPressed(std::string_view button) {
    if (button == "ok") OpenDialog<AccountLinkingInitData>();
}

void GuestUpgradePrompt::PromptUserToUpgradeFromGuest() {
    log.Info("PromptUserToUpgradeFromGuest");
    Scheduler::Inst().SafeUnregisterAndDispose(mQuietMoment);
    Ask();
}

void GuestUpgradePrompt::AskAfterPurchase() {
    static bool sHasAsked = false;
    if (IsGuest() && Config::Inst().ALLOW_ACCOUNT_LINKING && !std::exchange(sHasAsked, true)) Ask();
}

void GuestUpgradePrompt::Ask() {
    doors::Popups::Add({.Tag = "PROMPT_TO_ACCOUNT_LINK",
        .Title = "[/s.prompt_account_link_title]",
        .Message = "[/s.prompt_account_link_body]",
        .Buttons = {{.Label = "[/s.ok:U]", .Id = "ok"},
            {.Label = "[/s.not_now]", .Id = "cancel", .Type = ButtonType::Red}},
        .Callback = PopupCall::Make<&OnPromptAccountLinkButtonPressed>(nullptr),
        .Dismissable = true});
}

}  // namespace qd
