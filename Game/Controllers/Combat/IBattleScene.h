#pragma once
#include "Game/Utils/ShotVisual.h"
#include "Platform/Math/Vector.h"
#include "QDProto/Forward.h"

namespace qd {

// The functions of a view that its battle calls. The view reads everything else in the data tree, or learns it from
// events. Here, the functions do nothing, so that a battle can also run without a view. Main thread.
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
    // Shots have no controllers, so the view itself handles what the server says about them.
    virtual void ProcessProjectileState(const comms::ProjectileState&, ShooterSide) {}

    // ---- Questions to the view ----

    // True after the view has let the battle's first ships fly in. From then on, each new ship flies in as soon as it
    // is created.
    virtual bool InitShipWarped() const { return false; }
};

}  // namespace qd
