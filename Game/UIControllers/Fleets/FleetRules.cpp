#include "Game/UIControllers/Fleets/FleetRules.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Meta/Fleets/FleetActions.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/Fleets/ShipTransfers.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/Order.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(FleetOrders)
DESCRIBE_RECORD(ShipOrders)

std::string_view WhyNoOrder(const BaseFleetController& fleet) {
    const FleetStatus status = StatusNow(&fleet);
    const Ref<ProxyFleet> away = status == FleetStatus::AWAY ? OwnFleet(fleet.Id()) : nullptr;
    return away ? FleetActions::WhyNotRecall(*away) : WhyNotLaunch(status);
}

std::string_view WhyNoRepair() {
    const Ref<BaseController> base = doors::RootView::Base();
    const Ref<ModuleController> yard = MainInBase<ModuleController>(BaseNames::TAG_REPAIRYARD);
    if (!base || !yard) return "[/s.fleets_why_waiting]";
    const std::string_view work = yard->GetCurrentStateTag();
    if (work == "repairfleet") return "[/s.fleets_why_yard_taken]";
    // After an attack, damaged buildings report the work "repair" even before the player has ordered any repairs.
    const bool isBeingRepaired = work == "repair" && base->CurrentBaseState == BaseController::BaseState::Normal;
    const bool isBusy = isBeingRepaired || work == "build" || work == "upgrade" || work == "concomp";
    return isBusy ? "[/s.fleets_why_yard_busy]" : WhyNotLaunch(RepairYardStatus(*base));
}

FleetOrders FleetOrders::Of(const BaseFleetController& fleet) {
    using enum FleetStatus;
    const FleetStatus status = StatusNow(&fleet);
    FleetOrders orders{.CanLaunch = status == READY,
        .IsRepairing = status == IN_REPAIR,
        .IsAway = status == AWAY,
        .CanRecall = status == AWAY && WhyNoOrder(fleet).empty()};
    orders.ShowsRepair = status != EMPTY && status != AWAY && fleet.GetState() == BaseFleetController::STATE_DAMAGED;
    orders.CanRepair = orders.ShowsRepair && WhyNoRepair().empty();
    return orders;
}

// Returns the name of the boost that a carrier gives to the fleet, or an empty text. The name comes from the type of
// the leading ship, or else from a part of a carrier.
std::string GetCarrierBoostName(const BaseFleetController& fleet) {
    if (const std::string own = fleet.Node().GetValueOrElse("leadship.type.carrierBoost", ""); !own.empty()) return own;
    for (const auto& [slot, ship] : fleet.GetFleetShips()) {
        if (ship->HullCategory() != HULL_CATEGORIES::carrier) continue;
        for (const EquipedComponent& part : ship->Equipment()) {
            const auto* object = dynamic_cast<const ObjectController*>(part.Component.Get());
            const std::string type = object && object->CurrentContext()
                ? object->Node().GetValueOrElse("type.carrierBoost_type", "")
                : "";
            const Context* boost = type.empty() ? nullptr : Context::Root().Exists("objects." + type);
            if (boost) return boost->GetNonEmptyStringOrElse("name", object->Node().GetValueOrElse("type.name", ""));
        }
    }
    return {};
}

static void SendRepair(Order::Way way, std::string_view fleetId, std::string_view yardId) {
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    if (way == Order::Way::BUYS_MISSING) comms->PurchaseRepairResources(yardId, fleetId);
    else comms->Repair(yardId, fleetId, way == Order::Way::AT_ONCE ? 1 : 0);
}

Order RepairOrder(const BaseFleetController& fleet, bool isPossible) {
    const Ref<ModuleController> yard = MainInBase<ModuleController>(BaseNames::TAG_REPAIRYARD);
    const std::string yardId(yard ? yard->Id() : "");
    return {.Item = fleet.Path(),
        .Cost = "repair.cost",
        .Worker = yardId,
        .Reason = "repairfleet",
        .Send = Order::Sender::Make<&SendRepair>(nullptr, fleet.Id(), yardId),
        .IsPossible = isPossible && yard};
}

static bool IsFactoryDamaged(const ModuleController& factory) {
    return factory.Health() < 1 || factory.GetCurrentStateTag() == "repair";
}

ShipOrders ShipOrders::Of(const BaseShipController& ship) {
    ShipOrders orders;
    if (!ship.CurrentContext() || !ship.IsAvailableShip()) return orders;
    const Ref<ModuleController> factory = MainInBase<ModuleController>(BaseNames::TAG_SHIPFACTORY);
    const std::string_view work = factory ? factory->GetCurrentStateTag() : std::string_view("idle");
    const bool isBusy = work != "idle";
    orders.IsThere = true;
    orders.IsInFactory = ship.IsInFactory();
    if (!ShipTransfers::CanMove(&ship)) return orders;
    orders.CanMove = true;
    if (ship.Node().GetValueOrElse("health", 1.f) < 1) return orders;
    orders.CanRecycle = ship.Node().GetValueOrElse("type.noRecycle", 0) == 0;
    // An overweight ship can't fly until it is refitted, so the player can design the refit even while the factory is
    // busy.
    const bool isOverweight = ship.Node().GetValueOrElse("isOverweight", 0) != 0;
    orders.CanRefit = !factory || (!IsFactoryDamaged(*factory) && (!isBusy || isOverweight));
    return orders;
}

std::string_view WhyNoRefit(const BaseShipController* ship) {
    const bool isWhole = ship && ship->CurrentContext() && ship->Node().GetValueOrElse("health", 1.f) >= 1;
    const ShipOrders orders = isWhole ? ShipOrders::Of(*ship) : ShipOrders();
    if (!orders.CanMove || orders.CanRefit) return "";
    const Ref<ModuleController> factory = MainInBase<ModuleController>(BaseNames::TAG_SHIPFACTORY);
    return factory && IsFactoryDamaged(*factory) ? "[/s.fleets_why_factory_damaged]" : "[/s.fleets_why_no_refit]";
}

}  // namespace qd
