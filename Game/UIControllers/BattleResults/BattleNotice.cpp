#include "Game/UIControllers/BattleResults/BattleNotice.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Common/Visitors.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static constexpr std::string_view BATTLE_NOTICE_PATH = "hud.battleNotice", RAID_POPUP = "baseUnderAttack";

static bool IsRaided() { return doors::RootView::BaseInCombat() || doors::RootView::IsRaidAnnounced(); }

// The notice lies behind a dialog or the chat, and whoever writes wants to end their line.
static bool IsBusy() { return UIManager::Inst().FrontDialog() || doors::Chat::IsOpen(); }

BattleNotice::BattleNotice() { doors::Views::GoHome.Set<&BattleNotice::GoHome>(this); }

// ---- The defence of the base ----

void BattleNotice::NoteWhetherBusy(double left) { mWasBusy = left <= 0 && IsBusy(); }

void BattleNotice::TellOfRaid(std::string_view battle, double beginsAt) {
    mRaidAt = beginsAt;
    if (battle == mRaid.BattleId) return;  // it was announced, and begins now
    mRaid = {.BattleId = std::string(battle), .IsBaseCombat = true, .ReturnToBase = true, .IsClientBase = true};
    mBeginsAt = mEndsAt = mAskedAt = 0;  // one raid may follow another at once
    mHasDefended = battle == std::exchange(sLeft, {});
    mHasFought = false;
    if (doors::RootView::IsBattleShown()) return AnnounceDefence(0);  // they are asked once that battle is over
    AudioEngine::PlayBank("uibattlewarning");
    // a player who sees the notice isn't asked before the raid begins
    const bool isSeen = doors::RootView::CurrentViewType() == ViewType::Base && !IsBusy();
    AnnounceDefence(isSeen ? beginsAt - TimeManager::GetTimeSeconds() : 0);
}

void BattleNotice::AnnounceDefence(double after) {
    Visitors::Announce({.Id = std::string(RAID_POPUP),
        .What = Visitors::Kind::ALARM,
        .Open = Call::Make<&BattleNotice::OfferDefence>(this),
        .After = after});
}

// `left`: seconds until the raid begins. The question has values of its own, as the notice may not be there.
static void WriteQuestion(double left) {
    Context::Root().SetItem("dialog.raid.time", static_cast<float>(std::max(left, 0.0)));
    Context::Root().SetItem(
        "dialog.raid.question", left > 0 ? "[/s.base_under_attack_soon]" : "[/s.base_under_attack]");
}

// A player who is on a map, has a dialog open or comes from another battle may have other plans, and is asked. Anybody
// else is led to the defence once the raid begins.
void BattleNotice::OfferDefence() {
    const double left = mRaidAt - TimeManager::GetTimeSeconds();
    if (!IsRaided() || mHasDefended || doors::RootView::IsBattleShown()) return;
    // the toast of another battle is read first: its button would lie over those of the question
    constexpr double LOOKS_AGAIN = 0.5, LONGEST = 8;
    const IToastDialog* toast = UIManager::Inst().CurrentToast();
    if (mAskedAt == 0) mAskedAt = TimeManager::GetTimeSeconds();
    if (toast && toast->WasSeen() && TimeManager::GetTimeSeconds() < mAskedAt + LONGEST)
        return AnnounceDefence(LOOKS_AGAIN);
    WriteQuestion(left);
    if (doors::RootView::CurrentViewType() != ViewType::Base || IsBusy() || mWasBusy || mHasFought)
        doors::Popups::AddPriorityError({.Tag = std::string(RAID_POPUP),  // over another question, too
            .Title = "[/s.base_under_attack_title]",
            .Message = "[/dialog.raid.question]",
            .Buttons = {{.Label = "[/s.base_under_attack_defend]", .Id = "ok"},
                {.Label = "[/s.base_under_attack_later]", .Id = "cancel"}},
            .Callback = PopupCall::Make<&BattleNotice::ResponseOnAnswer>(this)});
    else if (left <= 0) ResponseOnAnswer("ok");
    else AnnounceDefence(left);
}

void BattleNotice::ResponseOnAnswer(std::string_view button) {
    if (button.empty()) return AnnounceDefence(0);  // closed with the dialogs below it, not answered
    mHasDefended |= button != "ok";
    if (button != "ok" || !IsRaided()) return;
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    Join();
}

void BattleNotice::EndRaid() {
    mRaid = {};
    UIManager::Inst().CloseDialogWithTag(doors::Popups::GetErrorPopupTag(RAID_POPUP));
}

// ---- What is read ----

void BattleNotice::WriteTimes(Context& node) {
    const double now = TimeManager::GetTimeSeconds();
    const bool isElsewhere = mIsOfBase && doors::RootView::CurrentViewType() != ViewType::BaseCombat;  // or in a replay
    if (const Ref<CombatController> battle = isElsewhere ? nullptr : doors::RootView::Combat()) {
        const bool waits = battle->CurrentState() == CombatState::CountDown;
        const float left = waits ? battle->Facts().BattleDuration : battle->Facts().BattleRemainingTimer;
        mBeginsAt = waits ? now + battle->BattleStartCountdownTimer() / 1000 : 0;
        if (left > 0) mEndsAt = std::max(mBeginsAt, now) + left / 1000;
    } else if (mIsOfBase && mEndsAt == 0) mBeginsAt = mRaidAt;  // nobody has seen it yet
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
    mIsThere = isBase && isThere;
    mHasDefended |= mIsThere;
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
        mNotice = HUDNotificationManager::Tell({.NoteType = "Battle",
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

// Some servers don't say which battle it is. Then the player sees it from their base, and is asked before they leave
// another battle.
void BattleNotice::Join() const {
    if (!IsRaided()) return;
    if (!mRaid.BattleId.empty()) doors::Views::RequestCombatView(mRaid);
    else if (doors::RootView::CurrentViewType() != ViewType::Base)
        CombatView::AskToLeave(Call::Make<&ShowBase>(nullptr));
}

// Going home leads to the defence, too: the player may have closed the question, and the chat may hide the notice.
void BattleNotice::GoHome() const {
    if (doors::RootView::BaseInCombat() && !mRaid.BattleId.empty()) Join();
    else doors::Views::RequestBaseView(nullptr);
}

void BattleNotice::End() {
    mBeginsAt = mEndsAt = 0;
    if (const Ref<HUDNotificationItem> notice = std::exchange(mNotice, nullptr)) notice->End();
}

void BattleNotice::Dispose() {
    if (mHasDefended && !mIsThere && IsRaided()) sLeft = mRaid.BattleId;
    End();
    Disposable::Dispose();
}

}  // namespace qd
