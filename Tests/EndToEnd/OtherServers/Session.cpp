#include "Tests/EndToEnd/OtherServer.h"

namespace qd {

// Tests unknown messages, and those that come at the beginning of each session.
INSTANTIATE_TEST_SUITE_P(Session, OtherServer,
    testing::ValuesIn<ServerLineCase>({
        {"ReturnKeyClosesWhatThePlayerHasOnlyToRead",
            "come-back; reads While you were away; wait 1; key 13; lacks While you were away; wait 1; tap Build; wait 1; key 13; still still to build"},
        {"MaintenanceWithoutAThemeIsAnnounced",
            "close; tell t,900,MaintenanceAnnouncer; tell i,900,active,1; tell v,900,mt,0,300,600; reads Maintenance soon"},
        {"UnknownMessagesAreIgnored",
            "tell xyz,1,2;;3; tell v,100,xyz,1; tell t,7001,NO_SUCH_TYPE; tell v,7001,name,?; tell i,7001; wait 1;"
            "building 34; button Upgrade; reads Ore mine"},
        {"FailedChoiceOfASignInIsReported",
            "close; device signin.social error; tap Avatar; wait 1; tap Account; wait 1; tap Sign out; wait 1; tap yes; wait 2;"
            "tap Facebook; reads That sign-in didn't work; wait 1; tap OK; reads How do you want to play"},
        {"MoveOfTheBaseLostWithTheConnectionIsReported",
            "bridge 3; close; latency 1; tap Avatar; wait 1; tap MoveBase; tap Move here; tap Buttons/yes; wait 0.2; cut;"
            "tap Connect again; live; reads Order lost; reads Moving your base"},
        {"InstantVictoryLostWithTheConnectionIsReported",
            "fast-fleets; blitz FLT_02; wait 12; set Coins 500; latency 1; tap Right/Once; tap Confirm; wait 0.2; cut;"
            "tap Connect again; live; wait 4; key 27; reads Order lost\nWin again"},
        {"NameChangeLostWithTheConnectionIsReported",
            "bridge 3; close; set Coins 900; tell i,3,isNameChangeFree,0; tell i,3,nameChangeCost,300; tap Avatar; wait 1;"
            "tap Rename; wait 1; write X; wait 2; latency 1; tap OK; tap Confirm; wait 0.2; cut; tap Connect again; live;"
            "reads Order lost\nChange name"},
        {"LostPurchaseOfResourcesHasAReadableName",
            "bridge 4; close; set Rads 900; set Coins 900; set Ore 10; building 34; button Upgrade; wait 1; tap BuyBar/Missing;"
            "wait 1; latency 3; tap Confirm; wait 0.9; cut; latency 0; tap Connect again; live; reads Your last order;"
            "lacks BuyBulkResources"},
        {"PurchasePaidDuringALostConnectionIsReported",
            "close; tap MoreCoins; wait 1; tap Coins; wait 1; latency 3; tap Free: play money; wait 5; cut; latency 0;"
            "tap Connect again; live; reads Your purchase has arrived"},
        {"BroadcastBeforeTheFirstViewIsShownInIt",
            "latency 0.5; cut; wait 2; tap Connect again; wait 2; broadcast We rest at ten; wait 9; reads We rest at ten;"
            "key 27; lacks We rest at ten"},
        {"BroadcastInterruptedByARaidIsShownInTheDefence",
            "bridge 3; close; broadcast We rest at ten; siege; wait 2; tap Defend base; battle; still We rest at ten"},
        {"ChosenAccountIsKeptWhenTheStartIsRepeated",
            "close; device signin.social ok; tap Avatar; wait 1; tap Account; wait 1; reads Give up base; tap Sign out; wait 1;"
            "tap yes; wait 2; unanswered sign-in; tap Facebook; wait 59.2; lacks No answer yet; unanswered nothing; live;"
            "close; tap Avatar; wait 1; tap Account; wait 1; reads Sign out; lacks Give up base"},
        {"AccountLinkLostWithTheConnectionIsReported",
            "close; device signin.social ok; tap Avatar; wait 1; tap Account; wait 1; tap Facebook/State; reads Link account; wait 1;"
            "latency 3; tap Link account; wait 2; cut; latency 0; tap Connect again; live; reads has not said whether"},
        {"MovingTheMouseCountsAsBeingPresent",
            "close; wait 500; point 300 300; wait 1; point 500 400; wait 200; lacks Still there"},
        {"BroadcastInterruptedByABattleIsShownInIt",
            "fast-fleets; close; broadcast We rest at ten; wait 0.2; fight FLT_01; battle; still We rest at ten;"
            "tap OK; wait 1; win; reads Report; lacks We rest at ten"},
        {"NameGivenOnAnotherDeviceClosesTheQuestion",
            "close; tell rnc; wait 45; reads What should other players call you; tell s,3,name,Zed;"
            "lacks What should other players call you"},
        {"NameGivenOnAnotherDeviceIsNotAskedForLater",
            "close; tell rnc; wait 1; tell s,3,name,Zed; wait 60; lacks What should other players call you"},
        {"NameIsAskedForBeforeTheServerSendsOne",
            "close; tell s,3,name,; tell rnc; wait 1; tell s,3,name,Captain; wait 60; reads What should other players call you"},
        {"BaseRepairedOnAnotherDeviceClosesTheQuestion",
            "bridge 3; close; unanswered rs; tell f,34,health,0.4; tell i,18,repairAll,7; tell v,-1,r; tell v,18,ra; wait 9;"
            "reads Repairs take time; tell v,-1,pra; lacks Repairs take time"},
        {"VictoryDuringALostConnectionIsReported",
            "fast-fleets; close; go 101; wait 1; object Scout; tap Attack; battle; wait 1; win; wait 0.3; cut; tap Connect again; live;"
            "reads against Scout; wait 4; cut; tap Connect again; live; still against Scout; tap against Scout; reads Damage;"
            "close; cut; tap Connect again; live; wait 1; lacks against Scout"},
        {"BattleThatEndsDuringAPauseIsReported",
            "fast-fleets; close; go 101; wait 1; object Scout; tap Attack; battle; wait 2; sleep 40; cut; tap Connect again; live;"
            "reads against Scout"},
        {"UnreadNewsReturnAfterALostConnection",
            "come-back; reads While you were away; cut; tap Connect again; live; still While you were away; tap Continue; wait 1; cut;"
            "tap Connect again; live; wait 2; lacks While you were away"},
        // the report of a raid has taken its place, and three events and offers have notices, too
        {"SummaryForAbsentPlayersIsNotHiddenByOffers",
            "bridge 4; event hunt 60; event siege 60; raid; wait 3; close; come-back; reads Your base was raided; wait 1; tap Repair;"
            "reads While you were away"},
        // news that don't belong to any place must lead to the list of all news
        {"NewsOfAnAbsenceSumUpTheCargoOfAFleet",
            "bridge 3; close; cut; tell-player vp,9999999999996,1,|,60,frc,Ore,240; tell-player vp,9999999999997,1,|,60,frc,Rads,90;"
            "tell-player vp,9999999999998,1,|,-1,lu,6,5; tap Connect again; live; reads With 240 ore; lacks × 2; lacks × 330; wait 1;"
            "tap Level up; reads You have reached level 6"},
        {"LostConnectionDoesNotReopenADefenceThatWasLeft",
            "bridge 3; siege; battle; tough-ships; tough-ships; wait 3; leave; wait 3; cut; tap Connect again; live; wait 5; lacks Retreat;"
            "tap Base under attack; battle; wait 3; cut; tap Connect again; live; battle; still Retreat"},
        {"LostOrderIsReportedUntilItIsRead",
            "close; building 33; button Research_Weapon; tap Rockets; wait 1; latency 3; tap Start research; wait 0.3; cut;"
            "latency 0; tap Connect again; live; reads Order lost; cut; tap Connect again; live; still Order lost\nWeapon lab;"
            "tap Order lost; tap OK; cut; tap Connect again; live; wait 2; lacks Order lost"},
        {"LostOrderIsReportedBeforeEventsAndMessages",
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; tap Three dark bases; wait 2; latency 3; tap Launch fleet;"
            "wait 1; cut; latency 0; tap Connect again; live; reads New message; reads Order lost"},
        {"RepairBeforeALostConnectionIsNotCalledLost",
            "bridge 4; close; tap Fleets; tap Cinder; wait 1; latency 3; tap Repair/Coins; wait 2; cut; latency 0; tap Connect again;"
            "live; wait 3; lacks Order lost; tap Fleets; lacks Damaged"},
        {"BuildingPlacedBeforeALostConnectionIsNotCalledLost",
            "close; tap Build; wait 1; latency 3; tap First; wait 4; cut; latency 0; tap Connect again; live; wait 2;"
            "reads Being built; lacks Order lost"},
        {"BookmarkSetBeforeALostConnectionIsNotCalledLost",
            "bridge 3; fast-fleets; close; go 101; wait 1; object Ore field; wait 1; latency 3; tap Bookmark; wait 2; cut; latency 0;"
            "tap Connect again; live; wait 3; lacks Order lost; go 101; tap Bookmarks; reads Ore field"},
        {"AllianceChatStaysChosenAfterALostConnection",
            "bridge 3; join-alliance 11; wait 1; close; say Alliance Hello; enter Input Soup at nine; cut; tap Connect again; live;"
            "tap ChatHandle; reads Soup at nine"},
        {"SpacesInNamesAreShownAsSpaces",
            "tell s,3,name,Zed_the_Third; tell s,60,name,Red_Shoal; wait 1; reads Zed the Third; reads Red Shoal;"
            "tap Fleets; wait 1; lacks Red_Shoal"},
        {"SpacesInNamesOfPlacesAreShown",
            "bridge 3; fast-fleets; close; go 101; object Ore field; tap Bookmark; wait 2; names Qx_; close; go 101;"
            "tap Bookmarks; reads Qx Qx Qx Qx Qx Qx Q0"},
        {"SpacesInNamesAreShownOnMapsRankingsAndProfiles",
            "bridge 3; names Qx_; close; fast-fleets; go 101; object Qx Qx Qx Qx Qx 3;"
            "reads Attack; lacks Qx_; close; tap Avatar; wait 1; tap Aurelle; reads Find me; wait 1; lacks Qx_; close;"
            "person 2005; reads Qx Qx Qx Qx Qx Qx Qx Q11"},
        {"LateNewsOpenOnlyIfThePlayerStillWaits",
            "latency 3; tap Avatar; wait 1; tap News; wait 1; key 27; wait 6; lacks Commanders wanted;"
            "tap Avatar; wait 1; tap News; wait 1; key 27; tap Avatar; wait 1; tap News; reads Commanders wanted"},
        {"NewsOfAnEventShowWhenItBegins",
            "tap Avatar; wait 1; tap News; wait 1; tell v,24,wnr,4,3,0,AD:1798110000:ET:1798390000:H:TmV3cw==:TX:QSBodW50;"
            "reads Begins 27 Dec 2026; tell v,24,wnr,5,3,0,AD:Midwinter:ET:0:H:TmV3cw==:TX:QSBodW50;"
            "lacks Begins; reads Midwinter"},
        {"QuestionAboutSkippingClosesWithItsLesson",
            "close; tell s,13,activeId,LS_WELCOME; key 27; reads Skip this?; tell s,13,activeId,; lacks Skip this?"},
        {"RefusalDuringAChangeOfViewsIsShownAfterIt",
            "fast-fleets; close; go 101; wait 1; latency 3; tap Base/Button; wait 0.5; tell v,60,ad,out; wait 3; reads Fleet isn't ready"},
        {"TwoDifferentRefusalsAreBothShown",
            "close; tell s,60,name,Ada; tell s,61,name,Bob; tell v,60,ad,late; tell v,61,ad,late; reads Bob came too late;"
            "wait 1; tap OK; reads Ada came too late; wait 1; tap OK; lacks too late"},
        {"AnswerClosedByAChangeOfViewsIsShownAgain",
            "fast-fleets; close; map 101; tell v,16,jf; wait 5; reads The alliance may be full; wait 1; tap OK; wait 3;"
            "lacks The alliance may be full"},
        {"AllianceAnswerDuringAChangeOfViewsIsShownAfterIt",
            "fast-fleets; close; go 101; wait 1; latency 3; tap Base/Button; wait 0.5; tell v,16,jf; wait 3;"
            "reads The alliance may be full"},
        {"FullBattleIsReportedAfterAChangeOfViews",
            "fast-fleets; close; bridge 2; close; go 101; wait 1; more-fleets 1; wait 0.5; latency 3; tap Base/Button; wait 0.5;"
            "tell-map bar,101:50000,0,-2,1001; wait 4; reads This battle is full"},
        {"UnansweredOrderIsReportedAfterAChangeOfViews",
            "fast-fleets; close; go 101; wait 1; tap 000000060; wait 1; unanswered ry; tap Launch; wait 7; latency 3; tap Base/Button;"
            "wait 5; reads The server does not answer"},
        {"PausedGameDoesNotReportMissingAnswers",
            "close; latency 3; tap Avatar; wait 4; tap Medals; wait 0.3; sleep 30; reads Find me; close; tap Planet;"
            "wait 0.3; sleep 100; on 101; wait 4; lacks The server does not answer"},
        {"ConnectionLostDuringALongPauseIsRestoredUnasked",
            "sleep 5200; wait 1; sleep 300; cut; live; lacks Connection lost; wait 10; sleep 300; wait 10; cut;"
            "reads Connection lost"},
        {"ReadNewsCanBeOpenedAgain",
            "wait 2; tap Avatar; wait 1; tap What happened; reads Commanders wanted; tap Commanders wanted; reads Play now"},
        {"NewsThatOpenByThemselvesEndWithPlayNow",
            "tell s,24,newest,5; tell v,24,wnr,5,4,0,TX:QSBodW50; reads A hunt; tap Play now; lacks A hunt; tap Build"},
        {"NewsThatOpenByThemselvesLeadToTheMarket",
            "tell i,TOK_SHI_REB_HUL_SPE_01_01,inZezuRoduCount,0; tell s,24,newest,5;"
            "tell v,24,wnr,5,4,0,TX:QSBodW50:I:VE9LX1NISV9SRUJfSFVMX1NQRV8wMV8wMQ==; reads A hunt;"
            "tap Details; wait 1; tap Sold by Pell Hadrin; reads Parts from an attic; key 27; wait 1;"
            "reads A hunt; key 27; wait 1; tap Build"},
        {"FirstBattleLessonAsksForAFleetThatCanLaunch",
            "mission MIS_NAV_BAT_01; close; lessons; wait 8; press 640 600; wait 2; reads choose Vanguard"},
        {"LaunchingAFleetEarlyContinuesTheLesson",
            "fast-fleets; mission MIS_NAV_BAT_01; close; lessons; wait 8; tap Tap to continue; wait 2; tap Vanguard; wait 1; tap Launch;"
            "reads In space; wait 4; still tap the scout"},
        {"LateMenuDoesNotOpenBelowASpeaker",
            "mission MIS_NAV_BAT_01; close; lessons; latency 3; wait 1; tap Go; reads An enemy scout is circling; wait 9; lacks Attack;"
            "latency 0; tap Tap to continue; reads choose Vanguard"},
        {"MenuThatALessonExplainsStaysOpen",
            "close; building 34; wait 1; tell nsc,L7; tell crs,L7,1,t,1,setContextString,`dialog.tut.left.text,`See this?;"
            "tell crs,L7,2,t,1,setContextInt,`dialog.tut.left.character,`7; tell crs,L7,3,t,1,setContextInt,`dialog.tut.enableBtn,`1;"
            "tell crs,L7,4,t,1,loadDialogNoContext,`conversation,`UIAssets/Prefabs/NUX/Common/Conversation.prefab;"
            "reads Tap to continue; still Collect"},
        {"SpeakersNeedOnlyATextAndANumber",
            "close; wait 1; tell nsc,L7; tell crs,L7,1,t,1,setContextString,`dialog.tut.left.text,`Who goes there?;"
            "tell crs,L7,2,t,1,setContextInt,`dialog.tut.left.character,`7;"
            "tell crs,L7,3,t,1,setContextString,`dialog.tut.right.text,`Only me.;"
            "tell crs,L7,4,t,1,setContextInt,`dialog.tut.right.character,`6;"
            "tell crs,L7,5,t,1,setContextInt,`dialog.tut.enableBtn,`1;"
            "tell crs,L7,6,t,1,loadDialogNoContext,`conversation,`UIAssets/Prefabs/NUX/Common/Conversation.prefab;"
            "reads Who goes there; reads Burr; reads Only me; reads Tap to continue"},
        {"SpeakersAreShownInABattle",
            "fast-fleets; close; fight FLT_02; battle; tough-ships; tell nsc,L7; tell crs,L7,1,t,1,setContextString,`dialog.tut.left.text,`Well?;"
            "tell crs,L7,2,t,1,setContextInt,`dialog.tut.enableBtn,`1;"
            "tell crs,L7,3,t,1,loadDialogNoContext,`conversation,`UIAssets/Prefabs/NUX/Common/Conversation.prefab;"
            "reads Tap to continue"},
        {"BuildingThatASpeakerMentionsCanBeTapped",
            "close; wait 1; tell nsc,L7; tell crs,L7,1,t,1,setContextString,`dialog.tut.left.text,`Look at the bridge.;"
            "tell crs,L7,2,t,1,loadDialogNoContext,`conversation,`UIAssets/Prefabs/NUX/Common/Conversation.prefab;"
            "reads Look at the bridge; wait 2; building 30; reads Upgrade"},
        {"TapBesideASpeakerOpensNothingBehind",
            "size 1280 800; close; wait 1; tell nsc,L7; tell crs,L7,1,t,1,setContextInt,`dialog.tut.isSmall,`0;"
            "tell crs,L7,2,t,1,setContextString,`dialog.tut.left.text,`There you are.;"
            "tell crs,L7,3,t,1,loadDialogNoContext,`conversation,`UIAssets/Prefabs/NUX/Common/Conversation.prefab;"
            "reads There you are; wait 2; press 640 300; wait 1; lacks Upgrade"},
        {"LessonCanLeaveOneMenuButtonFree",
            "close; building 30; wait 1; lacks Next level; tell nsc,L7; tell crs,L7,1,t,1,lockInput,`contextMenu.Info;"
            "wait 1; tap Info; reads Next level"},
        {"TapBesideTheFreeButtonKeepsTheMenuOpen",
            "close; building 30; wait 1; tell nsc,L7; tell crs,L7,1,t,1,lockInput,`contextMenu.Info; wait 1; press 150 500;"
            "wait 1; tap Info; reads Next level"},
        {"MenuStaysOpenWhileALessonIgnoresTapsOnTheGround",
            "close; building 30; wait 1; tell nsc,L7; tell crs,L7,1,t,1,disableEmptySpaceClick; wait 1; press 150 500;"
            "wait 1; tap Info; reads Next level"},
        {"LessonCanPressAMenuButton",
            "close; building 30; wait 1; tell nsc,L7; tell crs,L7,1,t,1,forceClickUI,`contextMenu.Manage; reads Tap a slot"},
        {"SettingsSentTogetherAreShown",
            "tap Avatar; wait 1; tap Settings; reads 5%; tell clsj,{\"interface\":{\"powersavingkickinvalue\":0.4}}; reads 40%;"
            "lacks Deutsch; tell v,0,chatlang,de_DE; reads Deutsch"},
        {"SettingForGroupedShipsIsOffered",
            "close; tap Avatar; wait 1; tap Settings; reads Grouped ships stay together"},
        {"ClosedFeedbackFormIsNotOfferedAgain",
            "wait 1; tell i,1,rate_game_feedback,1; tell v,23,rgp,3,X; wait 15; tap Send feedback; wait 1; tap CloseButton;"
            "wait 1; lacks Do you enjoy the game"},
        {"CancelledPlayTimeLimitIsNoLongerShown",
            "close; tell v,-1,aadcs,600000,0,300000,7200000; wait 2; tap OK; reads Play time;"
            "tell v,-1,aadcs,7200000,6600000,300000,7200000; lacks Play time"},
        {"LinksReplaceOpenDialogs",
            "close; link launch=fleetmanager; reads Launch fleet; link launch=alliances; reads Toll Office;"
            "link launch=fleetmanager&fleetid=61; reads Launch fleet; close; fast-fleets; go 101; link launch=alliances; reads Toll Office;"
            "link launch=viewtargetlocation&mapid=101&x=0&y=0; lacks Toll Office"},
        {"ReturnKeyAloneDoesNotConfirmALinkThatBuys",
            "close; link launch=itemmarket&offer=X; reads This link would buy; wait 1; key 13; still This link would buy"},
        {"NewlyFreeRepairsAreShownInTheFleetDialog",
            "ship-health 0.1; close; tap Fleets; reads Repair; lacks Free; tell ft,90000; reads Free; tell ft,10; lacks Free"},
        {"TutorialStateSentOnceIsKeptAfterALostConnection",
            "close; unanswered ista; cut; tap Connect again; live; close; building 34; button Upgrade; reads Ore mine"},
        {"InvitationCodeIsAskedForAgainAfterALostConnection",
            "close; device signin.social ok; tap Avatar; wait 1; tap Account; wait 1; tap Facebook/State; wait 1; tap Link account;"
            "wait 1; tap OK; live; cut; tap Connect again; live; wait 60; reads Has a friend invited you; cut; tap Connect again;"
            "live; wait 60; still Has a friend invited you; tap No code; cut; tap Connect again; live; wait 300;"
            "lacks Has a friend invited you"},
        {"InvitationCodeIsAskedForOnceWithTwoLinkedAccounts",
            "size 1280 800; close; device signin.social ok; tap Avatar; wait 1; tap Account; wait 1; tap Facebook/State; wait 1;"
            "tap Link account; wait 1; tap OK; live; close; tap Avatar; wait 1; tap Account; wait 1; tap Steam/State; wait 2;"
            "press 70 295; wait 2; tap Link account; wait 2; tap OK; wait 2; tap No code; close; wait 100;"
            "lacks Has a friend invited you"},
        {"UnansweredDeletionOfAnAccountIsReported",
            "close; device signin.social ok; tap Avatar; wait 1; tap Account; wait 1; tap Facebook/State; wait 1; tap Link account;"
            "wait 1; tap OK; live; close; tap Avatar; wait 1; tap Account; wait 1; tap Delete account; wait 1; tap Buttons/yes;"
            "wait 1; silence; tap Delete and quit; wait 12; reads No answer yet"},
        {"LostConnectionDuringADeletionCreatesNoNewAccount",
            "close; device signin.social ok; tap Avatar; wait 1; tap Account; wait 1; tap Facebook/State; wait 1; tap Link account;"
            "wait 1; tap OK; live; close; tap Avatar; wait 1; tap Account; wait 1; tap Delete account; wait 1; tap Buttons/yes;"
            "wait 1; latency 3; tap Delete and quit; wait 2; cut; latency 0; tap Connect again; reads How do you want to play"},
        {"SignInAfterANewPlayerStartsNoTutorial",
            "lessons; reload; wait 4; tap Tap to continue; wait 2; unanswered ista; device signin.social ok; tap Avatar; wait 1;"
            "tap Account; wait 1; tap Sign out; wait 1; tap yes; wait 2; tap Facebook; wait 8; link launch=alliances;"
            "reads Lamp Lighters"},
        {"SupportWithoutAHelpPageSaysSo",
            "service post_helpshiftconfig {\"domain\":\"\"}; support; wait 1; tap Questions and answers; reads doesn't answer"},
        {"PatrolThatLeavesEarlyIsNoLongerAnnounced",
            "tell cgf,irsec_end_time:2000000000; reads Enemy patrol of IR-SEC; tell cgf,irsec_end_time:1;"
            "lacks IR-SEC"},
    }),
    ServerLineCase::NameOf);

}  // namespace qd
