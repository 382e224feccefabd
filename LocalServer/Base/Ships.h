#pragma once
#include "LocalServer/Base/BaseChange.h"

namespace qd::server {

// ---- What orders to ships and to fleets both need ----

void DropDrafts(Base& base);            // removes the designs of `base.Device` that weren't built
void DropDraftsOf(Base& base, int id);  // removes the designs for this ship or building on all devices
// Designs of new ships refer to an example of their hull. Returns whether this is such an example, and not a real ship.
bool IsExample(const Base& base, int id);
bool IsBeingBuilt(const Base& base, int id);  // also true while the ship is refitted
// The reason why the ship can't be refitted, moved or scrapped now, or null.
const char* WhyNotChangeShip(const BaseChange& base, const BaseObject* ship);

void TellShips(BaseChange& base);  // sends how strong each ship is with its parts
// Tells the client which reusable parts are reserved for a refit.
void SendReservedParts(BaseChange& base, const BaseObject& factory);

// For ships that are sold complete. `ship` lists the hull first, and then "SLOT:PART" for each part.
bool MayBuild(const BaseChange& base, const std::vector<std::string>& ship);
Amounts CostOf(const BaseChange& base, const std::vector<std::string>& ship);
void AddShip(BaseChange& base, const std::vector<std::string>& ship);

float HealthOf(const BaseObject& ship);  // from 0 to 1; 1: undamaged

BaseObject* FleetOf(Base& base, int ship);  // null if the ship isn't in a fleet
std::vector<const BaseObject*> ShipsOf(const Base& base, const Definitions& known, const BaseObject& fleet);
inline std::vector<const BaseObject*> ShipsOf(const BaseChange& base, const BaseObject& fleet) {
    return ShipsOf(base.Base, base.Known, fleet);
}
const char* WhyNotLaunch(const BaseChange& base, const BaseObject& fleet);
bool IsAtHome(const BaseObject& fleet);  // false while the fleet is being repaired
// Replaces the ship `old` of a fleet by `ship`, or by nothing if `ship` is 0.
void PutIntoFleet(BaseChange& base, BaseObject& fleet, int old, int ship);
void TellFleet(BaseChange& base, BaseObject& fleet);  // call this after the fleet's ships have changed
void StopFleetRepairs(BaseChange& base);              // the ships keep the health that they have reached
// Repairs the fleet at once for coins. Returns null, or the reason why that isn't possible.
const char* RepairOutside(BaseChange& base, BaseObject& fleet);
void UpdateFleets(BaseChange& base);  // call this after a bridge or a repair yard has changed

}  // namespace qd::server
