#include "Game/UIControllers/Wars/WarScoreDisplay.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/Events/Wars/WarController.h"
#include "Game/Controllers/Base/TimedEncounters.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

struct SolarShardCounterInitData : DialogInitProperties {
    SolarShardCounterInitData(AllianceWarController& war, int mapId) : War(&war), MapId(mapId) {}

    bool TemplateReadyShouldContinueLoad() override { return War && doors::Views::CurrentMapId() == MapId; }

    const WeakRef<AllianceWarController> War;
    const int MapId;
};

// The panel with the score of a war between alliances. It closes when the view changes.
class SolarShardContextMenuController : public DialogController {
    DESCRIBED(SolarShardContextMenuController, DialogController)
    DESCRIBED_END
public:
    void InitDialog(SolarShardCounterInitData& record) {
        const Ref<AllianceWarController> war = record.War.Hold();
        if (!war) return Close();
        Object().Get<ContextPathComponent>()->SetPath(war->Path());
        war->OnDisposed.Add<&SolarShardContextMenuController::Close>(this);
        doors::Views::OnViewTypeChanged.Add<&SolarShardContextMenuController::Close>(this);
    }
};
DESCRIBE(SolarShardContextMenuController)

// Also listens to changes of the base, since a war may begin while the player is in the sector.
WarScoreDisplay::WarScoreDisplay() {
    doors::Views::OnViewSwitchComplete.Add<&WarScoreDisplay::Show>(this);
    doors::RootView::OnBaseChanged.Add<&WarScoreDisplay::Show>(this);
}

void WarScoreDisplay::Show() {
    if (UIManager::Inst().DialogPackageWithTagExists("SolarShardCounterHUD")) return;
    const int map = doors::Views::CurrentMapId();
    const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors();
    if (!sectors || !sectors->HasSector(map) || sectors->IsSectorInMaintenance(map)) return;
    const Ref<BaseController> base = doors::RootView::Base();
    const auto isFoughtFor = [&](const AllianceWarController& war) { return war.IsTarget(map); };
    auto* war = base ? TimedEncounters::FindAnnounced<AllianceWarController>(*base, isFoughtFor) : nullptr;
    if (!war) return;
    UIManager::Inst().CloseDialogWithTag("BaseEncounterHUD");  // closes another panel that is at the same place
    UIManager::Inst().QueueDialog(New<SolarShardCounterInitData>(*war, map));
}

static const RegisteredDialog SHARD_DIALOGS[] = {
    {"SolarShardCounterHUD", 90, 0, "GameAssets/UI/Shared/MetaProgressBars/SolarShardProgress.template",
        &RegisteredDialogs::Add<SolarShardContextMenuController, SolarShardCounterInitData>},
};
static const RegisteredDialogs SHARDS(SHARD_DIALOGS);

}  // namespace qd
