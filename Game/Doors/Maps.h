#pragma once
#include "Platform/Base/Slot.h"
#include <string>

// Where the player's base lies and which maps they may see. A map's number is explained in `MetaUtils`. `PlayerMaps` opens this door.
namespace qd {
class Context;
}
namespace qd::doors::Maps {

inline Slot<int()> HomePlanet, HomeSector;              // -1 until the server has told it
inline Slot<const Context*()> HomePlanetType;           // its definition; null until it is known
inline Slot<std::string()> HomeClientCoords;            // "PLANET,X,Y" as players read it
inline Slot<bool(int mapId)> IsAllowedWarpLocation, IsValidPlanet;
inline Slot<bool(int mapId)> IsValidMetaMapId;          // whether it may be shown
inline Slot<bool(int mapId)> IsInHomeCluster;

}  // namespace qd::doors::Maps
