#include "Game/Session/PermanentDialogs.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static constexpr struct {
    std::string_view Tag, Path;
    int Queue, SubPriority;
} PARTS[] = {
    {"MapPins", "UIAssets/Bookmarks/Pins.template", 100, 0},
    {"MainHUD", "GameAssets/UI/Shared/HUD/PersistentBaseHUD.template", 100, 5},
    {"FleetTabs", "UIAssets/Fleets/FleetTabs.template", 105, 6},
    {"BattleHud", "UIAssets/Combat/BattleHud.template", 100, 4},
    {"ChatHUD", "UIAssets/Chat/ChatTray.template", 80, 0},
    {"NotificationHUD", "GameAssets/UI/Desktop/Notifications/NotificationPanel.template", 100, 0},
};

PermanentDialogs::PermanentDialogs(BaseController& base) {
    base.OnInitialDataLoaded.Add<&PermanentDialogs::ResponseOnInitialDataLoaded>(this);
}

void PermanentDialogs::ResponseOnInitialDataLoaded(bool isFullData) {
    if (!isFullData || std::exchange(mAreOpen, true)) return;
    // Some of these dialogs are hidden while another dialog is open. They read from the data tree which dialog is open.
    Context::Root().SetItem(UIManager::OPEN_DIALOG_PATH, UIManager::Inst().CurrentOpenDialog());
    for (const auto& part : PARTS)
        UIManager::Inst().QueueDialog(part.Tag, part.Path, DialogLoadCall::EmptyCall(), part.Queue, part.SubPriority);
}

}  // namespace qd
