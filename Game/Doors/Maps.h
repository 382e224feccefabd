#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Slot.h"
#include "Platform/Math/Vector.h"
#include <string>
#include <string_view>

// Where the player's base is, which maps they may see, and the maps themselves. `MetaUtils` explains how maps are
// numbered. `HomeAndReachableMaps` and `MetaConnections` provide these functions.
namespace qd {
struct FleetQuery;
class Context;
class IShownMap;
class MetaConnectionHandle;
class MetaController;
class NonResidentialSectorController;
class ProxyFleet;
enum class MetaConnectionType;
}  // namespace qd
namespace qd::doors::Maps {

inline Slot<int()> HomePlanet, HomeSector;  // -1 until the server has sent it
// the definition of the player's home planet; null until the server has sent it
inline Slot<const Context*()> HomePlanetType;
inline Slot<std::string()> HomeClientCoords;  // the position of the base as players read it: "PLANET,X,Y"
inline Slot<bool(int mapId)> IsAllowedWarpLocation, IsValidPlanet;
inline Slot<bool(int mapId)> IsValidMetaMapId;  // whether the player may see this map
inline Slot<bool(int mapId)> IsInHomeCluster;

// Connects to a map. The connection stays open until all handles to it are released.
inline Slot<Ref<MetaConnectionHandle>(int mapId, MetaConnectionType type)> Connect;
inline Slot<Ref<MetaController>(int mapId)> Find;  // null if there is no connection to this map
inline Slot<void(int mapId)> SetStaged;  // from now on, a script creates the objects of this map, and not its server
// Asks the servers for all open maps that a script has filled, or that were opened while the connections were off.
inline Slot<void()> RequestMissingMaps;
// Shows a fleet of this kind on its map. If `sector` is below 1, the fleet may be in any sector.
inline Slot<void(const FleetQuery& target, int sector)> LocateFleet;
// Shows a fleet that is the target of an event. `lookup` is "EVENT:FLEET_TYPE", or only the fleet's type.
inline Slot<void(std::string_view lookup)> LocatePeakFleet;
// Moves the camera to a place on a map. If the player may not see that map, a message says so.
inline Slot<void(int mapId, Vector2 place)> ShowPlace;  // in the map's units
// Like `ShowPlace`, but for coordinates as players read them: "MAP,X,Y".
inline Slot<void(int mapId, Vector2 coordinates)> ShowClientCoords;
inline Slot<void(int planet)> ShowPlanet;  // shows the planet in its sector
// Shows the base of `playerId` once the server has sent its position.
inline Slot<void(std::string_view playerId)> ShowBaseOf;
inline Slot<bool()> IsSeekingBase;  // whether `ShowBaseOf` still waits for the server
inline Slot<void(int sector, int leadsTo)> ShowGate;
inline Slot<Ref<NonResidentialSectorController>()> EventSectors;
inline Slot<IShownMap*()> Shown;  // the map on the screen; null while there is none

// a fleet of the player has begun a battle (true), or its battle has ended (false)
inline Event<ProxyFleet&, bool> OnFleetBattle;
inline Event<bool> OnPeaceStateChanged;  // a fleet of the player is at peace again (true), or no longer (false)

}  // namespace qd::doors::Maps
