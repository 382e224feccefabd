#pragma once
#include "Lib/Engine/Graphics/VisualParams.h"
#include "Platform/Graphics/Material.h"

namespace qd {

// How a ship of a battle looks and moves, beyond its model. Angles are degrees, times seconds.
class ShipParams : public VisualParams {
    DESCRIBED(ShipParams, VisualParams)
public:
    struct DeathParams {
        DESCRIBED_RECORD(DeathParams)
        FIELD(float, ExtraLifeTime) = 0;  // how long the wreck can still be seen
        FIELD(float, RollRange) = 80;     // it rolls by up to this, to either side
        FIELD(float, Darkening) = -0.8f;  // how much darker the hull is at the end
        DESCRIBED_END
    };
    struct DamageParams {
        DESCRIBED_RECORD(DamageParams)
        FIELD(bool, EnableDamageVolumes) = false;  // the ship burns where it was hit
        DESCRIBED_END
    };
    struct AnimParams {  // when the model opens its moving parts, if it has any
        DESCRIBED_RECORD(AnimParams)
        FIELD(bool, TriggerByDistance) = true;          // when an enemy is near
        FIELD(float, TriggerDistanceMultiplier) = 2;    // near: within this many times the ship's range
        FIELD(bool, TriggerByMovement) = true;          // when the ship flies
        FIELD(float, TriggerBySpeedFactor) = 0.5f;      // flies: with more than this part of its thrust
        FIELD(bool, TriggerBySpawnServerEvent) = true;  // when it makes another ship
        FIELD(float, SpawnActiveAnimationDuration) = 1;
        FIELD(float, SpawnInactiveAnimationDuration) = 1;
        FIELD(float, TriggerAnimationActivateDelay) = 0;
        FIELD(float, TriggerAnimationDeactivateDelay) = 0;
        DESCRIBED_END
    };
    FIELD(float, ClickableSize) = 50;  // the side of the square that can be tapped, for a ship of scale 1
    FIELD(float, RollRange) = 45;      // how far it leans into a turn
    // the part of the remaining roll that is done in a sixtieth of a second
    FIELD(float, RollSpeed) = 0.01f;
    FIELD(DeathParams, Death);
    FIELD(DamageParams, Damage);
    FIELD(AnimParams, Animation);
    DESCRIBED_END
};

// The same for a ship whose model is put together from several pieces.
class MegaShipParams : public ShipParams {
    DESCRIBED(MegaShipParams, ShipParams)
public:
    FIELD(Ref<qd::Material>, Material);  // used for all pieces
    DESCRIBED_END
};

}  // namespace qd
