#include "Tests/EndToEnd/OtherServer.h"

namespace qd {

// Tests messages about battles, their results and the players in them.
INSTANTIATE_TEST_SUITE_P(Battles, OtherServer,
    testing::ValuesIn<ServerLineCase>({
        {"BackKeyClosesTheResultBeforeItLeavesTheMap",
            "fast-fleets; close; go 101; fight-on-map FLT_02; battle; win; reads Victory; wait 2; key 27; lacks Victory; on 101; wait 1; key 27; on -1"},
        {"DefendingInABattleWithoutNameLeadsToTheBase",
            "bridge 3; close; go 101; tell v,-1,c; tap Base under attack; wait 3; reads Inventory; lacks Aurelle"},
        {"LeavingAFightForABattleWithoutNameIsConfirmed",
            "fast-fleets; bridge 3; close; fight FLT_02; battle; tough-ships; tell v,-1,c; tap Base under attack; reads The battle goes on without you;"
            "tap Stay; wait 1; reads Retreat"},
        {"RaidDoesNotInterruptChatWithoutAsking",
            "bridge 3; close; press 20 387; wait 1; write Hello; raiders 1; reads Raiders are on their way; tap Later; reads Hello;"
            "wait 20; lacks Retreat"},
        {"ReportWithUnknownShipsLeadsToTheEnemysProfile",
            R"(tell v,0,blu,77,0,{"v":9,"weather":"fair","players":[{"id":1001,"playerName":"Captain","outcome":1,"isAtt":1,"side":1,"ships":[{"i":"NO_SUCH_HULL","h":100}]},{"id":2001,"playerName":"Ilse Varga","side":2,"ships":[{"i":"HullA","h":0}]}]};)"
            "reads Victory; tap Ilse Varga; reads Add friend"},
        {"ReportFindsTheEnemyWhoseShipsAreShown",
            R"(bridge 3; close; tell v,0,blu,77,0,{"v":9,"players":[{"id":1001,"playerName":"Captain","outcome":1,"isAtt":1,"side":1,"ships":[{"i":"HullA","h":100}]},{"id":2001,"playerName":"Ilse Varga","side":2,"ships":[{"i":"HullA","h":0}]},{"id":2003,"playerName":"Jun Okafor","side":2,"ships":[{"i":"HullA","h":0}]}]};)"
            "tap Jun Okafor; wait 1; tap Find their base; wait 4; press 512 375; reads Jun Okafor"},
        {"ReportMissingInTheBattleLogShowsItsLoot",
            R"(tell lg,b9,BOX_MISS_01,2,0; tell v,0,blu,0,0,{"v":8,"players":[{"id":1001,"playerName":"Captain","outcome":1,"isAtt":1,"side":1,"ships":[{"i":"HullA","h":100}]},{"id":1,"playerName":"","templateId":"FLT_02","side":2,"ships":[{"i":"HullA","h":0}]}]};)"
            "reads Supply box"},
        {"ReportsOfTwoVictoriesShowTheirOwnLoot",
            "fast-fleets; bridge 2; close; tell lg,b1,Ore,100,0\nlg,b1,COR_SPARK,2,0\nlg,b2,Ore,55,0\nlg,b2,PAR_CHIP,7,0\nt,9400,BattleResult\n"
            "s,9400,outcome,1\ns,9400,winnerId,1001\ns,9400,loserId,1\ns,9400,loser,Brood\ns,9400,attackerId,1001\n"
            "i,9400,ver,8\ni,9400,timeSince,0\nvp,1893456000000,1,|,-1,bxr,9400; unanswered c; tap against Brood; wait 1;"
            R"(tell v,9400,blr,1,0,{"v":8,"players":[{"id":1001,"playerName":"Captain","outcome":1,"isAtt":1,"side":1,"res":[{"i":"Ore","h":55}],"ships":[{"i":"HullA","h":100}]},{"id":1,"playerName":"","templateId":"FLT_07","side":2,"ships":[{"i":"HullA","h":0}]}]};)"
            "reads Control chip; lacks Spark core"},
        {"DefeatDoesNotShowTheLootOfAnotherFleet",
            "fast-fleets; bridge 2; close; tell lg,b1,Ore,100,0\nlg,b1,COR_SPARK,2,0\nlg,b2,Ore,55,0\nlg,b2,PAR_CHIP,7,0\nt,9400,BattleResult\n"
            "s,9400,outcome,0\ns,9400,winnerId,1\ns,9400,loserId,1001\ns,9400,winner,Brood\ns,9400,attackerId,1001\n"
            "i,9400,ver,8\ni,9400,timeSince,0\nvp,1893456000000,1,|,-1,bxr,9400; unanswered c; tap against Brood; wait 1;"
            R"(tell v,9400,blr,1,0,{"v":8,"players":[{"id":1001,"playerName":"Captain","outcome":0,"isAtt":1,"side":1,"res":[],"ships":[{"i":"HullA","h":100}]},{"id":1,"playerName":"","templateId":"FLT_07","side":2,"ships":[{"i":"HullA","h":0}]}]};)"
            "reads Defeat; lacks Spark core; lacks Control chip"},
        {"MissingReplayLeadsBackToItsReport",
            R"(tell v,0,blu,77,0,{"v":8,"r":"gone","players":[{"id":1001,"playerName":"Captain","outcome":1,"isAtt":1,"side":1,"ships":[{"i":"HullA","h":100}]},{"id":1,"playerName":"","templateId":"FLT_02","side":2,"ships":[{"i":"HullA","h":0}]}]};)"
            "reads Victory; wait 1; tap Watch replay; reads No replay; wait 1; tap OK; reads Victory"},
        {"EnemyWithoutNameGetsThatOfItsDefinition",
            R"(tell v,0,blu,77,0,{"v":8,"players":[{"id":1001,"playerName":"Captain","outcome":1,"isAtt":1,"side":1,"ships":[{"i":"HullA","h":100}]},{"id":1,"playerName":"","templateId":"FLT_02","side":2,"ships":[{"i":"HullA","h":0}]}]};)"
            "reads Patrol"},
        {"InstantVictoryCostsTheRepairUpToALimit",
            "bridge 2; tell t,9100,Blitz; tell i,9100,repairCost,45; tell i,9100,maxCost,30; tell i,9100,multiple.count,3;"
            "tell i,9100,loot.count,1; tell s,9100,loot.item.0.name,LOOT_PATROL; tell i,9100,remaining,120;"
            "reads 33% off; reads 90; tell i,9100,cost,50; reads 150; lacks % off; tap Once; reads Pay with coins"},
        {"InstantVictoryIsNotShownAsFreeBeforeItsPrice",
            "bridge 2; tell t,9100,Blitz; tell i,9100,multiple.count,3; tell i,9100,maxCost,30; tell i,9100,remaining,120;"
            "reads Loot so far; lacks Free; tell i,9100,repairCost,45; reads 90"},
        {"InstantVictoryCanBeBoughtAfterTheServersDelay",
            "fast-fleets; set Coins 500; tell i,1,blitz_purchase_button_delay,20000; blitz FLT_02; reads Win again; wait 1;"
            "press 900 725; wait 1; lacks Pay with coins; wait 20; press 900 725; reads Pay with coins"},
        {"ClosingDuringAnInstantVictoryStillShowsItsLoot",
            "fast-fleets; blitz FLT_02; wait 12; set Coins 500; latency 1; tap Right/Once; tap Confirm; wait 0.2; key 27;"
            "reads Loot of this victory; reads  Ore; wait 12;"
            "lacks No answer yet; lacks Win again"},
        {"ClosingDuringSeveralInstantVictoriesShowsTheirNumber",
            "fast-fleets; blitz FLT_02; wait 12; set Coins 500; latency 1; tap Right/Often; tap Confirm; wait 0.2; key 27;"
            "reads Loot of 3 victories"},
        {"DoubleTapBuysOneInstantVictoryWithoutQuestions",  // a second attack would cost more
            "fast-fleets; set Coins 500; tell i,1,enable_spend_warning,1; tell clsj,{\"base\":{\"enablecoinspendwarning\":false}};"
            "blitz FLT_02; wait 12; twice Right/Once; wait 1; key 27; reads 490"},
        // the price rises since the player buys attacks on another device, too
        {"InstantVictoryIsNotBoughtIfItsPriceHasJustRisen",
            "size 1280 800; bridge 2; set Coins 900; tell i,1,enable_spend_warning,1; unanswered c;"
            "tell clsj,{\"base\":{\"enablecoinspendwarning\":false}}; tell t,9100,Blitz; tell i,9100,cost,30; tell i,9100,remaining,100;"
            "reads Win again; wait 3; tell i,9100,cost,600\ni,9100,hits,1; press 1143 742; wait 12; lacks No answer yet"},
        {"InstantVictoriesLostWithTheConnectionAreReported",
            "fast-fleets; blitz FLT_02; wait 12; set Coins 500; latency 1; tap Right/Often; tap Confirm; wait 0.2; cut;"
            "tap Connect again; live; wait 1; key 27; reads Order lost\nBuy 3 victories"},
        {"LootOfAnInstantVictoryIsShownIfTheHitComesFirst",
            "bridge 2; set Coins 500; tell t,9100,Blitz; tell i,9100,cost,30; tell i,9100,remaining,100; wait 3; unanswered c;"
            "tap Right/Once; wait 1; tap Confirm; wait 1; tell i,9100,hits,1\ni,9100,blitzed.count,1\n"
            "s,9100,blitzed.item.0.kind,loot\ns,9100,blitzed.item.0.name,Ore\ni,9100,blitzed.item.0.quantity,77; reads 77"},
        {"LootWithAWrongCountIsShown",
            "bridge 2; set Coins 500; tell t,9100,Blitz; tell i,9100,cost,30; tell i,9100,ships.count,2000000000;"
            "tell i,9100,loot.count,2000000000; tell i,9100,intel.count,2000000000; tell i,9100,remaining,100; wait 3;"
            "unanswered c; tap Right/Once; wait 1; tap Confirm; wait 1;"
            "tell i,9100,hits,1\ni,9100,blitzed.count,2000000000\ns,9100,blitzed.item.0.kind,loot\ns,9100,blitzed.item.0.name,Ore\ni,9100,blitzed.item.0.quantity,77;"
            "reads 77"},
        {"InstantVictoriesAreOfferedAgainAfterADefence",
            "fast-fleets; bridge 4; close; blitz FLT_02; reads Win again; raiders 2; wait 22; tap Defend base; battle; wait 1; win;"
            "wait 12; reads Win again; wait 1; key 27; wait 4; lacks Win again"},
        {"DefenceDuringAnInstantVictoryKeepsTheOtherOnes",
            "fast-fleets; bridge 4; close; blitz FLT_02; wait 12; set Coins 500; latency 2; tap Right/Once; tap Confirm; wait 0.2;"
            "raiders 1; reads Raiders are on their way; tap Defend base; wait 4; latency 0; battle; wait 1; win; wait 12;"
            "reads Win again"},
        {"InstantVictoriesExpireWithoutAMessage",
            "fast-fleets; blitz FLT_02; reads Win again; latency 1; wait 125; lacks Win again; wait 3; lacks Not there any more"},
        {"DefeatIsShownThoughAnotherFleetHasWon",
            "fast-fleets; bridge 2; one-ship; close; fight FLT_07; battle; wait 3; blitz FLT_02; wait 9; reads Defeat; lacks Win again;"
            "wait 9; reads Win again; lacks You were outnumbered"},
        {"VictoryIsShownThoughAnotherFleetHasWon",
            "fast-fleets; bridge 2; close; fight FLT_02; battle; wait 3; blitz FLT_02; win; reads Report; lacks Win again"},
        {"VictoryIsShownTogetherWithItsInstantVictories",
            "fast-fleets; bridge 2; close; fight FLT_02; battle; wait 3; tell t,9100,Blitz; tell s,9100,battleId,501;"
            "tell i,9100,cost,30; tell i,9100,remaining,120; win; reads Win again; reads will write a long report; lacks Report"},
        {"OfferOfInstantVictoriesShowsTheHuntPointsWon",
            "fast-fleets; bridge 6; hunt 600; wait 2; close; fight FLT_02; battle; wait 3; tell t,9100,Blitz; tell s,9100,battleId,501;"
            "tell i,9100,cost,30; tell i,9100,remaining,120; win; reads Win again; reads +25 Hunt points"},
        {"DefeatOfAnotherFleetIsShownAfterTheBattle",
            "fast-fleets; bridge 2; close; fight FLT_02; battle; wait 3; tell t,9400,BattleResult; tell s,9400,outcome,0;"
            "tell s,9400,winnerId,0; tell s,9400,winner,Patrol; tell s,9400,loserId,1001;"
            "tell vp,1893456000000,1,|,-1,bxr,9400; wait 15; win; reads Report; reads Defeat"},
        {"LootOfAnotherFleetIsShownAfterTheBattle",
            "fast-fleets; bridge 2; close; fight FLT_02; battle; wait 3; tell lg,77,COR_SPARK,2,1; win; reads Report; reads Spark core"},
        {"DefeatByTimeLimitSaysSo",
            "fast-fleets; bridge 3; close; one-ship; fight BASE_2; battle; tough-ships; wait 187; reads Time ran out; lacks escaped"},
        {"DrawExplainsItsReason",
            "fast-fleets; bridge 2; close; fight FLT_02; battle; tough-ships; tough-ships; wait 187; reads Draw; reads Time ran out"},
        {"RetreatFromADamagedBaseExplainsWhyThereIsNoLoot",
            "fast-fleets; bridge 3; armada; reload; close; fight BASE_3; battle; wait 25; tap Retreat; wait 20; reads so there is no loot"},
        {"ShipThatLeavesUnharmedIsShownAsEscaped",
            "fast-fleets; close; fight FLT_02; battle; wait 1; tap Retreat; wait 6; reads Escaped"},
        {"NoticeOfABattleLiesBehindTheChat",
            "size 1024 768; fast-fleets; close; fight FLT_02; battle; wait 1; win; reads Victory; press 20 372; wait 2;"
            "press 340 470; wait 1; still Victory"},
        {"VictoryIsNotAnnouncedTwice",
            "fast-fleets; bridge 2; close; fight FLT_02; battle; wait 3; win; reads Report; lacks against Patrol"},
        {"InstantVictoriesBoughtInTheLastSecondShowTheirLoot",
            "fast-fleets; blitz FLT_02; wait 12; set Coins 500; latency 0.5; wait 104; tap Right/Often; tap Confirm; wait 5;"
            "lacks Win again; reads Loot of 3 victories; still Radium"},
        {"SeveralInstantVictoriesAreSummedUp",
            "fast-fleets; blitz FLT_02; wait 12; set Coins 500; tap Right/Often; tap Confirm; reads Loot of 3 victories"},
        {"RaisedNumberOfInstantVictoriesIsNotBoughtUnasked",
            "bridge 2; set Coins 500; tell t,9100,Blitz; tell i,9100,cost,30; tell i,9100,multiple.count,3; tell i,9100,loot.count,1;"
            "tell s,9100,loot.item.0.name,LOOT_PATROL; tell i,9100,remaining,120; reads 90; wait 12; tap Right/Often;"
            "reads Pay with coins; tell i,9100,multiple.count,5; wait 1; tap Confirm; reads Nothing was bought"},
        {"RaidIsAnnouncedOverTheCommunityNews",
            "bridge 3; close; tap News/Feed; reads This week in the sector; siege; reads Defend base; tap Later;"
            "lacks This week in the sector"},
        {"RaidIsAnnouncedOverTheRanksOfRegularCustomers",
            "bridge 3; close; tap Avatar; wait 1; tap Regular customers; reads Crafting time; siege; reads Defend base; tap Later;"
            "reads Crafting time"},
        {"RaidIsAnnouncedWhileAnAllianceNoticeIsWritten",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance notices; wait 1; tap EditBoard; wait 1; write Soup; raiders 1;"
            "reads Raiders are on their way; tap Later; still Soup"},
        {"NoticesOfTwoEqualBoxesDisappearWithTheirBoxes",
            "close; go 101; tell t,9500,BOX_MISS_01; tell i,9500,count,2; tell lg,77,BOX_MISS_01,1,9500; reads Box received;"
            "tell lg,78,BOX_MISS_01,1,9500; wait 1; tell i,9500,count,1; still Box received; tell i,9500,count,0;"
            "lacks Box received"},
        {"BoxThatArrivesAfterItsNoticeNamesItsOrigin",
            "close; unanswered c; tell lg,77,BOX_MISS_01,1,9500; tell t,9500,BOX_MISS_01; tell i,9500,count,1;"
            "reads Won in battle; close; reads Box received; tell i,9500,count,0; lacks Box received"},
        {"CancellingWorkIsNotAskedAboutDuringABattle",
            "bridge 2; close; fight FLT_02; battle; wait 3; tell v,34,mcd; tell v,-1,ms,MIS_CON_RES_03; still Retreat;"
            "lacks Stop it; lacks Storage is full"},
        {"RecyclingAShipIsNotAskedAboutDuringABattle",
            "bridge 2; close; tell v,70,srd; reads Recycle Lance; close; fight FLT_02; battle; wait 3; tell v,70,srd; wait 1;"
            "lacks Recycle Lance"},
        {"EarlierRefusalIsShownAfterTheBattle",
            "bridge 2; close; fight FLT_02; battle; wait 3; tell v,60,ad,crowd; wait 1; lacks No place left; go -1; close;"
            "wait 9; reads No place left"},
        {"AnswersFromABattleAreShownAfterIt",
            "fast-fleets; bridge 2; close; fight FLT_02; battle; tough-ships; tell v,16,jf; tell v,0,rlc,0; tell v,19,ofd; wait 1;"
            "lacks The alliance may be full; lacks cannot be moved; lacks coin store; win; wait 6; reads The alliance may be full;"
            "wait 1; tap OK; reads cannot be moved; wait 1; tap OK; reads coin store"},
        {"AnswersFromABattleLeaveTimeToReadTheVictory",
            "fast-fleets; bridge 2; close; fight FLT_02; battle; tough-ships; tell v,16,jf; wait 1; win; pull 640 330 655 335; wait 2.5;"
            "drop; still Victory; lacks The alliance may be full; wait 5; reads The alliance may be full"},
        {"AllianceDialogOpenedInABattleShowsItsAnswers",
            "fast-fleets; bridge 2; close; fight FLT_02; battle; tough-ships; alliance roster; wait 2; tell v,16,jf;"
            "reads The alliance may be full"},
        {"DifferentRefusalsAreAllShownAfterTheBattle",
            "fast-fleets; bridge 2; close; tell s,60,name,Ada; tell s,61,name,Bob; fight FLT_02; battle; tough-ships; tell v,60,ad,late;"
            "tell v,61,ad,late; wait 1; lacks too late; win; wait 6; reads Ada came too late; wait 1; tap OK;"
            "reads Bob came too late; wait 1; tap OK; wait 3; lacks too late"},
        {"AnswerBeforeARaidIsShownAfterTheDefence",
            "fast-fleets; close; tell v,16,jf; reads The alliance may be full; raiders 1; wait 22; tap Defend base; battle; win;"
            "wait 12; reads The alliance may be full; wait 1; tap OK; lacks The alliance may be full"},
        {"AnswerInABattleIsShownAfterALostConnection",
            "fast-fleets; bridge 2; close; fight FLT_02; battle; tough-ships; tell v,16,jf; wait 1; cut; tap Connect again; live; battle; win;"
            "wait 6; reads The alliance may be full; wait 1; tap OK; wait 3; lacks The alliance may be full"},
        {"TimeTokensForWorkBegunInABattleAreOfferedLater",
            "fast-fleets; bridge 2; set Ore 20000; set-all TimeTokenUpgrade 3; close; building 34; wait 1; button Upgrade; wait 1;"
            "unanswered c; tap Boost; wait 0.5; close; unanswered; fight FLT_02; battle; tough-ships; tell a,34,upgrade,0,600,0;"
            "wait 1; lacks Never expires; win; wait 6; reads Never expires"},
        {"SectorClosingDuringABattleIsExplainedAfterIt",
            "fast-fleets; bridge 6; close; open 1200 1; go 1200; wait 1; fight FLT_02; battle; tough-ships; tough-ships; tough-ships; wait 62; leave; wait 6;"
            "reads The way to this sector is closed"},
        {"MovingTheBaseDoesNotEndTheBattle",
            "fast-fleets; bridge 2; close; fight FLT_02; battle; tough-ships; tell v,0,rlc,1; wait 5; still Retreat"},
        {"DialogsRequestedBeforeABattleDoNotOpenInIt",
            R"(bridge 2; close; fight FLT_02; battle; wait 3; tell v,19,bc; tell v,0,blu,77,0,{"v":8,"players":[{"id":1001,"playerName":"Captain","outcome":1,"isAtt":1,"side":1,"ships":[{"i":"HullA","h":100}]}]};)"
            "wait 1; lacks Buy coins; lacks Victory; still Retreat"},
        {"SpectatorReadsWhoHasWon",
            "fast-fleets; close; other close; name Ada; other move-base 1001 101; go 101; object Scout; tap Attack; battle; tough-ships;"
            "other go 101; other wait 1; other object 101:100100060; other wait 1; other button View; other battle; wait 1;"
            "win; other reads Ada has won"},
        {"WatchingABattleThatIsOverSaysSo",
            "fast-fleets; close; go 101; more-fleets 1; wait 1; show-object 101:50000 0.3; tell-map ba,101:50000,b9;"
            "tell-map bj,101:50000,b9,x,0,0,0,0,1; object 101:50000; wait 1; tap View; reads Battle is over; wait 1; tap OK;"
            "lacks Battle is over; reads Aurelle"},
        {"VictoryIsShownThoughThePlayerLeavesForAMapAtOnce",
            "fast-fleets; close; fight FLT_01; battle; win; reads Inventory; tap Planet/Button; reads Aurelle; reads Victory;"
            "reads Report"},
        {"VictoryCoveredByADialogIsShownAgainWithItsLoot",
            "fast-fleets; close; fight FLT_01; battle; win; reads Inventory; wait 0.9; tap Build; wait 2; close; reads Victory;"
            "reads  Ore"},
        {"EventsDoNotHideThatTheBaseIsUnderAttack",
            "fast-fleets; bridge 3; event-day 3; event hunt 300; reload; wait 2; close; raiders 2; wait 1; go 101; wait 25; tap Later;"
            "reads Thornback hunt; still Defend base"},
        {"FleetStaysSelectedAfterAnAttackReportedTwice",
            "fast-fleets; bridge 2; close; go 101; wait 1; tell v,-1,c,77; tell v,-1,c,77; wait 1; tap Later; tell v,-1,ce,77; wait 1;"
            "object Scout; reads Weaker than; lacks Choose one of your fleets"},
        {"NewCommanderWaitsUntilTheAttackIsOver",
            "fast-fleets; bridge 3; close; raiders 2; wait 1; go 101; wait 25; tap Later;"
            "tell vp,1893456000000,1,CMD_REB_02,|,94,fca; tap New commander; reads Your commanders have no time"},
        // the server wrongly reports that the player's fleet isn't fighting
        {"LeavingABattleToMoveTheBaseIsConfirmed",
            "fast-fleets; bridge 3; close; fight BASE_2; battle; tough-ships; tell s,60,state,ready; person 2003; wait 1;"
            "tap Move base next door; wait 1; tap Go there; wait 1; reads The battle goes on without you; tap Stay; wait 1; close;"
            "still Retreat"},
        {"BreakReminderDoesNotCloseTheOfferOfInstantVictories",
            "fast-fleets; blitz FLT_02; wait 2; tell v,-1,aadcs,1000000,0,300000,7200000; wait 1; lacks Time for a break;"
            "still Win again"},
        {"BattleJoinedTooEarlyOpensOnceItBegins",
            "fast-fleets; bridge 4; close; launch 60; go 101; wait 2; tell-map ba,101:100100060,b1; tap Fleet in battle; wait 2;"
            "tell-map bj,101:100100060,b1,x,0,0,0,0,1; reads Battle is over"},
        {"IgnoredBattleDoesNotOpenWhenItBegins",
            "fast-fleets; bridge 4; close; launch 60; go 101; wait 1; tap Avatar; wait 1; tell-map ba,101:100100060,b1; reads Join battle;"
            "tap Ignore; lacks Join battle; close; tell-map bj,101:100100060,b1,x,1,0,0,0,1; tell v,60,bj,x,1; wait 6;"
            "lacks Battle is over; still In battle"},
        {"AttackOnAFleetOpensItsBattle",
            "fast-fleets; bridge 4; close; launch 60; go 101; wait 2; fight-on-map FLT_02; wait 8; battle; reads Retreat"},
        {"BattleThatThePlayerLeftDoesNotOpenAgain",
            "fast-fleets; bridge 4; close; launch 60; go 101; wait 2; fight-on-map FLT_02; wait 1; tap 000000060; button Join; battle;"
            "tough-ships; wait 6; leave; wait 3; lacks Retreat; reads In battle"},
        {"JoiningABattleIsNotInterruptedByTheNextOne",
            "fast-fleets; bridge 4; close; launch 60; launch 61; go 101; wait 3; fight-on-map FLT_02; wait 1; tap Long Night; object Scout;"
            "wait 1; latency 1; tap Attack; wait 0.1; tap Join; battle; wait 2; reads Patrol; still Long Night"},
        {"LostConnectionLeadsBackToThePlayersLastBattle",
            "fast-fleets; bridge 4; close; launch 60; launch 61; go 101; wait 3; tap Long Night; object Scout; wait 1; tap Attack;"
            "wait 5; battle; tough-ships; tough-ships; tough-ships; tough-ships; fight-on-map FLT_02; wait 3; cut; tap Connect again; wait 9; still Scout;"
            "tap Fleet in battle; wait 3; battle; reads Patrol; tough-ships; tough-ships; tough-ships; cut; tap Connect again; wait 9; still Patrol"},
        {"HelpingAPlayerNamesTheSharedEnemy",
            "fast-fleets; bridge 4; close; launch 60; go 101; wait 2; more-fleets 2; wait 1; tell-map ac,101:50000,1,50000,0,101,FLT_09;"
            "tell-map an,101:50000,none,11,Nest mother,11,0:0,0,; tell-map ac,101:50001,1002,1,0,101,p;"
            "tell-map an,101:50001,none,5,Ilse Varga,5,0:0,0,; tap Avatar; wait 1; tell-map bj,101:50001,b1,x,0,0,0,0,1;"
            "tell-map bj,101:100100060,b1,x,0,0,0,0,0; tell-map bj,101:50000,b1,x,0,0,0,0,0; reads Vanguard fights Nest mother"},
    }),
    ServerLineCase::NameOf);

}  // namespace qd
