#include "Tests/EndToEnd/OtherServer.h"

namespace qd {

// Tests messages about buildings, research, missions, scripts and refused orders.
INSTANTIATE_TEST_SUITE_P(Base, OtherServer,
    testing::ValuesIn<ServerLineCase>({
        {"EachRewardWithoutRoomIsAskedAbout",
            "mission MIS_CON_UPG_05; wait 1; close; tell v,-1,ms,MIS_CON_RES_03; tell v,-1,ms,MIS_CON_UPG_05; wait 1;"
            "reads A third Lance; tap Later; wait 1; lacks A third Lance; reads Keep the lights on; tap Later; wait 1; lacks Storage is full"},
        {"AMissionSaysWhenItsFleetIsRepaired",
            "mission MIS_NAV_BAT_02; ship-health 0.1; wait 1; close; tap Fleets; wait 1; tap Repair/First; wait 1; close; tap Avatar; wait 1;"
            "tap Missions; reads Vanguard is being repaired; finish; lacks Vanguard is being repaired; reads Show me"},
        {"WhoRecyclesABuildingOnAMapIsAsked",
            "mission MIS_NAV_TEC_13; bridge 4; close; tell i,RES_ARM_REB_HUL_MET_03,cb,0;"
            "tell s,RES_ARM_REB_HUL_MET_03,dependsOn,objects.MOD_REB_TAL_02; go 101; tap Avatar; wait 1; tap Research; wait 1;"
            "tap Armour; wait 1; tap Gilded; wait 1; choose ResearchDialog/Rows/RequirementLink: Defence lab #; wait 1; tap Recycle;"
            "reads lost for good"},
        {"WhoStopsTheUpgradeOfADamagedBuildingReadsWhatComesBack",
            "bridge 3; close; building 34; button Upgrade; tap Buttons/First; wait 2; close; tell a,34,repair,0.1,100,0;"
            "tell f,34,health,0.5; building 30; button Upgrade; wait 1; tap Cancel; reads You get back all resources"},
        {"ALabWhoseNextLevelTakesALargerBridgeSaysSo",
            "mission MIS_NAV_TEC_13; bridge 2; close; set-all RES_HUL 1; close; tap Avatar;"
            "reads Everything researched. Needs Bridge 4"},
        {"ARepairThatHasBecomeFreeMeanwhileIsNotAskedAboutAgain",
            "bridge 3; close; tell i,62,repair.cost.Ore.cost,300; tap Cinder; wait 1; button Repair; reads costs 300 Ore;"
            "tell i,62,repair.cost.Ore.cost,0; wait 0.5; tap Buttons/yes; reads Repairing a fleet"},
        {"TwoRefusalsOfAKindAreOnePopupWithItsWords",
            "tell v,60,ad,late; tell v,61,ad,late; reads another player was there first"},
        {"ARefusalThatNamesSomethingElseHasNoGap",
            "tell v,34,ad,alone; reads Your fleet has lost the fleet that it escorted"},
        {"ARefusalCallsEachOfTwoByItsName",  // both names in "[name] can't reach [obj.name]." must be filled in
            "tell sto,dialog_unpowered_message,W25hbWVdIGNhbid0IHJlYWNoIFtvYmoubmFtZV0u;"
            "tell v,60,ad,unpowered,977; reads Vanguard can't reach the other one;"
            "tell v,977,ad,unpowered,61; reads Your fleet can't reach Long Night"},
        {"WhatWaitsForABetterBridgeSaysSoWhateverElseTheServerSays",
            "close; tell i,MOD_REB_ACA_01,cb,0; tap Build; reads Needs Bridge 3; lacks All built"},
        {"AnUpgradeThatWaitsForABetterBridgeLeadsThere",
            "close; tell i,OreMineB,cb,0; building 34; button Upgrade; tap Needs bridge level 2;"
            "reads Opens a third ore mine"},
        {"AGoldMineForRegularsLeadsToThem",
            "mission MIS_NAV_TEC_13; close; tell s,OreMineA,tag,GoldMine; tell s,OreMineA,name,Trade post;"
            "tell i,OreMineA,max,9; tell i,1,goldmine_unpurchasable_state,2; tap Build; wait 1; tap Trade post; wait 1;"
            "tap Regular customers; reads their work takes less time"},
        {"ResearchOfAnyCategoryHasATab",
            "mission MIS_NAV_TEC_13; close; tell s,RES_WEA_REB_HUL_GRA_01_02,researchTabCategory,Resistance;"
            "building 33; button Research_Weapon; wait 1; tap Resistance; reads Better slug guns"},
        {"AMissionThatNobodyCountsTellsNoCount",
            "mission MIS_NAV_TEC_13; close; tell s,17,MIS_NAV_HAL_04.state,visible; tap Avatar; wait 1; tap Missions;"
            "reads Protection for free; lacks / 12"},
        {"AMissionThatIsAScriptBeginsWhoeverSaysSo",
            "mission MIS_NAV_TEC_13; close; tell s,17,MIS_NAV_HAL_04.state,visible; tell s,17,MIS_NAV_HAL_04.type.category,SCRIPT;"
            "tell i,17,MIS_NAV_HAL_04.type.fleetShowTarget,0; tap Missions/Flag; wait 1; tap Protection for free; reads Show me"},
        {"WhatTokensSpeedUpHasNoPriceInTheListOfBuildings",
            "set-all TimeTokenUpgrade 3; bridge 3; close; tell s,TimeTokenUpgrade,queue,build; set Ore 20000; tap Build; wait 2;"
            "tap Antenna; wait 3; tap Buttons/First; wait 3; close; wait 1; tap Build; wait 2; tap Ore mine; wait 2;"
            "drag 200 600 1200 600; wait 1; drag 200 600 1200 600; wait 2; tap Process/Boost; reads Ten minutes of upgrading"},
        {"AMissionMayNameAKindOfBuilding",
            "tell s,17,MIS_CON_RES_03.type.showDialog,; tell s,17,MIS_CON_RES_03.type.moduleShowTag,Workshop;"
            "tap Go; reads Workshop"},
        {"AMissionWhoseDialogNobodyHasShowsItsWords",
            "tell s,17,MIS_CON_RES_03.type.showDialog,Some/Other.template; tap Go; reads Welcome aboard"},
        {"AMissionLeadsToResearchByItsDialog",
            "mission MIS_CON_DEF_08; close; tell s,17,MIS_CON_DEF_08.state,visible; tell s,17,MIS_CON_DEF_08.type.moduleShowTarget,;"
            "tell s,17,MIS_CON_DEF_08.type.moduleShowTag,;"
            "tell s,17,MIS_CON_DEF_08.type.showDialog,GameAssets/UI/Templates/Desktop/Research/ResearchDialog.template;"
            "tap Missions/Flag; wait 1; tap Send shots back; wait 1; tap Show me; reads Mirror"},
        {"AMissionLeadsToTheShipFactoryByItsDialog",
            "close; tell s,17,MIS_CON_RES_03.type.moduleShowTarget,; tell s,17,MIS_CON_RES_03.type.moduleShowTag,;"
            "tell s,17,MIS_CON_RES_03.type.showDialog,GameAssets/UI/Templates/Desktop/ShipFactoryDialog/ShipFactoryDialog.template;"
            "tap Go; reads Build ship"},
        {"AScriptThatOpensTheMissionWhichIsReadLeavesItOpen",
            "close; tap MissionsShown/Flag; reads Welcome aboard; tell nsc,L7;"
            "tell crs,L7,1,test,1,openMissionDialog,`MIS_CON_RES_03; wait 1; reads Welcome aboard"},
        {"ALabAtWorkLeadsToItsList",
            "mission MIS_NAV_TEC_13; close; tell a,33,research,0,900,0; wait 1; building 33; button Research;"
            "reads Twin beam"},
        {"ALabAtWorkWritesNothingBehindItsButtons",
            "mission MIS_NAV_TEC_13; close; tell a,33,research,0,900,0; wait 1; building 33; button Research; wait 1;"
            "tap Better slug guns; reads Two barrels; lacks Already researched"},
        {"ALabThatIsBeingUpgradedSaysSo",
            "mission MIS_NAV_TEC_13; close; building 33; button Research_Weapon; wait 1; tell a,33,upgrade,0,900,0;"
            "reads Being upgraded"},
        {"ABuildingAtWorkIsNeitherUpgradedNorRecycled",
            "mission MIS_CON_LAB_01; bridge 3; finish; close; building 33; button Upgrade; reads Recycle;"
            "tell a,33,research,0,900,0; reads Researching; lacks Recycle; tap Blocked/Cancel; reads Stop research?"},
        {"AMissionForAnUpgradeIsStartedOnceHoweverSlowTheServer",
            "bridge 3; close; building 31; button Upgrade; wait 1; latency 3; twice Start mission; wait 1.5;"
            "try Start mission; wait 8; reads Show mission; lacks Not possible"},
        {"AnUpgradeCanBeginOnceItsMissionHasBroughtWhatItNeeds",
            "bridge 3; close; building 31; button Upgrade; wait 1; tap Start mission; wait 2; tap Show mission; wait 1;"
            "tap Collect; wait 2; key 27; lacks Repair drones; tap Buttons/First; wait 1; building 31;"
            "reads Being upgraded"},
        {"ABuildingListsWhatItsUpgradeShows",
            "building 34; button Upgrade; reads Production per hour; close; wait 1;"
            "tell s,OreMineA,upgradeStats,>!/dialog.stats.Armor;"
            "building 34; button Upgrade; reads Repair time; lacks Production per hour"},
        {"ABuildingThatHasGrownMeanwhileIsComparedWithItself",
            "building 34; button Upgrade; reads +800; tell v,34,uc,OreMineA; reads Level 3; reads +1,600; lacks +2,400"},
        {"AMenuTellsAllThatTheNextLevelCosts",
            "tell i,OreMineB,cost.Zyn,7; tell i,OreMineB,cost.Rads,0; building 34; button Info; reads 500 ore, 7 zynthium, 45s"},
        {"AGoldMineTellsHowMuchOfItsNextLevelIsEarned",
            "tell s,OreMineA,tag,GoldMine; tell t,900,OreMineA; tell p,900,8,9; tell i,900,powered,1; wait 1;"
            "tell i,900,requiredPoints,80; tell f,900,upgradePoints,20; building 900; button Info;"
            "reads Progress to the next level: 25; tell f,900,upgradePoints,40; reads Progress to the next level: 50;"
            "tell i,900,cargo_capacity,10; tell gma,900,prod,300,600,0; reads Producing; tell gma,900,prod,600,600,0; reads Full"},
        {"AnAsteroidIsFullAgainWhileItsMenuIsOpen",
            "tell a,41,update,1,600,0; building 41; reads Used up; tell a,41,update,0,0,0; reads A mine next to this asteroid produces"},
        {"AMineTellsWhatItReallyYields",
            "building 34; button Info; reads Produces 1,200; tell a,34,prod,0,960,0; reads Produces 1,500 per hour"},
        {"AMineThatHasGrownTellsWhatItYieldsNow",
            "tell v,34,uc,OreMineA; building 34; button Info; reads Produces 2,000 per hour"},
        {"AMineWithoutADepositSaysSo",
            "tell i,34,hasBonusNode,0; building 34; button Info; reads Producing, no asteroid nearby"},
        {"ADiscountOnBuildingHalvesItsPrices",
            "bridge 3; close; tell s,22,inc.mods.1.cat,build; tell s,22,inc.mods.1.currency,resources;"
            "tell f,22,inc.mods.1.multiplier,0.5; tell v,22,fsp,1; tap Build; reads 125"},
        {"VoidMatterIsShownOnceThereIsSome", "tell i,7,cur,4321; reads 4,321; tap Build; reads 4,321"},
        {"APurseThatIsToldAnewIsShown", "close; tell t,4,Ore; tell i,4,cur,888; reads 888"},
        {"MissionsOfEachDayBringAmber",
            "tell i,1,mission_amber_modifier,150; tell i,17,MIS_CON_RES_03.type.Amber,40;"
            "tell s,17,MIS_CON_RES_03.type.timedMissions,DailyMission; tell s,17,MIS_CON_RES_03.state,complete; reads 60;"
            "tell s,17,MIS_CON_RES_03.state,claim; reads +60 Amber"},
        {"MissionsOfADayComeFirstAlsoWhereTheirTimeIsToldBeforeThem",
            "close; tell t,800,DailyMission; tell i,800,remaining,600; tell s,800,mission,MIS_DAY_PATROL;"
            "tell i,17,MIS_DAY_PATROL.progress,0; tell s,17,MIS_DAY_PATROL.state,visible; tap Avatar; tap Missions;"
            "reads Win one battle a day"},
        {"ATurretTellsWhichSlotsItsNextLevelBrings",
            "mission MIS_CON_DEF_03; close; choose object Turret; button Upgrade; reads Special slots; reads +1"},
        {"AMissionThatRunsOutSaysWhen",
            "mission MIS_NAV_TEC_13; close; tell t,960,DailyMission; tell i,960,oneOff,1; tell s,960,mission,MIS_NAV_FLD_02;"
            "tell i,960,remaining,300; tap Missions/Flag; reads 4m; reads left; tell i,960,remaining,0; reads Ore fields for us; lacks left"},
        {"AMissionThatRunsOutAfterThoseOfTheDaySaysWhen",
            "mission MIS_NAV_TEC_13; close; tell t,961,DailyMission; tell s,961,mission,MIS_DAY_PATROL; tell i,961,remaining,200;"
            "tell s,17,MIS_DAY_PATROL.state,visible; tell t,960,DailyMission; tell s,960,mission,MIS_NAV_FLD_02;"
            "tell i,960,remaining,900; tell i,960,oneOff,1; tap Missions/Flag; reads New daily missions in 3m; reads 14m;"
            "close; tap Avatar; tap Missions; reads 14m"},
        {"NoRepairIsOfferedWhileTheYardItselfIsUpgraded",
            "bridge 3; ship-health 0.1; close; tap Avatar; reads Needs repairs; tell a,31,upgrade,0,5000,0; reads Upgrading;"
            "lacks Needs repairs"},
        {"TheUpgradeOfAYardThatMendsAFleetMeanwhileCanBeSpedUp",
            "bridge 3; set-all TimeToken 3; ship-health 0.1; close; tap Fleets; wait 1; tap Repair/First; wait 1; tell a,31,upgrade,0,5000,0;"
            "wait 1; reads Stop the repair; lacks Speed up; close; tell ac,31,repairfleet; tell a,31,repairfleet,0,500,0; wait 1;"
            "tap Inventory; wait 1; tap TimeTokenTab; wait 1; tap Use; reads Remaining time: 1h 13m"},
        {"TimeTokensAreNotOfferedForTheWorkOfABuildingWithoutPower",  // shortening that work would cost coins
            "bridge 3; set-all TimeToken 3; close; tell a,34,upgrade,0,5000,0; tap Build; reads Speed up; close;"
            "tell a,34,unpow,0,5000,0; tap Build; reads 1h 23m; lacks Speed up"},
        {"WhoHasTimeTokensIsOfferedThemByTheirName",
            "bridge 3; close; building 34; tell a,34,upgrade,0,5000,0; reads Speed up; lacks Finish now;"
            "tell i,1,time_tokens,0; reads Finish now; lacks Speed up"},
        {"ATimeTokenTellsExactlyWhatIsLeftAfterIt",
            "set-all TimeToken 3; bridge 3; close; building 34; tell a,34,upgrade,0,5000,0; wait 1; tap Speed up;"
            "reads Remaining time: 1h 13m"},
        {"WhoHasUsedTheirLastTimeTokenReadsSo",
            "bridge 3; set Ore 20000; set Rads 9000; close; building 30; wait 1; button Upgrade; wait 1; tap Upgrade; wait 2;"
            "close; building 30; wait 1; button Instant; wait 1; lacks no more time tokens; tap Buttons/Use;"
            "reads no more time tokens"},
        {"ATimeTokenThatExpiresIsUsedBeforeThoseThatLast",
            "bridge 3; close; grant TimeTokenHour 2; tell t,9100,TimeTokenHour,0; tell v,9100,ttt,0,0,5000;"
            "tell a,34,upgrade,0,5000,0; wait 1; building 34; wait 1; tap Speed up; reads Expires in 1h 2; reads × 2"},
        {"WhoLeavesBeforeABuildingCanBeFittedOutStaysWhereTheyAre",
            "fast-fleets; bridge 4; close; latency 2; building 30; wait 3; button Manage; wait 0.3; building 30;"
            "button Manage; wait 0.3; go 101; wait 5; lacks Tap a slot"},
        {"AButtonThatALessonHidesIsBackOnceThatIsSkipped",
            "close; tell nsc,L7; tell crs,L7,1,b,1,setObjectActive,`hud.Fleets,`false; wait 1; lacks Fleets; tell rasc,L7;"
            "reads Fleets"},
        {"WhoFinishesTheUpgradeOfADamagedBuildingDoesNotPayForItsRepair",
            "close; tell a,34,upgrade,0,3600,0; tell f,34,health,0.5; tell a,34,repair,0,60,1; tap Build; wait 1;"
            "tap Buttons/SpeedUp; reads you have only 40"},
        {"WhyABuildingCanNotBeRefittedYetIsSaid",
            "bridge 4; close; building 30; wait 1; button Manage; wait 1; reads No changes yet;"
            "tap Base plates; lacks No changes yet"},
        {"NobodyIsAskedForHelpWhileAlliancesAreSwitchedOff",
            "bridge 3; lead-alliance; reload; close; building 34; tell a,34,upgrade,0,5000,0; reads Ask for help; tell i,1,alliances,0;"
            "lacks Ask for help"},
        {"TheLastRaidIsToldThoughTheLogBeginsWithIt",
            "tap Avatar; wait 1; raid; wait 2; tell t,900,BattleResult; tell s,900,winnerId,1001; tell s,900,loserId,2003;"
            "tell s,900,loser,Old_Fox; tell s,900,attackerId,2003; tell s,900,outcome,LOSE; tell i,900,ver,8;"
            "tell i,900,timeSince,90000; close; reads was raided; reads Corvin Hale broke through"},
        {"ARepairThatNobodyHasBegunDoesntGoOn",
            "mission MIS_NAV_TEC_13; close; wait 2; raid; reads Your base was raided; wait 1; close; wait 1; tap Workshop;"
            "reads Repair time; lacks Being repaired; close; building 30; button Repair; wait 1; close; tap Workshop;"
            "reads Being repaired"},
        {"NobodyIsAskedForHelpWithARepairThatHasntBegun",
            "bridge 3; join-alliance 11; close; wait 2; raid; reads Your base was raided; wait 1; close; wait 1; building 30; wait 1;"
            "reads Repair; lacks Ask for help; button Repair; wait 1; building 34; reads Ask for help"},
        {"HelpIsAskedForOnceHoweverSlowTheServerIs",
            "bridge 3; join-alliance 11; close; building 34; button Upgrade; wait 1; tap First; wait 2; close; latency 3; building 34;"
            "wait 1; tap Ask for help; wait 2; tap Ask for help; wait 6; lacks Too late; lacks Ask for help"},
        {"ANewCaptainReadsAllThatIsFaster",
            "bridge 3; close; tell i,22,inc.modCount,7; tell s,22,inc.mods.2.cat,build; tell s,22,inc.mods.3.cat,upgrade;"
            "tell s,22,inc.mods.4.cat,repair; tell s,22,inc.mods.5.cat,craft; tell s,22,inc.mods.6.cat,conship;"
            "tell s,22,inc.mods.6.currency,time; tell v,22,fsp,1; wait 1; tap Beginner's bonus; reads Shipbuilding time"},
        {"WhoMayNotYetFlyToAnActivitysTargetReadsWhy",
            "bridge 3; open 900 60; close; tap News/Activities; wait 1; tap ActivityRow(Clone); wait 1;"
            "tap EventTarget(Clone)/Find; reads Needs bridge level 5"},
        {"WhoGoesBackLeavesTheRewardForLater",
            "tell v,-1,ms,MIS_CON_RES_03; reads Storage is full; key 27; wait 2; lacks Too late"},
        {"ABuildingIsFittedOutThoughItIsNamedLast",
            "bridge 3; close; unanswered c; building 30; button Manage; tell t,500,EditModuleEquipment;"
            "tell t,501,EmptyModuleComponent; tell e,500,HI_01,501; tell v,500,e; tell v,500,end; wait 1;"
            "tell s,500,_inherits,>/instances.base.30; reads Bridge; reads Base plates"},
        {"ABuildingOffersNothingBeforeItsServerKnowsWhereItStands",
            "latency 3; bridge 3; close; tap Build; wait 1; tap Buttons/First; wait 4; reads Being built; lacks Upgrade"},
        {"ABuildingsDesignThatIsTooHeavySaysSo",
            "mission MIS_NAV_TEC_13; close; building 30; button Manage; wait 1; tap Base plates; wait 1; tell i,170,mass,900;"
            "reads Too heavy: 900 of 800 t"},
        {"ARepairYardTellsHowHeavyFleetsMayBe", "building 31; button Upgrade; reads Fleet mass limit; reads 30,000"},
        {"AMineThatIsRecycledBringsWhatItHasMined",
            "pass 3600; building 34; button Upgrade; wait 1; tap Recycle; reads +460; tap Buttons/Recycle; reads 1,960"},
        {"WhoThinksForLongWhetherToBuildForCoinsSeesItAtOnce",
            "bridge 3; set Ore -1450; set Coins 200; close; tap Build; wait 1; tap Buttons/Missing; wait 62; tap Confirm;"
            "wait 2; reads Being built"},
        {"WhatIsBuiltOnAnotherDeviceIsPlacedThere",
            "bridge 3; close; tell n,900,MOD_REB_ACA_01,0; wait 3; lacks Not there any more; tell t,900,MOD_REB_ACA_01,0;"
            "tell p,900,12,3; wait 1; building 900; reads Academy"},
        {"ABuildingThatIsAnnouncedTwiceIsPlacedAtOnce",
            "bridge 3; close; latency 1; tap Build; wait 2; tap Buttons/First; tell n,100,OreMineA; reads Being built"},
        {"NewsThatAreToldTwiceStayInTheirList", "echo on; reload; wait 1; lacks Commanders wanted"},
        {"AMineThatItsServerHoldsStandsStill",
            "tell a,34,prod,0.2,1200,1; building 34; button Info; reads Not producing;"
            "tell a,34,prod,0.2,1200,0; reads Producing"},
        {"ABridgePromisesNothingThatNoShipFeels",
            "mission MIS_NAV_TEC_13; close; building 30; button Manage; reads Base plates; lacks ablative"},
        {"ABuildingThatMayNotBeHadIsNotAllBuilt",
            "mission MIS_NAV_TEC_13; close; tell i,MOD_REB_ACA_01,cb,0; tap Build; reads Not available now"},
        {"WhoCancelsTheWorkOnAnotherBuildingReadsWhoseThatIs",
            "mission MIS_NAV_TEC_13; close; building 30; wait 1; button Manage; wait 2; tap Base plates; wait 1;"
            "tap Buttons/First; wait 1; close; choose object Turret; wait 2; button Manage; wait 2; tap Cancel;"
            "reads Bridge: do you want to stop"},
        {"WhoLooksAtOneResearchAndCancelsAnotherReadsWhich",
            "mission MIS_NAV_TEC_13; close; building 33; button Research_Weapon; wait 1; tap Long gun; wait 1;"
            "tap Buttons/First; wait 1; tap Twin beam; wait 1; tap Cancel; reads Long gun: do you want to stop"},
        {"WhatNobodySellsComesFromAMissionAlone",
            "bridge 2; close; tell s,PAR_CHIP,tag,Dependency; tell s,OreMineB,dependsOn,objects.PAR_CHIP;"
            "tell i,OreMineB,cb,0; building 34; button Upgrade; reads Get Control chip from a mission; lacks or for coins"},
        {"WhatAMissionHasBroughtMeanwhileIsNotBought",
            "bridge 2; close; tell s,MOD_REB_ACA_01,tag,Dependency; tell i,MOD_REB_ACA_01,cost.Coins,30;"
            "tell s,OreMineB,dependsOn,objects.MOD_REB_ACA_01; tell i,OreMineB,cb,0; building 34; button Upgrade; wait 1;"
            "tap 30; wait 1; tell i,MOD_REB_ACA_01,cur,1; tap Confirm; reads Nothing was bought"},
        {"WhoMovesABuildingReadsThatNobodyAnswers",
            "bridge 3; close; show-building 34 1; silence; carry 34 14 14; wait 11; reads No answer yet"},
        {"WhoPressesABuildingsMenuReadsThatNobodyAnswers",
            "mission MIS_NAV_TEC_13; close; building 34; silence; button Dispose; wait 11; reads No answer yet"},
        {"WhoWantsToRepairTheBaseReadsThatNobodyAnswers",
            "bridge 3; close; tell f,34,health,0.3; silence; building 31; button Repair_All; wait 11; reads No answer yet"},
        {"WhoRemovesAnAsteroidReadsThatNobodyAnswers",
            "bridge 3; close; building 41; silence; button Dispose; wait 0.5; tap Buttons/ok; wait 11; reads No answer yet"},
        {"ADesignThatIsAskedForTwiceKeepsWhatWasChosen",
            "mission MIS_NAV_TEC_13; close; latency 3; building 30; button Manage; wait 1.5; building 30; button Manage;"
            "reads One moment; tap OK; reads Tap a slot; wait 0.5; tap Base plates; wait 4; lacks Not there any more; reads Refit"},
        {"WhoOpensSomethingElseWhileADesignIsOnItsWayStaysThere",
            "mission MIS_NAV_TEC_13; close; latency 3; building 30; button Manage; wait 0.5; tap Build; wait 8; lacks Tap a slot"},
        {"WhoLeavesTheBaseBeforeAnUpgradeBeginsIsNotLedToItsTimeTokens",
            "bridge 3; set Ore 20000; set Rads 9000; close; building 30; button Upgrade; wait 1; latency 3;"
            "tap Start and speed up; wait 0.5; go 101; wait 8; lacks Never expires"},
        {"WhoOpensSomethingElseBeforeABuildingBeginsIsNotLedToItsTimeTokens",
            "size 1280 800; bridge 3; close; tell s,TimeTokenUpgrade,queue,build; tap Build; wait 1; tap Storage; wait 1;"
            "latency 3; tap Start and speed up; wait 0.5; tap Fleets; wait 12; lacks Never expires"},
        {"WhoOpensSomethingElseIsNoLongerAskedWhetherToRecycle",
            "mission MIS_NAV_TEC_13; close; latency 3; building 34; button Dispose; wait 0.5; tap Build; wait 8;"
            "lacks lost for good"},
        {"WhoKeepsABuildingIsAskedOnce",
            "mission MIS_NAV_TEC_13; close; latency 3; building 34; button Dispose; wait 1.5; building 34; button Dispose;"
            "reads lost for good; tap Buttons/Cancel; wait 4; lacks lost for good"},
        {"ALabWithoutPowerSaysSo",
            "mission MIS_NAV_TEC_13; close; building 33; button Research_Weapon; reads Start research; tell i,33,powered,0;"
            "reads No power; lacks Start research; tell a,33,unpow,0,300,0; wait 1; reads No power; lacks Cancel"},
        {"ABuildingIsFittedOutOnceWhatItLacksIsBought",
            "mission MIS_NAV_TEC_13; set Ore 5; close; building 30; button Manage; wait 2; tap Base plates; wait 1;"
            "tap Buy the rest; wait 1; tap Confirm; wait 2; lacks Not there any more; building 30; reads Being fitted out"},
        {"WhoLeavesABuildingsPartsIsToldThatTheyGo",
            "mission MIS_NAV_TEC_13; close; building 30; button Manage; wait 1; tap Base plates; wait 1; key 27;"
            "reads will be lost; tap Leave; lacks Base plates"},
        {"ARecycledBuildingAsksAgainOnceAStorageHasFilledUp",
            "building 34; button Upgrade; wait 1; tap Recycle; wait 1; set Ore 20000; wait 1; tap Buttons/Recycle;"
            "reads lose some of what you get back"},
        {"ABuildingThatAnotherDeviceRecyclesGoes",
            "building 35; reads Zynthium filter; tell v,35,d; lacks Zynthium filter"},
        {"WhatRocketsDoBesideTheirDamageIsToldWithItsFigures",
            "mission MIS_NAV_TEC_13; close; building 33; button Research_Weapon; tap Rockets; wait 1; tap Makes vulnerable;"
            "reads 15%; key 27; wait 1; tap Venom rockets; lacks Makes vulnerable; tap Damage over time; reads Explosive damage;"
            "lacks Energy damage"},
        {"AGuestResearchesWhatIsForTheirDevice",
            "mission MIS_NAV_TEC_13; close; tell s,RES_WEA_REB_HUL_GRA_03_01,platforms,gpl; building 33;"
            "button Research_Weapon; reads Long gun; close; tell s,RES_WEA_REB_HUL_GRA_03_01,platforms,ios; building 33;"
            "button Research_Weapon; reads Twin beam; lacks Long gun"},
        {"NobodyUpgradesWhatHasLostItsPower",
            "bridge 3; close; building 34; button Upgrade; reads Start and speed up; tell i,34,powered,0;"
            "reads Ore mine has no power; lacks Start and speed up"},
        {"AMinefieldGrowsWithoutPower",
            "bridge 3; close; tell s,OreMineA,tag,Minefield; building 34; button Upgrade; reads Start and speed up;"
            "tell i,34,powered,0; wait 1; reads Start and speed up; lacks has no power; close; building 34; button Upgrade;"
            "reads Start and speed up"},
        {"WhatABuildingTellsCoversNoButton",
            "bridge 3; close; show-building 34 1; carry 34 14 14; wait 2; building 34; wait 1; tap News/Activities; reads Events"},
        {"WhoFitsOutABuildingDuringAnAttackReadsThatItMustWait",
            "mission MIS_NAV_TEC_13; close; building 30; button Manage; wait 1; tap Base plates; raiders 2; wait 25; tap Later;"
            "reads Wait until the attack is over"},
        {"WhoOpensALaboratoryDuringAnAttackReadsThatItMustWait",
            "bridge 3; wait 1; close; fast-fleets; go 101; raiders 2; wait 25; tap Later; wait 2; close; tap Avatar; wait 1;"
            "tap Research; reads Wait until the attack is over"},
        {"ABridgeThatIsTwoLevelsAwayLeadsToTheNextOne",
            "building 33; button Upgrade; wait 1; tap Needs bridge level 3; reads Bridge\nLevel 1"},
        // the repair comes first, no matter how the player has opened the dialog
        {"ADamagedBuildingIsRepairedBeforeItIsUpgraded",
            "bridge 2; set-all RES_ 1; close; set Ore 5000; set Rads 2000; raid; wait 2; close; wait 1; close; wait 1; building 33;"
            "button Upgrade; wait 1; tap Needs bridge level 3; reads This fleet needs a repair first"},
        {"MoreBuildingsThatAreAllowedAreCountedAtOnce",
            "bridge 2; close; wait 1; tell i,OreMineA,max,9; reads Build\n17"},
        {"PartsOfABuildingWaitWhereTheirOrderIsRefused",
            "mission MIS_NAV_TEC_13; close; building 30; button Manage; wait 2; tap Base plates; wait 1; latency 3;"
            "tap Buttons/First; set Ore 0; wait 8; close; close; latency 0; building 30; button Manage; wait 2;"
            "lacks No changes yet"},
    }),
    ServerLineCase::NameOf);

}  // namespace qd
