#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// The player's base moves: beside a friend or an ally, or to another sector. With a player's id they are chosen
// already.
struct RelocationInitData : DialogInitProperties {
    explicit RelocationInitData(std::string_view playerId = {}) : PlayerId(playerId) {}
    const std::string PlayerId;
};

}  // namespace qd
