#pragma once

#include <cstddef>

namespace qd::battle {

class Battle;
struct Ship;

// Leads those ships of a fleet that have no order.
class FleetAi {
public:
    static constexpr float ANY = -1;
    // `teamwork`, from 0 to 1, decides how often ships attack the same target, and how far damaged ships stay behind.
    // `ANY` chooses a random value for each battle.
    explicit FleetAi(float teamwork = ANY) : mTeamwork(teamwork) {}
    void Update(Battle& battle, size_t fleet);
private:
    void ChooseDistances(Battle& battle, size_t fleet) const;
    void Decide(Battle& battle, Ship& ship) const;
    void ChooseTarget(Battle& battle, Ship& ship) const;
    void FoamOrFlee(Battle& battle, Ship& ship) const;
    float mTeamwork;
    double mChoosesDistancesAt = 0;
};

}  // namespace qd::battle
