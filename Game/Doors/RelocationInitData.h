#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Lets the player move their base next to a friend or an ally, or to another sector. The player with `playerId` is
// selected at first.
struct RelocationInitData : DialogInitProperties {
    explicit RelocationInitData(std::string_view playerId = {}, int planet = 0) : PlayerId(playerId), Planet(planet) {}
    const std::string PlayerId;
    // the planet on which the player has seen the base of `PlayerId`; 0: none. A player can have several bases
    const int Planet;
};

}  // namespace qd
