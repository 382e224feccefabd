#include "Game/Controllers/Meta/FleetKind.h"
#include "Game/Controllers/Meta/MetaObjectController.h"

namespace qd {

static std::string_view ContextIfPlayerOwned(const FleetKind::Facts& fleet) {
    if (fleet.IsOwn) return FleetKind::CONTEXT_PLAYER_FLEET;
    if (fleet.Owner > MetaObjectController::LAST_OWNER_NOT_A_PLAYER) return FleetKind::CONTEXT_ENEMY_FLEET;
    return {};
}

std::string_view FleetKind::TypeOf(const Facts& fleet) {
    if (const std::string_view owned = ContextIfPlayerOwned(fleet); !owned.empty()) return owned;
    // without the two digits at the end
    const std::string_view name = fleet.Type.substr(0, fleet.Type.size() - std::min<size_t>(fleet.Type.size(), 2));
    if (name == "FleetIRSEC") return CONTEXT_IRSEC_FLEET;
    if (name == "FleetCraft") return CONTEXT_CRAFT_FLEET;
    if (name.find("FleetAlien") != name.npos) return CONTEXT_FLEET_ALIEN;
    if (name == "FleetEvent") return fleet.Level <= 45 ? CONTEXT_PROSPECTOR_IVRA : CONTEXT_ELITE_PROSPECTOR_IVRA;
    if (fleet.Level <= 29) return CONTEXT_PLANET_IVRA;
    return fleet.Level <= 45 ? CONTEXT_SECTOR_IVRA : CONTEXT_ELITE_IVRA;
}

std::string_view FleetKind::MenuOf(const Facts& fleet) {
    if (const std::string_view owned = ContextIfPlayerOwned(fleet); !owned.empty()) return owned;
    return fleet.IsStatic ? CONTEXT_STATIC_FLEET : CONTEXT_IVRA;
}

std::string_view FleetKind::NameOf(const Facts& fleet) {
    const std::string_view owned = ContextIfPlayerOwned(fleet);
    if (owned.empty()) return "[typeName]";
    return owned == CONTEXT_PLAYER_FLEET ? "[name]" : "[captain]";
}

bool FleetKind::HasVoiceOfFaction(std::string_view type) {
    for (const std::string_view speaking : {CONTEXT_IRSEC_FLEET, CONTEXT_CRAFT_FLEET, CONTEXT_ELITE_PROSPECTOR_IVRA,
             CONTEXT_ELITE_IVRA, CONTEXT_PROSPECTOR_IVRA, CONTEXT_SECTOR_IVRA})
        if (type == speaking) return true;
    return false;
}

std::string_view FleetKind::SizeOf(int level) {
    if (level < 15) return "small";
    if (level < 25) return "medium";
    return level < 35 ? "large" : "huge";
}

static std::string_view WreckState(const FleetKind::MenuFacts& fleet) {
    if (!fleet.IsOwnedByNobody || !fleet.CanBeRobbed || fleet.IsShared) return "destroyed";
    if (fleet.Destroyer == fleet.Player) return "destroyedByPlayer";
    const bool isOfOurs = fleet.DestroyerAlliance != AllianceInfo::NONE
        && fleet.DestroyerAlliance == fleet.PlayerAlliance;
    return isOfOurs ? "destroyed" : "destroyedByOther";
}

std::string_view FleetKind::MenuStateOf(const MenuFacts& fleet) {
    if (fleet.IsInBattle) return fleet.IsInCoopBattle ? "coopbattle" : "battle";
    if (fleet.IsDestroyed) return WreckState(fleet);
    if (fleet.IsForcedToReturn) return "forcedRecallFlag";
    if (fleet.IsOwn && fleet.IsEscorting) return fleet.IsOnSector ? "normal_sector_escort" : "normal_escort";
    if (fleet.IsOwn) return fleet.IsOnSector ? "normal_sector" : "normal";
    if (!fleet.IsOwnedByNobody && fleet.IsThief) return "thief";
    return fleet.IsGuarding && fleet.Type == CONTEXT_PLANET_IVRA ? "guarding" : "normal";
}

}  // namespace qd
