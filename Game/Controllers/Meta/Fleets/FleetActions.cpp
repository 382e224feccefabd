#include "Game/Controllers/Meta/Fleets/FleetActions.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Meta/AttackRules.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/ContextButton.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/MetaUtils.h"
#include "Lib/Engine/Audio/VoiceActor.h"

namespace qd::FleetActions {

using Order = std::optional<FleetOrder>;

static bool IsFighting(const ProxyFleet& fleet) { return fleet.GetSimpleState() == "battle"; }

static Order LaunchOrderFor(const ProxyFleet& fleet) {
    return fleet.IsOut() || IsFighting(fleet) ? Order() : FleetOrder::Launch();
}

std::string_view WhyNotRecall(const ProxyFleet& fleet) {
    if (!fleet.IsOut()) return "[/s.fleets_why_home]";
    if (IsFighting(fleet)) return "[/s.fleets_why_fights]";
    return fleet.IsGoingHome() ? "[/s.fleets_why_way_home]" : "";
}

static Order RecallOrderFor(const ProxyFleet& fleet) {
    return WhyNotRecall(fleet).empty() ? FleetOrder::Recall() : Order();
}

static Order LeavePlanetOrderFor(const ProxyFleet& fleet) {
    const bool isOnPlanet = fleet.MetaFleet() && !MetaUtils::IsSectorMap(fleet.MapID());
    return isOnPlanet && fleet.IsAvailableForInteraction() ? FleetOrder::LeavePlanet() : Order();
}

static Order EndEscortOrderFor(const ProxyFleet& fleet) {
    if (!fleet.MetaFleet() || fleet.EscortState() == 0) return {};
    // An escorted fleet sends all its escorts away. An escort only ends its own service.
    return fleet.IsEscortTarget() ? FleetOrder::DisbandEscort() : FleetOrder::Stop();
}

static constexpr struct {
    ContextButton Button;
    Order (*Of)(const ProxyFleet& fleet);
    std::string_view Voice;
} BUTTONS[] = {
    {ContextButton::Launch, &LaunchOrderFor, ""},
    {ContextButton::Recall, &RecallOrderFor, "vofleetreturntobase"},
    {ContextButton::Recall_Wait_Repair, &RecallOrderFor, "vofleetreturntobase"},
    {ContextButton::Leave_Planet, &LeavePlanetOrderFor, "vofleetplanetleave"},
    {ContextButton::Disband_Escort, &EndEscortOrderFor, ""},
};

static const auto* RowOf(ContextButton button) {
    const auto* row = std::ranges::find(BUTTONS, button, [](const auto& each) { return each.Button; });
    return row == std::end(BUTTONS) ? nullptr : row;
}

std::optional<FleetOrder> OrderOf(const ProxyFleet& fleet, ContextButton button) {
    const auto* row = RowOf(button);
    return row ? row->Of(fleet) : Order();
}

bool Press(ProxyFleet& fleet, ContextButton button) {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    if (button == ContextButton::Escort && fleets) {
        if (fleets->CurrentSelectedFleet() == &fleet) fleets->SetHasPendingEscort(true);
        else EscortWithSelected(fleet.MetaFleet());
        return true;
    }
    const auto* row = RowOf(button);
    if (!row) return false;
    if (const Order order = row->Of(fleet)) {
        if (!row->Voice.empty()) fleet.Say(row->Voice);
        if (button == ContextButton::Recall || button == ContextButton::Recall_Wait_Repair)
            VoiceActor::Inst().LockVO(fleet.VoiceActor());
        IShownMap* shown = doors::Maps::Shown();
        if (order->GiveTo(fleet) && order->IsRecall() && shown && shown->ShownController().MapId() == fleet.MapID())
            shown->ShowOrder(fleet, shown->HomePos());
    }
    return true;
}

// ---- Escorts ----

static AttackRules::TargetLevel LevelForEscort(const ProxyFleet& fleet, const MetaFleetController& target) {
    using enum AttackRules::TargetLevel;
    const int least = target.GetFlagship().MinEscortLevel;
    const bool hasOwnRule = least > 0
        && doors::RootView::FeatureState(GameFeatureController::FLAG_NEW_FLAGSHIP_ESCORT_GATING_RULES) != 0;
    if (hasOwnRule) return fleet.Level() < least ? TOO_HIGH : OK;
    return AttackRules::CanFleetEscortFleet(
        fleet.Level(), target.Level.Get(), fleet.HasDreadnought() || target.HasDreadnought());
}

bool AreEscortsAllowed(int mapId) {
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    const Ref<const EventSector> sector = events ? events->Find(mapId) : nullptr;
    return !sector || sector->Node().GetValueOrElse("escortMode", -1) != 0;
}

std::string_view WhyNotEscort(const ProxyFleet& fleet, const MetaObjectController* object) {
    constexpr int ESCORTS = 3;
    if (!object) return "fedoe";
    const auto* target = dynamic_cast<const MetaFleetController*>(object);
    if (!target) return "feit";
    if (!AreEscortsAllowed(target->MapId())) return "fens";
    if (fleet.HasAllianceFlagship()) return "fenf";
    if (target->Health() <= 0) return "fetd";
    const bool isOwn = target->IsOwnedByLocalPlayer(), isAllied = target->IsAlliedWithLocalPlayer();
    const int places = target->GetFlagship().MaxEscorts;
    if ((!isOwn && !isAllied) || (isAllied && places == 0)) return "feit";
    const AttackRules::TargetLevel level = LevelForEscort(fleet, *target);
    if (level != AttackRules::TargetLevel::OK) return level == AttackRules::TargetLevel::TOO_HIGH ? "feth" : "fetl";
    if (target->IsGuardingBase()) return "fegb";
    if (isOwn && ToText(target->FleetId()) == fleet.Id()) return "fes";
    const Ref<MetaFleetController> there = fleet.MetaFleet();
    if (there && there->MapId() != target->MapId()) return "fedm";
    if (there && there->IsEscortTarget()) return "febe";
    if (target->EscortState() != ESCORTS) return {};
    if (!target->IsEscortTarget()) return "fece";
    if (places <= 1) return "feae";
    return target->Node().GetValueOrElse("escortRemaining", 0) > 0 ? "" : "feef";
}

void EscortWithSelected(const MetaObjectController* target) {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    if (!fleets) return;
    fleets->SetHasPendingEscort(false);
    const Ref<ProxyFleet> fleet = fleets->CurrentSelectedFleet();
    if (!fleet) return;
    if (const std::string why(WhyNotEscort(*fleet, target)); !why.empty()) {
        doors::Popups::Add({.Tag = why, .ContextPath = fleet->Path()});
        return;
    }
    fleet->Say("vofleetescort");
    VoiceActor::Inst().LockVO(fleet->VoiceActor());
    FleetOrder::Escort(target->Id()).GiveTo(*fleet);
}

}  // namespace qd::FleetActions
