#include "Game/UIControllers/Common/FleetStrength.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"

namespace qd {

static constexpr float HOPELESS = 0.3f;

static std::string_view Verdict(float ratio) {
    if (ratio >= 1.3f) return "[/s.force_weaker]";
    if (ratio >= FleetForce::EVEN) return "[/s.force_even]";
    return ratio >= HOPELESS ? "[/s.force_stronger]" : "[/s.force_far_stronger]";
}

static bool WouldWinIfRepaired(const ProxyFleet& own, const FleetForce& enemy) {
    return !own.Force().IsStrongEnoughFor(enemy) && own.UndamagedForce().IsStrongEnoughFor(enemy);
}

// Whether the fleet can hold one more ship that is as heavy as its other ships are on average.
static bool HasRoom(const ProxyFleet& own, int count) {
    const Ref<BaseFleetController> fleet = own.BaseFleet();
    const float mass = fleet ? fleet->Node().GetValueOrElse("mass", 0.f) : 0;
    return mass > 0 && BaseFleetController::CanHold(count + 1, mass + mass / count);
}

std::string CompareWith(const ProxyFleet& own, const FleetForce& enemy) {
    const FleetForce force = own.Force();
    if (force.Count == 0 || enemy.Strength() <= 0) return {};
    const float ratio = force.Strength() / enemy.Strength();
    std::string_view text = Verdict(ratio);
    if (WouldWinIfRepaired(own, enemy)) text = "[/s.force_damaged]";
    else if (ratio < HOPELESS && HasRoom(own, force.Count)) text = "[/s.force_needs_ships]";
    return Context::Filled(text, {own.Node().GetValueOrElse("name", "")});
}

bool IsUnwise(const ProxyFleet& own, const FleetForce& enemy) {
    const FleetForce force = own.Force();
    return force.Count > 0 && (force.Strength() < HOPELESS * enemy.Strength() || WouldWinIfRepaired(own, enemy));
}

// "ship0" describes the fleet's first ship. The hull's id is between "*" and the first comma.
std::string PictureOfFleet(const Context& fleet) {
    const std::string ship = fleet.GetValueOrElse("ship0", "");
    const size_t from = ship.find('*') + 1;
    return Context::Root().GetValueOrElse("objects." + ship.substr(from, ship.find(',') - from) + ".iconSprite", "");
}

}  // namespace qd
