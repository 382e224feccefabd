#pragma once
#include "Game/Doors/Hud.h"
#include "Game/Doors/Visitors.h"

namespace qd {

// A change of view closes all messages. Says whether one is under way: what the server answers meanwhile opens once the
// new view is there.
inline bool TellOnceThere(std::string id, Ref<Call> open) {
    if (!doors::Hud::IsLoadingScreenActive()) return false;
    doors::Visitors::Announce(
        {.Id = std::move(id), .What = Visit::Kind::RESULT, .Open = std::move(open), .IsAnswer = true});
    return true;
}

}  // namespace qd
