#include "Game/Controllers/Meta/MetaWarp.h"
#include "Game/Controllers/Meta/Fleets/FleetEscorts.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/Stance.h"
#include "Game/Utils/MetaUtils.h"

namespace qd {

static std::string_view GetWarpState(const MetaWarp::Warp& warp) {
    switch (StanceOf(warp.PlayerId, warp.AllianceId, warp.HomeSector, StanceUse::WARP)) {
        case Stance::OWN: return "normal";
        case Stance::ALLIED:
            return FleetEscorts::IsPlayerEscorting(warp.PlayerId, warp.FleetId) ? "alliance_player" : "alliance";
        case Stance::FRIENDLY: return "friendly";
        case Stance::ALERT: return "alert";
        case Stance::WAR: return "war";
        default: return "enemy";
    }
}

MetaWarp::WarpDetails MetaWarp::GetWarpType(const Warp& warp) {
    const bool isAlien = warp.FleetType == "AlienFleet", isNamed = !warp.Component.empty() && warp.Component != "none";
    const Context* component = isNamed ? Context::Root().Exists("objects." + std::string(warp.Component)) : nullptr;
    const bool canJump = component && component->GetValueOrElse("abilities.jumpBoost.hasAbility", 0) == 1;
    std::string_view state = GetWarpState(warp);
    if (canJump && warp.Look < 0) {
        const std::string url = (warp.IsIn ? "flagship_land_" : "flagship_jump_") + std::string(state);
        if (warp.IsIn) return {true, url, "WarpVariLoopJump", "WarpVariStartJump", "WarpVariEndJump"};
        return {true, url, "WarpVariLoopLand", "WarpVariStartLand", "WarpVariEndLand"};
    }
    if (!canJump && warp.PlayerId.size() < 4) {
        state = isAlien ? "alien" : "war";
        if (warp.IsUninterruptable) state = "uninterruptable";
    }
    std::string_view sound = isAlien ? "alienwarpout" : "shipwarpout";
    if (warp.IsIn) sound = "shipwarpin";
    const std::string way = warp.IsIn ? "warpin_" : "warpout_";
    return {false, (canJump ? "flagship_" : "") + way + std::string(state), sound};
}

MetaWarp::WarpDetails MetaWarp::GetWarpType(
    const MetaFleetController& fleet, int look, bool isIn, bool isUninterruptable) {
    const std::string component = fleet.Node().GetValueOrElse("abilityCompType", "none"),
                      type = fleet.Node().GetValueOrElse("fleetType", "");
    return GetWarpType({.PlayerId = fleet.PlayerId(),
        .Component = component,
        .AllianceId = fleet.AllianceId(),
        .FleetType = type,
        .HomeSector = fleet.HomeSector(),
        .Look = look,
        .FleetId = fleet.FleetId(),
        .IsIn = isIn,
        .IsUninterruptable = isUninterruptable});
}

MetaWarp::WarpDetails MetaWarp::GetWarpType(std::string_view fleetInfo, bool isIn) {
    std::vector<std::string_view> parts = Split(fleetInfo, '/');
    parts.resize(std::max<size_t>(parts.size(), 10));
    Warp warp{.PlayerId = parts[1], .Component = {}, .AllianceId = parts[8], .IsIn = isIn};
    if (const size_t colon = parts[7].find(':'); parts[7] != "none" && colon != parts[7].npos)
        warp.Component = parts[7].substr(colon + 1);
    if (!FromText(parts[4], warp.Look)) warp.Look = 0;
    if (!FromText(parts[2], warp.FleetId)) warp.FleetId = 0;
    if (int planet = 0; FromText(parts[9], planet)) warp.HomeSector = MetaUtils::GetSectorMap(planet);
    return GetWarpType(warp);
}

}  // namespace qd
