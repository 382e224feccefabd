#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Doors/EventDialogs.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/Events/TargetList.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Lists the fleets that the player can attack in a sector. The server sends them after a request.
class SectorTargetsController : public DialogController {
    DESCRIBED(SectorTargetsController, DialogController)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_ItemTable);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Loading);
    DESCRIBED_END
public:
    static bool CanOpen(SectorTargetsInitData& record) {
        const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors();
        return sectors && sectors->Find(record.MapId);
    }

    void InitDialog(SectorTargetsInitData& record) {
        mMapId = record.MapId;
        const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors();
        sectors->OnSectorTargets.Add<&SectorTargetsController::ResponseOnTargets>(this);
        sectors->OnSectorEnd.Add<&SectorTargetsController::ResponseOnEnd>(this);
        const Ref<EventSector> sector = sectors->Find(mMapId);
        sector->Node().SetItem("targetSector", mMapId);
        Object().Get<ContextPathComponent>()->SetPath(sector->Path());
        m_Loading->Ask(Call::Make<&SectorTargetsController::Request>(this));
    }
private:
    void Request() {
        if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms())
            comms->GetEventSectorFleetTemplates(mMapId);
    }
    void ResponseOnTargets(int mapId) {
        const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors();
        const Ref<EventSector> sector = sectors && mapId == mMapId ? sectors->Find(mapId) : nullptr;
        if (!sector) return;
        m_Loading->Finish();
        TargetList::Show(*m_ItemTable, sector->Node());
    }
    void ResponseOnEnd(int mapId) {
        if (mapId == mMapId) Close();
    }
    int mMapId = 0;
};
DESCRIBE(SectorTargetsController)

static const RegisteredDialog SECTOR_DIALOGS[] = {
    {"EventSector-Activity", 50, 8, "UIAssets/News/SectorTargets.template",
        &RegisteredDialogs::Add<SectorTargetsController, SectorTargetsInitData>},
};
static const RegisteredDialogs SECTORS(SECTOR_DIALOGS);

}  // namespace qd
