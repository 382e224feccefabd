#include "Tests/EndToEnd/OtherServer.h"

namespace qd {

// Tests messages about buildings, research, missions, scripts and refused orders.
INSTANTIATE_TEST_SUITE_P(Base, OtherServer,
    testing::ValuesIn<ServerLineCase>({
        {"LockedBuildingLeadsToTheBridge", "close; tap Build; wait 1; tap Turret; wait 2; tap Bridge; reads Upgrade"},
        {"EachRewardWithoutRoomAsksAQuestionOfItsOwn",
            "mission MIS_CON_UPG_05; wait 1; close; tell v,-1,ms,MIS_CON_RES_03; tell v,-1,ms,MIS_CON_UPG_05; "
            "still Three are a fleet; tap Later; wait 1; lacks Three are a fleet; still Keep the lights on; tap Later; wait 1; lacks Storage is full"},
        {"MissionShowsThatItsFleetIsBeingRepaired",
            "mission MIS_NAV_BAT_02; ship-health 0.1; wait 1; close; tap Fleets; wait 1; tap Repair/First; wait 1; close; tap Avatar; wait 1;"
            "tap Missions; reads Vanguard is being repaired; finish; lacks Vanguard is being repaired"},
        {"RecyclingABuildingFromAMapAsksForConfirmation",
            "mission MIS_NAV_TEC_13; bridge 4; close; tell i,RES_ARM_REB_HUL_MET_03,cb,0;"
            "tell s,RES_ARM_REB_HUL_MET_03,dependsOn,objects.MOD_REB_TAL_02; go 101; tap Avatar; wait 1; tap Research; wait 1;"
            "tap Armour; wait 1; tap Gilded; wait 1; choose ResearchDialog/Rows/RequirementLink: Defence lab #; wait 1; tap Recycle;"
            "reads lost for good"},
        {"CancelledUpgradeOfADamagedBuildingShowsItsRefund",
            "bridge 3; close; building 34; button Upgrade; tap Buttons/First; wait 2; close; tell a,34,repair,0.1,100,0;"
            "tell f,34,health,0.5; building 30; button Upgrade; wait 1; tap Cancel; reads You get back all resources"},
        {"LabSaysThatMoreResearchNeedsALargerBridge",
            "mission MIS_NAV_TEC_13; bridge 2; close; set-all RES_HUL 1; close; tap Avatar;"
            "reads Everything researched. Needs bridge level 4"},
        {"RepairThatHasBecomeFreeNeedsNoSecondConfirmation",
            "bridge 3; close; tell i,62,repair.cost.Ore.cost,300; tap Cinder; wait 1; button Repair; reads costs 300 ore;"
            "tell i,62,repair.cost.Ore.cost,0; wait 0.5; tap Buttons/yes; reads Repairing a fleet"},
        {"NewsAboutBlueprintsAreInATab",
            "come-back; wait 1; tap Show all news; reads blueprint of Afterburner; tap Tabs/People; reads Nothing has happened yet;"
            "tap Tabs/Base; reads blueprint of Afterburner"},
        {"TwoEqualRefusalsAreShownOnce", "tell v,60,ad,late; tell v,61,ad,late; reads came too late"},
        {"RefusalBecauseOfADamagedYardHasNoGapInItsText", "tell v,60,ad,bb; reads must be repaired first."},
        {"RefusalAboutAnotherObjectHasNoGapInItsText",
            "tell v,34,ad,alone; reads Your fleet has no fleet to escort any more"},
        {"RefusalNamesBothObjectsItIsAbout",  // both names in "[name] can't reach [obj.name]." must be filled in
            "tell sto,dialog_unpowered_message,W25hbWVdIGNhbid0IHJlYWNoIFtvYmoubmFtZV0u;"
            "tell v,60,ad,unpowered,977; reads Vanguard can't reach the other one;"
            "tell v,977,ad,unpowered,61; reads Your fleet can't reach Long Night"},
        {"UnavailableBuildingSaysWhichBridgeItNeeds",
            "close; tell i,MOD_REB_ACA_01,cb,0; tap Build; reads Needs bridge level 3; lacks All built"},
        {"UpgradeThatNeedsALargerBridgeLeadsToIt",
            "close; tell i,OreMineB,cb,0; building 34; button Upgrade; tap Needs bridge level 2;"
            "reads Unlocks a third ore mine"},
        {"GoldMineForRegularCustomersLeadsToTheirRanks",
            "mission MIS_NAV_TEC_13; close; tell s,OreMineA,tag,GoldMine; tell s,OreMineA,name,Trade post;"
            "tell i,OreMineA,max,9; tell i,1,goldmine_unpurchasable_state,2; tap Build; wait 1; tap Trade post; wait 1;"
            "tap Regular customers; reads your base works faster"},
        {"UnknownCategoryOfResearchGetsItsOwnTab",
            "mission MIS_NAV_TEC_13; close; tell s,RES_WEA_REB_HUL_GRA_01_02,researchTabCategory,Resistance;"
            "building 33; button Research_Weapon; wait 1; tap Resistance; reads Better slug guns"},
        {"BuildingFarOutsideOfTheBaseStopsNothing",
            "set Ore 20000; bridge 3; close; tell p,33,20000000,5; wait 1; tap Build; wait 2; tap Antenna; wait 3;"
            "tap Buttons/First; wait 3; close; tap Build"},
        {"MissionWithoutProgressShowsNoCount",
            "mission MIS_NAV_TEC_13; close; tell s,17,MIS_NAV_HAL_04.state,visible; tap Avatar; wait 1; tap Missions;"
            "reads Protection for free; lacks / 12"},
        {"ScriptedMissionCanBeStarted",
            "mission MIS_NAV_TEC_13; close; tell s,17,MIS_NAV_HAL_04.state,visible; tell s,17,MIS_NAV_HAL_04.type.category,SCRIPT;"
            "tell i,17,MIS_NAV_HAL_04.type.fleetShowTarget,0; tap Missions/Flag; wait 1; tap Protection for free; reads Show me"},
        {"BuildingForTimeTokensShowsNoPriceForSpeedingUp",
            "set-all TimeTokenUpgrade 3; bridge 3; close; tell s,TimeTokenUpgrade,queue,build; set Ore 20000; tap Build; wait 2;"
            "tap Antenna; wait 3; tap Buttons/First; wait 3; close; wait 1; tap Build; wait 2; tap Ore mine; wait 2;"
            "drag 200 600 1200 600; wait 1; drag 200 600 1200 600; wait 2; tap Process/Boost; reads Ten minutes of upgrading"},
        {"MissionCanLeadToAKindOfBuilding",
            "tell s,17,MIS_CON_RES_03.type.showDialog,; tell s,17,MIS_CON_RES_03.type.moduleShowTag,Workshop;"
            "tap Go; reads Workshop"},
        {"MissionWithAnUnknownDialogShowsItsText",
            "tell s,17,MIS_CON_RES_03.type.showDialog,Some/Other.template; tap Go; reads Welcome aboard"},
        {"MissionWithTheResearchDialogLeadsToItsResearch",
            "mission MIS_CON_DEF_08; close; tell s,17,MIS_CON_DEF_08.state,visible; tell s,17,MIS_CON_DEF_08.type.moduleShowTarget,;"
            "tell s,17,MIS_CON_DEF_08.type.moduleShowTag,;"
            "tell s,17,MIS_CON_DEF_08.type.showDialog,GameAssets/UI/Templates/Desktop/Research/ResearchDialog.template;"
            "tap Missions/Flag; wait 1; tap Send shots back; wait 1; tap Show me; reads Mirror"},
        {"MissionWithTheShipFactoryDialogLeadsThere",
            "close; tell s,17,MIS_CON_RES_03.type.moduleShowTarget,; tell s,17,MIS_CON_RES_03.type.moduleShowTag,;"
            "tell s,17,MIS_CON_RES_03.type.showDialog,GameAssets/UI/Templates/Desktop/ShipFactoryDialog/ShipFactoryDialog.template;"
            "tap Go; reads Build ship"},
        {"ScriptThatOpensAnOpenMissionLeavesItOpen",
            "close; tap MissionsShown/Flag; reads Welcome aboard; tell nsc,L7;"
            "tell crs,L7,1,test,1,openMissionDialog,`MIS_CON_RES_03; still Welcome aboard"},
        {"BusyLabShowsItsListOfResearch",
            "mission MIS_NAV_TEC_13; close; tell a,33,research,0,900,0; wait 1; building 33; button Research;"
            "reads Twin beam"},
        {"BusyLabShowsNoTextBehindItsButtons",
            "mission MIS_NAV_TEC_13; close; tell a,33,research,0,900,0; wait 1; building 33; button Research; wait 1;"
            "tap Better slug guns; reads Two barrels; lacks Already researched"},
        {"LabShowsThatItIsBeingUpgraded",
            "mission MIS_NAV_TEC_13; close; building 33; button Research_Weapon; wait 1; tell a,33,upgrade,0,900,0;"
            "reads Being upgraded"},
        {"BusyBuildingCannotBeUpgradedOrRecycled",
            "mission MIS_CON_LAB_01; bridge 3; finish; close; building 33; button Upgrade; reads Recycle;"
            "tell a,33,research,0,900,0; reads Researching; lacks Recycle; tap Blocked/Cancel; reads Stop research?"},
        {"SlowServerStartsTheMissionForAnUpgradeOnce",
            "bridge 3; close; building 31; button Upgrade; wait 1; latency 3; twice Start mission; wait 1.5;"
            "try Start mission; wait 8; reads Show mission; lacks Not possible"},
        {"UpgradeCanBeginAfterItsMissionGaveTheMissingItem",
            "bridge 3; close; building 31; button Upgrade; wait 1; tap Start mission; wait 2; tap Show mission; wait 1;"
            "tap Collect; wait 2; key 27; lacks Repair drones; tap Buttons/First; wait 1; building 31;"
            "reads Being upgraded"},
        {"UpgradeDialogShowsTheValuesNamedByTheServer",
            "building 34; button Upgrade; reads Production per hour; close; wait 1;"
            "tell s,OreMineA,upgradeStats,>!/dialog.stats.Armor;"
            "building 34; button Upgrade; reads Repair time; lacks Production per hour"},
        {"BuildingUpgradedMeanwhileIsComparedWithItsNewLevel",
            "building 34; button Upgrade; reads +800; tell v,34,uc,OreMineA; reads Level 3; reads +1,600; lacks +2,400"},
        {"BuildingMenuShowsTheWholePriceOfTheNextLevel",
            "tell i,OreMineB,cost.Zyn,7; tell i,OreMineB,cost.Rads,0; building 34; button Info; reads 500 ore, 7 zynthium, 45s"},
        {"GoldMineShowsItsProgressToTheNextLevel",
            "tell s,OreMineA,tag,GoldMine; tell t,900,OreMineA; tell p,900,8,9; tell i,900,powered,1; wait 1;"
            "tell i,900,requiredPoints,80; tell f,900,upgradePoints,20; building 900; button Info;"
            "reads Progress to the next level: 25; tell f,900,upgradePoints,40; reads Progress to the next level: 50;"
            "tell i,900,cargo_capacity,10; tell gma,900,prod,300,600,0; still Producing; tell gma,900,prod,600,600,0; reads Full"},
        {"AsteroidMenuShowsWhenTheAsteroidIsFullAgain",
            "tell a,41,update,1,600,0; building 41; reads Used up; tell a,41,update,0,0,0; reads A mine next to this asteroid produces"},
        {"MineShowsTheYieldThatTheServerReports",
            "building 34; button Info; reads 1,200 per hour; tell a,34,prod,0,960,0; reads 1,500 per hour"},
        {"UpgradedMineShowsItsNewYield", "tell v,34,uc,OreMineA; building 34; button Info; reads 2,000 per hour"},
        {"MineWithoutAsteroidSaysSo",
            "tell i,34,hasBonusNode,0; building 34; button Info; reads Producing, no asteroid bonus"},
        {"DiscountOnBuildingsHalvesTheirPrices",
            "bridge 3; close; tell s,22,inc.mods.1.cat,build; tell s,22,inc.mods.1.currency,resources;"
            "tell f,22,inc.mods.1.multiplier,0.5; tell v,22,fsp,1; tap Build; reads 125"},
        {"VoidMatterIsShownOnceThePlayerHasSome", "tell i,7,cur,4321; reads 4,321; tap Build; still 4,321"},
        {"ResourceThatIsSentAgainShowsItsNewAmount", "close; tell t,4,Ore; tell i,4,cur,888; reads 888"},
        {"DailyMissionsGiveAmber",
            "tell i,1,mission_amber_modifier,150; tell i,17,MIS_CON_RES_03.type.Amber,40;"
            "tell s,17,MIS_CON_RES_03.type.timedMissions,DailyMission; tell s,17,MIS_CON_RES_03.state,complete; reads 60;"
            "tell s,17,MIS_CON_RES_03.state,claim; reads +60 Amber"},
        {"DailyMissionIsListedFirstIfItsTimeIsSentEarly",
            "close; tell t,800,DailyMission; tell i,800,remaining,600; tell s,800,mission,MIS_DAY_PATROL;"
            "tell i,17,MIS_DAY_PATROL.progress,0; tell s,17,MIS_DAY_PATROL.state,visible; tap Avatar; tap Missions;"
            "reads Win one battle a day"},
        {"TurretShowsTheSlotsOfItsNextLevel",
            "mission MIS_CON_DEF_03; close; choose object Turret; button Upgrade; reads Special slots; reads +1"},
        {"MissionWithATimeLimitShowsTheTimeLeft",
            "mission MIS_NAV_TEC_13; close; tell t,960,DailyMission; tell i,960,oneOff,1; tell s,960,mission,MIS_NAV_FLD_02;"
            "tell i,960,remaining,300; tap Missions/Flag; reads 4m; reads left; tell i,960,remaining,0; still Ore fields for us; lacks left"},
        {"MissionOutlastingTheDailyOnesShowsItsOwnTimeLeft",
            "mission MIS_NAV_TEC_13; close; tell t,961,DailyMission; tell s,961,mission,MIS_DAY_PATROL; tell i,961,remaining,200;"
            "tell s,17,MIS_DAY_PATROL.state,visible; tell t,960,DailyMission; tell s,960,mission,MIS_NAV_FLD_02;"
            "tell i,960,remaining,1500; tell i,960,oneOff,1; tap Missions/Flag; reads New daily missions in 3m; reads 24m;"
            "close; tap Avatar; tap Missions; reads 24m"},
        {"RepairIsNotOfferedWhileTheRepairYardIsUpgraded",
            "bridge 3; ship-health 0.1; close; tap Avatar; reads Needs repairs; tell a,31,upgrade,0,5000,0; reads Upgrading;"
            "lacks Needs repairs"},
        {"UpgradeOfARepairingYardCanBeSpedUp",
            "bridge 3; set-all TimeToken 3; ship-health 0.1; close; tap Fleets; wait 1; tap Repair/First; wait 1; tell a,31,upgrade,0,5000,0;"
            "still Stop the repair; lacks Speed up; close; tell ac,31,repairfleet; tell a,31,repairfleet,0,500,0; wait 1;"
            "tap Inventory; wait 1; tap TimeTokenTab; wait 1; tap Use; reads Remaining time: 1h 13m"},
        {"TimeTokensAreNotOfferedToABuildingWithoutPower",  // shortening that work would cost coins
            "bridge 3; set-all TimeToken 3; close; tell a,34,upgrade,0,5000,0; tap Build; reads Speed up; close;"
            "tell a,34,unpow,0,5000,0; tap Build; reads Still upgrading; lacks Speed up"},
        {"SpeedingUpIsOfferedInsteadOfCoinsWithTimeTokens",
            "bridge 3; close; building 34; tell a,34,upgrade,0,5000,0; reads Speed up; lacks Finish now;"
            "tell i,1,time_tokens,0; reads Finish now; lacks Speed up"},
        {"TimeTokenShowsTheExactTimeLeftAfterItsUse",
            "set-all TimeToken 3; bridge 3; close; building 34; tell a,34,upgrade,0,5000,0; wait 1; tap Speed up;"
            "reads Remaining time: 1h 13m"},
        {"UsingTheLastTimeTokenSaysThatNoneAreLeft",
            "bridge 3; set Ore 20000; set Rads 9000; close; building 30; wait 1; button Upgrade; wait 1; tap Upgrade; wait 2;"
            "close; building 30; wait 1; button Instant; wait 1; lacks no more time tokens; tap Buttons/Use;"
            "reads no more time tokens"},
        {"ExpiringTimeTokensAreUsedFirst",
            "bridge 3; close; grant TimeTokenHour 2; tell t,9100,TimeTokenHour,0; tell v,9100,ttt,0,0,5000;"
            "tell a,34,upgrade,0,5000,0; wait 1; building 34; wait 1; tap Speed up; reads Expires in 1h 23m; reads × 2"},
        {"LateFittingDialogDoesNotOpenOnAnotherView",
            "fast-fleets; bridge 4; close; latency 2; building 30; wait 3; button Manage; wait 0.3; building 30;"
            "button Manage; wait 0.3; go 101; wait 5; lacks Tap a slot"},
        {"ButtonHiddenByALessonReturnsWhenItIsSkipped",
            "close; tell nsc,L7; tell crs,L7,1,b,1,setObjectActive,`hud.Fleets,`false; wait 1; lacks Fleets; tell rasc,L7;"
            "reads Fleets"},
        {"FinishingAnUpgradeDoesNotPayForTheRepair",
            "close; tell a,34,upgrade,0,3600,0; tell f,34,health,0.5; tell a,34,repair,0,60,1; tap Build; wait 1;"
            "tap Buttons/SpeedUp; reads you have only 40"},
        {"FittingDialogExplainsWhyRefitIsDisabled",
            "bridge 4; close; building 30; wait 1; button Manage; wait 1; reads No changes yet;"
            "tap Base plates; lacks No changes yet"},
        {"HelpIsNotOfferedWhileAlliancesAreDisabled",
            "bridge 3; lead-alliance; reload; close; building 34; tell a,34,upgrade,0,5000,0; reads Ask for help; tell i,1,alliances,0;"
            "lacks Ask for help"},
        {"LastRaidIsReportedIfTheBattleLogBeginsWithIt",
            "tap Avatar; wait 1; raid; wait 2; tell t,900,BattleResult; tell s,900,winnerId,1001; tell s,900,loserId,2003;"
            "tell s,900,loser,Old_Fox; tell s,900,attackerId,2003; tell s,900,outcome,LOSE; tell i,900,ver,8;"
            "tell i,900,timeSince,90000; close; reads was raided; reads Corvin Hale broke through"},
        {"RepairThatHasNotBegunIsNotShownAsRunning",
            "mission MIS_NAV_TEC_13; close; wait 2; raid; reads Your base was raided; wait 1; close; wait 1; tap Workshop;"
            "reads Repair time; lacks Being repaired; close; building 30; button Repair; wait 1; close; tap Workshop;"
            "still Being repaired"},
        {"HelpIsNotOfferedForARepairThatHasNotBegun",
            "bridge 3; join-alliance 11; close; wait 2; raid; reads Your base was raided; wait 1; close; wait 1; building 30; wait 1;"
            "reads Repair; lacks Ask for help; button Repair; reads Ask for help"},
        {"SlowServerReceivesOneRequestForHelp",
            "bridge 3; join-alliance 11; close; building 34; button Upgrade; wait 1; tap First; wait 2; close; latency 3; building 34;"
            "wait 1; tap Ask for help; wait 2; tap Ask for help; wait 6; lacks Too late; lacks Ask for help"},
        {"BeginnersBonusListsAllThatIsFaster",
            "bridge 3; close; tell i,22,inc.modCount,7; tell s,22,inc.mods.2.cat,build; tell s,22,inc.mods.3.cat,upgrade;"
            "tell s,22,inc.mods.4.cat,repair; tell s,22,inc.mods.5.cat,craft; tell s,22,inc.mods.6.cat,conship;"
            "tell s,22,inc.mods.6.currency,time; tell v,22,fsp,1; wait 1; tap Beginner's bonus; reads Shipbuilding time"},
        {"TargetInALockedSectorShowsTheRequiredBridge",
            "bridge 3; open 900 60; close; tap News/Activities; wait 1; tap ActivityRow(Clone); wait 1;"
            "tap EventTarget(Clone)/Find; reads You need a level 5 bridge"},
        {"BackKeyLeavesARewardWithoutRoomForLater",
            "tell v,-1,ms,MIS_CON_RES_03; reads Storage is full; key 27; wait 2; lacks Too late"},
        {"FittingDialogOpensIfTheBuildingIsSentLast",
            "bridge 3; close; unanswered c; building 30; button Manage; tell t,500,EditModuleEquipment;"
            "tell t,501,EmptyModuleComponent; tell e,500,HI_01,501; tell v,500,e; tell v,500,end; wait 1;"
            "tell s,500,_inherits,>/instances.base.30; reads Bridge; reads Base plates"},
        {"NewBuildingOffersNothingBeforeItsPlaceIsSaved",
            "latency 3; bridge 3; close; tap Build; wait 1; tap Buttons/First; wait 4; reads Being built; lacks Upgrade"},
        {"OverweightDesignOfABuildingSaysSo",
            "mission MIS_NAV_TEC_13; close; building 30; button Manage; wait 1; tap Base plates; wait 1; tell i,170,mass,900;"
            "reads Too heavy: 900 of 800 t"},
        {"RepairYardShowsTheMassLimitOfFleets", "building 31; button Upgrade; reads Fleet mass limit; reads 30,000"},
        {"RecyclingAMineAlsoReturnsItsOre",
            "pass 3600; building 34; button Upgrade; wait 1; tap Recycle; reads +460; tap Buttons/Recycle; reads 1,960"},
        {"RecyclingATurretSaysThatItsPartsAreLost",
            "mission MIS_NAV_TEC_13; close; choose object Turret; wait 1; tap Recycle; reads the parts in it; close;"
            "tell i,WEA_REB_MOD_GRP_01_01,isPersistent,1; choose object Turret; wait 1; tap Recycle; reads will be lost for good;"
            "lacks the parts in it"},
        {"LateConfirmationToBuyAndBuildStartsTheBuilding",
            "bridge 3; set Ore -1450; set Coins 200; close; tap Build; wait 1; tap Buttons/Missing; wait 62; tap Confirm;"
            "wait 2; reads Being built"},
        {"BuildingFromAnotherDeviceAppearsWhenPlaced",
            "bridge 3; close; tell n,900,MOD_REB_ACA_01,0; wait 3; lacks Not there any more; tell t,900,MOD_REB_ACA_01,0;"
            "tell p,900,12,3; wait 1; building 900; reads Academy"},
        {"BuildingAnnouncedTwiceIsPlacedOnce",
            "bridge 3; close; latency 1; tap Build; wait 2; tap Buttons/First; tell n,100,OreMineA; reads Being built"},
        {"NewsSentTwiceAreNotShownAsNewAgain", "echo on; reload; wait 1; lacks Commanders wanted"},
        {"PausedMineIsShownAsNotProducing",
            "tell a,34,prod,0.2,1200,1; building 34; button Info; reads Not producing;"
            "tell a,34,prod,0.2,1200,0; reads Producing"},
        {"BridgePartsShowNoValuesThatOnlyShipsHave",
            "mission MIS_NAV_TEC_13; close; building 30; button Manage; reads Base plates; lacks ablative"},
        {"ForbiddenBuildingIsShownAsUnavailable",
            "mission MIS_NAV_TEC_13; close; tell i,MOD_REB_ACA_01,cb,0; tap Build; reads Not available now"},
        {"CancellingTheWorkOfAnotherBuildingNamesIt",
            "mission MIS_NAV_TEC_13; close; building 30; wait 1; button Manage; wait 2; tap Base plates; wait 1;"
            "tap Buttons/First; wait 1; close; choose object Turret; wait 2; button Manage; wait 2; tap Cancel;"
            "reads Bridge: do you want to stop"},
        {"CancellingAnotherResearchNamesIt",
            "mission MIS_NAV_TEC_13; close; building 33; button Research_Weapon; wait 1; tap Long gun; wait 1;"
            "tap Buttons/First; wait 1; tap Twin beam; wait 1; tap Cancel; reads Long gun: do you want to stop"},
        {"ItemThatNobodySellsIsOnlyOfferedByAMission",
            "bridge 2; close; tell s,PAR_CHIP,tag,Dependency; tell s,OreMineB,dependsOn,objects.PAR_CHIP;"
            "tell i,OreMineB,cb,0; building 34; button Upgrade; reads Get control chip from a mission; lacks or for coins"},
        {"BuildingGainedMeanwhileIsNotBoughtAgain",
            "bridge 2; close; tell s,MOD_REB_ACA_01,tag,Dependency; tell i,MOD_REB_ACA_01,cost.Coins,30;"
            "tell s,OreMineB,dependsOn,objects.MOD_REB_ACA_01; tell i,OreMineB,cb,0; building 34; button Upgrade; wait 1;"
            "tap 30; wait 1; tell i,MOD_REB_ACA_01,cur,1; tap Confirm; reads Nothing was bought"},
        {"UnansweredMoveOfABuildingIsReported",
            "bridge 3; close; show-building 34 1; silence; carry 34 14 14; wait 11; reads No answer yet"},
        {"UnansweredMenuOrderOfABuildingIsReported",
            "mission MIS_NAV_TEC_13; close; building 34; silence; button Dispose; wait 11; reads No answer yet"},
        {"UnansweredRepairOfTheBaseIsReported",
            "bridge 3; close; tell f,34,health,0.3; silence; building 31; button Repair_All; wait 11; reads No answer yet"},
        {"UnansweredRemovalOfAnAsteroidIsReported",
            "bridge 3; close; building 41; silence; button Dispose; wait 0.5; tap Buttons/ok; wait 11; reads No answer yet"},
        {"DesignRequestedTwiceKeepsTheChosenParts",
            "mission MIS_NAV_TEC_13; close; latency 3; building 30; button Manage; wait 1.5; building 30; button Manage;"
            "reads One moment; tap OK; reads Tap a slot; wait 0.5; tap Base plates; wait 4; lacks Not there any more; reads Fitted"},
        {"LateDesignDoesNotReplaceANewlyOpenedDialog",
            "mission MIS_NAV_TEC_13; close; latency 3; building 30; button Manage; wait 0.5; tap Build; wait 8; lacks Tap a slot"},
        {"LateUpgradeOpensNoTimeTokensOnAMap",
            "bridge 3; set Ore 20000; set Rads 9000; close; building 30; button Upgrade; wait 1; latency 3;"
            "tap Start and speed up; wait 0.5; go 101; wait 8; lacks Never expires"},
        {"LateBuildingOpensNoTimeTokensOverAnotherDialog",
            "size 1280 800; bridge 3; close; tell s,TimeTokenUpgrade,queue,build; tap Build; wait 1; tap Storage; wait 1;"
            "latency 3; tap Start and speed up; wait 0.5; tap Fleets; wait 12; lacks Never expires"},
        {"LateRecyclingQuestionDoesNotOpenOverAnotherDialog",
            "mission MIS_NAV_TEC_13; close; latency 3; building 34; button Dispose; wait 0.5; tap Build; wait 8;"
            "lacks lost for good"},
        {"RecyclingQuestionRequestedTwiceIsAskedOnce",
            "mission MIS_NAV_TEC_13; close; latency 3; building 34; button Dispose; wait 1.5; building 34; button Dispose;"
            "reads lost for good; tap Buttons/Cancel; wait 4; lacks lost for good"},
        {"LabWithoutPowerSaysSo",
            "mission MIS_NAV_TEC_13; close; building 33; button Research_Weapon; reads Start research; tell i,33,powered,0;"
            "reads No power; lacks Start research; tell a,33,unpow,0,300,0; still No power; lacks Cancel"},
        {"BuildingIsFittedOutAfterBuyingMissingResources",
            "mission MIS_NAV_TEC_13; set Ore 5; close; building 30; button Manage; wait 2; tap Base plates; wait 1;"
            "tap Buy the rest; wait 1; tap Confirm; wait 2; lacks Not there any more; building 30; reads Being fitted out"},
        {"LeavingADesignWarnsThatItsPartsWillBeLost",
            "mission MIS_NAV_TEC_13; close; building 30; button Manage; wait 1; tap Base plates; wait 1; key 27;"
            "reads will be lost; tap Leave; lacks Base plates"},
        {"RecyclingWarnsAgainWhenTheStorageFillsUp",
            "building 34; button Upgrade; wait 1; tap Recycle; wait 1; set Ore 20000; wait 1; tap Buttons/Recycle;"
            "reads the resources you get will be lost"},
        {"BuildingRecycledOnAnotherDeviceDisappears",
            "building 35; reads Zynthium filter; tell v,35,d; lacks Zynthium filter"},
        {"EffectsOfRocketsAreExplainedWithNumbers",
            "mission MIS_NAV_TEC_13; close; building 33; button Research_Weapon; tap Rockets; wait 1; tap Weakens targets;"
            "reads 15%; key 27; wait 1; tap Venom rockets; lacks Weakens targets; tap Damage over time; reads Explosive damage;"
            "lacks Energy damage"},
        {"GuestCanResearchItemsForTheirDevice",
            "mission MIS_NAV_TEC_13; close; tell s,RES_WEA_REB_HUL_GRA_03_01,platforms,gpl; building 33;"
            "button Research_Weapon; reads Long gun; close; tell s,RES_WEA_REB_HUL_GRA_03_01,platforms,ios; building 33;"
            "button Research_Weapon; reads Twin beam; lacks Long gun"},
        {"BuildingThatLosesPowerCannotBeUpgraded",
            "bridge 3; close; building 34; button Upgrade; reads Start and speed up; tell i,34,powered,0;"
            "reads Ore mine has no power; lacks Start and speed up"},
        {"MinefieldCanBeUpgradedWithoutPower",
            "bridge 3; close; tell s,OreMineA,tag,Minefield; building 34; button Upgrade; reads Start and speed up;"
            "tell i,34,powered,0; still Start and speed up; lacks has no power; close; building 34; button Upgrade;"
            "reads Start and speed up"},
        {"BuildingMenuDoesNotCoverTheButtons",
            "bridge 3; close; show-building 34 1; carry 34 14 14; wait 2; building 34; wait 1; tap News/Activities; reads Events"},
        {"FittingOutDuringAnAttackSaysThatItMustWait",
            "mission MIS_NAV_TEC_13; close; building 30; button Manage; wait 1; tap Base plates; raiders 2; wait 25; tap Later;"
            "still Wait until the attack is over"},
        {"ResearchDuringAnAttackSaysThatItMustWait",
            "bridge 3; wait 1; close; fast-fleets; go 101; raiders 2; wait 25; tap Later; wait 2; close; tap Avatar; wait 1;"
            "tap Research; reads Wait until the attack is over"},
        {"MissingBridgeLevelsLeadToTheNextLevel",
            "building 33; button Upgrade; wait 1; tap Needs bridge level 3; reads Bridge\nLevel 1"},
        // the repair comes first, no matter how the player has opened the dialog
        {"DamagedBridgeMustBeRepairedBeforeItsUpgrade",
            "bridge 2; set-all RES_ 1; close; set Ore 5000; set Rads 2000; raid; wait 2; close; wait 1; close; wait 1; building 33;"
            "button Upgrade; wait 1; tap Needs bridge level 3; reads This fleet needs a repair first"},
        {"RaisedLimitOfBuildingsIsCountedAtOnce", "bridge 2; close; wait 1; tell i,OreMineA,max,9; reads Build\n17"},
        {"RefusedDesignOfABuildingKeepsItsParts",
            "mission MIS_NAV_TEC_13; close; building 30; button Manage; wait 2; tap Base plates; wait 1; latency 3;"
            "tap Buttons/First; set Ore 0; wait 8; close; close; latency 0; building 30; button Manage; wait 2;"
            "lacks No changes yet"},
    }),
    ServerLineCase::NameOf);

}  // namespace qd
