#include "Game/UIControllers/ContextMenu/TargetForce.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/PlanetBaseController.h"
#include "Game/Controllers/Meta/Stance.h"
#include "Game/Utils/Stats/FleetForce.h"

namespace qd {

static void AddTemplate(FleetForce& force, const Context* fleet) {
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

// As its name on the map is coloured.
static Stance SideOf(const ObjectController* target) {
    if (dynamic_cast<const ProxyFleet*>(target)) return Stance::OWN;
    const auto* object = dynamic_cast<const MetaObjectController*>(target);
    if (!object) return Stance::NONE;
    return object->IsWarship() && object->IsOwnedByNobody() ? Stance::WAR : StanceOf(*object);
}

void ShowTargetForce(const ObjectController* target, const ProxyFleet* selected) {
    const Ref<Context> menu = Context::Root().Get("meta.contextMenu");
    Context& scratch = Context::Scratch();
    FleetForce ships, turrets;
    if (dynamic_cast<const MetaFleetController*>(target)) AddTemplate(ships, target->Node().Exists("fleetTemplate"));
    if (const auto* base = dynamic_cast<const PlanetBaseController*>(target)) {
        turrets.Add(base->Turrets());
        AddTemplate(ships, Context::Root().Exists("objects." + base->Guards()));
    }
    const auto count = [&](int number, const char* one, const char* many) {
        if (number == 0) return std::string();
        scratch.SetItem("i0", number);
        return scratch.Process(number == 1 ? one : many);
    };
    const std::string guns = count(turrets.Count, "[/s.force_turret]", "[/s.force_turrets]"),
                      fleet = count(ships.Count, "[/s.force_ship]", "[/s.force_ships]");
    const std::string all = guns + (guns.empty() || fleet.empty() ? "" : ", ") + fleet;
    menu->SetPlainText("ships", all.empty() ? "" : " · " + all);
    menu->SetPlainText("force", "");
    menu->SetItem("stance", static_cast<int>(SideOf(target)));
    const FleetForce own = selected ? ForceOf(*selected) : FleetForce();
    const float strength =
        FleetForce{.Health = ships.Health + turrets.Health, .Damage = ships.Damage + turrets.Damage}.Strength();
    if (all.empty() || own.Count == 0 || strength <= 0) return;
    scratch.SetPlainText("s0", selected->Node().GetValueOrElse("name", ""));
    menu->SetPlainText("force", scratch.Process(Verdict(own.Strength() / strength)));
}

}  // namespace qd
