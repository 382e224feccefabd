#include "Tests/EndToEnd/OtherServer.h"

namespace qd {

INSTANTIATE_TEST_SUITE_P(Events, OtherServer,
    testing::ValuesIn<ServerLineCase>({
        {"TargetsKeepTheChosenSortOrder",
            "bridge 3; hunt 300; close; tap Thornback hunt; wait 1; tap Targets; wait 1; tap Sort/Open; wait 1; tap By name;"
            "key 27; reads Sorted: By name; close; tap Thornback hunt; wait 1; tap Targets; reads Sorted: By name"},
        {"RecipesKeepTheChosenSortOrder",
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tap Sort/Open; wait 1; tap By name; key 27; wait 1; close;"
            "tap Workshop; reads Sorted: By name"},
        {"OpenHuntShowsItsSectorOnceItsEncounterArrives",
            "bridge 3; hunt 300; wait 2; tell i,101,targetSector,0; tell s,101,linkBaseEncounter,RAID; tap Thornback hunt; wait 1;"
            "tap TargetsTab; lacks Show the sector; tell t,881,BaseEncounterEvent; tell s,881,catId,RAID; tell v,881,nrs,700,x;"
            "tell v,881,et,0,0,300,400,0,0; tell v,881,end; reads Show the sector"},
        {"TargetsOfAHuntAreFoundOutsideOfItsSector",
            "bridge 6; hunt 300; wait 2; close; tell s,104,targetList,FLT_08; tap Thornback hunt; wait 1; tap TargetsTab; wait 1;"
            "tap EventTarget(Clone)/Find; reads Orrin; reads Level 10; lacks No trace"},
        {"SleepingLeaderOfAHuntExplainsHowToWakeIt",
            "bridge 4; hunt 300; wait 2; close; tap Thornback hunt; wait 1; tap TargetsTab; wait 1; tap EventTarget(Clone)/Find;"
            "reads No trace of Nest mother; tap OK; reads wake the nest"},
        {"SearchForAPartFindsABeatableFleet",  // a fleet in the sector Mirror has the part, too, but is too strong
            "mission MIS_NAV_TEC_13; armada; reload; wait 2; close; tap Workshop; wait 1; tap MaterialsTab; wait 1; tap Warden's heart;"
            "wait 1; tap Find fleets; reads Gate watch"},
        {"SearchForAPartUsesTheSectorOfItsHunt",
            "mission MIS_NAV_TEC_13; hunt 300; wait 2; close; tell v,14,ppd,SECTOR_800; tell v,14,ppd,SECTOR_900;"
            "tell s,COR_GUARD,fleetShowType,; tap Workshop; wait 1; tap MaterialsTab; wait 1; tap Warden's heart; wait 1; tap Find fleets; reads Attack; lacks No trace"},
        {"OpenHuntFindsTargetsOnceItsEncounterArrives",
            "bridge 6; hunt 300; wait 2; close; tell i,104,targetSector,0; tell s,104,linkBaseEncounter,RAID; tap Thornback hunt;"
            "wait 1; tap TargetsTab; tell t,881,BaseEncounterEvent; tell s,881,catId,RAID; tell v,881,nrs,800;"
            "tell v,881,et,0,0,300,400,0,0; tell v,881,end; wait 1; tap EventTarget(Clone)/Find; reads Thorn Nest; reads Attack"},
        {"WarLeadsToItsOwnSector",
            "bridge 3; war 1800 200; wait 2; tell v,101,nrs,100; tap Ten per cent; tap To the war; reads Kessar Reach"},
        {"RunningWarStaysOnTheChartWhenAnotherEnds",
            "bridge 3; war 1800 200; wait 2; close; tell v,101,nrs,700; tell t,90,ALLIANCE_WAR_DEFAULT;"
            "tell v,90,et,0,0,900,9000,0,0; tell v,90,end; wait 1; tell v,90,d; go 100; tap Chart; wait 1; tap Orrin;"
            "reads Your war is fought here"},
        // another war isn't announced yet, and a third one begins later
        {"MapsAndTheChartShowOnlyTheRunningWar",
            "fast-fleets; bridge 3; join-alliance 11; close; unanswered c; tell t,90,ALLIANCE_WAR_DEFAULT; tell i,90,allianceShards,5555;"
            "tell v,90,nrs,700; tell v,90,et,900,0,1800,2000,600,0; tell v,90,end; tell t,91,ALLIANCE_WAR_DEFAULT;"
            "tell i,91,allianceShards,7777; tell v,91,nrs,700; tell v,91,et,0,0,1800,2000,0,0; tell v,91,end;"
            "tell t,92,CIVIL_WAR_DEFAULT; tell v,92,et,900,0,1800,2000,0,0; tell v,92,end; go 700; reads 7,777; lacks 5,555;"
            "tap Chart; wait 1; tap Orrin; reads Your war is fought here: 7,777; tell v,91,et,0,0,0,2000,0,0;"
            "lacks Your war is fought here"},
        {"WarWithinAnEncounterLeadsToItsSector",
            "bridge 3; war 1800 200; wait 2; tell s,101,linkBaseEncounter,RAID; tell t,881,BaseEncounterEvent; tell s,881,catId,RAID;"
            "tell v,881,nrs,100; tell v,881,et,0,0,300,400,0,0; tell v,881,end; tap Ten per cent; tap To the war; reads Kessar Reach"},
        {"WarDialogSwitchesToCountingIntel",
            "bridge 3; war 1800 200; wait 2; tell s,101,allianceName,; tell s,101,enemyName,; tap Ten per cent;"
            "wait 1; tell i,101,allianceIntel,777; tell s,101,alliLeaderboardPoints,intel; reads 777;"
            "still Lamp Lighters; lacks Toll Office"},
        {"WarCanHideItsRankingUntilTheEnd",
            "bridge 3; war 1800 200; wait 2; tell i,101,lbEarlyView,0; tap Ten per cent; reads The ranking appears once;"
            "lacks Corvin Hale"},
        {"TierOfAWarWithoutItsPriceIsShownAsLocked",
            "bridge 3; war 1800 200; wait 2; tap Ten per cent; reads At 1,150; tell i,101,tiers.4.cost,0; tell i,101,points,190;"
            "reads Not open yet"},
        {"WarWithoutAllianceIdShowsItsRanking",
            "bridge 3; war 1800 200; wait 2; tell s,101,alliId,; tap Ten per cent; tap Alliances; reads Prize for place"},
        {"WarCanCountOnlyAlliances",
            "bridge 3; war 1800 200; wait 2; tell i,101,p.active,0; tap Ten per cent; reads First prizes;"
            "lacks Players\nAlliances; lacks Corvin Hale"},
        {"TiersOfAWarSentEarlyAreShown",
            "bridge 3; war 1800 200; wait 2; tell v,101,tds; unanswered c; tap Ten per cent; reads First prizes"},
        {"ChosenTierOfAWarStaysChosenWhenPrizesArrive",
            "bridge 3; war 1800 200; wait 2; tell v,101,et,0,0,0,900,0,0; tell v,101,tds; wait 1; latency 2; tap Ten per cent;"
            "wait 0.6; tap Third prizes; reads Price: 40 points; wait 5; reads Price: 40 points"},
        {"WarBlocksLeavingAndJoiningAlliances",
            "bridge 3; level 5; close; tell t,900,ALLIANCE_WAR_DEFAULT; tell v,900,et,0,0,600,900,0,0; tell v,900,lat,0; wait 1;"
            "alliance join; wait 1; tap Loud Engines; still You can't do this until the war is over; tell v,900,et,0,0,0,900,0,0;"
            "lacks You can't do this until the war is over"},
        {"FinishedWarDoesNotBlockJoiningAnAlliance",
            "bridge 3; level 5; close; unanswered c; tell t,900,ALLIANCE_WAR_DEFAULT; tell v,900,et,0,0,0,900,0,0;"
            "tell v,900,lat,-60; wait 1; alliance join; wait 1; tap Loud Engines; lacks You can't do this until the war is over;"
            "tap Info/Foot/Answers/Enter; reads Overview"},
        {"WarForMembersLeadsToTheListOfAlliances",
            "bridge 3; war 7200 0; wait 2; tell v,101,nrs,700; leave-alliance; wait 2; reads Join an alliance first;"
            "tap Ten per cent; reads Toll Office; lacks Lamp Lighters; "
            "tap Join an alliance; reads Quiet Garden; close; tell s,16,allianceId,11; lacks Join an alliance"},
        {"WarShowsItsOwnHelpText",
            "bridge 3; war 1800 200; wait 2; tell s,101,infoPopupTheme,EVT_POP_RIOT_01; tap Ten per cent; wait 1; tap Info;"
            "reads Raid convoys"},
        {"VictoryNoticeSaysWhyItGivesNoWarPoints",
            "bridge 3; war 1800 200; wait 2; fight FLT_02; battle; win; tell v,101,iwp,501,5;"
            "reads Battles: no more points"},
        {"PointsOfTwoWarsAreShownSeparately",
            "bridge 3; event-day 3; event feud 300; war 1800 200; close; fight FLT_02; battle; wait 3; tell v,101,cwp,501,5; win;"
            "reads +5 points: Ten per cent; reads No points: Nobody's Sunday"},
        {"PlayerWithoutAllianceSeesAllTiersLocked",
            "bridge 3; war 1800 200; wait 2; reads A prize for you; leave-alliance; lacks A prize for you; tap Ten per cent; wait 1;"
            "tap First prizes; still For members;"
            "lacks Take for 10; lacks Battles that can still earn points today"},
        {"ChangingTheAllianceDuringAWarSaysThatPointsEnd",
            "bridge 3; war 1800 200; wait 2; tap Ten per cent; reads Battles that can still earn points today; leave-alliance; join-alliance 14;"
            "reads You earn no more points, because you left; lacks Battles that can still earn points today; lacks To the war"},
        {"NoticeOfNewWarPrizesLeadsToTheirTier",
            "bridge 3; event-day 3; war 1800 200; wait 2; tell vp,5,1,|,-1,awpt,2; tap Tier 2; reads First prizes"},
        {"OutpostAttackOfAnEarlierSessionIsNotAnnounced",
            "bridge 3; close; tell-player vp,5,1,|,-1,awoa,OUT1,100,2900,1700; reads Outpost under attack; reload; wait 4;"
            "lacks Outpost under attack"},
        {"RunningOutpostAttackIsAnnouncedAfterAReload",  // the attack began five minutes ago
            "bridge 3; close; tell-player vp,1798267200000,1,|,-1,awoa,OUT1,100,2900,1700; reads Outpost under attack; reload;"
            "wait 4; still Outpost under attack"},
        {"OutpostAttackThatWasVisitedIsNoLongerAnnounced",
            "fast-fleets; bridge 3; join-alliance 11; war 1800 200; wait 2; close; tell vp,5,1,|,-1,awoa,OUT1,100,2900,1700;"
            "tell v,101,oua,900,100,2900,1700,OUTP,3,OUTP; wait 1; tap Show me; reads Kessar Reach; lacks Outpost under attack"},
        {"ShowingAnAttackedOutpostClosesOpenDialogs",
            "fast-fleets; bridge 3; join-alliance 11; war 1800 200; wait 2; close; go 100; tap MoreCoins; reads Time tokens;"
            "tell v,101,oua,900,100,2900,1700,OUTP,3,OUTP; wait 1; tap Show me; wait 1; lacks Time tokens"},
        {"VisitingOneAttackedOutpostKeepsTheOtherAnnounced",
            "fast-fleets; bridge 3; join-alliance 11; war 1800 200; wait 2; close; tell vp,5,1,|,-1,awoa,OUT2,100,1900,1700;"
            "tell v,101,oua,900,100,2900,1700,OUTP,3,OUTP; wait 1; tap Show me; reads Kessar Reach; still Outpost under attack"},
        {"TwoAttackedOutpostsAreAskedAboutOneByOne",
            "fast-fleets; bridge 3; join-alliance 11; war 1800 200; wait 2; close; tell v,101,oua,900,100,2900,1700,OUTP,3,OUTP;"
            "tell v,101,oua,901,100,1900,1700,OUTP,3,OUTP; wait 1; tap Ignore; wait 1; tap Ignore; lacks Ignore"},
        {"QuestionAboutAnOutpostClosesWithTheWar",
            "fast-fleets; bridge 3; join-alliance 11; war 15 200; wait 2; close; tell v,101,oua,900,100,2900,1700,OUTP,3,OUTP; wait 1;"
            "reads Ignore; wait 15; lacks Ignore"},
        {"NoticeOfAnOutpostAttackEndsWithTheWar",
            "bridge 3; join-alliance 11; war 8 200; wait 1; close; tell vp,5,1,|,-1,awoa,OUT1,100,2900,1700;"
            "reads Outpost under attack; wait 8; lacks Outpost under attack"},
        {"NoticeOfNewWarPrizesEndsWhenTheyAreSeen",
            "bridge 3; event-day 3; war 1800 200; wait 2; close; tell vp,5,1,|,-1,awpt,2; tell vp,6,1,|,-1,awpt,3; reads PRIZES UNLOCKED;"
            "tap Ten per cent; wait 2; close; lacks PRIZES UNLOCKED; tell vp,7,1,|,-1,awpt,4; reads Tier 4; tell v,101,d; lacks Tier 4"},
        {"ExpiredTimeTokenIsNotAnnouncedAgainAfterAReload",
            "close; tell-player vp,1798267200000,1,|,-1,ttx,TimeTokenHour; reads Time token expired; reload; wait 1; lacks Time token expired"},
        {"CoinsReceivedWhileAwayAreAnnounced",
            "close; wait 1; tell-player vp,9999999999999,1,src_COIN_OFFER_1,|,-1,pc,500; reload; close; still PACK CLAIMED"},
        {"EnemyPatrolIsAnnouncedOnce",
            "close; tell cgf,irsec_end_time:1798271000; wait 2; tap IR-SEC; lacks Enemy patrol of IR-SEC; go 101;"
            "wait 2; lacks Enemy patrol of IR-SEC; tell cgf,irsec_end_time:1798275000; reads Enemy patrol of IR-SEC"},
        {"NoticeOfATierLeadsToTheRunningWar",
            "bridge 3; event-day 3; war 1800 200; wait 2; tell t,90,ALLIANCE_WAR_DEFAULT; tell s,90,enemyName,Paper Kites;"
            "tell v,90,et,0,0,900,9000,0,0; tell v,90,end; wait 1; tell vp,5,1,|,-1,awpt,2; tap Tier 2; reads Paper Kites"},
        {"NoticeOfCargoLeadsToItsFleet",
            "bridge 3; reload; wait 2; close; tell vp,1893456000000,1,|,62,frc,Ore,240; tap is home; reads Repair"},
        {"BlueprintPrizeWithoutALimitCanBeTaken",
            "bridge 3; war 1800 200; wait 2; tell s,101,tiers.1.prizes.0.type,BLU_FRM_WEDGE; tell v,101,tds; tap Ten per cent;"
            "wait 2; tap First prizes; still Wedge blueprint; lacks You can't own more of this"},
        {"PrizeCannotBeTakenBeyondTheLimitOfItsItem",  // the prize is three plates
            "bridge 3; war 1800 200; wait 2; tell i,PAR_PLATE,softCap,2; tap Ten per cent; wait 2; tap Take for 5;"
            "reads 1 left; lacks How many do you want?; reads You can't own more of this"},
        {"UsedItemsCountTowardsALifetimeLimit",
            "bridge 3; war 1800 200; wait 2; tell i,PAR_PLATE,lifeTimeCap,5; tell t,991,PAR_PLATE; tell i,991,lifeTimeCount,4;"
            "tell i,991,count,0; tap Ten per cent; wait 2; tap Take for 5; reads The rest would be lost"},
        {"ShipOfATierCanBeInspectedBeforeItIsTaken",
            "bridge 3; war 1800 200; wait 2; tell s,101,tiers.1.prizes.0.type,HUL_REB_CRU_MET_01; tell v,101,tds;"
            "tap Ten per cent; wait 2; tap WarPrize(Clone)/Picture; reads Repair time"},
        {"ShipOfAnEventCanBeInspectedBeforeItIsTaken",
            "bridge 3; hunt 600; wait 2; tell s,101,prizeData.1.instanceType,>!/objects.HUL_REB_CRU_MET_01;"
            "tell v,101,lpe,1;;3; tell v,101,lp; tap Thornback hunt; wait 2; tap Ready/ReadyPicture; reads Repair time"},
        {"ShipOfAnEventIsShownWithItsGuns",
            "bridge 3; hunt 600; wait 2; tell s,101,prizeData.1.instanceType,>!/objects.HUL_REB_LBR_MET_01;"
            "tell s,101,prizes.1.hullComponents.0,LB_01:WEA_REB_HUL_SPE_01_01; tell i,101,prizes.1.hullComponents.count,1;"
            "tell i,101,prizes.1.shipStats.dps,7777; tell v,101,lpe,1; tell v,101,lp; tap Thornback hunt; wait 2;"
            "tap Ready/ReadyPicture; reads 7,777"},
        {"ShipOfATierIsShownWithItsGuns",
            "bridge 3; war 1800 200; wait 2; tell s,101,tiers.1.prizes.0.type,HUL_REB_LBR_MET_01;"
            "tell s,101,tiers.1.prizes.0.hullComponents.0,LB_01:WEA_REB_HUL_SPE_01_01;"
            "tell i,101,tiers.1.prizes.0.shipStats.dps,7777; tell v,101,tds; tap Ten per cent; wait 2;"
            "tap WarPrize(Clone)/Picture; reads 7,777"},
        {"DismissedNoticeOfAnEventReturnsWithNewPoints",
            "bridge 3; close; tell t,880,EVT_THORNBACK; tell s,880,eventNotifType,closable; tell i,880,hideNotification,0;"
            "tell v,880,et,0,0,600,900,0,0; tell v,880,end; reads Hunt points; wait 2; drag 200 130 20 130; lacks Hunt points;"
            "tell i,880,points,0; wait 1; lacks Hunt points; tell i,880,points,60; reads Hunt points: 60"},
        {"AllianceWarCanCountSectors",
            "bridge 3; war 1800 200; wait 2; unanswered c; tell i,101,s.active,1; tell i,101,s.1.order,1; tell i,101,s.1.claimable,1;"
            "tell i,101,s.1.prize.0.quantity,3; tell s,101,s.1.prize.0.type,>!/objects.PAR_PLATE; tap Ten per cent; wait 1;"
            "tell v,101,lp,s,1; tap SectorsTab; wait 1; tap Sectors/All; reads 3 × Hardened plate"},
        {"HuntShowsWhenItBegins",
            "bridge 3; close; unanswered c; tell t,880,EVT_THORNBACK; tell s,880,eventNotifType,persistent;"
            "tell i,880,canOpenStoreEarly,1; tell i,880,hideNotification,0; tell v,880,et,300,0,7200,9000,0,0; tell v,880,end;"
            "reads Begins in 4m; tap Thornback hunt; lacks Begins in 4m; reads 4m; lacks 1h 59m"},
        {"RankingPrizesOfAWarAppearOnceTheyArrive",
            "bridge 3; war 1800 200; wait 2; unanswered c; tap Ten per cent; wait 1; lacks All prizes"},
        {"RankingPrizesOfAWarBeginWithThePlayersOwn",  // prizes without a position in the list come first
            "bridge 3; event-day 3; event feud 60; reload; wait 2; close; unanswered c; tell s,101,p.4.prize.0.type,>!/objects.PAR_CHIP;"
            "tell s,101,p.5.prize.0.type,>!/objects.PAR_CHIP; tell s,101,p.6.prize.0.type,>!/objects.PAR_CHIP;"
            "tell s,101,p.7.prize.0.type,>!/objects.PAR_CHIP; tell s,101,p.8.prize.0.type,>!/objects.PAR_CHIP;"
            "tell s,101,p.9.prize.0.type,>!/objects.PAR_CHIP; tell s,101,p.10.prize.0.type,>!/objects.PAR_CHIP;"
            "tell i,101,p.3.claimable,1; tell v,101,lp,p,1;;2;;3;;4;;5;;6;;7;;8;;9;;10; tap Nobody; reads From place 11 on"},
        {"PlacesOfAWarSentBeforeTheirPrizesAreCompleted",
            "bridge 3; event-day 3; event feud 60; reload; wait 2; close; unanswered c; tap Nobody; tell v,101,lp,p,21; wait 1;"
            "tell i,101,p.21.claimable,1; tell s,101,p.21.prize.0.type,>!/objects.PAR_CHIP;"
            "tell i,101,p.21.prize.0.quantity,7; reads 7 × Control chip"},
        {"RankingOfAWarThatIsClosedGivesWayToAnother",
            "name Ottilie; bridge 3; war 1800 200; wait 2; tap Ten per cent; wait 1; tap AlliancesTab; wait 1; lacks Ottilie;"
            "tell i,101,a.active,0; reads Ottilie"},
        {"RankingOfACivilWarThatIsClosedGivesWayToAnother",
            "bridge 3; event-day 3; event feud 60; reload; wait 2; close; tap Nobody; reads One hour; tell i,101,s.active,1;"
            "tell i,101,a.active,0; reads Sectors; lacks One hour"},
        {"ManyPrizesOfATierCanBeScrolled",
            "bridge 3; war 1800 200; wait 2; tell s,101,tiers.1.prizes.2.type,PAR_CHIP; tell s,101,tiers.1.prizes.3.type,PAR_CHIP;"
            "tell s,101,tiers.1.prizes.4.type,PAR_PLATE; tell i,101,tiers.1.prizes.4.cost,17; tell i,101,tiers.1.prizes.4.order,9;"
            "tell i,101,tiers.1.prizes.4.maxClaim,3; tell i,101,tiers.1.prizes.4.claimable,1; tell v,101,tds; tap Ten per cent; wait 2; wheel 300 560 -9; wait 1;"
            "tap Take for 17; reads Claim"},
        {"ManyPrizesOfAnEventCanBeFiltered",
            "bridge 3; hunt 300; wait 2; tap Thornback hunt; wait 2;"
            "tell v,101,lpe,1;;2;;3;;4;;5;;6;;1;;2;;3;;4;;5;;6;;1; tell v,101,lp; wait 1; tap PrizeSort/Open; reads Sort and filter"},
        {"CivilWarCanHaveThreeRankings",
            "bridge 3; event-day 3; event feud 60; reload; wait 2; close; tell i,101,s.active,1; tell i,101,s.1.order,1;"
            "tell i,101,s.1.prize.0.quantity,3; tell s,101,s.1.prize.0.type,>!/objects.PAR_PLATE;"
            "tap Nobody's Sunday; wait 1; tell v,101,lp,s,1; tap OK; tap Sectors; reads 3 × Hardened plate"},
        {"CivilWarCanCountSectorsWithoutAlliances",
            "bridge 3; event-day 3; event feud 60; reload; wait 2; close; tell i,101,a.active,0; tell i,101,s.active,1;"
            "tell i,101,s.1.order,1; tell i,101,s.1.prize.0.quantity,3000; tell s,101,s.1.prize.0.type,>!/objects.PAR_PLATE;"
            "tap Nobody's Sunday; wait 1; tell v,101,lp,s,1; tap OK; reads 3,000 × Hardened plate"},
        {"FinishedHuntShowsNoTargets",
            "bridge 3; hunt 300; wait 2; tap Thornback hunt; wait 2; tap Targets; reads +60 points; tell v,101,et,0,0,0,900,0,0;"
            "lacks +60 points; lacks Targets; reads is over"},
        {"UnclaimedPrizesOfAFinishedHuntCanStillBeReached",
            "bridge 3; close; tell t,880,EVT_THORNBACK; tell i,880,points,900; tell s,880,eventNotifType,persistent;"
            "tell i,880,prizeData.1.order,1; tell i,880,prizeData.1.cost,500; tell i,880,prizeData.1.maxClaim,1;"
            "tell s,880,prizeData.1.instanceType,>!/objects.BOX_MISS_01; tell i,880,hideInSad,0; tell i,880,hideNotification,0;"
            "tell v,880,et,0,0,2,900,0,0; tell v,880,end; wait 4; reads Thornback hunt; lacks is over; unanswered c; tap News/Activities; wait 1;"
            "lacks Claim your prizes; tap Thornback hunt; tell v,880,lpe,1; tell v,880,lp; reads Claim your prizes; tap Claim"},
        {"HuntWaitsForItsPrizesBeforeSayingThatAllAreWon",
            "bridge 3; close; unanswered c; tell t,880,EVT_THORNBACK; tell i,880,points,900; tell s,880,eventNotifType,persistent;"
            "tell i,880,prizeData.1.order,1; tell i,880,prizeData.1.cost,500; tell s,880,prizeData.1.instanceType,>!/objects.BOX_MISS_01;"
            "tell i,880,hideNotification,0; tell v,880,et,0,0,600,900,0,0; tell v,880,end; tap Thornback hunt; reads Hunt points;"
            "lacks won every prize; tell v,880,lpe,1; tell v,880,lp; reads won every prize"},
        {"FinishedHuntWithoutPrizesAsksForNothing",
            "bridge 3; hunt-ended 950; wait 2; tap Thornback hunt; reads Claim your prizes; tap Claim;"
            "reads Exchange your points;"
            "lacks Claim your prizes; wait 1; tap Exchange points; wait 1; tap yes; lacks Exchange your points;"
            "still is over"},
        {"PrizesJustTakenAreNotAnnouncedExceptBoxes",
            "bridge 3; hunt-ended 1600; wait 2; tap Thornback hunt; wait 1; tap Claim; wait 2; tap Claim; wait 2; close; wait 2;"
            "tap Open later; still Event prize; lacks One hour"},
        {"FinishedAllianceWarStaysInTheListOfEvents",
            "bridge 3; close; unanswered c; tell t,890,ALLIANCE_WAR_DEFAULT; tell s,890,eventNotifType,persistent;"
            "tell i,890,hideInSad,0; tell v,890,et,0,0,2,900,0,0; tell v,890,end; wait 4; reads is over;"
            "tap News/Activities; wait 1; tap Alliance war; reads left to claim prizes"},
        {"FinishedCivilWarStaysInTheListOfEvents",
            "bridge 3; close; unanswered c; tell t,891,CIVIL_WAR_DEFAULT; tell s,891,eventNotifType,persistent;"
            "tell i,891,hideInSad,0; tell i,891,p.active,1; tell v,891,et,0,0,2,900,0,0; tell v,891,end; wait 4;"
            "reads is over; tap News/Activities; wait 1; tap Civil war; reads left to claim prizes"},
        {"AlliancePrizeOfAFeudIsKeptAfterLeavingTheAlliance",
            "fast-fleets; bridge 3; event-day 3; join-alliance 11; event feud 1; reload; wait 2; close; fight BASE_2; battle; win; wait 4; close; leave-alliance;"
            "go -1; wait 70; close; wait 2; tap Nobody's Sunday; lacks everybody fights everybody; wait 2;"
            "tap Alliances/Take"},
        {"HuntFindsTargetsInASectorOpenedByTheNewBridge",
            "bridge 3; hunt 300; wait 2; tap Thornback hunt; wait 2; tap Targets; wait 1; tap EventTarget(Clone)/Find; reads Kessar Reach;"
            "wait 2; reads Attack; lacks No trace"},
        {"TargetIsFoundWhileItsMapIsStillLoading",
            "bridge 3; hunt 300; wait 2; tap Thornback hunt; wait 2; tap Targets; wait 1; tap EventTarget(Clone)/Find; reads Attack;"
            "size 1280 800; go -1; wait 1; latency 2; tap Sector/Button; wait 0.3; press 1220 407; reads Attack; lacks No trace"},
        {"EventLeadsToItsOnlySector",
            "bridge 3; hunt 300; wait 2; tell i,101,targetSector,100; tap Thornback hunt; wait 2; tap Targets; wait 1;"
            "tap Show the sector; lacks Show the sector"},
        {"AnnouncedCampaignHasANotice",
            "bridge 4; event-day 11; wait 3; close; wait 1; close; still Three dark bases; still Begins in"},
        {"EventWithoutNoticeHasNoneBeforeItBegins",
            "bridge 3; event-day 3; close; unanswered c; tell t,950,CIVIL_WAR_DEFAULT; tell s,950,eventNotifType,persistent;"
            "tell i,950,hideNotification,1; tell v,950,et,600,0,900,999,0,0; tell v,950,end; wait 1; lacks Civil war"},
        {"BasesOfACampaignWithoutDataHaveNamesAndPictures",
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; unanswered c; tell t,9300,TLCEvent;"
            "tell i,9300,runthroughs.0.targetsCount,2; tell i,9300,runthroughs.1.targetsCount,2;"
            "tell i,9300,runthroughIndex,1; tell i,9300,eligibility,2; tell v,9300,et,0,0,600,900,0,0; tell v,9300,end;"
            "wait 1; tap Three dark bases; wait 2; key 27; wait 1; press 560 450; reads Harbour; reads Sybil's second base; reads #2"},
        {"EnemiesOfACampaignSentInAnyOrderHaveNames",
            "bridge 6; close; unanswered c; tell t,9300,TLCEvent; tell i,9300,runthroughs.0.targetsCount,2;"
            "tell s,9300,runthroughs.0.targets.1.type,>!/objects.FLT_03; tell s,9300,runthroughs.0.targets.0.type,>!/objects.FLT_02;"
            "tell i,9300,runthroughIndex,0; tell i,9300,eligibility,2; tell s,9300,eventNotifType,persistent;"
            "tell v,9300,et,0,0,600,900,0,0; tell v,9300,end; tap Three dark bases; reads Convoy; reads Patrol; lacks #2"},
        {"BackKeyReturnsFromASectorsEventToTheChart",
            "fast-fleets; bridge 6; close; go 100; tell t,880,EVT_THORNBACK; tell i,880,sectorSlot,7; tell i,880,hideInSad,0;"
            "tell v,880,et,0,0,900,1800,0,0; tell v,880,end; wait 1; tap Chart; wait 1; tap Orrin; wait 1; tap Events;"
            "reads Hunt points; wait 1; key 27; wait 1; key 27; reads Events"},
        {"DiscountsOfASectorCanBeReadOnTheChart",
            "fast-fleets; bridge 6; close; go 100; tell v,14,ppa,y; tell s,14,act.y.rawTheme,ACTIVITY_SECTOR_800;"
            "tell s,14,act.y.sectorSlot,7; tell v,14,ppt,y,FLT_02; tell s,14,act.y.mods.0.cat,build;"
            "tell s,14,act.y.mods.0.currency,time; tell f,14,act.y.mods.0.multiplier,0.5; tell i,14,act.y.modCount,1;"
            "tell v,14,tm,y,0,3000,0,0; tell v,14,end,y; wait 1; tap Chart; wait 1; tap Orrin; wait 1; tap Events; wait 1;"
            "tap Discounts; reads Construction time: -50%"},
        {"DiscountsWithAWrongCountCanBeRead",
            "fast-fleets; bridge 6; close; go 100; tell v,14,ppa,y; tell s,14,act.y.rawTheme,ACTIVITY_SECTOR_800;"
            "tell s,14,act.y.sectorSlot,7; tell v,14,ppt,y,FLT_02; tell s,14,act.y.mods.0.cat,build;"
            "tell s,14,act.y.mods.0.currency,time; tell f,14,act.y.mods.0.multiplier,0.5; tell i,14,act.y.modCount,2000000000;"
            "tell v,14,tm,y,0,3000,0,0; tell v,14,end,y; wait 1; tap Chart; wait 1; tap Orrin; wait 1; tap Events; wait 1;"
            "tap Discounts; reads Construction time: -50%"},
        {"CloseButtonOfACampaignReturnsToAllCampaigns",
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; unanswered c; tell t,9300,TLCEvent;"
            "tell i,9300,runthroughs.0.targetsCount,2; tell i,9300,runthroughIndex,0; tell i,9300,eligibility,2;"
            "tell v,9300,et,0,0,600,900,0,0; tell v,9300,end; wait 1; tap Three dark bases; reads Launch fleet; wait 1;"
            "tap Campaigns(Clone)/BackButton; lacks Launch fleet; wait 1; tap CampaignCard(Clone); reads Launch fleet"},
        {"ListOfCampaignEnemiesScrollsToTheNextOne",
            "bridge 6; close; unanswered c; tell t,9300,TLCEvent; tell i,9300,runthroughs.0.targetsCount,14;"
            "tell i,9300,runthroughIndex,0; tell i,9300,eligibility,2; tell s,9300,eventNotifType,persistent;"
            "tell v,9300,et,0,0,600,900,0,0; tell v,9300,end; tell t,9301,TLCRunthrough; tell i,9301,isRunning,1;"
            "tell i,9301,targetIndex,12; tell s,9300,tlcRunthrough,>!/instances.base.9301; tap Three dark bases; reads #13"},
        {"GivingUpARunThatHasEndedSaysSo",
            "bridge 6; close; unanswered c; tell t,9300,TLCEvent; tell i,9300,runthroughs.0.targetsCount,2;"
            "tell i,9300,runthroughIndex,0; tell i,9300,eligibility,2; tell s,9300,eventNotifType,persistent;"
            "tell v,9300,et,0,0,600,900,0,0; tell v,9300,end; tell t,9301,TLCRunthrough; tell i,9301,isRunning,1;"
            "tell i,9301,remainingTime,900; tell s,9300,tlcRunthrough,>!/instances.base.9301; tap Three dark bases; wait 1;"
            "tap Give up; wait 1; tell i,9301,isRunning,0; wait 1; tap Buttons/yes; reads Not there any more"},
        {"EndOfTheTimeForARunIsReported",
            "bridge 6; close; unanswered c; tell t,9300,TLCEvent; tell i,9300,runthroughs.0.targetsCount,2;"
            "tell i,9300,runthroughIndex,0; tell i,9300,eligibility,2; tell s,9300,eventNotifType,persistent;"
            "tell v,9300,et,0,0,600,900,0,0; tell v,9300,end; tell t,9301,TLCRunthrough; tell i,9301,isRunning,1;"
            "tell i,9301,remainingTime,4; tell s,9300,tlcRunthrough,>!/instances.base.9301; reads Run ends in;"
            "wait 4; tell i,9301,isRunning,0; reads Time's up; tap OK; lacks Run ends in"},
        {"OpeningAnotherCampaignSendsNoFleetThere",
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; unanswered c; tell t,9300,TLCEvent;"
            "tell i,9300,runthroughs.0.targetsCount,2; tell i,9300,eligibility,2; tell v,9300,et,0,0,600,900,0,0;"
            "tell v,9300,end; tell t,9301,TLCRunthrough; tell i,9301,isRunning,1; tell i,9301,remainingTime,900;"
            "tell s,9300,tlcRunthrough,>!/instances.base.9301; wait 1; tap Three dark bases; tap Launch fleet; wait 1;"
            "key 27; wait 1; tap CampaignCard(Clone); wait 1; reads Launch fleet"},
        {"FleetIsSentThoughTheCampaignDialogCloses",
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; tap Three dark bases; wait 2; latency 3; tap Launch fleet;"
            "wait 1; key 27; wait 4; latency 0; battle"},
        {"CampaignBattleDoesNotInterruptWritingAMessage",
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; tap Three dark bases; wait 2; latency 3; tap Launch fleet;"
            "wait 1; key 27; wait 1; people messages; wait 1; write Dear Pell; wait 10; reads Dear Pell; lacks Retreat;"
            "reads Join battle; tap Ignore; still Dear Pell; close; wait 1; tap Fleet in battle; battle"},
        {"LateCampaignBattleDoesNotInterruptWritingAMessage",
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; tap Three dark bases; wait 2; latency 14; tap Launch fleet;"
            "wait 1; key 27; wait 1; people messages; wait 1; write Dear Pell; reads No answer yet; wait 12; lacks Retreat;"
            "reads Dear Pell; reads Join battle"},
        {"CampaignOpenedFromTheListOfEventsLeadsToItsBattle",
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; tap News/Activities; wait 1; tap Three dark bases; wait 2;"
            "latency 1; tap Launch fleet; battle"},
        {"CampaignBattleDoesNotInterruptAnotherBattle",
            "fast-fleets; bridge 6; fight FLT_07; battle; tell t,9301,TLCRunthrough; tell i,9301,isRunning,1; tell i,9301,remainingTime,900;"
            "tell s,9301,battleAddress,77; tell v,9301,ticc,77; wait 3; still Retreat; leave; reads This battle has ended already"},
        {"VictoryIsShownThoughACampaignBattleEndsMeanwhile",
            "fast-fleets; bridge 6; close; fight FLT_02; battle; wait 3; tell t,9301,TLCRunthrough; tell s,9301,battleAddress,77|x;"
            "tell s,9301,battleAddress,; tell v,9301,tlcdr; win; reads Victory; reads Report"},
        {"CampaignBattleShowsTheNameOfTheFleet",
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; tap Three dark bases; wait 2; tap Launch fleet; battle;"
            "still Vanguard"},
        {"UnansweredNextFightOfACampaignIsReported",
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; tap Three dark bases; wait 2; tap Launch fleet; battle; win;"
            "wait 4; unanswered c; tap Fight on; wait 1; reads On its way; wait 9; reads No answer yet; tap OK; lacks On its way"},
        {"UnansweredEndOfARunIsReported",
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; tap Three dark bases; wait 2; tap Launch fleet; battle; leave;"
            "wait 1; tap Three dark bases; wait 2; unanswered c; tap GiveUp; wait 1; tap yes; wait 10; reads No answer yet"},
        {"CampaignWithoutThemesHasANameAndReportsVictories",
            "bridge 6; unanswered c; tell t,9300,TLCEvent; tell i,9300,runthroughs.0.targetsCount,2; tell i,9300,runthroughIndex,0;"
            "tell i,9300,eligibility,2; tell s,9300,eventNotifType,persistent; tell v,9300,et,0,0,600,900,0,0;"
            "tell v,9300,end; reads Three dark bases; close; tell t,9301,TLCRunthrough; tell i,9301,isRunning,1;"
            "tell s,9301,tlcEvent,>!/instances.base.9300; tell i,9301,previousTargetIndex,0;"
            "tell i,9301,targetIndex,1; tell v,9301,tlcdr; reads Enemy beaten"},
        {"LastVictoryOfACampaignAnnouncesItsEnd",
            "bridge 6; unanswered c; tell t,9300,TLCEvent; tell i,9300,runthroughs.0.targetsCount,2; tell i,9300,runthroughIndex,0;"
            "tell i,9300,eligibility,2; tell i,9300,isCompleted,1; tell v,9300,et,0,0,600,900,0,0; tell v,9300,end; wait 1; close;"
            "tell t,9301,TLCRunthrough; tell i,9301,isRunning,0; tell s,9301,tlcEvent,>!/instances.base.9300;"
            "tell i,9301,previousTargetIndex,1; tell i,9301,targetIndex,1; tell s,9301,previousRewards.0.type,>!/objects.PAR_PLATE;"
            "tell v,9301,tlcdr; reads You won back the base"},
        {"VictoryAfterTheTimeOfACampaignIsNotItsEnd",
            "bridge 6; unanswered c; tell t,9300,TLCEvent; tell i,9300,runthroughs.0.targetsCount,2; tell i,9300,runthroughIndex,0;"
            "tell i,9300,eligibility,2; tell v,9300,et,0,0,600,900,0,0; tell v,9300,end; wait 1; close;"
            "tell t,9301,TLCRunthrough; tell i,9301,isRunning,0; tell s,9301,tlcEvent,>!/instances.base.9300;"
            "tell i,9301,previousTargetIndex,0; tell i,9301,targetIndex,1; tell v,9301,tlcdr; reads Enemy beaten"},
        {"NewsOfOneCampaignDoNotHideThoseOfAnother",
            "bridge 6; unanswered c; tell t,9300,TLCEvent; tell i,9300,runthroughs.0.targetsCount,2; tell i,9300,runthroughIndex,0;"
            "tell i,9300,eligibility,2; tell v,9300,et,0,0,600,900,0,0; tell v,9300,end; close;"
            "tell vp,9999999999999,1,|,9300,tlcrc,run,TLC_LAMPS; tell vp,9999999999999,1,|,9400,tlcrc,target,TLC_LAMPS;"
            "reads You won back the base; tell t,9301,TLCRunthrough; tell i,9301,isRunning,1;"
            "tell s,9301,tlcEvent,>!/instances.base.9300; tell i,9301,previousTargetIndex,0; tell i,9301,targetIndex,1;"
            "tell v,9301,tlcdr; reads beaten one more enemy; wait 2; key 27; wait 1; close; lacks You won back the base; still Enemy beaten"},
        {"TwoCampaignsReportTheirOwnBattles",
            "bridge 6; unanswered c; tell t,9301,TLCRunthrough; tell i,9301,isRunning,1; tell i,9301,remainingTime,900;"
            "tell i,9301,previousTargetIndex,0; tell i,9301,targetIndex,1; tell t,9302,TLCRunthrough; tell i,9302,isRunning,1;"
            "tell i,9302,remainingTime,900; tell t,9303,TLCRunthrough; tell i,9303,isRunning,1; tell i,9303,remainingTime,900;"
            "tap Ships; wait 1; tell v,9301,tlcdr; tell v,9302,tlcdr; close; reads beaten one more enemy;"
            "tell i,9303,remainingTime,0; still beaten one more enemy; key 27; reads You lost the battle"},
        {"WarningOfLostPointsReturnsAfterALostConnection",
            "bridge 3; hunt 900; wait 2; close; tell v,101,es; reads The rest would be lost; cut; wait 1;"
            "tap Connect again; reads The rest would be lost; tap Not now; lacks The rest would be lost"},
        {"ClaimedPrizeOnASlowServerIsShownAsWaiting",
            "bridge 3; hunt 900; wait 2; tap Thornback hunt; wait 2; latency 3; tap Claim; wait 1;"
            "reads Waiting for the server; reads Claimed"},
        {"ExchangingAllPointsOfAHuntHidesItsRanking",
            "bridge 3; hunt-ended 450; wait 2; tap Thornback hunt; wait 2; reads Ranking; tap Exchange points; wait 1;"
            "tap yes; wait 1; lacks Ranking"},
        {"PointsOfAHuntWithoutNoticeCanBeExchanged",
            "bridge 3; hunt-ended 40; wait 2; close; tell s,101,eventNotifType,none; tell i,101,canConvert,0; tap News/Activities;"
            "wait 1; lacks Thornback hunt; tell i,101,canConvert,1; reads Exchange your points; tap Thornback hunt;"
            "reads Exchange points"},
        {"ActivityCanHaveANoticeWithoutBeingListed",  // the notice must disappear together with the event
            "level 6; reload; wait 2; close; tell v,14,ppa,x; tell s,14,act.x.rawTheme,ACTIVITY_SECTOR_1200;"
            "tell i,14,act.x.hideInSad,1; tell v,14,tm,x,0,900,600,600; tell v,14,end,x; wait 2; tap Low Tide; reads The dust is low;"
            "wait 1; key 27; still Low Tide; tell v,14,tm,x,0,0,0,0; lacks Low Tide"},
        {"ActivityNamesTheBridgeThatItsSectorNeeds",
            "bridge 3; event-day 3; reload; wait 2; close; wait 3; close; tap News/Activities; wait 1;"
            "reads Needs bridge level 5;"
            "tap Mirror; reads Enemies here look like your own ships; still Needs bridge level 5;"
            "tell i,30,type.level,5; lacks Needs bridge"},
        {"ChartLeadsToTheRunningActivityOfTwoInASector",
            "fast-fleets; bridge 6; close; go 100; tell v,14,ppa,x; tell s,14,act.x.rawTheme,ACTIVITY_SECTOR_1200;"
            "tell s,14,act.x.sectorSlot,7; tell v,14,tm,x,80000,90000,80000,0; tell v,14,end,x; tell v,14,ppa,y;"
            "tell s,14,act.y.rawTheme,ACTIVITY_SECTOR_800; tell s,14,act.y.sectorSlot,7; tell v,14,tm,y,0,3000,0,0;"
            "tell v,14,end,y; wait 1; tap Chart; wait 1; tap Orrin; wait 1; tap Events; wait 1; reads Thorn Nest;"
            "lacks Begins in"},
        // the event must also disappear from the chart when it is over
        {"ChartHidesAnActivityUntilItIsAnnounced",
            "fast-fleets; bridge 6; close; go 100; tell v,14,ppa,x; tell s,14,act.x.rawTheme,ACTIVITY_SECTOR_1200;"
            "tell s,14,act.x.sectorSlot,7; tell v,14,tm,x,80000,90000,600,0; tell v,14,end,x; wait 1; tap Chart; wait 1; tap Orrin;"
            "wait 1; reads Send Vanguard here; lacks Events; tell v,14,tm,x,80000,90000,80000,0; reads Events;"
            "tell v,14,tm,x,0,0,600,0; lacks Events"},
        // an offer may open five seconds after the reload, so the steps wait for it before they close all dialogs
        {"OpenActivityFindsTargetsOnceItsSectorArrives",
            "bridge 6; event-day 3; reload; wait 7; close; tell v,14,ppa,x; tell s,14,act.x.rawTheme,ACTIVITY_SECTOR_800;"
            "tell v,14,ppt,x,FLT_12;;FLT_13; tell v,14,tm,x,0,900,600,600; tell v,14,end,x; wait 1; tap News/Activities; wait 1;"
            "tap Thorn Nest; wait 1; tell v,14,nrs,x,900; wait 1; tap EventTarget(Clone)/Find; wait 5; reads Attack; lacks No trace"},
        {"ActivityListsItsTargetsUntilItEnds",
            "level 6; reload; wait 2; close; tell v,14,ppa,x; tell s,14,act.x.rawTheme,ACTIVITY_SECTOR_1200;"
            "tell v,14,tm,x,0,900,600,600; tell v,14,end,x; wait 1; tap Low Tide;"
            "reads no special targets;"
            "tell v,14,ppt,x,FLT_02;;FLT_07; reads Level; lacks no special targets;"
            "tell v,14,tm,x,0,2,600,600; wait 3; lacks Level"},
        {"SiegeExplainsThatOtherRaidersAreAtTheBase",
            "bridge 3; event-day 3; event siege 60; reload; wait 2; close; tell i,101,rage,3; wait 2; raiders 2; wait 1; tap Let them attack;"
            "reads Other raiders are at your base; lacks working on something else"},
        {"FinishedActivityShowsNoDiscounts",
            "level 6; reload; wait 2; close; tell v,14,ppa,x; tell s,14,act.x.rawTheme,ACTIVITY_SECTOR_800; tell v,14,ppt,x,FLT_02;"
            "tell s,14,act.x.mods.0.cat,build; tell s,14,act.x.mods.0.currency,time; tell f,14,act.x.mods.0.multiplier,0.5;"
            "tell i,14,act.x.modCount,1; tell v,14,tm,x,0,9,600,600; tell v,14,end,x; wait 1; tap Thorn Nest;"
            "reads Discounts; wait 9; reads Over; lacks Discounts"},
        {"ActivityListsAllItsDiscounts",
            "level 6; reload; wait 2; close; tell v,14,ppa,x; tell s,14,act.x.rawTheme,ACTIVITY_SECTOR_1200;"
            "tell s,14,act.x.mods.0.cat,build; tell s,14,act.x.mods.0.currency,time; tell f,14,act.x.mods.0.multiplier,0.5;"
            "tell s,14,act.x.mods.1.cat,upgrade; tell s,14,act.x.mods.1.currency,resources;"
            "tell f,14,act.x.mods.1.multiplier,0.8; tell i,14,act.x.modCount,2; tell v,14,tm,x,0,900,600,600;"
            "tell v,14,end,x; wait 1; tap Low Tide; reads Construction time: -50%;"
            "reads Building upgrade cost: -20%. Ends in"},
        {"DiscountsAddedDuringAnActivityAreListed",
            "level 6; reload; wait 2; close; tell v,14,ppa,x; tell s,14,act.x.rawTheme,ACTIVITY_SECTOR_1200;"
            "tell s,14,act.x.mods.0.cat,build; tell s,14,act.x.mods.0.currency,time; tell f,14,act.x.mods.0.multiplier,0.5;"
            "tell i,14,act.x.modCount,1; tell v,14,tm,x,0,900,600,600; tell v,14,end,x; tell i,14,act.x.modCount,2;"
            "tell s,14,act.x.mods.1.cat,upgrade; tell s,14,act.x.mods.1.currency,resources;"
            "tell f,14,act.x.mods.1.multiplier,0.8; wait 1; tap Low Tide; reads -20%. Ends in"},
        {"EventWithoutNoticeDoesNotHideThatOfItsSector",
            "level 6; reload; wait 2; close; tell t,880,BaseEncounterEvent; tell v,880,nrs,700; tell v,880,et,0,0,900,900,0,0;"
            "tell v,880,end; tell v,14,ppa,x; tell s,14,act.x.rawTheme,ACTIVITY_SECTOR_1200; tell v,14,nrs,x,700;"
            "tell v,14,tm,x,0,900,600,600; tell v,14,end,x; reads Low Tide"},
        {"PostponedOrCancelledActivityIsNotAnnounced",
            "level 6; reload; wait 2; close; tell v,14,ppa,x; tell s,14,act.x.rawTheme,ACTIVITY_SECTOR_1200;"
            "tell v,14,tm,x,0,900,600,600; tell v,14,end,x; reads Low Tide; tell v,14,tm,x,4000,9000,600,600; lacks Low Tide;"
            "tell v,14,tm,x,0,900,600,600; reads Low Tide; tell v,14,tm,x,-900,-1,0,0; lacks Low Tide"},
        {"DismissedActivityIsAnnouncedWhenItBegins",
            "level 6; reload; wait 2; close; tell v,14,ppa,x; tell s,14,act.x.rawTheme,ACTIVITY_SECTOR_1200;"
            "tell v,14,tm,x,15,900,600,600; tell v,14,end,x; reads Low Tide; wait 1; drag 200 259 20 259; wait 1; lacks Low Tide;"
            "wait 15; reads Low Tide"},
        {"ActivityThatEndsWhileOpenSaysSo",
            "fast-fleets; bridge 6; close; go 100; tell v,14,ppa,y; tell s,14,act.y.rawTheme,ACTIVITY_SECTOR_800;"
            "tell s,14,act.y.sectorSlot,7; tell v,14,tm,y,0,12,0,0; tell v,14,end,y; wait 1; tap Chart; wait 1; tap Orrin; wait 1;"
            "tap Events; wait 1; reads Thorn Nest; wait 9; reads Over"},
        {"ActivityThatBeginsAgainIsNoLongerShownAsOver",
            "bridge 6; event-day 3; wait 1; close; tell v,14,ppa,x; tell s,14,act.x.rawTheme,ACTIVITY_SECTOR_800;"
            "tell v,14,tm,x,0,900,600,600; tell v,14,end,x; tap News/Activities; wait 1; tell v,14,ppd,x; reads Over;"
            "tell v,14,ppa,x; tell s,14,act.x.rawTheme,ACTIVITY_SECTOR_800; tell v,14,tm,x,0,900,600,600; tell v,14,end,x;"
            "lacks Over; reads Ends in 14m"},
        {"PrizeTakenRightAfterOpeningIsClaimed",
            "fast-fleets; bridge 3; event-day 3; event feud 1; reload; wait 2; close; fight BASE_2; battle; win; wait 4; close; wait 82;"
            "try Not now; wait 1; close; wait 1; latency 3; tap Nobody's Sunday; wait 1; tap Claim; wait 4; reads Claimed"},
        {"SectorOfAWarIsForMembersUntilTheWarEnds",
            "fast-fleets; bridge 6; wait 1; close; go 100; tell t,900,ALLIANCE_WAR_DEFAULT; tell v,900,et,0,0,600,900,0,0;"
            "tell v,900,end; tell v,900,nrs,700; wait 1; tap Chart; wait 1; tap Orrin; reads Only members of an alliance can enter;"
            "tell v,900,d; lacks Only members of an alliance can enter"},
        {"SectorIsOpenToAllAfterItsWarHasMoved",
            "fast-fleets; bridge 6; wait 1; close; go 100; tell t,900,ALLIANCE_WAR_DEFAULT; tell v,900,et,0,0,600,900,0,0;"
            "tell v,900,end; tell v,900,nrs,700; wait 1; tap Chart; wait 1; tap Orrin; reads Only members of an alliance can enter;"
            "tell v,900,nrs,800; lacks Only members of an alliance can enter; lacks Your war is fought here"},
        {"BoxFromAHuntNamesTheHunt",
            "bridge 3; hunt 900; wait 2; tap Thornback hunt; wait 2; tap Claim; wait 2; close; reads Thornback hunt\nSupply box; lacks Not opened yet"},
        {"BoxFromAWarIsShownAsAPrize",
            "bridge 3; wait 1; close; grant BOX_MISS_01 1; tell vp,5,1,|,-1,eps,BOX_MISS_01,1,100; reads Tap to open;"
            "reads Event prize; lacks Not opened yet"},
        {"HuntUsesTheNamesOfItsThemes",
            "bridge 3; hunt 300; wait 2; tell s,101,textTheme,EVT_TXT_TEST_EVENT_02; tell s,101,currency,RAID_POINT;"
            "tell s,101,video,https://example.org/film; tap Spring raid; reads Raid points; reads Watch"},
        {"EventWithoutNameIsNotCalledACivilWar",
            "bridge 3; close; tell t,880,BaseEncounterEvent; tell i,880,hideInSad,0; tell v,880,nrs,700:1000,x;"
            "tell v,880,et,0,0,300,400,0,0; tell v,880,end; wait 1; tap News/Activities; reads Event here; lacks Civil war;"
            "tap Event here; tap Show the sector; lacks Events"},
        {"OpenSectorEventShowsItsSectorOnceItArrives",
            "bridge 3; close; tell t,880,BaseEncounterEvent; tell i,880,hideInSad,0; tell v,880,et,0,0,300,400,0,0;"
            "tell v,880,end; wait 1; tap News/Activities; wait 1; tap Event here; wait 1; tell v,880,nrs,700;"
            "reads Show the sector"},
        {"OpenSectorEventShowsTargetsOnceTheyArrive",
            "bridge 3; close; tell t,880,BaseEncounterEvent; tell i,880,hideInSad,0; tell v,880,et,0,0,300,400,0,0;"
            "tell v,880,end; wait 1; tap News/Activities; wait 1; tap Event here; wait 1; tell s,880,targetList,FLT_03;"
            "reads Convoy; lacks no special targets"},
        {"SectorEventIsAnnounced",
            "bridge 3; level 6; reload; wait 2; close; tell t,880,BaseEncounterEvent; tell i,880,hideInSad,0;"
            "tell v,880,nrs,700; tell v,880,et,0,0,300,400,0,0; tell v,880,end; wait 1; lacks Event here;"
            "tell s,880,eventNotifType,persistent; tap Event here; reads Events"},
        {"EventWithoutNoticeIsInTheListOfEvents",
            "bridge 3; hunt 300; wait 2; close; tell s,101,eventNotifType,none; lacks Thornback hunt; tap News/Activities;"
            "tap Thornback hunt; reads Targets"},
        {"PrizeOfAHuntShowsItsQuantity",
            "bridge 3; hunt 900; wait 2; tell i,101,prizeData.1.numPerClaim,3000; tap Thornback hunt; reads 3,000 × Supply box"},
        {"EnemyOfUnknownLevelShowsNoLevel",
            "bridge 3; hunt 300; wait 2; tell v,14,fpp,FLTNEW,FLT_NOBODY,; tell v,101,bsfpp,FLTNEW; tap Thornback hunt; wait 2;"
            "tap Targets; reads Convoy; lacks Level"},
        {"WarLeadsToTheFleetsThatItNames",
            "bridge 3; event-day 3; event feud 60; reload; wait 2; close; tell s,101,staticTargets,FLT_02;"
            "tap Nobody's Sunday; tap Find a fleet; lacks Show me"},
        {"OpenWarShowsTargetsThatArriveLater",
            "bridge 3; event-day 3; event feud 60; reload; wait 2; close; tap Nobody's Sunday; wait 1; lacks Find a fleet;"
            "tell s,101,staticTargets,FLT_02; reads Find a fleet"},
        {"TakingTheOwnPrizeKeepsTheBadgeOfTheAlliancePrize",  // a badge on the other tab shows this
            "bridge 3; join-alliance 11; war 3 1200; wait 30; close; wait 2; close; wait 1; tap Ten per cent; wait 1; tap Captains/Take;"
            "reads Players\nAlliances\n1\n1\nCaptain; tap AlliancesTab; wait 1; tap Alliances/Take; reads Alliances\n1\n[LAMP]"},
        {"FeudCanBeOpenedAfterTheAllianceWasDissolved",
            "fast-fleets; bridge 3; level 5; event-day 3; event feud 60; reload; wait 2; close; alliance create; wait 1;"
            "enter NameField Tin Whistles; enter TagField TIN; wait 2; tap Create it; wait 2; close; fight BASE_2; battle; win;"
            "wait 4; close; leave-alliance; wait 1; close; go -1; wait 2; tap Nobody's Sunday; wait 3; reads Loud Engines"},
        {"PrizesOfARemovedWarAreHidden",
            "bridge 3; war 1800 200; wait 2; tap Ten per cent; wait 2; tap All prizes; reads Strongbox; tell v,101,d;"
            "lacks Strongbox"},
        {"PrizeThatBecomesDearerDuringTheQuestionIsNotTaken",
            "bridge 3; war 1800 200; wait 2; tell i,101,tiers.1.prizes.0.maxClaim,9; tell v,101,tds; tap Ten per cent; wait 2;"
            "tap Take for 10; wait 1; tell i,101,tiers.1.prizes.0.cost,40; wait 1; tap Claim; reads Nothing was bought"},
        {"PartAmongThePrizesCanBeInspected",
            "bridge 3; event-day 3; event campaign 600; reload; lamps 1; wait 2; close; tap Three dark bases; wait 2; tap All; wait 1;"
            "tap Spark core; reads A warm core"},
        {"ReturningFleetCanBeSentToACampaignAtOnce",
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; tell s,61,state,deployed; tap Three dark bases; wait 2;"
            "tap Change; wait 1; lacks Long Night; tell s,61,state,ready; reads Long Night"},
        {"CampaignVictoryLeadsToAllPrizes",
            "fast-fleets; bridge 6; event-day 3; event campaign 600; reload; wait 2; close; tap Three dark bases; wait 2; tap Launch fleet; battle;"
            "win; wait 4; tap All prizes; reads 3 × Ten minutes of upgrading"},
        {"CampaignVictoryShowsItsHuntPoints",
            "fast-fleets; bridge 4; event-day 3; hunt 600; event campaign 600; reload; wait 2; close; tap Three dark bases; wait 2;"
            "tap Launch fleet; battle; win; wait 4; reads Enemy beaten; reads Hunt points; reads Medal"},
        {"PrizesOfACampaignShowTheirQuantity",
            "bridge 3; event-day 3; event campaign 600; reload; wait 2; close; tap Three dark bases; wait 2; tap All; wait 1;"
            "reads 3 × Ten minutes of upgrading"},
        {"VictoryThatCompletesABlueprintSaysSo",
            "bridge 6; set-all BLU_HUL_REB_DES_MET_01 50; wait 1; close; unanswered c; tell t,9300,TLCEvent;"
            "tell i,9300,runthroughs.0.targetsCount,2; tell i,9300,eligibility,2; tell v,9300,et,0,0,600,900,0,0; tell v,9300,end;"
            "wait 1; close; tell t,9301,TLCRunthrough; tell i,9301,isRunning,1; tell s,9301,tlcEvent,>!/instances.base.9300;"
            "tell i,9301,previousTargetIndex,0; tell i,9301,targetIndex,1; tell i,9301,previousRewards.0.quantity,7;"
            "tell s,9301,previousRewards.0.type,>!/objects.BLU_HUL_REB_DES_MET_01; tell v,9301,tlcdr; reads Trident is complete;"
            "lacks Trident blueprint"},
        {"OpenRequirementsOfACampaignAreUpdated",
            "bridge 3; event-day 3; event campaign 600; reload; wait 2; close; tell i,101,eligibility,1;"
            "tell s,101,restrictionsData,M:MOD_REB_ACA_01:0:GE:1:0=0; tap Three dark bases; wait 2; tap Requirements;"
            "reads Academy, level 1; tell s,101,restrictionsData,M:MOD_REB_POP_06:0:GE:1:0=0; reads Bridge, level 6"},
        {"FleetStaysSelectedWhileItIsRepairedForACampaign",
            "bridge 6; event-day 3; event campaign 600; ship-health 0.3; wait 2; close; tap Three dark bases; wait 2; reads stronger than Vanguard;"
            "tap Right/Act; still stronger than Vanguard; lacks Long Night; reads Finish the repair"},
        {"CampaignThatArrivesDuringAnAnnouncementIsAnnounced",
            "bridge 6; close; unanswered c; tell t,9300,TLCEvent; tell i,9300,runthroughs.0.targetsCount,2;"
            "tell i,9300,eligibility,2; tell i,9300,startTimestamp,1798267500; tell v,9300,et,600,0,1200,1500,0,0;"
            "tell v,9300,end; reads Show me; tell t,9400,TLCEvent; tell i,9400,runthroughs.0.targetsCount,2;"
            "tell i,9400,eligibility,2; tell i,9400,startTimestamp,1798267600; tell v,9400,et,9000,0,9900,9950,0,0;"
            "tell v,9400,end; wait 1; tap Content/Next; reads 2h 29m"},
        {"SecondDamagedFleetWaitsForItsRepair",
            "bridge 6; event-day 3; event campaign 600; ship-health 0.3; wait 2; close; tap Three dark bases; wait 2; tap Right/Act; wait 2;"
            "tap Change; wait 1; tap Long Night; reads Another fleet is being repaired; finish; reads This fleet needs a repair first"},
        {"CampaignShowsWhichFleetIsInItsBattle",
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; tap Three dark bases; wait 2; tap Launch fleet; battle; wait 1;"
            "leave; wait 1; tap Three dark bases; wait 1; reads Join the battle; still Vanguard; lacks Far stronger"},
        {"FleetMenuLeadsToTheBattleOfItsCampaign",
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; tap Three dark bases; wait 2; tap Launch fleet; battle;"
            "tough-ships; leave; wait 2; close; wait 1; tap Vanguard; wait 1; button Join; reads Retreat; leave; wait 2; close; go 101;"
            "tap 000000060/Join; reads Retreat"},
        {"LaterEnemyOfACampaignNamesTheOneToBeatFirst",
            "bridge 6; event-day 3; event campaign 600; reload; lamps 1; wait 2; close; tap Three dark bases; wait 2;"
            "lacks You'll fight; tap Deep field; reads You'll fight Hale's guard first"},
        {"CampaignCanRequireAnUnknownValue",
            "bridge 3; event-day 3; event campaign 600; reload; wait 2; close; tell s,101,restrictionsData,A:CP:0:GE:100:0=0;"
            "tap Three dark bases; wait 2; tap Requirements; reads CP: 100 or more"},
        {"RequirementsWithWrongCountsAreShown",
            "bridge 3; event-day 3; event campaign 600; reload; wait 2; close; tell s,101,restrictionsData,A:CP:0:GE:100:0=0;"
            "tell i,101,restrictions.count,2000000000; tell i,101,restrictions.0.conditionsCount,2000000000;"
            "tap Three dark bases; wait 2; tap Requirements; reads CP: 100 or more;"
            "tell s,101,restrictionsData,A:CP:0:GE:200:0=0; reads 200 or more"},
        {"CampaignCanRequireOneOfSeveralThings",
            "bridge 3; event-day 3; event campaign 600; reload; wait 2; close; tell i,101,eligibility,1;"
            "tell s,101,restrictionsData,M:MOD_REB_ACA_01:0:GE:1:0|M:MOD_REB_POP_06:0:GE:1:0=0; tap Three dark bases; wait 2;"
            "tap Requirements; reads Academy, level 1; reads Or: Bridge, level 6"},
        {"PrizesCannotBeTakenWhilePointsAreCounted",
            "bridge 3; join-alliance 11; war 3 1200; wait 5; tell i,101,p.state,1; tap Ten per cent; reads still being counted;"
            "reads Players; lacks Claim"},
        {"ExchangingPointsAfterAHuntHasClosedDoesNothing",
            "bridge 3; hunt-ended 950; wait 2; tap Thornback hunt; wait 2; tap Exchange points;"
            "reads These points no longer count; tell v,101,et,0,0,0,0,0,0; wait 1; tap yes; reads Nothing was done"},
        {"SiegeCanBeStartedIfOneOfSeveralIsReady",
            "bridge 3; event-day 3; event siege 50; close; tell i,101,rage,3; reads Let them attack; tell t,880,EVT_SIEGE;"
            "tell i,880,rage,0; tell i,880,reqRage,3; tell v,880,et,0,0,900,900,0,0; tell v,880,end; "
            "still Let them attack; tell v,101,d; lacks Let them attack; tell i,880,rage,3; reads Let them attack"},
        {"FleetSentToACampaignOnASlowServerIsShownAsWaiting",
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; tap Three dark bases; wait 2; latency 3;"
            "tap Launch fleet; reads Waiting for the server; battle; leave; wait 30; close; tap Three dark bases;"
            "wait 2; key 27; wait 1;"
            "tap Three dark bases; wait 2; tap Give up; wait 1; tap yes; reads On its way; lacks On its way; lacks left for this run"},
        {"FleetThatWasJustLaunchedStartsNoCampaign",  // the campaign's time would begin to run without a fleet
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; latency 3; tap Fleets; wait 1; tap Launch fleet;"
            "wait 0.2; tap Three dark bases; wait 0.3; reads Long Night\nChange; tap Launch fleet; battle"},
        {"ExchangingPointsOnASlowServerIsShownAsWaiting",
            "bridge 3; hunt-ended 950; wait 2; tap Thornback hunt; reads You get 450 ore; latency 3;"
            "tap Exchange points;"
            "reads Waiting for the server; reads These points no longer count; wait 1; tap yes; reads Waiting for the server;"
            "wait 7; reads Hunt points\n500; lacks Waiting for the server"},
        {"PointsCanBeExchangedForOtherResourcesThanOre",
            "bridge 3; hunt-ended 950; wait 2; tell i,101,refund.Ore.cost,0; tap Thornback hunt; reads You get resources for your points; lacks 0 Ore;"
            "tell i,101,refund.Rads.cost,5000; tell i,101,refund.Zyn.cost,20; reads You get 5,000 radium, 20 zynthium;"
            "tap Exchange points; reads 20 zynthium for your remaining points"},
        {"FullStorageIsAskedAboutThoughTheHuntWasClosed",
            "bridge 3; hunt-ended 950; set Ore 900000; wait 2; tap Thornback hunt; wait 2; latency 3;"
            "tap Exchange points;"
            "reads These points no longer count; wait 1; tap yes; wait 0.5; key 27; reads Storage is full; wait 1; tap Buttons/yes;"
            "wait 4; tap Thornback hunt; wait 4; lacks Exchange points"},
        {"RaidExplainsWhyNoFleetCanGoToACampaign",
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; raiders 2; wait 1; go 101; wait 25; tap Later; wait 2;"
            "close; tap Three dark bases; wait 2; reads Your fleets are defending; lacks This fleet isn't at home"},
        {"LeavingTheAllianceEndsPointsForTheLongTable",
            "bridge 3; event-day 3; join-alliance 11; event table 60; reload; wait 2; close; tap News/Activities; wait 1; tap The long table;"
            "reads You need 10 for prizes; leave-alliance; reads You earn no more points, because you left"},
        {"FinishedLongTableAsksForNoMorePlates",
            "bridge 3; event-day 3; join-alliance 11; event table 1; reload; wait 2; close; tap News/Activities; wait 1; tap The long table;"
            "wait 60; reads is over; lacks to go"},
        {"RunThatOutlastsItsCampaignStaysAnnounced",
            "bridge 6; event-day 3; event campaign 1; reload; wait 2; close; tap Three dark bases; wait 2; tap Launch fleet; battle; win;"
            "wait 65; key 27; wait 2; close; reads Run ends in; tap News/Activities; reads Finish your campaign run within 43m; lacks Claim your prizes;"
            "tap Three dark bases; wait 1; lacks Tomorrow; tap Give up; wait 1; reads you can't start this run again; tap yes; wait 2;"
            "close; wait 1; tap News/Activities; reads Low Tide; lacks Three dark bases"},
        {"OpenTargetsOfAHuntAreUpdated",
            "bridge 3; hunt 300; wait 2; close; tap Thornback hunt; wait 1; tap TargetsTab; reads Toll crew;"
            "tell s,101,targetList,FLT_02; lacks Toll crew; still +25 points"},
        {"OpenLootOfATargetIsUpdated",
            "bridge 3; hunt 300; wait 2; close; tap Thornback hunt; wait 1; tap TargetsTab; wait 1; tap +3; reads Up to 800;"
            "tell v,-1,lto,LOOT_WRECK,REPLACE,1,Zyn:1:0:99,; tell v,-1,ltoc,LOOT_WRECK; lacks Up to 800; key 27; lacks +3"},
        {"PointsLeftAfterAHuntHaveANoticeToExchangeThem",
            "bridge 3; hunt-ended 450; wait 2; close; wait 1; lacks Hunt points: 450;"
            "still Points expire in 23h 59m"},
        {"VictoryShowsItsPlatesForTheLongTable",
            "fast-fleets; bridge 3; event-day 3; join-alliance 11; event table 600; reload; wait 2; close; fight FLT_02; battle; win; wait 4;"
            "reads +2 Plates"},
        {"CampaignWithoutWaitingTimeShowsLaterNotTomorrow",
            "bridge 6; close; unanswered c; tell t,9300,TLCEvent; tell i,9300,runthroughs.0.targetsCount,2;"
            "tell i,9300,runthroughs.1.targetsCount,2; tell i,9300,totalRunthroughs,2; tell i,9300,runthroughIndex,0;"
            "tell i,9300,eligibility,2; tell s,9300,eventNotifType,persistent; tell v,9300,et,0,0,600,900,0,0;"
            "tell v,9300,end; tap Three dark bases; reads Later; lacks Tomorrow"},
        {"CampaignOffersNoRunAfterItsEnd",
            "bridge 6; close; unanswered c; tell t,9300,TLCEvent; tell i,9300,runthroughs.0.targetsCount,2;"
            "tell i,9300,runthroughs.1.targetsCount,2; tell i,9300,totalRunthroughs,2; tell i,9300,runthroughIndex,1;"
            "tell i,9300,eligibility,2; tell s,9300,eventNotifType,persistent; tell i,9300,nextRunTime,3600;"
            "tell v,9300,et,0,0,600,900,0,0; tell v,9300,end; tap Three dark bases; reads Out of time; reads is over;"
            "lacks The next run"},
        {"CampaignOffersNoRunForWhichNoDayIsLeft",
            "bridge 6; event-day 11; wait 2; close; tap Three dark bases; reads Later; lacks Tomorrow; lacks Out of time; close;"
            "event-day 18; wait 2; close; tap Three dark bases; reads Tomorrow; reads Out of time; lacks Later; close;"
            "date 19 2; reload; wait 2; close; tap Three dark bases; reads Out of time; lacks Tomorrow"},
        {"LeavingTheAllianceAfterAWarHidesItsPrizes",
            "bridge 3; war 5 200; wait 8; leave-alliance; wait 1; reads Join an alliance first; lacks A prize for you"},
    }),
    ServerLineCase::NameOf);

}  // namespace qd
