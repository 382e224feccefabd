// Kinds and states of a battle and of its ships. The numbers are those of the server and of the interface.
#pragma once

namespace qd {

enum class CombatState { Init, CountDown, Begun, WaveStartCountDown, End };
enum class CombatType { Fleet2Fleet, Fleet2Base, BaseEncounter };

// Who somebody is to the player: it picks the colours of bars and marks.
enum class CombatEntityType { Player, Enemy, Friend, Spawned, PlayerSpawned };

// Weapons of one group are shown with one common range.
enum class FireArcGroup { INVALID = -1, WEAPON, DRONE, SPAWNER, CONDITIONAL_WEAPON, ABILITY };

enum class ShieldState { None, Shield, LifeStealArmor, PhaseScreen };  // buildings have no phase screen

}  // namespace qd
