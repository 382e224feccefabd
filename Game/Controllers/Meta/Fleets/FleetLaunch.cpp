#include "Game/Controllers/Meta/Fleets/FleetLaunch.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseFleetController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/Popups.h"
#include "Lib/Engine/Audio/AudioEngine.h"

namespace qd::FleetLaunch {

static Ref<ModuleController> RepairYardOf(const BaseFleetController& fleet) {
    return fleet.Controller()->GetMainBaseObject<ModuleController>(BaseNames::TAG_REPAIRYARD);
}

Obstacle WhyNot(const BaseFleetController* fleet) {
    if (!Disposable::IsAlive(fleet) || !fleet->Controller()) return Obstacle::GONE;
    if (fleet->IsEmpty()) return Obstacle::EMPTY;
    if (fleet->IsReparing()) return Obstacle::REPAIRING;
    if (fleet->IsOverweight()) return Obstacle::OVERWEIGHT;
    if (!fleet->CanLaunch()) return Obstacle::NOT_READY;
    const Ref<ModuleController> yard = RepairYardOf(*fleet);
    if (!yard) return Obstacle::NONE;
    if (!yard->IsPowered()) return Obstacle::YARD_UNPOWERED;
    const bool isIgnored = fleet->Controller()->FeatureState(GameFeatureController::FLAG_IGNORE_REPAIRYARD_DAMAGE) != 0;
    return yard->Health() < 1 && !isIgnored ? Obstacle::YARD_DAMAGED : Obstacle::NONE;
}

static bool MayGo(const BaseFleetController* fleet) {
    const Obstacle obstacle = WhyNot(fleet);
    const bool isUnpowered = obstacle == Obstacle::YARD_UNPOWERED;
    if (isUnpowered || obstacle == Obstacle::YARD_DAMAGED)
        doors::Popups::Add({.Tag = isUnpowered ? "UNPOWERED" : "bb", .ContextPath = "/" + RepairYardOf(*fleet)->FullContextStr(),
            .ContextString = isUnpowered ? "/dialog.messagebox.unpowered" : "/dialog.messagebox.bb"});
    if (obstacle != Obstacle::NONE) return false;
    NOT_BUILT("FleetManager.PlayFleetLaunchedSound: from the base's place while a map shows it", "uifleetlaunch3d");
    AudioEngine::PlayBank("uifleetlaunch");
    return true;
}
bool LaunchFleet(const BaseFleetController* fleet) {
    if (!MayGo(fleet)) return false;
    fleet->Comms()->Launch(fleet->Id());
    return true;
}
bool LaunchFleetForTLC(const BaseFleetController* fleet, std::string_view runthroughId) {
    if (!MayGo(fleet)) return false;
    fleet->Comms()->LaunchFleetForTLC(fleet->Id(), runthroughId);
    return true;
}

}  // namespace qd::FleetLaunch
