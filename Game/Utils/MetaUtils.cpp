#include "Game/Utils/MetaUtils.h"
#include "Lib/Core/Logger.h"
#include <algorithm>
#include <cmath>

namespace qd {

Vector2 MetaUtils::PlanetToUserCoord(Vector2 position, float planetWidth, float planetHeight) {
    const float x = std::max(std::min(position.x, planetWidth), 0.0f), y = std::max(std::min(position.y, planetHeight), 0.0f);
    return {planetWidth > 0 ? std::floor(x * 360 / planetWidth) : 0, std::floor((planetHeight - y) / 10)};
}
Vector2 MetaUtils::UserToPlanetCoord(Vector2 position, float planetWidth, float planetHeight) {
    return {position.x * planetWidth / 360, planetHeight - position.y * 10};
}
Vector2 MetaUtils::SectorToUserCoord(Vector2 position, float sectorHeight) { return {std::floor(position.x / 10), std::floor((sectorHeight - position.y) / 10)}; }
Vector2 MetaUtils::UserToSectorCoord(Vector2 position, float sectorHeight) { return {position.x * 10, sectorHeight - position.y * 10}; }

MetaEscalationUtils::Phase MetaEscalationUtils::PhaseNameToEnum(std::string_view phaseName) {
    static constexpr std::string_view NAMES[] = {"idle", "meta_escalation_trigger_phase", "meta_escalation_rage_phase", "meta_escalation_boss_phase"};
    static constexpr Logger log("MetaEscalationUtils");
    const auto found = std::ranges::find(NAMES, phaseName);
    if (found != std::end(NAMES)) return static_cast<Phase>(found - NAMES);
    log.Remote("ERROR.MetaEscalationUtils.PhaseNameToEnum", "Unknown phase: ", phaseName);
    return Phase::Idle;
}

}  // namespace qd
