#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Lets the player move their base: beside a friend or an ally, or to another sector. The player with `playerId` is
// selected at first.
struct RelocationInitData : DialogInitProperties {
    explicit RelocationInitData(std::string_view playerId = {}, int planet = 0) : PlayerId(playerId), Planet(planet) {}
    const std::string PlayerId;
    const int Planet;  // on which the player has seen that base, as somebody may have several; 0: none
};

}  // namespace qd
