// The keys that each kind of definition may have. The game reads built definitions from packs, which store each value
// at the place of its key in these lists. So the packs must be built again after every change here. If a key is listed
// twice, its second place stays empty.
#include "Game/Data/ObjectContext.h"
#include "Lib/Core/Data/SerializbleTypes.h"

namespace qd {

// Texts shared by `ComponentObjectContext`, `JumpComponentObjectContext` and
// `SkinComponentObjectContext`; a change here moves slots in all three. The blank at the end is
// needed because literals are joined as they stand: without it, `operator` and
// `deathEffect_spawnOnShipDeath` would become one key. These 28 keys have slots 0 to 27 in the
// first and third schema, but 24 to 51 in the jump schema, which puts 24 keys before them.
// `invCategory` is in here at position 24 and is listed again after the macro in the component and
// skin schemas, so their slot 31 stays empty.
#define COMPONENT_TEXTS                                                                                               \
    "name tag type race filter rootPath dependsOn descriptor techType category equipSlotRestriction "                 \
    "equipCategoryRestriction visible effects description shortDescription iconAtlas iconSprite blueprinticonSprite " \
    "miniIconSprite stats keyStats commonStats nameAndLevel invCategory modifiers faction operator "
// Eight Ints that only `JumpComponentObjectContext` has. They stand in the middle of its list, so
// they need a blank on both sides: the one before comes from the literal that ends in `equipToIcon
// `, the one after is the last character here. Without the latter,
// `jumpBoost_escortFlagshipMinLevel` and `max` would become one key, and neither would be found.
// The schema has 52 Texts, then `sortOrder` and `equipToIcon` at 52 and 53, so these keys have
// slots 54 to 61 and `max` has 62. One more key here moves `max` and all that follows it.
#define JUMP_INTS                                                                                      \
    "jumpBoost_escortLimit jumpBoost_minJumpRange jumpBoost_delayBeforeJump jumpBoost_delayAfterJump " \
    "jumpBoost_delayBeforeSectorJump jumpBoost_delayAfterSectorJump jumpBoost_sectorJump jumpBoost_escortFlagshipMinLevel "

// The place of an entry is also its index in `Schema::All()` and the argument of its `MakeRecord`.
// Slots run through Texts, Ints, Longs, Floats and Nodes, whatever is left out: `Time` is slot 7
// in `CostContext`, but slot 0 in `TimeOnlyCostContext`. A key can have different kinds in
// different entries: `cost` is a NODE for modules and an INT for prizes. Names must be unique,
// because `Schema::Find` returns the first match; an `ObjectType` may repeat. `ObjectContext`
// stores slots in 16 bits, so no slot may be above 65535. Fields must be written in the order in
// which `SchemaDeclaration` declares them, or the entry doesn't compile.
static constexpr SchemaDeclaration DECLARATIONS[] = {
    {.Name = "CostContext",
        .ObjectType = "cost-context",
        .IsCost = true,
        .Ints = "Rads Ore Zyn Void Amber Scrap",
        .Nodes = "Coins Time"},
    {.Name = "CostMulContext",
        .ObjectType = "cost-mul-context",
        .IsCost = true,
        .Ints = "Rads Ore Zyn Void Amber Scrap",
        .Nodes = "Coins Time"},
    {.Name = "TimeOnlyCostContext", .ObjectType = "timeonlycost-context", .IsCost = true, .Ints = "Time"},
    {.Name = "DamageTypeContext",
        .ObjectType = "damagetype-object",
        .Texts = "name",
        .Floats =
            "spec grav pyro alien plasma warp voiddmg blight specNebula gravNebula pyroNebula alienNebula plasmaNebula warpNebula "
            "voiddmgNebula blightNebula blood quantum munitions essence radiation"},
    {.Name = "ModuleObjectContext",
        .ObjectType = "module-object",
        .Texts =
            "name tag type dependsOn description shortDescription rootPath filter friendlyName descriptor rotateddescriptor "
            "fxvisualdescriptor techType category equipCategory globalStorageType slots gridSize slotTypes iconAtlas iconSprite "
            "largeIconAtlas largeIconSprite miniIconSprite stats upgradeNewSlots ProtectionDamageLevels keyStats commonStats "
            "requiresGameFlag slotLayout race nameAndLevel moduleConnectionMode hiddenEquipment hiddenConditionalEquipment "
            "hiddenSlotEquipment invCategory upgradesFrom upgradesFromList skin",
        .Ints =
            "moduleVersion bonusNodes health healthMin healthMax maxFleetMass maxMass level objectorder globalStorage "
            "globalAmberStorage numSlots nodeAmount fleets mass max1 max2 max3 max4 max5 max6 max7 max8 maxMax aoeDamage "
            "passiveStaticMinRange passiveStaticMaxRange passiveCounterChain passiveCounterPierce passiveCounterBounce "
            "passiveChainAmount passivePiercingAmount passiveWallPiercingAmount passiveBounceAmount passiveRangeProj skinCount",
        .Longs = "xp",
        .Floats =
            "stealRatio collisionRadius passivePercMinRange passivePercMaxRange passivePercRangeProj passiveArmorBoost "
            "passiveDPSBoost passivePercentWeaponMass passivePercentArmorMass passivePercentShieldMass "
            "passivePercentLifeStealArmorMass passivePercentScreenMass passivePercRepairTime passivePercSpecResist "
            "passivePercGravResist passivePercPyroResist passivePercAlienResist passivePercPlasmaResist passivePercWarpResist "
            "passivePercVoidDmgResist passivePercBlightResist passivePercBloodResist passivePercMunitionsResist "
            "passivePercEssenceResist passivePercRadiationResist passivePercSpecNebulaResist passivePercGravNebulaResist "
            "passivePercPyroNebulaResist passivePercAlienNebulaResist passivePercPlasmaNebulaResist passivePercWarpNebulaResist "
            "passivePercVoidDmgNebulaResist passivePercBlightNebulaResist passivePercDamageCorvette passivePercDamageFrigate "
            "passivePercDamageCruiser passivePercDamageDestroyer passivePercDamageBattleship passivePercDamageCutter "
            "passivePercDamageCarrier passivePercDamageBattlecruiser passivePercDamageRogue passivePercDamageFighter "
            "passivePercDamageTitan passivePercDamageRanger passivePercDamageDreadnought passivePercDamageSpawnedShip "
            "passivePercDamageInterceptor passivePercDamageJuggernaut passivePercDamageAssault passivePercDamageLinebreaker "
            "passivePercDamageGunship passivePercDamageSkirmisher passivePercDamageAltairian passivePercDamageIvra "
            "passivePercDamageIrsec passivePercDamageMerc passivePercDamageUmbra passivePercDamageZovazuder "
            "passivePercDamageLiberatus passivePercDamageSpectre passivePercDamageBarony passivePercDamageRetrocitors "
            "passivePercDamageRetrosyn passivePercDamageRebellion passivePercDamageAlliance passivePercDamageQuantumEnforcers "
            "passivePercDamageIvraExpeditionary passivePercDamageGuardians passivePercDamageSaprophyte passivePercDamageAssault "
            "passivePercDamageInterceptor passivePercDamageJuggernaut damageResist_bonusResist_corvette "
            "damageResist_bonusResist_frigate damageResist_bonusResist_cruiser damageResist_bonusResist_destroyer "
            "damageResist_bonusResist_battleship damageResist_bonusResist_cutter damageResist_bonusResist_carrier "
            "damageResist_bonusResist_battlecruiser damageResist_bonusResist_rogue damageResist_bonusResist_fighter "
            "damageResist_bonusResist_titan damageResist_bonusResist_ranger damageResist_bonusResist_dreadnought "
            "damageResist_bonusResist_spawnedship damageResist_bonusResist_altairian damageResist_bonusResist_ivra "
            "damageResist_bonusResist_irsec damageResist_bonusResist_merc damageResist_bonusResist_umbra "
            "damageResist_bonusResist_zovazuder damageResist_bonusResist_liberatus damageResist_bonusResist_spectre "
            "damageResist_bonusResist_astralbarony damageResist_bonusResist_retrocitors damageResist_bonusResist_retrosyn "
            "damageResist_bonusResist_rebellion damageResist_bonusResist_alliance damageResist_bonusResist_quantumenforcers "
            "damageResistCorvette damageResistFrigate damageResistCruiser damageResistDestroyer damageResistBattleship "
            "damageResistCutter damageResistCarrier damageResistBattleCruiser damageResistRogue damageResistFighter "
            "damageResistTitan damageResistRanger damageResistDreadnought damageResistSpawnedShip damageResistAltairian "
            "damageResistIvra damageResistIrsec damageResistMerc damageResistUmbra damageResistZovazuder damageResistLiberatus "
            "damageResistSpectre damageResistBarony damageResistRetrocitors damageResistRetrosyn damageResistRebellion "
            "damageResistAlliance damageResistQuantumEnforcers damageResistIvraExpeditionary damageResistGuardians "
            "damageResistSaprophyte damageResistAssault damageResistInterceptor damageResistJuggernaut damageResistLinebreaker "
            "damageResistGunship damageResistSkirmisher passivePVPVictoryRecovery passiveBurstDamageMod passiveBurstDuration "
            "passiveBurstDamageModCap passiveBurstDurationCap passiveSquadronDamageBoost passiveArmorDamageBoost "
            "passiveMultiTargetAmount passiveBounceDamageModifier passiveBounceAngle passiveJamDelayResist "
            "passiveJamBurstDurationResist passiveBonus_dpsBoost",
        .Nodes =
            "cost repair refund upgradeStats upgradesTo cur cb max baseCost passiveBoostStats resist internalSlotsCount "
            "invCategoryData finalItemType upgradesFromRedirect slotCounts skins"},
    {.Name = "RarityObjectContext",
        .ObjectType = "rarity-object",
        .Texts = "name color secondaryColor",
        .Ints = "level"},
    {.Name = "FactionObjectContext",
        .ObjectType = "faction-object",
        .Texts = "type id name longName description primaryColour secondaryColour icon character factionType",
        .Ints = "overrideId isFaction"},
    {.Name = "TierObjectContext", .ObjectType = "tier-object", .Texts = "type color name"},
    {.Name = "RoleObjectContext", .ObjectType = "role-object", .Texts = "type color name icon"},
    {.Name = "CategoryObjectContext",
        .ObjectType = "category-object",
        .Texts = "id name image instanceName instanceDescription instanceIconFile typeDescription",
        .Ints = "sortOrder"},
    {.Name = "TurretObjectContext",
        .ObjectType = "category-object",
        .Texts = "type tag name shipFactoryTabGroup slotIcon statIcon upgradeStatText",
        .Ints = "numArcs isWeaponSlot",
        .Floats = "rangeModifier arc direction arc2 direction2 arc3 direction3 predictiveFire equipToIcon"},
    {.Name = "ResearchCategoryObjectContext",
        .ObjectType = "category-object",
        .Texts = "id visualType title description"},
    {.Name = "StatCategoryObject",
        .ObjectType = "statcategory-object",
        .Texts =
            "key statString category icon dataProperty genericStatType multiLevelKey popupSortOrder faction isMultipleCWTrigger "
            "hideIfHasCategory"},
    {.Name = "ShipStatCategoryObject",
        .ObjectType = "shipstatcategory-object",
        .Texts =
            "key stat icon contextPath enabledCondition highlightCondition compareContext popupContext descriptionOnly"},
    {.Name = "DialogObjectContext",  // "person" is the character who says the text
        .ObjectType = "dialog-object",
        .Texts = "id title message image person defaultBtn yesText noText okText cancelText",
        .Ints = "objectorder cb ok cancel speedUp yes no isGood"},
    {.Name = "MissionObjectContext",
        .ObjectType = "mission-object",
        .Texts =
            "category stringIdOverride missionId deprecated depends visualDepends ship missionType timedMissions moduleShowTarget "
            "moduleShowTag showDialog showDialogButtonText moduleContextCondition param1 param2 param3 fleetShowType item "
            "fleetCommander deepSpaceSectorFaction",
        .Ints =
            "version level objectorder order Rads Ore Zyn Void Amber Coins showScriptButton characterIdx timedLevelMin "
            "timedLevelMax timedCooldown fleetShowTarget itemCount",
        .Nodes = "cb itemType fleetCommanderType"},
    {.Name = "MissionItemObjectContext", .ObjectType = "missionitem-object", .Texts = "item name icon"},
    {.Name = "ModifierObjectContext",
        .ObjectType = "modifier-object",
        .Texts =
            "tag description triggerType triggerCondition globalEndCondition globalDuration maxGlobalDuration applicationTaget "
            "terminationConditions operator operators visualEffectMeta visualEffectCombat audioEffecctCombat durationRefresh "
            "canStack exclusiveWith icon name combatDuration effectIcon remarks",
        .Ints = "maxStacks",
        .Nodes = "operatorsArray"},
    {.Name = "ComponentObjectContext",
        .ObjectType = "component-object",
        .Texts = COMPONENT_TEXTS
        "deathEffect_spawnOnShipDeath researchGroup blueprintType invCategory carrierBoost_type equipHullCategoryRestriction "
        "equipHullTypeRestriction equipFactionRestriction equipTierRestriction equipRoleRestriction stackingBonusType "
        "boostCategory boostCategoryType boostCategoryTypeString conditionalTrigger conditionalFx conditionalIcon "
        "baseModuleRequirement stackingEffect hiddenConditionalEquipment hiddenSlotEquipment visual phaseScreen_category "
        "dotEffect_damageType playerSpawnEffect_spawnedShip spawnNebula_triggerEvent spawnNebula_damageType ignoreStatsStrings "
        "phaseTransfer_transferState activeAbility_abilityIcon activeAbility_statIcon activeAbility_title "
        "activeAbility_description activeAbility_triggerEffect damageAllocation_restriction carrierBoost carrierBoostDesc "
        "specialCategorySubType persistentReplacement aiTargetPriority_priorityTargets carrierBoost_damageType "
        "enrage_excludedHullCategories enrage_excludedHullRoles enrage_excludedHullFactions",
        .Ints =
            "sortOrder equipToIcon max level minModuleLevel objectorder mass rarity power health healthMin healthMax cargo_capacity "
            "armor_health pieces isPersistent maxFleetMass carrierBoost_rangeMax carrierBoost_rangeBoost stackingBonusCount "
            "shield_counterChain damageResist_counterChain shield_counterPierce damageResist_counterPierce shield_counterBounce "
            "damageResist_counterBounce weaponBoost_rangeMin weaponBoost_rangeMax weaponBoost_forceRangeMin "
            "weaponBoost_forceRangeMax weaponBoost_speed weaponBoost_aoeSize weaponBoost_burstDuration activeAbility_numCharges "
            "shield_rechargeRate shield_rechargeDelay shield_rechargeWhenDepleted passiveBonus_shieldBoostAdditive "
            "passiveBonus_armorBoostAdditive damageAllocation_includeStatusEffect damageAllocation_shouldStack "
            "weaponBoost_chainAmount weaponBoost_piercingAmount weaponBoost_wallPiercingAmount weaponBoost_bounceAmount "
            "weaponBoost_rangeProj weaponBoost_shotsPerBurst weaponJamming_jamDelayBeforeFire weaponJamming_jamDelayAfterFire "
            "weaponJamming_jamBurstDuration bonusRes_bonusCargo lifeStealArmor_health lifeStealArmor_damRatio "
            "lifeStealArmor_healRatio lifeStealArmor_isSpecial conditionalTriggerMaxStacks speedBoost_speed speedBoost_sideSpeed "
            "speedBoost_rearSpeed speedBoost_accel speedBoost_rotation dotEffect_stackApply passiveBonus_conditionalActive "
            "onlyStackingTrigger phaseScreen_rechargeWhilePhased phaseScreen_rechargeWhenDepleted phaseSync_range "
            "phaseTransfer_transferThreshold phaseTransfer_transferAmount phaseTransfer_transferWhilePhased "
            "phaseTransfer_transferWhenDepleted aiTargetPriority_priorityRange aiTargetPriority_forceRetargetRange",
        .Longs = "xp",
        .Floats =
            "deathEffect_damageModifierPerThousand stealRatio activeAbility_cooldown activeAbility_chargeDuration "
            "activeAbility_duration passiveBonus_rangeBoost passiveBonus_thrusterBoost passiveBonus_armorBoost "
            "passiveBonus_dpsBoost passiveBonus_moduleDamageBoost passiveBonus_shipDamageBoost passiveBonus_percentSpeedBoostMass "
            "passiveBonus_percentWeaponMass passiveBonus_percentArmorMass passiveBonus_percentShieldMass "
            "passiveBonus_percentLifeStealArmorMass passiveBonus_percentScreenMass passiveBonus_percentSpawnerMass "
            "passiveBonus_ionBoost passiveBonus_phasedBoost passiveBonus_repairTime passiveBonus_shieldBoost "
            "passiveBonus_bonusDmg_corvette passiveBonus_bonusDmg_frigate passiveBonus_bonusDmg_cruiser "
            "passiveBonus_bonusDmg_destroyer passiveBonus_bonusDmg_battleship passiveBonus_bonusDmg_cutter "
            "passiveBonus_bonusDmg_carrier passiveBonus_bonusDmg_battlecruiser passiveBonus_bonusDmg_rogue "
            "passiveBonus_bonusDmg_fighter passiveBonus_bonusDmg_titan passiveBonus_bonusDmg_ranger "
            "passiveBonus_bonusDmg_dreadnought passiveBonus_bonusDmg_spawnedship passiveBonus_bonusDmg_winter "
            "passiveBonus_bonusDmg_summer passiveBonus_bonusDmg_autumn passiveBonus_bonusDmg_spring "
            "passiveBonus_bonusDmg_interceptor passiveBonus_bonusDmg_juggernaut passiveBonus_bonusDmg_assault "
            "passiveBonus_bonusDmg_linebreaker passiveBonus_bonusDmg_gunship passiveBonus_bonusDmg_skirmisher "
            "passivePercDamageCorvette passivePercDamageFrigate passivePercDamageCruiser passivePercDamageDestroyer "
            "passivePercDamageBattleship passivePercDamageCutter passivePercDamageCarrier passivePercDamageBattlecruiser "
            "passivePercDamageRogue passivePercDamageFighter passivePercDamageTitan passivePercDamageRanger "
            "passivePercDamageDreadnought passivePercDamageSpawnedShip passivePercDamageInterceptor passivePercDamageJuggernaut "
            "passivePercDamageAssault passivePercDamageLinebreaker passivePercDamageGunship passivePercDamageSkirmisher "
            "passiveBonus_multiTargetAmount passiveBonus_pvpVictoryRecovery weaponBoost_rangeMinPercent weaponBoost_rangeMaxPercent "
            "weaponBoost_forceRangeMinPerc weaponBoost_forceRangeMaxPerc weaponBoost_speedPercent weaponBoost_burstDurationPercent "
            "weaponBoost_penetrationMod weaponBoost_aoeSizePercent weaponBoost_rangeProjPercent weaponBoost_damagePerShotPercent "
            "weaponBoost_bounceDamageModifier weaponBoost_bounceAngle weaponBoost_delayBeforeFirePercent "
            "weaponBoost_delayAfterFirePercent passiveBonus_phasicDPSBoost weaponBoost_phasicDamagePerShotPercent "
            "weaponBoost_phasicDamagePerShot speedBoost_speedPercent speedBoost_sideSpeedPercent speedBoost_rearSpeedPercent "
            "speedBoost_accelPercent speedBoost_rotationPercent shield_rechargeRatePercent weaponBoost_exBurstDamMod "
            "weaponBoost_exBurstDurInt weaponBoost_exBurstDamModCap weaponBoost_exBurstDurTimeCap weaponBoost_exBurstFxTriggerTime "
            "weaponBoost_exBurstDurShots weaponBoost_exBurstDurShotsCap weaponBoost_deviationPercent weaponBoost_health "
            "weaponBoost_healthPercent damageResist_stasisResist damageResist_stasisResistOffset "
            "weaponJamming_jamDelayBeforeFirePerc weaponJamming_jamDelayAfterFirePerc lifeStealArmor_healShipDeath "
            "lifeStealArmor_defenseRatio passiveBonus_bonusDmg_altairian passiveBonus_bonusDmg_ivra passiveBonus_bonusDmg_irsec "
            "passiveBonus_bonusDmg_merc passiveBonus_bonusDmg_umbra passiveBonus_bonusDmg_zovazuder passiveBonus_bonusDmg_liberatus "
            "passiveBonus_bonusDmg_spectre passiveBonus_bonusDmg_astralbarony passiveBonus_bonusDmg_retrocitors "
            "passiveBonus_bonusDmg_retrosyn passiveBonus_bonusDmg_rebellion passiveBonus_bonusDmg_alliance "
            "passiveBonus_bonusDmg_quantumenforcers bonusRes_bonusHelium bonusRes_bonusOre bonusRes_bonusAntimatter "
            "bonusRes_bonusCargoPercent damageResist_jamDelayResist damageResist_jamBurstDurationResist "
            "damageResist_bonusResist_corvette damageResist_bonusResist_frigate damageResist_bonusResist_cruiser "
            "damageResist_bonusResist_destroyer damageResist_bonusResist_battleship damageResist_bonusResist_cutter "
            "damageResist_bonusResist_carrier damageResist_bonusResist_battlecruiser damageResist_bonusResist_rogue "
            "damageResist_bonusResist_fighter damageResist_bonusResist_titan damageResist_bonusResist_ranger "
            "damageResist_bonusResist_dreadnought damageResist_bonusResist_spawnedship damageResist_bonusResist_altairian "
            "damageResist_bonusResist_ivra damageResist_bonusResist_irsec damageResist_bonusResist_merc "
            "damageResist_bonusResist_umbra damageResist_bonusResist_zovazuder damageResist_bonusResist_liberatus "
            "damageResist_bonusResist_spectre damageResist_bonusResist_astralbarony damageResist_bonusResist_retrocitors "
            "damageResist_bonusResist_retrosyn damageResist_bonusResist_rebellion damageResist_bonusResist_alliance "
            "damageResist_bonusResist_quantumenforcers damageResist_bonusResist_nightfallcoalition damageResist_bonusResist_assault "
            "damageResist_bonusResist_interceptor damageResist_bonusResist_juggernaut damageResist_bonusResist_linebreaker "
            "damageResist_bonusResist_gunship damageResist_bonusResist_skirmisher damageResistSpawnedShip damageResistAssault "
            "damageResistInterceptor damageResistJuggernaut damageResistLinebreaker damageResistGunship damageResistSkirmisher "
            "statusEffect_stasisAmountSpeed statusEffect_stasisAmountSideSpeed statusEffect_stasisAmountRearSpeed "
            "statusEffect_stasisAmountTurnSpeed statusEffect_stasisDuration statusEffect_statusDuration statusEffect_disableShields "
            "statusEffect_disableWalls statusEffect_phaseHackCharge statusEffect_phaseHackChargePercent statusEffect_phaseHackDrain "
            "statusEffect_phaseHackDrainPercent statusEffect_phaseHackDuration statusEffect_cooldown statusEffect_suppressDamRatio "
            "statusEffect_suppressDamRatioPercent statusEffect_suppressHealRatio statusEffect_suppressHealRatioPercent "
            "statusEffect_suppressHealBonusPercent statusEffect_suppressHealShipDeath statusEffect_suppressShieldRegen "
            "statusEffect_suppressShieldRegenPerc statusEffect_suppressRechargeDelay statusEffect_suppressRechargeDelayPerc "
            "statusEffect_suppressShieldRegenDuration statusEffect_vulnerableDamageModifier statusEffect_vulnerableDuration "
            "damageAllocation_dmgAlloc phaseScreen_health phaseScreen_healthPercent phaseScreen_phaseCharge "
            "phaseScreen_phaseChargePercent phaseScreen_phaseDrain phaseScreen_phaseDrainPercent phaseScreen_rechargeRate "
            "phaseScreen_rechargeRatePercent phaseScreen_rechargeDelay dotEffect_damageThreshold dotEffect_damageThresholdPercent "
            "dotEffect_DPS dotEffect_dotInterval dotEffect_duration lifeStealArmor_damRatioPercent playerSpawnEffect_initialTimer "
            "playerSpawnEffect_spawnInterval playerSpawnEffect_defendRange playerSpawnEffect_attackRange "
            "playerSpawnEffect_spawnIdle playerSpawnEffect_spawnWarmUp playerSpawnEffect_numPerSpawn playerSpawnEffect_maxAlive "
            "playerSpawnEffect_showDetailsAutomatically spawnNebula_dps spawnNebula_aoeRadius spawnNebula_duration "
            "phaseSync_duration phaseSync_cooldown phaseTransfer_transferAmountPercent primeShift_triggerThreshold "
            "primeShift_chargeRateDef primeShift_chargeRateAtk primeShift_chargeRateTimer primeShift_drainRate "
            "primeShift_drainRateTimer mindControl_duration mindControl_immunityDuration carrierBoost_damagePerSec "
            "carrierBoost_rangeBoostPerc enrage_activationChance enrage_duration enrage_immunityDuration blind_activationChance "
            "blind_duration blind_immunityDuration blind_rangeDebuffPercent",
        .Nodes =
            "deathEffect_spawnOnShipDeathType cost repair refund cur cb curPersistent rarityType consumableContext invCategoryData "
            "creatorType equipRestrictionType numEquipped numFree numFreeTotal finalItemType completedItem modifiersArray "
            "damageResist_resistance passiveBonus_boost weaponBoost_damageMatrix stackingBonuses conditionalTriggerRedirect "
            "hiddenConditionalEquipmentRedirects triggeredStats triggeredStackStats shield_damageratio lifeStealArmor_healBonus "
            "phaseScreen_damageratio statsPopupAblative statsPopupStackBonus statsPopupResistance statsPopupDisruption "
            "statsPopupDot statsPopupWeaponDot statsPopupPhaseHackDrain statsPopupPhaseHackCharge statsPopupAblativeSuppression "
            "statsPopupBoostResistance statsPopupBounce statsPopupPlayerSpawn statsPopupSpawnNebula statsPopupPhaseSync "
            "statsPopupPhaseTransfer statsPopupAbility statsPopupCarrierField statsPopupMindControlBoost statsPopupPrimeshift "
            "statsComponentAiPriorities statsPopupShieldSuppression statsPopupVulnerability statsPopupEnrage statsPopupBlind "
            "statusEffect_shieldDamageSplit passiveBonus_boost modifierBonus screenDamageModifiers shield_resistance "
            "phaseScreen_resistance passivePlayerSpawnRedirect damageAllocation_damageTypeRestriction "
            "damageAllocation_weaponTypeRestriction damageAllocation_factionRestriction carrierBoostItem mindControlBoostItem "
            "armor_resistance multipleWeaponRedirectList multipleHiddenComponentsRedirectList persistentItemReplacementRedirect "
            "tokenRedirect"},
    {.Name = "JumpComponentObjectContext",
        .ObjectType = "jumpcomponent-object",
        .Texts =
            "carrierBoost carrierBoostDesc carrierBoost_type stackingBonusType conditionalTrigger conditionalFx conditionalIcon "
            "equipFactionRestriction equipTierRestriction equipRoleRestriction stackingEffect hiddenConditionalEquipment "
            "hiddenSlotEquipment visual phaseScreen_category dotEffect_damageType spawnNebula_damageType ignoreStatsStrings "
            "activeAbility_abilityIcon activeAbility_statIcon activeAbility_title activeAbility_description "
            "activeAbility_triggerEffect persistentReplacement " COMPONENT_TEXTS,
        .Ints =
            "sortOrder equipToIcon " JUMP_INTS
            "max level minModuleLevel objectorder mass rarity power health healthMin healthMax isPersistent carrierBoost_rangeMax "
            "carrierBoostRange stackingBonusCount activeAbility_numCharges passiveBonus_shieldBoostAdditive "
            "passiveBonus_armorBoostAdditive carrierBoost_rangeMax weaponJamming_jamDelayBeforeFire weaponJamming_jamDelayAfterFire "
            "weaponJamming_jamBurstDuration lifeStealArmor_health lifeStealArmor_damRatio lifeStealArmor_healRatio "
            "lifeStealArmor_isSpecial conditionalTriggerMaxStacks dotEffect_stackApply onlyStackingTrigger "
            "phaseScreen_rechargeWhilePhased phaseScreen_rechargeWhenDepleted",
        .Longs = "xp",
        .Floats =
            "passiveBonus_shieldBoost passiveBonus_pvpVictoryRecovery activeAbility_cooldown activeAbility_chargeDuration "
            "activeAbility_duration weaponJamming_jamDelayBeforeFirePerc weaponJamming_jamDelayAfterFirePerc "
            "lifeStealArmor_defenseRatio lifeStealArmor_healShipDeath damageResist_jamDelayResist "
            "damageResist_jamBurstDurationResist passivePercSpecBoost passivePercGravBoost passivePercPyroBoost "
            "passivePercAlienBoost passivePercPlasmaBoost passivePercWarpBoost passivePercBloodBoost passivePercQuantumBoost "
            "passivePercVoidDmgBoost passivePercBlightBoost passivePercDamageBarony passivePercDamageRetrocitors "
            "passivePercDamageRetrosyn passivePercDamageRebellion passivePercDamageAlliance passivePercDamageQuantumEnforcers "
            "passivePercDamageIvraExpeditionary passivePercDamageGuardians passivePercDamageSaprophyte passivePercDamageAssault "
            "passivePercDamageInterceptor passivePercDamageJuggernaut passivePercDamageLinebreaker passivePercDamageGunship "
            "passivePercDamageSkirmisher phaseScreen_health phaseScreen_healthPercent phaseScreen_phaseCharge "
            "phaseScreen_phaseChargePercent phaseScreen_phaseDrain phaseScreen_phaseDrainPercent phaseScreen_rechargeRate "
            "phaseScreen_rechargeRatePercent phaseScreen_rechargeDelay dotEffect_damageThreshold dotEffect_damageThresholdPercent "
            "dotEffect_DPS dotEffect_dotInterval dotEffect_duration lifeStealArmor_damRatioPercent spawnNebula_dps "
            "spawnNebula_aoeRadius spawnNebula_duration",
        .Nodes =
            "cost refund cur cb curPersistent rarityType consumableContext invCategoryData creatorType abilities repair "
            "equipRestrictionType numEquipped numFree numFreeTotal finalItemType completedItem modifiersArray stackingBonuses "
            "stackingBonusCounts conditionalTriggerRedirect hiddenConditionalEquipmentRedirects statsPopupAbility triggeredStats "
            "triggeredStackStats lifeStealArmor_healBonus statusEffect_shieldDamageSplit passiveBonus_boost modifierBonus "
            "screenDamageModifiers persistentItemReplacementRedirect tokenRedirect"},
    {.Name = "SkinComponentObjectContext",
        .ObjectType = "skincomponent-object",
        .Texts = COMPONENT_TEXTS
        "deathEffect_spawnOnShipDeath researchGroup blueprintType invCategory carrierBoost_type equipHullCategoryRestriction "
        "equipHullTypeRestriction equipFactionRestriction equipTierRestriction equipRoleRestriction stackingBonusType "
        "boostCategory boostCategoryType boostCategoryTypeString conditionalTrigger conditionalFx conditionalIcon "
        "baseModuleRequirement stackingEffect hiddenConditionalEquipment hiddenSlotEquipment visual phaseScreen_category "
        "dotEffect_damageType playerSpawnEffect_spawnedShip persistentReplacement",
        .Ints =
            "sortOrder equipToIcon max level minModuleLevel objectorder mass rarity power health healthMin healthMax cargo_capacity "
            "armor_health pieces isPersistent maxFleetMass carrierBoost_rangeMax stackingBonusCount shield_counterChain "
            "damageResist_counterChain shield_counterPierce damageResist_counterPierce shield_counterBounce "
            "damageResist_counterBounce weaponBoost_rangeMin weaponBoost_rangeMax weaponBoost_speed weaponBoost_aoeSize "
            "shield_rechargeRate shield_rechargeDelay shield_rechargeWhenDepleted passiveBonus_shieldBoostAdditive "
            "passiveBonus_armorBoostAdditive weaponBoost_chainAmount weaponBoost_piercingAmount weaponBoost_wallPiercingAmount "
            "weaponBoost_bounceAmount weaponBoost_rangeProj weaponJamming_jamDelayBeforeFire weaponJamming_jamDelayAfterFire "
            "weaponJamming_jamBurstDuration bonusRes_bonusCargo lifeStealArmor_health lifeStealArmor_damRatio "
            "lifeStealArmor_healRatio conditionalTriggerMaxStacks speedBoost_speed speedBoost_sideSpeed speedBoost_rearSpeed "
            "speedBoost_accel speedBoost_rotation dotEffect_stackApply passiveBonus_conditionalActive",
        .Longs = "xp",
        .Floats =
            "deathEffect_damageModifierPerThousand stealRatio passiveBonus_rangeBoost passiveBonus_thrusterBoost "
            "passiveBonus_armorBoost passiveBonus_dpsBoost passiveBonus_moduleDamageBoost passiveBonus_shipDamageBoost "
            "passiveBonus_percentSpeedBoostMass passiveBonus_percentWeaponMass passiveBonus_percentArmorMass "
            "passiveBonus_percentShieldMass passiveBonus_percentLifeStealArmorMass passiveBonus_percentScreenMass "
            "passiveBonus_percentSpawnerMass passiveBonus_ionBoost passiveBonus_phasedBoost passiveBonus_repairTime "
            "passiveBonus_shieldBoost passiveBonus_bonusDmg_corvette passiveBonus_bonusDmg_frigate passiveBonus_bonusDmg_cruiser "
            "passiveBonus_bonusDmg_destroyer passiveBonus_bonusDmg_battleship passiveBonus_bonusDmg_cutter "
            "passiveBonus_bonusDmg_carrier passiveBonus_bonusDmg_battlecruiser passiveBonus_bonusDmg_rogue "
            "passiveBonus_bonusDmg_fighter passiveBonus_bonusDmg_titan passiveBonus_bonusDmg_ranger "
            "passiveBonus_bonusDmg_dreadnought passiveBonus_bonusDmg_spawnedship passiveBonus_bonusDmg_interceptor "
            "passiveBonus_bonusDmg_juggernaut passiveBonus_bonusDmg_assault passiveBonus_bonusDmg_linebreaker "
            "passiveBonus_bonusDmg_gunship passiveBonus_bonusDmg_skirmisher passivePercDamageCorvette passivePercDamageFrigate "
            "passivePercDamageCruiser passivePercDamageDestroyer passivePercDamageBattleship passivePercDamageCutter "
            "passivePercDamageCarrier passivePercDamageBattlecruiser passivePercDamageRogue passivePercDamageFighter "
            "passivePercDamageTitan passivePercDamageRanger passivePercDamageDreadnought passivePercDamageSpawnedShip "
            "passivePercDamageInterceptor passivePercDamageJuggernaut passivePercDamageAssault passivePercDamageLinebreaker "
            "passivePercDamageGunship passivePercDamageSkirmisher passiveBonus_multiTargetAmount passiveBonus_pvpVictoryRecovery "
            "weaponBoost_rangeMinPercent weaponBoost_rangeMaxPercent weaponBoost_forceRangeMinPerc weaponBoost_forceRangeMaxPerc "
            "weaponBoost_speedPercent weaponBoost_penetrationMod weaponBoost_aoeSizePercent weaponBoost_rangeProjPercent "
            "weaponBoost_damagePerShotPercent weaponBoost_bounceDamageModifier weaponBoost_bounceAngle speedBoost_speedPercent "
            "speedBoost_sideSpeedPercent speedBoost_rearSpeedPercent speedBoost_accelPercent speedBoost_rotationPercent "
            "shield_rechargeRatePercent weaponBoost_exBurstDamMod weaponBoost_exBurstDurInt weaponBoost_exBurstDamModCap "
            "weaponBoost_exBurstDurTimeCap weaponBoost_exBurstFxTriggerTime weaponBoost_exBurstDurShots "
            "weaponBoost_exBurstDurShotsCap damageResist_stasisResist damageResist_stasisResistOffset "
            "weaponJamming_jamDelayBeforeFirePerc weaponJamming_jamDelayAfterFirePerc lifeStealArmor_healShipDeath "
            "lifeStealArmor_defenseRatio passiveBonus_bonusDmg_altairian passiveBonus_bonusDmg_ivra passiveBonus_bonusDmg_irsec "
            "passiveBonus_bonusDmg_merc passiveBonus_bonusDmg_umbra passiveBonus_bonusDmg_zovazuder passiveBonus_bonusDmg_liberatus "
            "passiveBonus_bonusDmg_spectre passiveBonus_bonusDmg_astralbarony passiveBonus_bonusDmg_retrocitors "
            "passiveBonus_bonusDmg_retrosyn passiveBonus_bonusDmg_rebellion passiveBonus_bonusDmg_alliance "
            "passiveBonus_bonusDmg_quantumenforcers bonusRes_bonusHelium bonusRes_bonusOre bonusRes_bonusAntimatter "
            "bonusRes_bonusCargoPercent damageResist_jamDelayResist damageResist_jamBurstDurationResist "
            "statusEffect_stasisAmountSpeed statusEffect_stasisAmountSideSpeed statusEffect_stasisAmountRearSpeed "
            "statusEffect_stasisAmountTurnSpeed statusEffect_stasisDuration statusEffect_statusDuration statusEffect_disableShields "
            "statusEffect_disableWalls statusEffect_phaseHackCharge statusEffect_phaseHackChargePercent statusEffect_phaseHackDrain "
            "statusEffect_phaseHackDrainPercent statusEffect_phaseHackDuration statusEffect_cooldown statusEffect_suppressDamRatio "
            "statusEffect_suppressDamRatioPercent statusEffect_suppressHealRatio statusEffect_suppressHealRatioPercent "
            "statusEffect_suppressHealBonusPercent statusEffect_suppressHealShipDeath phaseScreen_health phaseScreen_healthPercent "
            "phaseScreen_phaseCharge phaseScreen_phaseChargePercent phaseScreen_phaseDrain phaseScreen_phaseDrainPercent "
            "dotEffect_damageThreshold dotEffect_damageThresholdPercent dotEffect_DPS dotEffect_dotInterval dotEffect_duration "
            "lifeStealArmor_damRatioPercent playerSpawnEffect_initialTimer playerSpawnEffect_spawnInterval "
            "playerSpawnEffect_defendRange playerSpawnEffect_attackRange playerSpawnEffect_spawnIdle playerSpawnEffect_spawnWarmUp "
            "playerSpawnEffect_numPerSpawn playerSpawnEffect_maxAlive",
        .Nodes =
            "deathEffect_spawnOnShipDeathType hulls modules cost repair refund cur cb curPersistent rarityType consumableContext "
            "invCategoryData creatorType equipRestrictionType numEquipped numFree numFreeTotal finalItemType completedItem "
            "modifiersArray damageResist_resistance passiveBonus_boost weaponBoost_damageMatrix stackingBonuses stackingBonusCounts "
            "conditionalTriggerRedirect hiddenConditionalEquipmentRedirects triggeredStats triggeredStackStats shield_damageratio "
            "lifeStealArmor_healBonus phaseScreen_damageratio statsPopupAblative statsPopupStackBonus statsPopupResistance "
            "statsPopupDisruption statsPopupDot statsPopupPhaseHackDrain statsPopupPhaseHackCharge statsPopupAblativeSuppression "
            "statsPopupBoostResistance statsPopupBounce statsPopupPlayerSpawn statsPopupPhaseSync statusEffect_shieldDamageSplit "
            "passiveBonus_boost modifierBonus screenDamageModifiers shield_resistance phaseScreen_resistance "
            "passivePlayerSpawnRedirect persistentItemReplacementRedirect tokenRedirect"},
    {.Name = "BlueprintObjectContext",
        .ObjectType = "blueprint-object",
        .Texts =
            "name tag type race filter rootPath dependsOn descriptor techType researchGroup blueprintType blueprintTypeStr "
            "iconAtlas iconSprite miniIconSprite nameAndLevel invCategory modifiers faction",
        .Ints =
            "max level minModuleLevel isPersistent objectorder mass rarity power health healthMin healthMax cargo_capacity pieces "
            "equipToIcon blueprintVersion",
        .Longs = "xp",
        .Floats = "stealRatio",
        .Nodes =
            "cost completedItem cur cb rarityType instance invCategoryData finalItemType equipRestrictionType modifiersArray"},
    {.Name = "ArmorComponentObjectContext",
        .ObjectType = "armor-component-object",
        .Texts =
            "name tag type race filter rootPath dependsOn descriptor techType category equipSlotRestriction baseModuleRequirement "
            "equipCategoryRestriction visible effects description shortDescription blueprintType iconAtlas iconSprite "
            "blueprinticonSprite miniIconSprite stats armor_category keyStats commonStats nameAndLevel invCategory boostCategory "
            "boostCategoryType equipHullCategoryRestriction equipHullTypeRestriction equipFactionRestriction equipTierRestriction "
            "equipRoleRestriction modifiers stackingBonusType conditionalTrigger conditionalFx conditionalIcon stackingEffect "
            "faction visual phaseScreen_category dotEffect_damageType ignoreStatsStrings phaseTransfer_transferState "
            "activeAbility_abilityIcon activeAbility_statIcon activeAbility_title activeAbility_description "
            "activeAbility_triggerEffect persistentReplacement",
        .Ints =
            "sortOrder equipToIcon level objectorder mass minModuleLevel max power health healthMin healthMax rarity armor_health "
            "cargo_capacity isPersistent stackingBonusCount shield_counterChain damageResist_counterChain shield_counterPierce "
            "damageResist_counterPierce shield_counterBounce damageResist_counterBounce activeAbility_numCharges "
            "passiveBonus_shieldBoostAdditive passiveBonus_armorBoostAdditive carrierBoost_rangeMax "
            "weaponJamming_jamDelayBeforeFire weaponJamming_jamDelayAfterFire weaponJamming_jamBurstDuration lifeStealArmor_health "
            "lifeStealArmor_damRatio lifeStealArmor_healRatio lifeStealArmor_isSpecial conditionalTriggerMaxStacks "
            "dotEffect_stackApply onlyStackingTrigger phaseScreen_rechargeWhilePhased phaseScreen_rechargeWhenDepleted "
            "phaseTransfer_transferThreshold phaseTransfer_transferAmount phaseTransfer_transferWhilePhased "
            "phaseTransfer_transferWhenDepleted shield_health shield_rechargeDelay",
        .Longs = "xp",
        .Floats =
            "stealRatio damageResist_stasisResist passiveBonus_shieldBoost passiveBonus_pvpVictoryRecovery activeAbility_cooldown "
            "activeAbility_chargeDuration activeAbility_duration weaponJamming_jamDelayBeforeFirePerc "
            "weaponJamming_jamDelayAfterFirePerc lifeStealArmor_defenseRatio lifeStealArmor_healShipDeath "
            "damageResist_jamDelayResist damageResist_jamBurstDurationResist phaseScreen_health phaseScreen_healthPercent "
            "phaseScreen_phaseCharge phaseScreen_phaseChargePercent phaseScreen_phaseDrain phaseScreen_phaseDrainPercent "
            "phaseScreen_rechargeRate phaseScreen_rechargeRatePercent phaseScreen_rechargeDelay dotEffect_damageThreshold "
            "dotEffect_damageThresholdPercent dotEffect_DPS dotEffect_dotInterval dotEffect_duration lifeStealArmor_damRatioPercent "
            "phaseSync_duration phaseSync_cooldown phaseTransfer_transferAmountPercent primeShift_triggerThreshold "
            "primeShift_chargeRateAtk primeShift_chargeRateDef primeShift_chargeRateTimer primeShift_drainRate "
            "primeShift_drainRateTimer speedBoost_speedPercent shield_rechargeRatePercent bonusRes_bonusHelium bonusRes_bonusOre "
            "bonusRes_bonusAntimatter",
        .Nodes =
            "cost refund cur cb curPersistent rarityType consumableContext invCategoryData creatorType equipRestrictionType "
            "numEquipped numFree numFreeTotal finalItemType completedItem modifiersArray damageResist_resistance armor_resistance "
            "repair stackingBonuses stackingBonusCounts conditionalTriggerRedirect hiddenConditionalEquipmentRedirects "
            "triggeredStats triggeredStackStats lifeStealArmor_healBonus statsPopupAblative statsPopupStackBonus "
            "statsPopupResistance statsPopupDisruption statsPopupDot statsPopupBounce statsPopupAbility "
            "statusEffect_shieldDamageSplit screenDamageModifiers persistentItemReplacementRedirect tokenRedirect "
            "shield_damageratio"},
    {.Name = "HullObjectContext",
        .ObjectType = "hull-object",
        .Texts =
            "name tag type race filter rootPath dependsOn descriptor techType category description skin template shortDescription "
            "slots damageThreshold metadescriptor aiMode blueprintType sizeCategory turretArc iconAtlas iconSprite "
            "blueprinticonSprite miniIconSprite stats hiddenEquipment hiddenConditionalEquipment hiddenSlotEquipment hullCategory "
            "keyStats commonStats bonusStats nameAndLevel carrierBoost carrierBoostDesc equipCategory layoutPath uiCategory "
            "refundConsumable upgradeTo faction invCategory coreHullRef voiceType sectorParams launchSlots encounterType "
            "stackingBonusType weaponSlotOverrides passiveShipDeathEffect upgradesFrom upgradesFromList passiveDotDamageType "
            "passivePlayerSpawnShip ignoreStatsStrings role aiTargetPriority_priorityTargets",
        .Ints =
            "level objectorder mass max rarity tier health healthMin healthMax speed turnSpeed mapSpeed maxMass cargo_capacity "
            "scannerBattleRange scannerMetaRange sectorSpeed numSlots turret broadside forward hangar hidden crewSize length "
            "collisionHeight shieldRadius accel noRecycle flagship carrierBoostRange refundConsumableNum sortOrder markLevel "
            "isAllianceFlagship megaslots noWarp stackingBonusCount skinCount passiveStaticMinRange passiveStaticMaxRange "
            "passiveCounterChain passiveCounterPierce passiveCounterBounce passiveChainAmount passivePiercingAmount "
            "passiveBounceAmount passiveWallPiercingAmount passiveRangeProj passiveShieldRechargeRate passiveShieldRechargeDelay "
            "passiveShieldBoostAdd passiveShieldRechargeWhenDepleted passiveForceRangeMin passiveForceRangeMax requiresCaptain "
            "requiresAllianceToLaunch bonusJamDelayBeforeFire bonusJamDelayAfterFire bonusJamBurstDuration hasLifeStealArmorSlot "
            "passiveLifeStealHealth passiveLifeStealDamageRatio passiveLifeStealHealRatio shieldType passivePhaseScreenHealth "
            "passivePhaseScreenRechargeRate passiveDotStackApply hasShipDeath shipDeathDPS shipDeathAOE passiveAOESize "
            "passivePhaseSyncRange passivePhaseSyncBelowThreshold passivePhaseTransferThreshold passivePhaseTransferAmount "
            "passivePhaseTransferWhilePhased passivePhaseTransferWhenDelepted roleType displayWeaponStatFirst "
            "displaySinglePrimeShiftThreshold displayPrimeShiftThresholdOverFlow aiTargetPriority_priorityRange "
            "aiTargetPriority_forceRetargetRange",
        .Longs = "xp",
        .Floats =
            "sidespeed rearspeed turretRangeModifier collisionRadius passiveThrusterBoost passiveArmorBoost passiveDPSBoost "
            "passiveModuleDamageBoost passiveShipDamageBoost passivePercentSpeedBoostMass passivePercentWeaponMass "
            "passivePercentArmorMass passivePercentShieldMass passivePercentLifeStealArmorMass passivePercentScreenMass "
            "passivePercentSpawnerMass passivePercSpecBoost passivePercGravBoost passivePercPyroBoost passivePercAlienBoost "
            "passivePercPlasmaBoost passivePercWarpBoost passivePercBloodBoost passivePercQuantumBoost passivePercVoidDmgBoost "
            "passivePercBlightBoost passivePercIonBoost passivePercPhasedBoost passivePercRepairTime passivePercSpecResist "
            "passivePercGravResist passivePercPyroResist passivePercAlienResist passivePercPlasmaResist passivePercWarpResist "
            "passivePercVoidDmgResist passivePercBlightResist passivePercBloodResist passivePercMunitionsResist "
            "passivePercEssenceResist passivePercRadiationResist passivePercEssenceResist passivePercRadiationResist "
            "passivePercSpecNebulaResist passivePercGravNebulaResist passivePercPyroNebulaResist passivePercAlienNebulaResist "
            "passivePercPlasmaNebulaResist passivePercWarpNebulaResist passivePercVoidDmgNebulaResist passivePercBlightNebulaResist "
            "passivePercStasisResist passivePercDamageCorvette passivePercDamageFrigate passivePercDamageCruiser "
            "passivePercDamageDestroyer passivePercDamageBattleship passivePercDamageCutter passivePercDamageCarrier "
            "passivePercDamageBattlecruiser passivePercDamageRogue passivePercDamageFighter passivePercDamageTitan "
            "passivePercDamageRanger passivePercDamageDreadnought passivePercDamageSpawnedShip passivePercDamageInterceptor "
            "passivePercDamageAssault passivePercDamageJuggernaut passivePercDamageLinebreaker passivePercDamageGunship "
            "passivePercDamageSkirmisher passivePercDamageAltairian passivePercDamageIvra passivePercDamageIrsec "
            "passivePercDamageMerc passivePercDamageUmbra passivePercDamageZovazuder passivePercDamageLiberatus "
            "passivePercDamageSpectre passivePercDamageBarony passivePercDamageRetrocitors passivePercDamageRetrosyn "
            "passivePercDamageRebellion passivePercDamageAlliance passivePercDamageQuantumEnforcers "
            "passivePercDamageIvraExpeditionary passivePercDamageGuardians passivePercDamageSaprophyte passiveDroneDamageBoost "
            "damageResist_bonusResist_corvette damageResist_bonusResist_frigate damageResist_bonusResist_cruiser "
            "damageResist_bonusResist_destroyer damageResist_bonusResist_battleship damageResist_bonusResist_cutter "
            "damageResist_bonusResist_carrier damageResist_bonusResist_battlecruiser damageResist_bonusResist_rogue "
            "damageResist_bonusResist_fighter damageResist_bonusResist_titan damageResist_bonusResist_ranger "
            "damageResist_bonusResist_dreadnought damageResist_bonusResist_spawnedship damageResist_bonusResist_altairian "
            "damageResist_bonusResist_ivra damageResist_bonusResist_irsec damageResist_bonusResist_merc "
            "damageResist_bonusResist_umbra damageResist_bonusResist_zovazuder damageResist_bonusResist_liberatus "
            "damageResist_bonusResist_spectre damageResist_bonusResist_astralbarony damageResist_bonusResist_retrocitors "
            "damageResist_bonusResist_retrosyn damageResist_bonusResist_rebellion damageResist_bonusResist_alliance "
            "damageResist_bonusResist_quantumenforcers damageResistCorvette damageResistFrigate damageResistCruiser "
            "damageResistDestroyer damageResistBattleship damageResistCutter damageResistCarrier damageResistBattleCruiser "
            "damageResistRogue damageResistFighter damageResistTitan damageResistRanger damageResistDreadnought "
            "damageResistSpawnedShip damageResistAltairian damageResistIvra damageResistIrsec damageResistMerc damageResistUmbra "
            "damageResistZovazuder damageResistLiberatus damageResistSpectre damageResistBarony damageResistRetrocitors "
            "damageResistRetrosyn damageResistRebellion damageResistAlliance damageResistQuantumEnforcers "
            "damageResistIvraExpeditionary damageResistGuardians damageResistSaprophyte damageResistAssault damageResistInterceptor "
            "damageResistJuggernaut damageResistLinebreaker damageResistGunship damageResistSkirmisher passivePercMinRange "
            "passivePercMaxRange passivePercSpeed passivePercRangeProj passivePVPVictoryRecovery passiveBurstDamageMod "
            "passiveBurstDuration passiveBurstDamageModCap passiveBurstDurationCap passiveSquadronDamageBoost "
            "passiveArmorDamageBoost passiveMultiTargetAmount passiveBounceDamageModifier passiveBounceAngle "
            "passiveStrikerHealthBoost passiveStrikerHealthBoostPerc passiveShieldRechargeRatePercent passiveShieldBoost "
            "bonusPercJamDelayBeforeFire bonusPercJamDelayAfterFire passiveLifeStealHealShipDeath passiveLifeStealDefenseRatio "
            "passiveLifeStealSpecHealBonus passiveLifeStealGravHealBonus passiveLifeStealPyroHealBonus "
            "passiveLifeStealAlienHealBonus passiveLifeStealPlasmaHealBonus passiveLifeStealWarpHealBonus "
            "passiveLifeStealVoidHealBonus passiveLifeStealBlightHealBonus passiveLifeStealDamageRatioPercent "
            "passiveLifeStealRadiationHealBonus passiveLifeStealMunitionsHealBonus passiveLifeStealEssenceHealBonus "
            "passiveJamDelayResist passiveJamBurstDurationResist passiveDotDamageThreshold passiveDotDps passiveDotInterval "
            "passiveDotDuration enrage_activationChance enrage_duration enrage_immunityDuration blind_activationChance "
            "blind_duration blind_immunityDuration blind_rangeDebuffPercent statusEffect_stasisDuration "
            "statusEffect_phaseHackDuration statusEffect_statusDuration statusEffect_cooldown passivePhaseScreenHealthPerc "
            "passivePhaseChargePerc passivePhaseDrainPerc passivePhaseScreenRechargeRatePercent passivePhaseScreenRechargeDelay "
            "passivePhaseHackCharge passivePhaseHackChargePercent passivePhaseHackDrain passivePhaseHackDrainPercent "
            "passivePhaseHackDuration passiveAOESizePerc passiveDeviationPercent passiveAblativeSuppressionDamRatio "
            "passiveAblativeSuppressionDamRatioPercent passiveAblativeSuppressionHealRatio "
            "passiveAblativeSuppressionHealRatioPercent passiveAblativeSuppressionHealBonusPercent "
            "passiveAblativeSuppressionHealShipDeathPercent passivePlayerSpawnInitialTimer passivePlayerSpawnSpawnInterval "
            "passivePlayerSpawnDefendRange passivePlayerSpawnAttackRange passivePlayerSpawnSpawnIdle passivePlayerSpawnSpawnWarmUp "
            "passivePlayerSpawnNumPerSpawn passivePlayerSpawnMaxAlive passiveScreenResistanceSpec passiveScreenResistancePyro "
            "passiveScreenResistanceGrav passiveScreenResistancePlasma passiveScreenResistanceVoid passiveScreenResistanceAlien "
            "passiveScreenResistanceBlight passiveShieldResistanceSpec passiveShieldResistancePyro passiveShieldResistanceGrav "
            "passiveShieldResistanceVoid passiveShieldResistanceAlien passiveShieldResistancePlasma "
            "passiveShieldResistanceSpecShell passiveShieldResistanceGravShell passiveShieldResistancePyroShell "
            "passiveShieldResistanceAlienShell passiveShieldResistancePlasmaShell passiveShieldResistanceVoidDmgShell "
            "statusEffect_suppressShieldRegenPerc statusEffect_suppressShieldRegenDuration passiveSpawnNebulaAOERadius "
            "passiveSpawnNebulaDuration passivePhaseSyncDuration passivePhaseTransferAmountPercent passiveDamagePerShotPercent "
            "primeShift_triggerThreshold primeShift_chargeRateAtk primeShift_chargeRateDef primeShift_chargeRateTimer "
            "primeShift_drainRate primeShift_drainRateTimer",
        .Nodes =
            "cost refund cur cb skins rarityType factionType tierType consumableContext passiveBoostStats invCategoryData "
            "refundConsumableType upgradeInfo creatorType intenalSlotsCount mark1Type finalItemType repair resist stackingBonuses "
            "stackingBonusCounts hiddenConditionalEquipmentRedirects hiddenSlotEquipmentRedirects statsPopupAblative "
            "statsPopupStackBonus statsPopupResistance statsPopupDisruption statsPopupDot statsPopupSurgeCore "
            "statsPopupPhaseHackDrain statsPopupPhaseHackCharge statsPopupAblativeSuppression statsPopupBoostResistance "
            "statsPopupBounce statsPopupPlayerSpawn statsPopupSpawnNebula statsPopupPhaseSync statsPopupPhaseTransfer "
            "statsPopupCarrierField statsPopupEnrage statsPopupBlind shipDeathBoost passiveSpawnOnShipDeathRedirect "
            "upgradesFromRedirect passiveDotDamage passivePlayerSpawnRedirect passiveSpawnNebulaDPS passiveSpawnNebulaTriggerEvent "
            "passivePhaseTransferState carrierBoostItem roleRedirect weaponBoost_damageMatrix statsPopupPrimeshift slotCounts"},
    {.Name = "ShieldComponentObjectContext",
        .ObjectType = "shield-component-object",
        .Texts =
            "name tag type race filter rootPath dependsOn descriptor techType category equipSlotRestriction baseModuleRequirement "
            "equipCategoryRestriction visible effects description shortDescription blueprintType iconAtlas iconSprite "
            "blueprinticonSprite miniIconSprite stats shield_massType shield_category specialCategory specialCategorySubType "
            "blueprintType keyStats commonStats nameAndLevel visual invCategory equipHullCategoryRestriction "
            "equipHullTypeRestriction equipFactionRestriction equipTierRestriction equipRoleRestriction modifiers stackingBonusType "
            "conditionalTrigger conditionalFx conditionalIcon stackingEffect hiddenConditionalEquipment hiddenSlotEquipment faction "
            "phaseScreen_category dotEffect_damageType ignoreStatsStrings phaseTransfer_transferState activeAbility_abilityIcon "
            "activeAbility_statIcon activeAbility_title activeAbility_description activeAbility_triggerEffect persistentReplacement",
        .Ints =
            "sortOrder equipToIcon canStackSpecial shield_health shield_rechargeRate shield_rechargeDelay shield_overloadHits "
            "shield_overloadTime shield_overloadedDuration shield_rechargeWhenDepleted armor_health level objectorder "
            "minModuleLevel rarity mass max power health healthMin healthMax isPersistent stackingBonusCount shield_counterChain "
            "damageResist_counterChain shield_counterPierce damageResist_counterPierce shield_counterBounce "
            "damageResist_counterBounce activeAbility_numCharges passiveBonus_shieldBoostAdditive passiveBonus_armorBoostAdditive "
            "carrierBoost_rangeMax weaponJamming_jamDelayBeforeFire weaponJamming_jamDelayAfterFire weaponJamming_jamBurstDuration "
            "lifeStealArmor_health lifeStealArmor_damRatio lifeStealArmor_healRatio lifeStealArmor_isSpecial "
            "conditionalTriggerMaxStacks dotEffect_stackApply onlyStackingTrigger phaseScreen_rechargeWhilePhased "
            "phaseScreen_rechargeWhenDepleted phaseSync_range phaseTransfer_transferThreshold phaseTransfer_transferAmount "
            "phaseTransfer_transferWhilePhased phaseTransfer_transferWhenDepleted",
        .Longs = "xp",
        .Floats =
            "stealRatio passiveBonus_shieldBoost shield_rechargeRatePercent passiveBonus_pvpVictoryRecovery activeAbility_cooldown "
            "activeAbility_chargeDuration activeAbility_duration weaponJamming_jamDelayBeforeFirePerc "
            "weaponJamming_jamDelayAfterFirePerc lifeStealArmor_defenseRatio lifeStealArmor_healShipDeath "
            "damageResist_jamDelayResist damageResist_jamBurstDurationResist phaseScreen_health phaseScreen_healthPercent "
            "phaseScreen_phaseCharge phaseScreen_phaseChargePercent phaseScreen_phaseDrain phaseScreen_phaseDrainPercent "
            "phaseScreen_rechargeRate phaseScreen_rechargeRatePercent phaseScreen_rechargeDelay dotEffect_damageThreshold "
            "dotEffect_damageThresholdPercent dotEffect_DPS dotEffect_dotInterval dotEffect_duration lifeStealArmor_damRatioPercent "
            "phaseSync_duration phaseSync_cooldown phaseTransfer_transferAmountPercent primeShift_triggerThreshold "
            "primeShift_chargeRateDef primeShift_chargeRateAtk primeShift_chargeRateTimer primeShift_drainRate "
            "primeShift_drainRateTimer weaponBoost_delayAfterFirePercent speedBoost_sideSpeedPercent speedBoost_rotationPercent "
            "statusEffect_suppressHealRatioPercent statusEffect_statusDuration",
        .Nodes =
            "cost refund cur cb curPersistent rarityType consumableContext invCategoryData creatorType equipRestrictionType "
            "numEquipped numFree numFreeTotal finalItemType completedItem modifiersArray shield_damageratio repair stackingBonuses "
            "stackingBonusCounts conditionalTriggerRedirect hiddenConditionalEquipmentRedirects triggeredStats triggeredStackStats "
            "statsPopupAbility shieldDamageModifiers lifeStealArmor_healBonus statusEffect_shieldDamageSplit "
            "phaseScreen_damageratio screenDamageModifiers persistentItemReplacementRedirect statsPopupPrimeshift tokenRedirect "
            "armor_resistance"},
    {.Name = "BoostComponentObjectContext",
        .ObjectType = "boost-component-object",
        .Texts =
            "name tag type race filter rootPath dependsOn descriptor techType category equipSlotRestriction baseModuleRequirement "
            "equipCategoryRestriction visible effects description shortDescription iconAtlas iconSprite blueprinticonSprite "
            "miniIconSprite stats boostCategory boostCategoryType statusModifier speedBoost_massType weaponBoost_massType "
            "carrierBoost_type specialCategory specialCategorySubType keyStats commonStats nameAndLevel invCategory "
            "equipHullCategoryRestriction equipHullTypeRestriction equipFactionRestriction equipTierRestriction "
            "equipRoleRestriction modifiers stackingBonusType conditionalTrigger conditionalFx conditionalIcon stackingEffect "
            "hiddenConditionalEquipment hiddenSlotEquipment faction visual phaseScreen_category dotEffect_damageType "
            "playerSpawnEffect_spawnedShip spawnNebula_triggerEvent spawnNebula_damageType ignoreStatsStrings "
            "phaseTransfer_transferState activeAbility_abilityIcon activeAbility_statIcon activeAbility_title "
            "activeAbility_description activeAbility_triggerEffect damageAllocation_restriction carrierBoost carrierBoostDesc "
            "persistentReplacement aiTargetPriority_priorityTargets carrierBoost_damageType enrage_excludedHullCategories "
            "enrage_excludedHullRoles enrage_excludedHullFactions deathEffect_spawnOnShipDeath",
        .Ints =
            "sortOrder equipToIcon speedBoost_speed speedBoost_sideSpeed speedBoost_rearSpeed speedBoost_accel speedBoost_rotation "
            "weaponBoost_rangeMin weaponBoost_rangeMax weaponBoost_forceRangeMin weaponBoost_forceRangeMax weaponBoost_speed "
            "weaponBoost_delayBeforeFire weaponBoost_delayAfterFire weaponBoost_shotsPerBurst weaponBoost_burstDuration "
            "weaponBoost_aoeSize weaponBoost_deviation activeAbility_numCharges cargo_capacity carrierBoost_rangeMax "
            "carrierBoost_rangeBoost canStackSpecial level objectorder minModuleLevel globalStorage globalAmberStorage rarity power "
            "mass health healthMin healthMax max isPersistent maxFleetMass armor_health stackingBonusCount shield_counterChain "
            "damageResist_counterChain shield_counterPierce damageResist_counterPierce shield_counterBounce "
            "damageResist_counterBounce passiveBonus_shieldBoostAdditive passiveBonus_armorBoostAdditive "
            "damageAllocation_includeStatusEffect damageAllocation_shouldStack shield_rechargeRate shield_rechargeDelay "
            "shield_rechargeWhenDepleted weaponBoost_chainAmount weaponBoost_piercingAmount weaponBoost_wallPiercingAmount "
            "weaponBoost_bounceAmount weaponBoost_rangeProj weaponJamming_jamDelayBeforeFire weaponJamming_jamDelayAfterFire "
            "weaponJamming_jamBurstDuration lifeStealArmor_health lifeStealArmor_damRatio lifeStealArmor_healRatio "
            "lifeStealArmor_isSpecial passiveLifeStealHealRatio conditionalTriggerMaxStacks dotEffect_stackApply "
            "passiveBonus_conditionalActive onlyStackingTrigger phaseScreen_rechargeWhilePhased phaseScreen_rechargeWhenDepleted "
            "phaseSync_range phaseTransfer_transferThreshold phaseTransfer_transferAmount phaseTransfer_transferWhilePhased "
            "phaseTransfer_transferWhenDepleted aiTargetPriority_priorityRange aiTargetPriority_forceRetargetRange",
        .Longs = "xp",
        .Floats =
            "stealRatio activeAbility_cooldown activeAbility_chargeDuration activeAbility_duration speedBoost_speedPercent "
            "speedBoost_sideSpeedPercent speedBoost_rearSpeedPercent speedBoost_accelPercent speedBoost_rotationPercent "
            "weaponBoost_damagePerShot weaponBoost_penetrationMod weaponBoost_rangeMinPercent weaponBoost_rangeMaxPercent "
            "weaponBoost_forceRangeMinPerc weaponBoost_forceRangeMaxPerc weaponBoost_speedPercent weaponBoost_damagePerShotPercent "
            "weaponBoost_delayBeforeFirePercent weaponBoost_delayAfterFirePercent weaponBoost_shotsPerBurstPercent "
            "weaponBoost_burstDurationPercent weaponBoost_aoeSizePercent weaponBoost_deviationPercent weaponBoost_rangeProjPercent "
            "weaponBoost_bounceDamageModifier weaponBoost_bounceAngle weaponBoost_phasicDamagePerShotPercent "
            "weaponBoost_phasicDamagePerShot weaponBoost_healthPercent passiveBonus_rangeBoost passiveBonus_thrusterBoost "
            "passiveBonus_armorBoost passiveBonus_dpsBoost passiveBonus_moduleDamageBoost passiveBonus_shipDamageBoost "
            "passiveBonus_ionBoost passiveBonus_phasedBoost passiveBonus_repairTime passiveBonus_shieldBoost "
            "passiveBonus_bonusDmg_corvette passiveBonus_bonusDmg_frigate passiveBonus_bonusDmg_cruiser "
            "passiveBonus_bonusDmg_destroyer passiveBonus_bonusDmg_battleship passiveBonus_bonusDmg_cutter "
            "passiveBonus_bonusDmg_carrier passiveBonus_bonusDmg_battlecruiser passiveBonus_bonusDmg_rogue "
            "passiveBonus_bonusDmg_fighter passiveBonus_bonusDmg_titan passiveBonus_bonusDmg_ranger "
            "passiveBonus_bonusDmg_interceptor passiveBonus_bonusDmg_juggernaut passiveBonus_bonusDmg_assault "
            "passiveBonus_bonusDmg_linebreaker passiveBonus_bonusDmg_gunship passiveBonus_bonusDmg_skirmisher "
            "passiveBonus_bonusDmg_dreadnought passiveBonus_bonusDmg_spawnedship passivePercDamageCorvette passivePercDamageFrigate "
            "passivePercDamageCruiser passivePercDamageDestroyer passivePercDamageBattleship passivePercDamageCutter "
            "passivePercDamageCarrier passivePercDamageBattlecruiser passivePercDamageRogue passivePercDamageFighter "
            "passivePercDamageTitan passivePercDamageRanger passivePercDamageInterceptor passivePercDamageJuggernaut "
            "passivePercDamageAssault passivePercDamageLinebreaker passivePercDamageGunship passivePercDamageSkirmisher "
            "passivePercDamageDreadnought passivePercDamageSpawnedShip passiveDroneDamageBoost passiveSquadronDamageBoost "
            "passiveBonus_multiTargetAmount passiveBonus_pvpVictoryRecovery passiveBonus_phasicDPSBoost damageResist_stasisResist "
            "statusEffect_stasisAmountSpeed statusEffect_stasisAmountSideSpeed statusEffect_stasisAmountRearSpeed "
            "statusEffect_stasisAmountTurnSpeed statusEffect_stasisDuration statusEffect_statusDuration statusEffect_disableShields "
            "statusEffect_disableWalls statusEffect_phaseHackCharge statusEffect_phaseHackChargePercent statusEffect_phaseHackDrain "
            "statusEffect_phaseHackDrainPercent statusEffect_phaseHackDuration statusEffect_cooldown statusEffect_suppressDamRatio "
            "statusEffect_suppressDamRatioPercent statusEffect_suppressHealRatio statusEffect_suppressHealRatioPercent "
            "statusEffect_suppressHealBonusPercent statusEffect_suppressHealShipDeath statusEffect_vulnerableDamageModifier "
            "statusEffect_vulnerableDuration statusEffect_suppressShieldRegenPerc statusEffect_suppressShieldRegenDuration "
            "damageAllocation_dmgAlloc shield_rechargeRatePercent weaponBoost_exBurstDamMod weaponBoost_exBurstDurInt "
            "weaponBoost_exBurstDamModCap weaponBoost_exBurstDurTimeCap weaponBoost_exBurstFxTriggerTime "
            "weaponBoost_exBurstDurShots weaponBoost_exBurstDurShotsCap weaponJamming_jamDelayBeforeFirePerc "
            "weaponJamming_jamDelayAfterFirePerc lifeStealArmor_defenseRatio lifeStealArmor_healShipDeath "
            "passiveBonus_bonusDmg_altairian passiveBonus_bonusDmg_ivra passiveBonus_bonusDmg_irsec passiveBonus_bonusDmg_merc "
            "passiveBonus_bonusDmg_umbra passiveBonus_bonusDmg_zovazuder passiveBonus_bonusDmg_liberatus "
            "passiveBonus_bonusDmg_spectre passiveBonus_bonusDmg_astralbarony passiveBonus_bonusDmg_retrocitors "
            "passiveBonus_bonusDmg_retrosyn passiveBonus_bonusDmg_rebellion passiveBonus_bonusDmg_alliance "
            "passiveBonus_bonusDmg_quantumenforcers passiveBonus_bonusDmg_assault passiveBonus_bonusDmg_interceptor "
            "passiveBonus_bonusDmg_juggernaut passiveBonus_bonusDmg_linebreaker passiveBonus_bonusDmg_gunship "
            "passiveBonus_bonusDmg_skirmisher passivePercDamageQuantumEnforcers passivePercDamageIvraExpeditionary "
            "passivePercDamageGuardians passivePercDamageSaprophyte passivePercDamageAssault passivePercDamageInterceptor "
            "passivePercDamageJuggernaut passivePercDamageLinebreaker passivePercDamageGunship passivePercDamageSkirmisher "
            "damageResist_jamDelayResist damageResist_jamBurstDurationResist damageResist_bonusResist_corvette "
            "damageResist_bonusResist_frigate damageResist_bonusResist_cruiser damageResist_bonusResist_destroyer "
            "damageResist_bonusResist_battleship damageResist_bonusResist_cutter damageResist_bonusResist_carrier "
            "damageResist_bonusResist_battlecruiser damageResist_bonusResist_rogue damageResist_bonusResist_fighter "
            "damageResist_bonusResist_titan damageResist_bonusResist_ranger damageResist_bonusResist_dreadnought "
            "damageResist_bonusResist_altairian damageResist_bonusResist_ivra damageResist_bonusResist_irsec "
            "damageResist_bonusResist_merc damageResist_bonusResist_umbra damageResist_bonusResist_zovazuder "
            "damageResist_bonusResist_liberatus damageResist_bonusResist_spectre damageResist_bonusResist_astralbarony "
            "damageResist_bonusResist_spawnedship damageResist_bonusResist_retrocitors damageResist_bonusResist_retrosyn "
            "damageResist_bonusResist_rebellion damageResist_bonusResist_alliance damageResist_bonusResist_quantumenforcers "
            "damageResist_bonusResist_ivra_expeditionary damageResist_bonusResist_guardians damageResist_bonusResist_saprophyte "
            "damageResist_bonusResist_assault damageResist_bonusResist_interceptor damageResist_bonusResist_juggernaut "
            "damageResist_bonusResist_linebreaker damageResist_bonusResist_gunship damageResist_bonusResist_skirmisher "
            "damageResistQuantumEnforcers damageResistIvraExpeditionary damageResistGuardians damageResistSaprophyte "
            "damageResistAssault damageResistInterceptor damageResistJuggernaut damageResistLinebreaker damageResistGunship "
            "damageResistSkirmisher damageResistSpawnedShip phaseScreen_health phaseScreen_healthPercent phaseScreen_phaseCharge "
            "phaseScreen_phaseChargePercent phaseScreen_phaseDrain phaseScreen_phaseDrainPercent phaseScreen_rechargeRate "
            "phaseScreen_rechargeRatePercent phaseScreen_rechargeDelay dotEffect_damageThreshold dotEffect_damageThresholdPercent "
            "dotEffect_DPS dotEffect_dotInterval dotEffect_duration lifeStealArmor_damRatioPercent playerSpawnEffect_initialTimer "
            "playerSpawnEffect_spawnInterval playerSpawnEffect_defendRange playerSpawnEffect_attackRange "
            "playerSpawnEffect_spawnIdle playerSpawnEffect_spawnWarmUp playerSpawnEffect_numPerSpawn playerSpawnEffect_maxAlive "
            "playerSpawnEffect_showDetailsAutomatically spawnNebula_dps spawnNebula_aoeRadius spawnNebula_duration "
            "phaseSync_duration phaseSync_cooldown phaseTransfer_transferAmountPercent carrierBoost_damagePerSec "
            "carrierBoost_rangeBoostPerc primeShift_triggerThreshold primeShift_chargeRateAtk primeShift_chargeRateDef "
            "primeShift_chargeRateTimer primeShift_drainRate primeShift_drainRateTimer passiveShipDamageBoost "
            "enrage_activationChance enrage_duration enrage_immunityDuration blind_activationChance blind_duration "
            "blind_immunityDuration blind_rangeDebuffPercent deathEffect_damageModifierPerThousand",
        .Nodes =
            "cost refund weaponBoost_damageMatrix cur cb curPersistent rarityType consumableContext invCategoryData creatorType "
            "equipRestrictionType numEquipped numFree numFreeTotal finalItemType completedItem modifiersArray passiveBonus_boost "
            "damageResist_resistance repair armor_resistance carrierBoostItem mindControlBoostItem stackingBonuses "
            "stackingBonusCounts conditionalTriggerRedirect hiddenConditionalEquipmentRedirects triggeredStats triggeredStackStats "
            "shield_damageratio lifeStealArmor_healBonus statsPopupAblative statsPopupStackBonus statsPopupResistance "
            "statsPopupDisruption statsPopupDot statsPopupPhaseHackDrain statsPopupPhaseHackCharge statsPopupAblativeSuppression "
            "statsPopupBoostResistance statsPopupBounce statsPopupPlayerSpawn statsPopupSpawnNebula statsPopupPhaseSync "
            "statsPopupPhaseTransfer statsPopupAbility statsPopupCarrierField statsPopupMindControlBoost statsComponentAiPriorities "
            "statsPopupShieldSuppression statsPopupVulnerability statsPopupEnrage statsPopupBlind statusEffect_shieldDamageSplit "
            "passiveBonus_boost phaseScreen_damageratio screenDamageModifiers shield_resistance phaseScreen_resistance "
            "passivePlayerSpawnRedirect damageAllocation_damageTypeRestriction damageAllocation_weaponTypeRestriction "
            "damageAllocation_factionRestriction persistentItemReplacementRedirect tokenRedirect deathEffect_spawnOnShipDeathType"},
    {.Name = "TechObjectContext",
        .ObjectType = "tech-object",
        .Texts =
            "name tag type race filter rootPath dependsOn level techType video descriptor researchGroup iconAtlas iconSprite stats "
            "miniIconSprite platforms nameAndLevel discoverRecipes researchTabCategory researchSubCategory faction",
        .Ints = "level objectorder rarity max techVersion equipToIcon",
        .Longs = "xp",
        .Nodes = "refund cost researchItem completedItem cur cb rarityType finalItemType baseCost discount"},
    {.Name = "ProductionObjectContext",
        .ObjectType = "production-module-object",
        .Texts =
            "name tag type dependsOn description shortDescription rootPath filter friendlyName descriptor rotateddescriptor "
            "fxvisualdescriptor techType category equipCategory slots gridSize slotTypes iconAtlas iconSprite largeIconAtlas "
            "largeIconSprite miniIconSprite stats upgradeNewSlots produces keyStats commonStats requiresGameFlag "
            "moduleConnectionMode invCategory nameAndLevel upgradesFrom upgradesFromList skin",
        .Ints =
            "health healthMin healthMax maxFleetMass maxMass objectorder numSlots nodeAmount cargo_capacity rate mass max1 max2 "
            "max3 max4 max5 max6 max7 max8 level aoeDamage resistanceslots moduleVersion skinCount",
        .Longs = "xp",
        .Floats = "stealRatio collisionRadius",
        .Nodes = "cost repair refund upgradeStats upgradesTo cur cb max baseCost invCategoryData finalItemType "
                 "upgradesFromRedirect slotCounts skins"},
    {.Name = "CommerceModuleObjectContext",
        .ObjectType = "commerce-module-object",
        .Texts =
            "name nameAndLevel tag type dependsOn description shortDescription rootPath filter friendlyName descriptor "
            "rotateddescriptor fxvisualdescriptor techType category equipCategory slots gridSize slotTypes iconAtlas iconSprite "
            "largeIconAtlas largeIconSprite miniIconSprite stats upgradeNewSlots produces keyStats commonStats requiresGameFlag "
            "moduleConnectionMode invCategory upgradesFrom upgradesFromList skin",
        .Ints =
            "health healthMin healthMax maxFleetMass maxMass objectorder numSlots nodeAmount cargo_capacity rate mass max1 max2 "
            "max3 max4 max5 max6 max7 max8 level aoeDamage moduleVersion instantOnlyCost requiredUpgradePoints skinCount",
        .Longs = "xp",
        .Floats = "stealRatio collisionRadius",
        .Nodes = "cost repair refund upgradeStats upgradesTo cur cb max baseCost invCategoryData finalItemType "
                 "upgradesFromRedirect slotCounts skins"},
    {.Name = "WeaponObjectContext",
        .ObjectType = "weapon-object",
        .Texts =
            "name tag type race filter category soundLookup targetted hitTargetOnly boostCategory boostCategoryType visual "
            "visualFriendly equipSlotRestriction baseModuleRequirement equipCategoryRestriction skillShape aoeType techType "
            "rootPath dependsOn charging upgradesTo weaponType description shortDescription descriptor blueprintType "
            "rotateddescriptor iconAtlas iconSprite blueprinticonSprite miniIconSprite stats keyStats commonStats nameAndLevel "
            "invCategory equipHullCategoryRestriction equipHullTypeRestriction equipFactionRestriction equipTierRestriction "
            "equipRoleRestriction firingWarningString stackingBonusType faction conditionalTrigger conditionalFx conditionalIcon "
            "phaseScreen_category dotEffect_damageType ignoreStatsStrings activeAbility_abilityIcon activeAbility_statIcon "
            "activeAbility_title activeAbility_description activeAbility_triggerEffect damageAllocation_restriction spawnWeaponType "
            "persistentReplacement prefix mindControl_modifier mindControl_targets carrierBoost_type carrierBoost carrierBoostDesc "
            "carrierBoost_damageType spawnNebula_damageType spawnNebula_triggerEvent enrage_excludedHullCategories "
            "enrage_excludedHullRoles enrage_excludedHullFactions",
        .Ints =
            "sortOrder equipToIcon max mass level objectorder health healthMin healthMax maxFleetMass power rarity aoeSize "
            "rangeProj deviation fireAtWill dps maxDPS expProximity expTargetRange minModuleLevel speed maxMass isPersistent "
            "chainAmount piercingAmount wallPiercingAmount bounceAmount bounceCount armor_health armor_resistance "
            "stackingBonusCount shield_counterPierce damageResist_counterPierce shield_counterChain damageResist_counterChain "
            "shield_counterBounce damageResist_counterBounce passiveBonus_shieldBoostAdditive passiveBonus_armorBoostAdditive "
            "damageAllocation_includeStatusEffect damageAllocation_shouldStack weaponBoost_chainAmount weaponBoost_piercingAmount "
            "weaponBoost_wallPiercingAmount weaponBoost_bounceAmount weaponBoost_rangeProj weaponJamming_jamDelayBeforeFire "
            "weaponJamming_jamDelayAfterFire weaponJamming_jamBurstDuration activeAbility_numCharges lifeStealArmor_health "
            "lifeStealArmor_damRatio lifeStealArmor_healRatio lifeStealArmor_isSpecial dotEffect_stackApply "
            "passiveBonus_conditionalActive phaseScreen_rechargeWhilePhased phaseScreen_rechargeWhenDepleted phasicDPS "
            "carrierBoost_rangeMax",
        .Longs = "xp",
        .Floats =
            "dpsRatio burstDuration damagePerShot shotsPerBurst delayBeforeFire delayAfterFire expRadiusModifier rangeMin rangeMax "
            "bounceRange bounceAngle bounceProjRange bounceDamageModifier statusEffect_stasisAmountSpeed "
            "statusEffect_stasisAmountSideSpeed statusEffect_stasisAmountRearSpeed statusEffect_stasisAmountTurnSpeed "
            "statusEffect_stasisDuration statusEffect_statusDuration statusEffect_disableShields statusEffect_disableWalls "
            "statusEffect_phaseHackCharge statusEffect_phaseHackChargePercent statusEffect_phaseHackDrain "
            "statusEffect_phaseHackDrainPercent statusEffect_phaseHackDuration statusEffect_cooldown statusEffect_suppressDamRatio "
            "statusEffect_suppressDamRatioPercent statusEffect_suppressHealRatio statusEffect_suppressHealRatioPercent "
            "statusEffect_suppressHealBonusPercent statusEffect_suppressHealShipDeath statusEffect_suppressShieldRegen "
            "statusEffect_suppressShieldRegenPerc statusEffect_suppressRechargeDelay statusEffect_suppressRechargeDelayPerc "
            "statusEffect_suppressShieldRegenDuration statusEffect_vulnerableDamageModifier statusEffect_vulnerableDuration "
            "damageAllocation_dmgAlloc weaponBoost_rangeMaxPercent weaponBoost_speedPercent weaponBoost_burstDurationPercent "
            "passiveBonus_shieldBoost weaponBoost_exBurstDamMod weaponBoost_exBurstDurInt weaponBoost_exBurstDamModCap "
            "weaponBoost_exBurstDurTimeCap weaponBoost_exBurstFxTriggerTime weaponBoost_exBurstDurShots "
            "weaponBoost_exBurstDurShotsCap weaponBoost_rangeProjPercent weaponBoost_bounceDamageModifier "
            "weaponBoost_penetrationMod weaponJamming_jamDelayBeforeFirePerc weaponJamming_jamDelayAfterFirePerc "
            "activeAbility_cooldown activeAbility_chargeDuration activeAbility_duration lifeStealArmor_healShipDeath "
            "lifeStealArmor_defenseRatio damageResist_jamDelayResist damageResist_jamBurstDurationResist phaseScreen_health "
            "phaseScreen_healthPercent phaseScreen_phaseCharge phaseScreen_phaseChargePercent phaseScreen_phaseDrain "
            "phaseScreen_phaseDrainPercent phaseScreen_rechargeRate phaseScreen_rechargeRatePercent phaseScreen_rechargeDelay "
            "lifeStealArmor_damRatioPercent damagePerHealth dotEffect_damageThreshold dotEffect_damageThresholdPercent "
            "dotEffect_DPS dotEffect_dotInterval dotEffect_duration mindControl_duration mindControl_immunityDuration "
            "carrierBoost_damagePerSec carrierBoost_rangeBoostPerc chainRange chainDamageModifier passiveBonus_bonusDmg_winter "
            "passiveBonus_bonusDmg_summer passiveBonus_bonusDmg_autumn passiveBonus_bonusDmg_spring passiveBonus_moduleDamageBoost "
            "spawnNebula_dps spawnNebula_aoeRadius spawnNebula_duration passiveSpawnNebulaAOERadius passiveSpawnNebulaDuration "
            "enrage_activationChance enrage_duration enrage_immunityDuration blind_activationChance blind_duration "
            "blind_immunityDuration blind_rangeDebuffPercent",
        .Nodes =
            "cost repair refund cur cb curPersistent rarityType boostType consumableContext finalItemType completedItem "
            "invCategoryData creatorType equipRestrictionType stackingBonuses stackingBonusCounts conditionalTriggerRedirect "
            "hiddenConditionalEquipmentRedirects triggeredStats triggeredStackStats statsPopupChain statsPopupBounce "
            "statsPopupBeamBurst statsPopupPhaseHackCharge statsPopupPhaseHackDrain statsPopupAblativeSuppression "
            "statsPopupBoostResistance statsPopupPlayerSpawn statsPopupAbility statsPopupPhaseSync statsPopupWeaponDot "
            "statsPopupMindControlBoost statsPopupShieldSuppression statsPopupCarrierField statsPopupVulnerability "
            "statsPopupDisruption statsPopupSpawnNebula statsPopupEnrage statsPopupBlind statsPopupSubProjectile "
            "lifeStealArmor_healBonus statusEffect_shieldDamageSplit passiveBonus_boost damageAllocation_damageTypeRestriction "
            "damageAllocation_weaponTypeRestriction damageAllocation_factionRestriction weaponBoost_damageMatrix "
            "subprojectileRedirect multipleWeaponRedirectList weaponPassiveDotDamage mindControlBoostItem carrierBoostItem "
            "tokenRedirect passiveSpawnNebulaDPS passiveSpawnNebulaTriggerEvent"},
    {.Name = "PersistentWeaponObjectContext",
        .ObjectType = "persistentweapon-object",
        .Texts =
            "name tag type race filter category soundLookup targetted hitTargetOnly boostCategory boostCategoryType visual "
            "visualFriendly equipSlotRestriction baseModuleRequirement equipCategoryRestriction skillShape aoeType techType "
            "rootPath dependsOn charging upgradesTo weaponType description shortDescription descriptor blueprintType "
            "rotateddescriptor iconAtlas iconSprite blueprinticonSprite miniIconSprite stats keyStats commonStats nameAndLevel "
            "invCategory equipHullCategoryRestriction equipHullTypeRestriction equipFactionRestriction equipTierRestriction "
            "equipRoleRestriction prefix stackingBonusType conditionalTrigger conditionalFx conditionalIcon "
            "hiddenConditionalEquipment hiddenSlotEquipment faction ignoreStatsStrings damageAllocation_restriction spawnWeaponType "
            "persistentReplacement",
        .Ints =
            "max mass level objectorder health healthMin healthMax isPersistent maxFleetMass power rarity aoeSize rangeProj "
            "deviation fireAtWill dps maxDPS expProximity expTargetRange minModuleLevel speed maxMass chainAmount piercingAmount "
            "wallPiercingAmount bounceAmount bounceCount equipToIcon armor_health armor_resistance sortOrder stackingBonusCount "
            "shield_counterChain damageResist_counterChain shield_counterPierce damageResist_counterPierce shield_counterBounce "
            "damageResist_counterBounce passiveBonus_shieldBoostAdditive passiveBonus_armorBoostAdditive "
            "damageAllocation_includeStatusEffect damageAllocation_shouldStack weaponBoost_chainAmount weaponBoost_piercingAmount "
            "weaponBoost_wallPiercingAmount weaponBoost_bounceAmount weaponBoost_rangeProj weaponJamming_jamDelayBeforeFire "
            "weaponJamming_jamDelayAfterFire weaponJamming_jamBurstDuration lifeStealArmor_health lifeStealArmor_damRatio "
            "lifeStealArmor_healRatio lifeStealArmor_isSpecial dotEffect_stackApply passiveBonus_conditionalActive phasicDPS",
        .Longs = "xp",
        .Floats =
            "dpsRatio burstDuration damagePerShot shotsPerBurst delayBeforeFire delayAfterFire expRadiusModifier rangeMin rangeMax "
            "bounceRange bounceAngle bounceProjRange bounceDamageModifier statusEffect_stasisAmountSpeed "
            "statusEffect_stasisAmountSideSpeed statusEffect_stasisAmountRearSpeed statusEffect_stasisAmountTurnSpeed "
            "statusEffect_stasisDuration statusEffect_statusDuration statusEffect_disableShields statusEffect_disableWalls "
            "statusEffect_phaseHackCharge statusEffect_phaseHackChargePercent statusEffect_phaseHackDrain "
            "statusEffect_phaseHackDrainPercent statusEffect_phaseHackDuration statusEffect_cooldown statusEffect_suppressDamRatio "
            "statusEffect_suppressDamRatioPercent statusEffect_suppressHealRatio statusEffect_suppressHealRatioPercent "
            "statusEffect_suppressHealBonusPercent statusEffect_suppressHealShipDeath statusEffect_vulnerableDuration "
            "statusEffect_vulnerableDamageModifier damageAllocation_dmgAlloc weaponBoost_rangeMaxPercent weaponBoost_speedPercent "
            "passiveBonus_shieldBoost weaponBoost_exBurstDamMod weaponBoost_exBurstDurInt weaponBoost_exBurstDamModCap "
            "weaponBoost_exBurstDurTimeCap weaponBoost_exBurstFxTriggerTime weaponBoost_exBurstDurShots "
            "weaponBoost_exBurstDurShotsCap weaponBoost_rangeProjPercent weaponBoost_bounceDamageModifier weaponBoost_bounceAngle "
            "weaponJamming_jamDelayBeforeFirePerc weaponJamming_jamDelayAfterFirePerc lifeStealArmor_defenseRatio "
            "lifeStealArmor_healShipDeath lifeStealArmor_damRatioPercent damageResist_jamDelayResist "
            "damageResist_jamBurstDurationResist damagePerHealth",
        .Nodes =
            "cost repair refund cur cb rarityType boostType consumableContext invCategoryData creatorType equipRestrictionType "
            "numEquipped numFree numFreeTotal finalItemType completedItem stackingBonuses stackingBonusCounts "
            "conditionalTriggerRedirect hiddenConditionalEquipmentRedirects triggeredStats triggeredStackStats statsPopupChain "
            "statsPopupBounce statsPopupBeamBurst statsPopupPhaseHackCharge statsPopupPhaseHackDrain statsPopupAblativeSuppression "
            "lifeStealArmor_healBonus statusEffect_shieldDamageSplit passiveBonus_boost damageAllocation_damageTypeRestriction "
            "damageAllocation_weaponTypeRestriction damageAllocation_factionRestriction weaponBoost_damageMatrix "
            "subprojectileRedirect persistentItemReplacementRedirect"},
    {.Name = "ResourceObjectContext",
        .ObjectType = "resource-object",
        .Texts =
            "name tag type rootPath dependsOn upgradesTo description descriptor rotateddescriptor stats upgradeStats nameAndLevel "
            "resIcon invCategory initialDivisor finalDivisor powerTerm",
        .Ints = "startingAmount level objectorder discountAmount max rarity",
        .Longs = "xp",
        .Floats = "health maxFleetMass maxMass",
        .Nodes = "cur cb rarityType instance invCategoryData finalItemType"},
    {.Name = "LevelObjectContext",
        .ObjectType = "level-object",
        .Ints = "level attackThreshold attackThresholdUpper moreMedalsAttackThreshold",
        .Longs = "xp"},
    {.Name = "AttackableFleetLevelContext",
        .ObjectType = "attackablefleetlevel-object",
        .Ints = "playerFleetMinLevel playerFleetMaxLevel targetMinOffset targetMaxOffset"},
    {.Name = "PrizeObjectContext",
        .ObjectType = "prize-object",
        .Texts = "tag shipTemplate subHeading",
        .Ints = "index order maxClaim numPerClaim cost sortOrder",
        .Nodes = "instanceType"},
    {.Name = "LootItemObjectContext",
        .ObjectType = "lootitem-object",
        .Texts = "category",
        .Ints = "minVersion maxVersion tier most oneOf",
        .Floats = "highlighted",
        .Nodes = "type"},
    {.Name = "LootObjectContext",
        .ObjectType = "loot-object",
        .Texts = "type tag rootPath iconName tableTitle",
        .Ints = "rarity minimumProgressRequired isForLootTableOverride",
        .Nodes = "items"},
    {.Name = "ScriptTriggerObjectContext",
        .ObjectType = "scriptTrigger-object",
        .Texts =
            "breadcrumbContextMenuButton visualDepends triggerOnContextMenuClick triggerOnContextMenuDisplay "
            "contextMenuControllerTypes triggerOnUIManagerLoad contextMenuControllerTag breadcrumbModuleCategory techDepends ctaFx",
        .Ints = "repeatable showBreadcrumbOnModule contextMenuIconIgnoresModuleRestriction minVersion maxVersion",
        .Nodes = "type"},
    {.Name = "FleetTemplateObjectContext",
        .ObjectType = "fleetTemplateContext-object",
        .Texts =
            "type tag iconType loot name nameContext description defeatedDescription missionKey generalLoot encounterType "
            "attackSound victoryMessage findTargetOverride resistanceKey resistanceString fleetTags searchTags ship0 "
            "ship1 ship2 ship3",
        .Ints = "rank maxAssistingPlayers playerIdOverride isStaticEntity eventpoint isBaseSiege",
        .Nodes = "fleetType ppActivityList ppActivityCount theme"},
    {.Name = "FleetThemeObjectContext",
        .ObjectType = "fleetThemeContext-object",
        .Texts = "type name nameContext description defeatedDescription"},
    {.Name = "FleetIconObjectContext",
        .ObjectType = "fleetIconContext-object",
        .Texts = "type iconDefinitions",
        .Nodes = "iconList"},
    {.Name = "FleetOverrideDefaultObjectContext",
        .ObjectType = "fleetIconContext-object",
        .Texts = "type",
        .Ints = "isDefault"},
    {.Name = "FleetObjectContext",
        .ObjectType = "fleetObjectContext-object",
        .Texts = "type tag descriptor rootPath uiIconPath uiIcon",
        .Ints = "minFleetLevel"},
    {.Name = "EventObjectContext",
        .ObjectType = "event-object",
        .Texts =
            "type tag name pointsName prizes storeType imagePath pointsIconRootPath pointsIcon mainInstructions convertInstructions "
            "finishedInstructions shopClosedInstructions currentPoints notifStartsIn notifTimeRemain notifEventClosed "
            "pointsEarnedSplash factionSelectTitle defaultFactionData npcBaseAttackLabel infoPopupImgRootPath infoPopupImageFile "
            "infoPopupTitle infoPopupDescription infoPopupLogo cardBannerText cardBannerTextComplete cardBannerTextConvert",
        .Ints = "sequentialPrizes consumePoints splitPoints minPlayerLevel hasFactionSelector showInfoPopup",
        .Nodes = "refund factionList"},
    {.Name = "CivilWarObjectContext", .ObjectType = "event-object", .Texts = "type tag name"},
    {.Name = "CivilWarTextThemeObjectContext",
        .ObjectType = "civil-war-text-theme-object",
        .Texts = "type name buttonText eventCardDescription"},
    {.Name = "CivilWarImageThemeObjectContext",
        .ObjectType = "civil-war-image-theme-object",
        .Texts = "type eventCardImagePath eventCardImageName itemBackgroundColour"},
    {.Name = "AllianceWarObjectContext", .ObjectType = "event-object", .Texts = "type tag name"},
    {.Name = "AllianceWarTextThemeObjectContext",
        .ObjectType = "alliance-war-text-theme-object",
        .Texts =
            "type name buttonText eventCardDescription cardBannerText cardBannerTextComplete mainInstructions convertInstructions "
            "finishedInstructions preeventInstructions storeClosedInstructions"},
    {.Name = "AllianceWarImageThemeObjectContext",
        .ObjectType = "alliance-war-image-theme-object",
        .Texts = "type eventCardImagePath itemBackgroundColour"},
    {.Name = "AllianceWarTierThemeObjectContext", .ObjectType = "alliance-war-tier-theme-object", .Texts = "type name"},
    {.Name = "AllianceWarPrizeThemeObjectContext",
        .ObjectType = "alliancewarprizetheme-object",
        .Texts =
            "type title description shortDescription imageBackgroundSprite imageBackgroundColour cardTitle imagePath image "
            "backgroundColour backgroundSprite template bannerPath bannerImage imageType",
        .Ints = "showProprietor"},
    {.Name = "AllianceWarPrizeTextThemeObjectContext",
        .ObjectType = "alliancewarprizetexttheme-object",
        .Texts =
            "type title description shortDescription imageBackgroundSprite imageBackgroundColour cardTitle imagePath image "
            "backgroundColour backgroundSprite template bannerPath bannerImage imageType",
        .Ints = "showProprietor"},
    {.Name = "TimedSaleObjectContext",
        .ObjectType = "timedsale-object",
        .Texts = "type tag name equippedList",
        .Ints = "cost shipCount dispPercDiscount dispOrigCost cur cb",
        .Nodes = "leadShip"},
    {.Name = "DependencyObjectContext",
        .ObjectType = "dependency-object",
        .Texts = "type tag name cancelMission nameAndLevel rootPath",
        .Ints = "objectorder purchasable",
        .Nodes = "cur cb cost"},
    {.Name = "ConsumableObjectContext",
        .ObjectType = "consumable-object",
        .Texts =
            "type tag filter dependsOn part1 part2 part3 product name nameAndLevel description shortDescription rootPath "
            "invCategory discoverRecipes acquisitionInfo fleetShowType faction",
        .Ints = "objectorder softCap rarity fleetShowTarget level deprecated equipToIcon lifeTimeCap",
        .Nodes =
            "cur cb productType part1Type consumableInstance rarityType finalItemType completedItem invCategoryData inMarketCount "
            "inMarketList inZezuRoduCount inZezuRoduList refund replacedPersistentItemRedirect statsPopupSubProjectile"},
    {.Name = "RecipeObjectContext",
        .ObjectType = "recipe-object",
        .Texts =
            "type tag filter dependsOn product category description rootPath name nameAndLevel recipeDisplayItem discoverRecipes "
            "invCategory faction",
        .Ints = "objectorder softCap deprecated singleCostValue sortOrder productNum level",
        .Nodes =
            "cur cb productType part1Type consumableInstance parts cost finalItemType invCategoryData singleCostAmount "
            "singleCostType creatorType baseCost"},
    {.Name = "RecipeIngredientObjectContext",
        .ObjectType = "recipeIngredient-object",
        .Texts = "typeName",
        .Ints = "quantity",
        .Nodes = "type"},
    {.Name = "ShipUpgradeObjectContext",
        .ObjectType = "shipupgrade-object",
        .Ints = "hasUpgrade hasUpgradeResearch hasUpgradeRecipe",
        .Nodes = "upgradesFrom upgradesTo tokenType recipeType upgradeResearchType otherRecipeTypes"},
    {.Name = "MysteryBoxObjectContext",
        .ObjectType = "mysterybox-object",
        .Texts =
            "type name nameAndLevel tag rootPath shortDescription description filter staticDescription boxPath invCategory "
            "contentsTitleNormal contentsTitleWithSubtitles contentsAlwaysSubtitle contentsFirstGroupSubtitle "
            "contentsRemainingGroupSubtitle faction",
        .Ints = "useGenericName rarity max inMarketCount count adminPanelBox",
        .Nodes = "productType finalItemType invCategoryData rarityType cur inZezuRoduCount inZezuRoduList contents"},
    {.Name = "ShipTemplateDefObjectContext",
        .ObjectType = "shiptemplatedef-object",
        .Texts = "type tag name shortDescription iconRootPath icon nameAndLevel description invCategory",
        .Nodes = "completedItem invCategoryData"},
    {.Name = "CoinStorePackVisualObjectContext",
        .ObjectType = "coinstorepackvis-object",
        .Texts = "type name imgPath imgIcon description"},
    {.Name = "CoinStoreIAMTextThemeObjectContext",
        .ObjectType = "coinstoreiamtexttheme-object",
        .Texts = "type title description"},
    {.Name = "TimeTokenObjectContext",
        .ObjectType = "timetoken-object",
        .Texts =
            "type tag name descriptor description shortDescription rootPath queue icon invCategory filter dependsOn nameAndLevel "
            "reductionAmount expiryTime maxCapacity instanceId stats keyStats commonStats tokenInstance faction",
        .Ints = "rarity max",
        .Nodes = "invCategoryData finalItemType completedItem conditions timer rarityType cur"},
    {.Name = "FWRRewardObjectContext",
        .ObjectType = "fwrreward-object",
        .Texts = "type tag name shortDesc fullDesc nameAndLevel tooltip",
        .Nodes = "rewardType ship box"},
    {.Name = "FirstWeekRetetionThemeObjectContext",
        .ObjectType = "firstweekretentiontheme-object",
        .Texts = "type dayName shortDesc fullDesc tooltip"},
    {.Name = "CivilWarPrizeThemeObjectContext",
        .ObjectType = "civilwarprizetheme-object",
        .Texts =
            "type title description shortDescription imageBackgroundSprite imageBackgroundColour cardTitle imagePath image "
            "backgroundColour backgroundSprite template bannerPath bannerImage imageType",
        .Ints = "showProprietor"},
    {.Name = "CivilWarPrizeTextThemeObjectContext",
        .ObjectType = "civilwarprizetexttheme-object",
        .Texts =
            "type title description shortDescription imageBackgroundSprite imageBackgroundColour cardTitle imagePath image "
            "backgroundColour backgroundSprite template bannerPath bannerImage imageType",
        .Ints = "showProprietor"},
    {.Name = "MetaEscalationTextThemeObjectContext",
        .ObjectType = "metaescalationtexttheme-object",
        .Texts = "type name"},
    {.Name = "MetaEscalationPhaseThemeObjectContext",
        .ObjectType = "metaescalationphasetheme-object",
        .Texts = "type name"},
    {.Name = "CoinStoreSaleThemeObjectContext",
        .ObjectType = "coinstoresaletheme-object",
        .Texts =
            "type title description shortDescription imageBackgroundSprite imageBackgroundColour cardTitle imagePath image "
            "backgroundColour backgroundSprite template bannerPath bannerImage imageType",
        .Ints = "showProprietor"},
    {.Name = "CoinStoreNotificationThemeObjectContext",
        .ObjectType = "coinstorenotificationtheme-object",
        .Texts =
            "type title description timerDescription notifIcon notifIconPath imageType imageIcon imagePath imageBackgroundSprite "
            "imageBackgroundColour"},
    {.Name = "ZezuRoduLootDescriptionThemeObjectContext", .ObjectType = "??", .Texts = "type lootDescription"},
    {.Name = "ZezuRoduLootTypeThemeObjectContext", .ObjectType = "??", .Texts = "type lootType"},
    {.Name = "ZezuRoduSectorActivityThemeObjectContext",
        .ObjectType = "zezurodusectoractivitytheme-object",
        .Texts =
            "type audioPlayOnStart audioPlayOnEnd dialogItemBackgroundPath dialogItemBackgroundColour activityName "
            "activityDescription activityShortName fleetIconPath",
        .Ints = "showNotification notifDismissable notifLinksActivitySpecificDialog hideInSAD"},
    {.Name = "EngagementImageThemeObjectContext",
        .ObjectType = "??",
        .Texts = "type imagePath image featureImagePath featureImage",
        .Ints = "wideAspect"},
    {.Name = "EngagementTextThemeObjectContext",
        .ObjectType = "??",
        .Texts =
            "type notifFirstLine notifSecondLine dialogTitle dialogDesc awardNotifUpper awardNotifLowerMulti awardNotifLowerSingle "
            "awardNotifLowerBlueprint awardFeedCoins awardFeedBlueprintFull awardFeedBlueprintPiece awardFeedBlueprintPieces "
            "awardFeedMulti awardFeedSingle"},
    {.Name = "ReleaseNoteTypeThemeObjectContext",
        .ObjectType = "??",
        .Texts = "type template audioPlayOnOpen dialogItemBackgroundPath dialogItemBackgroundColour"},
    {.Name = "SaleTagThemeObjectContext",
        .ObjectType = "saletagtheme-object",
        .Texts = "type bannerMessage textColour backgroundColour",
        .Ints = "showBanner"},
    {.Name = "ItemMarketItemThemeObjectContext",
        .ObjectType = "itemmarketitemtheme-object",
        .Texts = "type themeImagePath",
        .Ints = "usePremiumBackground supportsMultipleItems"},
    {.Name = "ItemMarketItemPurchasedThemeObjectContext",
        .ObjectType = "itemmarketitempurchasedtheme-object",
        .Texts = "type notifFirstLine notifSecondLine feedItemStr template"},
    {.Name = "ItemTitleObjectContext", .ObjectType = "itemtitle-object", .Texts = "type itemTitle"},
    {.Name = "ItemPackDescriptionObjectContext",
        .ObjectType = "itempackdescription-object",
        .Texts = "type itemPackDescription"},
    {.Name = "ConsumableCostThemeObjectContext",
        .ObjectType = "consumablecosttheme-object",
        .Texts = "type name",
        .Ints = "showConsumableCost"},
    {.Name = "ItemMarketCategoryThemeObjectContext",
        .ObjectType = "itemmarketcategorytheme-object",
        .Texts =
            "type title description imagePath bgColour storeInfoRef openVoiceSfx openSfx closeSfx purchaseGenericSfx "
            "purchaseStrongboxSfx marketBuySfx",
        .Ints = "count"},
    {.Name = "MaintenanceNotificationThemeObjectContext",
        .ObjectType = "maintenancenotificationtheme-object",
        .Texts = "type imagePath image preCombatFirstLine preCombatSecondLine firstLine secondLine",
        .Ints = "useNormalBackground"},
    {.Name = "MaintenancePopupThemeObjectContext",
        .ObjectType = "maintenancepopuptheme-object",
        .Texts = "type title message"},
    {.Name = "AllianceCurrencyObjectContext",
        .ObjectType = "alliancecurrency-object",
        .Texts = "type pointsName pointsIconRootPath pointsIcon currentPoints pointsEarnedSplash"},
    {.Name = "EventCurrencyObjectContext",
        .ObjectType = "eventcurrency-object",
        .Texts = "type tag pointsName pointsIconRootPath pointsIcon currentPoints pointsEarnedSplash invCategory",
        .Nodes = "invCategoryData"},
    {.Name = "EventImageThemeObjectContext",
        .ObjectType = "eventimagetheme-object",
        .Texts = "type imagePath rewardsBanner rewardsBannerMobile storeBanner storeBannerMobile notifBanner"},
    {.Name = "EventTextThemeObjectContext",
        .ObjectType = "eventtexttheme-object",
        .Texts =
            "type name mainInstructions convertInstructions finishedInstructions shopClosedInstructions notifStartsIn "
            "notifTimeRemain notifEventClosed notifPoints cardBannerText cardBannerTextComplete cardBannerTextConvert "
            "factionSelectTitle npcBaseAttackLabel",
        .Ints = "showPreviewOnlyBanner"},
    {.Name = "EventSoundThemeObjectContext",
        .ObjectType = "eventsoundtheme-object",
        .Texts = "type eventStartSound eventEndSound"},
    {.Name = "NameObjectContext", .ObjectType = "name-object", .Texts = "type name"},
    {.Name = "DescriptionObjectContext", .ObjectType = "description-object", .Texts = "type description"},
    {.Name = "EventInfoPopupObjectContext",
        .ObjectType = "eventinfopopup-object",
        .Texts = "type infoPopupImgRootPath infoPopupImageFile infoPopupLogo infoPopupTitle infoPopupDescription",
        .Ints = "wideAspect"},
    {.Name = "StackingBonusesObjectContext",
        .ObjectType = "stackingbonuses-object",
        .Texts =
            "type tag bonusNameString bonusStatString bonusSubheadingString bonusPassiveBoostStat bonusDescString bonusEffectType "
            "bonusEffectContextPath bonusTag compatibleBonusTags fullStackBonusType fullStackBonusContextPath bonusColour bonusIcon "
            "fleetStatMultiply fleetStatAdd",
        .Ints = "bonusMinStacks bonusMaxStacks",
        .Nodes = "bonusEffectRedirect fullStackBonusRedirect"},
    {.Name = "DamageTypeObjectContext",
        .ObjectType = "damagetypedata-object",
        .Texts = "type tag dataName name dpsStatKey boostCategory boostCategoryType damageTypeColour icon",
        .Ints = "damageTypeVersion sortOrder"},
    {.Name = "DamageCategoryTypeObjectContext",
        .ObjectType = "damagecategorytypedata-object",
        .Texts = "type statString targetBoostCategoryType"},
    {.Name = "WeaponTypeObjectContext", .ObjectType = "weapontypedata-object", .Texts = "type tag name icon"},
    {.Name = "StorePageObjectContext",
        .ObjectType = "storepage-object",
        .Texts = "type template visualType dialogTag dialogOpenOverride",
        .Ints = "requiresAmber requiresTemporalShard"},
    {.Name = "NonResidentialSectorThemeObjectContext",
        .ObjectType = "nonresidentialsectortheme-object",
        .Texts =
            "type sectorActivityTheme sectorBackground sectorCombatBackground sectorCombatBaseBackground sectorCombatBasePlanet "
            "sectorAudio sectorColour"},
    {.Name = "ConditionalTriggerObjectContext",
        .ObjectType = "conditionaltrigger-object",
        .Texts = "type triggerType statsName statsDescription displayKey triggerEffect pendingIconShowDependency "
                 "conditionalTriggerActiveEffect remarks",
        .Ints = "maxStacks isDecreasePositive useForConditionalWeapon",
        .Floats =
            "triggerValue duration HEALTHLOST_activationThreshold0 HEALTHLOST_activationThreshold1 HEALTHLOST_activationThreshold2"},
    {.Name = "TLCAnnouncementThemeObjectContext",
        .ObjectType = "tlcannouncementtheme-object",
        .Texts = "type keyArtImage keyArtPath title description"},
    {.Name = "TLCCampaignThemeObjectContext",
        .ObjectType = "tlccampaigntheme-object",
        .Texts = "type keyArtPath keyArtImage title briefDescription fullDescription"},
    {.Name = "TLCTargetThemeObjectContext",
        .ObjectType = "tlctargettheme-object",
        .Texts = "type keyArtImage title description recommendation"},
    {.Name = "TLCRewardThemeObjectContext",
        .ObjectType = "tlcrewardtheme-object",
        .Texts = "type imagePath runthroughTitleText targetTitleText descriptionText"},
    {.Name = "BonusNodeSpawnerObjectContext",
        .ObjectType = "bonusnodespawner-object",
        .Texts =
            "type nodes1 nodes2 nodes3 nodes4 nodes5 nodes6 nodes7 nodes8 nodes9 nodes10 nodes11 nodes12 nodes13 nodes14 nodes15 "
            "nodes16 nodes17 nodes18 nodes19 nodes20 moduleDist1 moduleDist2 moduleDist3 moduleDist4 moduleDist5 moduleDist6 "
            "moduleDist7 moduleDist8 moduleDist9 moduleDist10 moduleDist11 moduleDist12 moduleDist13 moduleDist14 moduleDist15 "
            "moduleDist16 moduleDist17 moduleDist18 moduleDist19 moduleDist20"},
    {.Name = "FleetCommanderObjectContext",
        .ObjectType = "fleetcommander-object",
        .Texts =
            "type tag name nameAndLevel invCategory description shortDescription obtainMethod imagePath rootPath bonuses "
            "fleetBonusCondition fleetBonusCondition2 fleetBonusCondition3 fleetBonuses",
        .Ints = "rarity maxLevel sortOrder numBonusConditions fleetCommanderVersion",
        .Nodes = "max cur cb rarityType finalItemType completedItem invCategoryData"},
    {.Name = "FleetCommanderBonusObjectContext",
        .ObjectType = "fleetcommanderbonus-object",
        .Texts = "type tag component multiplierGraph",
        .Ints = "sortOrder"},
    {.Name = "FleetCommanderLevelContext", .ObjectType = "fleetcommanderlevel-object", .Ints = "level", .Longs = "xp"},
    {.Name = "FleetCommanderXPGainScaleContext",
        .ObjectType = "fleetcommanderxpgainscale-object",
        .Ints = "levelDiffMin levelDiffMax",
        .Floats = "xpScale"},
    {.Name = "SpawnShipObjectContext",
        .ObjectType = "spawnship-object",
        .Texts = "name type hull slots shield_category phaseScreen_category aiTargetPriority_priorityTargets",
        .Ints = "isinit chainAmount piercingAmount wallPiercingAmount bounceAmount aiTargetPriority_priorityRange "
                "aiTargetPriority_forceRetargetRange dotEffect_stackApply weaponJamming_jamDelayBeforeFire "
                "weaponJamming_jamDelayAfterFire weaponJamming_jamBurstDuration",
        .Floats =
            "dps totalHealth shield_health lifeStealArmor_health phaseScreen_health spec_dps grav_dps pyro_dps plasma_dps alien_dps "
            "voiddmg_dps blight_dps speed rotation_speed strafe_speed damagePerHealth shieldDefence aoeSize rangeMin rangeMax "
            "phasicDPS spec_phasicDPS grav_phasicDPS pyro_phasicDPS plasma_phasicDPS alien_phasicDPS voiddmg_phasicDPS "
            "blight_phasicDPS weaponBoost_exBurstDamMod weaponBoost_exBurstDurInt weaponBoost_exBurstDamModCap "
            "weaponBoost_exBurstDurTimeCap weaponBoost_exBurstDurShots weaponBoost_exBurstDurShotsCap "
            "statusEffect_stasisAmountSpeed statusEffect_stasisDuration statusEffect_cooldown statusEffect_suppressShieldRegen "
            "statusEffect_suppressShieldRegenPerc statusEffect_suppressRechargeDelay statusEffect_suppressRechargeDelayPerc "
            "statusEffect_suppressShieldRegenDuration dotEffect_damageThreshold dotEffect_damageThresholdPercent dotEffect_DPS "
            "dotEffect_dotInterval dotEffect_duration weaponJamming_jamDelayBeforeFirePerc weaponJamming_jamDelayAfterFirePerc",
        .Nodes =
            "hullObject slotObject shield_resistance phaseScreen_resistance statsComponentAiPriorities statsPopupBeamBurst "
            "statsPopupWeaponDot weaponPassiveDotDamage"},
    {.Name = "HullSkinObjectContext",
        .ObjectType = "hullskin-object",
        .Texts = "type tag rootPath descriptor template skin name nameAndLevel",
        .Ints = "level rarity isDefault",
        .Nodes = "equipment rarityType"},
    {.Name = "ModuleSkinObjectContext",
        .ObjectType = "moduleskin-object",
        .Texts = "type tag rootPath descriptor rotateddescriptor name nameAndLevel",
        .Ints = "level rarity isDefault",
        .Nodes = "equipment rarityType"},
};
// The array is static, so other sources reach it only through this span. `constinit` makes the
// compiler refuse an initializer that would have to run at startup. This matters because the order
// in which sources initialize their globals isn't fixed: code that runs early in another source
// and calls `Schema::All()` could otherwise see an empty span, and the list built from it is kept
// for good. A `const` at namespace scope is normally visible only in its own source; the `extern`
// declaration in Schema.h, which gets here through ObjectContext.h, makes this one visible to
// others. The array lives as long as the program, so schemas can keep references to its entries.
constinit const std::span<const SchemaDeclaration> SCHEMA_DECLARATIONS = DECLARATIONS;

// Definitions are created by the name of their kind. This template makes one function for each kind.
template <size_t PLACE> static Ref<ISerializable> MakeRecord() {
    // Has to be `constexpr`, since the `if constexpr` below needs the name during compilation.
    // That works because `PLACE` is a template argument and the array is `constexpr` too. With
    // `PLACE` 0 the name is `CostContext`, with 1 it is `CostMulContext`.
    constexpr std::string_view NAME = DECLARATIONS[PLACE].Name;
    // `CostMulContext` is the one kind with a class of its own, which applies price modifiers when
    // amounts are read. As a plain `ObjectContext` it would give the amounts without them. Its
    // constructor looks its schema up by the same name, so the name in the table, the one here and
    // the one in that constructor must be changed together: if only the table changed, this test
    // would be false without any error from the compiler. All other kinds take their schema by
    // index, without a search. That is right only while `Schema::All()` keeps the order of the
    // table. The first such call also builds the schemas.
    if constexpr (NAME == "CostMulContext") return New<CostMulContext>();
    else return New<ObjectContext>(Schema::All()[PLACE]);
}

// Registers a maker function for each name in the table. The variable exists only so that its
// initializer runs at startup. The index sequence gives the numbers from 0 to one less than the
// size of the table, and the fold over the comma makes one call to `Register` for each, in table
// order. For the first entry this passes `CostContext` and `MakeRecord<0>`. The makers are only
// handed over here, not called, so no schema is built yet. Globals of other sources may be
// initialized earlier, so their initializers can't count on these names being registered. A new
// entry in the table is registered without a change here.
static const int REGISTERED = []<size_t... PLACES>(std::index_sequence<PLACES...>) {
    (SerializbleTypes::Register(DECLARATIONS[PLACES].Name, typeid(ObjectContext), MakeRecord<PLACES>), ...);
    // The value has no meaning. It's there because the calls above give nothing that an `int`
    // could be initialized with.
    return 0;
}(std::make_index_sequence<std::size(DECLARATIONS)>());

}  // namespace qd
