#include "Tests/EndToEnd/OtherServer.h"

namespace qd {

// The base, its ships and laboratories, scripts and refusals.
INSTANTIATE_TEST_SUITE_P(Base, OtherServer,
    testing::ValuesIn<ServerLineCase>({
        {"AFleetThatIsToldAnewHasItsName",
            "near; bridge 3; close; tap Fleets; wait 1; tell t,60,Fleet\ns,60,name,Zed\ns,60,state,ready; wait 1;"
            "reads Zed; lacks Vanguard; tap Long Night; wait 1; reads Zed"},
        {"EachRewardWithoutRoomIsAskedAbout",
            "mission MIS_CON_UPG_05; wait 1; close; tell v,-1,ms,MIS_CON_RES_03; tell v,-1,ms,MIS_CON_UPG_05; wait 1;"
            "reads Company; tap Later; wait 1; lacks Company; reads The lights are on; tap Later; wait 1; lacks Storage is full"},
        {"AMissionSaysWhenItsFleetIsRepaired",
            "mission MIS_NAV_BAT_02; hurt 0.1; wait 1; close; tap Fleets; wait 1; tap Repair/First; wait 1; close; tap Avatar; wait 1;"
            "tap Missions; reads Vanguard is being repaired; finish; lacks Vanguard is being repaired; reads Show me"},
        {"WhoRecyclesABuildingOnAMapIsAsked",
            "mission MIS_NAV_TEC_13; bridge 4; close; tell i,RES_ARM_REB_HUL_MET_03,cb,0;"
            "tell s,RES_ARM_REB_HUL_MET_03,dependsOn,objects.MOD_REB_TAL_02; go 101; tap Avatar; wait 1; tap Research; wait 1;"
            "tap Armour; wait 1; tap Gilded; wait 1; choose ResearchDialog/Rows/NeedLink: Defence lab #; wait 1; tap Recycle;"
            "reads lose it for good"},
        {"WhoStopsTheUpgradeOfADamagedBuildingReadsWhatComesBack",
            "bridge 3; close; building 34; button Upgrade; tap Buttons/First; wait 2; close; tell a,34,repair,0.1,100,0;"
            "tell f,34,health,0.5; building 30; button Upgrade; wait 1; tap Cancel; reads You get back all its resources"},
        {"WhoStopsAShipWhileABuildingIsFittedOutIsAskedAboutTheShip",
            "mission MIS_NAV_TEC_13; close; give Ore 20000; give Rads 9000; near; tell a,30,concomp,0,900,0; tap Ships; wait 1;"
            "tap Build ship; wait 1; close; building 32; button Cancel; reads stop the work on this ship; tap Stop it;"
            "building 32; lacks Being"},
        {"WhoIsOfferedAWorkshopReadsWhatItTakes",
            "bridge 3; close; tell i,MOD_REB_WOR_01,cost.Rads,70; tap Fleets; wait 1; tap Pike; tap Details; wait 1; tap Hull versions;"
            "wait 1; tap Make the refit kit; reads takes: 400 Ore, 70 Radium. Build one now?"},
        {"ALabWhoseNextLevelTakesALargerBridgeSaysSo",
            "mission MIS_NAV_TEC_13; bridge 2; close; have RES_HUL 1; close; tap Avatar; reads Everything researched. Needs Bridge 4"},
        {"WhoRepairsAFleetByItsMenuReadsWhatThatTakes",
            "bridge 3; close; tell i,62,repair.cost.Ore.cost,300; tap Cinder; wait 1; button Repair; reads costs 300 Ore;"
            "tap Buttons/yes; reads Repairing a fleet"},
        {"ARepairThatHasBecomeFreeMeanwhileIsNotAskedAboutAgain",
            "bridge 3; close; tell i,62,repair.cost.Ore.cost,300; tap Cinder; wait 1; button Repair; reads costs 300 Ore;"
            "tell i,62,repair.cost.Ore.cost,0; wait 0.5; tap Buttons/yes; reads Repairing a fleet"},
        {"TwoRefusalsOfAKindAreOnePopupWithItsWords",
            "tell v,60,ad,late; tell v,61,ad,late; reads there is nothing left to do"},
        {"ARefusalThatNamesSomethingElseHasNoGap",
            "tell v,34,ad,alone; reads Your fleet has lost the fleet that it followed"},
        {"ARefusalCallsEachOfTwoByItsName",  // its text is "[name] can't reach [obj.name]."
            "tell sto,dialog_unpowered_message,W25hbWVdIGNhbid0IHJlYWNoIFtvYmoubmFtZV0u;"
            "tell v,60,ad,unpowered,977; reads Vanguard can't reach the other one;"
            "tell v,977,ad,unpowered,61; reads Your fleet can't reach Long Night"},
        {"WhatWaitsForABetterBridgeSaysSoWhateverElseTheServerSays",
            "close; tell i,MOD_REB_ACA_01,cb,0; tap Build; reads Needs Bridge 3; lacks All built"},
        {"AnUpgradeThatWaitsForABetterBridgeLeadsThere",
            "close; tell i,OreMineB,cb,0; building 34; button Upgrade; tap Needs bridge 2; reads Opens a third ore mine"},
        {"AGoldMineForRegularsLeadsToThem",
            "mission MIS_NAV_TEC_13; close; tell s,OreMineA,tag,GoldMine; tell s,OreMineA,name,Trade post;"
            "tell i,OreMineA,max,9; tell i,1,goldmine_unpurchasable_state,2; tap Build; wait 1; tap Trade post; wait 1;"
            "tap Regulars; reads Larus works faster for regulars"},
        {"WhatIsOfAnUnknownCategoryCanBeFoundAllTheSame",
            "have BOX 2; mission MIS_NAV_TEC_13; close; tell s,BOX_MISS_03,invCategory,Relic;"
            "tell s,PAR_FRAME,invCategory,Relic; tap Inventory; reads Strongbox; tap Recipes; reads Hull frame"},
        {"ResearchOfAnyCategoryHasATab",
            "mission MIS_NAV_TEC_13; close; tell s,RES_WEA_REB_HUL_GRA_01_02,researchTabCategory,Resistance;"
            "building 33; button Research_Weapon; wait 1; tap Resistance; reads Better slug guns"},
        {"TheNextMarkOfAPartIsListedOnceItsResearchHasEnded",
            "bridge 3; close; armada; join; tap Fleets; wait 1; tap Refit; wait 2; lacks 28; tell i,WEA_REB_HUL_GRA_01_02,cb,1;"
            "tell i,WEA_REB_HUL_GRA_01_02,cur,1; reads 28"},
        {"AMissionThatNobodyCountsTellsNoCount",
            "mission MIS_NAV_TEC_13; close; tell s,17,MIS_NAV_HAL_04.state,visible; tap Avatar; wait 1; tap Missions;"
            "reads No invoice; lacks / 12"},
        {"AMissionThatIsAScriptBeginsWhoeverSaysSo",
            "mission MIS_NAV_TEC_13; close; tell s,17,MIS_NAV_HAL_04.state,visible; tell s,17,MIS_NAV_HAL_04.type.category,SCRIPT;"
            "tell i,17,MIS_NAV_HAL_04.type.fleetShowTarget,0; tap Missions/Flag; wait 1; tap No invoice; reads Show me"},
        {"WhatTokensSpeedUpHasNoPriceInTheListOfBuildings",
            "have TimeTokenUpgrade 3; bridge 3; close; tell s,TimeTokenUpgrade,queue,build; give Ore 20000; tap Build; wait 2;"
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
            "tap Missions/Flag; wait 1; tap Send it back; wait 1; tap Show me; reads Mirror"},
        {"AMissionLeadsToTheShipFactoryByItsDialog",
            "close; tell s,17,MIS_CON_RES_03.type.moduleShowTarget,; tell s,17,MIS_CON_RES_03.type.moduleShowTag,;"
            "tell s,17,MIS_CON_RES_03.type.showDialog,GameAssets/UI/Templates/Desktop/ShipFactoryDialog/ShipFactoryDialog.template;"
            "tap Go; reads Build ship"},
        {"AScriptThatOpensTheMissionWhichIsReadLeavesItOpen",
            "close; tap MissionsShown/Flag; reads Welcome aboard; tell nsc,L7;"
            "tell crs,L7,1,test,1,openMissionDialog,`MIS_CON_RES_03; wait 1; reads Welcome aboard"},
        {"ALabAtWorkLeadsToItsList",
            "mission MIS_NAV_TEC_13; close; tell a,33,research,0,900,0; wait 1; building 33; button Research; reads Twin lance"},
        {"ALabAtWorkWritesNothingBehindItsButtons",
            "mission MIS_NAV_TEC_13; close; tell a,33,research,0,900,0; wait 1; building 33; button Research; wait 1;"
            "tap Better slug guns; reads Two barrels; lacks Already researched"},
        {"ALabThatIsBeingUpgradedSaysSo",
            "mission MIS_NAV_TEC_13; close; building 33; button Research_Weapon; wait 1; tell a,33,upgrade,0,900,0;"
            "reads Being upgraded"},
        {"ABuildingAtWorkIsNeitherUpgradedNorRecycled",
            "mission MIS_CON_LAB_01; bridge 3; finish; close; building 33; button Upgrade; reads Recycle;"
            "tell a,33,research,0,900,0; reads Researching; lacks Recycle; tap Blocked/Cancel; reads Stop research?"},
        {"AMissionForAnUpgradeIsStartedOnceHoweverFarTheServer",
            "bridge 3; close; building 31; button Upgrade; wait 1; distance 3; twice Start mission; wait 1.5;"
            "try Start mission; wait 8; reads Show mission; lacks Not possible"},
        {"AnUpgradeCanBeginOnceItsMissionHasBroughtWhatItNeeds",
            "bridge 3; close; building 31; button Upgrade; wait 1; tap Start mission; wait 2; tap Show mission; wait 1;"
            "tap Collect; wait 2; key 27; lacks Repair drones; tap Buttons/First; wait 1; building 31;"
            "reads Being upgraded"},
        {"WhoHasNoLabForAResearchIsLedToWhatComesFirst",
            "close; tap Ships; wait 1; tap Change hull; wait 1; tap IVRA; wait 1; tap Needle; wait 1; tap Needs Bridge 2;"
            "reads Opens a third ore mine; bridge 3; close; tap Ships; wait 1; tap Change hull; wait 1; tap IVRA; wait 1;"
            "tap Needle; wait 1; tap Needs Hull lab; reads Develops new hulls"},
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
            "tell a,41,update,1,600,0; building 41; reads Used up; tell a,41,update,0,0,0; reads A mine next to it produces"},
        {"AMineTellsWhatItReallyYields",
            "building 34; button Info; reads Produces 1,200; tell a,34,prod,0,960,0; reads Produces 1,500 per hour"},
        {"AMineThatHasGrownTellsWhatItYieldsNow",
            "tell v,34,uc,OreMineA; building 34; button Info; reads Produces 2,000 per hour"},
        {"AMineWithoutADepositSaysSo",
            "tell i,34,hasBonusNode,0; building 34; button Info; reads No deposit beside it"},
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
            "reads One battle a day"},
        {"ATurretTellsWhichSlotsItsNextLevelBrings",
            "mission MIS_CON_DEF_03; close; choose object Turret; button Upgrade; reads Special slots; reads +1"},
        {"AMissionThatRunsOutSaysWhen",
            "mission MIS_NAV_TEC_13; close; tell t,960,DailyMission; tell i,960,oneOff,1; tell s,960,mission,MIS_NAV_FLD_02;"
            "tell i,960,remaining,300; tap Missions/Flag; reads 4m; reads left; tell i,960,remaining,0; reads The ring is ours; lacks left"},
        {"AMissionThatRunsOutAfterThoseOfTheDaySaysWhen",
            "mission MIS_NAV_TEC_13; close; tell t,961,DailyMission; tell s,961,mission,MIS_DAY_PATROL; tell i,961,remaining,200;"
            "tell s,17,MIS_DAY_PATROL.state,visible; tell t,960,DailyMission; tell s,960,mission,MIS_NAV_FLD_02;"
            "tell i,960,remaining,900; tell i,960,oneOff,1; tap Missions/Flag; reads New daily missions in 3m; reads 14m;"
            "close; tap Avatar; tap Missions; reads 14m"},
        {"AHullWhoseBlueprintIsFoundMeanwhileIsListed",
            "mission MIS_NAV_TEC_13; close; tell i,BLU_HUL_REB_DES_MET_01,instance.curPieces,0; tap Ships; wait 1; tap Change hull;"
            "wait 1; tap Free captains; wait 1; tap Lance; wait 1; reads Frigate; lacks Trident;"
            "tell i,BLU_HUL_REB_DES_MET_01,instance.curPieces,2; reads Trident; tap Design this ship; wait 2; reads Lance"},
        {"AHullWhoseBlueprintIsKnownWithoutItsPiecesIsListed",
            "mission MIS_NAV_TEC_13; close; tell i,BLU_HUL_REB_DES_MET_01,instance.curPieces,0;"
            "tell i,BLU_HUL_REB_DES_MET_01,cur,1; tap Ships; wait 1; tap Change hull; wait 1; tap Free captains; wait 1; tap Lance;"
            "reads Trident"},
        {"WhoKnowsABlueprintWithoutItsPiecesStillGetsToTheBlueprints",
            "bridge 3; close; tell i,BLU_HUL_REB_DES_MET_01,instance.curPieces,0;"
            "tell i,BLU_WEA_REB_HUL_SPE_20_01,instance.curPieces,0; wait 2; lacks Blueprints;"
            "tell i,BLU_HUL_REB_DES_MET_01,cur,1; wait 2; tap Blueprints; wait 1; reads Trident"},
        {"AFormationWhoseBlueprintIsFoundMeanwhileIsListed",
            "mission MIS_NAV_TEC_13; close; tell i,BLU_FRM_WEDGE,cur,0; tell i,BLU_FRM_WEDGE,instance.curPieces,0; tap Fleets;"
            "wait 1; tap Lead/Formation; wait 1; tap Column; reads Two by two; lacks Wedge; tell i,BLU_FRM_WEDGE,instance.curPieces,1; reads Wedge; reads Two by two"},
        {"WhoKnowsNoHullIsToldSo",
            "tell i,HullA,cb,0; tell i,HUL_REB_LBR_MET_01,cb,0; tell i,HUL_REB_LBR_MET_02,cb,0;"
            "tell i,HUL_IVR_FRI_MET_01,cb,0; tell i,HUL_REB_COR_MET_01,cb,0; tap Ships; reads No hull yet"},
        {"ABlueprintThatIsOnItsWayIsNotOfferedAgain",
            "give Coins 500; tap Blueprints; reads Pieces; tap Buy/Content/Buy; wait 1; distance 3; tap Buttons/Confirm;"
            "reads On its way; tap Buy/Content/Buy; wait 1; lacks Pay with coins; reads 15 / 15"},
        {"WhoTapsALockedPartReadsWhatItNeeds", "tap Ships; wait 2; tap Rotary gun; reads Better slug guns"},
        {"ASeventhFleetIsInReach",
            "bridge 3; close; tell t,901,Fleet; tell e,901,0,50; tell t,902,Fleet; tell e,902,0,50; tell t,903,Fleet;"
            "tell e,903,0,50; tell t,904,Fleet; tell s,904,name,Far Cry; tell e,904,0,50; wait 1; tap Far Cry;"
            "reads Too heavy for your repair yard"},
        {"WhoseFleetIsTooHeavyReadsByHowMuch",
            "bridge 3; close; tell i,60,mass,12500; wait 1; tap Vanguard; reads 12,500 of 10,000 t; tap Fleets; wait 1;"
            "reads 12,500 of 10,000 t"},
        {"NoRepairIsOfferedWhileTheYardItselfIsUpgraded",
            "bridge 3; hurt 0.1; close; tap Avatar; reads Needs repairs; tell a,31,upgrade,0,5000,0; reads Upgrading;"
            "lacks Needs repairs"},
        {"AFleetIsRepairedAtOnceWhileItsYardIsUpgraded",
            "bridge 3; hurt 0.1; close; tap Avatar; tap Repair; wait 1; tap Buttons/First; wait 1; tell a,31,upgrade,0,5000,0;"
            "wait 1; tap Timer/SpeedUp; reads Pay with coins; tap Confirm; reads Launch fleet"},
        {"TheUpgradeOfAYardThatMendsAFleetMeanwhileCanBeSpedUp",
            "bridge 3; have TimeToken 3; hurt 0.1; close; tap Fleets; wait 1; tap Repair/First; wait 1; tell a,31,upgrade,0,5000,0;"
            "wait 1; reads Stop the repair; lacks Speed up; close; tell ac,31,repairfleet; tell a,31,repairfleet,0,500,0; wait 1;"
            "tap Inventory; wait 1; tap TimeTokenTab; wait 1; tap Use; reads 1h 13m will be left"},
        {"TimeTokensAreNotOfferedForTheWorkOfABuildingWithoutPower",  // it would cost coins
            "bridge 3; have TimeToken 3; close; tell a,34,upgrade,0,5000,0; tap Build; reads Speed up; close;"
            "tell a,34,unpow,0,5000,0; tap Build; reads 1h 23m; lacks Speed up"},
        {"AWorkshopThatIsSwitchedOffSaysSo",
            "mission MIS_NAV_TEC_13; close; tell i,1,crafting,0; wait 1; tap Inventory; reads Workshops and inventories are closed"},
        {"WhoHasTimeTokensIsOfferedThemByTheirName",
            "bridge 3; close; building 34; tell a,34,upgrade,0,5000,0; reads Speed up; lacks Finish now;"
            "tell i,1,time_tokens,0; reads Finish now; lacks Speed up"},
        {"WhoResearchesWhereAHullIsChosenIsOfferedTheirTimeTokens",
            "mission MIS_NAV_TEC_13; close; tap Ships; wait 2; tap Change hull; wait 1; tap IVRA; wait 2; tap Regent; wait 1;"
            "tap Start and speed up; wait 2; key 27; wait 1; tap IVRA; wait 2; tap Regent; reads Stop research; reads Speed up"},
        {"WhoRepairsAFleetForCoinsReadsWhichAndWhatFor",
            "armada; join; hurt 0.3; tap Fleets; wait 1; tap Buttons/Coins; reads This finishes the work at once; lacks You get it"},
        {"WhoLeavesADesignIsNotAskedToBuyWhatItLacks",
            "close; give Ore 50; tap Ships; reads Buy the rest; distance 2; tap Buy the rest; wait 0.5; key 27; wait 4;"
            "lacks You still need; tap Ships; wait 5; tap Buy the rest; reads You still need 180 Ore"},
        {"ATimeTokenTellsExactlyWhatIsLeftAfterIt",
            "have TimeToken 3; bridge 3; close; building 34; tell a,34,upgrade,0,5000,0; wait 1; tap Speed up; reads 1h 13m will be left"},
        {"WhoHasUsedTheirLastTimeTokenReadsSo",
            "bridge 3; give Ore 20000; give Rads 9000; close; building 30; wait 1; button Upgrade; wait 1; tap Upgrade; wait 2;"
            "close; building 30; wait 1; button Instant; wait 1; lacks no more time tokens; tap Buttons/Use;"
            "reads no more time tokens"},
        {"ATimeTokenThatExpiresIsUsedBeforeThoseThatLast",
            "bridge 3; close; grant TimeTokenHour 2; tell t,9100,TimeTokenHour,0; tell v,9100,ttt,0,0,5000;"
            "tell a,34,upgrade,0,5000,0; wait 1; building 34; wait 1; tap Speed up; reads Expires in 1h 2; reads × 2"},
        {"AShipArrivesInItsFleetThoughTheDialogHasClosed",
            "distance 1; tap Fleets; wait 1; tap Move; wait 1; tap Long Night; wait 1; tap Add a ship; wait 0.3; close; wait 8;"
            "tap Fleets; wait 1; tap Long Night; reads 1,400"},
        {"WhoLeavesBeforeABuildingCanBeFittedOutStaysWhereTheyAre",
            "near; bridge 4; close; distance 2; building 30; wait 3; button Manage; wait 0.3; building 30;"
            "button Manage; wait 0.3; go 101; wait 5; lacks Tap a slot"},
        {"AFleetWhoseNameMayNotBeReadKeepsItsOld",
            "size 1280 800; bridge 4; close; tell s,60,name,A; tap Fleets; wait 1; press 1100 110; key 8; write bastard; press 640 30;"
            "reads Choose another name"},
        {"AScriptKnowsAFleetsTabByItsFleet",
            "tell nsc,L7; tell crs,L7,1,b,1,setObjectActive,`61,`false; lacks Long Night; go 101;"
            "reads Long Night; tell crs,L7,2,b,1,setObjectActive,`61,`false; lacks Long Night"},
        {"AButtonThatALessonHidesIsBackOnceThatIsSkipped",
            "close; tell nsc,L7; tell crs,L7,1,b,1,setObjectActive,`hud.Fleets,`false; wait 1; lacks Fleets; tell rasc,L7;"
            "reads Fleets"},
        {"ASlotThatALessonHasLockedOpensOnceThatIsSkipped",
            "near; close; tap Ships; wait 2; tell nsc,L7; tell crs,L7,1,b,1,setItemSlotCanClick,`AM_01,`false; wait 1;"
            "tell rasc,L7; wait 1; lacks Iron plates; tap Upper/HullSlot(Clone); reads Iron plates"},
        {"WhoHasTooManyShipsReadsHowManyMayBe",
            "bridge 4; close; tell i,1,max_hulls,2; tap Fleets; wait 1; tap Add a ship; reads 8 / 2"},
        {"WhoHasNoRoomForAnotherShipReadsSoWhereItWouldBeBuilt",
            "bridge 4; close; tell i,1,max_hulls,9; tap Ships; wait 2; lacks have more ships; tell i,1,max_hulls,8;"
            "reads You can't have more ships; close; tap Fleets; wait 1; tap Refit; wait 2; lacks have more ships"},
        {"TheSignOfOtherLevelsShowsThemAndFitsNothing",
            "near; mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Refit; wait 2; tap PickerRow(Clone)/Fold;"
            "reads 20   100 t; reads No changes yet"},
        {"ADoubleTapFitsAPartThatComesInSeveralMarks",
            "mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Halberd; wait 1; tap Refit; wait 2; twice Slug gun;"
            "lacks No changes yet"},
        {"APartThatNeedsAnotherSlotSaysWhich",
            "armada; join; tap Fleets; wait 1; tap Refit; wait 2; reads Light weapon"},
        {"AFittedPartIsTakenOutWhereItIsExplained",
            "size 1280 800; mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Refit; wait 2; press 803 600; wait 1;"
            "press 302 306; wait 1; tap Remove; reads It has no weapon yet"},
        {"AMissingResearchLeadsBackToTheWorkshop",
            "mission MIS_NAV_TEC_13; close; tell i,RES_HUL_REB_LBR_MET_02,cur,0; tell i,RECIPE_TOK_HUL_REB_LBR_MET_02,cb,0; wait 1;"
            "tap Workshop; wait 1; tap Refit kit; wait 1; tap Pike refit; wait 1; lacks Parts missing; key 27;"
            "wait 1; reads Parts missing"},
        {"AKitThatIsHeldIsUsedWhereTheServerSaysNoMoreOfItsRecipe",
            "mission MIS_NAV_TEC_13; close; tell i,RECIPE_TOK_HUL_REB_LBR_MET_02,cb,0; wait 1; tap Workshop; wait 1;"
            "tap Refit kit; wait 1; tap Use one you own; reads Ship upgrade"},
        {"AShipsDesignWaitsForTheResearchOfAPart",
            "size 1280 800; have TimeToken 3; mission MIS_NAV_TEC_13; close; tap Ships; wait 1; press 630 130; wait 1; tap Arc lance;"
            "reads 710 / 720; tap Research; reads Start research; tap Start and speed up; reads Finishes it; key 27;"
            "reads 710 / 720"},
        {"AShipsStrengthAgainstOthersDoesNotReadAsAWeakness",
            "tap Fleets; wait 1; tap Details; reads Against carriers; reads +20%"},
        {"AShipsDesignWaitsForWhatItsPartsNeed",
            "size 1280 800; mission MIS_NAV_TEC_13; close; tap Ships; wait 1; press 630 130; wait 1; tap Arc lance;"
            "reads 710 / 720; tap Rapid lance; wait 1; choose ItemPopup/Rows/NeedLink: Twin lance; reads Start research; wait 1; key 27; reads 710 / 720"},
        {"AResearchThatADesignLedToEndsBeforeThePlayersEyes",
            "size 1280 800; mission MIS_NAV_TEC_13; close; tap Ships; wait 1; press 630 130; wait 1; tap Rapid lance; wait 1;"
            "choose ItemPopup/Rows/NeedLink: Twin lance; wait 1; tap Start research; wait 1; finish; wait 2;"
            "reads Already researched; key 27; wait 1; reads Tap a slot"},
        {"AShieldsWeaknessIsShownAndIsNoChange",
            "armada; join; tap Fleets; wait 1; tap Refit; wait 2; reads -20; tap Shield; wait 1;"
            "reads Resists energy damage; lacks +50%"},
        {"AKitThatIsBeingMadeIsCalledSoInTheCorner",  // its recipe bears the name of the ship that it leads to
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tap Craft; wait 1; close; wait 1; reads Refit kit: Pike"},
        {"WhoLooksAtAPartOfARecipeGoesBackToThatRecipe",
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tap Ingredients/Ingredient(Clone); wait 1;"
            "tap Back to the recipe; reads Parts and a little time"},
        {"TheProfileSaysWhichShipIsBuilt",
            "mission MIS_NAV_TEC_13; close; tap Ships; wait 1; tap Build ship; wait 1; close; tap Avatar; reads Building Pike"},
        {"AKitThatIsHeldIsUsedByAPressOnItsWords",  // an empty list of needs lay over them
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tap Refit kit; wait 1; tap Use one you own;"
            "reads Choose the ship to upgrade"},
        {"WhoseShipFactoryIsDamagedPaysForTheShipAndNotForTheRepair",
            "bridge 6; join; wait 2; close; tell i,32,isConstructingRefit,1; tell i,32,constructingId,50;"
            "tell a,32,refitship,0,900,0; tell f,32,health,0.5; tell a,32,repair,0,60,1; tap Fleets; wait 1; tap Lance; wait 1;"
            "tap Buttons/SpeedUp; reads you have only 40; key 27; wait 1; tap Stop; reads This has ended already"},
        {"WhoFinishesTheUpgradeOfADamagedBuildingDoesNotPayForItsRepair",
            "close; tell a,34,upgrade,0,3600,0; tell f,34,health,0.5; tell a,34,repair,0,60,1; tap Build; wait 1;"
            "tap Buttons/SpeedUp; reads you have only 40"},
        {"WhoseCommanderIsOutReadsWhyNoOtherFleetGetsThem",
            "bridge 6; join; wait 2; close; tell t,81,CMD_REB_02; tell i,81,fleetid,60; tell s,60,state,deployed; tap Fleets;"
            "wait 1; tap Long Night; wait 1; tap Lead/Commander; reads Call it back first; tell s,60,state,ready;"
            "lacks Call it back first; reads Assign to fleet"},
        {"AFleetCanGoOnceTheFactoryHasTurnedToAnotherShip",
            "bridge 6; join; wait 2; close; tap Fleets; wait 1; tell i,32,constructingId,50; reads In the factory;"
            "tell i,32,constructingId,59; lacks In the factory"},
        {"WhyAShipCanNotBeRefittedStandsOnItsPage",
            "mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Cinder; wait 1; tap Details; wait 1;"
            "reads Have it repaired first; tap Vanguard; wait 1; tap Details; lacks Have it repaired first"},
        {"WhyABuildingCanNotBeRefittedYetIsSaid",
            "bridge 4; close; building 30; wait 1; button Manage; wait 1; reads No changes yet;"
            "tap Base plates; lacks No changes yet"},
        {"TheLastMarkOfAHullIsComparedWithTheOneBefore",
            "mission MIS_NAV_TEC_13; close; tap Ships; wait 1; tap Change hull; wait 1; tap Free captains; wait 1;"
            "tap Compare versions; reads Changes from Pike I"},
        {"NobodyIsAskedAboutTheNextMarkOfAShipThatHasGone",
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tap Refit kit; wait 1; tap Use one you own; wait 2;"
            "tap Ship/Equip; reads Next version; wait 1; tell v,52,d; lacks Next version; reads Choose the ship to upgrade"},
        {"CraftMakesWhatWasChosenAlsoOnceThePartsForItAreGone",
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tap Sort/Open; wait 1; tap Only items you can make; wait 1; key 27;"
            "wait 1; tap Hull frame; wait 1; tap Buttons/First; wait 2; finish; wait 1; tap Buttons/First; wait 2; finish; wait 1;"
            "tap Buttons/First; wait 2; finish; wait 1; reads The ribs of a new hull; try Buttons/First; wait 1;"
            "reads The ribs of a new hull; lacks Crafting"},
        {"WhoUsesATimeTokenStaysWithThoseOfItsKind",
            "mission MIS_NAV_TEC_13; close; building 33; wait 1; button Research_Weapon; wait 1; tap Buttons/First; wait 1;"
            "close; tap Inventory; wait 1; tap TimeTokenTab; wait 1; tap Ten minutes of research; wait 1; tap Details/Use;"
            "wait 2; tap Buttons/Use; wait 1; tap Buttons/yes; wait 2; reads Takes ten minutes off a research"},
        {"WhoTakesTheLastOfAMaterialApartReadsThatNoneIsLeft",
            "mission MIS_NAV_TEC_13; close; grant PAR_CHIP 1; tap Inventory; wait 1; tap MaterialsTab; wait 1; tap Control chip;"
            "wait 1; tap Take apart; wait 1; tap Take apart; wait 1; try Take it apart; wait 2; reads Thinks for a ship"},
        {"WhoWaitsForAMaterialStillSeesItOnceItHasCome",
            "mission MIS_NAV_TEC_13; close; tap Inventory; wait 1; tap MaterialsTab; wait 1; tap Control chip; wait 1;"
            "reads Thinks for a ship; grant PAR_CHIP 1; wait 1; reads Thinks for a ship"},
        {"TimeTokensThatAreSwitchedOffSaySo",
            "mission MIS_NAV_TEC_13; close; tell i,1,time_tokens,0; tap Workshop; wait 1;"
            "tap TimeTokenTab; wait 1; reads Time tokens are switched off"},
        {"WhatThereIsNoRoomForIsntMade",
            "mission MIS_NAV_TEC_13; close; grant PAR_FRAME 999; grant TimeTokenUpgrade 99; wait 1; close; tap Workshop;"
            "wait 1; tap Hull frame; wait 1; reads No room for more; try Buttons/First; wait 1; lacks Crafting;"
            "tap Ten minutes of upgrading; wait 1; reads Takes ten minutes; reads No room for more"},
        {"ARecipeThatLacksAPartPromisesNothingOfTheMines",
            "size 1280 800; mission MIS_NAV_TEC_13; close; tell i,RECIPE_TOK_CHIP,cost.Ore,900;"
            "tell i,RECIPE_TOK_TIME_SHIP,cost.Ore,900; tap Workshop; wait 1; tap Control chip; wait 1; give Ore 0;"
            "reads Mined in; tap Ten minutes in the dock; lacks Mined in; reads Buy the rest"},
        {"ARecipeIsMadeAgainOnceThereIsRoomForTime",
            "mission MIS_NAV_TEC_13; close; tell i,TimeTokenUpgrade,cur,99; tap Workshop; wait 1; reads No room for more;"
            "tell i,TimeTokenUpgrade,cur,3; lacks No room for more"},
        {"NobodyIsAskedForHelpWhileAlliancesAreSwitchedOff",
            "bridge 3; lead; join; close; building 34; tell a,34,upgrade,0,5000,0; reads Ask for help; tell i,1,alliances,0;"
            "lacks Ask for help"},
        {"WhoHasNoWorkshopFindsAPartOnItsShip",
            "size 1280 800; close; grant ARM_REB_HUL_OLD_01 1; tap Fleets; wait 1; tap Refit; wait 2; press 580 131;"
            "wait 1; tap Warden's plating; wait 1; tap Refit ship; wait 1; finish; wait 1; close; tap Inventory; wait 1;"
            "tap Warden's plating; wait 1; tap Where to find it; reads Frigate"},
        {"ADamagedShipIsRefittedFromNoSide",
            "size 1280 800; close; grant ARM_REB_HUL_OLD_01 1; tap Fleets; wait 1; tap Refit; wait 2; press 580 131;"
            "wait 1; tap Warden's plating; wait 1; tap Refit ship; wait 1; finish; wait 1; close; hurt 0.5; wait 2; close;"
            "tap Inventory; wait 1; tap Warden's plating; wait 1; tap Where to find it; reads It is damaged. Have it repaired first"},
        {"TheLastRaidIsToldThoughTheLogBeginsWithIt",
            "tap Avatar; wait 1; raid; wait 2; tell t,900,BattleResult; tell s,900,winnerId,1001; tell s,900,loserId,2003;"
            "tell s,900,loser,Old_Fox; tell s,900,attackerId,2003; tell s,900,outcome,LOSE; tell i,900,ver,8;"
            "tell i,900,timeSince,90000; close; reads was raided; reads Corvin Hale got through"},
        {"ARepairThatNobodyHasBegunDoesntGoOn",
            "mission MIS_NAV_TEC_13; close; wait 2; raid; reads Your base was raided; wait 1; close; wait 1; tap Workshop;"
            "reads Repair time; lacks Being repaired; close; building 30; button Repair; wait 1; close; tap Workshop;"
            "reads Being repaired"},
        {"NobodyIsAskedForHelpWithARepairThatHasntBegun",
            "bridge 3; member 11; close; wait 2; raid; reads Your base was raided; wait 1; close; wait 1; building 30; wait 1;"
            "reads Repair; lacks Ask for help; button Repair; wait 1; building 34; reads Ask for help"},
        {"HelpIsAskedForOnceHoweverFarTheServerIs",
            "bridge 3; member 11; close; building 34; button Upgrade; wait 1; tap First; wait 2; close; distance 3; building 34;"
            "wait 1; tap Ask for help; wait 2; tap Ask for help; wait 6; lacks Too late; lacks Ask for help"},
        {"AShipFactoryThatNobodyRepairsYetCanBeMendedAtOnce",
            "mission MIS_NAV_TEC_13; close; wait 2; raid; reads Your base was raided; wait 1; close; wait 1; tap Ships;"
            "reads Damaged; lacks Repairs; tap Timer/SpeedUp; wait 1; tap Confirm; reads Build ship; lacks Too late"},
        {"NoCoreIsTakenFromAShipThatCantBeRecycled",
            "mission MIS_NAV_TEC_13; close; wait 3; close; tap Workshop; wait 1; tap MaterialsTab; wait 1; tap Warden's heart;"
            "wait 1; tap Get it from a ship; reads Frigate; tell i,HUL_IVR_FRI_MET_01,noRecycle,1; tell i,1,x,1; lacks Frigate"},
        {"WhoHasNoWorkshopScrapsNoParts",
            "bridge 4; close; grant TOK_WEA_REB_HUL_GRA_01_01 3; wait 1; close; tap Inventory; wait 1; tap Spare slug gun;"
            "reads Where to find it; lacks Scrap; tap Where to find it; reads Damage per second"},
        {"WhoRefitsAShipForItsPartFromAMapComesToThat",
            "bridge 4; grant TOK_WEA_REB_HUL_GRA_01_01 3; go 101; wait 1;"
            "tell vp,9999999999999,1,|,-1,eps,TOK_WEA_REB_HUL_GRA_01_01,1,9; tap Event prize; wait 1; tap Where to find it; wait 1;"
            "tap Stage/Refit; wait 1; tap Buttons/yes; reads Refit ship"},
        {"WhoHasTooFewCoinsForABlueprintIsLedToThem",
            "bridge 4; close; tap Blueprints; wait 1; tap 45; reads Get coins"},
        {"TheLastPiecesAreShownAsAWholeBlueprint",
            "bridge 4; have BLU_HUL_REB_DES_MET_01 15; close; tell v,-1,dgs,BLU_HUL_REB_DES_MET_01,5;"
            "reads Trident I: blueprint complete; lacks +5"},
        {"AHullWhoseLastPieceWasFoundCanBeBuilt",
            "bridge 4; grant BLU_HUL_REB_DES_MET_01 15; close; tap Blueprints; wait 1; tap Build this ship;"
            "reads Destroyer · Mark 1"},
        {"ABlueprintLeadsToNoHullThatNeedsMore",
            "bridge 4; grant BLU_HUL_REB_DES_MET_01 15; close; tell i,HUL_REB_DES_MET_01,cb,0; tap Blueprints;"
            "reads 15 / 15; lacks Build this ship"},
        {"ANewCaptainReadsAllThatIsFaster",
            "bridge 3; close; tell i,22,inc.modCount,7; tell s,22,inc.mods.2.cat,build; tell s,22,inc.mods.3.cat,upgrade;"
            "tell s,22,inc.mods.4.cat,repair; tell s,22,inc.mods.5.cat,craft; tell s,22,inc.mods.6.cat,conship;"
            "tell s,22,inc.mods.6.currency,time; tell v,22,fsp,1; wait 1; tap New captain's bonus; reads Shipbuilding time"},
        {"AFleetWithAPartIsSoughtInTheSectorOfItsActivity",
            "mission MIS_NAV_TEC_13; open 900 60; close; tell s,FLT_12,ship0,; tell s,FLT_12,ship1,; tap Workshop; wait 1;"
            "tap MaterialsTab; wait 1; tap Control chip; wait 1; tap Find a fleet with it; reads Level 13"},
        {"APartIsSoughtOfWhomThePlayerCouldBeat",
            "mission MIS_NAV_TEC_13; open 900 60; close; tap Workshop; wait 1; tap MaterialsTab; wait 1; tap Control chip;"
            "wait 1; tap Find a fleet with it; reads They were here first"},
        {"WhoMayNotYetFlyToAFleetWithAPartReadsWhy",
            "bridge 3; open 900 60; close; grant PAR_CHIP 1; tell s,PAR_CHIP,fleetShowType,; close; tap Inventory; wait 1;"
            "tap Control chip; wait 1; tap Find a fleet with it; reads Needs bridge 5"},
        {"WhoMayNotYetFlyToAnActivitysTargetReadsWhy",
            "bridge 3; open 900 60; close; tap News/Activities; wait 1; tap ActivityRow(Clone); wait 1;"
            "tap EventTarget(Clone)/Find; reads Needs bridge 5"},
        {"WhoGoesBackLeavesTheRewardForLater",
            "tell v,-1,ms,MIS_CON_RES_03; reads Storage is full; key 27; wait 2; lacks Too late"},
        {"ABuildingIsFittedOutThoughItIsNamedLast",
            "bridge 3; close; unanswered c; building 30; button Manage; tell t,500,EditModuleEquipment;"
            "tell t,501,EmptyModuleComponent; tell e,500,HI_01,501; tell v,500,e; tell v,500,end; wait 1;"
            "tell s,500,_inherits,>/instances.base.30; reads Bridge; reads Base plates"},
        {"ABuildingOffersNothingBeforeItsServerKnowsWhereItStands",
            "distance 3; bridge 3; close; tap Build; wait 1; tap Buttons/First; wait 4; reads Being built; lacks Upgrade"},
        {"ABuildingsDesignThatIsTooHeavySaysSo",
            "mission MIS_NAV_TEC_13; close; building 30; button Manage; wait 1; tap Base plates; wait 1; tell i,170,mass,900;"
            "reads Too heavy: 900 of 800 t"},
        {"ARepairYardTellsHowHeavyFleetsMayBe", "building 31; button Upgrade; reads Fleet mass limit; reads 30,000"},
        {"AMineThatIsRecycledBringsWhatItHasMined",
            "pass 3600; building 34; button Upgrade; wait 1; tap Recycle; reads +460; tap Buttons/Recycle; reads 1,960"},
        {"WhoThinksForLongWhetherToBuildForCoinsSeesItAtOnce",
            "bridge 3; give Ore -1450; give Coins 200; close; tap Build; wait 1; tap Buttons/Missing; wait 62; tap Confirm;"
            "wait 2; reads Being built"},
        {"WhatIsBuiltOnAnotherDeviceIsPlacedThere",
            "bridge 3; close; tell n,900,MOD_REB_ACA_01,0; wait 3; lacks Not there any more; tell t,900,MOD_REB_ACA_01,0;"
            "tell p,900,12,3; wait 1; building 900; reads Academy"},
        {"ABuildingThatIsAnnouncedTwiceIsPlacedAtOnce",
            "bridge 3; close; distance 1; tap Build; wait 2; tap Buttons/First; tell n,100,OreMineA; reads Being built"},
        {"NewsThatAreToldTwiceStayInTheirList", "echo on; join; wait 1; lacks Commanders wanted"},
        {"AMineThatItsServerHoldsStandsStill",
            "tell a,34,prod,0.2,1200,1; building 34; button Info; reads Not producing;"
            "tell a,34,prod,0.2,1200,0; reads Producing"},
        {"APartThatIsFoundWhileAShipIsFittedOutIsInItsList",
            "armada; join; tap Fleets; wait 1; tap Refit; reads Rotary gun; lacks Ambush gun;"
            "grant BLU_WEA_REB_HUL_GRA_20_01 1; reads Ambush gun"},
        {"APaintThatThePlayerLacksSaysSo",
            "armada; join; tap Fleets; wait 1; tap Refit; wait 2; tell i,SKN_REB_HUL_RED_01,cb,0;"
            "tap SkinPlace/Skins; reads Not owned; lacks Use skin; tell i,SKN_REB_HUL_RED_01,cb,1; reads Use skin"},
        {"TheOnlyPaintOfItsKindIsWornAgainAfterItWasTakenOff",
            "armada; join; tap Fleets; wait 1; tap Refit; wait 2; tap SkinPlace/Skins; wait 0.5; tap Use skin; wait 1;"
            "tap Refit ship; wait 1; finish; wait 2; tap Refit; wait 2; tell i,SKN_REB_HUL_RED_01,cb,0;"
            "press 285 123; wait 0.6; press 302 211; wait 1; tap Remove; wait 1; tap SkinPlace/Skins; reads Use skin;"
            "tap Use skin; lacks Paint shop; tap SkinPlace/Skins; reads Fitted"},
        {"NoShipThrowsOutWhoHasJustComeIntoItsPlace",
            "close; tap Fleets; wait 1; tap Place5/Slot5; reads Add to fleet; tell e,60,4,57; lacks Add to fleet;"
            "reads Launch fleet"},
        {"ACommanderWhoIsTakenAwayIsNoLongerAmongTheOwn",
            "bridge 4; close; tap Fleets; wait 1; tap CommanderPlace/Commander; reads Has no fleet; tell v,81,d; reads No commanders here;"
            "tell t,901,CMD_REB_02; reads Ilan Roe; reads Has no fleet"},
        {"WhoLooksAtAnotherCommanderReadsHowTheyCome",
            "bridge 4; close; tap Fleets; wait 1; tap CommanderPlace/Commander; wait 1; tap Others; reads Unlocked by research: A second commander"},
        {"ABridgePromisesNothingThatNoShipFeels",
            "mission MIS_NAV_TEC_13; close; building 30; button Manage; reads Base plates; lacks ablative"},
        {"ACommanderMayBringNothingMoreToAnyFleet",
            "bridge 4; close; tell s,CMD_REB_02,fleetBonuses,; tell s,CMD_REB_02,fleetBonusCondition,; tap Fleets; wait 1;"
            "tap CommanderPlace/Commander; reads Needs in the fleet; tap Others; wait 1; reads Ilan Roe;"
            "lacks Needs in the fleet"},
        {"WhatAFleetHasOfWhatItsCommanderAsksIsGreen",
            "bridge 4; close; tell i,81,fleetid,60; tap Fleets; wait 1; tap CommanderPlace/Commander;"
            "reads Needs in the fleet: 2 × Frigate; tell e,60,4,57; reads Needs in the fleet: [37FCC7]2 × Frigate"},
        {"WhatACommanderAsksOfTheFleetStaysReadableAsTheyRise",
            "bridge 4; close; tap Fleets; wait 1; tap CommanderPlace/Commander; reads Needs in the fleet; tell i,81,level,5;"
            "reads Escort leader, level 5; wait 1; reads Needs in the fleet"},
        {"WhoTapsAFleetsCommanderSeesThem",
            "mission MIS_CON_ACA_04; close; tap Fleets; wait 1; tap CommanderPlace/Commander; wait 1; tap Ilan Roe; wait 1;"
            "tap Assign to fleet; wait 2; tap CommanderPlace/Commander; reads Convoy leader, level 1"},
        {"ACommanderWithoutALevelHasAName",
            "bridge 4; close; tap Fleets; wait 1; tell t,901,CMD_REB_02; tell i,60,commanderid,901; reads Ilan Roe"},
        {"ATokenForSomeHullsHelpsAShipOfThem",
            "have TimeToken 3; mission MIS_NAV_TEC_13; close; tell s,TimeTokenShip,conditions.hull.hullCategory,cutter;"
            "tap Ships; wait 1; tap Buttons/First; wait 2; close; building 32; button Instant; reads Ten minutes in the dock"},
        {"AFleetMayHaveNoFormation",
            "bridge 4; close; tap Fleets; wait 1; tell s,60,formation,; reads No formation; tell s,60,formation,80; reads Line;"
            "lacks No formation"},
        {"AFleetMayNeverHaveHeardOfFormations",
            "bridge 4; close; tell t,903,Fleet; tell s,903,name,Far Cry; tell e,903,0,50; tap Fleets; wait 1; tap Far Cry;"
            "reads No formation; lacks objects"},
        {"ABuildingThatMayNotBeHadIsNotAllBuilt",
            "mission MIS_NAV_TEC_13; close; tell i,MOD_REB_ACA_01,cb,0; tap Build; reads Not available now"},
        {"WhoCancelsTheWorkOnAnotherBuildingReadsWhoseThatIs",
            "mission MIS_NAV_TEC_13; close; building 30; wait 1; button Manage; wait 2; tap Base plates; wait 1;"
            "tap Buttons/First; wait 1; close; choose object Turret; wait 2; button Manage; wait 2; tap Cancel;"
            "reads Bridge: do you want to stop"},
        {"WhoLooksAtOneResearchAndCancelsAnotherReadsWhich",
            "mission MIS_NAV_TEC_13; close; building 33; button Research_Weapon; wait 1; tap Long gun; wait 1;"
            "tap Buttons/First; wait 1; tap Twin lance; wait 1; tap Cancel; reads Long gun: do you want to stop"},
        {"ARecipeMayTakeSixThings",  // the last ones stood outside of the window
            "size 1280 800; mission MIS_NAV_TEC_13; close; tell s,RECIPE_TOK_FRAME,parts.1.typeName,PAR_CHIP;"
            "tell s,RECIPE_TOK_FRAME,parts.2.typeName,PAR_CHIP; tell s,RECIPE_TOK_FRAME,parts.3.typeName,PAR_CHIP;"
            "tell s,RECIPE_TOK_FRAME,parts.4.typeName,PAR_CHIP; tell s,RECIPE_TOK_FRAME,parts.5.typeName,PAR_PLATE;"
            "tell s,RECIPE_TOK_FRAME,parts.5.type,>!/objects.PAR_PLATE; tap Workshop; wait 1; reads +4; tap Hull frame; wait 1;"
            "press 1233 490; reads Old hulls, pressed into one"},
        {"ARecipeThatTakesNoTimeCostsNoCoins",
            "mission MIS_NAV_TEC_13; close; tell i,RECIPE_TOK_CHIP,cost.Time,0; tap Workshop; wait 1; tap Control chip;"
            "wait 1; tap Buttons/First; reads 48/10; reads 100,005"},
        {"ABlueprintThatIsKnownHasAllItsPieces",
            "bridge 4; close; tell i,BLU_WEA_REB_HUL_PYR_20_01,cur,1; tap Blueprints; wait 1; tap Weapons; reads 10 / 10"},
        {"WhatNobodySellsComesFromAMissionAlone",
            "bridge 2; close; tell s,PAR_CHIP,tag,Dependency; tell s,OreMineB,dependsOn,objects.PAR_CHIP;"
            "tell i,OreMineB,cb,0; building 34; button Upgrade; reads Get Control chip from a mission; lacks or for coins"},
        {"WhatAMissionHasBroughtMeanwhileIsNotBought",
            "bridge 2; close; tell s,MOD_REB_ACA_01,tag,Dependency; tell i,MOD_REB_ACA_01,cost.Coins,30;"
            "tell s,OreMineB,dependsOn,objects.MOD_REB_ACA_01; tell i,OreMineB,cb,0; building 34; button Upgrade; wait 1;"
            "tap 30; wait 1; tell i,MOD_REB_ACA_01,cur,1; tap Confirm; reads Nothing was bought"},
        {"WhoMovesABuildingReadsThatNobodyAnswers",
            "bridge 3; close; at 34 1; silence; carry 34 14 14; wait 11; reads No answer yet"},
        {"WhoPressesABuildingsMenuReadsThatNobodyAnswers",
            "mission MIS_NAV_TEC_13; close; building 34; silence; button Dispose; wait 11; reads No answer yet"},
        {"WhoWantsToRepairTheBaseReadsThatNobodyAnswers",
            "bridge 3; close; tell f,34,health,0.3; silence; building 31; button Repair_All; wait 11; reads No answer yet"},
        {"WhoRemovesAnAsteroidReadsThatNobodyAnswers",
            "bridge 3; close; building 41; silence; button Dispose; wait 0.5; tap Buttons/ok; wait 11; reads No answer yet"},
        {"WhatWasInBoxesIsReadThoughTheConnectionBreaksBeforeTheAnswer",
            "mission MIS_NAV_TEC_13; close; grant BOX_MISS_01 4; wait 1; tap Workshop; wait 1; tap InventoryTab; wait 1;"
            "tap Supply box; wait 1; distance 3; tap Box/All; wait 2; cut; wait 1; distance 0; tap Connect again;"
            "reads Boxes opened; reads Spark core; tap OK; lacks Boxes opened"},
        {"WhatWasInABoxIsNotReadAgainBecauseAllWereOnceOrdered",
            "grant BOX_MISS_01 4; wait 1; tap Leave in the box; wait 1; close; wait 1; tap Inventory; wait 1; unanswered cab;"
            "tap Open all; wait 12; tap OK; wait 70; unanswered nothing; tap Box/Open; wait 3; press 640 300; wait 2;"
            "press 640 300; wait 2; press 640 300; wait 2; press 640 300; wait 2; press 640 300; reads 1 / 3; close;"
            "cut; wait 1; tap Connect again; wait 6; lacks Boxes opened"},
        {"WhatWasInBoxesIsReadThoughTheConnectionBreaksBehindTheAnswer",
            "mission MIS_NAV_TEC_13; close; grant BOX_MISS_01 4; wait 1; tap Workshop; wait 1; tap InventoryTab; wait 1;"
            "tap Supply box; wait 1; tap Box/All; reads All boxes are open; cut; wait 1; tap Connect again; reads Boxes opened"},
        {"ADesignThatComesLateIsOpenedForWhoStillWaits",
            "distance 14; tap Fleets; wait 1; tap Refit; wait 11; reads No answer yet; wait 6; lacks No answer yet;"
            "reads Tap a slot"},
        {"APartThatMovesBetweenSlotsArrivesHoweverLate",
            "size 1280 800; mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Refit; wait 3; reads 430 / 600; distance 14;"
            "pull 802 600 691 600; wait 0.3; drop; wait 11; reads No answer yet; wait 40; reads 430 / 600;"
            "lacks No answer yet"},
        {"WhoGoesBackFromARefitBeforeItOpensCanBeginAnother",
            "mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; distance 3; tap Refit; wait 0.5; key 27; wait 0.3; tap Refit;"
            "wait 7; reads No changes yet; key 27; wait 1; tap Refit; wait 0.5; key 27; wait 0.3; tap Pike; tap Refit;"
            "wait 7; reads No changes yet"},
        {"AShipThatComesAsItsNextMarkLateIsNotCalledUnanswered",
            "mission MIS_NAV_TEC_13; have TOK_HUL 3; close; distance 14; tap Fleets; wait 1; tap Pike; wait 1; tap Details; wait 1;"
            "tap Hull versions; wait 1; tap Mark/Upgrade; wait 2; choose ShipUpgradeDialog/Buttons/Upgrade: Upgrade; wait 11;"
            "reads No answer yet; wait 6; lacks No answer yet; reads Mark 2"},
        {"ARefitOfAShipThatAnotherDeviceSendsOutWaits",
            "near; mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Pike; wait 1; tap Refit; wait 2; tap Repair foam;"
            "wait 1; launch 60; reads It is out with its fleet"},
        {"ADesignIsOrderedOnlyOnceItsPriceIsKnown",
            "mission MIS_NAV_TEC_13; close; distance 3; tap Ships; wait 5; reads 860; tap Skins; wait 0.5; tap Use skin; wait 0.3;"
            "tap Build ship; wait 5; reads 910; reads Build ship"},
        {"WhoChoosesTheNextHullGoesOnWhenTheLastShipIsBegun",
            "mission MIS_NAV_TEC_13; close; distance 3; tap Ships; wait 5; tap Build ship; wait 0.3; tap Change hull; wait 1;"
            "tap Free captains; wait 4; tap Halberd; wait 1; tap Design this ship; wait 4; reads Cruiser; reads Change hull"},
        {"WhoReadsAboutAPartGoesOnWhenTheShipIsBegun",
            "mission MIS_NAV_TEC_13; close; distance 3; tap Ships; wait 5; tap Build ship; wait 0.3;"
            "tap PickerRow(Clone)/Details; reads A fifth more speed; wait 5; lacks Build ship; lacks Fit;"
            "reads A fifth more speed"},
        {"AShipThatIsTakenOutLateIsNotCalledUnanswered",
            "distance 14; tap Fleets; wait 1; tap Remove; wait 11; reads No answer yet; wait 6; lacks No answer yet"},
        {"ADesignThatIsAskedForTwiceKeepsWhatWasChosen",
            "mission MIS_NAV_TEC_13; close; distance 3; building 30; button Manage; wait 1.5; building 30; button Manage;"
            "reads One moment; tap OK; reads Tap a slot; wait 0.5; tap Base plates; wait 4; lacks Not there any more; reads Refit"},
        {"WhoOpensSomethingElseWhileADesignIsOnItsWayStaysThere",
            "mission MIS_NAV_TEC_13; close; distance 3; building 30; button Manage; wait 0.5; tap Build; wait 8; lacks Tap a slot"},
        {"WhoLeavesTheBaseBeforeAnUpgradeBeginsIsNotLedToItsTimeTokens",
            "bridge 3; give Ore 20000; give Rads 9000; close; building 30; button Upgrade; wait 1; distance 3;"
            "tap Start and speed up; wait 0.5; go 101; wait 8; lacks Never expires"},
        {"WhoOpensSomethingElseBeforeABuildingBeginsIsNotLedToItsTimeTokens",
            "size 1280 800; bridge 3; close; tell s,TimeTokenUpgrade,queue,build; tap Build; wait 1; tap Storage; wait 1;"
            "distance 3; tap Start and speed up; wait 0.5; tap Fleets; wait 12; lacks Never expires"},
        {"WhoOpensSomethingElseIsNoLongerAskedWhetherToRecycle",
            "mission MIS_NAV_TEC_13; close; distance 3; building 34; button Dispose; wait 0.5; tap Build; wait 8;"
            "lacks lose it for good"},
        {"WhoKeepsABuildingIsAskedOnce",
            "mission MIS_NAV_TEC_13; close; distance 3; building 34; button Dispose; wait 1.5; building 34; button Dispose;"
            "reads lose it for good; tap Buttons/Cancel; wait 4; lacks lose it for good"},
        {"ALabWithoutPowerSaysSo",
            "mission MIS_NAV_TEC_13; close; building 33; button Research_Weapon; reads Start research; tell i,33,powered,0;"
            "reads No power; lacks Start research; tell a,33,unpow,0,300,0; wait 1; reads No power; lacks Cancel"},
        {"AFactoryWithoutPowerOffersNoCoinsForThat",
            "mission MIS_NAV_TEC_13; close; tap Ships; reads Build ship; tell a,32,unpow,0,300,0; reads has no power;"
            "lacks Busy"},
        {"NoNewShipBeginsWithGunsThatSoonFallSilent",
            "mission MIS_NAV_TEC_13; close; have BLU_WEA 50; close; tap Ships; reads Build ship; reads 102; lacks 270"},
        {"APartWhoseBlueprintIsCompleteCanBeBuilt",
            "size 1280 800; mission MIS_NAV_TEC_13; close; have BLU_WEA 50; close; tap Ships; reads Build ship; press 628 131;"
            "reads Ambush gun"},
        {"WhoChoosesADamagedShipReadsWhyItStaysAsItIs",
            "mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Cinder; wait 0.5; tap Remove; wait 1; tap Add a ship;"
            "reads Choose a ship; tap Pike; reads Repair it in a fleet; lacks Recycle"},
        {"WhoRecyclesTheOnlyShipUsedLastSeesTheOthers",
            "tap Fleets; tap Remove; wait 1; tap Add a ship; wait 1; tap Recent; wait 1; lacks Warden; lacks Sorted;"
            "tap Ship/Scrap; wait 1; tap Buttons/ok; reads Warden; reads Sorted; lacks Recent"},
        {"AShipThatIsUpgradedWhereShipsAreChosenStaysChosen",
            "mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Place2/Slot2; tap Remove; wait 1; tap Add a ship; wait 1;"
            "tap Pike; wait 1; tap Ship/Info; tap Hull versions; wait 1; tap Upgrade; wait 1; tap Buttons/Upgrade; wait 2;"
            "tap Add to fleet; wait 1; reads Cutter · Mark 2; lacks Warden"},
        {"WhoLooksAtTheShipsUsedLastKeepsTheirFilterForTheOthers",
            "tap Fleets; tap Remove; wait 1; tap Add a ship; wait 1; tap Sort/Open; wait 1;"
            "choose SortingPopup/Buttons/FilterButton; key 27; reads everything; tap Recent; wait 1; key 27; wait 1;"
            "tap Add a ship; wait 1; lacks Sorted; key 27; wait 1; tap Add a ship; wait 1; tap All ships; reads everything"},
        {"AShipyardCountsTheHullThatWasJustResearched",
            "mission MIS_NAV_TEC_13; close; tap Ships; wait 1; tap Change hull; reads 1 of 4 hulls; tap IVRA; wait 1;"
            "tap Buttons/First; wait 1; finish; reads Design this ship; key 27; reads 2 of 4 hulls"},
        {"ADesignWaitsForWhoWasCutOff",
            "tap Ships; wait 2; tap Light lance; wait 1; cut; wait 1; tap Connect again; wait 3; tap Ships; reads +18;"
            "tap Build ship; wait 1; tap Ships; wait 2; lacks +18"},
        {"ADesignWaitsForWhoHasBoughtWhatAResearchLacks",
            "size 1280 800; mission MIS_NAV_TEC_13; close; tap Ships; wait 2; tap Afterburner; wait 1; press 630 130; wait 1;"
            "tap Twin lance; wait 1; press 738 560; wait 2; give Ore 5; wait 1; tap Buy the rest; wait 2; tap Confirm; wait 2;"
            "key 27; reads 780 / 720; cut; wait 1; tap Connect again; wait 3; tap Ships; reads 780 / 720"},
        {"ARefitWaitsForWhoWasCutOffUntilTheyGiveItUp",
            "tap Fleets; wait 1; tap Refit; wait 2; tap Light lance; wait 1; cut; wait 1; tap Connect again; wait 3;"
            "tap Fleets; wait 1; tap Refit; reads +18; key 27; wait 1; tap Leave; wait 1; tap Refit; reads No changes yet"},
        {"APartThatAnotherShipHasIsInUse",
            "size 1280 800; mission MIS_NAV_TEC_13; close; grant ARM_REB_HUL_OLD_01 1; tap Ships; wait 1; press 517 131;"
            "tap Warden's plating; wait 1; tap Build ship; wait 1; finish; wait 1; close; tap Ships; wait 1; press 517 131;"
            "reads In use"},
        {"APartOnAShipThatIsOutCantBeTakenOff",
            "size 1280 800; mission MIS_NAV_TEC_13; grant ARM_REB_HUL_OLD_01 1; close; tap Fleets; wait 1; tap Refit;"
            "wait 2; press 580 131; wait 1; tap Warden's plating; wait 1; tap Refit ship; wait 1; finish; wait 1; close;"
            "tap Inventory; wait 2; tap Warden's plating; wait 1; tap Where to find it; reads Ships and buildings;"
            "lacks It is out with its fleet; tell s,60,state,deployed;"
            "reads It is out with its fleet"},
        {"WhoLooksWhereAPartIsSeesThatItsShipHasGone",
            "size 1280 800; mission MIS_NAV_TEC_13; grant ARM_REB_HUL_OLD_01 1; close; tap Fleets; wait 1; tap Refit;"
            "wait 2; press 580 131; wait 1; tap Warden's plating; wait 1; tap Refit ship; wait 1; finish; wait 1; close;"
            "tap Inventory; wait 2; tap Warden's plating; wait 1; tap Where to find it; reads Refit;"
            "tell v,50,d; reads None of your ships or buildings has one"},
        {"ACoreComesFromNoShipInTheFactory",
            "mission MIS_NAV_TEC_13; grant COR_GUARD 1; close; tap Inventory; wait 1; tap Materials; wait 1; tap Warden's heart;"
            "wait 1; tap Extract; reads 1,040; tell i,32,isConstructingRefit,1; tell i,32,constructingId,56;"
            "tell s,32,constructing,>/instances.base.56; tell a,32,refitship,0,900,0; reads None of your ships has one"},
        {"ADesignWaitsUntilWhatItLacksIsBought",
            "mission MIS_NAV_TEC_13; close; give Ore 5; tap Ships; wait 1; tap Start and speed up; wait 1; tap Cancel;"
            "reads Buy the rest; tap Start and speed up; wait 1; tap Confirm; reads Ten minutes in the dock"},
        {"ABuildingIsFittedOutOnceWhatItLacksIsBought",
            "mission MIS_NAV_TEC_13; give Ore 5; close; building 30; button Manage; wait 2; tap Base plates; wait 1;"
            "tap Buy the rest; wait 1; tap Confirm; wait 2; lacks Not there any more; building 30; reads Being fitted out"},
        {"ANewShipBeginsWithPartsThatAreMadeForIt",
            "mission MIS_NAV_TEC_13; close; have BLU_ARM 50; have BLU_HUL 50; close; tap Ships; wait 1; tap Change hull; wait 1;"
            "tap Free captains; wait 1; tap Trident; wait 1; tap Design this ship; reads Build ship; reads 1,870"},
        {"AFactoryThatGrowsSaysSo",
            "mission MIS_NAV_TEC_13; close; tap Ships; wait 1; tap Build ship; wait 1; finish; wait 1; close; tap Ships;"
            "reads Build ship; tell a,32,upgrade,0,900,0; reads Upgrade"},
        {"TheFirstShipOfAnEmptyFleetIsChosen",
            "mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Tall Order; wait 1; tap Add a ship; wait 1;"
            "tap Add to fleet; wait 2; tap Buttons/Recycle; reads Recycle Warden?"},
        {"AShipThatLeavesItsFleetMeanwhileIsAmongTheFreeOnes",
            "tap Fleets; wait 1; tap Add a ship; reads Choose a ship; wait 1; lacks Halberd; tell e,60,2,12; reads Halberd"},
        {"NobodyChoosesAShipForAFleetThatHasLeft",
            "tap Fleets; wait 1; tap Add a ship; reads Choose a ship; wait 1; tell s,60,state,deployed; lacks Choose a ship;"
            "reads New ships can join only at home"},
        {"WhoHasReadThatNobodyAnswersCanChooseAnotherShip",
            "tap Fleets; wait 1; tap Add a ship; wait 1; distance 14; tap Add to fleet; reads No answer yet;"
            "tap OK; tap Lance; tap Add to fleet; wait 25; reads Remove; lacks Warden"},
        {"AFleetThatWasJustSentGetsNoOrdersAtHome",
            "distance 3; tap Fleets; wait 1; tap Launch fleet; wait 0.5; tap Fleets; reads New ships can join only at home;"
            "reads Call back; lacks Launch fleet"},
        {"AFormationOfWhichThereIsOneLacksNothing",
            "bridge 3; close; tell i,FRM_LINE,cur,1; tell i,FRM_LINE,cb,0; tap Fleets; wait 1; tap Lead/Formation; wait 1;"
            "reads Line; lacks Requirements"},
        {"ALessonChoosesAFleetThoughItsTabIsLockedForThePlayer",
            "bridge 3; close; tell nsc,L7; tell crs,L7,1,t,1,disableFleetTabSelect; wait 0.5; twice Vanguard; wait 1;"
            "lacks Launch; tell crs,L7,2,t,1,selectFleetTab,`1; reads Launch"},
        {"AFleetThatIsOutKeepsItsFormation",
            "bridge 3; close; have BLU_FRM 3; close; tap Fleets; wait 1; tap Lead/Formation; tap Wedge; reads Equip;"
            "lacks Call it back first; tell s,60,state,deployed; reads Call it back first; tell s,60,state,ready;"
            "lacks Call it back first"},
        {"WhoMayNotHaveAWorkshopYetReadsWhatItNeeds",
            "close; tap Fleets; wait 1; tap Pike; tap Details; wait 1; tap Hull versions; wait 1; tap Make the refit kit;"
            "reads Needs Bridge 2; lacks You have all that it takes; lacks Has free slots"},
        {"WhoLooksAtTheNextMarkIsToldThatTheirDesignGoes",
            "mission MIS_NAV_TEC_13; close; grant TOK_HUL_REB_LBR_MET_02 2; close; tap Fleets; wait 1; tap Pike; tap Refit; wait 2;"
            "tap Afterburner; wait 1; tap Hull/NextMark; reads will be lost; tap Cancel; wait 1; reads Fitted; tap Hull/NextMark;"
            "wait 1; tap GenericPopupDialog(Clone)/Content/Buttons/yes; reads Your refit kit is used up"},
        {"WhoLeavesTheFactoryIsToldThatTheirDesignGoes",
            "mission MIS_NAV_TEC_13; close; tap Ships; wait 1; tap Afterburner; wait 1; tap BackButton; reads will be lost;"
            "tap Cancel; wait 1; reads Fitted; key 27; reads will be lost; tap Leave; lacks Build ship; tap Ships; wait 1;"
            "key 27; lacks Build ship; lacks will be lost"},
        {"WhoLeavesABuildingsPartsIsToldThatTheyGo",
            "mission MIS_NAV_TEC_13; close; building 30; button Manage; wait 1; tap Base plates; wait 1; key 27;"
            "reads will be lost; tap Leave; lacks Base plates"},
        {"AFleetThatFightsSaysWhyItCantLeave", "tap Fleets; tell s,60,state,customcombat; reads It is fighting"},
        {"AShipThatHasLeftIsNotRecycled",
            "tap Fleets; wait 1; tap Buttons/Recycle; wait 1; tell s,60,state,deployed; wait 1;"
            "tap RecycleShipDialog(Clone)/Buttons/ok; reads it was not recycled; tap OK; reads Lance"},
        {"WhatIsTakenApartSaysWhatIsLostOnceAStorageHasFilledUp",
            "bridge 3; close; grant PAR_CHIP 3; tap Inventory; wait 1; tap MaterialsTab; wait 1; tap Control chip; wait 1;"
            "tap Take apart; reads get back some of its resources; give Ore 20000; reads would be lost"},
        {"AScrappedSpareSaysWhatIsLostOnceAStorageHasFilledUp",
            "mission MIS_NAV_TEC_13; close; grant TOK_WEA_REB_HUL_GRA_01_01 3; give Rads 1000; tap Inventory; wait 1;"
            "tap Spare slug gun; wait 1; tap Component/Scrap; wait 1; lacks No room for; give Rads 900000; reads No room for 10"},
        {"AnAnswerMayLeadToTheSameQuestionAgain",
            "mission MIS_NAV_TEC_13; close; grant TOK_WEA_REB_HUL_GRA_01_01 3; give Rads 1000; tap Inventory; wait 1;"
            "tap Spare slug gun; wait 1; tap Component/Scrap; wait 1; tell i,5,max,1005; wait 1; tap TakeApart;"
            "reads 5 Radium would be lost; give Rads 1005; wait 1; tap Buttons/yes; reads 10 Radium would be lost; wait 1;"
            "tap Buttons/yes; reads 1,015"},
        {"AScrappedSpareAsksAgainOnceAStorageHasFilledUp",
            "mission MIS_NAV_TEC_13; close; grant TOK_WEA_REB_HUL_GRA_01_01 3; give Rads 1000; tap Inventory; wait 1;"
            "tap Spare slug gun; wait 1; tap Component/Scrap; wait 1; tap TakeApart; reads You get; give Rads 900000; wait 1;"
            "tap Buttons/yes; reads would be lost; tap Keep it; wait 1; reads No room for 10"},
        {"ARecycledShipAsksAgainOnceAStorageHasFilledUp",
            "tap Fleets; wait 1; tap Buttons/Recycle; wait 1; give Ore 20000; wait 1;"
            "tap RecycleShipDialog(Clone)/Buttons/ok; reads lose some of what you get back; tap Cancel; reads Lance"},
        {"ARecycledBuildingAsksAgainOnceAStorageHasFilledUp",
            "building 34; button Upgrade; wait 1; tap Recycle; wait 1; give Ore 20000; wait 1; tap Buttons/Recycle;"
            "reads lose some of what you get back"},
        {"AFormationWaitsUntilAnAttackIsOver",
            "mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Lead/Formation; reads All guns bear at once; raiders 2;"
            "wait 3; try Later; wait 22; try Later; wait 1; lacks All guns bear at once"},
        {"AHullCanBeChosenThoughAnotherDeviceHasLeftItsDesign",
            "tap Ships; wait 2; tap Change hull; wait 1; tap Free captains; wait 1; tell t,150,EditHullEquipment; wait 1;"
            "tap Design this ship; reads Build ship"},
        {"WhoRecyclesAShipThatHasGoneReadsSo",
            "near; close; tap Fleets; wait 1; tap Buttons/Recycle; wait 1; tell v,50,d; wait 1;"
            "tap RecycleShipDialog(Clone)/Buttons/ok; reads Not there any more"},
        {"ARefittedShipIsFoundInItsFleet",
            "close; tell vp,9999999999999,1,HUL_REB_LBR_MET_01,|,32,cc,54; tap Ship complete; reads Repair; lacks Halberd"},
        {"ABuildingThatAnotherDeviceRecyclesGoes",
            "building 35; reads Zynthium filter; tell v,35,d; lacks Zynthium filter"},
        {"AShipThatAnotherDeviceRecyclesIsNotRefitted",
            "tap Fleets; wait 1; tap Refit; reads Refit ship; tell v,50,d; lacks Refit ship"},
        {"WhoMovesAShipChoosesAmongPlacesThatCanBeHad",  // a ship that is being refitted stays where it is
            "armada; join; tap Fleets; wait 1; tap Refit; wait 2; tap SkinPlace/Skins; wait 1; tap Use skin; wait 1; tap Refit ship;"
            "wait 2; tap Slot2; wait 1; tap Move; wait 1; tap Slot1; wait 1; reads Choose a place; tap Slot3;"
            "lacks Choose a place"},
        {"AShipMayStayWhereItIs",
            "tap Fleets; wait 1; tap Move; reads Choose a place; tap Slot1; lacks Choose a place"},
        {"TheHangarsCrossGivesAMoveUpAsTheBackKeyDoes",
            "tap Fleets; wait 1; tap Move; reads Choose a place; tap BackButton; wait 1; lacks Choose a place;"
            "reads Launch fleet"},
        {"EscapeTakesBackWhatWasTypedAsAFleetsName",
            "tap Fleets; wait 1; tap Right/Name; write Dawn; reads Dawn; key 27; wait 1; lacks Dawn; reads Launch fleet"},
        {"AFleetThatWasRenamedKeepsItsNewNameAfterEscape",
            "tap Fleets; wait 1; tap Right/Name; write Dawn; key 13; wait 1; key 27; wait 1; reads Dawn"},
        {"AShipThatHasLeftWaitsForNoOtherPlace",
            "tap Fleets; wait 1; tap Move; reads Choose a place; tell s,60,state,deployed; lacks Choose a place"},
        {"APartThatHelpsOnlyInNeedMakesNoShipFaster",
            "mission MIS_NAV_TEC_13; close; have BLU_TAC 50; close; tap Ships; wait 1; tap Last stand core; reads Fitted;"
            "wait 1; reads 140; lacks 196; reads +20%; lacks -20%"},
        {"WhatRocketsDoBesideTheirDamageIsToldWithItsFigures",
            "mission MIS_NAV_TEC_13; close; building 33; button Research_Weapon; tap Rockets; wait 1; tap Makes vulnerable;"
            "reads 15%; key 27; wait 1; tap Venom rockets; lacks Makes vulnerable; tap Damage over time; reads Explosive damage;"
            "lacks Energy damage"},
        {"WhatPlatesTurnAwayIsToldWithItsFigures",
            "size 1280 800; have RES_ 1; mission MIS_NAV_TEC_13; close; tap Ships; wait 1; press 517 131; tap PickerRow(Clone)/Fold;"
            "wait 1; choose ShipFactoryDialog/PickerRow/Details: (# Gilded plates # # t); tap Resistances; reads 20%"},
        {"ABlueprintOfAShieldSaysWhatThatStops",
            "bridge 4; close; tap Blueprints; wait 1; tap Shields; reads Resists projectile damage; reads 50%"},
        {"AShipCountsTheDronesThatItLaunches",
            "mission MIS_NAV_TEC_13; close; have BLU_TAC 50; close; tap Ships; wait 1; reads 102; tap Drone bay; reads 122"},
        {"WhoChoosesAnotherHullBeforeTheFirstIsThereGetsThatOne",
            "mission MIS_NAV_TEC_13; close; distance 8; tap Ships; tap Change hull; tap Free captains; tap Halberd; wait 0.5;"
            "tap Design this ship; wait 20; reads Cruiser; reads 1,130"},
        {"WhatCantBeFittedYetIsntOffered",
            "mission MIS_NAV_TEC_13; close; tap Ships; tap Repair foam; tap Change hull; tap Free captains; tap Halberd; wait 0.5;"
            "tap Design this ship; wait 1; distance 4; tap GenericPopupDialog(Clone)/Content/Buttons/yes; wait 1; lacks Repair foam; lacks Rotary gun; wait 6; reads Rotary gun"},
        {"AGuestResearchesWhatIsForTheirDevice",
            "mission MIS_NAV_TEC_13; close; tell s,RES_WEA_REB_HUL_GRA_03_01,platforms,gpl; building 33;"
            "button Research_Weapon; reads Long gun; close; tell s,RES_WEA_REB_HUL_GRA_03_01,platforms,ios; building 33;"
            "button Research_Weapon; reads Twin lance; lacks Long gun"},
        {"APartWhoseResearchIsForNobodyLeadsToNoOther",
            "size 1280 800; mission MIS_NAV_TEC_13; close; tap Ships; wait 2; press 630 130; wait 1; tap Twin lance;"
            "reads Two beams for close range; reads Research; close; tell s,RES_WEA_REB_HUL_SPE_02_01,platforms,nil;"
            "tap Ships; wait 2; press 630 130; wait 1; tap Twin lance; reads Two beams for close range; lacks Research"},
        {"NobodyUpgradesWhatHasLostItsPower",
            "bridge 3; close; building 34; button Upgrade; reads Start and speed up; tell i,34,powered,0;"
            "reads Ore mine has no power; lacks Start and speed up"},
        {"AMinefieldGrowsWithoutPower",
            "bridge 3; close; tell s,OreMineA,tag,Minefield; building 34; button Upgrade; reads Start and speed up;"
            "tell i,34,powered,0; wait 1; reads Start and speed up; lacks has no power; close; building 34; button Upgrade;"
            "reads Start and speed up"},
        {"ALabWithoutPowerBeginsNothingForAHullEither",
            "mission MIS_NAV_TEC_13; close; tap Ships; tap Change hull; tap IVRA; reads Research: Needle; reads 23s;"
            "tell i,129,powered,0; reads The lab has no power; lacks 23s; tell a,129,unpow,0,300,0; wait 1;"
            "reads The lab has no power; lacks busy with something else"},
        {"ADamagedLabSaysSoWhereAHullIsChosen",
            "mission MIS_NAV_TEC_13; close; tell f,129,health,0.5; tell a,129,repair,0,60,1; wait 1; tap Ships; tap Change hull;"
            "tap IVRA; reads Research: Needle; reads The lab is damaged; lacks busy with something else"},
        {"NobodyGetsACommanderForAFleetThatHasLeft",
            "armada; join; wait 1; close; tap Fleets; wait 1; tap Lead/Commander; reads Assign to fleet; tell s,60,state,deployed;"
            "lacks Assign to fleet; reads New ships can join only at home"},
        {"AFleetThatLeavesIsNoLongerChosenForACommander",
            "bridge 4; close; tap Avatar; wait 1; close; tell t,900,CMD_REB_02; tell i,900,level,2;"
            "tell vp,1893456000000,1,CMD_REB_02,2,|,0,fca; tap New fleet commander; wait 1; tap Right/Assign;"
            "reads Choose a fleet; reads Long Night; tell s,61,state,deployed; lacks Long Night; reads Choose a fleet"},
        {"WhoGivesACommanderAFleetReadsWhoLeadsItNow",
            "tell t,900,CMD_REB_02; tell i,900,level,2; tell vp,1893456000000,1,CMD_REB_02,2,|,0,fca;"
            "tap New fleet commander; wait 1; tap Right/Assign; reads Choose a fleet; reads No commander"},
        {"WhatABuildingTellsCoversNoButton",
            "bridge 3; close; at 34 1; carry 34 14 14; wait 2; building 34; wait 1; tap News/Activities; reads Events"},
        {"WhoIsInTheWorkshopWhenRaidersBeginIsAskedFirst",
            "mission MIS_NAV_TEC_13; close; raiders 2; wait 2; tap Workshop; wait 25; tap Later; wait 2; reads Blueprints;"
            "lacks Retreat"},
        {"WhoIsInTheWorkshopWhenRaidersComeAtOnceIsAskedFirst",
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tell v,-1,c,77; tap Later; wait 2; reads Blueprints"},
        {"WhoIsInTheWorkshopWhenRaidersComeIsAskedFirstHoweverOftenThatIsSaid",
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tell v,-1,c,77; tell v,-1,c,77; tap Later; wait 2;"
            "reads Blueprints"},
        {"WhoFitsOutABuildingDuringAnAttackReadsThatItMustWait",
            "mission MIS_NAV_TEC_13; close; building 30; button Manage; wait 1; tap Base plates; raiders 2; wait 25; tap Later;"
            "reads This must wait until it is over"},
        {"WhoDesignsAShipDuringAnAttackReadsThatItMustWait",
            "mission MIS_NAV_TEC_13; close; tap Ships; wait 1; raiders 2; wait 25; tap Later;"
            "reads This must wait until it is over"},
        {"WhoOpensALaboratoryDuringAnAttackReadsThatItMustWait",
            "bridge 3; wait 1; close; near; go 101; raiders 2; wait 25; tap Later; wait 2; close; tap Avatar; wait 1;"
            "tap Research; reads This must wait until it is over"},
        {"WhoHasLeftIsNotAskedWhetherToRecycle",
            "tap Fleets; wait 1; distance 3; tap Buttons/Recycle; wait 1; key 27; wait 4; lacks Cancel; tap Fleets; wait 1;"
            "tap Buttons/Recycle; reads You get back"},
        {"AKitThatIsUsedUpLeadsToNoNextMark",  // the server keeps used kits, as a player may get only so many in all
            "bridge 4; close; tell t,990,TOK_HUL_REB_LBR_MET_02; tell i,990,count,1;"
            "tell i,TOK_HUL_REB_LBR_MET_02,lifeTimeCap,5; tap Fleets; wait 1; tap Pike; wait 1; tap Refit; reads Next version;"
            "tell i,990,count,0; lacks Next version; tell i,990,count,1; tap Next version; reads Mark 2; tell i,990,count,0;"
            "lacks Mark 2"},
        {"NobodyChoosesAShipForAKitThatIsGone",
            "mission MIS_NAV_TEC_13; have TOK_HUL 1; close; tap Inventory; wait 1; tap Refit kit: Pike; wait 1; tap Use;"
            "reads Choose the ship to upgrade; tell i,146,count,0; lacks Choose the ship to upgrade"},
        {"AShipThatIsMendedWhileItsUpgradeIsOfferedCanHaveIt",
            "mission MIS_NAV_TEC_13; have TOK_HUL 1; close; tap Inventory; wait 1; tap Refit kit: Pike; wait 1; tap Use; wait 1;"
            "tap Cinder; reads It is damaged; tell f,54,health,1; lacks It is damaged"},
        {"APartWhoseResearchEndsWhileItIsReadOfCanBeFitted",
            "tap Ships; wait 2; tap Rotary gun; reads Better slug guns; tell i,WEA_REB_HUL_GRA_02_01,cb,1; reads Rotary gun I;"
            "wait 1; tap Fit; lacks Rotary gun I"},
        {"AKitThatComesWhileMarksAreLookedAtCanBeUsed",
            "bridge 4; close; wait 1; tap Fleets; wait 1; tap Pike; tap Details; wait 1; tap Hull versions; wait 1;"
            "reads Make the refit kit; grant TOK_HUL_REB_LBR_MET_02 1; lacks Make the refit kit; wait 1; tap Mark/Upgrade;"
            "reads Your refit kit is used up"},
        {"ABlueprintThatComesWholeIsNotSoldAnyMore",
            "mission MIS_NAV_TEC_13; close; tap Blueprints; wait 2; tap Trident; wait 1; tell i,BLU_HUL_REB_DES_MET_01,cur,1;"
            "wait 1; tap 20; reads Nothing was bought"},
        {"AKitWithoutARecipeIsNotOfferedToBeMade",
            "bridge 4; close; wait 1; tap Fleets; wait 1; tap Pike; tap Details; wait 1; tap Hull versions; wait 1;"
            "reads Make the refit kit; tell s,HUL_REB_LBR_MET_01,upgradeInfo.0.recipeType,; lacks Make the refit kit"},
        {"MarksOfAShipThatHasGoneAreNotOffered",
            "bridge 4; close; wait 1; tap Fleets; wait 1; tap Pike; tap Details; wait 1; tap Hull versions; wait 1;"
            "reads Make the refit kit; tell v,52,d; lacks Make the refit kit"},
        {"AShipWhoseGunsArePhasicIsArmed",
            "tell i,50,dps,0; tap Fleets; wait 1; reads No weapon; tell i,50,phasicDPS,30; lacks No weapon; reads Cutter"},
        {"AFleetWhoseLevelNobodyTellsReadsNone", "tell i,60,level,0; tap Fleets; wait 1; reads Pike; lacks Level"},
        {"WhoAsksToRecycleAndHearsNothingReadsSo",
            "tap Fleets; wait 1; silence; tap Buttons/Recycle; wait 10; reads No answer yet"},
        {"ABridgeThatIsTwoLevelsAwayLeadsToTheNextOne",
            "building 33; button Upgrade; wait 1; tap Needs bridge 3; reads Bridge\nLevel 1"},
        {"ADamagedBuildingIsRepairedBeforeItIsUpgraded",  // wherever the player comes from
            "bridge 2; have RES_ 1; close; give Ore 5000; give Rads 2000; raid; wait 2; close; wait 1; close; wait 1; building 33;"
            "button Upgrade; wait 1; tap Needs bridge 3; reads It needs a repair first"},
        {"MoreBuildingsThatAreAllowedAreCountedAtOnce",
            "bridge 2; close; wait 1; tell i,OreMineA,max,9; reads Build\n17"},
        {"PartsOfABuildingWaitWhereTheirOrderIsRefused",
            "mission MIS_NAV_TEC_13; close; building 30; button Manage; wait 2; tap Base plates; wait 1; distance 3;"
            "tap Buttons/First; give Ore 0; wait 8; close; close; distance 0; building 30; button Manage; wait 2;"
            "lacks No changes yet"},
    }),
    ServerLineCase::NameOf);

}  // namespace qd
