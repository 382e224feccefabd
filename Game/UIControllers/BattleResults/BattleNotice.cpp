#include "Game/UIControllers/BattleResults/BattleNotice.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/Doors/Views.h"
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

static constexpr std::string_view BATTLE_NOTICE_PATH = "hud.battleNotice";

void BattleNotice::SetRaid(const CombatInitParams& battle, double beginsAt) {
    if (battle.BattleId != mRaid.BattleId) mBeginsAt = mEndsAt = 0;  // one raid may follow another at once
    mRaid = battle;
    mRaidAt = beginsAt;
}

void BattleNotice::WriteTimes(Context& node) {
    const double now = TimeManager::GetTimeSeconds();
    const bool isElsewhere = mIsOfBase && doors::RootView::CurrentViewType() == ViewType::Combat;
    if (const Ref<CombatController> battle = isElsewhere ? nullptr : doors::RootView::Combat()) {
        const bool waits = battle->CurrentState() == CombatState::CountDown;
        const float left = waits ? battle->Facts().BattleDuration : battle->Facts().BattleRemainingTimer;
        mBeginsAt = waits ? now + battle->BattleStartCountdownTimer() / 1000 : 0;
        if (left > 0) mEndsAt = std::max(mBeginsAt, now) + left / 1000;
    } else if (mIsOfBase && mEndsAt == 0) mBeginsAt = mRaidAt;  // nobody has seen it yet
    const bool waits = mBeginsAt > now;
    node.SetItem("time", static_cast<float>(std::max((waits ? mBeginsAt : mEndsAt) - now, 0.0)));
    const char* running = mEndsAt > now ? "[/s.battle_notice_time]" : "";
    node.SetItem("says", waits ? "[/s.battle_notice_begins]" : running);
}

void BattleNotice::Update(float) {
    const bool isBase = doors::RootView::BaseInCombat();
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
            .Priority = 1,
            .OnClick = Call::Make<&BattleNotice::Join>(this),
            .GameModes = isBase ? "Base,Planet,Sector,Combat,CombatReplay" : "Base,Planet,Sector",
            .DismissAfterInteraction = false,
            .AutoDismiss = false,
            .SwipeToDismiss = false,
            .AlwaysShows = true,
            .TimeStamp = static_cast<float>(TimeManager::GetTimeSeconds()),
            .Template = "UIAssets/UI/HUD/NotificationBattle.template",
            .ContextPath = "/" + std::string(BATTLE_NOTICE_PATH)});
}

void BattleNotice::Join() const {
    if (doors::RootView::BaseInCombat() && !mRaid.BattleId.empty()) doors::Views::RequestCombatView(mRaid);
}

void BattleNotice::End() {
    mBeginsAt = mEndsAt = 0;
    const Ref<HUDNotificationItem> notice = std::exchange(mNotice, nullptr);
    if (HUDNotificationManager* notices = HUDNotificationManager::Current(); notices && notice)
        notices->ForceCloseItem(*notice);
}

void BattleNotice::Dispose() {
    End();
    Disposable::Dispose();
}

}  // namespace qd
