#include "Tests/EndToEnd/OtherServer.h"

namespace qd {

INSTANTIATE_TEST_SUITE_P(Maps, OtherServer,
    testing::ValuesIn<ServerLineCase>({
        {"MissionShowsWhatABattleHasBrought",
            "mission MIS_NAV_BAT_02; close; fast-fleets; tap Missions/Mission; wait 3; tap Attack; battle; wait 2; win; reads Victory;"
            "reads 2 / 3"},
        {"MenuSaysThatTheFleetIsInBattle",
            "fast-fleets; close; launch 60; go 101; wait 1; object Scout; wait 1; tap Attack; battle; leave; wait 2;"
            "object Radium field; reads Vanguard is in battle"},
        {"MapOfAWrongSizeCanBeOpened",
            "fast-fleets; close; launch 60; wait 3; tell-map s,4000,2000000000,PlanetA;;8899AA;;3;;StarA;;FFEEAA; map 101; wait 5;"
            "go -1; reads Build"},
        {"TapBesideAVictoryNoticeReachesTheMap",
            "size 1280 800; fast-fleets; go 100; wait 1; fight FLT_02; battle; wait 2; win; wait 7; reads Victory; press 362 394; wait 1;"
            "reads Enter"},
        {"BookmarkOfABaseIsNamedAfterItsPlayer",
            "size 1280 800; fast-fleets; close; go 101; wait 1; drag 1234 194 909 345; wait 2; tap Places/Bookmarks;"
            "reads Base of Oren Castell"},
        {"PressingAMissionHandleAgainClosesItsPanel",
            "size 1280 800; bridge 3; fast-fleets; go 101; wait 1; press 1179 123; wait 1.1; press 1179 123; still Aurelle;"
            "lacks Build a second ore mine"},
        {"PressBesideAMovedHandleReachesTheGoButton",
            "size 1280 800; mission MIS_NAV_TEC_13; close; set-all BOX_ 2; close; tap Inventory; wait 1; tap Find fleets;"
            "wait 3; go 101; wait 1; press 1179 335; wait 1.1; press 1158 335; reads The gate closes"},
        {"ReturnKeySavesTheNameOfABookmark",
            "fast-fleets; bridge 2; close; go 101; wait 1; object Ore field; wait 1; tap Bookmark; wait 1; tap Bookmarks; wait 1;"
            "tap Edit; wait 1; tap EditBookmark(Clone)/Content/Name; write Den; key 13; wait 1; lacks Save; still Ore fieldDen"},
        {"FleetThatDefendsTheBaseCannotBeSent",
            "siege; battle; leave; wait 2; tell s,60,state,ready; tell i,60,launch,1; tap Planet; wait 3; object Ore field;"
            "reads Your fleets are defending your base"},
        {"SearchForAFleetIsShownUntilItIsFound",
            "mission MIS_NAV_TEC_13; close; set-all BOX_ 2; close; tap Inventory; wait 1; tap Find fleets; wait 3; go 101;"
            "wait 1; tap KeptSlide/KeptHandle; wait 1; latency 1; tap KeptPanel/Go; reads Looking for the fleet;"
            "still The eight; lacks Looking for the fleet"},
        {"SectorButtonGoesFromAForeignSectorToTheOwnOne",
            "fast-fleets; close; go 100; wait 1; tell-map g,100:201,4050,3100,200,200,true,Gate,200; tell-map pli,101,201; map 201; on 201;"
            "wait 1; tap Sector; on 200; wait 1; tap Sector; on 100"},
        {"MarketThatLeavesShowsItsRemainingTime",
            "fast-fleets; bridge 4; close; go 101; wait 1; object Market; lacks Leaves in; close; wait 1;"
            "tell-map bm,101:201,2500,140,0,60000,60000; wait 1; object Market; reads Leaves in"},
        {"OtherKindsOfMarketsCanTradeToo",
            "fast-fleets; bridge 4; close; launch 60; go 101; tell s,GS,type,GeneralStore; tell s,GS,tag,GeneralStore;"
            "tell s,GS,name,Scrapyard; wait 1; tell-map t,101:900,GS; tell-map bm,101:900,1200,140,0,0,60000; wait 1;"
            "object 101:900; lacks Leaves in; tell-map bm,101:900,1200,140,0,60000,60000; reads Leaves in;"
            "tell-map bm,101:100100060,900,GeneralStore; reads Trade; reads Undock"},
        {"TwoFleetsLeaveAMarketOneAfterTheOther",
            "fast-fleets; bridge 4; close; launch 60; launch 61; go 101; wait 1; object 101:201; latency 4; tap Dock; wait 0.2;"
            "tap 000000061; wait 0.3; object 101:201; wait 0.3; tap Dock; wait 9; latency 0; tap 000000060; wait 1;"
            "tap Undock; wait 1; tap 000000061; wait 1; tap Undock; wait 1; object 101:201; reads Dock; lacks Undock"},
        {"FleetCanDockBesideAnotherFleet",
            "fast-fleets; bridge 4; close; launch 60; launch 61; go 101; wait 1; object 101:201; wait 1; tap Dock; wait 8;"
            "tap 000000061; wait 1; object 101:201; reads Trade; lacks Undock; tap Dock; wait 8; lacks In space;"
            "object 101:201; reads Undock; lacks Dock"},
        {"EscortStaysBesideItsFleetAfterAMove",
            "size 1280 800; bridge 6; close; launch 60; launch 61; go 101; wait 1; tap 000000061; wait 1; tap Escort;"
            "wait 1; object Vanguard; wait 1; tap 000000060; wait 1; press 760 650; wait 1; press 760 650; wait 1;"
            "tap Move; reads to go; wait 20; lacks to go; still In space"},
        {"MenuOfADamagedEscortHasRoomForAllButtons",
            "fast-fleets; bridge 6; close; launch 60; launch 61; go 101; wait 1; tap 000000060; wait 1; tap Escort; wait 1;"
            "object Long Night; wait 3; tell i,60,metaRepairCost,5; go 100; wait 1; tap 000000060; reads Repair on site;"
            "lacks Info; wait 1; tap Leave planet; reads Vanguard\nIn space"},
        {"GateCanBeUsedWhereJumpsAreDisabled",
            "fast-fleets; bridge 2; go 100; wait 1;"
            "tell esd,base,700,100,true,SECTOR_700,false,disable,Orrin,,false,ACTIVITY_THEME_DEFAULT_BLANK,,,Orrin;"
            "object Gate to Orrin; wait 1; tap Enter; wait 8; go 700;"
            "tell esd,base,700,100,true,SECTOR_700,false,disable,Orrin,,false,ACTIVITY_THEME_DEFAULT_BLANK,,,Orrin;"
            "wait 1; object Gate; wait 1; tap Enter; wait 8; go 100; object Vanguard"},
        {"ProtectionAfterABattleLastsAsLongAsTheMenuShows",
            "fast-fleets; bridge 2; close; launch 60; go 101; wait 2; tell-map pvp,101:2034,60,20000; object 101:2034;"
            "reads You can attack in; wait 14; reads You can attack in; wait 6; lacks You can attack in"},
        {"FleetProtectedAfterABattleMayOnlyAttackBases",
            "fast-fleets; bridge 2; close; launch 60; go 101; wait 2; more-fleets 1; tell-map ac,101:50000,1002,5,0,101,p;"
            "tell-map an,101:50000,Rooks,5,Ann,9,0:0,0,; tell-map pvp,101:100100060,60,60000; wait 1; show-object 101:50000 0.3;"
            "object 101:50000; reads You can attack in; object 101:2034; reads Oren Castell; lacks You can attack in"},
        {"LeavingAMarketIsNotReportedAsUnanswered",
            "fast-fleets; bridge 4; close; launch 60; go 101; wait 2; object Market; wait 1; tap Dock; wait 8; tap 000000060;"
            "wait 1; tap Undock; wait 12; lacks does not answer"},
        {"GateExplainsWhichBridgeIsNeededToEnter",
            "fast-fleets; bridge 4; close; launch 60; open 1200 30; go 1200; wait 1; object Gate;"
            "reads You need a level 5 bridge to enter"},
        {"JumpDriveTakesAFleetAcrossASector",
            "size 1280 800; fast-fleets; bridge 2; close; tap Fleets; wait 1; tap Pike; wait 1; tap Refit; wait 2; tap Jump drive;"
            "wait 1; tap Buttons/First; wait 2; finish; wait 1; close; launch 60; go 101; tap 000000060; wait 1; tap Leave planet;"
            "wait 1; go 100; wait 1; press 900 560; wait 1; tap Jump; wait 1; press 820 620; reads can jump again in"},
        {"SectorCanLimitFactionsAndHulls",
            "fast-fleets; bridge 2; go 100; wait 1; tell esd,base,700,100,true,SECTOR_700,false,enabled,Orrin,,false,"
            "ACTIVITY_THEME_DEFAULT_BLANK,,,Orrin,Rebel;;IVRA,disabled,HUL_UMB_BAT_MET_01;"
            "object Gate to Orrin; reads types of ship that can't enter; tap Chart; wait 1; tap Orrin;"
            "reads types of ship that can't enter; reads Only fleets of Free captains, Ivra"},
        {"LongDescriptionOfASectorDoesNotBlockClosingTheChart",
            "size 1024 768; fast-fleets; bridge 3; war 1800 200; wait 2; close; go 100; launch 60; wait 1; object Gate to Orrin; wait 1;"
            "tap Enter; wait 8; tell esd,base,700,100,true,SECTOR_700,false,enabled,Orrin,,false,"
            "ACTIVITY_THEME_DEFAULT_BLANK,,,Orrin,Rebel;;IVRA,disabled,HUL_UMB_BAT_MET_01; tell v,101,nrs,700;"
            "tell i,26,sectorActive,1; tell v,26,smt,0,100,600,700,1; tap Chart; wait 1; tap Orrin; wait 1;"
            "press 980 42; lacks Star chart"},
        {"FlagshipOfAFriendCanBeEscorted",
            "fast-fleets; bridge 3; level 5; join-alliance 11; reload; wait 2; close; go 101; wait 1; more-fleets 1;"
            "tell i,JUMPS,abilities.jumpBoost.hasAbility,1; tell i,JUMPS,jumpBoost_escortLimit,2;"
            "tell-map ac,101:50000,1002,50000,0,101,p; tell-map an,101:50000,Rooks,5,Ann,9,11:LAMP:Lamp Lighters,0,0;"
            "tell-map flg,101:50000,HullA,JUMPS; wait 1; show-object 101:50000 0.3; object 101:50000; reads Escort"},
        {"MenuClosesWhenAFleetIsSentToEscortAnAlly",
            "bridge 3; join-alliance 11; reload; wait 2; close; go 100; object Theo Grange; wait 1; tap Escort; reads to go;"
            "lacks Attack"},
        {"FlagshipSentAgainKeepsItsNumberOfEscorts",
            "fast-fleets; bridge 6; ship-health 1; close; launch 60; launch 61; launch 62; go 101; wait 2;"
            "tell i,JUMPS,abilities.jumpBoost.hasAbility,1; tell i,JUMPS,jumpBoost_escortLimit,2;"
            "tell-map flg,101:100100060,HullA,JUMPS; tell-map ac,101:100100060,1001,60,0,101,p;"
            "tell-map ea,101:100100061,1001;;60;;61;;1001,3; tell-map ee,101:100100060,1; wait 1; tap 000000062; wait 1; tap Escort;"
            "wait 1; object Vanguard; wait 1; lacks OK"},
        {"FleetOfUnknownLevelShowsNoLevel",
            "fast-fleets; close; go 101; more-fleets 1; wait 1; tell-map an,101:50000,none,0,Ann,0,0:0:0,0,0; wait 1; show-object 101:50000 0.3;"
            "object 101:50000; reads Attack; lacks Level 0; reads ships"},
        {"FleetCanBeCalledBackDuringAMapChange",
            "fast-fleets; close; launch 60; go 101; wait 1; tap 000000060; latency 3; wait 1; tap Leave planet; wait 0.5;"
            "tap 000000060; tap Call back; wait 8; lacks Too late; reads Vanguard\nReady"},
        {"PlanetAndGateShowThatTheFleetIsThereAlready",
            "fast-fleets; close; launch 60; go 100; wait 1; object Aurelle; reads Vanguard is already there; close;"
            "object Hela; lacks is already there; still Enter; key 27; wait 1; object Gate to Orrin; wait 1;"
            "tap Enter; wait 8; object Gate to Orrin; reads Vanguard is already there"},
        {"MenuClosesWhileAFleetToEscortIsChosen",
            "mission MIS_NAV_TEC_13; fast-fleets; launch 60; launch 61; go 101; wait 3; object Vanguard; wait 1; tap Escort; wait 1;"
            "lacks Call back; object Long Night; wait 2; tap 000000060; reads End escort"},
        {"FleetBehindTheEscortButtonCanBeEscorted",
            "fast-fleets; bridge 6; close; launch 60; launch 61; go 101; wait 1; tap 000000060; wait 1; tap Escort; wait 1;"
            "object Long Night; lacks Tap the fleet that yours should escort; wait 3; tap 000000060; reads End escort"},
        {"FleetBehindTheEscortHintCanBeEscorted",
            "size 1280 800; fast-fleets; bridge 3; close; launch 60; launch 61; go 101; wait 2; tell-map i,101:100100061,1040,140,0; wait 1;"
            "tap 000000061; wait 1; tap Escort; wait 1; object Vanguard; lacks Tap the fleet that yours should escort"},
        {"EscortCanBeEndedByItsMenu",
            "fast-fleets; bridge 3; close; launch 60; launch 61; go 101; tap 000000060; wait 1; button Escort; wait 1;"
            "object Long Night; wait 3; tap 000000060; reads End escort; button Disband_Escort; wait 3; tap 000000060;"
            "reads Escort; lacks End escort"},
        {"EscortByAnotherPlayerCanBeEnded",
            "fast-fleets; bridge 3; other wait 1; join-alliance 11; other move-base 1001 101; close; other close; go 101; launch 60;"
            "other go 101; other launch 61; other wait 1; other tap 000000061; other wait 1; other close; other object Vanguard;"
            "other button Escort; other wait 3; tap 000000060; reads End escort; tap End escort; other reads Nobody left to escort;"
            "tap 000000060; lacks End escort"},
        {"TrackedSectorOnTheScreenLeadsToItsGate",
            "fast-fleets; bridge 4; close; go 100; tap Chart; wait 1; tap Mirror; wait 1; tap Track; close; close; wait 1;"
            "tap Tracked/Star; wait 5; drag 640 400 240 500; wait 1; lacks 100, 410; tap Tracked/Star; reads 100, 410"},
        {"UnansweredTargetsOfASectorCanBeRequestedAgain",
            "bridge 6; go 100; tap Chart; wait 1; tap Orrin; wait 1; unanswered esft; tap Targets; wait 1;"
            "lacks There are no enemies in that sector; unanswered; tap Try again; reads Deep field"},
        {"SectorListsItsTargets",
            "fast-fleets; bridge 6; go 100; tap Chart; wait 1; tap Orrin; wait 1; tap Targets; reads Deep field;"
            "tell esd,ppt,700,FLT_01; reads Scout"},
        {"SearchForAnItemLeadsToTheSectorOfItsFleet",
            "fast-fleets; mission MIS_NAV_TEC_13; bridge 6; close; tell v,14,ppd,SECTOR_900; tell esd,ppt,700,FLT_06; wait 1;"
            "tap Workshop; wait 1; tap MaterialsTab; wait 1; tap Warden's heart; wait 1; tap Find fleets; wait 5;"
            "lacks No trace of; reads Orrin"},
        {"TargetOfASectorShowsAllPossibleLoot",
            "fast-fleets; bridge 6; go 100; tap Chart; wait 1; tap Orrin; wait 1; tap Targets; wait 1; tap SectorTargets(Clone)/More;"
            "reads What you can win here"},
        {"AttackWhileProtectedIsConfirmedOnForeignPlanetsToo",
            "fast-fleets; bridge 2; tell i,3,protection,36000; go 102; wait 1; object Ilse Varga; wait 1; tap Attack;"
            "reads You are protected"},
        {"LateAnswerAboutAMapDoesNotInterruptABattle",
            "fast-fleets; bridge 2; close; fight FLT_02; battle; tell lb,101,100,100; wait 3; still Retreat;"
            "tell-map ftf,101,FLT_02,0; wait 3; still Retreat"},
        {"MissionEnemyInALockedSectorExplainsTheConditions",
            "fast-fleets; mission MIS_NAV_FLD_03; bridge 6; close; tell esd,brl,1200,8; tell s,17,MIS_NAV_FLD_03.param1,FLT_01;"
            "unanswered ftb; tap MissionsShown/Flag; wait 2; tap Zynthium in Orrin; wait 1; tap Show me; wait 1;"
            "tell-map ftf,1200,FLT_01,0; reads bridge level 8; reads opens for half a day"},
        {"ClosedSectorLeavesTheStarChartOpen",
            "fast-fleets; bridge 4; go 100; tap Chart; wait 1; tap Orrin; wait 1; tell esd,dym,700,0,0,0,1,600,0.1; wait 1;"
            "tap ShowSector; reads is closed now. Opens in; tap OK; still Whole chart"},
        {"GateShowsItsMaintenance",
            "fast-fleets; bridge 2; go 100; wait 1; tell i,26,sectorActive,1;"
            "tell v,26,smt,0,100,600,700,1; wait 1; object Gate to Orrin; reads closes for maintenance in;"
            "reads You can't enter"},
        {"OpenMenuOfAGateShowsThatItOpens",
            "fast-fleets; close; go 100; wait 1; tell-map g,100:201,4050,3100,-1,700,true,Gate to Orrin,700; wait 1; object 100:201;"
            "reads closed now; tell-map g,100:201,4050,3100,700,700,true,Gate to Orrin,700; reads Enter; lacks Closed gate"},
        {"GateWithoutAClosingTimeShowsNone",
            "size 1280 800; fast-fleets; close; go 100; wait 1; tell-map g,100:201,4050,3100,700,700,false,Gate to Orrin,700; wait 1;"
            "object 100:201; reads Enter; lacks Open for 0s; tell esd,dym,700,0,0,0,0,600,0.1; object Hela; wait 1;"
            "object 100:201; reads open for another 9m"},
        {"BookmarksOfASectorReturnWhenItsGateOpens",
            "fast-fleets; bridge 6; open 1200 30; go 1200; press 300 300; wait 1; tap Bookmark; wait 1; go 101; tap Bookmarks; wait 1;"
            "tell esd,dym,1200,0,0,0,1,600,0.1; reads appear here; tell esd,dym,1200,0,0,0,0,600,0.1;"
            "reads Empty space"},
        {"ClosedPermanentSectorShowsWhenItOpens",
            "fast-fleets; bridge 2; close; go 100; tap MapPlace; wait 1; tap Orrin; wait 1; tell esd,dym,700,0,0,0,1,600,0.1;"
            "reads Opens in 9m; tell esd,dym,700,0,0,0,1,0,1; reads Closed for now; tell esd,dym,700,0,0,0,0,0,1;"
            "lacks Closed for now"},
        {"TrackedPermanentSectorIsShownAsClosed",
            "fast-fleets; bridge 2; close; go 100; tap MapPlace; wait 1; tap Orrin; wait 1; tap Track; close; wait 1;"
            "tap TrackedHandle; reads Always open; tell esd,dym,700,0,0,0,1,600,0.1; reads Opens in; lacks Always open;"
            "tell esd,dym,700,0,0,0,1,0,1; reads Closed for now"},
        {"TrackedSectorMatchesTheStarChart",
            "fast-fleets; bridge 2; close; go 100; tap MapPlace; wait 1; tap Mirror; wait 1; tap Track; close; wait 1;"
            "tap TrackedHandle; reads Needs bridge level 5; lacks Open for; tap MapPlace; wait 1; tap Orrin; wait 1;"
            "tap Track; close; still Always open; tell esd,ssl,700,1; reads Closed for maintenance; lacks Always open;"
            "tap MapPlace; reads 1 of 6 sectors open"},
        {"SectorClosingIsShownOnlyOnceAnnounced",
            "fast-fleets; bridge 6; open 1200 30; go 1200; wait 2; tell i,26,sectorActive,1; tell v,26,smt,5,900,1200,1200,1;"
            "still The gate closes in; lacks This sector closes in; wait 4; reads This sector closes in"},
        {"PlayerCanJoinTheDefenceOfTheBaseFromItsMenu",
            "bridge 3; siege; battle; leave; wait 2; go 101; wait 1; object Captain; reads Join; tap Join; battle; reads Retreat"},
        {"SendingAFleetToAForeignWreckWarnsOfTheft",
            "fast-fleets; bridge 2; tell i,1,cargo_thief,1; close; launch 60; go 101; wait 1; more-fleets 1; wait 1;"
            "tell-map av,101:50000,0,5,5,0,1; tell-map k,101:50000,2005,14:FERN:Fern,0;"
            "tell-map m,101:50000,1000,125,1001,125,0,100000,0; wait 1; show-object 101:50000 0; wait 0.5; click 640 400;"
            "reads and thieves may be attacked anywhere; lacks Too late"},
        {"ChosenSectorStaysInViewWhenOthersAppear",
            "size 1024 768; fast-fleets; bridge 6; close; go 100; tap Chart; wait 1; tap Orrin; wait 1; tell esd,base,1300,100,false,"
            "SECTOR_700,true,enabled,New[SPACE]Place,,false,ACTIVITY_THEME_DEFAULT_BLANK,,,X; tell esd,base,1400,1300,false,"
            "SECTOR_700,true,enabled,New[SPACE]Two,,false,ACTIVITY_THEME_DEFAULT_BLANK,,,X; wait 1; press 290 395; wait 1;"
            "lacks Only open during an event; tap Whole chart; wait 1; reads Legend"},
        {"ChartShowsEachFleetThatIsOnItsWay",
            "bridge 6; close; go 100; wait 1; tap Long Night; wait 1; tap Chart; wait 1; tap Orrin; wait 1;"
            "tap Send Long Night here; wait 1; close; tap Vanguard; wait 1; tap Chart; wait 1; tap Orrin; wait 1;"
            "tap Send Vanguard here; wait 1; close; tap Long Night; wait 1; tap Chart; wait 1; tap Orrin;"
            "reads Your fleet is on its way"},
        {"FleetThatWasCalledBackCanBeSentAgain",
            "bridge 3; close; launch 60; go 100; wait 1; tap Chart; wait 1; tap Orrin; wait 1; tap Send Vanguard here; wait 1;"
            "tap Whole chart; wait 1; tap Red Shoal; wait 1; lacks Your fleet is on its way; tap Whole chart; wait 1; tap Orrin;"
            "reads Your fleet is on its way; wait 9; reads Your fleet is on its way; close; tap Vanguard; wait 1; tap Call back;"
            "wait 1; tap Chart; wait 1; tap Orrin; lacks Your fleet is on its way"},
        {"ChartAndMapsShowTheSameTimeToTheNextWarp",
            "fast-fleets; bridge 3; close; launch 60; go 100; wait 1; tell-map wc,101:100100060,1,8000; tap Chart; wait 1; tap Orrin;"
            "reads can warp again in; tap Send Vanguard here; wait 1; lacks Your fleet is on its way; wait 8; lacks can warp again;"
            "tap Send Vanguard here; reads Your fleet is here"},
        {"SectorReturnsToTheChartWithTheOneBeforeIt",
            "fast-fleets; bridge 6; close; go 100; tap Chart; wait 1; tell esd,base,1300,100,true,SECTOR_700,true,enabled,New,,"
            "false,ACTIVITY_THEME_DEFAULT_BLANK,,,X; tell esd,base,1400,1300,true,SECTOR_700,true,enabled,Beyond,,false,"
            "ACTIVITY_THEME_DEFAULT_BLANK,,,X; reads Beyond; tell esd,end,1300; lacks Beyond; tell esd,base,1300,100,true,"
            "SECTOR_700,true,enabled,New,,false,ACTIVITY_THEME_DEFAULT_BLANK,,,X; reads Beyond"},
        {"ChartShowsMaintenanceWhileItLasts",
            "fast-fleets; bridge 2; close; go 100; tell i,26,sectorActive,1; tell v,26,smt,0,5,8,700,1; tap MapPlace; wait 1;"
            "reads Closes in; tap Orrin; reads Closes for maintenance in; reads You can't enter; wait 8; lacks Closes for maintenance;"
            "lacks You can't enter"},
        {"OnlyThePlayersOwnSectorGetsItsName",
            "fast-fleets; bridge 3; close; go 100; tell-map g,100:201,4050,3100,200,200,true,,200; tell t,9001,Bookmark;"
            "tell s,9001,name,Far; tell i,9001,meta,200; tell i,9001,x,100; tell i,9001,y,100;"
            "tell s,9001,clientPos,200_10_10; tell v,9001,end; wait 1; tap Bookmarks; reads Sector 200 10, 10; tap Far;"
            "lacks Kessar Reach; still Sector 200"},
        {"SectorSentAfterItsMaintenanceShowsWhenItCloses",
            "fast-fleets; bridge 2; close; go 100; tell i,26,sectorActive,1; tell v,26,smt,0,100,600,1300,1; tell esd,base,1300,100,"
            "true,SECTOR_700,true,enabled,New,,false,ACTIVITY_THEME_DEFAULT_BLANK,,,X; tap MapPlace; wait 1; tap New;"
            "reads Closes for maintenance in 9m"},
        {"SectorLockedForMaintenanceCannotBeEntered",
            "fast-fleets; bridge 2; close; go 100; tap MapPlace; wait 1; tap Orrin; wait 1; lacks You can't enter;"
            "tell esd,ssl,700,1; reads You can't enter; tell esd,ssl,700,0; lacks You can't enter"},
        {"ViewStaysAtAnOpenMenuWhenTheFollowedFleetLeaves",
            "close; launch 60; go 100; wait 2; tap Vanguard; wait 1; button View; wait 3; tap Vanguard; wait 1; tap Leave planet;"
            "wait 1; press 640 420; wait 9; still Aurelle; reads Bookmark"},
        {"ViewFollowsAFleetWhoseMenuIsOpen",
            "close; launch 60; go 100; wait 2; tap Vanguard; wait 1; button View; wait 3; tap Vanguard; wait 1; tap Leave planet;"
            "wait 0.2; tap Vanguard; reads Call back; wait 9; lacks Aurelle; reads Kessar Reach"},
        {"FlagshipCannotJumpBeyondItsRange",
            "fast-fleets; bridge 6; open 1200 30; launch 60; go 1200; wait 1; tell i,JUMPS,abilities.jumpBoost.hasAbility,1;"
            "tell i,JUMPS,jumpBoost_sectorJump,1; wait 1; tell-map flg,101:100100060,HullA,JUMPS; press 300 300;"
            "reads too far for a jump"},
        {"AttacksAreDisabledInAClosedSector",
            "fast-fleets; bridge 2; go 100; wait 1; object Gate to Orrin; wait 1; tap Enter; wait 8; go 700; wait 1;"
            "more-fleets 1; wait 1; tell-map m,700:50000,2500,2500,2600,2500,0,100000,0; show-object 700:50000 0.3;"
            "tell esd,dym,700,0,0,0,1,600,0.1; wait 1; object 700:50000; reads Nobody can attack here"},
        {"SharedBattleOfABaseShowsTheLevelNeededToHelp",
            "fast-fleets; bridge 2; close; go 101; wait 1; more-fleets 1; tell-map ac,101:50000,1,50000,0,101,FLT_09;"
            "tell-map bj,101:50000,b1,x,0,0,0,0,0; tell-map bj,101:2001,b1,x,0,0,0,0,1; object Ilse Varga; reads Room for 1 more;"
            "tell i,1,coop_pve_threshold,50; reads Fleets need level 50 to help here"},
        {"BattleCanBeRejoinedAfterTheHelperHasLeft",
            "fast-fleets; bridge 2; close; launch 60; go 101; wait 2; more-fleets 2; wait 1; tell-map ac,101:50000,1,50000,0,101,FLT_09;"
            "tell-map ac,101:50001,1002,1,0,101,p; tell-map bj,101:50000,b1,x,0,0,0,0,0; tell-map bj,101:50001,b1,x,0,0,0,0,0;"
            "tell-map bj,101:100100060,b1,x,0,0,0,0,1; wait 1; show-object 101:50000 0.3; object 101:50000; reads Info\nJoin;"
            "tell-map br,101:50001,b1,0; still Info\nJoin; lacks View"},
        {"PlayersFleetWithoutNameCanBeAttacked",
            "fast-fleets; bridge 2; close; go 101; wait 1; tell-map t,101:60000,FleetPlayerA; tell-map i,101:60000,960,125,0;"
            "tell-map ac,101:60000,1002,1,0,101,p; tell-map an,101:60000,,5,Ann,9,0:0,0,0; tell-map av,101:60000,1,0,0,0,1;"
            "tell-map end,101:60000; wait 1; object 101:60000; reads Ann; reads Attack"},
        {"ComputerFleetWithoutNameCanBeAttacked",
            "fast-fleets; bridge 2; close; go 101; wait 1; tell-map t,101:60000,FleetIVRA03; tell-map i,101:60000,960,125,0;"
            "tell-map ac,101:60000,1,60000,0,101,FLT_02; tell-map av,101:60000,1,0,0,0,1; tell-map end,101:60000; wait 1;"
            "object 101:60000; reads Patrol; reads Attack"},
        {"FleetOfAFactionHasTheSameNameOnMapAndMenu",
            "fast-fleets; bridge 2; close; go 101; wait 1; tell-map t,101:60000,FleetIVRA03; tell-map i,101:60000,960,125,0;"
            "tell-map ac,101:60000,5,1,0,101,FLT_07; tell-map an,101:60000,none,9,Umbra,9,0:0,0,; tell-map av,101:60000,1,0,0,0,1;"
            "tell-map end,101:60000; wait 1; object 101:60000; reads Umbra; reads Umbra; tell-map an,101:60000,none,9,,9,0:0,0,;"
            "reads Brood"},
        {"ViewingAPlanetThatTheFleetHasEnteredShowsTheFleet",
            "fast-fleets; bridge 2; close; launch 60; go 100; wait 1; object Hela; wait 1; tap Enter; wait 8; object Hela; wait 1;"
            "button View_Planet; wait 3; object Vanguard; reads Leave planet"},
        {"OutpostTakenBackHidesItsRecaptureTime",
            "fast-fleets; join-alliance 11; reload; wait 2; close; go 100; tell s,OUTP,type,OUTP; tell s,OUTP,tag,MiningOutpost; wait 1;"
            "tell-map t,100:900,OUTP; tell-map p,100:900,2900,1700; tell-map st,100:900,2,0,0;"
            "tell-map ow,100:900,13:FERN:Fern,1:0:60:4,11:LAMP:Lamp Lighters,1:0:0:0,0.1,600; wait 1; object 100:900;"
            "reads Lamp Lighters can take it back; tell-map ow,100:900,11:LAMP:Lamp Lighters,1:0:60:4,13:FERN:Fern,1:0:0:0,1,0;"
            "reads The yield grows; lacks can take it back"},
        {"OutpostCanBeTakenBackOnceTheAllianceIsKnown",
            "fast-fleets; close; go 100; tell s,OUTP,type,OUTP; tell s,OUTP,tag,MiningOutpost; wait 1;"
            "tell-map t,100:900,OUTP; tell-map p,100:900,2900,1700; tell-map st,100:900,2,0,0;"
            "tell-map ow,100:900,13:FERN:Fern,1:0:60:4,11:LAMP:Lamp Lighters,1:0:0:0,0.1,600; wait 1; object 100:900;"
            "reads Only members of an alliance; join-alliance 11; reads Lamp Lighters can take it back;"
            "lacks take this outpost back any more"},
        {"StationThatGuardsABaseCanBeAttacked",
            "fast-fleets; bridge 2; close; go 101; wait 1; more-fleets 1; tell-map ac,101:50000,1,50000,0,101,FLT_14; tell-map gb,101:50000,2001;"
            "wait 1; object 101:50000; reads Attack"},
        {"StationHasTheSameMenuAndOrdersAsAFleet",
            "size 1280 800; fast-fleets; bridge 3; close; launch 60; go 101; wait 1; more-fleets 1;"
            "tell-map ac,101:50000,1,50000,0,101,FLT_14; tell-map m,101:50000,1000,125,1001,125,0,100000,0; tell-map bz,101:50000,1,9;"
            "wait 1; show-object 101:50000 0; wait 0.5; press 640 400; reads win its loot again; close; click 640 400;"
            "reads Attack it alone"},
        {"FleetThatGuardsABaseIsOnGuard",
            "fast-fleets; bridge 3; close; launch 60; go 101; wait 1; tell-map gb,101:100100060,1001; reads On guard;"
            "tell-map gb,101:100100060,0; lacks On guard; reads In space"},
        {"EscortContinuesAfterGuardingABase",
            "fast-fleets; bridge 3; close; launch 60; launch 61; go 101; wait 1; tap 000000061; wait 1; tap Escort; wait 1;"
            "object Vanguard; wait 2; tell-map gb,101:100100061,0; wait 2; tap 000000061; reads End escort"},
        {"FieldShowsItsNextFleet",
            "fast-fleets; bridge 2; close; go 101; wait 1; tell-map av,101:106,1,3,0,5,8; tell-map act,101:106,:600000:FLT_02:4;;:900000:FLT_03:6;"
            "object 101:106; reads Fleets of level 5 to 8; reads Next: Patrol, level 4, in 9m; tell-map act,101:106,; lacks Next;"
            "tell-map act,101:106,A:900000:FLT_03:6;;B:60000:FLT_02:5;;B:3000:FLT_02:4; reads Next: Patrol, level 4;"
            "reads Next: Patrol, level 5"},
        {"FleetsRenewedLootIsShownInItsMenu",
            "fast-fleets; bridge 2; close; go 101; wait 1; object 101:10000; tell-map bz,101:10000,0,0; lacks win its loot again;"
            "tell-map bz,101:10000,1,9; reads win its loot again"},
        {"MenuOfABaseShowsTheMedalsForAVictory",
            "fast-fleets; bridge 2; close; go 101; wait 1; object Ilse Varga; reads Medals for a victory: 4"},
        {"OutpostShowsItsAlertsAndItsYield",
            "fast-fleets; join-alliance 11; reload; wait 2; close; go 100; tell s,OUTP,type,OUTP; tell s,OUTP,tag,MiningOutpost; wait 1;"
            "tell-map t,100:900,OUTP; tell-map p,100:900,2900,1700; tell-map st,100:900,2,0,0; wait 1; object 100:900; silence;"
            "tap Alert me; tap Stop alerts; reads Alert me; tell-map mn,100:900,x,1001; reads Stop alerts;"
            "tell-map ow,100:900,11:LAMP:Lamp Lighters,2:0.5:60:4,0::,1:0:0:0,1,0; wait 1; tell-map ss,100:900,1200,0.5,60,600;"
            "reads 1,200 solar shards for your alliance in; tell-map ss,100:900,1200,0.5,4,600;"
            "reads 1,200 solar shards for your alliance now;"
            "tell-map st,100:900,1,0.5,4; reads Collapses in; reads Collapses now"},
        {"OutpostWithoutDataShowsANameAndNoLevel",
            "fast-fleets; join-alliance 11; reload; wait 2; close; go 100; tell s,OUTP,type,OUTP; tell s,OUTP,tag,MiningOutpost; wait 1;"
            "tell-map t,100:900,OUTP; tell-map p,100:900,2900,1700; tell-map st,100:900,2,0,0; wait 1; object 100:900;"
            "reads Nobody holds this outpost; reads Outpost; lacks Level 0"},
        {"ArtifactShowsHowLongItStays",
            "fast-fleets; bridge 2; close; go 101; tell s,ART,type,ART; tell s,ART,name,Relic; tell s,ART,tag,Artifact; wait 1;"
            "tell-map t,101:950,ART; tell-map i,101:950,1000,150; wait 1; object 101:950; reads Relic; lacks Leaves in;"
            "tell-map av,101:950,600000; reads Leaves in"},
        // the client sends the order, and the server answers that it has no such outpost
        {"DreadnoughtCanGuardAnOutpost",
            "fast-fleets; join-alliance 11; reload; wait 2; close; launch 60; tell i,60,hasDreadnought,1; go 100; tell s,OUTP,type,OUTP;"
            "tell s,OUTP,tag,MiningOutpost; wait 1; tell-map t,100:900,OUTP; tell-map p,100:900,2900,1700; tell-map st,100:900,2,0,0;"
            "tell-map ow,100:900,11:LAMP:Lamp Lighters,2:0.5:60:4,0::,1:0:0:0,1,0; wait 1; object 100:900; button Guard;"
            "reads This fleet is gone"},
        {"MissionCanLeadToAKindOfFleetInSectors",
            "fast-fleets; mission MIS_NAV_BAT_02; bridge 4; close; tell s,17,MIS_NAV_BAT_02.param1,any;"
            "tell i,17,MIS_NAV_BAT_02.type.fleetShowTarget,5; tell s,17,MIS_NAV_BAT_02.type.fleetShowType,s!raid;"
            "tell s,FLT_04,missionKey,raid:3; tap Go; reads They live off old wrecks"},
        {"ShipAloneOnAMapIsShownAndCanBeChosen",
            "fast-fleets; go 101; tell s,HullA,template,; tell s,HullA,metadescriptor,Ship/rebel_cutter;"
            "tell-map t,101:77001,HullA; tell-map i,101:77001,960,125; wait 1; object Lance; reads Bookmark"},
        {"FleetThatReturnsDuringAPaidRepairCostsNothing",
            "bridge 4; close; fast-fleets; set Coins 500; go 101; launch 60; wait 3; ship-health 0.5; wait 2; go 101; tap 000000060; wait 2;"
            "tap Repair; reads pay coins to repair; tell-map r,101:100100060; wait 1; tap Confirm; reads Nothing was bought"},
        {"RefusedMoveOfTheBaseGivesItsReason", "tell v,0,rlc,0,fleetout; reads Call your fleets back"},
        {"VisitToADistantBaseIsNotBlockedByAnOffer",
            "bridge 3; event-day 3; reload; wait 2; close; person 2005; wait 50; latency 3; tap Actions/Home; on 101;"
            "lacks Not now"},
        {"RefusedMoveWithoutReasonIsReported",
            "lead-alliance; person 2020; tap Move base next door; reads Move here; wait 1; tap Move/Free; reads next to; unanswered rl;"
            "wait 1; tap yes; wait 1; tell v,0,rlc,0; reads cannot be moved at the moment"},
        {"ForbiddenMoveOfTheBaseIsReported",
            "fast-fleets; close; tap Avatar; wait 1; tap MoveBase; wait 2; tap AnywhereTab; unanswered prl; tap Move here; wait 1;"
            "tell v,0,rlm,0; reads cannot be moved at the moment"},
        {"BaseThatCannotBeAttackedExplainsWhy",
            "fast-fleets; bridge 2; close; tell i,1,new_gating_rules,1; go 101; wait 1; tell-map av,101:2001,6,1,Ilse Varga,,0;"
            "object Ilse Varga; reads Nobody can attack this base; tell-map av,101:2001,50,0,Ilse Varga,,0; reads too high for"},
        {"EndedEscortCanBeginAgain",
            "fast-fleets; bridge 2; close; go 101; launch 60; launch 61; wait 2; tap 000000061; wait 1; tap Escort; wait 1;"
            "object Vanguard; wait 1; tap 000000061; wait 1; tap End escort; wait 1; tap 000000061; wait 1; tap Escort"},
        {"BookmarksOutsideOfAPlanetsRingAreNotSet",
            "size 1280 800; fast-fleets; close; go 101; wait 1; drag 1234 194 500 770; wait 1; tap Bookmarks; wait 1;"
            "reads appear here; close; drag 1234 194 700 650; wait 1; tap Bookmarks; reads Empty space"},
        {"MenuShowsThievesAndFlagshipsWithoutCaptain",
            "fast-fleets; bridge 4; tell i,1,cargo_thief,1; tell i,FLAGS,isAllianceFlagship,1; close; launch 60; go 101; wait 2;"
            "more-fleets 1; tell-map ac,101:50000,1002,5,0,101,p; tell-map an,101:50000,Rooks,5,Ann,9,0:0,0,; wait 1;"
            "show-object 101:50000 0.3; object 101:50000; wait 1; tell-map th,101:50000,1001,; reads Stolen cargo;"
            "tell-map th,101:50000,,; lacks Stolen cargo; tell-map flg,101:100100060,FLAGS,;"
            "tell-map an,101:100100060,Vanguard,3,Captain,1,0:0,0,; tap 000000060; reads you need the title of captain;"
            "tell-map av,101:100100060,1,2,7,0,1; object Ore field; reads Dig; still you need the title of captain"},
        {"BookmarkFollowsItsRift",
            "fast-fleets; bridge 3; close; go 100; wait 1; object 100:301; wait 1; tap Bookmark; wait 2; close; sleep 7200; wait 3;"
            "object 100:301; reads Unmark; lacks Bookmark"},
        {"RemovedBookmarkLeavesTheList",
            "fast-fleets; close; go 101; object Ore field; wait 1; tap Bookmark; wait 2; tap Bookmarks; wait 1; tap Edit; wait 1;"
            "tap Remove; reads appear here"},
        {"AttackersAreListedOnceTheServerNamesThem",
            "go 101; unanswered ral; tell t,9001,BattleResult; tell s,9001,winner,Darek_Voss; tell s,9001,winnerId,2005;"
            "tap Bookmarks; wait 1; tap Attackers; wait 1; tell ral,9001:3; reads Darek Voss; reads Attacks on you: 3"},
        {"UnansweredSearchForABaseIsReported",
            "fast-fleets; close; go 101; unanswered lb; object Tova Lind; wait 1; button Player_Info; wait 1; tap Find their base;"
            "wait 3; lacks does not answer; wait 8; reads does not answer"},
        {"LatePositionOfABaseDoesNotReplaceAnOpenDialog",
            "close; bridge 3; close; person 2020; wait 1; latency 3; tap Find their base; wait 1; tap Build; wait 6;"
            "reads Ore mine; close; person 2020; wait 7; tap Find their base; wait 6; reads 47, 4"},
        {"LatePositionOfAnEnemyDoesNotReplaceAnOpenDialog",
            "fast-fleets; bridge 3; close; go 101; wait 1; object 101:10000; wait 1; tap Tag; wait 1; go 100; wait 1; latency 3;"
            "tap KeptPanel/Go; tap Avatar; wait 6; reads Notifications; close; tap KeptPanel/Go; wait 8; reads Attack"},
        {"LatePositionOfABaseDoesNotReplaceAnotherMap",
            "bridge 3; close; person 2020; wait 1; latency 3; tap Find their base; wait 1; tap Sector; wait 8;"
            "reads Kessar Reach; person 2020; wait 7; tap Find their base; on 101"},
        {"LatePositionOfAnEnemyDoesNotReplaceTheBase",
            "fast-fleets; bridge 3; close; go 101; wait 1; object 101:10000; wait 1; tap Tag; wait 1; go 100; wait 1; latency 3;"
            "tap KeptPanel/Go; wait 1; tap Base; wait 9; reads Inventory"},
        {"LateLaunchOfAFleetDoesNotReplaceAnOpenDialog",
            "bridge 3; close; wait 1; tap 000000060; wait 1; latency 3; tap Launch; tap Build; wait 6; reads Ore mine; close;"
            "wait 1; tap Fleets; wait 1; tap Long Night; wait 1; tap Launch fleet; on 101"},
        {"LateLaunchOfAFleetKeepsTheNextOneSelected",
            "latency 3; tap Fleets; wait 1; tap Launch fleet; wait 0.5; tap Fleets; wait 1; tap Long Night; wait 6;"
            "reads Launch fleet"},
        {"BattleAgainstAPlayersFleetShowsThePlayersName",
            "fast-fleets; bridge 6; close; launch 60; go 100; wait 1; object Hugo Lindt; wait 1; tap Attack; battle; still Hugo Lindt;"
            "win; wait 6; tap Report; reads Hugo Lindt"},
        {"ButtonsBesideTheBookmarksWork",
            "close; go 101; raid; wait 4; tap Bookmarks; wait 1; tap Avatar; reads Often beats you; key 27; wait 1;"
            "tap Attackers; wait 1; tap BookmarkRow(Clone)/Report; reads Total defeat; close; tap MapPlace; wait 1;"
            "tap Attackers; wait 1; tap BookmarkRow(Clone)/Report; reads Total defeat"},
        {"FleetWithFullCargoExplainsWhyItTakesNothing",
            "fast-fleets; close; go 101; launch 60; wait 2; more-fleets 1; tell-map av,101:50000,0,5,5,0,1; tell-map av,101:100100060,1,7,7,0,1;"
            "wait 1; object 101:50000; reads no cargo room left; tell-map av,101:100100060,1,2,7,0,1; lacks no cargo room left"},
        {"FieldShowsThatTheFleetIsOnItsWayOrDigging",
            "bridge 6; close; launch 60; go 101; wait 2; object Ore field; wait 1; tap Dig; wait 2; object Ore field;"
            "reads is already on its way; wait 16; reads is already digging in this field; tell-map av,101:100100060,1,7,7,0,1; reads no cargo room left"},
        {"FieldShowsAnApproachingFleetBeforeTheAnswer",
            "bridge 6; close; launch 60; go 101; wait 2; latency 3; object Ore field; wait 1; tap Dig; wait 1;"
            "object Ore field; reads is already on its way"},
        {"DiggingFleetIsShownAfterALostConnection",
            "bridge 6; close; launch 60; go 101; wait 2; object Ore field; wait 1; tap Dig; wait 19; reads Digging; lacks Digging: +;"
            "cut;"
            "tap Connect again; live; wait 3; go 101; wait 2; reads Digging; object Ore field; wait 1; tap Dig; wait 2;"
            "object Ore field; reads is already digging in this field"},
        {"FleetWithoutKnownLootOffersNoList",
            "fast-fleets; bridge 2; close; go 101; wait 1; more-fleets 1; tell-map ac,101:50000,1,50000,0,101,FLT_21; wait 1;"
            "object 101:50000; wait 1; reads Attack; lacks Loot"},
        {"PlanetShowsThatAFleetAtHomeIsThereAlready",
            "fast-fleets; bridge 2; close; go 100; wait 1; object 100:11; wait 1; reads is already there"},
        {"BeatenFleetShowsThatItsCargoIsTaken",
            "fast-fleets; bridge 4; close; launch 60; go 101; wait 1; more-fleets 1; tell-map av,101:50000,0,0,1,0,0; wait 1; object 101:50000;"
            "reads All cargo of this wreck has been taken"},
        {"RepairOrderOnASlowServerIsShownAsWaiting",
            "bridge 4; close; ship-health 0.5; go 101; latency 3; tap 000000060; wait 1; tap Repair;"
            "reads Waiting for the server; reads Finish now; lacks Waiting for the server"},
        {"ChoosingFromOverlappingObjectsOpensTheirMenu",
            "size 1280 800; fast-fleets; close; go 101; more-fleets 2; wait 1; tell-map m,101:50000,1003,62,1004,62,0,100000,0;"
            "tell-map m,101:50001,1003,62,1004,62,0,100000,0; wait 1; show-object 101:50001 1; wait 2; hold 640 400; wait 1;"
            "tap Scout · Level 1; reads Attack"},
        {"ListOfOverlappingObjectsClosesOnAnotherChoice",
            "size 1280 800; fast-fleets; close; go 101; more-fleets 2; wait 1; tell-map m,101:50000,1003,62,1004,62,0,100000,0;"
            "tell-map m,101:50001,1003,62,1004,62,0,100000,0; wait 1; show-object 101:50001 1; wait 2; hold 640 400;"
            "reads Scout · Level 1; object Ore field; reads Dig; lacks Scout · Level 1"},
        {"ListOfOverlappingObjectsClosesWithAFleetTab",
            "size 1280 800; fast-fleets; close; go 101; more-fleets 2; wait 1; tell-map m,101:50000,1003,62,1004,62,0,100000,0;"
            "tell-map m,101:50001,1003,62,1004,62,0,100000,0; wait 1; show-object 101:50001 1; wait 2; hold 640 400;"
            "reads Scout · Level 1; tap 000000060; reads Launch; lacks Scout · Level 1"},
        {"TapOnAVanishedRowDoesNotReachTheMap",  // the player's base lies behind the list
            "size 1280 800; fast-fleets; close; go 101; more-fleets 2; wait 1; tell-map m,101:50000,1003,62,1004,62,0,100000,0;"
            "tell-map m,101:50001,1003,62,1004,62,0,100000,0; wait 1; show-object 101:50001 1; wait 2; hold 640 400;"
            "reads Scout · Level 1; wait 1; tell-map r,101:50000; wait 1; press 700 373; still Scout · Level 1"},
        {"FleetChosenFromOverlappingOnesGetsTheNextOrder",
            "size 1280 800; fast-fleets; bridge 4; close; launch 60; launch 61; go 101; wait 3;"
            "tell-map m,101:100100060,1003,62,1004,62,0,100000,0; tell-map m,101:100100061,1003,62,1004,62,0,100000,0; wait 1;"
            "show-object Vanguard 1; wait 2; hold 640 400; tap Long Night · Level 3; wait 1; object Scout; reads than Long Night"},
        {"DamagedFleetSentToAFriendExplainsWhyItStays",
            "size 1280 800; fast-fleets; bridge 3; close; join-alliance 11; reload; wait 2; close; go 101; wait 1; more-fleets 1;"
            "tell-map ac,101:50000,1002,5,0,101,p; tell-map an,101:50000,Rooks,5,Ann,9,11:LAMP:Lamp Lighters,0,;"
            "tell-map p,101:50000,1003,62,0; tap 000000062; wait 1; close; show-object 101:50000 0; wait 1; click 640 400;"
            "reads Cinder needs a repair first"},
        {"DamagedFleetSentToAnOwnOneExplainsWhyItStays",
            "size 1280 800; fast-fleets; close; launch 60; go 101; wait 2; tap 000000062; wait 1; close; show-object Vanguard 0; wait 1;"
            "click 640 400; reads Cinder needs a repair first"},
        {"EnemyBehindAnotherFleetKeepsTheSelectedAttacker",
            "size 1280 800; fast-fleets; bridge 4; close; launch 60; launch 61; go 101; wait 3; more-fleets 1;"
            "tell-map m,101:50000,1003,62,1004,62,0,100000,0; tell-map m,101:100100061,1003,62,1004,62,0,100000,0;"
            "tell-map m,101:100100060,1060,100,1061,100,0,100000,0; wait 1; tap 000000060; wait 1; key 27;"
            "show-object Long 1; wait 2; hold 645 458; tap Scout · Level 1; reads than Vanguard"},
        {"FleetAtAMarketIsNotListedAmongOverlappingObjects",
            "size 1280 800; fast-fleets; bridge 4; close; go 101; wait 1; more-fleets 1; wait 1; tell-map bm,101:201,2500,140,0,600000,600000;"
            "tell-map ac,101:50000,1002,5,0,101,p; tell-map an,101:50000,Rooks,5,Ann,9,0:0,0,; tell-map i,101:50000,2500,140,0;"
            "tell-map bm,101:50000,201,BlackMarket; wait 1; show-object 101:201 0; wait 1; hold 715 390; reads Dock;"
            "lacks Ann · At a market"},
        {"BackKeyClosesTheListOfOverlappingObjects",
            "size 1280 800; fast-fleets; close; go 101; more-fleets 500; wait 1; hold 1200 400; reads Scout · Level 1; key 27;"
            "lacks Scout · Level 1; still Aurelle"},
        {"AttackOnAFleetIsAnnouncedOverTheChat",  // the notice must be visible, although the chat covers the map
            "fast-fleets; bridge 3; close; launch 60; go 101; wait 1; press 20 387; wait 1; write Hello;"
            "tell-map bj,101:100100060,b1,x,0,0,0,0,1; reads Join battle; tap Ignore; lacks Join battle; reads Hello"},
        {"ClosingGateIsAnnouncedInItsSector",
            "fast-fleets; bridge 6; close; go 700; lacks gate closes; tell esd,dym,700,0,0,0,0,600,0.1; reads The gate closes in 9m;"
            "tell i,26,sectorActive,1; tell v,26,smt,0,100,600,700,1; reads This sector closes in"},
        {"CancelledClosingIsNoLongerAnnounced",
            "fast-fleets; bridge 6; close; go 700; tell i,26,sectorActive,1; tell v,26,smt,0,100,600,700,1;"
            "reads This sector closes in; tell i,26,sectorActive,0; lacks This sector closes in;"
            "tell i,26,sectorActive,1; tell v,26,smt,0,100,600,700,1; reads This sector closes in;"
            "tell v,26,smt,0,100,600,1000,1; lacks This sector closes in"},
        {"WarThatMovesToASectorShowsItsScoreThere",
            "fast-fleets; bridge 3; join-alliance 11; war 1800 200; wait 2; close; go 700; tell i,101,enemyShards,77777; wait 1; lacks 77,777;"
            "tell v,101,nrs,700; reads Ten per cent\n77,777"},
        {"ScoreOfAWarGivesWayToTheClosingOfItsSector",
            "fast-fleets; bridge 3; join-alliance 11; war 1800 200; wait 2; close; go 700; tell esd,dym,700,0,0,0,0,600,0.1; reads gate closes;"
            "tell i,101,enemyShards,77777; tell v,101,nrs,700; reads Ten per cent\n77,777; lacks gate closes;"
            "tell i,26,sectorActive,1; tell v,26,smt,0,100,600,700,1; reads This sector closes in"},
        {"SectorShowsOneNoticeAtATime",
            "fast-fleets; bridge 6; close; go 700; tell esd,dym,700,0,0,0,0,600,0.1; reads The gate closes in; tell t,9100,Unrest;"
            "tell s,9100,schId,S1; tell s,9100,catId,C1; tell s,9100,textTheme,MET_ESC_TXT_DEFAULT; tell v,9100,end;"
            "tell-map t,700:900,Unrest; tell-map ac,700:900,S1,C1; tell-map ph,700:900,idle,P0,0,0; reads Unrest;"
            "tell i,26,sectorActive,1; tell v,26,smt,0,100,600,700,1; reads This sector closes in; lacks Unrest;"
            "tell i,26,sectorActive,0; reads Unrest; lacks This sector closes in"},
        {"SectorThatClosesWhileWritingIsLeftAfterwards",
            "fast-fleets; bridge 6; lead-alliance; reload; wait 2; close; open 1200 5; go 1200; tap Alliance; wait 1; tap Edit; enter NameField Tin Lamps;"
            "tell esd,end,1200; wait 3; tap OK; still Tin Lamps; close; reads Low Tide has closed; reads Aurelle"},
        {"InactiveEventOnAMapHasAName",
            "fast-fleets; close; tell t,9100,Unrest; tell s,9100,schId,S1; tell s,9100,catId,C1; tell s,9100,textTheme,"
            "MET_ESC_TXT_DEFAULT; tell v,9100,phi,2,meta_escalation_boss_phase,P2,UNREST_LEADER,; tell v,9100,end; go 100;"
            "tell-map t,100:900,Unrest; tell-map ac,100:900,S1,C1; tell-map ph,100:900,idle,P0,0,0; reads Unrest; lacks 0 / 0;"
            "tell-map ph,100:900,meta_escalation_boss_phase,P2,60000,0; reads Beat the Nest mother"},
        {"EventOnAMapGetsItsNameLater",
            "fast-fleets; close; go 100; tell-map t,100:900,Unrest; tell-map ac,100:900,S1,C1; tell-map ph,100:900,idle,P0,0,0; wait 1;"
            "tell t,9100,Unrest; tell s,9100,schId,S1; tell s,9100,catId,C1; tell s,9100,textTheme,MET_ESC_TXT_DEFAULT;"
            "tell v,9100,end; reads Unrest"},
        {"MenuDoesNotExplainHiddenButtons",
            "fast-fleets; close; go 101; tap Cinder; wait 1; object Captain; reads View; lacks needs a repair"},
        {"FleetsThatDefendTheBaseSaySo",
            "bridge 3; close; siege; go 101; wait 22; tap Later; wait 1; object Ore field; reads defending your base"},
        {"BaseWithoutAPlaceOnTheMapsSaysSo",
            "tell mid,0,0,0,0,0,; wait 1; tap Places(Clone)/All/Planet; reads isn't on a map yet; close; tap Places(Clone)/All/Sector;"
            "reads isn't on a map yet"},
        {"PlanetThatItsOwnerHasLeftShowsNoOwner",
            "fast-fleets; close; go 100; wait 1; tell-map n,100:12,x,2005,Ann,9,0,0:0,; object Hela; reads Home of Ann;"
            "tell-map n,100:12,x,1,,0,0,0:0,; lacks Home of"},
        {"AllianceButtonAppearsOnceTheAllianceIsKnown",
            "fast-fleets; close; go 101; wait 1; tell-map aa,101:2034,0:0; object 101:2034; reads Oren Castell; lacks Alliance;"
            "tell-map aa,101:2034,13:FERN:Fern; reads Alliance"},
        {"AllianceButtonDisappearsWhenAlliancesAreDisabled",
            "fast-fleets; close; go 101; wait 1; object 101:2034; reads Alliance; tell i,1,alliances,0; lacks Alliance"},
        {"AnnouncedBattleSaysThatItHasNotBegun",
            "fast-fleets; close; go 101; wait 1; more-fleets 1; wait 1; show-object 101:50000 0.3; tell-map ba,101:50000,b9; wait 1; object 101:50000;"
            "reads about to begin; tell-map bj,101:50000,b9,x,0,0,0,0,1; lacks about to begin"},
        {"UnansweredMapIsReported",
            "fast-fleets; close; go 101; silence; map 102; wait 55; lacks does not answer; wait 8; reads does not answer"},
        {"OpenMenuShowsALateBookmark",
            "fast-fleets; close; go 101; object Ore field; wait 1; latency 3; tap Bookmark; wait 1; object Ore field; wait 6;"
            "reads Unmark; lacks Bookmark"},
        {"MenuOfAPlaceClosesWhenItLeavesTheScreen",
            "size 1280 800; fast-fleets; close; launch 60; go 101; wait 1; press 900 620; wait 1; tap Bookmark; wait 1; press 900 620;"
            "reads Unmark; wait 1; drag 1000 500 700 500; still Unmark; drag 1000 500 300 500; drag 1000 500 300 500;"
            "lacks Unmark"},
        {"FleetsCannotBeSentToBookmarksBeyondTheMap",
            "size 1280 800; fast-fleets; bridge 2; close; launch 60; go 100; wait 1; drag 300 560 900 560; drag 300 560 900 560;"
            "wait 1; press 200 400; wait 1; tap Bookmark; wait 1; press 200 395; reads Unmark; reads End of the map"},
        {"RenamedTagShowsItsNewNameBesideTheMap",
            "fast-fleets; close; go 101; object Scout; wait 1; tap Tag; wait 1; tap Bookmarks; wait 1; tap Tabs/Fleets; wait 1;"
            "tap BookmarkRow(Clone)/Edit; wait 1; write Prey; tap Save; wait 1; close; still ScoutPrey"},
        {"SecondSearchForAFleetReplacesTheFirst",
            "fast-fleets; bridge 6; close; tell t,9002,BookmarkTag; tell s,9002,obj,FLT_03; tell v,9002,end; tell t,9003,BookmarkTag;"
            "tell s,9003,obj,FLT_02; tell v,9003,end; go 700; wait 1; latency 5; tap Bookmarks; wait 0.3; tap Tabs/Fleets;"
            "wait 0.3; tap Convoy; wait 0.3; tap Bookmarks; wait 0.3; tap Tabs/Fleets; wait 0.3; tap Patrol; wait 16;"
            "lacks A lot of cargo; reads fly the same round"},
        {"TagOfAnUnknownFleetShowsNoOtherName",  // these fleets belonged to an event that is over
            "fast-fleets; close; go 101; tell t,9002,BookmarkTag; tell s,9002,obj,FLT_GONE; tell v,9002,end; wait 2; tap Bookmarks;"
            "wait 1; tap Tabs/Fleets; reads Marked fleets appear here; tell v,14,fpp,FLT_GONE,FLT_11,; lacks Deep field;"
            "tell v,14,gft,0; reads Deep field"},
        {"RemovingATagKeepsOthersOfTheSameFleet",
            "fast-fleets; close; go 101; object Scout; wait 1; tap Tag; wait 1; close; tell t,9002,BookmarkTag;"
            "tell s,9002,obj,FLT_01; tell s,9002,fleetTags,elite; tell v,9002,end; wait 1; tell v,9002,d; still Go"},
        {"FleetTaggedTwiceOnASlowServerHasOneTag",
            "fast-fleets; close; go 101; latency 4; object Scout; wait 1; tap Tag; wait 0.5; object Scout; wait 0.5; tap Tag;"
            "reads your last order yet; tap OK; wait 8; latency 0; tap Bookmarks; wait 1; tap Tabs/Fleets; wait 1;"
            "tap BookmarkRow(Clone)/Edit; wait 1; tap Remove; reads appear here"},
        {"TagOfAFleetCanBeRemovedInItsMenu",
            "fast-fleets; close; go 101; object Scout; wait 1; tap Tag; wait 1; object Scout; wait 1; lacks Mark; tap Unmark; wait 1;"
            "object Scout; reads Mark"},
        {"BookmarksButtonAlsoClosesTheList",
            "fast-fleets; close; go 101; tap Places/Bookmarks; reads appear here; tap Places/Bookmarks;"
            "lacks appear here"},
        {"FleetAtAMarketIsShownAsTrading",
            "fast-fleets; bridge 4; close; launch 60; go 101; wait 2; object Market; wait 1; tap Dock; wait 20;"
            "reads At a market"},
        {"FleetAtAMarketCanBeFoundFromTheSector",
            "fast-fleets; bridge 4; close; launch 60; go 101; wait 2; object Market; wait 1; tap Dock; wait 8; go 100; wait 1;"
            "tap 000000060; wait 1; tap View; on 101; go 100; wait 1; tap 000000060; wait 1; tap Call back; lacks At a market"},
        {"WreckNamesTheOwnerOfItsCargo",
            "fast-fleets; bridge 2; tell i,1,cargo_thief,1; close; go 101; wait 1; more-fleets 1; tell-map av,101:50000,0,5,5,0,1;"
            "tell-map k,101:50000,2005,14:FERN:Fern,0; wait 1; object 101:50000; reads Fern beat this fleet;"
            "reads and thieves may be attacked anywhere"},
        {"AttackOnAnAllyMustBeConfirmed",
            "fast-fleets; bridge 4; join-alliance 11; reload; wait 2; close; launch 60; go 101; object Tova Lind; wait 1; tap Attack;"
            "reads This player is on your side; key 13; lacks This player is on your side; object Tova Lind; reads Attack"},
        {"UnansweredScanOfABaseCanBeRepeated",
            "fast-fleets; close; go 101; unanswered iq; object Ilse Varga; wait 1; tap Scan; reads Scanning; wait 11;"
            "reads does not answer; lacks can't use the same button again; close; lacks Scanning; reads Scan their storage; unanswered; tap Scan; reads 240"},
        {"ProtectedPlayerConfirmsTwiceToAttackAnAlly",
            "fast-fleets; bridge 4; join-alliance 11; reload; wait 2; close; launch 60; go 101; tell i,3,protection,36000; object Tova Lind;"
            "wait 1; tap Attack; reads This player is on your side; tap Buttons/yes; reads You are protected; tap Buttons/no;"
            "object Tova Lind; reads Attack"},
        {"SectorWithoutFightsBetweenPlayersSaysSo",
            "fast-fleets; bridge 6; open 1200 30; go 1200; launch 60; wait 2; object Goran Petrik; reads can't attack other players"},
        {"OpenMenuOfABeatenFleetShowsAWreck",
            "fast-fleets; bridge 4; join-alliance 11; reload; wait 2; close; launch 60; go 101; wait 1; more-fleets 1; wait 1; show-object 101:50000 0.3;"
            "tell-map an,101:50000,Rooks,5,Ann,9,11:LAMP:Lamp Lighters,0,0; tell-map ac,101:50000,1002,50000,0,101,p;"
            "object 101:50000; wait 1; tap Attack; reads This player is on your side; tell-map av,101:50000,0,5,5,0,1;"
            "tap Buttons/yes; reads Too late; close; tell-map av,101:50000,1,5,5,0,1; object 101:50000; reads Attack;"
            "tell-map av,101:50000,0,5,5,0,1; reads Wreck; lacks Attack"},
        {"SharingTheCargoOfAWreckMustBeConfirmed",
            "fast-fleets; bridge 2; tell i,1,cargo_thief,1; close; go 101; wait 1; more-fleets 1; tell-map av,101:50000,0,5,5,0,1;"
            "tell-map k,101:50000,1001,0:0:0,0; wait 1; object 101:50000; tap Share; reads anyone can take it;"
            "tap Cancel;"
            "lacks Too late; object 101:50000; tap Share; tap Buttons/ok; reads Too late; close; object 101:50000; tap Share;"
            "tell-map r,101:50000; tap Buttons/ok; reads Too late"},
        {"SectorWithoutAKnownGateIsClosed",
            "fast-fleets; close; go 100; wait 1; tell esd,base,1300,100,false,SECTOR_700,true,enabled,New[SPACE]Place,,false,"
            "ACTIVITY_THEME_DEFAULT_BLANK,,,X; tap MapPlace; reads 2 of 7 sectors; reads Closed for now; lacks 0s left"},
        {"EmptySpaceCanBeChosenAfterSkippingALesson",
            "fast-fleets; close; go 101; wait 1; tell nsc,L7; tell crs,L7,1,t,1,disableEmptySpaceClick; wait 1; press 640 620;"
            "lacks Empty space; tell rasc,L7; wait 1; press 640 620; reads Empty space"},
        {"SkippingAStagedMapShowsTheRealOne",
            "fast-fleets; close; tell nsc,L7; tell crs,L7,1,test,1,loadLibrary,`meta;"
            "tell crs,L7,2,test,1,enableMetaConnections,`false; tell crs,L7,3,test,1,setGameMode,`planet; wait 3;"
            "tell rasc,L7; wait 3; object Scout; reads Attack"},
        {"MapReturnsAfterALessonHasStagedIt",
            "fast-fleets; close; go 101; tell nsc,L7; tell crs,L7,1,test,1,loadLibrary,`meta;"
            "tell crs,L7,2,test,1,connectMeta,`101,`Fleet; tell crs,L7,3,test,1,setPlanetSize,`4000,`4000,`0,`0;"
            "lacks Scout; tell rasc,L7; wait 3; object Scout; reads Attack"},
        {"AllKindsOfStarsAreShownWithTheirNames",
            "fast-fleets; close; go 100; tell s,Star02,type,Star02; tell s,Star02,tag,Star;"
            "tell s,SolarMiningStarTriple03,type,SolarMiningStarTriple03; tell s,SolarMiningStarTriple03,tag,Star; wait 1;"
            "tell-map t,100:900,Star02; tell-map p,100:900,3300,2500,88AAFF; tell-map t,100:901,SolarMiningStarTriple03;"
            "tell-map p,100:901,2900,1900,FF8800; wait 1; object 100:900; reads Star; reads Bookmark; object 100:901;"
            "reads Collapsing star; object Yellow star; reads Yellow star"},
        {"OtherPlanetsStayReachableAfterABaseHasMoved",
            "bridge 2; go 103; wait 1; press 300 600; wait 1; tap Add_Bookmark; wait 2; go 100; wait 1;"
            "tell mid,101,2000,2000,0,0,x; wait 1; tap Bookmarks; wait 1; tap Empty space; wait 3; lacks cannot be reached;"
            "on 103"},
    }),
    ServerLineCase::NameOf);

}  // namespace qd
