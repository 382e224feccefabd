#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Doors/RootView.h"

namespace qd {

FleetStatus RepairYardStatus(const BaseController& base) {
    const Ref<ModuleController> yard = base.GetMainBaseObject<ModuleController>(BaseNames::TAG_REPAIRYARD);
    if (yard && !yard->IsPowered()) return FleetStatus::YARD_UNPOWERED;
    const bool isDamaged = yard && yard->Health() < 1
        && base.FeatureState(GameFeatureController::FLAG_IGNORE_REPAIRYARD_DAMAGE) == 0;
    return isDamaged ? FleetStatus::YARD_DAMAGED : FleetStatus::READY;
}

bool IsDefending(const BaseFleetController& fleet) { return doors::RootView::BaseInCombat() && fleet.IsDocked(); }

FleetStatus StatusOf(const BaseFleetController* fleet) {
    using enum FleetStatus;
    const Ref<BaseController> base = Disposable::IsAlive(fleet) ? fleet->Controller() : nullptr;
    if (!base || !fleet->CurrentContext()) return GONE;
    const std::string state = fleet->GetState();
    if (state == BaseFleetController::STATE_DEPLOYED) return AWAY;
    if (state == BaseFleetController::STATE_DOCKING) return DOCKING;
    if (fleet->IsInCustomCombat()) return FIGHTING;

    const auto ships = fleet->GetFleetShips();
    const auto has = [&](const auto& is) {
        return std::ranges::any_of(
            ships, [&](const auto& entry) { return entry.second->IsAvailableShip() && is(*entry.second); });
    };
    if (!has([](const BaseShipController&) { return true; })) return EMPTY;
    if (fleet->IsReparing()) return IN_REPAIR;
    if (has([](const BaseShipController& ship) { return ship.IsInFactory(); })) return IN_FACTORY;
    if (fleet->IsOverweight()) return TOO_HEAVY;
    if (!fleet->CanLaunch()) return state == BaseFleetController::STATE_DAMAGED ? DAMAGED : NOT_READY;
    // some servers leave a fleet's state as it is while the fleet defends the base
    return IsDefending(*fleet) ? FIGHTING : RepairYardStatus(*base);
}

std::string_view WhyNotLaunch(FleetStatus status) {
    switch (status) {
        case FleetStatus::FIGHTING: return "[/s.fleets_why_fights]";
        case FleetStatus::DOCKING: return "[/s.fleets_why_way_home]";
        case FleetStatus::TOO_HEAVY: return "[/s.fleets_why_overweight]";
        case FleetStatus::IN_FACTORY: return "[/s.fleets_why_factory]";
        case FleetStatus::EMPTY: return "[/s.fleets_why_empty]";
        case FleetStatus::NOT_READY: return "[/s.fleets_why_waiting]";
        case FleetStatus::YARD_UNPOWERED: return "[/s.fleets_why_unpowered]";
        case FleetStatus::YARD_DAMAGED: return "[/s.fleets_why_yard_damaged]";
        default: return {};
    }
}

}  // namespace qd
