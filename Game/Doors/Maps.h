#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Slot.h"
#include "Platform/Math/Vector.h"
#include <string>
#include <string_view>

// Where the player's base lies, which maps they may see, and the maps themselves. A map's number is explained in
// `MetaUtils`. `PlayerMaps` and `MetaConnections` open this door.
namespace qd {
struct FleetTarget;
class Context;
class IShownMap;
class MetaConnectionHandle;
class MetaController;
class NonResidentialSectorController;
class ProxyFleet;
enum class MetaConnectionType;
}  // namespace qd
namespace qd::doors::Maps {

inline Slot<int()> HomePlanet, HomeSector;     // -1 until the server has told it
inline Slot<const Context*()> HomePlanetType;  // the definition of that planet; null until it is known
inline Slot<std::string()> HomeClientCoords;   // the place of the base: "PLANET,X,Y" as players read it
inline Slot<bool(int mapId)> IsAllowedWarpLocation, IsValidPlanet;
inline Slot<bool(int mapId)> IsValidMetaMapId;  // whether it may be shown
inline Slot<bool(int mapId)> IsInHomeCluster;

// Connects to a map. The map is followed as long as somebody holds the handle.
inline Slot<Ref<MetaConnectionHandle>(int mapId, MetaConnectionType type)> Connect;
inline Slot<Ref<MetaController>(int mapId)> Find;  // null when nobody follows it
inline Slot<void(int mapId)> SetStaged;            // a script fills this map, and not its server
inline Slot<void()> AskForUnsent;                  // asks for maps that were wanted while there was no connection
// shows such a fleet; a sector below 1 stands for any
inline Slot<void(const FleetTarget& target, int sector)> LocateFleet;
inline Slot<void(std::string_view lookup)> LocatePeakFleet;  // shows the target of an activity: "NRS6:FLT_02"
// Moves the camera to a place on any map that the player may see. They are told if they may not.
inline Slot<void(int mapId, Vector2 place)> ShowPlace;  // in the map's units
// the same for a place as players read it: "MAP,X,Y"
inline Slot<void(int mapId, Vector2 coordinates)> ShowClientCoords;
inline Slot<void(int planet)> ShowPlanet;  // shows the planet in its sector
// shows the player's base once the server has said where it is
inline Slot<void(std::string_view playerId)> ShowBaseOf;
inline Slot<bool()> IsSeekingBase;  // whether `ShowBaseOf` still waits for the server
inline Slot<void(int sector, int leadsTo)> ShowGate;
inline Slot<Ref<NonResidentialSectorController>()> EventSectors;
inline Slot<IShownMap*()> Shown;  // the map on the screen; null while there is none

inline Event<ProxyFleet&, bool> OnFleetBattle;  // one of the player's fleets has begun to fight, or has ended
inline Event<bool> OnPeaceStateChanged;         // one of the player's fleets is at peace again, or no longer

}  // namespace qd::doors::Maps
