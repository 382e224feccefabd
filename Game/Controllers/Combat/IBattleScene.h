#pragma once
#include "Game/Utils/FireLook.h"
#include "Platform/Math/Vector.h"
#include "QDProto/Forward.h"

namespace qd {

// What a battle tells and asks the scene that shows it. All else reaches the scene by events and values in the data
// tree. These defaults serve a battle without a scene. Main thread.
class IBattleScene {
public:
    virtual ~IBattleScene() = default;

    // ---- Who takes part ----

    // Marks the ships of a participant who still waits to join.
    virtual void SetParticipantShipsHighlightState(int /*slot*/, bool /*isHighlighted*/) {}
    virtual bool IsJoiningFleetHighlighted(int /*slot*/) const { return false; }

    // ---- What happens ----

    virtual void BeginAgain() {}  // removes the shots and explosions that are still shown
    virtual void ProcessWallState(const comms::BarrierConnection&) {}
    // shots have no controllers, so the scene gets their states
    virtual void ProcessProjectileState(const comms::ProjectileState&, FireSide) {}

    // ---- What it knows ----

    // whether the first ships have flown in already: later ones fly in as well
    virtual bool InitShipWarped() const { return false; }
};

}  // namespace qd
