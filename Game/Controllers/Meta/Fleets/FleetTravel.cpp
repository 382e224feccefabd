#include "Game/Controllers/Meta/Fleets/FleetTravel.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/MetaUtils.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd::FleetTravel {

int MapIdOf(const ProxyFleet& fleet) { return fleet.MetaFleet() ? fleet.MapID() : doors::Maps::HomePlanet(); }

// These texts contain the fleet's name. The texts of `WhyNotLaunch` only say "it", which would be unclear in the menu
// of another object.
static std::string_view WhyNotOf(FleetStatus status) {
    switch (status) {
        case FleetStatus::DAMAGED: return "[/s.map_fleet_damaged]";
        case FleetStatus::IN_REPAIR: return "[/s.map_fleet_in_repair]";
        case FleetStatus::IN_FACTORY: return "[/s.map_fleet_in_factory]";
        case FleetStatus::TOO_HEAVY: return "[/s.map_fleet_overweight]";
        case FleetStatus::EMPTY: return "[/s.map_fleet_empty]";
        case FleetStatus::NOT_READY: return "[/s.map_fleet_waiting]";
        case FleetStatus::FIGHTING: return "[/s.map_fleet_fights]";
        case FleetStatus::DOCKING: return "[/s.map_fleet_comes_home]";
        default: return WhyNotLaunch(status);
    }
}

// Why no fleet is selected: the player has no fleet, or the base is attacked and all fleets are in it.
std::string WhyNoneIsSelected() {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const bool isOneOut = fleets && std::ranges::any_of(fleets->ProxyFleets(), &ProxyFleet::IsOut);
    return doors::RootView::BaseInCombat() && !isOneOut ? "[/s.map_fleets_defend]" : "[/s.map_no_fleet]";
}

std::string WhyNot(const ProxyFleet* fleet) {
    if (!fleet) return WhyNoneIsSelected();
    // Players choose the fleet's name, so it is inserted as plain text when the reason is shown.
    const auto withName = [&](std::string_view why) {
        return Context::Filled(why, {fmt::format("[/{}.name]", fleet->FullContextStr())});
    };
    if (fleet->BaseFleet() && fleet->BaseFleet()->IsDocked()) {
        if (IsDefending(*fleet->BaseFleet())) return "[/s.map_fleets_defend]";
        const FleetStatus status = StatusOf(fleet->BaseFleet());
        if (status == FleetStatus::READY) return "";
        const std::string_view why = WhyNotOf(status);
        return why.empty() ? "[/s.map_fleet_busy]" : withName(why);
    }
    if (fleet->FleetInCombat()) return withName("[/s.map_fleet_fights]");
    if (!fleet->IsAvailableForInteraction()) return "[/s.map_fleet_busy]";
    return fleet->MetaFleet() && fleet->MetaFleet()->ForcedRecall() ? "[/s.map_needs_captain]" : "";
}

// ---- Allowed destinations ----

struct SectorRule {
    std::string_view List, OfShip, WhyNot;
};
static constexpr SectorRule RULES[] = {
    {"allowedHulls", "type", "[/s.map_sector_hulls]"}, {"allowedFactions", "type.faction", "[/s.map_sector_factions]"}};

bool IsAllowed(std::string_view fleetId, int mapId, std::string_view list) {
    const auto* rule = std::ranges::find(RULES, list, &SectorRule::List);
    if (rule == std::end(RULES) || mapId < 1 || !MetaUtils::IsNonResidentialSector(mapId)) return true;
    const auto* allowed = dynamic_cast<const IContextList*>(Context::Root().Exists(
        fmt::format("nonResidentialSectorThemes.{}.{}", MetaUtils::GetSectorSlot(mapId) - 1, list)));
    const Context* slots = Context::Root().Exists(fmt::format("instances.base.{}.slots", fleetId));
    if (!allowed || allowed->ListCount() == 0 || fleetId.empty() || !slots) return true;
    const auto isOnList = [&](const std::string& ship) {
        for (const ContextValue value : allowed->GetValueIterator())
            if (value.Text() == ship) return true;
        return false;
    };
    for (const std::string_view key : slots->Keys()) {
        const Context* slot = slots->Exists(key);
        const std::string ship = slot ? slot->GetValueOrElse(rule->OfShip, "") : "";
        if (!ship.empty() && ship != BaseNames::TAG_EMPTYHULL && !isOnList(ship)) return false;
    }
    return true;
}

std::string WhyNotTo(const ProxyFleet* fleet, int mapId, By way) {
    std::string why = WhyNot(fleet);
    if (!why.empty()) return why;
    if (way == By::WARP && fleet->Node().GetValueOrElse("warpcooldown.rem", 0.f) > 0) return "[/s.map_warp_cooldown]";
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    const int from = MapIdOf(*fleet);
    if (!events || (way == By::GATES && MetaUtils::IsInSameSector(from, mapId))) return "";
    if (const int bridge = events->MissingBridgeLevel(mapId)) {
        return Context::Filled("[/s.map_opens_with_bridge]", {bridge});
    }
    const Ref<PlayerRelations> relations = doors::RootView::Relations();
    const EventSector* sector = events->Find(mapId);
    if (sector && sector->Node().GetValueOrElse("requiresAlliance", 0) == 1 && relations && !relations->IsInAlliance())
        return "[/s.map_sector_alliance]";
    for (const SectorRule& rule : RULES)
        if (!IsAllowed(fleet->Id(), mapId, rule.List)) return std::string(rule.WhyNot);
    const SectorState state = events->StateOf(mapId);
    if (state == SectorState::IN_MAINTENANCE) return "[/s.map_sector_maintenance]";
    if (state == SectorState::CLOSES) return "[/s.map_sector_closes]";
    if (!events->CanFly(from, mapId)) return "[/s.map_sector_closed]";
    if (way == By::GATES || events->CanWarp(from, mapId)) return "";
    constexpr int LETS_OUT = static_cast<int>(EventSectorWarpingMode::ENABLED);
    const EventSector* own = events->Find(from);
    const bool letsOut = !own || own->Node().GetValueOrElse("warpingMode", LETS_OUT) == LETS_OUT;
    return letsOut ? "[/s.map_sector_no_jump]" : "[/s.map_sector_no_jump_out]";
}

}  // namespace qd::FleetTravel
