#pragma once
#include "Lib/Engine/Graphics/VisualParams.h"
#include "Platform/Graphics/Material.h"

namespace qd {

// How a ship in a battle looks and moves, apart from its model. Angles are in degrees, times in seconds.
class ShipParams : public VisualParams {
    DESCRIBED(ShipParams, VisualParams)
public:
    struct DeathParams {
        DESCRIBED_RECORD(DeathParams)
        FIELD(float, ExtraLifeTime) = 0;  // for how many seconds the wreck is visible
        FIELD(float, RollRange) = 80;     // the wreck rolls by up to this angle, to either side
        FIELD(float, Darkening) = -0.8f;  // the change of the hull's brightness until the wreck disappears
        DESCRIBED_END
    };
    struct DamageParams {
        DESCRIBED_RECORD(DamageParams)
        FIELD(bool, EnableDamageVolumes) = false;  // the ship burns where it was hit
        DESCRIBED_END
    };
    struct AnimParams {  // says when the model opens its moving parts, if it has any
        DESCRIBED_RECORD(AnimParams)
        FIELD(bool, TriggerByDistance) = true;  // the parts open when an enemy is near
        // an enemy is near if its distance is less than the ship's range times this
        FIELD(float, TriggerDistanceMultiplier) = 2;
        FIELD(bool, TriggerByMovement) = true;  // the parts open when the ship flies
        // the ship counts as flying when it uses more than this part of its thrust
        FIELD(float, TriggerBySpeedFactor) = 0.5f;
        FIELD(bool, TriggerBySpawnServerEvent) = true;  // the parts open when the ship creates another ship
        FIELD(float, SpawnActiveAnimationDuration) = 1;
        FIELD(float, SpawnInactiveAnimationDuration) = 1;
        FIELD(float, TriggerAnimationActivateDelay) = 0;
        FIELD(float, TriggerAnimationDeactivateDelay) = 0;
        DESCRIBED_END
    };
    FIELD(float, ClickableSize) = 50;  // the least width of the area that reacts to taps, in the scene's units
    FIELD(float, RollRange) = 45;      // how far the ship leans into a turn
    // How fast the ship leans into a turn. In a sixtieth of a second, the ship leans by this part of the angle that is
    // still missing.
    FIELD(float, RollSpeed) = 0.01f;
    FIELD(DeathParams, Death);
    FIELD(DamageParams, Damage);
    FIELD(AnimParams, Animation);
    DESCRIBED_END
};

// The look and the movement of a ship whose model consists of several pieces.
class MegaShipParams : public ShipParams {
    DESCRIBED(MegaShipParams, ShipParams)
public:
    FIELD(Ref<qd::Material>, Material);
    DESCRIBED_END
};

}  // namespace qd
