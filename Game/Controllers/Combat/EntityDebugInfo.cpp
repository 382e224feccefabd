#include "Game/Controllers/Combat/EntityDebugInfo.h"

namespace qd {

void EntityDebugInfo::UpdateFrom(const comms::CombatEntityState& entity) {
    constexpr size_t MAX_HITS = 5;
    entity.dbgHealth.CopyTo(Health);
    entity.dbgShieldHealth.CopyTo(ShieldHealth);
    entity.dbgDPS.CopyTo(DPS);
    entity.dbgPhasicDPS.CopyTo(PhasicDPS);
    entity.dbgTurningSpeed.CopyTo(RotateSpeed);
    entity.dbgMoveSpeed.CopyTo(MoveSpeed);
    entity.dbgAcceleration.CopyTo(Acceleration);
    for (const comms::DotDebug& dot : entity.dotDbg)
        if (dot.enemyId.Specified() || dot.damageDealt.Specified() || dot.recentAppliedStack.Specified())
            DotInfo[dot.enemyId] = {dot.damageDealt, dot.recentAppliedStack};
    for (const comms::DamageDebug& hit : entity.damageDebug)
        if (hit.initialDamage.Specified() || hit.enemyId.Specified() || hit.weaponId.Specified())
            DamageInfo.push_front({hit.enemyId, hit.initialDamage, hit.defenseDamage, hit.hullDamage,
                hit.initialDefense * 100, std::string(hit.weaponId)});
    if (DamageInfo.size() > MAX_HITS) DamageInfo.resize(MAX_HITS);
}

}  // namespace qd
