#pragma once
#include "Game/Utils/ShotVisual.h"
#include "Platform/Math/Vector.h"
#include "QDProto/Forward.h"

namespace qd {

// What a battle needs from the scene that shows it. Everything else reaches the scene by events and by values in the
// data tree. The default functions are for a battle without a scene. Main thread.
class IBattleScene {
public:
    virtual ~IBattleScene() = default;

    // ---- Who takes part ----

    // Marks the ships of a participant who can't fight yet.
    virtual void SetParticipantShipsHighlightState(int /*slot*/, bool /*isHighlighted*/) {}
    virtual bool IsJoiningFleetHighlighted(int /*slot*/) const { return false; }

    // ---- What happens ----

    virtual void Restart() {}  // removes the shots and explosions that are still shown
    virtual void ProcessWallState(const comms::BarrierConnection&) {}
    // Shots have no controllers, so the scene gets their states.
    virtual void ProcessProjectileState(const comms::ProjectileState&, ShooterSide) {}

    // ---- What it knows ----

    // Whether the first ships have flown in already. If so, later ships fly in as well.
    virtual bool InitShipWarped() const { return false; }
};

}  // namespace qd
