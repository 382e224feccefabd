// The messages that a battle server sends: a series of `BattleState`s, each with the changes since the last one. If a
// field is absent, its last value is still valid.
//
// Lengths are in server units: a tile of the base's grid is 100 units long. Angles are in radians. Times are in
// milliseconds if they are whole numbers, and in seconds if they are floats.
#pragma once
#include "QDProto/BattleShared.h"

namespace qd::comms {

struct ComponentState {
    enum class FireStatus : int32_t {
        FS_NONE,
        FS_BEFORE,
        FS_FIRE,
        FS_BURST_DELAY,
        FS_AFTER,
        FS_CANCEL,
        FS_RETURNING,
        FS_LANDING
    };
    MESSAGE(ComponentState)
    WIRE(1, Optional, uint32_t, index);  // its ID within the ship or module
    WIRE(2, Optional, float, direction);
    WIRE(3, Optional, FireStatus, fire);
    WIRE(4, Optional, float, beforeFireMaxTime);
    WIRE(13, Optional, std::string, componentid);
    WIRE(14, Optional, std::string, slotid);
    WIRE(15, Optional, uint32_t, strikersid);
    WIRE(16, Optional, uint32_t, firearcid);
    WIRE(21, Optional, float, modmaxrange);
    WIRE(22, Optional, float, modminrange);
    WIRE(23, Optional, bool, isWeaponActivated);
    WIRE(24, Optional, bool, isExplosionWeapon);
    WIRE(25, Optional, bool, isSpanwerComponent);
    WIRE(26, Optional, bool, isInExBurstState);
    MESSAGE_END
};
struct BuffSwitch {
    MESSAGE(BuffSwitch)
    WIRE(1, Optional, std::string, iconId);
    WIRE(2, Optional, bool, on);
    MESSAGE_END
};
struct EffectMessage {
    MESSAGE(EffectMessage)
    WIRE(1, Optional, std::string, iconId);
    WIRE(2, Optional, uint32_t, value);  // how strong the effect is, or for some effects how many seconds
    MESSAGE_END
};
struct ConditionalTrigger {
    MESSAGE(ConditionalTrigger)
    WIRE(1, Optional, std::string, triggerId);
    WIRE(2, Optional, std::string, slotId);
    WIRE(3, Optional, std::string, componentId);
    WIRE(4, Optional, float, duration);
    WIRE(5, Optional, bool, countdown);
    WIRE(6, Optional, float, buildup);
    WIRE(7, Optional, int32_t, stacks);
    WIRE(8, Optional, float, dynamicDuration);
    WIRE(9, Optional, float, nextBuildup);
    MESSAGE_END
};
struct PhaseScreen {
    MESSAGE(PhaseScreen)
    WIRE(1, Optional, bool, active);
    WIRE(2, Optional, float, health);
    WIRE(3, Optional, float, maxHealth);
    WIRE(4, Optional, float, chargeSpeed);  // per second; below 0 while the charge is used up
    WIRE(5, Optional, int32_t, initialMaxHealth);
    WIRE(6, Optional, float, currentBaseCharge);
    MESSAGE_END
};
// `command` says what happens to the lasting damage: 0 it begins, 1 it hits, 2 it makes progress, 3 it ends. 10 is like
// 2, but a client that has missed the beginning can start with it.
struct DotStack {
    MESSAGE(DotStack)
    WIRE(1, Optional, std::string, id);
    WIRE(2, Optional, uint32_t, command);
    WIRE(3, Optional, float, interval);
    WIRE(4, Optional, std::string, damageType);
    WIRE(5, Optional, float, intervalRatio);
    WIRE(6, Optional, bool, hasEnded);
    WIRE(7, Optional, uint32_t, numTicks);
    MESSAGE_END
};
struct DotDebug {
    MESSAGE(DotDebug)
    WIRE(1, Optional, uint32_t, enemyId);
    WIRE(2, Optional, float, damageDealt);
    WIRE(3, Optional, uint32_t, recentAppliedStack);
    MESSAGE_END
};
struct AbilityState {
    MESSAGE(AbilityState)
    WIRE(1, Optional, std::string, slotID);
    WIRE(2, Optional, uint32_t, status);  // 0 inactive, 1 charging, 2 active
    WIRE(3, Optional, float, timer);
    WIRE(4, Optional, float, maxTimer);
    WIRE(5, Optional, int32_t, numCharges);
    WIRE(6, Optional, bool, isHullAbility);
    WIRE(7, Optional, std::string, componentName);
    MESSAGE_END
};
struct DamageAllocation {
    MESSAGE(DamageAllocation)
    WIRE(1, Optional, uint32_t, target);
    WIRE(2, Optional, float, amount);
    MESSAGE_END
};
struct DamageDebug {
    MESSAGE(DamageDebug)
    WIRE(1, Optional, int32_t, enemyId);
    WIRE(2, Optional, float, initialDamage);
    WIRE(3, Optional, float, defenseDamage);
    WIRE(4, Optional, float, hullDamage);
    WIRE(5, Optional, float, initialDefense);
    WIRE(6, Optional, std::string, weaponId);
    MESSAGE_END
};
struct PrimeShift {
    MESSAGE(PrimeShift)
    WIRE(1, Optional, bool, active);
    WIRE(2, Optional, float, triggerThreshold);
    WIRE(3, Optional, float, currentCharge);
    WIRE(4, Optional, float, chargeRate);
    WIRE(5, Optional, float, chargeRateAtkTimer);
    WIRE(6, Optional, float, chargeRateDefTimer);
    WIRE(7, Optional, float, drainRate);
    WIRE(8, Optional, float, drainRateTimer);
    MESSAGE_END
};
struct CombatEntityState {
    enum class HitState : int32_t { HIT_NONE, HIT_BY_PROJECTILE, HIT_FRIENDLY, HIT_AOE_DAMAGE };
    enum class SpawnShipStatus : int32_t { DEFEND, ATTACK };
    MESSAGE(CombatEntityState)
    WIRE(1, Optional, uint32_t, serverInd);  // the entity's ID in this battle
    WIRE(2, Optional, float, health);        // from 0 to 1
    WIRE(3, Optional, float, shieldHealth);  // from 0 to 1
    WIRE(4, Optional, bool, shieldOverloaded);
    WIRE(5, Repeated, ComponentState, components);
    WIRE(6, Optional, bool, hasEscaped);
    WIRE(7, Optional, uint32_t, groupIndex);
    WIRE(8, Optional, HitState, hit);
    WIRE(9, Optional, uint32_t, shieldDeathWeaponWarmupTime);
    WIRE(10, Optional, uint32_t, healthWeaponWarmupTime);
    WIRE(12, Repeated, BuffSwitch, buffs);
    WIRE(14, Optional, uint32_t, maxHealth);  // hit points
    WIRE(15, Optional, std::string, typeId);
    WIRE(16, Optional, float, dbgHealth);
    WIRE(17, Optional, float, dbgShieldHealth);
    WIRE(18, Optional, float, dbgDPS);
    WIRE(25, Optional, std::string, onShieldDeathWeapon);
    WIRE(26, Optional, std::string, onHealthWeapon);
    WIRE(27, Optional, float, fireArcX);  // relative to the ship's position
    WIRE(28, Optional, float, fireArcY);
    WIRE(29, Optional, float, fireArcBaseRadius);
    WIRE(31, Optional, float, spawnWarmTime);
    WIRE(32, Optional, std::string, spawnEffect);
    WIRE(33, Optional, float, spawnIdle);
    WIRE(34, Repeated, EffectMessage, effectIcons);
    WIRE(35, Repeated, ConditionalTrigger, conditionalTriggers);
    WIRE(36, Repeated, int32_t, aggroGroups);
    WIRE(37, Optional, float, aggroRadius);
    WIRE(38, Optional, bool, aggroIdle);
    WIRE(39, Optional, float, carrierBoostRange);
    WIRE(40, Optional, std::string, parentSpawnEffect);
    WIRE(41, Optional, std::string, moduleSpawnEffect);
    WIRE(42, Optional, uint32_t, shieldType);     // 0 none, 1 shield, 2 life-steal armour, 3 phase screen
    WIRE(43, Optional, float, armorHealTargetX);  // the position of the enemy whose health the armour has taken
    WIRE(44, Optional, float, armorHealTargetY);
    WIRE(45, Optional, uint32_t, armorHealTargetId);
    WIRE(46, Optional, bool, isArmorHealTargetDead);
    WIRE(47, Optional, float, armorHealthGained);
    WIRE(48, Optional, bool, isWeaponJamming);
    WIRE(49, Optional, PhaseScreen, phaseScreen);
    WIRE(50, Repeated, DotStack, dotStacks);
    WIRE(51, Repeated, DotDebug, dotDbg);
    WIRE(52, Optional, int32_t, spawnerRange);
    WIRE(53, Optional, std::string, phaseSyncActivateEffect);
    WIRE(54, Optional, std::string, phaseSyncnDeactivateEffect);
    WIRE(55, Optional, std::string, phaseSyncPersistentEffect);
    WIRE(56, Repeated, AbilityState, abilityStates);
    WIRE(57, Repeated, DamageAllocation, damageAllocations);
    WIRE(58, Optional, std::string, phaseSyncEffect);
    WIRE(59, Optional, float, dbgPhasicDPS);
    WIRE(60, Optional, bool, forceOutOfPhase);
    WIRE(61, Repeated, DamageDebug, damageDebug);
    WIRE(62, Optional, float, dbgMoveSpeed);
    WIRE(63, Optional, float, dbgTurningSpeed);
    WIRE(64, Optional, float, dbgAcceleration);
    WIRE(65, Optional, PrimeShift, primeShift);
    WIRE(66, Optional, bool, isInMindControlEffect);
    WIRE(67, Optional, bool, isEnraged);
    WIRE(68, Optional, bool, isBlinded);
    MESSAGE_END
};
struct Vec2 {
    MESSAGE(Vec2)
    WIRE(1, Required, float, x);
    WIRE(2, Required, float, y);
    MESSAGE_END
};
struct Polygon2DState {
    MESSAGE(Polygon2DState)
    WIRE(1, Repeated, Vec2, points);
    MESSAGE_END
};
struct ShipState {
    enum class MovementStatus : int32_t { NONE, MOVING, SLIDING, STUCK, BORDER_COLLISION, WARPING };
    MESSAGE(ShipState)
    WIRE(1, Optional, CombatEntityState, entity);
    WIRE(2, Optional, float, x);
    WIRE(3, Optional, float, y);
    WIRE(4, Optional, float, rotation);
    WIRE(5, Optional, MovementStatus, movement);
    WIRE(6, Optional, float, z);
    WIRE(7, Optional, std::string, tag);
    WIRE(8, Optional, uint32_t, warpTime);
    WIRE(9, Repeated, Polygon2DState, bounds);
    WIRE(10, Optional, Polygon2DState, collisionPolygon);
    WIRE(11, Optional, std::string, spawnEffect);
    WIRE(12, Optional, float, spawnIdle);
    WIRE(13, Optional, bool, shipWasSpawned);
    WIRE(14, Optional, bool, isPlayerSpawn);
    WIRE(15, Optional, bool, isSpawner);
    WIRE(16, Optional, uint32_t, spawnMode);
    WIRE(17, Optional, bool, isWaveSpawn);
    MESSAGE_END
};
struct FleetState {
    MESSAGE(FleetState)
    WIRE(1, Repeated, ShipState, shipstates);
    WIRE(2, Optional, int32_t, spawnShipMode);
    WIRE(3, Optional, PhaseScreen, phaseScreen);
    MESSAGE_END
};
struct ModuleState {
    enum class MinefieldStatus : int32_t { MS_IDLE, MS_WARN, MS_EXPLODE, MS_DEAD };
    enum class NebulafieldStatus : int32_t { NS_IDLE, NS_WARN, NS_DAMAGE, NS_SPAWNED, NS_DEAD };
    MESSAGE(ModuleState)
    WIRE(1, Optional, CombatEntityState, entity);
    WIRE(2, Optional, int32_t, gridX);  // in tiles
    WIRE(3, Optional, int32_t, gridY);
    WIRE(4, Optional, bool, rotation);
    WIRE(5, Optional, bool, noPower);
    WIRE(6, Optional, bool, unknownModule);
    WIRE(7, Optional, std::string, tag);
    WIRE(8, Optional, MinefieldStatus, minefieldStatus);
    WIRE(9, Optional, NebulafieldStatus, nebulafieldStatus);
    WIRE(10, Optional, float, spawnX);  // the middle of a mine field or nebula
    WIRE(11, Optional, float, spawnY);
    WIRE(12, Optional, float, aoeSize);  // the whole width of the area
    WIRE(13, Optional, std::string, dynamicDescriptor);
    WIRE(14, Optional, std::string, dynamicFXDescriptor);
    WIRE(15, Optional, float, warmUpState);
    WIRE(16, Optional, bool, isDynamicNebula);
    WIRE(17, Optional, std::string, skinComponentType);
    MESSAGE_END
};
struct BarrierConnection {
    MESSAGE(BarrierConnection)
    WIRE(1, Optional, int32_t, emitterIndex1);  // `serverInd` of the module at one end of the wall
    WIRE(2, Optional, int32_t, emitterIndex2);
    WIRE(3, Optional, bool, isDisabled);
    MESSAGE_END
};
struct BaseState {
    MESSAGE(BaseState)
    WIRE(1, Repeated, ModuleState, modulestates);
    WIRE(2, Repeated, BarrierConnection, walls);
    MESSAGE_END
};
struct ProjectileState {
    enum class ExplosionState : int32_t { NONE, HIT, MAX_DIST, PIERCING_HIT, HIT_OBSTACLE };
    MESSAGE(ProjectileState)
    WIRE(1, Optional, uint32_t, id);
    WIRE(2, Optional, float, targetX);
    WIRE(3, Optional, float, targetY);
    WIRE(4, Optional, float, targetZ);
    WIRE(5, Optional, float, timeToTarget);
    WIRE(6, Optional, bool, targetShielded);
    WIRE(7, Optional, bool, shipVsShip);
    WIRE(8, Optional, bool, targetIsShip);
    WIRE(9, Optional, ExplosionState, state);
    WIRE(10, Optional, uint32_t, hitId);
    WIRE(11, Optional, float, progress);  // from 0 to 1
    WIRE(12, Optional, float, startX);
    WIRE(13, Optional, float, startY);
    WIRE(14, Optional, float, startZ);
    WIRE(15, Optional, std::string, projectiletype);
    WIRE(16, Optional, float, modaoesize);
    WIRE(17, Optional, uint32_t, parentProjectileId);
    WIRE(18, Optional, bool, explosion);
    WIRE(19, Optional, uint32_t, chain);
    WIRE(20, Optional, bool, ricochet);
    WIRE(21, Optional, bool, aoeEffect);
    WIRE(22, Optional, bool, newDirection);
    WIRE(23, Optional, float, collisionNormalX);
    WIRE(24, Optional, float, collisionNormalY);
    WIRE(25, Optional, float, fieldRadius);
    MESSAGE_END
};
struct StrikersState {
    enum class StrikersHitState : int32_t { HIT_NONE, HIT_BY_PROJECTILE, HIT_FRIENDLY, HIT_AOE_DAMAGE, HIT_DEAD };
    MESSAGE(StrikersState)
    WIRE(1, Optional, float, x);
    WIRE(2, Optional, float, y);
    WIRE(3, Optional, uint32_t, id);
    WIRE(4, Optional, bool, isLanding);
    WIRE(5, Optional, float, health);  // from 0 to 1
    WIRE(6, Optional, float, z);
    WIRE(7, Optional, StrikersHitState, hit);
    WIRE(8, Optional, uint32_t, usageLimit);
    WIRE(9, Optional, uint32_t, targetId);
    WIRE(10, Optional, float, fuel);  // from 0 to 1
    WIRE(11, Optional, ComponentState::FireStatus, status);
    WIRE(15, Optional, std::string, strikerstype);
    WIRE(16, Optional, uint32_t, ownerInd);
    WIRE(17, Optional, uint32_t, slotInd);  // `index` of the launching component
    WIRE(18, Optional, std::string, slotName);
    WIRE(19, Optional, bool, isActive);
    WIRE(20, Optional, bool, isLanded);
    WIRE(21, Optional, bool, isConditionalWeapon);
    WIRE(22, Optional, bool, canDeploy);
    MESSAGE_END
};
struct BeamState {
    MESSAGE(BeamState)
    WIRE(1, Optional, uint32_t, id);
    WIRE(2, Optional, bool, active);
    WIRE(3, Optional, uint32_t, targetId);
    WIRE(4, Optional, float, firePosX);
    WIRE(5, Optional, float, firePosY);
    WIRE(6, Optional, bool, targetShielded);
    WIRE(7, Optional, bool, shipVsShip);
    WIRE(8, Optional, bool, targetIsShip);
    WIRE(9, Optional, bool, maxRangeTargetPos);
    WIRE(12, Optional, float, maxRange);
    WIRE(13, Optional, uint32_t, ownerId);
    WIRE(14, Optional, uint32_t, slotId);  // `index` of the firing component
    WIRE(15, Optional, std::string, beamtype);
    WIRE(16, Optional, bool, exBurstState);
    WIRE(17, Repeated, uint32_t, targetIds);        // all targets that the beam hits now
    WIRE(18, Optional, float, skillRelativeAngle);  // relative to the owner's heading
    WIRE(19, Optional, float, beforeFireTime);      // how much of the warm-up time has passed
    WIRE(20, Optional, float, beforeFireMaxTime);
    WIRE(21, Optional, uint32_t, targetMode);     // 1: the beam of a skill, which the fields `skill…` describe
    WIRE(22, Optional, int32_t, skillShapeType);  // 0: a rectangle
    WIRE(23, Optional, float, skillShapeWidth);
    MESSAGE_END
};
struct Star {
    MESSAGE(Star)
    WIRE(1, Optional, uint32_t, id);  // the first one is 1
    MESSAGE_END
};
struct CombatModifier {
    MESSAGE(CombatModifier)
    WIRE(1, Optional, std::string, type);
    WIRE(2, Optional, uint32_t, time);
    WIRE(3, Optional, uint32_t, initialTimer);
    MESSAGE_END
};
struct PlayerState {
    MESSAGE(PlayerState)
    WIRE(1, Optional, int32_t, userid);  // below 1000: the computer leads this fleet
    WIRE(2, Optional, FleetState, fleetstate);
    WIRE(3, Optional, BaseState, basestate);
    WIRE(4, Repeated, ProjectileState, projectilestates);
    WIRE(5, Repeated, StrikersState, strikersstates);
    WIRE(6, Repeated, BeamState, beamstates);
    WIRE(7, Repeated, Star, starstates);
    WIRE(8, Optional, int32_t, battleOutcome);
    WIRE(9, Optional, uint32_t, side);
    WIRE(10, Optional, uint32_t, joinCountdownTime);
    WIRE(11, Optional, MapMarker, mapMarker);
    WIRE(13, Optional, float, maxHealth);  // the sum for all ships and modules
    WIRE(14, Optional, int32_t, baseLevel);
    WIRE(15, Optional, std::string, playerName);
    WIRE(16, Optional, int32_t, fleetLevel);
    WIRE(17, Optional, std::string, allianceId);
    WIRE(18, Optional, std::string, allianceTag);
    WIRE(19, Optional, uint32_t, avatarId);  // the number of the player's picture; if it is 0, `userid` is that number
    WIRE(20, Repeated, CombatModifier, modifiers);
    WIRE(21, Optional, std::string, vipRank);
    WIRE(22, Optional, std::string, fleetTemplate);
    WIRE(23, Optional, std::string, fleetCommanderId);
    WIRE(24, Optional, float, payoutDmgPercent);
    MESSAGE_END
};
struct BattleConnection {
    MESSAGE(BattleConnection)
    WIRE(1, Optional, uint32_t, connectionState);  // 0 joined, 1 not found, 2 full
    MESSAGE_END
};
struct SpectatorState {
    MESSAGE(SpectatorState)
    WIRE(1, Optional, int32_t, userid);
    WIRE(2, Optional, bool, connected);
    WIRE(3, Optional, std::string, playername);
    MESSAGE_END
};
struct ObstacleState {
    MESSAGE(ObstacleState)
    WIRE(1, Optional, std::string, type);
    WIRE(2, Optional, float, x);
    WIRE(3, Optional, float, y);
    WIRE(4, Optional, float, rotation);
    WIRE(5, Optional, float, radius);
    WIRE(6, Optional, Polygon2DState, poly);
    MESSAGE_END
};
struct UDPhandshake {
    MESSAGE(UDPhandshake)
    WIRE(1, Optional, uint32_t, port);
    WIRE(2, Optional, bool, close);
    WIRE(3, Optional, uint32_t, testpacketsize);
    WIRE(4, Optional, wire::bytes, dummystring);
    WIRE(5, Optional, uint32_t, pingInterval);  // in milliseconds; absent: 500
    MESSAGE_END
};
struct OptionalEntityState {
    MESSAGE(OptionalEntityState)
    WIRE(1, Optional, std::string, groupId);
    WIRE(2, Optional, uint32_t, totalEntities);
    WIRE(3, Optional, uint32_t, entitiesLeft);
    WIRE(4, Optional, bool, isCompleted);
    MESSAGE_END
};
struct BattleState {
    MESSAGE(BattleState)
    WIRE(1, Optional, uint32_t, time);  // how many milliseconds of the battle this message describes
    WIRE(2, Optional, bool, isfullstate);
    WIRE(3, Repeated, PlayerState, playerstates);
    WIRE(4, Optional, uint32_t, countdownTime);  // until the battle begins
    WIRE(5, Optional, uint32_t, battleTime);     // how much time is left; absent until the battle has begun
    WIRE(6, Optional, uint32_t, battleDuration);
    WIRE(7, Optional, float, shipsWeightedAverageX);  // the middle of the battle area
    WIRE(8, Optional, float, shipsWeightedAverageY);
    WIRE(9, Optional, float, escapeRadius);  // the radius of the battle area if `battleRadius` is absent
    WIRE(10, Optional, int32_t, mapId);
    WIRE(12, Optional, std::string, battleLog);  // JSON, only in the last message
    WIRE(13, Optional, PingPong, pingResponse);
    WIRE(14, Optional, BattleConnection, battleConnection);
    WIRE(15, Repeated, SpectatorState, spectatorstates);
    WIRE(17, Optional, uint32_t, version);  // not 0: later messages are sent as `Packing::FLAGGED`, see `Framing.h`
    WIRE(18, Optional, float, battleRadius);
    WIRE(20, Repeated, Polygon2DState, clouds);
    WIRE(21, Repeated, ObstacleState, obstacles);
    WIRE(22, Optional, UDPhandshake, udp);
    WIRE(23, Optional, int32_t, frameNum);     // below 0 while the battle counts down
    WIRE(24, Optional, uint32_t, serverTime);  // the server's time after these changes, in milliseconds
    WIRE(25, Optional, bool, battleEnd);
    WIRE(26, Optional, bool, battleLeave);
    WIRE(27, Optional, bool, isFvF);
    WIRE(28, Optional, bool, isFvB);
    WIRE(29, Optional, bool, isBaseEncounter);
    WIRE(30, Optional, bool, canEscape);
    WIRE(31, Repeated, OptionalEntityState, optionalEntitiesStates);
    WIRE(32, Optional, uint32_t, waveStartCountdownTime);  // until the next wave
    MESSAGE_END
};
struct FinalShipHealth {
    MESSAGE(FinalShipHealth)
    WIRE(1, Optional, int32_t, shipId);
    WIRE(2, Optional, float, shipHealth);
    MESSAGE_END
};
struct CombatState {
    MESSAGE(CombatState)
    WIRE(1, Required, float, deltaTime);
    WIRE(2, Required, int32_t, playerId);
    WIRE(3, Repeated, ShipState, shipStates);
    MESSAGE_END
};

}  // namespace qd::comms
