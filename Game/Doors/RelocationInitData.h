#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// The player's base moves: beside a friend or an ally, or to another sector. With a player's id they are chosen
// already.
struct RelocationInitData : DialogInitProperties {
    explicit RelocationInitData(std::string_view playerId = {}, int planet = 0) : PlayerId(playerId), Planet(planet) {}
    const std::string PlayerId;
    const int Planet;  // where the player looks at their base, of which some have several; 0: elsewhere
};

}  // namespace qd
