#include "Game/UIControllers/BattleResults/BattleNotice.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

static constexpr std::string_view BATTLE_NOTICE_PATH = "hud.battleNotice";

// Seconds until it begins, or until it is over at the latest; 0 while nobody knows.
static void WriteTimes(Context& node, const CombatController* battle) {
    const bool waits = battle && battle->CurrentState() == CombatState::CountDown;
    const float time = !battle ? 0 : waits ? battle->BattleStartCountdownTimer() : battle->Facts().BattleRemainingTimer;
    node.SetItem("time", std::max(time, 0.f) / 1000);
    node.SetItem("says", time <= 0 ? "" : waits ? "[/s.battle_notice_begins]" : "[/s.battle_notice_time]");
}

void BattleNotice::Update(float) {
    const bool isBase = doors::RootView::BaseInCombat();
    const Ref<CombatController> battle = doors::RootView::Combat();
    const bool isOn = isBase || (battle && !battle->IsPlayerSpectator());
    if (!isOn) return End();
    if (mNotice && !TimeManager::TimeFifthSecondPassed) return;
    const Ref<Context> node = Context::Root().Get(BATTLE_NOTICE_PATH);
    node->SetItem("title", isBase ? "[/s.notification_BaseUnderAttack_upper]" : "[/s.notification_FleetInCombat_upper]");
    WriteTimes(*node, battle.Get());
    if (!mNotice)
        mNotice = HUDNotificationManager::Tell({.NoteType = "Battle", .ScriptId = "battle", .Priority = 1, .DismissAfterInteraction = false, .AutoDismiss = false, .SwipeToDismiss = false,
            .AlwaysShows = true, .TimeStamp = static_cast<float>(TimeManager::GetTimeSeconds()), .Template = "UIAssets/UI/HUD/NotificationBattle.template", .ContextPath = "/" + std::string(BATTLE_NOTICE_PATH)});
}
void BattleNotice::End() {
    const Ref<HUDNotificationItem> notice = std::exchange(mNotice, nullptr);
    if (HUDNotificationManager* notices = HUDNotificationManager::Current(); notices && notice) notices->ForceCloseItem(*notice);
}
void BattleNotice::Dispose() {
    End();
    Disposable::Dispose();
}

}  // namespace qd
