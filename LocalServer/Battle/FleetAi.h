#pragma once

#include <cstddef>

namespace qd::battle {

class Battle;
struct Ship;

// Leads the ships of a fleet that have no order.
class FleetAi {
public:
    static constexpr float ANY = -1;
    // `teamwork` says how often ships attack the target of another one in place of one of their own, and how far
    // damaged ships stay behind the others: from 0 to 1, or `ANY`, which is drawn anew for each battle.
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
