#include "Game/UIControllers/BattleResults/BattleNotice.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static constexpr std::string_view BATTLE_NOTICE_PATH = "hud.battleNotice", RAID_POPUP = "baseUnderAttack";

static bool IsRaided() { return doors::RootView::BaseInCombat() || doors::RootView::IsRaidAnnounced(); }

// Whether a dialog or the chat is open. It covers the notice about the raid, and the player may be typing.
static bool IsBusy() { return UIManager::Inst().FrontDialog() || doors::Chat::IsOpen(); }

BattleNotice::BattleNotice() { doors::Views::GoHome.Set<&BattleNotice::GoHome>(this); }

// ---- Defending the base ----

void BattleNotice::RememberIfPlayerIsBusy(double left) { mWasBusy = left <= 0 && IsBusy(); }

void BattleNotice::NoteRaid(std::string_view battle, double beginsAt) {
    mRaidAt = beginsAt;
    if (battle == mRaid.BattleId) return;  // this raid was announced before, and now it begins
    mRaid = {.BattleId = std::string(battle), .IsBaseCombat = true, .ReturnToBase = true, .IsClientBase = true};
    mBeginsAt = mEndsAt = mAskedAt = 0;
    mHasDefended = battle == std::exchange(sLeft, {});
    mHasFought = false;
    // The scheduler waits for the end of the present battle, and then asks the player.
    if (doors::RootView::IsBattleShown()) return AnnounceDefence(0);
    AudioEngine::PlayBank("uibattlewarning");
    // In their base the player sees the notice about the raid, so the question whether to defend the base can wait
    // until the raid begins.
    const bool isSeen = doors::RootView::CurrentViewType() == ViewType::Base && !IsBusy();
    AnnounceDefence(isSeen ? beginsAt - TimeManager::GetTimeSeconds() : 0);
}

void BattleNotice::AnnounceDefence(double after) {
    DialogScheduler::Schedule({.Id = std::string(RAID_POPUP),
        .What = DialogScheduler::Kind::ALARM,
        .Open = Call::Make<&BattleNotice::OfferDefence>(this),
        .After = after});
}

// `left` is the number of seconds until the raid begins.
static void WriteQuestion(double left) {
    Context::Root().SetItem("dialog.raid.time", static_cast<float>(std::max(left, 0.0)));
    Context::Root().SetItem(
        "dialog.raid.question", left > 0 ? "[/s.base_under_attack_soon]" : "[/s.base_under_attack]");
}

// Takes the player to the battle at their base. If they may have other plans, a popup asks them first.
void BattleNotice::OfferDefence() {
    const double left = mRaidAt - TimeManager::GetTimeSeconds();
    if (!IsRaided() || mHasDefended || doors::RootView::IsBattleShown()) return;
    // The toast of another battle would cover the popup's buttons, so the popup waits until the toast is gone.
    constexpr double RETRY_DELAY = 0.5, MAX_WAIT = 8;
    const IToastDialog* toast = UIManager::Inst().CurrentToast();
    if (mAskedAt == 0) mAskedAt = TimeManager::GetTimeSeconds();
    if (toast && toast->WasSeen() && TimeManager::GetTimeSeconds() < mAskedAt + MAX_WAIT)
        return AnnounceDefence(RETRY_DELAY);
    WriteQuestion(left);
    if (doors::RootView::CurrentViewType() != ViewType::Base || IsBusy() || mWasBusy || mHasFought)
        doors::Popups::AddPriorityError({.Tag = std::string(RAID_POPUP),
            .Title = "[/s.base_under_attack_title]",
            .Message = "[/dialog.raid.question]",
            .Buttons = {{.Label = "[/s.base_under_attack_defend]", .Id = "ok"},
                {.Label = "[/s.base_under_attack_later]", .Id = "cancel"}},
            .Callback = PopupCall::Make<&BattleNotice::ResponseOnAnswer>(this)});
    else if (left <= 0) ResponseOnAnswer("ok");
    else AnnounceDefence(left);
}

void BattleNotice::ResponseOnAnswer(std::string_view button) {
    // no button was pressed, since the popup was closed together with other dialogs: asks again
    if (button.empty()) return AnnounceDefence(0);
    mHasDefended |= button != "ok";
    if (button != "ok" || !IsRaided()) return;
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    Join();
}

void BattleNotice::EndRaid() {
    mRaid = {};
    UIManager::Inst().CloseDialogWithTag(doors::Popups::GetErrorPopupTag(RAID_POPUP));
}

// ---- The texts of the notice ----

void BattleNotice::WriteTimes(Context& node) {
    const double now = TimeManager::GetTimeSeconds();
    // the player isn't in the battle at the base, but may be watching a replay of it
    const bool isElsewhere = mIsOfBase && doors::RootView::CurrentViewType() != ViewType::BaseCombat;
    if (const Ref<CombatController> battle = isElsewhere ? nullptr : doors::RootView::Combat()) {
        const bool waits = battle->CurrentState() == CombatState::CountDown;
        const float left = waits ? battle->Facts().BattleDuration : battle->Facts().BattleRemainingTimer;
        mBeginsAt = waits ? now + battle->BattleStartCountdownTimer() / 1000 : 0;
        if (left > 0) mEndsAt = std::max(mBeginsAt, now) + left / 1000;
        // The player hasn't been in the battle yet, so only the announced time is known.
    } else if (mIsOfBase && mEndsAt == 0) mBeginsAt = mRaidAt;
    const bool waits = mBeginsAt > now;
    node.SetItem("time", static_cast<float>(std::max((waits ? mBeginsAt : mEndsAt) - now, 0.0)));
    const char* unknown = mIsOfBase ? "[/s.base_under_attack_defend]" : "";
    const char* running = mEndsAt > now ? "[/s.battle_notice_time]" : unknown;
    node.SetItem("says", waits ? "[/s.battle_notice_begins]" : running);
    if (mIsOfBase) WriteQuestion(mBeginsAt - now);
}

void BattleNotice::Update(float) {
    const bool isBase = IsRaided();
    const bool isThere = doors::RootView::CurrentViewType() == ViewType::BaseCombat;
    mIsInDefence = isBase && isThere;
    mHasDefended |= mIsInDefence;
    mHasFought |= isBase && !isThere && doors::RootView::IsBattleShown();
    const Ref<CombatController> battle = doors::RootView::Combat();
    const bool isOn = isBase || (battle && !battle->IsPlayerSpectator());
    if (!isOn || std::exchange(mIsOfBase, isBase) != isBase) return End();
    if (mNotice && !TimeManager::TimeFifthSecondPassed) return;
    const Ref<Context> node = Context::Root().Get(BATTLE_NOTICE_PATH);
    node->SetItem(
        "title", isBase ? "[/s.notification_BaseUnderAttack_upper]" : "[/s.notification_FleetInCombat_upper]");
    WriteTimes(*node);
    if (!mNotice)
        mNotice = HUDNotificationManager::Notify({.NoteType = "Battle",
            .ScriptId = "battle",
            .Priority = NoticeInit::ALARM,
            .OnClick = Call::Make<&BattleNotice::Join>(this),
            .GameModes = isBase ? "Base,Planet,Sector,Combat,CombatReplay" : "Base,Planet,Sector",
            .DismissAfterInteraction = false,
            .AutoDismiss = false,
            .SwipeToDismiss = false,
            .AlwaysShows = true,
            .Template = "UIAssets/UI/HUD/NotificationBattle.template",
            .ContextPath = "/" + std::string(BATTLE_NOTICE_PATH)});
}

static void ShowBase() { doors::Views::RequestBaseView(nullptr); }

// Shows the player the battle. If they must leave another battle for it, asks first. Some servers don't send the
// battle's id. Then this shows the player's base.
void BattleNotice::Join() const {
    if (!IsRaided()) return;
    if (!mRaid.BattleId.empty()) doors::Views::RequestCombatView(mRaid);
    else if (doors::RootView::CurrentViewType() != ViewType::Base)
        CombatView::AskToLeave(Call::Make<&ShowBase>(nullptr));
}

void BattleNotice::GoHome() const {
    if (doors::RootView::BaseInCombat() && !mRaid.BattleId.empty()) Join();
    else doors::Views::RequestBaseView(nullptr);
}

void BattleNotice::End() {
    mBeginsAt = mEndsAt = 0;
    if (const Ref<HUDNotificationItem> notice = std::exchange(mNotice, nullptr)) notice->End();
}

void BattleNotice::Dispose() {
    if (mHasDefended && !mIsInDefence && IsRaided()) sLeft = mRaid.BattleId;
    End();
    Disposable::Dispose();
}

}  // namespace qd
