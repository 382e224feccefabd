#include "Game/UIControllers/Common/FleetStrength.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"

namespace qd {

void AddEnemy(FleetForce& force, const Context* fleet) {
    for (const char* key : {"ship0", "ship1", "ship2", "ship3"})
        if (fleet) force.Add(fleet->GetValueOrElse(key, ""));
}

static FleetForce ForceOf(const ProxyFleet& fleet) {
    FleetForce force;
    const Ref<BaseFleetController> own = fleet.BaseFleet();
    if (own)
        for (const auto& [slot, ship] : own->GetFleetShips())
            if (ship->IsAvailableShip())
                force.Add(ship->GenerateTemplateString(), ship->Node().GetValueOrElse("health", 1.f));
    return force;
}

static std::string_view Verdict(float ratio) {
    if (ratio >= 1.6f) return "[/s.force_weaker]";
    if (ratio >= 0.7f) return "[/s.force_even]";
    return ratio >= 0.3f ? "[/s.force_stronger]" : "[/s.force_far_stronger]";
}

std::string CompareWith(const ProxyFleet& own, const FleetForce& enemy) {
    const FleetForce force = ForceOf(own);
    if (force.Count == 0 || enemy.Strength() <= 0) return {};
    Context::Scratch().SetPlainText("s0", own.Node().GetValueOrElse("name", ""));
    return Context::Scratch().Process(Verdict(force.Strength() / enemy.Strength()));
}

// "2*HULL,SLOT:PART"
std::string PictureOfFleet(const Context& fleet) {
    const std::string ship = fleet.GetValueOrElse("ship0", "");
    const size_t from = ship.find('*') + 1;
    return Context::Root().GetValueOrElse("objects." + ship.substr(from, ship.find(',') - from) + ".iconSprite", "");
}

}  // namespace qd
