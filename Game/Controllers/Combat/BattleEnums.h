// The kinds and states of a battle and of its ships. The server and the data tree use these numbers.
#pragma once

namespace qd {

enum class CombatState { Init, CountDown, Begun, WaveStartCountDown, End };
enum class CombatType { Fleet2Fleet, Fleet2Base, BaseEncounter };

// A ship's relation to the player.
enum class CombatEntityType { Player, Enemy, Friend, Spawned, PlayerSpawned };

// A ship shows one common range for all its weapons of the same group.
enum class FireArcGroup { INVALID = -1, WEAPON, DRONE, SPAWNER, CONDITIONAL_WEAPON, ABILITY };

// `PhaseScreen` is a second shield, which only ships can have.
enum class ShieldState { None, Shield, LifeStealArmor, PhaseScreen };

}  // namespace qd
