#pragma once
#include "Platform/Math/Vector.h"
#include <string_view>

namespace qd {

// Maps and positions on them. The id of a sector's map is a multiple of 100; the planets of the sector have the next
// numbers. Players see other coordinates than the server uses: y counts from the upper edge, in steps of ten units. On
// planets, x is an angle in degrees.
namespace MetaUtils {
inline bool IsSectorMap(int mapId) { return mapId % 100 == 0; }
inline bool IsInSameSector(int mapId1, int mapId2) { return mapId1 / 100 == mapId2 / 100; }
inline int GetSectorMap(int mapId) { return mapId / 100 * 100; }

// Sectors form groups, the clusters. In a cluster, each sector has a slot, counted from 1. The first slots are sectors
// with players' bases, the others are sectors of events.
int GetCluster(int mapId);
int GetSectorSlot(int mapId);  // 0 if `mapId` isn't a map
// The sector's index in its cluster, which is its slot counted from 0. Also 0 if `mapId` isn't a map.
inline int GetSectorIndex(int mapId) { return GetSectorSlot(std::max(GetSectorMap(mapId), 100)) - 1; }
bool IsNonResidentialSectorFromMapNumber(int slot);
inline bool IsNonResidentialSector(int mapId) { return IsNonResidentialSectorFromMapNumber(GetSectorSlot(mapId)); }

Vector2 PlanetToUserCoord(Vector2 position, float planetWidth, float planetHeight);
Vector2 UserToPlanetCoord(Vector2 position, float planetWidth, float planetHeight);
Vector2 SectorToUserCoord(Vector2 position, float sectorHeight);
Vector2 UserToSectorCoord(Vector2 position, float sectorHeight);
}  // namespace MetaUtils

// The phases of an event in a sector, in which victories bring more and stronger enemies.
namespace MetaEscalationUtils {
enum class Phase { Idle, Trigger, Rage, Boss };
Phase PhaseNameToEnum(std::string_view phaseName);  // an unknown name is logged, and gives `Idle`
}  // namespace MetaEscalationUtils

}  // namespace qd
