#include "Game/UIControllers/Common/BattleToastNotices.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

// A battle's end is told to the base a moment before the battle says so. What came earlier is about another fleet,
// which may have met the same kind of enemy.
static constexpr double MOMENT = 5;  // seconds; two of them may be meant

static std::string ScriptIdAt(double seconds) { return fmt::format("inBattleToast.{}", ToInt(seconds / MOMENT)); }

bool BattleToastNotices::IsToastExpected() {
    const Ref<CombatController> battle = doors::RootView::Combat();
    return battle && !battle->IsPlayerSpectator() && doors::RootView::IsBattleShown();
}

void BattleToastNotices::Add(NoticeInit& notice) {
    notice.ScriptId = ScriptIdAt(TimeManager::GetTimeSeconds());
    notice.GameModes = "Base,Planet,Sector";
}

void BattleToastNotices::Close() {
    HUDNotificationManager* notices = HUDNotificationManager::Current();
    if (!notices) return;
    const double now = TimeManager::GetTimeSeconds();
    for (const double time : {now - MOMENT, now}) notices->RemoveAllNotificationsByType(ScriptIdAt(time));
}

}  // namespace qd
