/*
 * Holds the table of stat groups and answers lookups on it: from an object to the groups it has
 * stats of, and from a stat or a context key to its group. The table is turned into a vector of
 * items once, when StatsOverflowData is built, and the lookups hand out pointers into that vector,
 * so a result must not be used after its StatsOverflowData is gone. An item's keys start in table
 * order and are sorted in place at the first request made once the stat categories are there.
 * Searches run from the front, so where groups share a key, the earlier row wins.
 */
#include "Game/Data/StatsOverflowData.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// Row order matters: stats_Equip_AblativeDamage is in both the "ablative" and the
// "defense_ablative" row, and a search by stat gives "ablative", which comes first. StatKey and
// ContextKey differ from row to row, but Type doesn't: "phase_hack" and "dot" each have two rows.
// Long lists are adjacent literals, which the language joins with nothing in between, so a piece
// that is followed by another must end with a blank, or two keys fuse into one. The named fields
// must keep their order in Row, and those left out stay empty or false.
static constexpr StatsOverflowDataItem::Row ROWS[] = {
    {.Type = "restriction", .StatKey = "stats_restricted", .ContextKey = "equipRestrictionType"},
    {.Type = "primeshift",
        .StatKey = "stats_primeshift",
        .ContextKey = "statsPopupPrimeshift",
        .Keys = "stats_primeShift_triggerThreshold stats_primeShift_chargeRateAtk stats_primeShift_chargeRateDef "
                "stats_primeShift_chargeRateTimer stats_primeShift_drainRate stats_primeShift_drainRateTimer"},
    {.Type = "chain",
        .StatKey = "stats_chaining",
        .ContextKey = "statsPopupChain",
        .Keys =
            "stats_EnergyWeaponChain_maxDPS stats_Weapon_Chain stats_Weapon_ChainRadius stats_Weapon_ChainDamageModifier"},
    {.Type = "bounce",
        .StatKey = "stats_bouncing",
        .ContextKey = "statsPopupBounce",
        .Keys =
            "stats_Weapon_BounceMaxDPS stats_Weapon_Bounce stats_Weapon_BounceCount stats_Weapon_BounceRange "
            "stats_Weapon_BounceAngle stats_Weapon_BounceProjRange stats_Weapon_BounceDamageModifier stats_Weapon_BounceAngle "
            "stats_HullBonus_bouncingAmount stats_HullBonus_bouncingDamageModifier stats_HullBonus_bouncingAngle "
            "stats_WeaponBoost_bounceAmount stats_WeaponBoost_bounceDamageModifier stats_WeaponBoost_bounceAngle"},
    {.Type = "beam",
        .StatKey = "stats_beamburst",
        .ContextKey = "statsPopupBeamBurst",
        .Keys =
            "stats_BeamBurst_damageMultiplier stats_BeamBurst_damageIntervalTime stats_BeamBurst_damageMultiplierCap "
            "stats_BeamBurst_damageBurstDuration stats_ProjectileBurst_damageMultiplier stats_ProjectileBurst_damageBurstDuration"},
    {.Type = "ablative",
        .StatKey = "stats_ablative",
        .ContextKey = "statsPopupAblative",
        .Keys =
            "stats_Equip_AblativeRecoveryCombined stats_Equip_AblativeSpecRecoveryCombined "
            "stats_Equip_AblativePyroRecoveryCombined stats_Equip_AblativeGravRecoveryCombined "
            "stats_Equip_AblativeAlienRecoveryCombined stats_Equip_AblativeBlightRecoveryCombined "
            "stats_Equip_AblativeVoidRecoveryCombined stats_Equip_AblativeDamage stats_Equip_AblativeDamagePercent "
            "stats_Equip_AblativeDefense stats_Equip_AblativeRecovery stats_Equip_AblativeSpecRecovery "
            "stats_Equip_AblativePyroRecovery stats_Equip_AblativeGravRecovery stats_Equip_AblativeAlienRecovery "
            "stats_Equip_AblativeBlightRecovery stats_Equip_AblativeVoidRecovery stats_Equip_AblativeShipRecovery "
            "stats_HullBonus_LifeSteal_health stats_HullBonus_LifeSteal_defenseRatio stats_HullBonus_LifeSteal_damageRatio "
            "stats_HullBonus_LifeSteal_damageRatioPercent stats_HullBonus_LifeSteal_healRatio "
            "stats_HullBonus_LifeSteal_PassiveSpecHealBonus stats_HullBonus_LifeSteal_PassivePyroHealBonus "
            "stats_HullBonus_LifeSteal_PassiveGravHealBonus stats_HullBonus_LifeSteal_PassiveAlienHealBonus "
            "stats_HullBonus_LifeSteal_PassiveBlightHealBonus stats_HullBonus_LifeSteal_PassiveVoidHealBonus "
            "stats_HullBonus_LifeSteal_healShipDeath stats_HullBonus_LifeSteal_PassiveRadiationHealBonus "
            "stats_HullBonus_LifeSteal_PassiveMunitionsnHealBonus stats_HullBonus_LifeSteal_PassiveEssenceHealBonus "
            "stats_Equip_AblativeRadiationRecovery stats_Equip_AblativeMunitionsRecovery stats_Equip_AblativeEssenceRecovery "
            "stats_Equip_AblativeRadiationRecoveryCombined stats_Equip_AblativeEssenceRecoveryCombined "
            "stats_Equip_AblativeMunitionsRecoveryCombined"},
    {.Type = "stack",
        .StatKey = "stats_stackbonus",
        .ContextKey = "statsPopupStackBonus",
        .Keys =
            "stats_Stack_MaxStacks stats_Stack_DPSPercent stats_Stack_dpsBoost stats_Stack_AOESizePercent stats_Stack_ShipDamage "
            "stats_Stack_BlightDamage stats_Stack_Stasis stats_Stack_StasisDuration stats_Stack_JamDelayBeforeFirePerc "
            "stats_Stack_JamDelayAfterFirePerc stats_Stack_JamBurstDuration stats_Stack_SpeedPercent "
            "stats_Stack_ShipRotationPercent stats_Stack_ShieldBoostAllDefense stats_Stack_DelayBeforeFirePercent "
            "stats_Stack_DelayAfterFirePercent"},
    {.Type = "resistances",
        .StatKey = "stats_resistance",
        .ContextKey = "statsPopupResistance",
        .Keys =
            "stats_Spec_Resist stats_Grav_Resist stats_Pyro_Resist stats_Alien_Resist stats_Plasma_Resist stats_VoidDmg_Resist "
            "stats_Blight_Resist stats_Warp_Resist stats_Resist_Chain stats_Resist_Pierce stats_Resist_JamDelay "
            "stats_Resist_JamBurstDuration stats_HullBonus_PassiveResistSpec stats_HullBonus_PassiveResistGrav "
            "stats_HullBonus_PassiveResistPyro stats_HullBonus_PassiveResistAlien stats_HullBonus_PassiveResistPlasma "
            "stats_HullBonus_PassiveResistVoidDmg stats_HullBonus_PassiveResistBlight stats_HullBonus_PassiveResistBlood "
            "stats_HullBonus_PassiveResistMunitions stats_HullBonus_PassiveResistEssence stats_HullBonus_PassiveResistRadiation "
            "stats_HullBonus_PassiveResistSpecNebula stats_HullBonus_PassiveResistGravNebula "
            "stats_HullBonus_PassiveResistPyroNebula stats_HullBonus_PassiveResistAlienNebula "
            "stats_HullBonus_PassiveResistPlasmaNebula stats_HullBonus_PassiveResistBlightNebula "
            "stats_HullBonus_PassiveResistVoidDmgNebula stats_HullBonus_PassiveResistWarpNebula "
            "stats_HullBonus_PassiveCounterChain stats_HullBonus_PassiveCounterPierce stats_HullBonus_PassiveCounterBounce "
            "stats_HullBonus_PassiveResistCorvette stats_HullBonus_PassiveResistFrigate stats_HullBonus_PassiveResistCruiser "
            "stats_HullBonus_PassiveResistDestroyer stats_HullBonus_PassiveResistBattleship stats_HullBonus_PassiveResistCutter "
            "stats_HullBonus_PassiveResistCarrier stats_HullBonus_PassiveResistBattleCruiser stats_HullBonus_PassiveResistRogue "
            "stats_HullBonus_PassiveResistFighter stats_HullBonus_PassiveResistTitan stats_HullBonus_PassiveResistRanger "
            "stats_HullBonus_PassiveResistDreadnought stats_HullBonus_PassiveResistSpawnedShip "
            "stats_HullBonus_PassiveResistAltairian stats_HullBonus_PassiveResistIvra stats_HullBonus_PassiveResistIrsec "
            "stats_HullBonus_PassiveResistMerc stats_HullBonus_PassiveResistUmbra stats_HullBonus_PassiveResistZovazuder "
            "stats_HullBonus_PassiveResistLiberatus stats_HullBonus_PassiveResistSpectre stats_HullBonus_PassiveResistBarony "
            "stats_HullBonus_PassiveResistRetrocitors stats_HullBonus_PassiveResistRetrosyn "
            "stats_HullBonus_PassiveResistRebellion stats_HullBonus_PassiveResistAlliance "
            "stats_HullBonus_PassiveResistQuantumEnforcers stats_HullBonus_PassiveResistIvraExpeditionary "
            "stats_HullBonus_PassiveResistGuardians stats_HullBonus_PassiveResistSaprophyte stats_HullBonus_PassiveResistAssault "
            "stats_HullBonus_PassiveResistInterceptor stats_HullBonus_PassiveResistJuggernaut "
            "stats_HullBonus_PassiveResistLinebreaker stats_HullBonus_PassiveResistGunship "
            "stats_HullBonus_PassiveResistSkirmisher"},
    {.Type = "disruption",
        .StatKey = "stats_disruption",
        .ContextKey = "statsPopupDisruption",
        .Keys =
            "stats_ShieldDisruption_Spec stats_ShieldDisruption_Grav stats_ShieldDisruption_Pyro stats_ShieldDisruption_Alien "
            "stats_ShieldDisruption_Plasma stats_ShieldDisruption_VoidDmg stats_ShieldDisruption_Blight "
            "stats_ShieldDisruption_Warp"},
    {.Type = "dot",
        .StatKey = "stats_dot",
        .ContextKey = "statsPopupDot",
        .Keys =
            "stats_HullBonus_PassiveDotDamageThreshold stats_HullBonus_PassiveDotStackApply stats_HullBonus_PassiveDotDps "
            "stats_HullBonus_PassiveDotInterval stats_HullBonus_PassiveDotDuration stats_HullBonus_PassiveDotDamage_Spec "
            "stats_HullBonus_PassiveDotDamage_Grav stats_HullBonus_PassiveDotDamage_Pyro stats_HullBonus_PassiveDotDamage_Alien "
            "stats_HullBonus_PassiveDotDamage_Void stats_HullBonus_PassiveDotDamage_Plasma "
            "stats_HullBonus_PassiveDotDamage_Blight"},
    {.Type = "surgeCore",
        .StatKey = "stats_surge_core",
        .ContextKey = "statsPopupSurgeCore",
        .Keys =
            "stats_SurgeCore_Triggers stats_SurgeCore_DPS stats_SurgeCore_AOERadius stats_SurgeCore_DamageType_Spec "
            "stats_SurgeCore_DamageType_Grav stats_SurgeCore_DamageType_Pyro stats_SurgeCore_DamageType_Alien "
            "stats_SurgeCore_DamageType_Void stats_SurgeCore_DamageType_Plasma stats_SurgeCore_DamageType_Blight"},
    {.Type = "defense_shield",
        .StatKey = "stats_defense_shield",
        .ContextKey = "statsPopupDefenseShield",
        .IsShipFactoryDefenseData = true,
        .Keys =
            "stats_Shield_Energy stats_Shield_Recharge stats_Shield_RechargeDelay stats_Shield_RechargeWhenDepleted "
            "stats_Shield_EnergyDefense stats_Shield_EnergyResist stats_Shield_ProjectileResist stats_Shield_ExplosiveResist "
            "stats_Shield_AlienResist stats_Shield_PlasmaResist stats_Shield_VoiddmgResist stats_Shield_GenericResist "
            "stats_Shield_ExophaseResist"},
    {.Type = "defense_ablative",
        .StatKey = "stats_defense_ablative",
        .ContextKey = "statsPopupDefenseAblative",
        .IsShipFactoryDefenseData = true,
        .Keys =
            "stats_Equip_AblativeArmor stats_Equip_AblativeDamage stats_Equip_AblativeDefense stats_Equip_AblativeRecovery "
            "stats_Equip_AblativeSpecRecovery stats_Equip_AblativePyroRecovery stats_Equip_AblativeGravRecovery "
            "stats_Equip_AblativeAlienRecovery stats_Equip_AblativeBlightRecovery stats_Equip_AblativeVoidRecovery "
            "stats_Equip_AblativeShipRecovery"},
    {.Type = "defense_screen",
        .StatKey = "stats_defense_screen",
        .ContextKey = "statsPopupDefenseScreen",
        .IsShipFactoryDefenseData = true,
        .Keys =
            "stats_Screen_Energy stats_Screen_GenericDefense stats_Screen_EnergyResist stats_Screen_ProjectileResist "
            "stats_Screen_ExplosiveResist stats_Screen_AlienResist stats_Screen_PlasmaResist stats_Screen_VoiddmgResist "
            "stats_Screen_BlightResist"},
    {.Type = "defense_fleet",
        .StatKey = "stats_defense_fleet",
        .ContextKey = "statsPopupDefenseFleet",
        .Keys =
            "stats_defense_shield stats_defense_ablative stats_defense_screen stats_Screen_Charge stats_Screen_Drain"},
    {.Type = "phase_hack",
        .StatKey = "stats_phase_hack_charge",
        .ContextKey = "statsPopupPhaseHackCharge",
        .Keys =
            "stats_HullBonus_PhaseHack_Charge stats_HullBonus_PhaseHack_ChargePercent stats_HullBonus_PhaseHack_Duration "
            "stats_Equip_PhaseHack_Charge stats_Equip_PhaseHack_ChargePercent stats_Equip_PhaseHack_Duration"},
    {.Type = "phase_hack",
        .StatKey = "stats_phase_hack_drain",
        .ContextKey = "statsPopupPhaseHackDrain",
        .Keys =
            "stats_HullBonus_PhaseHack_Drain stats_HullBonus_PhaseHack_DrainPercent stats_HullBonus_PhaseHack_Duration "
            "stats_Equip_PhaseHack_Drain stats_Equip_PhaseHack_DrainPercent stats_Equip_PhaseHack_Duration"},
    {.Type = "ablative_suppression",
        .StatKey = "stats_ablative_suppression",
        .ContextKey = "statsPopupAblativeSuppression",
        .Keys =
            "stats_HullBonus_AblativeSuppression_DamRatio stats_HullBonus_AblativeSuppression_DamRatioPercent "
            "stats_HullBonus_AblativeSuppression_HealRatio stats_HullBonus_AblativeSuppression_HealRatioPercent "
            "stats_HullBonus_AblativeSuppression_HealBonusPercent stats_HullBonus_AblativeSuppression_HealShipDeathPercent "
            "stats_Equip_AblativeSuppression_DamRatio stats_Equip_AblativeSuppression_DamRatioPercent "
            "stats_Equip_AblativeSuppression_HealRatio stats_Equip_AblativeSuppression_HealRatioPercent "
            "stats_Equip_AblativeSuppression_HealBonusPercent stats_Equip_AblativeSuppression_HealShipDeathPercent"},
    {.Type = "boost_resistance",
        .StatKey = "stats_boost_resistance",
        .ContextKey = "statsPopupBoostResistance",
        .Keys =
            "stats_Screen_Resistance_Spec stats_Screen_Resistance_Grav stats_Screen_Resistance_Pyro "
            "stats_Screen_Resistance_Plasma stats_Screen_Resistance_VoidDmg stats_Screen_Resistance_Blight "
            "stats_HullBonus_Screen_Resistance_Spec stats_HullBonus_Screen_Resistance_Grav stats_HullBonus_Screen_Resistance_Pyro "
            "stats_HullBonus_Screen_Resistance_Plasma stats_HullBonus_Screen_Resistance_VoidDmg "
            "stats_HullBonus_Screen_Resistance_Blight stats_Shield_Resistance_Spec stats_Shield_Resistance_Grav "
            "stats_Shield_Resistance_Pyro stats_Shield_Resistance_Alien stats_Shield_Resistance_Plasma "
            "stats_Shield_Resistance_VoidDmg stats_Shield_Resistance_Essence stats_Shield_Resistance_Munitions "
            "stats_Shield_Resistance_Radiation stats_Shield_Resistance_SpecShell stats_Shield_Resistance_GravShell "
            "stats_Shield_Resistance_PyroShell stats_Shield_Resistance_VoidDmgShell stats_Shield_Resistance_AlienShell "
            "stats_Shield_Resistance_PlasmaShell stats_HullBonus_Shield_Resistance_Spec stats_HullBonus_Shield_Resistance_Grav "
            "stats_HullBonus_Shield_Resistance_Pyro stats_HullBonus_Shield_Resistance_Alien "
            "stats_HullBonus_Shield_Resistance_Plasma stats_HullBonus_Shield_Resistance_VoidDmg "
            "stats_HullBonus_Shield_Resistance_SpecShell stats_HullBonus_Shield_Resistance_GravShell "
            "stats_HullBonus_Shield_Resistance_PyroShell stats_HullBonus_Shield_Resistance_AlienShell "
            "stats_HullBonus_Shield_Resistance_PlasmaShell stats_HullBonus_Shield_Resistance_VoidDmgShell"},
    {.Type = "player_spawn",
        .StatKey = "stats_player_spawn",
        .ContextKey = "statsPopupPlayerSpawn",
        .StringStatsKeys = "stats_HullBonus_PlayerSpawn_Ship stats_Equip_PlayerSpawn_Ship",
        .Keys =
            "stats_HullBonus_PlayerSpawn_Ship stats_HullBonus_PlayerSpawn_InitialTimer stats_HullBonus_PlayerSpawn_SpawnInterval "
            "stats_HullBonus_PlayerSpawn_DefendRange stats_HullBonus_PlayerSpawn_AttackRange "
            "stats_HullBonus_PlayerSpawn_SpawnIdle stats_HullBonus_PlayerSpawn_SpawnWarmUp "
            "stats_HullBonus_PlayerSpawn_NumPerSpawn stats_HullBonus_PlayerSpawn_MaxAlive stats_Equip_PlayerSpawn_Ship "
            "stats_Equip_PlayerSpawn_InitialTimer stats_Equip_PlayerSpawn_SpawnInterval stats_Equip_PlayerSpawn_DefendRange "
            "stats_Equip_PlayerSpawn_AttackRange stats_Equip_PlayerSpawn_SpawnIdle stats_Equip_PlayerSpawn_SpawnWarmUp "
            "stats_Equip_PlayerSpawn_NumPerSpawn stats_Equip_PlayerSpawn_MaxAlive passivePlayerSpawnRedirect "
            "finalItemType.passivePlayerSpawnRedirect"},
    {.Type = "spawn_nebula",
        .StatKey = "stats_spawn_nebula",
        .ContextKey = "statsPopupSpawnNebula",
        .Keys =
            "stats_HullBonus_SpawnNebula_DPS_SpecNebula stats_HullBonus_SpawnNebula_DPS_GravNebula "
            "stats_HullBonus_SpawnNebula_DPS_PyroNebula stats_HullBonus_SpawnNebula_DPS_AlienNebula "
            "stats_HullBonus_SpawnNebula_DPS_VoidNebula stats_HullBonus_SpawnNebula_DPS_PlasmaNebula "
            "stats_HullBonus_SpawnNebula_DPS_BlightNebula stats_HullBonus_SpawnNebula_DPS_WarpNebula "
            "stats_HullBonus_SpawnNebula_TriggerEvent_HullDeath stats_HullBonus_SpawnNebula_TriggerEvent_EnemyHullDeath "
            "stats_HullBonus_SpawnNebula_TriggerEvent_OnProjectileHit stats_HullBonus_SpawnNebula_AOERadius "
            "stats_HullBonus_SpawnNebula_Duration"},
    {.Type = "phase_sync",
        .StatKey = "stats_phase_sync",
        .ContextKey = "statsPopupPhaseSync",
        .Keys =
            "stats_HullBonus_PhaseSync_Range stats_HullBonus_PhaseSync_Duration stats_HullBonus_PhaseSync_BelowThreshold "
            "stats_HullBonus_PhaseSync_Cooldown"},
    {.Type = "phase_transfer",
        .StatKey = "stats_phase_transfer",
        .ContextKey = "statsPopupPhaseTransfer",
        .StringStatsKeys = "stats_HullBonus_PhaseTransfer_State stats_Equip_PhaseTransfer_State",
        .Keys =
            "stats_HullBonus_PhaseTransfer_Threshold stats_HullBonus_PhaseTransfer_Amount "
            "stats_HullBonus_PhaseTransfer_AmountPercent stats_HullBonus_PhaseTransfer_WhilePhased "
            "stats_HullBonus_PhaseTransfer_WhenDepleted stats_Equip_PhaseTransfer_Threshold stats_Equip_PhaseTransfer_Amount "
            "stats_Equip_PhaseTransfer_AmountPercent stats_Equip_PhaseTransfer_WhilePhased stats_Equip_PhaseTransfer_WhenDepleted"},
    {.Type = "carrier_field",
        .StatKey = "stats_carrier_field",
        .ContextKey = "statsPopupCarrierField",
        .Keys =
            "stats_Hull_SupportRange stats_SupportAbility_ShieldPen stats_SupportAbility_DamageShield "
            "stats_SupportAbility_DamageArmor_Neg stats_SupportAbility_Agility "
            "stats_SupportAbility_AblativeDamRatioPercSuppression stats_SupportAbility_AblativeHealRatioPercSuppression "
            "stats_SupportRange stats_CarrierField_ShieldBoost_AllDefense stats_CarrierField_WeaponBoost_AllShieldDamage "
            "stats_CarrierField_WeaponBoost_WeaponSpeed stats_CarrierField_WeaponBoost_ShipDamageBoost "
            "stats_CarrierField_ShieldBoost_shieldRechargeRatePercent stats_CarrierField_ShieldBoost_shieldRechargeDelay "
            "stats_CarrierField_DamageAlloc_Ratio stats_CarrierField_DamageAlloc_DamageTypeRestriction "
            "stats_CarrierField_DamageAlloc_WeaponTypeRestriction stats_CarrierField_DamageAlloc_FactionRestriction "
            "stats_SupportAbility_Stasis stats_SupportAbility_StasisDuration stats_SupportAbility_StasisCooldown "
            "stats_SupportAbility_DamageShield_Perc stats_SupportAbility_PrimeshiftChargeAtk "
            "stats_SupportAbility_PrimeshiftChargeDef stats_SupportAbility_PrimeshiftChargeRateTimer "
            "stats_SupportAbility_Crippling stats_SupportAbility_DebilitateDuration stats_SupportAbility_ChargeDisruption "
            "stats_SupportAbility_CooldownDisruption stats_HullBonus_PassiveArmorBoost stats_HullBonus_shieldBoost "
            "stats_SupportAbility_StasisResist"},
    {.Type = "shield_suppression",
        .StatKey = "stats_weapon_ShieldSuppression",
        .ContextKey = "statsPopupShieldSuppression",
        .Keys = "stats_Weapon_ShieldSuppression_Regen stats_Weapon_ShieldSuppression_RegenPerc "
                "stats_Weapon_ShieldSuppression_RecharegeDelay stats_Weapon_ShieldSuppression_RecharegeDelayPerc "
                "stats_Weapon_ShieldSuppression_Duration stats_Weapon_ShieldSuppression_Cooldown"},
    {.Type = "vulerabiility",
        .StatKey = "stats_vulnerability",
        .ContextKey = "statsPopupVulnerability",
        .Keys = "stats_vulnerableDmgModifier stats_vulnerableDuration"},
    {.Type = "mindcontrol_boost",
        .StatKey = "stats_mindcontrol",
        .ContextKey = "statsPopupMindControlBoost",
        .Keys = "stats_mindControl_duration stats_mindControl_immunityDuration stats_mindControl_dpsBoost"},
    {.Type = "ai_priority",
        .StatKey = "stats_component_ai_priority",
        .ContextKey = "statsComponentAiPriorities",
        .Keys = "stats_ai_priorityRange stats_ai_forceRetargetRange"},
    {.Type = "ability",
        .StatKey = "stats_ability",
        .ContextKey = "statsPopupAbility",
        .Keys =
            "stats_consumable_numCharges stats_consumable_chargeDuration stats_consumable_duration stats_consumable_cooldown"},
    {.Type = "dot",
        .StatKey = "stats_weapons_dot",
        .ContextKey = "statsPopupWeaponDot",
        .Keys =
            "stats_weapons_DotDamageThreshold stats_weapons_DotStackApply stats_weapons_DotDps stats_weapons_DotInterval "
            "stats_weapons_DotDuration stats_weapons_DotDamageType_Spec stats_weapons_DotDamageType_Grav "
            "stats_weapons_DotDamageType_Pyro stats_weapons_DotDamageType_Alien stats_weapons_DotDamageType_Void "
            "stats_weapons_DotDamageType_Plasma stats_weapons_DotDamageType_Blight"},
    {.Type = "enrage",
        .StatKey = "stats_enrage",
        .ContextKey = "statsPopupEnrage",
        .Keys = "stats_enrage_activation_chance stats_enrage_duration stats_enrage_immunity_duration"},
    {.Type = "blind",
        .StatKey = "stats_blind",
        .ContextKey = "statsPopupBlind",
        .Keys =
            "stats_blind_activation_chance stats_blind_duration stats_blind_immunity_duration stats_blind_range_debuff_percent"},
    {.Type = "subprojectile",
        .StatKey = "stats_sub_projectile_details",
        .ContextKey = "statsPopupSubProjectile",
        .Keys = "stats_Weapon_Range stats_Weapon_Speed"},
};

// Cuts a list from ROWS into its keys: "stats_vulnerableDmgModifier stats_vulnerableDuration"
// gives two. The results are views, not strings, so the text must outlive them. The literals in
// ROWS do, as they last for the whole run; a temporary string would not.
static std::vector<std::string_view> Words(std::string_view text) {
    // The empty case is handled here so that a row without Keys or StringStatsKeys gets a list of
    // size 0, whatever Split makes of an empty text. An empty word in the list would count as a
    // key and be looked up like one.
    return text.empty() ? std::vector<std::string_view>() : Split(text, ' ');
}

// Splits both lists once, so later lookups compare ready words instead of parsing text. mKeys
// starts in the order of the row and mIsSorted starts as false; the sort has to wait, because the
// categories that hold the sort order may not be loaded when the item is built.
StatsOverflowDataItem::StatsOverflowDataItem(const Row& row)
    : Type(row.Type), StatKey(row.StatKey), ContextKey(row.ContextKey),
      IsShipFactoryDefenseData(row.IsShipFactoryDefenseData), StringStatsKeys(Words(row.StringStatsKeys)),
      mKeys(Words(row.Keys)) {}

// Sorts on demand and returns a reference to the item's own list, so the caller must not keep it
// longer than the item. Although the method is const, a call may reorder mKeys, which is why the
// members are mutable. There is no lock, so calls on one item must not overlap between threads
// while the sort is still to come. Nor should a caller hold a position in the list across the
// first sorting call, as another key may stand there afterwards.
const std::vector<std::string_view>& StatsOverflowDataItem::SupportedStatsKeys() const {
    // Once the list is sorted, the lookup in the root context is skipped and the pointer is simply
    // null. That keeps repeated calls cheap, but it also means that a "popupSortOrder" changed
    // later has no effect on this item.
    const Context* categories = mIsSorted ? nullptr : Context::Root().Exists("dialog.statsCategories");
    // Null has two meanings here: the list is sorted already, or the categories aren't there yet.
    // In the second case the caller gets the keys in table order and mIsSorted stays false, so a
    // later call tries again.
    if (!categories) return mKeys;
    // Gives the number to sort a key by. It uses `categories` without a test, which is fine only
    // below the return above.
    const auto orderOf = [&](std::string_view key) {
        const Context* category = categories->Exists(key);
        // A key without a category, or with a category that has no "popupSortOrder", counts as 0.
        // Such keys therefore come before those with a positive order and after those with a
        // negative one.
        return category ? category->GetValueOrElse("popupSortOrder", 0) : 0;
    };
    // The sort must be stable, because keys without an order of their own all tie at 0 and should
    // stay as the table has them. With orders 2, none, 1 and 0 for keys A, B, C and D, the result
    // is B, D, C, A. The order affects more than the looks: PopupStats leaves out a stat whose
    // value an earlier key has used, so the key that is sorted first gets to show it. A key that
    // is listed twice, such as stats_Weapon_BounceAngle, stays in twice, and PopupStats::Add drops
    // the repeat.
    std::ranges::stable_sort(mKeys, {}, orderOf);
    // Set only after a sort with real categories. If it were set on the early return too, a call
    // made before loading would fix the table order for good.
    mIsSorted = true;
    return mKeys;
}

// Builds one item from each row, in table order. No method of this class adds or removes items
// afterwards, and this is what keeps the pointers given out by the lookups valid. Code that lets
// mItems grow later could move the items and leave those pointers dangling.
StatsOverflowData::StatsOverflowData() : mItems(std::begin(ROWS), std::end(ROWS)) {}

// Goes from each key to its category, from there to the property named by "genericStatType", and
// then looks for a value of that property in the object. This is a coarser test than the one in
// PopupStats, which also reads the placeholders in a stat's label. A group found here can thus
// still end up without rows in its popup.
std::vector<const StatsOverflowDataItem*> StatsOverflowData::GetOverflowDataFromContextKeys(
    const Context& object) const {
    // Filled in table order. If the result is passed to GameState::AddStatsPopupContextList,
    // earlier groups are handled first and get the first claim on a value that several groups
    // could show.
    std::vector<const StatsOverflowDataItem*> found;
    // Looked up anew at each call and not kept, so that a call made before the categories are
    // loaded doesn't spoil later ones.
    const Context* categories = Context::Root().Exists("dialog.statsCategories");
    // Tells whether the object has a value for one key. It follows `categories` without testing
    // it, so the loop below must do the test before it uses this function.
    const auto hasStat = [&](std::string_view key) {
        const Context* category = categories->Exists(key);
        // A missing category and a category without "genericStatType" both end as an empty text,
        // so one test on the next line covers the two.
        const std::string property = category ? category->GetValueOrElse("genericStatType", "") : "";
        // The test for an empty name comes first, so the object is never asked for a value without
        // a name. A missing property reads as 0 and counts the same as a stored 0. Negative values
        // count as present: a property of -15 makes its group appear, while one of 0 doesn't.
        return !property.empty() && object.GetValueOrElse(property, 0.0f) != 0;
    };
    // The loop must go by reference, as the address of the item is stored; with a copy, the
    // pointers would refer to a variable that is gone after each round. `categories` is tested
    // before any_of, so without categories nothing is found and no list is sorted. any_of stops at
    // the first stat with a value, which makes a group appear at most once. It is false for an
    // empty list, so the "restriction" row, which has no Keys, can't be found this way.
    for (const StatsOverflowDataItem& item : mItems)
        if (categories && std::ranges::any_of(item.SupportedStatsKeys(), hasStat)) found.push_back(&item);
    // Empty if nothing matched, where the other lookups of groups give null.
    return found;
}

// Finds the group that has the stat among its members, not the one whose row the stat opens. The
// two can differ: "stats_defense_shield" is a member of "defense_fleet", so that group is the
// answer here, while GetOverflowDataFromStatKey gives "defense_shield" for the same key. With
// `ignoreShipFactoryDefense`, the groups flagged in the table are passed over. "defense_fleet" has
// no such flag and is found either way.
const StatsOverflowDataItem* StatsOverflowData::GetOverflowDataFromSingleStat(
    std::string_view statKey, bool ignoreShipFactoryDefense) const {
    // The first match in table order is returned: stats_HullBonus_PhaseHack_Duration is in both
    // "phase_hack" rows and gives the one for the charge. The flag is tested before the keys, so a
    // group that is passed over doesn't get sorted by this call. Keys are compared whole and with
    // their case, and a key that is in a list twice still counts as one match.
    for (const StatsOverflowDataItem& item : mItems)
        if (!(ignoreShipFactoryDefense && item.IsShipFactoryDefenseData)
            && std::ranges::count(item.SupportedStatsKeys(), statKey) > 0)
            return &item;
    // Also reached if the sole group with the stat was passed over: stats_Shield_Energy gives
    // "defense_shield" normally, but null if the ship factory groups are ignored.
    return nullptr;
}

// Finds the group by the stat whose row opens its popup. A stat that is merely a member isn't
// found: "stats_resistance" gives a group, but "stats_Spec_Resist" gives null. RebuildBoostLines
// uses this to check that a group has a popup before it writes a line that opens it.
const StatsOverflowDataItem* StatsOverflowData::GetOverflowDataFromStatKey(std::string_view statKey) const {
    // Compares the StatKey field directly, so this lookup neither needs the categories nor causes
    // a sort. A new row that reuses an existing StatKey would be out of reach here, as the search
    // ends at the first match.
    const auto found = std::ranges::find(mItems, statKey, &StatsOverflowDataItem::StatKey);
    // The end must be tested first, as it has no item to take an address of. `&*found` then turns
    // the iterator into a pointer to the item inside mItems, not to a copy.
    return found == mItems.end() ? nullptr : &*found;
}

// Finds the group by the name of its popup's list in an object. GameState::FindStatsOfGroup starts
// from this to learn which stats to look for, and returns an empty list on null.
const StatsOverflowDataItem* StatsOverflowData::GetOverflowDataFromContextKey(std::string_view contextKey) const {
    // ContextKey tells apart groups that share a Type: "statsPopupDot" leads to the group of
    // "stats_dot", and "statsPopupWeaponDot" to that of "stats_weapons_dot", though both have the
    // Type "dot".
    const auto found = std::ranges::find(mItems, contextKey, &StatsOverflowDataItem::ContextKey);
    return found == mItems.end() ? nullptr : &*found;
}

// Shortcut from an opening stat to the name of its list, so "stats_chaining" gives
// "statsPopupChain". For a member stat, go through GetOverflowDataFromSingleStat and read
// ContextKey there. The view refers to a literal in ROWS and so stays valid even after this object
// is gone.
std::string_view StatsOverflowData::GetOverflowContextKeyFromStatKey(std::string_view statKey) const {
    const StatsOverflowDataItem* found = GetOverflowDataFromStatKey(statKey);
    // An empty result clearly means that there is no such group, because each row in the table has
    // a ContextKey. Test it with empty() and don't pass its data() on as a C string, as a default
    // view holds a null pointer.
    return found ? found->ContextKey : std::string_view();
}

}  // namespace qd
