#pragma once
#include "LocalServer/Base/BaseChange.h"

namespace qd::server {

// ---- What orders to ships and to fleets both need ----

void DropDrafts(Base& base);                  // designs of `base.Device` that weren't built
void DropDraftsOf(Base& base, int id);        // those of that ship or building, on all devices
bool IsExample(const Base& base, int id);     // whether it is no ship, but a hull that new designs begin with
bool IsBeingBuilt(const Base& base, int id);  // or refitted
// the reason why it can't be refitted, moved or scrapped now
const char* WhyNotTouch(const BaseChange& base, const BaseObject* ship);

void TellShips(BaseChange& base);                                // what each can do with its parts
void TellPromised(BaseChange& base, const BaseObject& factory);  // which reusable parts a refit waits for

// For ships that are sold ready-made. `ship` is as a sale's definition lists it: "HULL", "SLOT:PART", …
bool MayBuild(const BaseChange& base, const std::vector<std::string>& ship);
Amounts CostOf(const BaseChange& base, const std::vector<std::string>& ship);
void AddShip(BaseChange& base, const std::vector<std::string>& ship);

float HealthOf(const BaseObject& ship);  // 1: whole

BaseObject* FleetOf(Base& base, int ship);  // null: in none
std::vector<const BaseObject*> ShipsOf(const Base& base, const Definitions& known, const BaseObject& fleet);
inline std::vector<const BaseObject*> ShipsOf(const BaseChange& base, const BaseObject& fleet) {
    return ShipsOf(base.Base, base.Known, fleet);
}
// What keeps the fleet at home; null: nothing.
const char* WhyNotLaunch(const BaseChange& base, const BaseObject& fleet);
bool IsAtHome(const BaseObject& fleet);  // and nobody works on its ships
// Puts a ship in the place of another one; 0: nobody.
void PutIntoFleet(BaseChange& base, BaseObject& fleet, int old, int ship);
void TellFleet(BaseChange& base, BaseObject& fleet);             // after its ships have changed
void LeaveYard(BaseChange& base);                                // repairs end where they are
const char* RepairOutside(BaseChange& base, BaseObject& fleet);  // at once, for coins; answers like an order
void UpdateFleets(BaseChange& base);                             // after a bridge or a repair yard has changed

}  // namespace qd::server
