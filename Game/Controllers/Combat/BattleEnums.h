// The kinds and states of a battle and of its ships. The server and the interface use the same numbers.
#pragma once

namespace qd {

enum class CombatState { Init, CountDown, Begun, WaveStartCountDown, End };
enum class CombatType { Fleet2Fleet, Fleet2Base, BaseEncounter };

// What a ship is to the player. Decides the colours of its bar and marks.
enum class CombatEntityType { Player, Enemy, Friend, Spawned, PlayerSpawned };

// The map shows one common range for all weapons of a group.
enum class FireArcGroup { INVALID = -1, WEAPON, DRONE, SPAWNER, CONDITIONAL_WEAPON, ABILITY };

enum class ShieldState { None, Shield, LifeStealArmor, PhaseScreen };  // buildings have no phase screen

}  // namespace qd
