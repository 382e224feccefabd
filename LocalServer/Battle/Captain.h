#pragma once

#include <cstddef>

namespace qd::battle {

class Battle;
struct Ship;

// Leads the ships of a fleet that have no order.
class Captain {
public:
    static constexpr float ANY = -1;
    // How often his ships help a friend in place of taking an enemy of their own, and how well damaged ones stand
    // behind the others: from 0 to 1, or `ANY`, which is another one in each battle.
    explicit Captain(float joins = ANY) : mJoins(joins) {}
    void Lead(Battle& battle, size_t fleet);
private:
    void Place(Battle& battle, size_t fleet) const;
    void Think(Battle& battle, Ship& ship) const;
    void ChooseTarget(Battle& battle, Ship& ship) const;
    void Care(Battle& battle, Ship& ship) const;
    float mJoins;
    double mPlacesAt = 0;
};

}  // namespace qd::battle
