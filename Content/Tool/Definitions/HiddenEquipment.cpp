// Equipment that a ship or module has without showing it. Its effects are shown as those of the ship or module.
#include "Content/Tool/Definitions/DefinitionBuild.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

// Something that hidden equipment does for its ship or module. The value `From` of the equipment is copied to the key
// `To` of the ship or module, and the line `Text` is added to its stats.
//
// A row with a "*" stands for several effects. `Members` lists the names that replace the "*", each in two spellings:
// "titan=Titan" puts "titan" into `From`, and "Titan" into `To` and `Text`.
struct HiddenEffect {
    // The fields are views and own no characters. In the table below they point to string
    // literals, and in the rows that AllEffects makes from a "*" row they point to strings which
    // AllEffects keeps in a separate vector. An empty `Text` means that the value is copied but no
    // line is shown for it. An empty `Members` marks a row that stands for exactly one effect and
    // is used as it is.
    std::string_view From, To, Text, Members = {};
};

// Members are separated by one space and their two spellings by "=". The spellings can differ by
// more than the first letter: "astralbarony=Barony" reads `passiveBonus_bonusDmg_astralbarony` and
// writes `passivePercDamageBarony`. The lists can't be merged, because the same name is spelled
// differently for different keys: "voiddmg" becomes "Void" in HEALED, "VoidDmg" in DAMAGE_TYPES
// and stays "voiddmg" in RESISTED. The targets are split in two so that the battlecruiser rows can
// stand between them; these need rows of their own, as one key is written with "Battlecruiser" and
// the other with "BattleCruiser".
static constexpr std::string_view
    FIRST_TARGETS =
        "corvette=Corvette frigate=Frigate cruiser=Cruiser destroyer=Destroyer battleship=Battleship cutter=Cutter carrier=Carrier",
    OTHER_TARGETS =
        "rogue=Rogue fighter=Fighter titan=Titan ranger=Ranger dreadnought=Dreadnought spawnedship=SpawnedShip altairian=Altairian ivra=Ivra irsec=Irsec merc=Merc "
        "umbra=Umbra zovazuder=Zovazuder liberatus=Liberatus spectre=Spectre astralbarony=Barony retrocitors=Retrocitors retrosyn=Retrosyn rebellion=Rebellion "
        "alliance=Alliance quantumenforcers=QuantumEnforcers ivra_expeditionary=IvraExpeditionary guardians=Guardians saprophyte=Saprophyte assault=Assault "
        "interceptor=Interceptor juggernaut=Juggernaut linebreaker=Linebreaker gunship=Gunship skirmisher=Skirmisher",
    HEALED =
        "spec=Spec grav=Grav pyro=Pyro alien=Alien plasma=Plasma warp=Warp voiddmg=Void blight=Blight radiation=Radiation essence=Essence munitions=Munitions",
    DAMAGE_TYPES =
        "spec=Spec grav=Grav pyro=Pyro alien=Alien plasma=Plasma warp=Warp voiddmg=VoidDmg blight=Blight blood=Blood munitions=Munitions essence=Essence "
        "radiation=Radiation specNebula=SpecNebula gravNebula=GravNebula pyroNebula=PyroNebula alienNebula=AlienNebula plasmaNebula=PlasmaNebula warpNebula=WarpNebula "
        "voiddmgNebula=VoidDmgNebula blightNebula=BlightNebula",
    RESISTED =
        "spec=spec grav=grav pyro=pyro alien=alien plasma=plasma warp=warp voiddmg=voiddmg blight=blight munitions=munitions radiation=radiation essence=essence "
        "specNebula=specNebula gravNebula=gravNebula pyroNebula=pyroNebula alienNebula=alienNebula plasmaNebula=plasmaNebula warpNebula=warpNebula "
        "voiddmgNebula=voiddmgNebula blightNebula=blightNebula";

// The order of the rows matters twice. ApplyToHull goes through them from top to bottom, so it is
// also the order in which the lines are added to the stats, and the row named by
// FIRST_WEAPON_EFFECT divides the table into the part without and the part with a weapon title. A
// row put on the wrong side of it gets the wrong heading. One `From` may feed two keys:
// `damageResist_resistance.*` goes to `passivePerc*Resist` with a line, and to `resist.*` with an
// empty text, so that the same resistance isn't listed twice.
static constexpr HiddenEffect EFFECTS[] = {
    // clang-format off
    {"deathEffect_spawnOnShipDeath", "passiveShipDeathEffect", "stats_surge_core"},
    {"dotEffect_damageType", "passiveDotDamageType", "stats_dot"},
    {"passiveBonus_bonusDmg_*", "passivePercDamage*", "stats_HullBonus_PassiveDamage*", FIRST_TARGETS},
    {"passiveBonus_bonusDmg_battlecruiser", "passivePercDamageBattlecruiser", "stats_HullBonus_PassiveDamageBattlecruiser"},
    {"passiveBonus_bonusDmg_*", "passivePercDamage*", "stats_HullBonus_PassiveDamage*", OTHER_TARGETS},
    {"passiveBonus_rangeBoost", "turretRangeModifier", "stats_HullBonus_TurretRangeModifier"},
    {"passiveBonus_thrusterBoost", "passiveThrusterBoost", "stats_HullBonus_PassiveThrusterBoost"},
    {"passiveBonus_armorBoost", "passiveArmorBoost", "stats_HullBonus_PassiveArmorBoost"},
    {"passiveBonus_dpsBoost", "passiveDPSBoost", "stats_HullBonus_PassiveDPSBoost"},
    {"passiveBonus_moduleDamageBoost", "passiveModuleDamageBoost", "stats_HullBonus_PassiveModuleDamageBoost"},
    {"passiveBonus_shipDamageBoost", "passiveShipDamageBoost", "stats_HullBonus_PassiveShipDamageBoost"},
    {"passiveBonus_percentSpeedBoostMass", "passivePercentSpeedBoostMass", "stats_HullBonus_PassivePercentSpeedBoostMass"},
    {"passiveBonus_percentSpawnerMass", "passivePercentSpawnerMass", "stats_HullBonus_PassivePercentSpawnerMass"},
    {"passiveBonus_phasicDPSBoost", "passivePhasicDPSBoost", "stats_HullBonus_PassivePhasicDPSBoost"},
    {"weaponBoost_forceRangeMin", "passiveForceRangeMin", ""},
    {"weaponBoost_forceRangeMax", "passiveForceRangeMax", ""},
    {"passiveBonus_percentWeaponMass", "passivePercentWeaponMass", ""},
    {"passiveBonus_percentArmorMass", "passivePercentArmorMass", "stats_HullBonus_PassivePercentArmorMass"},
    {"passiveBonus_percentShieldMass", "passivePercentShieldMass", "stats_HullBonus_PassivePercentShieldMass"},
    {"passiveBonus_percentLifeStealArmorMass", "passivePercentLifeStealArmorMass", "stats_HullBonus_PassivePercentLifeStealArmorMass"},
    {"passiveBonus_percentScreenMass", "passivePercentScreenMass", "stats_HullBonus_PassivePercentScreenMass"},
    {"passiveBonus_boost.spec", "passivePercSpecBoost", "stats_HullBonus_PassivePercentSpecBoost"},
    {"passiveBonus_boost.grav", "passivePercGravBoost", "stats_HullBonus_PassivePercentGravBoost"},
    {"passiveBonus_boost.pyro", "passivePercPyroBoost", "stats_HullBonus_PassivePercentPyroBoost"},
    {"passiveBonus_boost.alien", "passivePercAlienBoost", "stats_HullBonus_PassiveAlienDamageBoost"},
    {"passiveBonus_boost.plasma", "passivePercPlasmaBoost", "stats_HullBonus_PassivePlasmaDamageBoost"},
    {"passiveBonus_boost.warp", "passivePercWarpBoost", "stats_HullBonus_PassiveWarpDamageBoost"},
    {"passiveBonus_boost.voiddmg", "passivePercVoidDmgBoost", "stats_HullBonus_PassiveVoidDmgDamageBoost"},
    {"passiveBonus_boost.blight", "passivePercBlightBoost", "stats_HullBonus_PassiveBlightDamageBoost"},
    {"passiveBonus_boost.blood", "passivePercBloodBoost", "stats_HullBonus_PassiveBloodDamageBoost"},
    {"passiveBonus_boost.quantum", "passivePercQuantumBoost", "stats_HullBonus_PassiveQuantumDamageBoost"},
    {"passiveBonus_ionBoost", "passivePercIonBoost", "stats_HullBonus_PassivePercentIonBoost"},
    {"passiveBonus_phasedBoost", "passivePercPhasedBoost", "stats_HullBonus_PassivePercentPhasedBoost"},
    {"passiveBonus_repairTime", "passivePercRepairTime", "stats_HullBonus_PassivePercentRepairTime"},
    {"passiveBonus_multiTargetAmount", "passiveMultiTargetAmount", "stats_HullBonus_MultiTargetAmount"},
    {"passiveBonus_pvpVictoryRecovery", "passivePVPVictoryRecovery", "stats_HullBonus_PvpVictoryRecovery"},
    {"passiveBonus_shieldBoost", "passiveShieldBoost", "stats_HullBonus_shieldBoost"},
    {"passiveBonus_shieldBoostAdditive", "passiveShieldBoostAdd", "stats_HullBonus_shieldBoostAdditive"},
    {"shield_rechargeRate", "passiveShieldRechargeRate", "stats_HullBonus_shieldRechargeRate"},
    {"shield_rechargeRatePercent", "passiveShieldRechargeRatePercent", "stats_HullBonus_shieldRechargeRatePercent"},
    {"shield_rechargeDelay", "passiveShieldRechargeDelay", "stats_HullBonus_shieldRechargeDelay"},
    {"shield_rechargeWhenDepleted", "passiveShieldRechargeWhenDepleted", "stats_Shield_RechargeWhenDepleted"},
    {"lifeStealArmor_health", "passiveLifeStealHealth", "stats_HullBonus_LifeSteal_health"},
    {"lifeStealArmor_damRatio", "passiveLifeStealDamageRatio", "stats_HullBonus_LifeSteal_damageRatio"},
    {"lifeStealArmor_damRatioPercent", "passiveLifeStealDamageRatioPercent", "stats_HullBonus_LifeSteal_damageRatioPercent"},
    {"lifeStealArmor_healRatio", "passiveLifeStealHealRatio", "stats_HullBonus_LifeSteal_healRatio"},
    {"lifeStealArmor_healShipDeath", "passiveLifeStealHealShipDeath", "stats_HullBonus_LifeSteal_healShipDeath"},
    {"lifeStealArmor_defenseRatio", "passiveLifeStealDefenseRatio", "stats_HullBonus_LifeSteal_defenseRatio"},
    {"lifeStealArmor_healBonus.*", "passiveLifeSteal*HealBonus", "stats_HullBonus_LifeSteal_Passive*HealBonus", HEALED},
    {"damageResist_resistance.*", "passivePerc*Resist", "stats_HullBonus_PassiveResist*", DAMAGE_TYPES},
    {"damageResist_resistance.*", "resist.*", "", RESISTED},
    {"damageResist_bonusResist_*", "damageResist*", "stats_HullBonus_PassiveResist*", FIRST_TARGETS},
    {"damageResist_bonusResist_battlecruiser", "damageResistBattleCruiser", "stats_HullBonus_PassiveResistBattleCruiser"},
    {"damageResist_bonusResist_*", "damageResist*", "stats_HullBonus_PassiveResist*", OTHER_TARGETS},
    {"damageResist_stasisResist", "passivePercStasisResist", "stats_HullBonus_PassiveDamageResistStasis"},
    {"damageResist_counterChain", "passiveCounterChain", "stats_HullBonus_PassiveCounterChain"},
    {"damageResist_counterPierce", "passiveCounterPierce", "stats_HullBonus_PassiveCounterPierce"},
    {"damageResist_counterBounce", "passiveCounterBounce", "stats_HullBonus_PassiveCounterBounce"},
    {"weaponBoost_rangeMin", "passiveStaticMinRange", "stats_HullBonus_PassiveStaticMinRange"},
    {"weaponBoost_rangeMax", "passiveStaticMaxRange", "stats_HullBonus_PassiveStaticMaxRange"},
    {"weaponBoost_rangeMinPercent", "passivePercMinRange", "stats_HullBonus_PassivePercentMinRange"},
    {"weaponBoost_rangeMaxPercent", "passivePercMaxRange", "stats_HullBonus_PassivePercentMaxRange"},
    {"weaponBoost_speedPercent", "passivePercSpeed", "stats_HullBonus_PassivePercentSpeed"},
    {"weaponBoost_damageMatrix.strikers_diffBase", "passiveSquadronDamageBoost", "stats_HullBonus_PassiveDamageStriker"},
    {"weaponBoost_damageMatrix.drones_diffBase", "passiveDroneDamageBoost", "stats_HullBonus_PassiveDamageDrone"},
    {"weaponBoost_damageMatrix.armor_diffBase", "passiveArmorDamageBoost", "stats_WeaponBoost_armorDamage"},
    {"weaponBoost_damageMatrix.gravscreen_diffBase", "weaponBoost_damageMatrix.gravscreen_diffBase", "stats_WeaponBoost_DamageScreen"},
    {"weaponBoost_damageMatrix.gravshield_diffBase", "weaponBoost_damageMatrix.gravshield_diffBase", "stats_Boost_DamageShield_Pos"},
    {"weaponBoost_chainAmount", "passiveChainAmount", "stats_HullBonus_chainingAmount"},
    {"weaponBoost_piercingAmount", "passivePiercingAmount", "stats_HullBonus_piercingAmount"},
    {"weaponBoost_bounceAmount", "passiveBounceAmount", "stats_HullBonus_bouncingAmount"},
    {"weaponBoost_bounceDamageModifier", "passiveBounceDamageModifier", "stats_HullBonus_bouncingDamageModifier"},
    {"weaponBoost_bounceAngle", "passiveBounceAngle", "stats_HullBonus_bouncingAngle"},
    {"weaponBoost_rangeProj", "passiveRangeProj", "stats_HullBonus_rangeProj"},
    {"weaponBoost_rangeProjPercent", "passivePercRangeProj", "stats_HullBonus_rangeProjPercent"},
    {"weaponBoost_wallPiercingAmount", "passiveWallPiercingAmount", "stats_HullBonus_wallPiercingAmount"},
    {"weaponBoost_damagePerShotPercent", "passiveDamagePerShotPercent", "stats_HullBonus_damagePerShotPercent"},
    {"weaponBoost_aoeSize", "passiveAOESize", "stats_HullBonus_aoeSize"},
    {"weaponBoost_aoeSizePercent", "passiveAOESizePerc", "stats_HullBonus_aoeSizePerc"},
    {"weaponBoost_deviationPercent", "passiveDeviationPercent", "stats_HullBonus_spreadPerc"},
    {"weaponBoost_phasicDamagePerShot", "passivePhasicDamagePerShot", "stats_HullBonus_phasicDamagePerShot"},
    {"weaponBoost_phasicDamagePerShotPercent", "passivePhasicDamagePerShotPercent", "stats_HullBonus_phasicDamagePerShotPercent"},
    {"weaponBoost_health", "passiveStrikerHealthBoost", "stats_HullBonus_strikerHealthBoost"},
    {"weaponBoost_healthPercent", "passiveStrikerHealthBoostPerc", "stats_HullBonus_strikerHealthBoostPercent"},
    {"weaponJamming_jamDelayBeforeFire", "bonusJamDelayBeforeFire", "stats_HullBonus_WeaponJamming_delayBeforeFire"},
    {"weaponJamming_jamDelayBeforeFirePerc", "bonusPercJamDelayBeforeFire", "stats_HullBonus_WeaponJamming_delayBeforeFirePercent"},
    {"weaponJamming_jamDelayAfterFire", "bonusJamDelayAfterFire", "stats_HullBonus_WeaponJamming_delayAfterFire"},
    {"weaponJamming_jamDelayAfterFirePerc", "bonusPercJamDelayAfterFire", "stats_HullBonus_WeaponJamming_delayAfterFirePercent"},
    {"weaponJamming_jamBurstDuration", "bonusJamBurstDuration", "stats_HullBonus_WeaponJamming_burstDuration"},
    {"weaponBoost_exBurstDamMod", "passiveBurstDamageMod", "stats_Boost_BeamBurst_damageMultiplier"},
    {"weaponBoost_exBurstDurInt", "passiveBurstDuration", "stats_Boost_BeamBurst_cyclePeriod"},
    {"weaponBoost_exBurstDamModCap", "passiveBurstDamageModCap", "stats_Boost_BeamBurst_damageMultiplierCap"},
    {"weaponBoost_exBurstDurTimeCap", "passiveBurstDurationCap", "stats_Boost_BeamBurst_burstDuration"},
    {"damageResist_jamDelayResist", "passiveJamDelayResist", "stats_HullBonus_PassiveJamDelayResist"},
    {"damageResist_jamBurstDurationResist", "passiveJamBurstDurationResist", "stats_HullBonus_PassiveJamBurstDurationResist"},
    {"dotEffect_damageThreshold", "passiveDotDamageThreshold", "stats_HullBonus_PassiveDotDamageThreshold"},
    {"dotEffect_stackApply", "passiveDotStackApply", "stats_HullBonus_PassiveDotStackApply"},
    {"dotEffect_DPS", "passiveDotDps", "stats_HullBonus_PassiveDotDps"},
    {"dotEffect_dotInterval", "passiveDotInterval", "stats_HullBonus_PassiveDotInterval"},
    {"dotEffect_duration", "passiveDotDuration", "stats_HullBonus_PassiveDotDuration"},
    {"enrage_activationChance", "enrage_activationChance", "stats_enrage_activation_chance"},
    {"enrage_duration", "enrage_duration", "stats_enrage_duration"},
    {"enrage_immunityDuration", "enrage_immunityDuration", "stats_enrage_immunity_duration"},
    {"blind_activationChance", "blind_activationChance", "stats_blind_activation_chance"},
    {"blind_duration", "blind_duration", "stats_blind_duration"},
    {"blind_immunityDuration", "blind_immunityDuration", "stats_blind_immunity_duration"},
    {"blind_rangeDebuffPercent", "blind_rangeDebuffPercent", "stats_blind_range_debuff_percent"},
    {"phaseScreen_health", "passivePhaseScreenHealth", "stats_HullBonus_PhaseHealth"},
    {"phaseScreen_healthPercent", "passivePhaseScreenHealthPerc", "stats_HullBonus_PhaseHealthPerc"},
    {"phaseScreen_phaseChargePercent", "passivePhaseChargePerc", "stats_HullBonus_PhaseChargePerc"},
    {"phaseScreen_phaseDrainPercent", "passivePhaseDrainPerc", "stats_HullBonus_PhaseDrainPerc"},
    {"phaseScreen_rechargeRate", "passivePhaseScreenRechargeRate", "stats_HullBonus_PhaseRechargeRate"},
    {"phaseScreen_rechargeRatePercent", "passivePhaseScreenRechargeRatePercent", "stats_HullBonus_PhaseRechargeRatePercent"},
    {"phaseScreen_rechargeDelay", "passivePhaseScreenRechargeDelay", "stats_HullBonus_PhaseRechargeDelay"},
    {"statusEffect_statusDuration", "statusEffect_statusDuration", ""},
    {"statusEffect_phaseHackCharge", "passivePhaseHackCharge", "stats_HullBonus_PhaseHack_Charge"},
    {"statusEffect_phaseHackChargePercent", "passivePhaseHackChargePercent", "stats_HullBonus_PhaseHack_ChargePercent"},
    {"statusEffect_phaseHackDrain", "passivePhaseHackDrain", "stats_HullBonus_PhaseHack_Drain"},
    {"statusEffect_phaseHackDrainPercent", "passivePhaseHackDrainPercent", "stats_HullBonus_PhaseHack_DrainPercent"},
    {"statusEffect_phaseHackDuration", "passivePhaseHackDuration", "stats_HullBonus_PhaseHack_Duration"},
    {"statusEffect_suppressDamRatio", "passiveAblativeSuppressionDamRatio", "stats_HullBonus_AblativeSuppression_DamRatio"},
    {"statusEffect_suppressDamRatioPercent", "passiveAblativeSuppressionDamRatioPercent", "stats_HullBonus_AblativeSuppression_DamRatioPercent"},
    {"statusEffect_suppressHealRatio", "passiveAblativeSuppressionHealRatio", "stats_HullBonus_AblativeSuppression_HealRatio"},
    {"statusEffect_suppressHealRatioPercent", "passiveAblativeSuppressionHealRatioPercent", "stats_HullBonus_AblativeSuppression_HealRatioPercent"},
    {"statusEffect_suppressHealBonusPercent", "passiveAblativeSuppressionHealBonusPercent", "stats_HullBonus_AblativeSuppression_HealBonusPercent"},
    {"statusEffect_suppressHealShipDeathPercent", "passiveAblativeSuppressionHealShipDeathPercent", "stats_HullBonus_AblativeSuppression_HealShipDeathPercent"},
    {"playerSpawnEffect_spawnedShip", "passivePlayerSpawnShip", ""},
    {"playerSpawnEffect_initialTimer", "passivePlayerSpawnInitialTimer", "stats_HullBonus_PlayerSpawn_InitialTimer"},
    {"playerSpawnEffect_spawnInterval", "passivePlayerSpawnSpawnInterval", "stats_HullBonus_PlayerSpawn_SpawnInterval"},
    {"playerSpawnEffect_defendRange", "passivePlayerSpawnDefendRange", "stats_HullBonus_PlayerSpawn_DefendRange"},
    {"playerSpawnEffect_attackRange", "passivePlayerSpawnAttackRange", "stats_HullBonus_PlayerSpawn_AttackRange"},
    {"playerSpawnEffect_spawnIdle", "passivePlayerSpawnSpawnIdle", "stats_HullBonus_PlayerSpawn_SpawnIdle"},
    {"playerSpawnEffect_spawnWarmUp", "passivePlayerSpawnSpawnWarmUp", "stats_HullBonus_PlayerSpawn_SpawnWarmUp"},
    {"playerSpawnEffect_numPerSpawn", "passivePlayerSpawnNumPerSpawn", "stats_HullBonus_PlayerSpawn_NumPerSpawn"},
    {"playerSpawnEffect_maxAlive", "passivePlayerSpawnMaxAlive", "stats_HullBonus_PlayerSpawn_MaxAlive"},
    {"phaseScreen_resistance.specscreen_diffBase", "passiveScreenResistanceSpec", "stats_HullBonus_Screen_Resistance_Spec"},
    {"phaseScreen_resistance.gravscreen_diffBase", "passiveScreenResistanceGrav", "stats_HullBonus_Screen_Resistance_Grav"},
    {"phaseScreen_resistance.pyroscreen_diffBase", "passiveScreenResistancePyro", "stats_HullBonus_Screen_Resistance_Pyro"},
    {"phaseScreen_resistance.plasmascreen_diffBase", "passiveScreenResistancePlasma", "stats_HullBonus_Screen_Resistance_Plasma"},
    {"phaseScreen_resistance.voiddmgscreen_diffBase", "passiveScreenResistanceVoid", "stats_HullBonus_Screen_Resistance_VoidDmg"},
    {"phaseScreen_resistance.alienscreen_diffBase", "passiveScreenResistanceAlien", "stats_HullBonus_Screen_Resistance_Alien"},
    {"phaseScreen_resistance.blightscreen_diffBase", "passiveScreenResistanceBlight", "stats_HullBonus_Screen_Resistance_Blight"},
    {"shield_resistance.specshield_diffBase", "passiveShieldResistanceSpec", "stats_HullBonus_Shield_Resistance_Spec"},
    {"shield_resistance.gravshield_diffBase", "passiveShieldResistanceGrav", "stats_HullBonus_Shield_Resistance_Grav"},
    {"shield_resistance.pyroshield_diffBase", "passiveShieldResistancePyro", "stats_HullBonus_Shield_Resistance_Pyro"},
    {"shield_resistance.voiddmgshield_diffBase", "passiveShieldResistanceVoid", "stats_HullBonus_Shield_Resistance_VoidDmg"},
    {"shield_resistance.alienshield_diffBase", "passiveShieldResistanceAlien", "stats_HullBonus_Shield_Resistance_Alien"},
    {"shield_resistance.plasmashield_diffBase", "passiveShieldResistancePlasma", "stats_HullBonus_Shield_Resistance_Plasma"},
    {"shield_resistance.specshell_diffBase", "passiveShieldResistanceSpecShell", "stats_HullBonus_Shield_Resistance_SpecShell"},
    {"shield_resistance.gravshell_diffBase", "passiveShieldResistanceGravShell", "stats_HullBonus_Shield_Resistance_GravShell"},
    {"shield_resistance.pyroshell_diffBase", "passiveShieldResistancePyroShell", "stats_HullBonus_Shield_Resistance_PyroShell"},
    {"shield_resistance.alienshell_diffBase", "passiveShieldResistanceAlienShell", "stats_HullBonus_Shield_Resistance_AlienShell"},
    {"shield_resistance.plasmashell_diffBase", "passiveShieldResistancePlasmaShell", "stats_HullBonus_Shield_Resistance_PlasmaShell"},
    {"shield_resistance.voiddmgshell_diffBase", "passiveShieldResistanceVoidDmgShell", "stats_HullBonus_Shield_Resistance_VoidDmgShell"},
    {"spawnNebula_dps", "passiveSpawnNebulaDPS", "stats_spawn_nebula"},
    {"spawnNebula_triggerEvent", "passiveSpawnNebulaTriggerEvent", ""},
    {"spawnNebula_aoeRadius", "passiveSpawnNebulaAOERadius", "stats_HullBonus_SpawnNebula_AOERadius"},
    {"spawnNebula_duration", "passiveSpawnNebulaDuration", "stats_HullBonus_SpawnNebula_Duration"},
    {"phaseSync_range", "passivePhaseSyncRange", "stats_HullBonus_PhaseSync_Range"},
    {"phaseSync_duration", "passivePhaseSyncDuration", "stats_HullBonus_PhaseSync_Duration"},
    {"phaseSync_includeBelowThreshold", "passivePhaseSyncBelowThreshold", "stats_HullBonus_PhaseSync_BelowThreshold"},
    {"phaseSync_cooldown", "passivePhaseSyncCooldown", "stats_HullBonus_PhaseSync_Cooldown"},
    {"phaseTransfer_transferState", "passivePhaseTransferState", ""},
    {"phaseTransfer_transferThreshold", "passivePhaseTransferThreshold", "stats_HullBonus_PhaseTransfer_Threshold"},
    {"phaseTransfer_transferAmount", "passivePhaseTransferAmount", "stats_HullBonus_PhaseTransfer_Amount"},
    {"phaseTransfer_transferAmountPercent", "passivePhaseTransferAmountPercent", "stats_HullBonus_PhaseTransfer_AmountPercent"},
    {"phaseTransfer_transferWhilePhased", "passivePhaseTransferWhilePhased", "stats_HullBonus_PhaseTransfer_WhilePhased"},
    {"phaseTransfer_transferWhenDepleted", "passivePhaseTransferWhenDelepted", "stats_HullBonus_PhaseTransfer_WhenDelepted"},
    // clang-format on
};
// This effect of the table and all those after it apply to weapons.
static constexpr std::string_view FIRST_WEAPON_EFFECT = "weaponBoost_rangeMin";

// If equipment works only under a condition, these stats are shown together with the condition.
static constexpr std::string_view TRIGGERED =
    "speedBoost_speed speedBoost_sideSpeed speedBoost_rearSpeed speedBoost_accel speedBoost_rotation speedBoost_speedPercent "
    "speedBoost_sideSpeedPercent speedBoost_rearSpeedPercent speedBoost_accelPercent speedBoost_rotationPercent "
    "weaponBoost_rangeMin weaponBoost_rangeMax weaponBoost_forceRangeMin weaponBoost_forceRangeMax weaponBoost_speed "
    "weaponBoost_delayBeforeFire weaponBoost_delayAfterFire weaponBoost_shotsPerBurst weaponBoost_burstDuration "
    "weaponBoost_aoeSize weaponBoost_deviation weaponBoost_rangeMinPercent weaponBoost_rangeMaxPercent weaponBoost_speedPercent "
    "weaponBoost_delayBeforeFirePercent weaponBoost_delayAfterFirePercent weaponBoost_shotsPerBurstPercent "
    "weaponBoost_burstDurationPercent weaponBoost_aoeSizePercent weaponBoost_deviationPercent weaponBoost_penetrationMod "
    "weaponBoost_chainAmount weaponBoost_piercingAmount weaponBoost_wallPiercingAmount weaponBoost_bounceAmount "
    "weaponBoost_bounceDamageModifier weaponBoost_bounceAngle weaponBoost_rangeProj weaponBoost_rangeProjPercent "
    "weaponBoost_damagePerShotPercent weaponBoost_forceRangeMinPerc weaponBoost_forceRangeMaxPerc "
    "weaponBoost_damageMatrix.specshield_diffBase weaponBoost_damageMatrix.gravshield_diffBase "
    "weaponBoost_damageMatrix.pyroshield_diffBase weaponBoost_damageMatrix.genshield_diffBase "
    "weaponBoost_damageMatrix.exoshield_diffBase weaponBoost_damageMatrix.voiddmgshield_diffBase "
    "weaponBoost_damageMatrix.blightshield_diffBase weaponBoost_damageMatrix.alienshield_diffBase "
    "weaponBoost_damageMatrix.plasmashield_diffBase weaponBoost_damageMatrix.specnebulashield_diffBase "
    "weaponBoost_damageMatrix.gravnebulashield_diffBase weaponBoost_damageMatrix.pyronebulashield_diffBase "
    "weaponBoost_damageMatrix.gennebulashield_diffBase weaponBoost_damageMatrix.exonebulashield_diffBase "
    "weaponBoost_damageMatrix.voiddmgnebulashield_diffBase weaponBoost_damageMatrix.blightnebulashield_diffBase "
    "weaponBoost_damageMatrix.specscreen_diffBase weaponBoost_damageMatrix.gravscreen_diffBase "
    "weaponBoost_damageMatrix.pyroscreen_diffBase weaponBoost_damageMatrix.voiddmgscreen_diffBase "
    "weaponBoost_damageMatrix.blightscreen_diffBase weaponBoost_damageMatrix.alienscreen_diffBase "
    "weaponBoost_damageMatrix.plasmascreen_diffBase weaponBoost_damageMatrix.armor_diffBase "
    "weaponBoost_damageMatrix.strikers_diffBase weaponBoost_damageMatrix.drones_diffBase "
    "weaponBoost_damageMatrix.specshell_diffBase weaponBoost_damageMatrix.gravshell_diffBase "
    "weaponBoost_damageMatrix.pyroshell_diffBase weaponBoost_damageMatrix.alienshell_diffBase "
    "weaponBoost_damageMatrix.plasmashell_diffBase weaponBoost_damageMatrix.voiddmgshell_diffBase "
    "weaponBoost_damageMatrix.blightshell_diffBase weaponBoost_damageMatrix.specnebulashell_diffBase "
    "weaponBoost_damageMatrix.gravnebulashell_diffBase weaponBoost_damageMatrix.pyronebulashell_diffBase "
    "weaponBoost_damageMatrix.aliennebulashell_diffBase weaponBoost_damageMatrix.plasmanebulashell_diffBase "
    "weaponBoost_damageMatrix.voiddmgnebulashell_diffBase weaponBoost_damageMatrix.blightnebulashell_diffBase "
    "weaponBoost_phasicDamagePerShotPercent weaponBoost_phasicDamagePerShot weaponBoost_healthPercent weaponBoost_health "
    "damageResist_stasisResist damageResist_counterChain damageResist_counterPierce damageResist_counterBounce "
    "damageResist_resistance.spec damageResist_resistance.grav damageResist_resistance.pyro damageResist_resistance.alien "
    "damageResist_resistance.plasma damageResist_resistance.warp damageResist_resistance.voiddmg damageResist_resistance.blight "
    "damageResist_resistance.munitions damageResist_resistance.essence damageResist_resistance.radiation "
    "damageResist_resistance.specNebula damageResist_resistance.gravNebula damageResist_resistance.pyroNebula "
    "damageResist_resistance.alienNebula damageResist_resistance.plasmaNebula damageResist_resistance.warpNebula "
    "damageResist_resistance.voiddmgNebula damageResist_resistance.blightNebula damageResist_bonusResist_liberatus "
    "damageResist_bonusResist_spectre damageResist_bonusResist_astralbarony damageResist_bonusResist_retrocitors "
    "damageResist_bonusResist_retrosyn damageResist_bonusResist_rebellion damageResist_bonusResist_alliance "
    "damageResist_bonusResist_quantumenforcers passiveBonus_thrusterBoost passiveBonus_rangeBoost passiveBonus_dpsBoost "
    "passiveBonus_moduleDamageBoost passiveBonus_shipDamageBoost passiveBonus_phasedBoost passiveBonus_ionBoost "
    "passiveBonus_bonusDmg_corvette passiveBonus_bonusDmg_frigate passiveBonus_bonusDmg_cruiser passiveBonus_bonusDmg_destroyer "
    "passiveBonus_bonusDmg_battleship passiveBonus_bonusDmg_cutter passiveBonus_bonusDmg_carrier "
    "passiveBonus_bonusDmg_battlecruiser passiveBonus_bonusDmg_rogue passiveBonus_bonusDmg_fighter passiveBonus_bonusDmg_titan "
    "passiveBonus_bonusDmg_ranger passiveBonus_bonusDmg_dreadnought passiveBonus_bonusDmg_spawnedship "
    "passiveBonus_bonusDmg_winter passiveBonus_bonusDmg_summer passiveBonus_bonusDmg_autumn passiveBonus_bonusDmg_spring "
    "passiveBonus_bonusDmg_altairian passiveBonus_bonusDmg_ivra passiveBonus_bonusDmg_irsec passiveBonus_bonusDmg_merc "
    "passiveBonus_bonusDmg_umbra passiveBonus_bonusDmg_zovazuder passiveBonus_bonusDmg_liberatus passiveBonus_bonusDmg_spectre "
    "passiveBonus_bonusDmg_astralbarony passiveBonus_bonusDmg_retrocitors passiveBonus_bonusDmg_retrosyn "
    "passiveBonus_bonusDmg_rebellion passiveBonus_bonusDmg_alliance passiveBonus_bonusDmg_quantumenforcers "
    "passiveBonus_boost.spec passiveBonus_boost.grav passiveBonus_boost.pyro passiveBonus_boost.alien passiveBonus_boost.plasma "
    "passiveBonus_boost.warp passiveBonus_boost.voiddmg passiveBonus_boost.blight passiveBonus_boost.blood "
    "passiveBonus_boost.quantum passiveBonus_pvpVictoryRecovery passiveBonus_conditionalActive passiveBonus_multiTargetAmount "
    "passiveBonus_phasicDPSBoost shield_rechargeRate shield_rechargeDelay shield_rechargeRatePercent shield_damageratio.spec "
    "shield_damageratio.grav shield_damageratio.pyro shield_damageratio.alien shield_damageratio.plasma shield_damageratio.warp "
    "shield_damageratio.voiddmg shield_damageratio.blight shield_damageratio.specNebula shield_damageratio.gravNebula "
    "shield_damageratio.pyroNebula shield_damageratio.alienNebula shield_damageratio.plasmaNebula shield_damageratio.warpNebula "
    "shield_damageratio.voiddmgNebula shield_damageratio.blightNebula shield_counterPierce shield_counterChain "
    "shield_rechargeWhenDepleted shield_resistance.specshield_diffBase shield_resistance.gravshield_diffBase "
    "shield_resistance.pyroshield_diffBase shield_resistance.alienshield_diffBase shield_resistance.plasmashield_diffBase "
    "shield_resistance.genshield_diffBase shield_resistance.exoshield_diffBase shield_resistance.voiddmgshield_diffBase "
    "shield_resistance.specshell_diffBase shield_resistance.gravshell_diffBase shield_resistance.pyroshell_diffBase "
    "shield_resistance.alienshell_diffBase shield_resistance.plasmashell_diffBase shield_resistance.voiddmgshell_diffBase "
    "carrierBoost_rangeMax carrierBoost_damagePerSec carrierBoost_rangeBoost carrierBoost_rangeBoostPerc "
    "weaponJamming_jamDelayBeforeFire weaponJamming_jamDelayBeforeFirePerc weaponJamming_jamDelayAfterFire "
    "weaponJamming_jamDelayAfterFirePerc weaponJamming_jamBurstDuration lifeStealArmor_health lifeStealArmor_damRatio "
    "lifeStealArmor_damRatioPercent lifeStealArmor_healRatio lifeStealArmor_healShipDeath lifeStealArmor_defenseRatio "
    "lifeStealArmor_healBonus.spec lifeStealArmor_healBonus.grav lifeStealArmor_healBonus.pyro lifeStealArmor_healBonus.alien "
    "lifeStealArmor_healBonus.plasma lifeStealArmor_healBonus.warp lifeStealArmor_healBonus.voiddmg "
    "lifeStealArmor_healBonus.blight damageResist_jamDelayResist damageResist_jamBurstDurationResist "
    "statusEffect_stasisAmountSpeed statusEffect_stasisAmountSideSpeed statusEffect_stasisAmountRearSpeed "
    "statusEffect_stasisAmountTurnSpeed statusEffect_stasisDuration statusEffect_shieldDamageSplit.spec "
    "statusEffect_shieldDamageSplit.grav statusEffect_shieldDamageSplit.pyro statusEffect_shieldDamageSplit.alien "
    "statusEffect_shieldDamageSplit.plasma statusEffect_shieldDamageSplit.warp statusEffect_shieldDamageSplit.voiddmg "
    "statusEffect_shieldDamageSplit.blight statusEffect_disableShields statusEffect_disableWalls statusEffect_phaseHackCharge "
    "statusEffect_phaseHackChargePercent statusEffect_phaseHackDrain statusEffect_phaseHackDrainPercent "
    "statusEffect_statusDuration statusEffect_phaseHackDuration statusEffect_cooldown statusEffect_suppressDamRatio "
    "statusEffect_suppressDamRatioPercent statusEffect_suppressHealRatio statusEffect_suppressHealRatioPercent "
    "statusEffect_suppressHealBonusPercent statusEffect_suppressHealShipDeath statusEffect_suppressShieldRegen "
    "statusEffect_suppressShieldRegenPerc statusEffect_suppressRechargeDelay statusEffect_suppressRechargeDelayPerc "
    "statusEffect_suppressShieldRegenDuration statusEffect_vulnerableDamageModifier statusEffect_vulnerableDuration "
    "damageAllocation_dmgAlloc damageAllocation_includeStatusEffect damageAllocation_shouldStack damageAllocation_restriction "
    "damageAllocation_damageTypeRestriction damageAllocation_weaponTypeRestriction damageAllocation_factionRestriction "
    "dotEffect_damageThreshold dotEffect_damageThresholdPercent dotEffect_stackApply phaseScreen_health "
    "phaseScreen_healthPercent phaseScreen_phaseCharge phaseScreen_phaseChargePercent phaseScreen_phaseDrain "
    "phaseScreen_phaseDrainPercent phaseScreen_damageratio.spec phaseScreen_damageratio.grav phaseScreen_damageratio.pyro "
    "phaseScreen_damageratio.alien phaseScreen_damageratio.plasma phaseScreen_damageratio.warp phaseScreen_damageratio.voiddmg "
    "phaseScreen_damageratio.blight phaseScreen_damageratio.specNebula phaseScreen_damageratio.gravNebula "
    "phaseScreen_damageratio.pyroNebula phaseScreen_damageratio.alienNebula phaseScreen_damageratio.plasmaNebula "
    "phaseScreen_damageratio.warpNebula phaseScreen_damageratio.voiddmgNebula phaseScreen_damageratio.blightNebula "
    "phaseScreen_resistance.specscreen_diffBase phaseScreen_resistance.gravscreen_diffBase "
    "phaseScreen_resistance.pyroscreen_diffBase phaseScreen_resistance.plasmascreen_diffBase "
    "phaseScreen_resistance.voiddmgscreen_diffBase phaseScreen_resistance.alienscreen_diffBase "
    "phaseScreen_resistance.blightscreen_diffBase phaseScreen_rechargeRate phaseScreen_rechargeRatePercent "
    "phaseScreen_rechargeDelay phaseScreen_rechargeWhilePhased phaseScreen_rechargeWhenDepleted phaseSync_range "
    "phaseSync_cooldown phaseSync_duration phaseSync_includeBelowThreshold phaseTransfer_transferState "
    "phaseTransfer_transferThreshold phaseTransfer_transferAmount phaseTransfer_transferAmountPercent "
    "phaseTransfer_transferWhilePhased phaseTransfer_transferWhenDepleted playerSpawnEffect_initialTimer "
    "playerSpawnEffect_spawnInterval playerSpawnEffect_defendRange playerSpawnEffect_attackRange playerSpawnEffect_spawnIdle "
    "playerSpawnEffect_spawnWarmUp playerSpawnEffect_numPerSpawn playerSpawnEffect_maxAlive "
    "playerSpawnEffect_showDetailsAutomatically enrage_activationChance enrage_duration enrage_immunityDuration "
    "blind_activationChance blind_duration blind_immunityDuration blind_rangeDebuffPercent";

// Gives the names in TRIGGERED as a sorted list. It is made on the first call and shared by all
// later ones, so the long text is split and sorted just once. The entries are views into
// TRIGGERED, which is a constant and outlives them.
static const std::vector<std::string_view>& TriggerFields() {
    static const std::vector<std::string_view> fields = [] {
        std::vector<std::string_view> all = Split(TRIGGERED, ' ');
        // CanDependOnCondition looks names up with a binary search, which gives wrong answers on
        // an unsorted list. TRIGGERED itself is grouped by subject and not by alphabet
        // ("speedBoost_speed" comes before "damageResist_stasisResist"), so new names can be added
        // to it at any place.
        std::ranges::sort(all);
        return all;
    }();
    return fields;
}

// Removes the name of a container such as "carrierBoostItem" from the beginning of a path. The stats in these
// containers have the same names as a ship's own stats.
static std::string_view WithoutBoostContainer(std::string_view path) {
    // The dot belongs to the prefix. "carrierBoostItem.speedBoost_speed" becomes
    // "speedBoost_speed", but the bare name "carrierBoostItem" is left as it is, which is why
    // CanContainConditionalStats has to test for it separately. The result is a view into the
    // characters of `path` and must not outlive them.
    for (std::string_view carrier : {"carrierBoostItem.", "mindControlBoostItem."})
        if (path.starts_with(carrier)) return path.substr(carrier.size());
    return path;
}

// Tells whether a stat belongs to those that are shown together with a condition. The whole name
// has to match: "damageResist_resistance.spec" is found, while "damageResist_resistance" alone
// isn't. For such containers there is CanContainConditionalStats. ApplyToHull uses this to leave
// out the lines that would otherwise appear a second time without their condition.
bool CanDependOnCondition(std::string_view path) {
    return std::ranges::binary_search(TriggerFields(), WithoutBoostContainer(path));
}

// The counterpart of CanDependOnCondition for a path that may be just a part of a stat's name,
// such as the container "shield_resistance", which is found in
// "shield_resistance.specshield_diffBase". It answers whether looking inside the container can be
// worthwhile, not whether a conditional stat is really there.
bool CanContainConditionalStats(std::string_view path) {
    // These two containers hold stats under a ship's own names, so they can contain conditional
    // ones although their own names don't occur in TRIGGERED. Without this line the search below
    // would answer no for them, and their contents would be passed over.
    if (path == "carrierBoostItem" || path == "mindControlBoostItem") return true;
    // A part of a name can't be looked up by binary search, so this goes through the whole list
    // until a field contains the path.
    return std::ranges::any_of(TriggerFields(),
        [inner = WithoutBoostContainer(path)](std::string_view field) { return Contains(field, inner); });
}

// Turns the table into rows without "*": a plain row is copied, and a "*" row becomes one row for
// every member, at the same place in the order. The caller owns `texts`, where the new names are
// stored, and has to keep it alive and unchanged for as long as it uses the rows.
static std::vector<HiddenEffect> AllEffects(std::vector<std::string>& texts) {
    std::vector<HiddenEffect> effects;
    // Short strings usually keep their characters inside the string object itself, so a vector
    // that grows and moves its elements would leave the views in the rows dangling. At present 347
    // texts are made: three for each of the 103 members of the rows with a line, and two for each
    // of the 19 members in RESISTED, whose empty text has no "*". If the table ever needs more
    // than 1000, this number must grow with it.
    texts.reserve(1000);  // the rows point to these texts, so the vector must never move them
    // Puts a member in the place of the "*". With the pattern "passivePerc*Resist" and the member
    // "Spec" it stores "passivePercSpecResist" in `texts` and returns a view of it. A pattern
    // without "*" is returned unchanged and takes no room in `texts`; its view points to a
    // literal, which lives as long as the program. Just the first "*" is replaced, so a pattern
    // may have no more than one.
    const auto fill = [&](std::string_view pattern, std::string_view member) -> std::string_view {
        const size_t star = pattern.find('*');
        return star == std::string_view::npos
            ? pattern
            : std::string_view(texts.emplace_back(std::string(pattern).replace(star, 1, member)));
    };
    for (const HiddenEffect& effect : EFFECTS) {
        // A row without members is complete already, and its views point to literals, so it can be
        // copied without storing new text.
        if (effect.Members.empty()) {
            effects.push_back(effect);
            continue;
        }
        for (std::string_view member : Split(effect.Members, ' ')) {
            // The part before "=" goes into `From`, the part after it into `To` and `Text`. For
            // "titan=Titan" `middle` is 5, which gives "titan" and "Titan". A member without "="
            // would also work and use one spelling for both: `middle` is then the largest possible
            // number, so the first part is the whole member, and `middle + 1` wraps around to 0,
            // so the second part is the whole member too.
            const size_t middle = member.find('=');
            effects.push_back({fill(effect.From, member.substr(0, middle)), fill(effect.To, member.substr(middle + 1)),
                fill(effect.Text, member.substr(middle + 1))});
        }
    }
    return effects;
}

// Returns the title for the lines about weapons: the kind of weapon that the equipment improves.
static std::string WeaponTitle(DefinitionBuild& build, const Context& equipment) {
    // Without a category there is nothing to compare with. The types are then not searched at all,
    // because an empty category would also equal that of every damage type which doesn't state
    // one, and the title would come from an unrelated type.
    const std::string type = TextIn(equipment, "boostCategoryType");
    const Context* types = type.empty() ? nullptr : build.Root().Exists("damageTypes");
    std::string title;
    // The search doesn't stop at the first match, so if several damage types name the same
    // category, the last one in the order of the keys gives the title. If none matches, or the
    // game data has no damage types, the title stays empty, which ApplyToHull takes as "no title".
    if (types)
        for (std::string_view id : types->Keys())
            if (const Context* entry = types->Exists(id); entry && TextIn(*entry, "targetBoostCategoryType") == type)
                title = TextIn(*entry, "statString");
    return title;
}

// Goes through all effects once for one piece of equipment, copies the values to the hull and adds
// the lines to `passiveBoostStats`. With `isConditional` the numbers handled by the last branch
// are not written to the hull, since they don't hold all the time; they are just shown, and even
// that is left out if CanDependOnCondition says that they are shown with their condition
// elsewhere.
static void ApplyToHull(DefinitionBuild& build, Context& hull, const Context& equipment, bool isConditional) {
    // Both variables are static, so the table is expanded on the first call and then reused for
    // every hull. `texts` has to be declared first: AllEffects fills it while the rows are being
    // made, and the rows keep pointing into it afterwards. Making it an ordinary local variable
    // would leave all expanded rows with dangling views after the first call.
    static std::vector<std::string> texts;
    static const std::vector<HiddenEffect> EFFECTS_OF_ALL = AllEffects(texts);
    // The schema tells how each target key has to be stored: as text, as a container, as an
    // integer or as a real number. The table doesn't say this itself, so a new row needs no type,
    // but it depends on the key being declared correctly in the schema.
    const Schema& schema = Schema::Get("HullObjectContext");
    const Ref<ContextStaticStringList> lines = hull.Get<ContextStaticStringList>("passiveBoostStats");
    // Writes the reference to a text, not the text itself: "stats_dot" is added as
    // "[/s.stats_dot]". Rows with an empty text end here without a line, so the branches below can
    // call this without checking first.
    const auto show = [&](std::string_view text) {
        if (!text.empty()) lines->SetItem("NEW", fmt::format("[/s.{}]", text));
    };
    // Both belong to one piece of equipment and start anew with the next one. Each piece can
    // therefore have a weapon title of its own, but not more than one.
    bool isForWeapons = false, hasTitle = false;
    for (const HiddenEffect& effect : EFFECTS_OF_ALL) {
        // Once the marker row is reached this stays true for the rest of the table. It is set
        // before the branches, because it depends on the position in the table and not on the
        // value: equipment without `weaponBoost_rangeMin` still needs its title for the later
        // rows. If the marker row were renamed without changing FIRST_WEAPON_EFFECT, no title
        // would ever be shown.
        isForWeapons = isForWeapons || effect.From == FIRST_WEAPON_EFFECT;
        // The slot is negative for a key that the schema doesn't have, for example "resist.spec",
        // which names an entry inside `resist`. KindOf must be asked only about a real slot, so
        // the kind is fixed here for the others.
        const int slot = schema.SlotOf(effect.To);
        // A key that the schema doesn't know is the path of a real number inside a container.
        const Schema::Kind kind = slot < 0 ? Schema::Kind::FLOAT : schema.KindOf(slot);
        // A missing value counts as 0, and 0 means that the equipment doesn't have the effect.
        // Negative values are effects like any other. The number is read for every row, but rows
        // whose target is text or a container ignore it and read the text of the same key instead.
        const float value = equipment.GetValueOrElse(effect.From, 0.0f);
        // This effect needs two values of the equipment, the damage and its type, and so can't be
        // described by a row alone. The type becomes the key inside the container: a value of 50
        // with the type "pyro" is stored as "pyro" = 50 in `passiveSpawnNebulaDPS`. If one of the
        // two is missing, nothing is stored or shown. It has to be tested before the kind of the
        // key, as the next branch would store a text in place of the damage.
        if (effect.To == "passiveSpawnNebulaDPS") {
            const std::string type = TextIn(equipment, "spawnNebula_damageType");
            if (value == 0 || type.empty()) continue;
            hull.Get(effect.To)->SetItem(type, value);
            show(effect.Text);
        } else if (kind == Schema::Kind::TEXT || kind == Schema::Kind::NODE) {
            // For these kinds an empty text, not the number 0, means that the effect is missing.
            const std::string text = TextIn(equipment, effect.From);
            if (text.empty()) continue;
            // A key that holds text gets the text itself. A container is used like a set: the text
            // becomes a key in it with the value 1, so a container can hold several such names
            // side by side.
            if (kind == Schema::Kind::TEXT) hull.SetItem(effect.To, text);
            else hull.Get(effect.To)->SetItem(text, 1);
            // Conditional equipment passes this test just for stats that are not in TRIGGERED. For
            // instance `passiveBonus_armorBoost` isn't listed there, so its line is added here,
            // while `passiveBonus_thrusterBoost` is listed and skipped. Permanent equipment passes
            // with every value other than 0.
            show(effect.Text);
        } else if (value != 0 && !(isConditional && CanDependOnCondition(effect.From))) {
            // Most keys take the value as it is, with a start of 0. `turretRangeModifier` is a
            // factor while the equipment states just the increase, so a boost of 0.25 is stored as
            // 1.25. For the stasis resistance the equipment can bring its own offset, which is
            // added in the same way: a value of 0.5 and an offset of 0.1 give 0.6. The test above
            // looks at the value without the start, so an offset alone has no effect.
            float start = 0;
            if (effect.From == "passiveBonus_rangeBoost") start = 1;
            else if (effect.From == "damageResist_stasisResist")
                start = equipment.GetValueOrElse("damageResist_stasisResistOffset", 0.0f);
            // The value is written without reading what the hull has under this key, so two pieces
            // of hidden equipment with the same effect are not added up here. Keys that the schema
            // declares as integers get an integer, all others that reach this point a real number.
            if (!isConditional && kind == Schema::Kind::INT) hull.SetItem(effect.To, ToInt(value + start));
            else if (!isConditional) hull.SetItem(effect.To, value + start);
            // The title has to come directly before the first line about weapons, so it is added
            // as late as possible. Rows without text don't count, or a title could stand there
            // with no line below it. If WeaponTitle finds nothing, `hasTitle` stays false and the
            // next line asks again, with the same result.
            if (isForWeapons && !hasTitle && !effect.Text.empty()) {
                const std::string title = WeaponTitle(build, equipment);
                hasTitle = !title.empty();
                if (hasTitle) lines->SetItem("NEW", title);
            }
            // The row for the weapon mass has no text in the table, so other ships get the value
            // without a line. For a hull of the category "carrier" the line about squadrons is
            // shown instead. The category is read from the hull and not from the equipment.
            const bool isForSquadrons = effect.From == "passiveBonus_percentWeaponMass"
                && TextIn(hull, "hullCategory") == "carrier";
            show(isForSquadrons ? "stats_HullBonus_PassivePercentSquadronMass" : effect.Text);
        }
    }
}

// Handles one piece of equipment in two independent steps. First its effects are passed on: a hull
// gets everything in the table through ApplyToHull, a module just the damage boost. Then its
// carrier boost, if it has one, is linked and described. `carrier` is the ship or module that has
// the equipment, whether or not it is a carrier in the sense of the game.
static void ApplyHidden(
    DefinitionBuild& build, Context& carrier, const Context& equipment, bool isHull, bool isConditional) {
    const std::string category = TextIn(equipment, "category"), effects = TextIn(equipment, "effects"),
                      boostId = TextIn(equipment, "carrierBoost_type");
    // Equipment without a category is skipped completely, including its effects and its carrier
    // boost.
    if (category.empty()) return;
    // The table is used if `effects` names at least one of these two groups. Once that is so,
    // ApplyToHull checks every row, also those of other groups such as `shield_` or `dotEffect_`,
    // and relies on their values being 0 or empty where the equipment doesn't use them.
    const bool hasEffects = Contains(effects, "passiveBonus") || Contains(effects, "weaponBoost");
    const float damage = equipment.GetValueOrElse("passiveBonus_dpsBoost", 0.0f);
    // `isConditional` matters for hulls alone, because SetupHiddenEquipment never reads
    // conditional equipment of a module. That is why the other branch can write the damage boost
    // without asking.
    if (hasEffects && isHull) ApplyToHull(build, carrier, equipment, isConditional);
    else if (hasEffects && damage != 0) {
        // A module keeps the boost under the name it has in the equipment, unlike a hull, where
        // the same value goes to `passiveDPSBoost`. The line differs as well and is therefore
        // written here and not taken from the table.
        carrier.SetItem("passiveBonus_dpsBoost", damage);
        carrier.Get<ContextStaticStringList>("passiveBoostStats")->SetItem("NEW", "[/s.stats_Stack_dpsBoost]");
    }
    // `boostId` names another object, which holds the stats of the boost. The link is set only if
    // that object exists, so there is never a `carrierBoostItem` that leads nowhere. This is done
    // for modules too, and doesn't depend on `effects`. Stats reached through the link have paths
    // that begin with "carrierBoostItem.", the prefix that WithoutBoostContainer removes.
    const Context* boost = boostId.empty() ? nullptr : build.Root().Exists("objects." + boostId);
    if (boost) carrier.SetItem("carrierBoostItem", LinkToDefinition(boostId));
    // Chooses whose name and description are shown for the boost. Normally it is the linked
    // object, and that only for a hull whose equipment has effects. Equipment that is itself of
    // the category "carrierboost", in upper or lower case, describes the boost itself and takes
    // precedence over the linked object, for modules as well as hulls. If neither applies, the
    // three keys below are left untouched.
    const Context* named = hasEffects && isHull ? boost : nullptr;
    if (EqualIgnoringCase(category, "carrierboost")) named = &equipment;
    if (!named) return;
    carrier.SetItem("carrierBoost", TextIn(*named, "name"));
    carrier.SetItem("carrierBoostDesc", TextIn(*named, "description"));
    // The range comes from the equipment even when the name and description come from the linked
    // object, and is 0 if the equipment doesn't state one.
    carrier.SetItem("carrierBoostRange", equipment.GetValueOrElse("carrierBoost_rangeMax", 0));
}

// The entry point: reads the ids of the hidden equipment from the ship or module and applies each
// piece in the order of the list. The order is visible in the result, because each piece adds its
// lines behind those of the one before.
void SetupHiddenEquipment(DefinitionBuild& build, Context& carrier, bool isHull) {
    // Permanent equipment comes first, so its lines stand above those of the conditional
    // equipment. The second round is for hulls; for a module `hiddenConditionalEquipment` isn't
    // read.
    for (bool isConditional : {false, true}) {
        if (isConditional && !isHull) continue;
        // The text needs a variable of its own. The parts that Split returns are views into it, so
        // it must live until the inner loop has ended; passing the result of TextIn directly to
        // Split would destroy the text before the first id is used.
        const std::string ids = TextIn(carrier, isConditional ? "hiddenConditionalEquipment" : "hiddenEquipment");
        for (std::string_view id : Split(ids, ';')) {
            // An empty id arises from an empty list or from a ";" at the end, and would otherwise
            // ask for the path "objects." without a name. Ids that the game data doesn't have are
            // passed over too, and the rest of the list is still applied.
            const Context* equipment = id.empty() ? nullptr : build.Root().Exists("objects." + std::string(id));
            if (equipment) ApplyHidden(build, carrier, *equipment, isHull, isConditional);
        }
    }
}

}  // namespace qd
