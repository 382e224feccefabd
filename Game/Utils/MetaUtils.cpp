#include "Game/Utils/MetaUtils.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/GameData/Context.h"
#include <algorithm>
#include <cmath>

namespace qd {

// Rounds down, except if the next whole number is only a little higher. So coordinates that a player has typed are
// shown unchanged.
static float WholeUnits(float value) { return std::floor(value + 0.01f); }

Vector2 MetaUtils::PlanetToUserCoord(Vector2 position, float planetWidth, float planetHeight) {
    const float x = std::max(std::min(position.x, planetWidth), 0.0f),
                y = std::max(std::min(position.y, planetHeight), 0.0f);
    return {planetWidth > 0 ? WholeUnits(x * 360 / planetWidth) : 0, WholeUnits((planetHeight - y) / 10)};
}

Vector2 MetaUtils::UserToPlanetCoord(Vector2 position, float planetWidth, float planetHeight) {
    return {position.x * planetWidth / 360, planetHeight - position.y * 10};
}

Vector2 MetaUtils::SectorToUserCoord(Vector2 position, float sectorHeight) {
    return {WholeUnits(position.x / 10), WholeUnits((sectorHeight - position.y) / 10)};
}

Vector2 MetaUtils::UserToSectorCoord(Vector2 position, float sectorHeight) {
    return {position.x * 10, sectorHeight - position.y * 10};
}

// Values that say how the universe is divided into clusters and sectors. A value below 1 must be a mistake in the
// definitions, so `orElse` is used then.
static int UniverseLayoutValue(std::string_view key, int orElse) {
    const Context* layout = Context::Root().Exists("global.vars");
    const int value = layout ? layout->GetValueOrElse(key, orElse) : orElse;
    return value < 1 ? orElse : value;
}

static int PlanetsPerSector() { return UniverseLayoutValue("planetsPerSector", 100); }

static int SectorsPerCluster() { return UniverseLayoutValue("sectorsPerCluster", 10); }

static int MaxCluster() { return UniverseLayoutValue("maxCluster", 100); }

int MetaUtils::GetCluster(int mapId) { return mapId / PlanetsPerSector() / SectorsPerCluster() % MaxCluster(); }

int MetaUtils::GetSectorSlot(int mapId) {
    if (mapId < 1) return 0;
    const int sector = mapId / PlanetsPerSector(), slot = sector % SectorsPerCluster();
    return slot != 0 ? slot : sector / SectorsPerCluster() / MaxCluster() + 9;
}

bool MetaUtils::IsNonResidentialSectorFromMapNumber(int slot) {
    return slot > UniverseLayoutValue("playerSectorCount", 6);
}

MetaEscalationUtils::Phase MetaEscalationUtils::PhaseNameToEnum(std::string_view phaseName) {
    static constexpr std::string_view NAMES[] = {
        "idle", "meta_escalation_trigger_phase", "meta_escalation_rage_phase", "meta_escalation_boss_phase"};
    static constexpr Logger log("MetaEscalationUtils");
    const auto found = std::ranges::find(NAMES, phaseName);
    if (found != std::end(NAMES)) return static_cast<Phase>(found - NAMES);
    log.Remote("ERROR.MetaEscalationUtils.PhaseNameToEnum", "Unknown phase: ", phaseName);
    return Phase::Idle;
}

}  // namespace qd
