#include "Game/UIControllers/Common/BattleToastNotices.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"

namespace qd {

static constexpr std::string_view SCRIPT_ID = "inBattleToast";

bool BattleToastNotices::IsToastExpected() {
    const Ref<CombatController> battle = doors::RootView::Combat();
    return battle && !battle->IsPlayerSpectator()
        && KindOf(doors::RootView::CurrentViewType()).Display == DisplayMode::BATTLE;
}

void BattleToastNotices::Add(NoticeInit& notice) {
    notice.ScriptId = SCRIPT_ID;
    notice.GameModes = "Base,Planet,Sector";
}

void BattleToastNotices::Close() {
    if (HUDNotificationManager* notices = HUDNotificationManager::Current())
        notices->RemoveAllNotificationsByType(SCRIPT_ID);
}

}  // namespace qd
