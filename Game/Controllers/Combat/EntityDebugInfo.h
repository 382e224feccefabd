#pragma once
#include "QDProto/BattleState.h"
#include <deque>
#include <map>

namespace qd {

// Values about a ship or building that the server sends only to developers.
class EntityDebugInfo {
public:
    float Health = 0, ShieldHealth = 0, DPS = 0, PhasicDPS = 0, RotateSpeed = 0, MoveSpeed = 0, Acceleration = 0;
    struct DamageOverTime {
        float Damage = 0;
        uint32_t Stack = 0;
    };
    std::map<uint32_t, DamageOverTime> DotInfo;  // the key is the enemy that causes the damage
    struct Damage {
        int EnemyId = -1;
        // `InitialDefense` is in percent
        float InitialDamage = 0, DefenseDamage = 0, HullDamage = 0, InitialDefense = 0;
        std::string WeaponId;
    };
    std::deque<Damage> DamageInfo;  // the latest hits, the newest one first

    void UpdateFrom(const comms::CombatEntityState& entity);
};

}  // namespace qd
