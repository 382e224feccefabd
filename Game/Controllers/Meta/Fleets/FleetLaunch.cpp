#include "Game/Controllers/Meta/Fleets/FleetLaunch.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Doors/Popups.h"
#include "Lib/Engine/Audio/AudioEngine.h"

namespace qd::FleetLaunch {

static Obstacle ObstacleOfYard(const BaseController& base) {
    const Ref<ModuleController> yard = base.GetMainBaseObject<ModuleController>(BaseNames::TAG_REPAIRYARD);
    if (!yard) return Obstacle::NONE;
    if (!yard->IsPowered()) return Obstacle::YARD_UNPOWERED;
    return yard->Health() < 1 && base.FeatureState(GameFeatureController::FLAG_IGNORE_REPAIRYARD_DAMAGE) == 0 ? Obstacle::YARD_DAMAGED : Obstacle::NONE;
}
bool ShowWarningForFleetAction(const BaseController& base) {
    const Obstacle obstacle = ObstacleOfYard(base);
    if (obstacle == Obstacle::NONE) return false;
    const bool isUnpowered = obstacle == Obstacle::YARD_UNPOWERED;
    doors::Popups::Add({.Tag = isUnpowered ? "UNPOWERED" : "bb", .ContextPath = "/" + base.GetMainBaseObject(BaseNames::TAG_REPAIRYARD)->FullContextStr(),
        .ContextString = isUnpowered ? "/dialog.messagebox.unpowered" : "/dialog.messagebox.bb"});
    return true;
}

Obstacle WhyNot(const BaseFleetController* fleet) {
    const Ref<BaseController> base = Disposable::IsAlive(fleet) ? fleet->Controller() : nullptr;
    if (!base) return Obstacle::GONE;
    if (fleet->IsEmpty()) return Obstacle::EMPTY;
    if (fleet->IsReparing()) return Obstacle::REPAIRING;
    if (fleet->IsOverweight()) return Obstacle::OVERWEIGHT;
    return fleet->CanLaunch() ? ObstacleOfYard(*base) : Obstacle::NOT_READY;
}

static bool MayGo(const BaseFleetController* fleet) {
    const Obstacle obstacle = WhyNot(fleet);
    if (obstacle == Obstacle::YARD_UNPOWERED || obstacle == Obstacle::YARD_DAMAGED) ShowWarningForFleetAction(*fleet->Controller());
    if (obstacle != Obstacle::NONE) return false;
    NOT_BUILT("FleetManager.PlayFleetLaunchedSound: from the base's place while a map shows it", "uifleetlaunch3d");
    AudioEngine::PlayBank("uifleetlaunch");
    return true;
}
bool LaunchFleet(const BaseFleetController* fleet, std::string_view order) {
    if (!MayGo(fleet)) return false;
    order.empty() ? fleet->Comms()->Launch(fleet->Id()) : fleet->Comms()->LaunchWithCommand(fleet->Id(), order);
    return true;
}
bool LaunchFleetForTLC(const BaseFleetController* fleet, std::string_view runthroughId) {
    if (!MayGo(fleet)) return false;
    fleet->Comms()->LaunchFleetForTLC(fleet->Id(), runthroughId);
    return true;
}

}  // namespace qd::FleetLaunch
