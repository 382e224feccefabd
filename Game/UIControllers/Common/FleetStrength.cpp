#include "Game/UIControllers/Common/FleetStrength.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"

namespace qd {

static std::string_view Verdict(float ratio) {
    if (ratio >= 1.6f) return "[/s.force_weaker]";
    if (ratio >= FleetForce::EVEN) return "[/s.force_even]";
    return ratio >= 0.3f ? "[/s.force_stronger]" : "[/s.force_far_stronger]";
}

std::string CompareWith(const ProxyFleet& own, const FleetForce& enemy) {
    const FleetForce force = own.Force();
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
