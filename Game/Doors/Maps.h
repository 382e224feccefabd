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
inline Slot<const Context*()> HomePlanetType;  // its definition; null until it is known
inline Slot<std::string()> HomeClientCoords;   // "PLANET,X,Y" as players read it
inline Slot<bool(int mapId)> IsAllowedWarpLocation, IsValidPlanet;
inline Slot<bool(int mapId)> IsValidMetaMapId;  // whether it may be shown
inline Slot<bool(int mapId)> IsInHomeCluster;

// A map is there while somebody holds a handle to it.
inline Slot<Ref<MetaConnectionHandle>(int mapId, MetaConnectionType type)> Connect;
inline Slot<Ref<MetaController>(int mapId)> Find;                      // null when nobody follows it
inline Slot<void(int mapId)> SetStaged;                                // a script tells what is there, not its server
inline Slot<void()> AskForUnsent;                                      // what was asked for while no server heard it
inline Slot<void(const FleetTarget& target, int sector)> LocateFleet;  // wherever it is; a sector below 1 is any
inline Slot<void(std::string_view lookup)> LocatePeakFleet;            // the target of an activity: "NRS6:FLT_02"
// Moves the camera to a place on any map that the player may see. They are told if they may not.
inline Slot<void(int mapId, Vector2 place)> ShowPlace;  // in the map's units
// the same for a place as players read it: "MAP,X,Y"
inline Slot<void(int mapId, Vector2 coordinates)> ShowClientCoords;
inline Slot<void(int planet)> ShowPlanet;                 // in its sector
inline Slot<void(std::string_view playerId)> ShowBaseOf;  // once the server says where that is
inline Slot<bool()> IsSeekingBase;                        // `ShowBaseOf` still waits for the server
inline Slot<void(int sector, int leadsTo)> ShowGate;
inline Slot<Ref<NonResidentialSectorController>()> EventSectors;
inline Slot<IShownMap*()> Shown;  // the map on the screen; null while there is none

inline Event<ProxyFleet&, bool> OnFleetBattle;  // one of the player's fleets begins to fight, or ends
inline Event<bool> OnPeaceStateChanged;         // one of the player's fleets is at peace again, or no longer

}  // namespace qd::doors::Maps
