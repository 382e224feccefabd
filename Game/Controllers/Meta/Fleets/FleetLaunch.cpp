#include "Game/Controllers/Meta/Fleets/FleetLaunch.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Lib/Core/SessionValue.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/OpenDialogsSnapshot.h"

namespace qd::FleetLaunch {

bool ShowWarningForFleetAction(const BaseController& base) {
    const Ref<ModuleController> yard = base.GetMainBaseObject<ModuleController>(BaseNames::TAG_REPAIRYARD);
    const FleetStatus status = RepairYardStatus(base);
    if (!yard || status == FleetStatus::READY) return false;
    const bool isUnpowered = status == FleetStatus::YARD_UNPOWERED;
    doors::Popups::Add({.Tag = isUnpowered ? "UNPOWERED" : "bb",
        .ContextPath = yard->Path(),
        .ContextString = isUnpowered ? "/dialog.messagebox.unpowered" : "/dialog.messagebox.bb"});
    return true;
}

// The sound comes from the place of the player's base if the shown map has that base.
static void PlayLaunchSound() {
    const IShownMap* shown = doors::Maps::Shown();
    const int mapId = shown ? shown->ShownController().MapId() : 0;
    if (mapId <= 0 || (mapId != doors::Maps::HomePlanet() && mapId != doors::Maps::HomeSector()))
        return AudioEngine::PlayBank("uifleetlaunch");
    AudioEngine::PlayBank("uifleetlaunch3d", nullptr, {shown->HomePos(), 0});
}

static SessionValue<OpenDialogsSnapshot> sDialogsAtLaunch;

static bool PrepareLaunch(const BaseFleetController* fleet) {
    const FleetStatus status = StatusOf(fleet);
    if (status == FleetStatus::YARD_UNPOWERED || status == FleetStatus::YARD_DAMAGED)
        ShowWarningForFleetAction(*fleet->Controller());
    if (status != FleetStatus::READY) return false;
    sDialogsAtLaunch->Take();
    PlayLaunchSound();
    return true;
}

bool LaunchFleet(const BaseFleetController* fleet, std::string_view order) {
    if (!PrepareLaunch(fleet)) return false;
    order.empty() ? fleet->Comms()->Launch(fleet->Id()) : fleet->Comms()->LaunchWithCommand(fleet->Id(), order);
    return true;
}

bool LaunchFleetForTLC(const BaseFleetController* fleet, std::string_view runthroughId) {
    if (!PrepareLaunch(fleet)) return false;
    fleet->Comms()->LaunchFleetForTLC(fleet->Id(), runthroughId);
    return true;
}

bool HasPlayerOpenedSomethingElse() { return sDialogsAtLaunch->IsNewDialogOpen(); }

}  // namespace qd::FleetLaunch
