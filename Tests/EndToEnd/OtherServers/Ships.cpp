#include "Tests/EndToEnd/OtherServer.h"

namespace qd {

// Tests messages about ships, their design, fleets and commanders.
INSTANTIATE_TEST_SUITE_P(Ships, OtherServer,
    testing::ValuesIn<ServerLineCase>({
        {"FleetThatIsSentAgainShowsItsNewName",
            "fast-fleets; bridge 3; close; tap Fleets; wait 1; tell t,60,Fleet\ns,60,name,Zed\ns,60,state,ready; wait 1;"
            "reads Zed; lacks Vanguard; tap Long Night; still Zed"},
        {"CancellingAShipIsNotMistakenForTheFittingOfABuilding",
            "mission MIS_NAV_TEC_13; close; set Ore 20000; set Rads 9000; fast-fleets; tell a,30,concomp,0,900,0; tap Ships; wait 1;"
            "tap Build ship; wait 1; close; building 32; button Cancel; reads stop the work on this ship; tap Stop it;"
            "building 32; lacks Being"},
        {"RepairingAFleetByItsMenuShowsThePrice",
            "bridge 3; close; tell i,62,repair.cost.Ore.cost,300; tap Cinder; wait 1; button Repair; reads costs 300 ore;"
            "tap Buttons/yes; reads Repairing a fleet"},
        {"NextVersionOfAPartIsListedAfterItsResearch",
            "bridge 3; close; armada; reload; tap Fleets; wait 1; tap Refit; wait 2; lacks 28; tell i,WEA_REB_HUL_GRA_01_02,cb,1;"
            "tell i,WEA_REB_HUL_GRA_01_02,cur,1; reads 28"},
        {"HullWithoutALabLeadsToItsFirstRequirement",
            "close; tap Ships; wait 1; tap Change hull; wait 1; tap Ivra; wait 1; tap Needle; wait 1;"
            "tap Bridge level 2 needed;"
            "reads Unlocks a third ore mine; bridge 3; close; tap Ships; wait 1; tap Change hull; wait 1; tap Ivra; wait 1;"
            "tap Needle; wait 1; tap Hull lab level 1 needed; reads Develops new hulls"},
        {"HullIsListedOnceItsBlueprintIsFound",
            "mission MIS_NAV_TEC_13; close; tell i,BLU_HUL_REB_DES_MET_01,instance.curPieces,0; tap Ships; wait 1; tap Change hull;"
            "wait 1; tap Free captains; wait 1; tap Lance; lacks Trident;"
            "tell i,BLU_HUL_REB_DES_MET_01,instance.curPieces,2; reads Trident; tap Design this ship; still Lance"},
        {"HullOfAKnownBlueprintWithoutPiecesIsListed",
            "mission MIS_NAV_TEC_13; close; tell i,BLU_HUL_REB_DES_MET_01,instance.curPieces,0;"
            "tell i,BLU_HUL_REB_DES_MET_01,cur,1; tap Ships; wait 1; tap Change hull; wait 1; tap Free captains;"
            "reads Trident"},
        {"FormationIsListedOnceItsBlueprintIsFound",
            "mission MIS_NAV_TEC_13; close; tell i,BLU_FRM_WEDGE,cur,0; tell i,BLU_FRM_WEDGE,instance.curPieces,0; tap Fleets;"
            "wait 1; tap Lead/Formation; wait 1; tap Column; reads Two by two; lacks Wedge; tell i,BLU_FRM_WEDGE,instance.curPieces,1; reads Wedge; still Two by two"},
        {"PlayerWithoutHullsReadsSo",
            "tell i,HullA,cb,0; tell i,HUL_REB_LBR_MET_01,cb,0; tell i,HUL_REB_LBR_MET_02,cb,0;"
            "tell i,HUL_IVR_FRI_MET_01,cb,0; tell i,HUL_REB_COR_MET_01,cb,0; tap Ships; reads No hull yet"},
        {"LockedPartShowsItsRequirements", "tap Ships; wait 2; tap Rotary gun; reads Better slug guns"},
        {"SeventhFleetCanBeChosen",
            "bridge 3; close; tell t,901,Fleet; tell e,901,0,50; tell t,902,Fleet; tell e,902,0,50; tell t,903,Fleet;"
            "tell e,903,0,50; tell t,904,Fleet; tell s,904,name,Far Cry; tell e,904,0,50; wait 1; tap Far Cry;"
            "reads too heavy for your repair yard"},
        {"OverweightFleetShowsItsMassAndLimit",
            "bridge 3; close; tell i,60,mass,12500; wait 1; tap Vanguard; reads 12,500 of 10,000 t; tap Fleets; "
            "still 12,500 of 10,000 t"},
        {"FleetCanBeRepairedAtOnceWhileTheYardIsUpgraded",
            "bridge 3; ship-health 0.1; close; tap Avatar; tap Repair; wait 1; tap Buttons/First; wait 1; tell a,31,upgrade,0,5000,0;"
            "wait 1; tap Timer/SpeedUp; reads Pay with coins; tap Confirm; reads Launch fleet"},
        {"ResearchForAHullOffersTimeTokens",
            "mission MIS_NAV_TEC_13; close; tap Ships; wait 2; tap Change hull; wait 1; tap Ivra; wait 2; tap Regent; wait 1;"
            "tap Start and speed up; wait 2; key 27; wait 1; tap Ivra; wait 2; tap Regent; reads Stop research; reads Speed up"},
        {"RepairingAFleetForCoinsExplainsWhatIsBought",
            "armada; reload; ship-health 0.3; tap Fleets; wait 1; tap Buttons/Coins; reads This finishes the work at once; lacks to get this at once"},
        {"RepairingAFleetForCoinsNamesItsResources",
            "ship-health 0.3; set Ore 1000; tell i,60,repair.cost.Ore.cost,500; close; tap Fleets; wait 1; tap Buttons/Coins;"
            "reads Pay with coins and 500 ore; tell i,60,repair.cost.Ore.cost,700; wait 1; tap Confirm;"
            "reads Pay with coins and 700 ore; tell i,60,repair.cost.Ore.cost,9000; wait 1; tap Confirm; reads Nothing was bought"},
        {"ShipThatBecomesTooDearDuringAWarningSaysSo",
            "size 1280 800; bridge 4; set Ore 2000; tap Ships; wait 2; press 728 130; wait 1; press 302 211; wait 1; tap Remove; wait 1;"
            "tap Buttons/Coins; reads This ship can't shoot; set Ore 0; wait 1; tap Build it anyway; reads Nothing was bought"},
        {"RepairWithoutCoinsIsOnlyFreeIfNothingElseIsPaid",
            "ship-health 0.97; set Ore 1000; close; tap Fleets; wait 1; reads Free; tell i,60,repair.cost.Ore.cost,500;"
            "lacks Free; reads Now"},
        {"ShipFactorySaysThatSparePartsAreUsed",  // they aren't part of the price
            "grant TOK_WEA_REB_HUL_GRA_01_01 2; mission MIS_NAV_TEC_13; close; tap Ships; wait 1; lacks Uses spare parts;"
            "tap Change hull; wait 1; tap Free captains; wait 1; tap Lance; wait 1; tap Design this ship; reads Uses spare parts;"
            "tell i,1,time_tokens,0; wait 1; tap Buttons/Coins; reads Pay with coins and 100 ore, 1 × spare slug gun"},
        {"LeavingADesignCancelsTheOfferOfMissingResources",
            "close; set Ore 50; tap Ships; reads Buy the rest; latency 2; tap Buy the rest; wait 0.5; key 27; wait 4;"
            "lacks You still need; tap Ships; wait 5; tap Buy the rest; reads You still need 180 ore"},
        {"ShipJoinsItsFleetThoughTheDialogCloses",
            "latency 1; tap Fleets; wait 1; tap Move; wait 1; tap Long Night; wait 1; tap Add a ship; wait 0.3; close; wait 8;"
            "tap Fleets; wait 1; tap Long Night; reads 1,400"},
        {"FleetWithAForbiddenNameKeepsItsOldOne",
            "size 1280 800; bridge 4; close; tell s,60,name,A; tap Fleets; wait 1; press 1100 110; key 8; write bastard; press 640 30;"
            "reads Choose another name"},
        {"ScriptFindsTheTabOfAFleetByItsId",
            "tell nsc,L7; tell crs,L7,1,b,1,setObjectActive,`61,`false; lacks Long Night; go 101;"
            "reads Long Night; tell crs,L7,2,b,1,setObjectActive,`61,`false; lacks Long Night"},
        {"SlotLockedByALessonOpensWhenItIsSkipped",
            "fast-fleets; close; tap Ships; wait 2; tell nsc,L7; tell crs,L7,1,b,1,setItemSlotCanClick,`AM_01,`false; wait 1;"
            "tell rasc,L7; wait 1; lacks Iron plates; tap Upper/HullSlot(Clone); reads Iron plates"},
        {"TooManyShipsShowTheLimit",
            "bridge 4; close; tell i,1,max_hulls,2; tap Fleets; wait 1; tap Add a ship; reads 8 / 2"},
        {"FactoryExplainsThatThereIsNoRoomForAnotherShip",
            "bridge 4; close; tell i,1,max_hulls,9; tap Ships; wait 2; lacks have more ships; tell i,1,max_hulls,8;"
            "reads You can't have more ships; close; tap Fleets; wait 1; tap Refit; wait 2; lacks have more ships"},
        {"UnfoldingTheVersionsOfAPartFitsNothing",
            "fast-fleets; mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Refit; wait 2; tap PickerRow(Clone)/Fold;"
            "reads 20   100 t; still No changes yet"},
        {"DoubleTapFitsAPartWithSeveralVersions",
            "mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Halberd; wait 1; tap Refit; wait 2; twice Slug gun;"
            "lacks No changes yet"},
        {"PartThatNeedsAnotherSlotNamesIt",
            "armada; reload; tap Fleets; wait 1; tap Refit; wait 2; reads Light weapon"},
        {"FittedPartCanBeRemovedInItsDescription",
            "size 1280 800; mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Refit; wait 2; press 803 600; wait 1;"
            "press 302 306; wait 1; tap Remove; reads This ship has no weapon yet"},
        {"DesignOfAShipIsKeptDuringItsResearch",
            "size 1280 800; set-all TimeToken 3; mission MIS_NAV_TEC_13; close; tap Ships; wait 1; press 630 130;"
            "wait 1; tap Arc beam;"
            "reads 710 / 720; tap Research; reads Start research; tap Start and speed up; reads Finishes it; key 27;"
            "still 710 / 720"},
        {"StrengthOfAShipIsNotShownAsAWeakness", "tap Fleets; wait 1; tap Details; reads Against carriers; reads +20%"},
        {"DesignOfAShipIsKeptWhileARequirementIsOpen",
            "size 1280 800; mission MIS_NAV_TEC_13; close; tap Ships; wait 1; press 630 130; wait 1;"
            "tap Arc beam;"
            "reads 710 / 720; tap Rapid beam; wait 1; choose ItemPopup/Rows/RequirementLink: Twin beam;"
            "reads Start research; wait 1; key 27; reads 710 / 720"},
        {"ResearchOpenedFromADesignIsShownUntilItEnds",
            "size 1280 800; mission MIS_NAV_TEC_13; close; tap Ships; wait 1; press 630 130; wait 1;"
            "tap Rapid beam; wait 1;"
            "choose ItemPopup/Rows/RequirementLink: Twin beam; wait 1; tap Start research; wait 1; finish;"
            "wait 2; reads Already researched; key 27; wait 1; reads Tap a slot"},
        {"WeaknessOfAShieldIsNotShownAsAChange",
            "armada; reload; tap Fleets; wait 1; tap Refit; wait 2; reads -20; tap Shield; wait 1;"
            "reads Resists energy damage; lacks +50%"},
        {"ProfileShowsWhichShipIsBeingBuilt",
            "mission MIS_NAV_TEC_13; close; tap Ships; wait 1; tap Build ship; wait 1; close; tap Avatar; reads Building Pike"},
        {"SpeedingUpAShipDoesNotPayForTheFactorysRepair",
            "bridge 6; reload; wait 2; close; tell i,32,isConstructingRefit,1; tell i,32,constructingId,50;"
            "tell a,32,refitship,0,900,0; tell f,32,health,0.5; tell a,32,repair,0,60,1; tap Fleets; wait 1; tap Lance; wait 1;"
            "tap Buttons/SpeedUp; reads you have only 40; key 27; wait 1; tap Stop; reads This has ended already"},
        {"CommanderOfALaunchedFleetCannotBeReassigned",
            "bridge 6; reload; wait 2; close; tell t,81,CMD_REB_02; tell i,81,fleetid,60; tell s,60,state,deployed; tap Fleets;"
            "wait 1; tap Long Night; wait 1; tap Lead/Commander; reads Call it back first; tell s,60,state,ready;"
            "lacks Call it back first; reads Assign to fleet"},
        {"FleetCanLaunchOnceTheFactoryRefitsAnotherShip",
            "bridge 6; reload; wait 2; close; tap Fleets; wait 1; tell i,32,constructingId,50; reads In the factory;"
            "tell i,32,constructingId,59; lacks In the factory"},
        {"PageOfAShipExplainsWhyItCannotBeRefitted",
            "mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Cinder; wait 1; tap Details; wait 1;"
            "reads Repair it first; tap Vanguard; wait 1; tap Details; lacks Repair it first"},
        {"LastVersionOfAHullIsComparedWithThePreviousOne",
            "mission MIS_NAV_TEC_13; close; tap Ships; wait 1; tap Change hull; wait 1; tap Free captains; wait 1;"
            "tap Compare versions; reads Compared with Pike I"},
        {"DamagedShipFactoryCanBeRepairedForCoins",
            "mission MIS_NAV_TEC_13; close; wait 2; raid; reads Your base was raided; wait 1; close; wait 1; tap Ships;"
            "reads Damaged; lacks Repairs; tap Timer/SpeedUp; wait 1; tap Confirm; reads Build ship; lacks Too late"},
        {"PartFoundDuringADesignIsListed",
            "armada; reload; tap Fleets; wait 1; tap Refit; reads Rotary gun; lacks Ambush gun;"
            "grant BLU_WEA_REB_HUL_GRA_20_01 1; reads Ambush gun"},
        {"MissingSkinIsShownAsNotOwned",
            "armada; reload; tap Fleets; wait 1; tap Refit; wait 2; tell i,SKN_REB_HUL_RED_01,cb,0;"
            "tap SkinPlace/Skins; reads Not owned; lacks Use paint; tell i,SKN_REB_HUL_RED_01,cb,1; reads Use paint"},
        {"PaintShopNamesTheVersionOfTheShip",
            "armada; reload; tap Fleets; wait 1; tap Refit; wait 2; tap SkinPlace/Skins; reads Bastion · Version"},
        {"LastSkinCanBeFittedAgainAfterItsRemoval",
            "armada; reload; tap Fleets; wait 1; tap Refit; wait 2; tap SkinPlace/Skins; wait 0.5; tap Use paint; wait 1;"
            "tap Refit ship; wait 1; finish; wait 2; tap Refit; wait 2; tell i,SKN_REB_HUL_RED_01,cb,0;"
            "press 285 123; wait 0.6; press 302 211; wait 1; tap Remove; wait 1; tap SkinPlace/Skins; reads Use paint;"
            "tap Use paint; lacks Paint shop; tap SkinPlace/Skins; still Fitted"},
        {"DialogForAPlaceClosesWhenAShipTakesIt",
            "close; tap Fleets; wait 1; tap Place5/Slot5; reads Add to fleet; tell e,60,4,57; lacks Add to fleet;"
            "reads Launch fleet"},
        {"CommanderOfAWrongLevelDoesNotStopTheGame",
            "mission MIS_NAV_TEC_13; close; tell i,81,level,2147483647; tap Fleets; wait 1; tap Lead/Commander; reads Leads no fleet yet"},
        {"RemovedCommanderLeavesTheList",
            "bridge 4; close; tap Fleets; wait 1; tap CommanderPlace/Commander; reads Leads no fleet yet; tell v,81,d; reads No commanders here;"
            "tell t,901,CMD_REB_02; reads Ilan Roe; reads Leads no fleet yet"},
        {"OtherCommandersShowHowToUnlockThem",
            "bridge 4; close; tap Fleets; wait 1; tap CommanderPlace/Commander; wait 1; tap Others; reads Unlocked by research: A second commander"},
        {"CommanderWithoutBonusesShowsNoRequirements",
            "bridge 4; close; tell s,CMD_REB_02,fleetBonuses,; tell s,CMD_REB_02,fleetBonusCondition,; tap Fleets; wait 1;"
            "tap CommanderPlace/Commander; reads If the fleet has; tap Others; wait 1; reads Ilan Roe;"
            "lacks If the fleet has"},
        {"FulfilledRequirementOfACommanderIsGreen",
            "bridge 4; close; tell i,81,fleetid,60; tap Fleets; wait 1; tap CommanderPlace/Commander;"
            "reads If the fleet has 2 × Frigate; tell e,60,4,57; reads If the fleet has [37FCC7]2 × Frigate"},
        {"RequirementOfACommanderIsShownAfterANewLevel",
            "bridge 4; close; tap Fleets; wait 1; tap CommanderPlace/Commander; reads If the fleet has; tell i,81,level,5;"
            "reads Escort leader, level 5; still If the fleet has"},
        {"TappingTheCommanderOfAFleetShowsThem",
            "mission MIS_CON_ACA_04; close; tap Fleets; wait 1; tap CommanderPlace/Commander; wait 1; tap Ilan Roe; wait 1;"
            "tap Assign to fleet; wait 2; tap CommanderPlace/Commander; reads Convoy leader, level 1"},
        {"CommanderWithoutALevelHasAName",
            "bridge 4; close; tap Fleets; wait 1; tell t,901,CMD_REB_02; tell i,60,commanderid,901; reads Ilan Roe"},
        {"TimeTokenForSomeHullsFitsTheirShips",
            "set-all TimeToken 3; mission MIS_NAV_TEC_13; close; tell s,TimeTokenShip,conditions.hull.hullCategory,cutter;"
            "tap Ships; wait 1; tap Buttons/First; wait 2; close; building 32; button Instant; reads Ten minutes of ship work"},
        {"FleetCanHaveNoFormation",
            "bridge 4; close; tap Fleets; wait 1; tell s,60,formation,; reads No formation; tell s,60,formation,80; reads Line;"
            "lacks No formation"},
        {"FleetWithoutAnyFormationDataSaysSo",
            "bridge 4; close; tell t,903,Fleet; tell s,903,name,Far Cry; tell e,903,0,50; tap Fleets; wait 1; tap Far Cry;"
            "reads No formation; lacks objects"},
        {"LateDesignOpensIfThePlayerStillWaits",
            "latency 14; tap Fleets; wait 1; tap Refit; wait 11; reads No answer yet; wait 6; lacks No answer yet;"
            "reads Tap a slot"},
        {"PartMovedBetweenSlotsArrivesOnASlowServer",
            "size 1280 800; mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Refit; wait 3; reads 430 / 600; latency 14;"
            "pull 802 600 691 600; wait 0.3; drop; wait 11; reads No answer yet; wait 40; still 430 / 600;"
            "lacks No answer yet"},
        {"CancelledRefitDoesNotBlockTheNextOne",
            "mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; latency 3; tap Refit; wait 0.5; key 27; wait 0.3; tap Refit;"
            "wait 7; reads No changes yet; key 27; wait 1; tap Refit; wait 0.5; key 27; wait 0.3; tap Pike; tap Refit;"
            "wait 7; reads No changes yet"},
        {"LateShipUpgradeIsNotReportedAsUnanswered",
            "mission MIS_NAV_TEC_13; set-all TOK_HUL 3; close; latency 14; tap Fleets; wait 1; tap Pike; wait 1; tap Details; wait 1;"
            "tap Hull versions; wait 1; tap Mark/Upgrade; wait 2; choose ShipUpgradeDialog/Buttons/Upgrade: Upgrade; wait 11;"
            "reads No answer yet; wait 6; lacks No answer yet; reads Cutter · Version II"},
        // a question appears while the player is typing, and a tap answers it
        {"InterruptedNameOfAFleetIsNotSaved",
            "mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Right/Name; wait 1; write Soup; raiders 1;"
            "reads Raiders are on; tap Later; still VanguardSoup; still Vanguard\nReady; write er; key 13;"
            "reads VanguardSouper\nReady"},
        {"UpgradeOfADamagedShipLeadsToItsFleet",
            "mission MIS_CON_LAB_09; close; grant TOK_HUL_REB_LBR_MET_02 1; ship-health 0; tap Inventory; tap Items;"
            "tap Refit kit: Pike; tap Use; tap Show fleets; lacks Repair it first; reads Repair"},
        {"RefitWaitsWhenAnotherDeviceLaunchesTheFleet",
            "fast-fleets; mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Pike; wait 1; tap Refit; wait 2; tap Repair foam;"
            "wait 1; launch 60; reads This ship is out with its fleet"},
        {"DesignIsNotOrderedBeforeItsPriceIsKnown",
            "mission MIS_NAV_TEC_13; close; latency 3; tap Ships; wait 5; reads 860; tap SkinPlace/Skins; wait 0.5; tap Use paint; wait 0.3;"
            "tap Build ship; wait 5; reads 910; still Build ship"},
        {"ChoiceOfTheNextHullIsKeptWhenAShipBegins",
            "mission MIS_NAV_TEC_13; close; latency 3; tap Ships; wait 5; tap Build ship; wait 0.3; tap Change hull; wait 1;"
            "tap Free captains; wait 4; tap Halberd; wait 1; tap Design this ship; wait 4; still Cruiser; reads Change hull"},
        {"DescriptionOfAPartStaysOpenWhenAShipBegins",
            "mission MIS_NAV_TEC_13; close; latency 3; tap Ships; wait 5; tap Build ship; wait 0.3;"
            "tap PickerRow(Clone)/Details; reads Makes the ship a fifth faster; wait 5; lacks Build ship; lacks Fit;"
            "reads Makes the ship a fifth faster"},
        {"LateRemovalOfAShipIsNotReportedAsUnanswered",
            "latency 14; tap Fleets; wait 1; tap Remove; wait 11; reads No answer yet; wait 6; lacks No answer yet"},
        {"FactoryWithoutPowerOffersNoCoins",
            "mission MIS_NAV_TEC_13; close; tap Ships; reads Build ship; tell a,32,unpow,0,300,0; reads has no power;"
            "lacks Busy"},
        {"NewShipStartsWithWeaponsThatKeepFiring",
            "mission MIS_NAV_TEC_13; close; set-all BLU_WEA 50; close; tap Ships; reads Build ship; reads 102; lacks 270"},
        {"PartWithACompleteBlueprintCanBeFitted",
            "size 1280 800; mission MIS_NAV_TEC_13; close; set-all BLU_WEA 50; close; tap Ships; reads Build ship; press 628 131;"
            "reads Ambush gun"},
        {"DamagedShipExplainsWhyItCannotBeUpgraded",
            "mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Cinder; wait 0.5; tap Remove; wait 1; tap Add a ship;"
            "reads Choose a ship; tap Pike; reads add it to a fleet; lacks Recycle"},
        {"RecyclingTheOnlyRecentShipShowsAllShips",
            "tap Fleets; tap Remove; wait 1; tap Add a ship; wait 1; tap Recent; wait 1; lacks Warden; lacks Sorted;"
            "tap Ship/Scrap; wait 1; tap Buttons/ok; reads Warden; reads Sorted; lacks Recent"},
        {"ShipUpgradedInTheListStaysSelected",
            "mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Place2/Slot2; tap Remove; wait 1; tap Add a ship; wait 1;"
            "tap Pike; wait 1; tap Ship/Info; tap Hull versions; wait 1; tap Upgrade; wait 1; tap Buttons/Upgrade; wait 2;"
            "tap Add to fleet; still Cutter · Version II; lacks Warden"},
        {"ListOfRecentShipsKeepsTheFilterOfTheOthers",
            "tap Fleets; tap Remove; wait 1; tap Add a ship; wait 1; tap Sort/Open; wait 1;"
            "choose SortingPopup/Buttons/FilterButton; key 27; reads Everything; tap Recent; wait 1; key 27; wait 1;"
            "tap Add a ship; wait 1; lacks Sorted; key 27; wait 1; tap Add a ship; wait 1; tap All ships; reads Everything"},
        {"ShipyardCountsANewlyResearchedHull",
            "mission MIS_NAV_TEC_13; close; tap Ships; wait 1; tap Change hull; reads 1 of 4 hulls; tap Ivra; wait 1;"
            "tap Buttons/First; wait 1; finish; reads Design this ship; key 27; reads 2 of 4 hulls"},
        {"DesignOfAShipIsKeptAfterALostConnection",
            "tap Ships; wait 2; tap Light beam; wait 1; cut; wait 1; tap Connect again; wait 3; tap Ships;"
            "reads +18; tap Build ship; wait 1; tap Ships; wait 2; lacks +18"},
        {"DesignOfAShipIsKeptAfterBuyingForItsResearch",
            "size 1280 800; mission MIS_NAV_TEC_13; close; tap Ships; wait 2; tap Afterburner; wait 1; press 630 130; wait 1;"
            "tap Twin beam; wait 1; press 738 560; wait 2; set Ore 5; wait 1; tap Buy the rest; wait 2;"
            "tap Confirm; wait 2;"
            "key 27; reads 780 / 720; cut; wait 1; tap Connect again; wait 3; tap Ships; reads 780 / 720"},
        {"RefitIsKeptAfterALostConnectionUntilItIsCancelled",
            "tap Fleets; wait 1; tap Refit; wait 2; tap Light beam; wait 1; cut; wait 1; tap Connect again;"
            "wait 3;"
            "tap Fleets; wait 1; tap Refit; reads +18; key 27; wait 1; tap Leave; wait 1; tap Refit; reads No changes yet"},
        {"PartFittedToAnotherShipIsShownAsInUse",
            "size 1280 800; mission MIS_NAV_TEC_13; close; grant ARM_REB_HUL_OLD_01 1; tap Ships; wait 1; press 517 131;"
            "tap Warden's plating; wait 1; tap Build ship; wait 1; finish; wait 1; close; tap Ships; wait 1; press 517 131;"
            "reads In use"},
        {"DesignIsKeptUntilMissingResourcesAreBought",
            "mission MIS_NAV_TEC_13; close; set Ore 5; tap Ships; wait 1; tap Start and speed up; wait 1; tap Cancel;"
            "still Buy the rest; tap Start and speed up; wait 1; tap Confirm; reads Ten minutes of ship work"},
        {"NewShipStartsWithPartsMadeForItsHull",
            "mission MIS_NAV_TEC_13; close; set-all BLU_ARM 50; set-all BLU_HUL 50; close; tap Ships; wait 1; tap Change hull; wait 1;"
            "tap Free captains; wait 1; tap Trident; wait 1; tap Design this ship; reads Build ship; reads 1,870"},
        {"FactoryShowsThatItIsBeingUpgraded",
            "mission MIS_NAV_TEC_13; close; tap Ships; wait 1; tap Build ship; wait 1; finish; wait 1; close; tap Ships;"
            "reads Build ship; tell a,32,upgrade,0,900,0; reads Upgrade"},
        {"FirstShipOfAnEmptyFleetIsSelected",
            "mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Tall Order; wait 1; tap Add a ship; wait 1;"
            "tap Add to fleet; wait 2; tap Buttons/Recycle; reads Recycle Warden?"},
        {"ShipThatLeavesItsFleetIsListedAsFree",
            "tap Fleets; wait 1; tap Add a ship; reads Choose a ship; wait 1; lacks Halberd; tell e,60,2,12; reads Halberd"},
        {"ChoiceOfAShipClosesWhenTheFleetLaunches",
            "tap Fleets; wait 1; tap Add a ship; reads Choose a ship; wait 1; tell s,60,state,deployed; lacks Choose a ship;"
            "reads Ships can join only while"},
        {"AnotherShipCanBeChosenAfterAMissingAnswer",
            "tap Fleets; wait 1; tap Add a ship; wait 1; latency 14; tap Add to fleet; reads No answer yet;"
            "tap OK; tap Lance; tap Add to fleet; wait 25; reads Remove; lacks Warden"},
        {"FleetThatIsLaunchingOffersNoOrdersAtHome",
            "latency 3; tap Fleets; wait 1; tap Launch fleet; wait 0.5; tap Fleets; reads Ships can join only while;"
            "reads Call back; lacks Launch fleet"},
        {"OwnedFormationShowsNoRequirements",
            "bridge 3; close; tell i,FRM_LINE,cur,1; tell i,FRM_LINE,cb,0; tap Fleets; wait 1; tap Lead/Formation; reads Side by side; lacks Requirements"},
        {"LessonCanSelectAFleetWhileTabsAreLocked",
            "bridge 3; close; tell nsc,L7; tell crs,L7,1,t,1,disableFleetTabSelect; wait 0.5; twice Vanguard; wait 1;"
            "lacks Launch; tell crs,L7,2,t,1,selectFleetTab,`1; reads Launch"},
        {"LaunchedFleetCannotChangeItsFormation",
            "bridge 3; close; set-all BLU_FRM 3; close; tap Fleets; wait 1; tap Lead/Formation; tap Wedge; reads Use formation;"
            "lacks Call it back first; tell s,60,state,deployed; reads Call it back first; tell s,60,state,ready;"
            "lacks Call it back first"},
        {"OpeningTheNextVersionWarnsOfALostDesign",
            "mission MIS_NAV_TEC_13; close; grant TOK_HUL_REB_LBR_MET_02 2; close; tap Fleets; wait 1; tap Pike; tap Refit; wait 2;"
            "tap Afterburner; wait 1; tap Hull/NextMark; reads will be lost; tap Cancel; still Fitted; tap Hull/NextMark;"
            "wait 1; tap GenericPopupDialog(Clone)/Content/Buttons/yes; reads This uses up one refit kit"},
        {"LeavingTheFactoryWarnsOfALostDesign",
            "mission MIS_NAV_TEC_13; close; tap Ships; wait 1; tap Afterburner; wait 1; tap BackButton; reads will be lost;"
            "tap Cancel; still Fitted; key 27; reads will be lost; tap Leave; lacks Build ship; tap Ships; wait 1;"
            "key 27; lacks Build ship; lacks will be lost"},
        {"FightingFleetExplainsWhyItCannotLaunch",
            "tap Fleets; tell s,60,state,customcombat; reads This fleet is in battle"},
        {"LaunchedShipIsNotRecycled",
            "tap Fleets; wait 1; tap Buttons/Recycle; wait 1; tell s,60,state,deployed; wait 1;"
            "tap RecycleShipDialog(Clone)/Buttons/ok; reads it was not recycled; tap OK; still Lance"},
        {"RecyclingAShipWarnsAgainWhenTheStorageFillsUp",
            "tap Fleets; wait 1; tap Buttons/Recycle; wait 1; set Ore 20000; wait 1;"
            "tap RecycleShipDialog(Clone)/Buttons/ok; reads the resources you get will be lost; tap Cancel; still Lance"},
        {"FormationDialogClosesWhenAnAttackBegins",
            "mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap Lead/Formation; reads all ships can shoot at once; raiders 2;"
            "wait 3; try Later; wait 22; try Later; wait 1; lacks all ships can shoot at once"},
        {"HullCanBeChosenDespiteADesignOfAnotherDevice",
            "tap Ships; wait 2; tap Change hull; wait 1; tap Free captains; wait 1; tell t,150,EditHullEquipment; wait 1;"
            "tap Design this ship; reads Build ship"},
        {"RecyclingAMissingShipIsReported",
            "fast-fleets; close; tap Fleets; wait 1; tap Buttons/Recycle; wait 1; tell v,50,d; wait 1;"
            "tap RecycleShipDialog(Clone)/Buttons/ok; reads Not there any more"},
        {"NoticeOfARefittedShipLeadsToItsFleet",
            "close; tell vp,9999999999999,1,HUL_REB_LBR_MET_01,|,32,cc,54; tap Ship complete; reads Repair; lacks Halberd"},
        {"ShipRecycledOnAnotherDeviceClosesItsRefit",
            "tap Fleets; wait 1; tap Refit; reads Refit ship; tell v,50,d; lacks Refit ship"},
        {"ShipCannotBeMovedToThePlaceOfAShipInRefit",  // a ship that is being refitted can't be replaced
            "armada; reload; tap Fleets; wait 1; tap Refit; wait 2; tap SkinPlace/Skins; wait 1; tap Use paint; wait 1; tap Refit ship;"
            "wait 2; tap Slot2; wait 1; tap Move; wait 1; tap Slot1; still Choose a place; tap Slot3;"
            "lacks Choose a place"},
        {"ShipCanBeMovedToItsOwnPlace",
            "tap Fleets; wait 1; tap Move; reads Choose a place; tap Slot1; lacks Choose a place"},
        {"CloseButtonCancelsMovingAShip",
            "tap Fleets; wait 1; tap Move; reads Choose a place; tap BackButton; wait 1; lacks Choose a place;"
            "still Launch fleet"},
        {"EscapeRestoresTheNameOfAFleet",
            "tap Fleets; wait 1; tap Right/Name; write Dawn; reads VanguardDawn; key 27; lacks Dawn; still Launch fleet"},
        {"SavedNameOfAFleetIsKeptAfterEscape",
            "tap Fleets; wait 1; tap Right/Name; write Dawn; key 13; wait 1; key 27; still VanguardDawn"},
        {"MovingAShipIsCancelledWhenItsFleetLaunches",
            "tap Fleets; wait 1; tap Move; reads Choose a place; tell s,60,state,deployed; lacks Choose a place"},
        {"PartForEmergenciesDoesNotChangeTheUsualSpeed",
            "mission MIS_NAV_TEC_13; close; set-all BLU_TAC 50; close; tap Ships; wait 1; tap Last stand core; reads Fitted;"
            "still Speed\n140; lacks 196; still Against carriers\n+20%; lacks -20%"},
        {"ResistancesOfPlatesAreExplainedWithNumbers",
            "size 1280 800; set-all RES_ 1; mission MIS_NAV_TEC_13; close; tap Ships; wait 1; press 517 131; tap PickerRow(Clone)/Fold;"
            "wait 1; choose ShipFactoryDialog/PickerRow/Details: (# Gilded plates # # t); tap Resistances; reads Resistance to energy damage\n20%"},
        {"DamageOfAShipIncludesItsDrones",
            "mission MIS_NAV_TEC_13; close; set-all BLU_TAC 50; close; tap Ships; wait 1; reads 102; tap Drone bay; reads 122"},
        {"HullChosenBeforeTheFirstOneLoadsIsOpened",
            "mission MIS_NAV_TEC_13; close; latency 8; tap Ships; tap Change hull; tap Free captains; tap Halberd; wait 0.5;"
            "tap Design this ship; wait 20; still Cruiser; reads 1,130"},
        {"PartsAreOfferedOnlyOnceTheHullIsLoaded",
            "mission MIS_NAV_TEC_13; close; tap Ships; tap Repair foam; tap Change hull; tap Free captains; tap Halberd; wait 0.5;"
            "tap Design this ship; wait 1; latency 4; tap GenericPopupDialog(Clone)/Content/Buttons/yes; wait 1; lacks Repair foam; lacks Rotary gun; wait 6; reads Rotary gun"},
        {"PartWhoseResearchIsUnavailableOffersNoResearch",
            "size 1280 800; mission MIS_NAV_TEC_13; close; tap Ships; wait 2; press 630 130; wait 1;"
            "tap Twin beam;"
            "reads Two beams for close range; still Research; close; tell s,RES_WEA_REB_HUL_SPE_02_01,platforms,nil;"
            "tap Ships; wait 2; press 630 130; wait 1; tap Twin beam; reads Two beams for close range;"
            "lacks Research"},
        {"LabWithoutPowerCannotResearchAHull",
            "mission MIS_NAV_TEC_13; close; tap Ships; tap Change hull; tap Ivra; reads Research: Needle; reads 23s;"
            "tell i,129,powered,0; reads The lab has no power; lacks 23s; tell a,129,unpow,0,300,0; "
            "still The lab has no power; lacks busy with something else"},
        {"DamagedLabIsReportedInTheChoiceOfHulls",
            "mission MIS_NAV_TEC_13; close; tell f,129,health,0.5; tell a,129,repair,0,60,1; wait 1; tap Ships; tap Change hull;"
            "tap Ivra; reads Research: Needle; reads The lab is damaged; lacks busy with something else"},
        {"ChoiceOfACommanderClosesWhenTheFleetLaunches",
            "armada; reload; wait 1; close; tap Fleets; wait 1; tap Lead/Commander; reads Assign to fleet; tell s,60,state,deployed;"
            "lacks Assign to fleet; reads Ships can join only while"},
        {"LaunchedFleetIsNotOfferedToACommander",
            "bridge 4; close; tap Avatar; wait 1; close; tell t,900,CMD_REB_02; tell i,900,level,2;"
            "tell vp,1893456000000,1,CMD_REB_02,2,|,0,fca; tap New commander; wait 1; tap Right/Assign;"
            "reads Choose a fleet; reads Long Night; tell s,61,state,deployed; lacks Long Night; still Choose a fleet"},
        {"ChoiceOfAFleetNamesItsPresentCommander",
            "tell t,900,CMD_REB_02; tell i,900,level,2; tell vp,1893456000000,1,CMD_REB_02,2,|,0,fca;"
            "tap New commander; wait 1; tap Right/Assign; reads Choose a fleet; reads No commander"},
        {"DesigningAShipDuringAnAttackSaysThatItMustWait",
            "mission MIS_NAV_TEC_13; close; tap Ships; wait 1; raiders 2; wait 25; tap Later;"
            "still Wait until the attack is over"},
        {"LateRecyclingQuestionDoesNotOpenAfterLeaving",
            "tap Fleets; wait 1; latency 3; tap Buttons/Recycle; wait 1; key 27; wait 4; lacks Cancel; tap Fleets; wait 1;"
            "tap Buttons/Recycle; reads You get back"},
        {"PartCanBeFittedOnceItsResearchEnds",
            "tap Ships; wait 2; tap Rotary gun; reads Better slug guns; tell i,WEA_REB_HUL_GRA_02_01,cb,1; still Rotary gun I;"
            "wait 1; tap Fit; lacks Rotary gun I"},
        {"VersionsOfAMissingShipAreClosed",
            "bridge 4; close; wait 1; tap Fleets; wait 1; tap Pike; tap Details; wait 1; tap Hull versions; wait 1;"
            "reads Make refit kit; tell v,52,d; lacks Make refit kit"},
        {"ShipWithPhasicWeaponsCountsAsArmed",
            "tell i,50,dps,0; tap Fleets; wait 1; reads No weapon; tell i,50,phasicDPS,30; lacks No weapon; still Cutter"},
        {"FleetOfUnknownLevelShowsNoLevelInItsDialog",
            "tell i,60,level,0; tap Fleets; wait 1; reads Pike; lacks Level"},
        {"UnansweredRecyclingOfAShipIsReported",
            "tap Fleets; wait 1; silence; tap Buttons/Recycle; wait 10; reads No answer yet"},
    }),
    ServerLineCase::NameOf);

}  // namespace qd
