#pragma once
#include "Platform/Math/Vector.h"
#include <string_view>

namespace qd {

// Maps and their places. A sector's id is a multiple of 100, its planets have the numbers up to the next one. Players
// see other coordinates than the map's own: degrees around a planet, and tens of units down from the upper edge.
namespace MetaUtils {
inline bool IsSectorMap(int mapId) { return mapId % 100 == 0; }
inline bool IsInSameSector(int mapId1, int mapId2) { return mapId1 / 100 == mapId2 / 100; }
inline int GetSectorMap(int mapId) { return mapId / 100 * 100; }

// Sectors lie in clusters, at places numbered from 1. The first places of a cluster are sectors with players' bases,
// the others sectors of events.
int GetCluster(int mapId);
int GetSectorSlot(int mapId);  // 0 for what isn't a map
// The same place counted from 0, which is also the answer for what isn't a map.
inline int GetSectorIndex(int mapId) { return GetSectorSlot(std::max(GetSectorMap(mapId), 100)) - 1; }
bool IsNonResidentialSectorFromMapNumber(int slot);
inline bool IsNonResidentialSector(int mapId) { return IsNonResidentialSectorFromMapNumber(GetSectorSlot(mapId)); }

Vector2 PlanetToUserCoord(Vector2 position, float planetWidth, float planetHeight);
Vector2 UserToPlanetCoord(Vector2 position, float planetWidth, float planetHeight);
Vector2 SectorToUserCoord(Vector2 position, float sectorHeight);
Vector2 UserToSectorCoord(Vector2 position, float sectorHeight);
}  // namespace MetaUtils

// The phase of an event that escalates on a map.
namespace MetaEscalationUtils {
enum class Phase { Idle, Trigger, Rage, Boss };
Phase PhaseNameToEnum(std::string_view phaseName);  // `Idle`, with a report, for a name that nobody knows
}  // namespace MetaEscalationUtils

}  // namespace qd
