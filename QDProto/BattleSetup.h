// Messages that describe how a battle is set up. They are a part of the protocol, but the client doesn't need them.
#pragma once
#include "QDProto/BattleShared.h"

namespace qd::comms {

// The id is unsigned here but `int32_t` in the client's `Connect`. Convert before comparing them:
// a signed -1 would turn into 4294967295.
struct PlayerDesc {
    MESSAGE(PlayerDesc)
    WIRE(1, Optional, uint32_t, userID);
    WIRE(2, Optional, uint32_t, side);
    MESSAGE_END
};
// One entry in the `components` of a `CombatEntityDesc`. Its `damageScaler` belongs to this
// component alone; ships and modules have a separate one of their own.
struct ComponentDesc {
    MESSAGE(ComponentDesc)
    WIRE(1, Optional, std::string, componentID);
    WIRE(2, Optional, std::string, slotID);
    WIRE(3, Optional, uint32_t, externId);
    WIRE(4, Optional, uint32_t, externBId);
    WIRE(5, Optional, float, delayBeforeFire);
    WIRE(6, Optional, float, delayAfterFire);
    WIRE(7, Optional, float, damageScaler);
    WIRE(8, Optional, int32_t, numCharges);
    MESSAGE_END
};
// The part that ships and modules have in common. Both embed it as field 1, `entity`, so a
// property that applies to both is added here once. An empty `components` list can't be told from
// one that was never filled, because a repeated field has no mark for being absent.
struct CombatEntityDesc {
    MESSAGE(CombatEntityDesc)
    WIRE(1, Optional, std::string, typeId);
    WIRE(2, Optional, uint32_t, externId);
    WIRE(3, Optional, uint32_t, externBId);
    WIRE(4, Optional, float, health);
    WIRE(5, Repeated, ComponentDesc, components);
    WIRE(6, Optional, float, fireArcX);
    WIRE(7, Optional, float, fireArcY);
    WIRE(8, Optional, float, totalRepairTime);
    WIRE(9, Repeated, int32_t, aggroGroups);
    WIRE(10, Optional, float, aggroRadius);
    WIRE(11, Optional, float, lifeStealArmor);
    WIRE(12, Optional, std::string, optionalGroup);
    MESSAGE_END
};
// Adds place and fleet data to the common `entity`. `minHealth`, `tag` and `damageScaler` also
// exist in `ModuleDesc`, but with the numbers 9 to 11 instead of 5 to 7, so the encoded forms are
// not interchangeable.
struct ShipDesc {
    MESSAGE(ShipDesc)
    WIRE(1, Optional, CombatEntityDesc, entity);
    WIRE(2, Optional, Coord, pos);
    WIRE(3, Optional, float, rotation);
    WIRE(4, Optional, uint32_t, fleetInd);
    WIRE(5, Optional, float, minHealth);
    WIRE(6, Optional, std::string, tag);
    WIRE(7, Optional, float, damageScaler);
    MESSAGE_END
};
// A bonus with a number, unlike the plain strings in `fleetBonuses`. Nothing in the list that
// holds these prevents two entries for the same `component`.
struct CommanderBonusDesc {
    MESSAGE(CommanderBonusDesc)
    WIRE(1, Optional, std::string, component);
    WIRE(2, Optional, float, multiplier);
    MESSAGE_END
};
// Used both for the modules of a base and for those that a wave brings.
struct ModuleDesc {
    MESSAGE(ModuleDesc)
    WIRE(1, Optional, CombatEntityDesc, entity);
    // `wire::sint32` is encoded differently from `int32_t`: it maps 0, -1, 1, -2 to 0, 1, 2, 3,
    // which keeps small negative numbers short. Swapping the types would make both sides read
    // different values.
    WIRE(2, Optional, wire::sint32, x);
    WIRE(3, Optional, wire::sint32, y);
    WIRE(4, Optional, uint32_t, baseInd);
    WIRE(5, Optional, float, resource);
    // A flag, whereas `rotation` in `ShipDesc` is a number. Copying 1.5 from there would just give
    // true.
    WIRE(6, Optional, bool, rotation);
    WIRE(7, Optional, bool, noPower);
    WIRE(8, Optional, bool, unknownModule);
    WIRE(9, Optional, float, minHealth);
    WIRE(10, Optional, std::string, tag);
    WIRE(11, Optional, float, damageScaler);
    WIRE(12, Optional, std::string, skinComponentType);
    MESSAGE_END
};
// A wave can contain ships, modules or both. Its delay is a whole number.
struct WaveDesc {
    MESSAGE(WaveDesc)
    WIRE(1, Optional, uint32_t, spawnDelay);
    WIRE(2, Repeated, ShipDesc, ships);
    WIRE(3, Repeated, ModuleDesc, modules);
    MESSAGE_END
};
// Ships can be in two places: directly in `ships` and inside the entries of `waves`. Code that has
// to visit all of them must walk both: 3 direct ships and two waves of 2 make 7. The order of
// declarations matters, as `ShipDesc`, `CommanderBonusDesc` and `WaveDesc` have to be known here.
struct FleetDesc {
    MESSAGE(FleetDesc)
    WIRE(1, Optional, uint32_t, ownerID);
    WIRE(2, Optional, uint32_t, externId);
    WIRE(3, Optional, uint32_t, externBId);
    WIRE(4, Repeated, ShipDesc, ships);
    WIRE(5, Optional, float, health);
    WIRE(6, Optional, uint32_t, baseInd);
    WIRE(7, Optional, bool, isAI);
    // Unsigned and whole, as in `BaseDesc`, so a negative or fractional position can't be sent: -1
    // would become 4294967295.
    WIRE(8, Optional, uint32_t, posx);
    WIRE(9, Optional, uint32_t, posy);
    WIRE(10, Optional, uint32_t, mapId);
    WIRE(11, Optional, int32_t, attackerId);
    WIRE(12, Optional, std::string, aiTemplate);
    WIRE(13, Optional, float, playerDamage);
    WIRE(14, Optional, float, aiDamage);
    WIRE(15, Optional, uint32_t, avatarId);
    WIRE(16, Optional, uint32_t, thief);
    WIRE(17, Optional, float, battleMaxTime);
    WIRE(18, Optional, std::string, targetId);
    WIRE(19, Optional, std::string, eventId);
    WIRE(20, Optional, std::string, schedulerId);
    WIRE(21, Optional, uint32_t, eventCategory);
    WIRE(22, Optional, std::string, schedulerLabel);
    // A single string, while `fleetBonuses` is a list of strings; the two can't be filled in the
    // same way.
    WIRE(23, Optional, std::string, buffs);
    WIRE(24, Optional, bool, restoreHealth);
    WIRE(25, Optional, bool, aiShipsOverridden);
    WIRE(26, Optional, std::string, encounterKey);
    WIRE(27, Optional, std::string, encounterHealthInfo);
    WIRE(28, Repeated, std::string, fleetBonuses);
    WIRE(29, Optional, std::string, miningOutpostId);
    WIRE(30, Optional, std::string, miningOutpostStatus);
    WIRE(31, Optional, std::string, encounterArmorInfo);
    WIRE(32, Optional, std::string, commanderId);
    WIRE(33, Repeated, CommanderBonusDesc, commanderBonuses);
    // The only 64-bit field of these messages. Storing it in 32 bits would wrap above 4294967295.
    WIRE(34, Optional, uint64_t, commanderXPStart);
    WIRE(35, Optional, uint32_t, commanderBid);
    WIRE(36, Optional, uint32_t, commanderLevel);
    WIRE(37, Optional, float, payoutDmgPercent);
    WIRE(38, Optional, uint32_t, spawnShipMode);
    WIRE(39, Repeated, WaveDesc, waves);
    MESSAGE_END
};
// Holds two integers and no coordinates, so a wall can't be placed from this message alone.
struct WallDesc {
    MESSAGE(WallDesc)
    WIRE(1, Optional, int32_t, e1);
    WIRE(2, Optional, int32_t, e2);
    MESSAGE_END
};
// Fleets have their owner and position in `FleetDesc`; a base keeps its own here, along with its
// modules and walls.
struct BaseDesc {
    MESSAGE(BaseDesc)
    WIRE(1, Optional, uint32_t, ownerID);
    WIRE(2, Repeated, ModuleDesc, modules);
    WIRE(3, Optional, uint32_t, posx);
    WIRE(4, Optional, uint32_t, posy);
    WIRE(5, Repeated, std::string, fleetBonuses);
    WIRE(6, Repeated, WallDesc, walls);
    MESSAGE_END
};
// Uses floats, unlike the whole-number `posx` and `posy` of fleets and bases.
struct SpawnPoint {
    MESSAGE(SpawnPoint)
    WIRE(1, Optional, float, x);
    WIRE(2, Optional, float, y);
    WIRE(3, Optional, float, rotation);
    MESSAGE_END
};
struct CombatArena {
    MESSAGE(CombatArena)
    WIRE(1, Optional, float, x);
    WIRE(2, Optional, float, y);
    WIRE(3, Optional, float, radius);
    MESSAGE_END
};
// The root that ties the others together, so it has to stay below them. Players, fleets and spawn
// points are lists that may be empty, but there is at most one `base` and one `combatArena`; check
// that they are present before reading them.
struct BattleDesc {
    MESSAGE(BattleDesc)
    WIRE(1, Optional, std::string, battleID);
    WIRE(2, Repeated, PlayerDesc, players);
    WIRE(3, Repeated, FleetDesc, fleets);
    WIRE(4, Optional, BaseDesc, base);
    // A direction as two components, not as one angle like the `rotation` of ships and spawn
    // points.
    WIRE(5, Optional, float, fleet0DirX);
    WIRE(6, Optional, float, fleet0DirY);
    WIRE(7, Optional, float, maxDamage);
    WIRE(8, Optional, std::string, cloudsName);
    WIRE(9, Optional, std::string, obstaclesName);
    WIRE(10, Repeated, SpawnPoint, spawnPoints);
    WIRE(11, Optional, CombatArena, combatArena);
    // Being optional, this flag and the next have three states: absent, false and true. A reader
    // must choose what absent means.
    WIRE(12, Optional, bool, canEscape);
    WIRE(13, Optional, bool, disableFleetPool);
    MESSAGE_END
};

}  // namespace qd::comms
