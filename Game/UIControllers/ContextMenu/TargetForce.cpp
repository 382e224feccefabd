#include "Game/UIControllers/ContextMenu/TargetForce.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/PlanetBaseController.h"
#include "Game/Entity/Meta/MetaObject.h"
#include "Game/UIControllers/Common/FleetStrength.h"

namespace qd {

// The stance of the target's owner towards the player, as the map shows it.
static Stance SideOf(const ObjectController* target) {
    if (dynamic_cast<const ProxyFleet*>(target)) return Stance::OWN;
    const ControllerEntities* entities = target ? ControllerEntities::Current() : nullptr;
    const auto* seen = dynamic_cast<const MetaObject*>(entities ? entities->GetEntityFromController(*target) : nullptr);
    return seen ? seen->GetStance() : Stance::NONE;
}

void ShowTargetForce(const ObjectController* target, const ProxyFleet* selected) {
    const Ref<Context> menu = Context::Root().Get("meta.contextMenu");
    FleetForce ships, turrets;
    if (dynamic_cast<const MetaFleetController*>(target)) ships.AddFleet(target->Node().Exists("fleetTemplate"));
    if (const auto* base = dynamic_cast<const PlanetBaseController*>(target)) {
        turrets.Add(base->Turrets());
        ships.AddFleet(Context::Root().Exists("objects." + base->Guards()));
    }
    const auto count = [&](int number, const char* one, const char* many) {
        if (number == 0) return std::string();
        return Context::Filled(number == 1 ? one : many, {number});
    };
    const std::string guns = count(turrets.Count, "[/s.force_turret]", "[/s.force_turrets]"),
                      fleet = count(ships.Count, "[/s.force_ship]", "[/s.force_ships]");
    const std::string all = guns + (guns.empty() || fleet.empty() ? "" : ", ") + fleet;
    const bool hasLevel = target && target->Node().GetValueOrElse("level", 0) > 0;
    menu->SetPlainText("ships", (all.empty() || !hasLevel ? "" : " · ") + all);
    menu->SetItem("stance", static_cast<int>(SideOf(target)));
    const FleetForce together{.Health = ships.Health + turrets.Health, .Damage = ships.Damage + turrets.Damage};
    menu->SetItem("isUnwise", selected && IsUnwise(*selected, together) ? 1 : 0);
    menu->SetPlainText("force", selected && !all.empty() ? CompareWith(*selected, together) : std::string());
}

}  // namespace qd
