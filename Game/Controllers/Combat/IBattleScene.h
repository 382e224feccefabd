#pragma once
#include "Game/Utils/FireLook.h"
#include "Platform/Math/Vector.h"
#include "QDProto/Forward.h"

namespace qd {

// What a battle tells and asks the scene that shows it; all else are events and values in the data tree. Without a
// scene nothing happens and nothing is there. Main thread.
class IBattleScene {
public:
    virtual ~IBattleScene() = default;

    // ---- Who takes part ----

    // The ships of a participant who still waits to join are marked.
    virtual void SetParticipantShipsHighlightState(int /*slot*/, bool /*isHighlighted*/) {}
    virtual bool IsJoiningFleetHighlighted(int /*slot*/) const { return false; }

    // ---- What happens ----

    virtual void BeginAgain() {}  // removes the shots and explosions that are still shown
    virtual void ProcessWallState(const comms::BarrierConnection&) {}
    // shots have no controllers
    virtual void ProcessProjectileState(const comms::ProjectileState&, FireSide) {}

    // ---- What it knows ----

    // the first ships have flown in, so later ones do as well
    virtual bool InitShipWarped() const { return false; }
};

}  // namespace qd
