#include "Game/UIControllers/BattleResults/BaseEncounterHUD.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

struct BaseEncounterHUDInitData : DialogInitProperties {
    explicit BaseEncounterHUDInitData(int mapId) : MapId(mapId) {}

    bool TemplateReadyShouldContinueLoad() override { return doors::Views::CurrentMapId() == MapId; }

    const int MapId;
};

static bool IsOfNote(const EventSector& sector) {
    return sector.Node().GetValueOrElse("hasTarget", 0) == 1 || sector.WarpGateClose.IsRunning();
}

// A panel with news about an event in a sector, such as a gate that will soon close. It is shown on the sector's map.
class BaseEncounterHUDDialogController : public DialogController {
    DESCRIBED(BaseEncounterHUDDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Path);
    DESCRIBED_END
public:
    void InitDialog(BaseEncounterHUDInitData& record) {
        const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors();
        const EventSector* sector = sectors ? sectors->Find(record.MapId) : nullptr;
        if (!sector) return Close();
        mMapId = record.MapId;
        m_Path->SetPath(sector->Path());
        doors::Views::OnViewTypeChanged.Add<&BaseEncounterHUDDialogController::Close>(this);
    }
protected:
    void OnFrame() override {
        DialogController::OnFrame();
        const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors();
        const EventSector* sector = sectors && TimeManager::TimeFifthSecondPassed ? sectors->Find(mMapId) : nullptr;
        if (sector && !sectors->IsSectorInMaintenance(mMapId) && !IsOfNote(*sector)
            && sector->Node().GetValueOrElse("lockState", 0) != 1)
            Close();
    }
private:
    int mMapId = 0;
};
DESCRIBE(BaseEncounterHUDDialogController)

// `OnBaseChanged` is also raised when the sector that the player sees begins to close.
EventSectorDisplay::EventSectorDisplay() {
    doors::Views::OnViewSwitchComplete.Add<&EventSectorDisplay::Show>(this);
    doors::RootView::OnBaseChanged.Add<&EventSectorDisplay::Show>(this);
    if (const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors())
        sectors->OnRefreshEventSector.Add<&EventSectorDisplay::Show>(this);
}

void EventSectorDisplay::Show() {
    const int mapId = doors::Views::CurrentMapId();
    const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors();
    const EventSector* sector = sectors && doors::RootView::CurrentViewType() == ViewType::Sector ? sectors->Find(mapId)
                                                                                                  : nullptr;
    if (!sector) return;
    // Only one panel fits on the screen. The news that this sector is about to close replaces other panels. Other news
    // about the sector is only shown if there is no other panel.
    UIManager& dialogs = UIManager::Inst();
    const bool closes = sectors->IsSectorInMaintenance(mapId);
    bool hasOther = false;
    for (const std::string_view other : {"MetaEscalationHUD", "SolarShardCounterHUD"})
        if (closes) dialogs.CloseDialogWithTag(other);
        else hasOther |= dialogs.DialogPackageWithTagExists(other);
    if (dialogs.DialogPackageWithTagExists("BaseEncounterHUD")) return;
    if (closes || (IsOfNote(*sector) && !hasOther)) dialogs.QueueDialog(New<BaseEncounterHUDInitData>(mapId));
}

static const RegisteredDialog ENCOUNTER_DIALOGS[] = {
    {"BaseEncounterHUD", 90, 0, "UIAssets/UI/HUD/BaseEncounterHUD.template",
        &RegisteredDialogs::Add<BaseEncounterHUDDialogController, BaseEncounterHUDInitData>},
};
static const RegisteredDialogs ENCOUNTERS(ENCOUNTER_DIALOGS);

}  // namespace qd
