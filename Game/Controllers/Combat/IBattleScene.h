#pragma once
#include "Game/Utils/ShotVisual.h"
#include "Platform/Math/Vector.h"
#include "QDProto/Forward.h"

namespace qd {

// What a battle needs from the view that shows it. The view finds everything else in the data tree, or gets it by
// events. The functions do nothing here, for battles without a view. Main thread.
class IBattleScene {
public:
    virtual ~IBattleScene() = default;

    // ---- Participants ----

    // Marks the ships of a participant who can't fight yet. `slot` is the participant's slot in `BattleParticipants`.
    virtual void SetParticipantShipsHighlightState(int /*slot*/, bool /*isHighlighted*/) {}
    virtual bool IsJoiningFleetHighlighted(int /*slot*/) const { return false; }

    // ---- Called during the battle ----

    virtual void Restart() {}  // removes the shots and explosions that are still shown
    virtual void ProcessWallState(const comms::BarrierConnection&) {}
    // Shots have no controllers, so their states go directly to the view.
    virtual void ProcessProjectileState(const comms::ProjectileState&, ShooterSide) {}

    // ---- Questions to the view ----

    // Whether the first ships have already flown into the battle. Later ships then also fly in.
    virtual bool InitShipWarped() const { return false; }
};

}  // namespace qd
