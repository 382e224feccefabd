// Fleets that attack somebody, and what they bring home.
#include "LocalServer/BaseRules.h"
#include "LocalServer/Fights.h"
#include "LocalServer/Ships.h"

namespace qd::server {
namespace {

const char* Attack(BaseChange& base, BaseObject& fleet, const Words& values) {
    const ItemType* enemy = base.Known.Find(values[0]);
    if (!enemy || !enemy->HasShips) return "type";
    if (!IsAtHome(fleet)) return "out";
    if (NumberIn(fleet.Values, "launch") != 1) return "empty";
    base.Set(fleet, "state", "customcombat");
    base.Set(fleet, "launch", 0);
    base.Base.Fights.push_back({fleet.Id, std::string(values[0]), Random::Shared().Next()});
    return nullptr;
}

constexpr Order FIGHT_ORDERS[] = {{"Fleet", "fight", 1, &Attack}};

}  // namespace

const Rulebook FIGHT_RULES{FIGHT_ORDERS, {}};

std::vector<battle::Design> DesignsOf(const BaseChange& base, const BaseObject& fleet) {
    std::vector<battle::Design> designs;
    for (const int id : fleet.Fitted) {
        const BaseObject* ship = base.Base.Find(id);
        const ItemType* hull = ship ? base.Known.Find(ship->Type) : nullptr;
        if (!hull || hull->Tag != "Hull" || HealthOf(*ship) <= 0) continue;
        battle::Design& design = designs.emplace_back(ship->Type);
        design.Health = HealthOf(*ship), design.Owned = ship->Id;
        for (size_t slot = 0; slot < ship->Slots.size(); ++slot)
            if (const BaseObject* part = base.Base.Find(ship->Fitted[slot])) design.Parts.push_back({part->Type, ship->Slots[slot]});
    }
    return designs;
}

// Ships keep the health that they have left; who is lost comes home to be repaired.
void ComeHome(BaseChange& base, const Fight& fight, const battle::Battle& battle, size_t own) {
    for (const auto& ship : battle.Ships)
        if (BaseObject* owned = ship->Fleet == own && ship->Owned ? base.Base.Find(ship->Owned) : nullptr) base.Set(*owned, "health", ship->Health / ship->Full);
    if (BaseObject* fleet = base.Base.Find(fight.Fleet)) {
        base.Set(*fleet, "state", "ready");
        TellFleet(base, *fleet);
    }
    base.Tell('v', -1, "sba");
}

}  // namespace qd::server
