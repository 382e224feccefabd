#include "Game/Session/Game.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/GameData/Context.h"
#include "Tests/EndToEnd/OtherServer.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/EndToEnd/Translation.h"

namespace qd {

// Tests what servers say about friends and foes, conversations, alliances and support.
INSTANTIATE_TEST_SUITE_P(People, OtherServer,
    testing::ValuesIn<ServerLineCase>({
        {"InvitationOfAFleetsOwnerUsesThePlayersName",
            "fast-fleets; bridge 3; close; lead-alliance; reload; wait 2; close; go 101; wait 1; more-fleets 1; tell-map ac,101:50000,1002,5,0,101,p;"
            "tell-map an,101:50000,Rooks,5,Ann,9,0:0,0,; wait 1; show-object 101:50000 0.3; object 101:50000; button Alliance;"
            "reads Invited\nAnn; lacks Rooks"},
        {"RenamedAllianceIsUpdatedInTheDiplomacyList",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance diplomacy; reads Night Shift; wait 1;"
            "tell-social alli client full 13 Day Shift|ZZZ|1|9|8300|120|en_US|We dig.; lacks Night Shift; reads Day Shift;"
            "tap NoticesTab; wait 1; tap DiplomacyTab; reads Night Shift; lacks Day Shift"},
        {"RemovedMemberCannotChangeTheAlliancesLanguage",
            "bridge 3; lead-alliance; reload; wait 2; close; tap Alliance; wait 1; tap Edit; wait 1; tap Others/Language; wait 1; reads Türkçe; leave-alliance;"
            "reads Removed from alliance; lacks Türkçe"},
        {"DisabledFriendshipsStillAllowTrustAndMessages",
            "mission MIS_NAV_TEC_13; close; letters 3; reload; tell i,1,social_friends,0; person 2003; reads Write;"
            "reads May join my battles; lacks Add friend; close; people messages; reads Foes; lacks Requests;"
            "close; tap Avatar; wait 1; tap Move base; reads Alliance; lacks Friends"},
        {"AllianceCanBeJoinedOnlyOnceItsTextIsThere",
            "level 9; close; latency 3; go 101; wait 1; object Wanda Pryce; wait 1; tap Alliance; wait 0.7; try Join;"
            "wait 5; reads Toll Office; reads Ask to join"},
        {"LastPlayerFoundIsSelectedAndCanBeBefriended",
            "bridge 3; close; people add; enter Number 2010; tap FindButton; reads Sam Achterberg; tap Search/Number; key 8; key 8;"
            "key 8; key 8; enter Number 2001; tap FindButton; reads Ilse Varga; wait 1; tap Add friend; reads Request sent;"
            "tell-social friend client 1001/2001 info v;;1001:1:0:Captain:0:1:0:0:0;;2001:-4:0:Ilse:0:1:0:0:0;"
            "reads Ilse Varga cannot have more friends; tap OK; still Add friend"},
        {"DisabledInvitationsHideTheirButtons",
            "tell i,1,social_invites,0; tap Avatar; reads Profile; lacks Invite; tap Account; lacks Invite friends"},
        {"UsedInvitationCodeIsNotAskedForAgain",
            "close; device signin.social ok; tap Avatar; wait 1; tap Account; wait 1; tap Facebook/State; tap Link account; tap OK; wait 3;"
            "live; tell i,25,redeemed,1; try Answers/Skip; wait 1; tell rnc; wait 340; reads What should other players call you;"
            "lacks A friend's invitation code"},
        {"WrongInvitationCodeIsReportedAfterClosing",
            "close; device signin.social ok; tap Avatar; wait 1; tap Account; wait 1; tap Facebook/State; tap Link account; tap OK; wait 3;"
            "live; wait 340; service put_invites refused; latency 3; write ABC; wait 1; tap Enter; wait 0.5; tap Answers/Skip;"
            "reads This code is not valid"},
        {"PlayerProposedByAMemberIsNotShownAsApplicant",
            "bridge 3; lead-alliance; reload; wait 2; close; tell-social alli client msg 1000000 t,300777,AllianceInvite;"
            "tell-social alli client msg 1000000 s,300777,source,2003; tell-social alli client msg 1000000 s,300777,target,2044;"
            "tell-social alli client msg 1000000 s,300777,targetName,Una_Bird; alliance requests; tap Una Bird;"
            "reads Suggested as new member; wait 1; tap Felix Rowe; wait 1; tap Answers/Decline; wait 1;"
            "tap Milo Santos; wait 1; tap Answers/Decline; still Una Bird; lacks Wants to join"},
        {"DisabledChoiceOfPicturesSaysWhereThePictureIsFrom",
            "close; tell i,1,enable_gallery_avatar,0; tap Avatar; wait 1; tap Who/Picture; reads the account that you sign in with;"
            "wait 1; tap OK; unanswered get_playeravatar; wait 1; tap Who/Picture; wait 9; reads The server does not answer"},
        {"InvitationPrizeCanBeCollectedWithoutItsState",
            "bridge 3; close; wait 1; tap Avatar; wait 1; tap Invite; wait 1; lacks Collect;"
            "tell s,25,prizes.5.type,>!/objects.PAR_PLATE; tell i,25,prizes.5.quantity,4; tell v,25,fsp;"
            "reads Hardened plate; reads Collect;"
            "unanswered c; tap Collect; tell v,25,fsp; wait 12; lacks No answer yet"},
        {"MissingInvitationCodeCanBeRequestedAgain",
            "close; device signin.social ok; service get_invites refused; tap Avatar; wait 1; tap Account; wait 1;"
            "tap Facebook/State; tap Link account; tap OK; wait 3; try Skip; live; wait 3; close; tap Avatar; wait 1; tap Invite;"
            "reads The server does not answer; lacks Copy; service get_invites usual; tap CodeWait/Again; reads Copy;"
            "lacks The server does not answer"},
        {"InvitationPrizesCountTheFriendsTheyNeeded",
            "bridge 3; invited 2; close; wait 1; tap Avatar; wait 1; tap Invite; reads 2 of 3; lacks 2 of 2"},
        {"DisabledFeaturesAreHiddenInTheProfile",
            "bridge 3; close; tell i,1,alliances,0; tell i,1,vip,0; tell i,1,crafting,0; tap Avatar; reads Weapon lab;"
            "reads Protection; lacks Regular customers; lacks Workshop; tap Medals; reads Targets; lacks Alliances"},
        {"FeatureDisabledWhileOpenClosesItsPage",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance diplomacy; wait 1; reads At war; tell i,1,alliance_diplomacy,0;"
            "reads Strongest; lacks At war; tap Ranking; reads Iron Harbour; tell i,1,alliances,0; lacks Iron Harbour;"
            "still Find me; close; people friends; reads Find friends; tell i,1,social_friends,0; lacks Find friends"},
        {"ChatMovesToTheSectorWhileAlliancesAreDisabled",
            "bridge 3; join-alliance 11; wait 2; close; say Alliance Soup; reads joined the alliance's chat; tell i,1,alliances,0;"
            "reads joined the sector's chat; press 473 387; wait 1; tell-chat aln_11 say b1@2003:Jun_Okafor@0:1@en@@Soup; wait 1;"
            "press 20 387; still joined the sector's chat; lacks joined the alliance's chat"},
        {"YardWithoutPowerOffersNoRepairs",
            "bridge 3; close; tell i,1,ignore_ry_damage,1; tell f,31,health,0.5; tap Avatar; reads Needs repairs: Cinder; close;"
            "tell i,31,powered,0; tap Avatar; reads No power; lacks Needs repairs"},
        {"ProfileNamesResearchAsTheLabDoes",
            "bridge 3; set Ore 20000; close; tap Avatar; tap Research; wait 1; tap Buttons/First; wait 1; close; tap Avatar;"
            "reads Researching Better slug guns"},
        {"ProfileShowsWhatTheWorkshopCrafts",
            "mission MIS_NAV_TEC_13; close; wait 1; tap Workshop; wait 1; tap Refit kit; wait 1; tap Buttons/First; wait 1;"
            "close; tap Avatar; reads Workshop\nRefit kit"},
        {"MedalsLeadToTheRankingOfMedals",
            "tap Avatar; wait 1; tap Medals; wait 1; reads Find me; tap TargetsTab; wait 1;"
            "reads Players whom you can attack; lacks Your place; lacks You aren't in this ranking"},
        {"FindMeWorksAfterJumpingToTheTop",
            "rankings 3000 400; reload; wait 2; close; latency 3; tap Avatar; wait 4; tap Medals; wait 1; tap To the top;"
            "reads Lena Orlov; tap Find me; reads 1,660"},
        {"RankingOfAWrongLengthCanBeRead",
            "bridge 3; close; unanswered lbrd; tap Avatar; wait 1; tap Ranks/Medals; wait 1;"
            "tell lbrd,101,pl:1001:1,2000000000,1001;;Captain;;5;;101;;0;;0:0;;0;;1999999999;;0;;1999999999;;0; wait 1;"
            "tell lbrd,101,all:1001:1999999901:2000000000,2000000000; still of 2,000,000,000; tap Find me; wait 1"},
        {"WrongNumbersOfMembersAndMessagesAreHarmless",
            "bridge 3; lead-alliance; reload; wait 2; close; tell-social alli client msg 1000000 i,2003,level,2147483647;"
            "tell-social alli client msg 1000000 l,2003,joined,9223372036854775807;"
            "tell-social alli client msg 1000000 l,2003,seen,9223372036854775807;"
            "tell-social alli client msg 1000000 vp,9223372036854775807,1,TEN,Toll_Office,|,9,as,1;"
            "tell-social alli client msg 1000000 vp,-9223372036854775808,1,TEN,Toll_Office,|,9,as,1;"
            "tell-social conv client 1001/2001 info 0;;1001:Captain:0:en:1:5:;;2001:Ilse_Varga:0:en:1:5:;;5;"
            "tell-social conv client 1001/2003 info 0;;1001:Captain:0:en:1:5:;;2003:Jun_Okafor:0:en:1:5:;;5;"
            "tell-social conv client 1001/2001 mcount 9 2147483647 -9223372036854775808;"
            "tell-social conv client 1001/2003 mcount 9 2147483647 0; wait 1; alliance roster; reads Jun Okafor;"
            "close; people messages; reads Ilse Varga"},
        {"DisabledFriendlyAlliancesLeaveWarAndPeace",
            "bridge 3; lead-alliance; reload; wait 2; close; tell i,1,alliance_friendly_states,0; alliance diplomacy; wait 1;"
            "tap Night Shift; still Declare war; lacks Be friendly"},
        {"WarIsDeclaredOnTheAllianceInTheQuestion",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance diplomacy; wait 1; tap Night Shift; wait 1; tap Declare war;"
            "reads war on Night Shift; tell-social alli client msg 1000000 d,200013; still Toll Office; "
            "still war on Night Shift; lacks war on Toll Office"},
        {"ChosenAllianceIsKeptWhenChangingTabs",
            "level 5; close; alliance join; tap Loud Engines; reads heard at both; tap CreateTab; wait 1; tap JoinTab;"
            "wait 1; reads heard at both"},
        {"ChosenRelationIsKeptWhenChangingTabs",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance diplomacy; wait 1; tap Toll Office; reads ten per cent; wait 1;"
            "tap FeedTab; wait 1; tap DiplomacyTab; wait 1; reads ten per cent"},
        {"LateSearchResultsDoNotReplaceTheRelations",
            "bridge 3; lead-alliance; reload; wait 2; close; latency 3; alliance diplomacy; wait 1; tap Sector; wait 1;"
            "tap Relations; wait 8; reads Night Shift; lacks Pale Owls"},
        {"DisabledDiplomacyHidesDeclaringWar",
            "bridge 3; lead-alliance; reload; wait 2; close; tell i,1,alliance_diplomacy,0; alliance diplomacy; wait 1;"
            "tap Ranking; wait 2; tap Amber Islands; reads Diplomacy; lacks Declare war"},
        {"WarWithADissolvedAllianceCanBeEnded",
            "bridge 3; lead-alliance; reload; wait 2; close; tell-social alli client msg 1000000 t,200999,AllianceRelations;"
            "tell-social alli client msg 1000000 i,200999,stance,1; tell-social alli client msg 1000000 s,200999,target,999;"
            "alliance diplomacy; wait 1; lacks 0 members; tap no longer exists; wait 1; tap Be neutral; wait 1; unanswered alli;"
            "tap yes; tell-social alli client msg 1000000 d,200999; lacks no longer exists"},
        {"PathsInAllianceNoticesAreShownAsText",
            "bridge 3; lead-alliance; reload; wait 2; notices >/s.base; alliance notices; wait 1; reads /s.base"},
        {"OfficerCanMakeAMemberCaptain",
            "bridge 3; lead-alliance; reload; wait 2; alliance-rank 1; wait 1; alliance roster; tap Jun Okafor; tap Actions/Captain;"
            "reads Remove as captain"},
        {"NoticeOfHelpNamesTheWork",
            "bridge 3; join-alliance 11; wait 6; tell v,-1,ah,2002,research,RES_WEA_REB_HUL_GRA_01_02; reads Better slug guns; wait 4;"
            "tell v,-1,ah,2002,repairfleet,Long_Watch; reads Long Watch; wait 4; tell v,-1,ah,1,craft,1; reads An ally helps you"},
        {"RequestForHelpNamesTheCraftedItem",
            "bridge 3; join-alliance 11; wait 3; close; tell-social alli client msg 11 t,7001,AlliancePlayerActivity;"
            "tell-social alli client msg 11 s,7001,owner,2003; tell-social alli client msg 11 s,7001,activityName,craft;"
            "tell-social alli client msg 11 s,7001,moduleClass,MOD_REB_WOR_01;"
            "tell-social alli client msg 11 s,7001,activityClass,RECIPE_TOK_BOX_01; alliance help; reads Crafting: Tinker's crate;"
            "tell-social alli client msg 11 t,7002,AlliancePlayerActivity; tell-social alli client msg 11 s,7002,owner,2003;"
            "tell-social alli client msg 11 s,7002,activityName,refitship; tell-social alli client msg 11 s,7002,moduleClass,ShipFactoryA;"
            "tell-social alli client msg 11 s,7002,activityClass,HUL_REB_LBR_MET_01; reads Refit: Pike"},
        {"FullListOfBlockedPlayersIsReported",
            "bridge 3; close; person 2006; wait 1; tap Block; wait 1; tap yes; wait 1; tell-chat full list 1:a:0;"
            "reads can't block any more"},
        {"MembersMedalsAreUpdatedAfterMidnight",
            "bridge 3; neighbours; date 8 12; join-alliance 11; wait 3; close; alliance roster; reads 2,138; date 9 12;"
            "reads 2,152"},
        {"PromotedMemberIsShownAsOfficer",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance roster; tap Jun Okafor; reads Member</b> · Level 9;"
            "tap Promote; wait 1; tap Buttons/yes; reads Officer</b> · Level 9; wait 1; lacks Member</b> · Level 9"},
        {"ListOfPossibleLeadersFollowsTheMembers",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance roster; tap Captain; tap Hand over; reads Choose a leader;"
            "still Jun Okafor; tell-social alli client msg 1000000 d,2003; lacks Jun Okafor; still Mina Sarr;"
            "tell-social alli client msg 1000000 hs; still Choose a leader; leave-alliance;"
            "lacks Choose a leader"},
        {"RankWithoutNameIsNamedByItsLevel",
            "bridge 3; lead-alliance; reload; wait 2; close; tell-social alli client msg 1000000 t,9,AllianceRank;"
            "tell-social alli client msg 1000000 i,9,level,1; tell-social alli client msg 1000000 s,2003,rank,9;"
            "alliance roster; tap Jun Okafor; reads Officer"},
        {"RankWithoutDataIsThatOfAMember",
            "bridge 3; lead-alliance; reload; wait 2; close; tell-social alli client msg 1000000 t,9,AllianceRank;"
            "tell-social alli client msg 1000000 s,2003,rank,9; alliance roster; tap Jun Okafor; reads Member</b> · Level 9"},
        {"RankSentLaterReplacesThatOfAMember",
            "bridge 3; lead-alliance; reload; wait 2; close; tell-social alli client msg 1000000 s,2003,rank,77; alliance roster;"
            "tap Jun Okafor; reads Member</b> · Level 9; tell-social alli client msg 1000000 t,77,AllianceRank;"
            "tell-social alli client msg 1000000 i,77,level,1; reads Officer</b> · Level 9"},
        {"OnlyListedRequestsToJoinAreCounted",
            "bridge 3; lead-alliance; reload; wait 2; close; tell-social alli client msg 1000000 t,300777,AllianceInvite;"
            "tell-social alli client msg 1000000 s,300777,target,2044; alliance requests; reads Felix Rowe; lacks 3"},
        {"RefusedAllianceNoticeIsReportedAfterClosing",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance notices; wait 1; tap EditBoard; write Soup; latency 1;"
            "notices Somebody was here; tap OK; wait 0.5; close; reads Somebody else has just changed the notices"},
        {"RankingShowsTheRelationToAnAlliance",
            "bridge 3; lead-alliance; reload; wait 2; close; tap Avatar; wait 1; tap Medals; wait 1; tap Alliances; wait 2;"
            "tap Amber Islands; reads Neutral; tap Actions/War; wait 1; tap Buttons/yes; reads At war"},
        {"NewLevelMentionsAlliancesOnlyIfTheyCanBeJoined",
            "close; level 2; tell vp,1893456000000,1,|,-1,lu,2,1; wait 3; lacks You can join an alliance;"
            "bridge 3; close; level 2; tell vp,1893456000001,1,|,-1,lu,2,1; reads You can join an alliance"},
        {"InvitationCanBeDeclinedBelowTheMinimumLevel",
            "bridge 3; level 5; neighbours; reload; wait 2; close; tell i,1,min_alliance_level,9; alliance invitations; wait 1;"
            "reads Join at level 9; tap Answers/DeclineOnly; reads No invitations"},
        {"InvitationOfADissolvedAllianceCanBeDeclined",
            "bridge 3; level 5; neighbours; reload; wait 2; close; tell i,1,min_alliance_level,9; alliance invitations; wait 1;"
            "tell-social alli client none 11; wait 1; tap Decline; reads No invitations"},
        {"MemberWithoutRankIsAPlainMember",
            "bridge 3; lead-alliance; reload; wait 2; close; tell-social alli client msg 1000000 t,2050,AllianceMember;"
            "tell-social alli client msg 1000000 s,2050,playerId,2050; tell-social alli client msg 1000000 s,2050,name,Una_Bird;"
            "alliance roster; tap Una Bird; reads Member</b> · Level 0; reads Make officer"},
        {"InvitationIsAnsweredOnceOnASlowServer",
            "bridge 3; level 5; neighbours; reload; wait 2; close; alliance invitations; wait 1; latency 3;"
            "tap Invitation/Decline; reads Waiting for the server; try Invitation/Accept; wait 7; reads No invitations;"
            "lacks Not there any more"},
        {"AcceptingAMemberOnASlowServerIsShownAsWaiting",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance requests; wait 1; latency 3; tap Accept; reads Waiting for the server"},
        {"BlockingASenderOnASlowServerIsAskedOnce",
            "bridge 3; letters 3; reload; wait 2; close; people messages; wait 1; tap Oona; wait 1; latency 3;"
            "tap About/Block; wait 1; tap Buttons/yes; reads Waiting for the server; tap About/Block; lacks Do you want to block;"
            "wait 7; lacks Oona"},
        {"FriendRequestOnASlowServerIsShownAsWaiting",
            "bridge 3; person 2005; wait 1; latency 3; tap Add friend; reads Waiting for the server; reads You have sent a friend"},
        {"NewNameOnASlowServerIsShownAsWaiting",
            "tap Avatar; tap NameLine/Rename; wait 1; enter Called/Name X; wait 2; latency 3; tap Answers/Accept;"
            "reads Waiting for the server; wait 7; lacks Waiting for the server; still CaptainX"},
        {"EndingAFriendshipOnASlowServerIsShownAsWaiting",
            "bridge 3; wait 1; friends 5; wait 2; close; people friends; wait 1; latency 3; tap Actions/Unfriend; wait 1;"
            "tap Buttons/yes; reads Waiting for the server; tap Friend 7003; wait 1; lacks Waiting for the server"},
        {"UnsavedSettingsAreReported",
            "tap Avatar; wait 1; service set_settings refused; tap Notifications; wait 1; tap Switches/Combat;"
            "reads couldn't be saved"},
        {"AllianceNoticeOnASlowServerIsShownAsWaiting",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance notices; wait 1; latency 3; tap EditAnnouncement; write Soup;"
            "tap OK; reads Waiting for the server; lacks Waiting for the server; still Soup"},
        {"LeavingAnAllianceOnASlowServerIsAskedOnce",
            "bridge 3; join-alliance 11; sleep 4000; live; wait 3; close; alliance overview; wait 1; latency 3; tap Leave;"
            "tap Buttons/yes; reads Waiting for the server; tap About/Leave; wait 1; lacks Do you want to leave; reads Create one"},
        {"DoubleTapOnAPrizeOpensNothingElse",
            "invited 3; wait 1; close; tap Avatar; wait 1; tap Invite; wait 2; latency 3; tap PrizeRow(Clone)/Claim; wait 1;"
            "tap PrizeRow(Clone)/Claim; wait 1; lacks What buildings and ships are made of"},
        {"OlderMessageShowsItsDate",
            "bridge 3; letters 9; reload; wait 2; close; people messages; wait 1; tap Asha; reads 2026/12/25  15:00"},
        {"QuestionAboutAFriendlyAllianceDoesNotEndANewWar",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance diplomacy; wait 1; tap Night Shift; wait 1; tap Be neutral;"
            "wait 1; tell-social alli client msg 1000000 i,200013,stance,1; wait 1; tap Buttons/yes;"
            "reads your alliance's relations with Night Shift; tap OK; still Night Shift\n8 members\nAt war"},
        {"SearchTextForNamesIsNotUsedForTags",
            "level 5; close; alliance join; wait 1; tap NameWay; wait 1; write Lampion; tap TagWay; lacks Lampion"},
        {"SupportFormKeepsTheEmailAddress",
            "support; wait 1; enter Email a@b.de; key 27; wait 1; support; wait 1; reads a@b.de"},
        {"SupportFormKeepsTheChosenSubject",
            "support; wait 1; tap A payment; enter Email a@b.de; enter Content/Subject Coins; enter Description Where are they?;"
            "key 27; wait 1; support; wait 1; tap Answers/Send; reads has received your message"},
        {"ExpiredRequestToJoinCanBeRepeated",
            "level 5; close; alliance join; wait 1; tap Quiet Garden; tell t,990,BaseAllianceInviteRequest;"
            "tell s,990,alliance,12; tell f,990,remainingTime,4; reads Request sent; lacks Request sent; tap Ask to join; reads Request sent"},
        {"LongNamesInTheChatCoverNothing",
            "bridge 3; join-alliance 11; wait 2; close; say Alliance Hi; wait 1;"
            "tell-chat aln_11 say b1@2003:WWWWWWWWWWWWWWWWWWWWWWWW:REGULAR:LAMP@0:1@de@@Guten Tag;"
            "tell-chat aln_11 say b1@2003:WWWWWWWWWWWWWWWWWWWWWWWW:REGULAR:LAMP@0:1@de@en@Good day; tap Translated;"
            "reads My chat language"},
        {"ChatShowsRanksAndMarksPrivateMessages",
            "wait 4; tell-chat map_100 say b1@2003:Ilse_Varga:REGULAR:LAMP@@en@@Psst; reads to you Psst; press 22 388; reads Regular"},
        {"RefusedSettingsCanBeRequestedAgain",
            "service get_settings refused; tap Avatar; tap Notifications; wait 1; reads does not answer;"
            "service get_settings usual; tap Try again; reads Full mines; service get_validlinks refused; tap Account; wait 1;"
            "reads does not answer"},
        {"FullAllianceCannotBeAskedForAPlace",
            "bridge 3; level 5; close; tap Avatar; wait 1; tap Medals; wait 1; tap Alliances; wait 1; tap Pale Bells;"
            "reads This alliance is full; tap Answers/Ask; wait 1; lacks You couldn't join"},
        {"FullAllianceCannotInviteFromAMap",
            "bridge 3; lead-alliance; fill-alliance; event-day 3; reload; wait 2; close; go 101; object Milo; wait 1; tap Invite;"
            "still Your alliance is full; lacks Invited"},
        {"NewMemberIsShownOnTheMapAtOnce",
            "bridge 3; lead-alliance; event-day 3; reload; wait 2; close; go 101; object Milo; tap Invite; wait 1; object Milo;"
            "reads [TIN] Milo Santos; tap Alliance; reads Tin Whistles"},
        {"NewTagOfTheAllianceIsShownOnTheMapAtOnce",
            "bridge 3; lead-alliance; event-day 3; reload; wait 2; set Coins 500; close; go 101; alliance overview; wait 1; tap Edit; wait 1;"
            "enter Changes/TagField LAN; reads Available; tap OK; wait 1; tap Confirm; wait 1; close; object Mina;"
            "reads [LAN] Mina Sarr"},
        {"UnchangedNameOfAnAllianceCostsNothing",
            "bridge 3; lead-alliance; reload; wait 2; set Coins 500; close; alliance overview; wait 1; tap Edit; wait 1;"
            "enter Changes/NameField Tin Whistles; reads Your alliance has this name already; wait 2; tap OK; wait 1; lacks Confirm;"
            "still Your alliance has this name already"},
        {"MembershipIsAsLongInTheListAsInTheFeed",
            "bridge 3; join-alliance 11; wait 1; close; alliance roster; wait 1; tap Jun Okafor; reads 10d;"
            "tap FeedTab; reads 10d ago"},
        {"TimesInTheAllianceFeedAreUpdated",
            "bridge 3; lead-alliance; reload; wait 2; close; tap Alliance; wait 1; tap FeedTab; reads just now; wait 200; reads 3m ago"},
        {"TimesOfMessagesAreUpdated", "letters 1; wait 1; people messages; reads just now; wait 200; lacks just now"},
        {"LostLeadershipClosesTheAllianceForm",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance overview; wait 1; tap Edit; wait 1; reads A new name; alliance-rank 2;"
            "lacks A new name"},
        {"LeaderCanStepDownWithoutAMemberCount",
            "bridge 3; lead-alliance; reload; wait 2; close; tell-social alli client msg 1000000 i,1,members,0; alliance roster;"
            "tap Captain; reads Hand over leadership"},
        {"PlainMembersCanOnlySuggestPlayers",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance requests; tap Milo Santos; wait 1; tap Decline; wait 1; close; alliance-rank 2;"
            "go 101; object Milo; wait 1; tap Invite; reads Suggested as new member; lacks Invited;"
            "lacks Not your decision;"
            "close; object Milo; wait 1; tap Invite; lacks Not your decision; alliance-rank 0; wait 1; alliance requests;"
            "reads Milo Santos\nSuggested as new member"},
        {"UnansweredInvitationIsReported",
            "bridge 3; lead-alliance; reload; wait 2; close; go 101; object Pell Hadrin; wait 1; silence; tap Invite; reads No answer"},
        {"RefusedInvitationIsNotShownAsSent",
            "bridge 3; lead-alliance; reload; wait 2; close; go 101; object Pell Hadrin; wait 1; unanswered alli; tap Invite; wait 1;"
            "tell v,16,ad,adipf; tap OK; wait 12; lacks Invited; object Pell Hadrin; reads Scan their storage; lacks Invited"},
        {"ChangingAlliancesReplacesTheListOfMembers",
            "join-alliance 11; wait 2; close; tell s,16,allianceId,999; tell-social alli client msg 999 t,9001,AllianceInfo;"
            "tell-social alli client msg 999 s,9001,name,Newer Ones; tell-social alli client msg 999 t,9005,AllianceRank;"
            "tell-social alli client msg 999 i,9005,level,2; tell-social alli client msg 999 t,9003,AllianceMember;"
            "tell-social alli client msg 999 s,9003,playerId,1001; tell-social alli client msg 999 s,9003,name,Zed;"
            "tell-social alli client msg 999 s,9003,rank,9005;"
            "alliance roster; reads Oona Brack; tell-social alli client msg 999 hs; lacks Oona Brack; still Newer Ones; reads Zed"},
        {"AllianceShowsTheMedalsOfToday",
            "join-alliance 11; wait 2; close; tell-social alli client msg 11 i,1,medals,77; alliance overview; reads Strongest; lacks 77"},
        {"ServerDecidesWhoMayRemoveMembers",
            "bridge 3; lead-alliance; reload; wait 2; close; tell-social alli client msg 1000000 i,2,permissions.private,59; alliance roster;"
            "tap Jun Okafor; tap Actions/Kick; wait 1; tap yes; lacks Jun Okafor; alliance feed; reads Jun Okafor was removed"},
        {"MaintenanceIsExplainedAfterTheBattle",
            "fast-fleets; close; fight FLT_02; battle; tell i,26,active,1; tell v,26,mt,0,600,900; reads Maintenance soon; wait 1;"
            "lacks Call your fleets back; leave; reads Call your fleets back"},
        {"MaintenanceNamesItsSectors",
            "mission MIS_NAV_TEC_13; close; tell s,26,sectorNotifTheme,; tell i,26,sectorActive,1;"
            "tell v,26,smt,0,600,900,700:55,0; reads Orrin; reads Closes in"},
        {"MaintenanceOfASectorIsExplainedBesideThatOfTheGame",
            "mission MIS_NAV_TEC_13; close; tell s,26,sectorNotifTheme,; tell i,26,active,1; tell i,26,sectorActive,1;"
            "tell s,26,announcePopupTheme,MAINT_POPUP_THEME_MAINT_ANNOUNCE; tell v,26,mt,0,600,900; tap OK; wait 1;"
            "tell s,26,sectorAnnouncePopupTheme,MAINT_POPUP_THEME_MAINT_SECTOR_ANNOUNCE; tell v,26,smt,0,600,900,700,0; wait 2;"
            "tap OK; wait 1; tap Closes in; wait 1; lacks The servers will close soon; tap OK; reads Maintenance soon"},
        {"MaintenanceOfASectorIsExplainedAfterThatOfTheGame",
            "mission MIS_NAV_TEC_13; close; tell s,26,sectorNotifTheme,; tell i,26,active,1; tell i,26,sectorActive,1;"
            "tell s,26,announcePopupTheme,MAINT_POPUP_THEME_MAINT_ANNOUNCE;"
            "tell s,26,sectorAnnouncePopupTheme,MAINT_POPUP_THEME_MAINT_SECTOR_ANNOUNCE; tell v,26,mt,0,600,900;"
            "tell v,26,smt,0,600,900,700,0; wait 2; reads The servers will close soon; tap OK; reads This sector will close soon"},
        {"MaintenanceOfASectorOutlastsThatOfTheGame",
            "mission MIS_NAV_TEC_13; close; tell s,26,sectorNotifTheme,; tell i,26,active,1; tell i,26,sectorActive,1;"
            "tell s,26,announcePopupTheme,MAINT_POPUP_THEME_MAINT_ANNOUNCE; tell v,26,mt,0,600,900; tap OK; wait 1;"
            "tell s,26,sectorAnnouncePopupTheme,MAINT_POPUP_THEME_MAINT_SECTOR_ANNOUNCE; tell v,26,smt,0,600,900,700,0; wait 2;"
            "tell i,26,active,0; wait 1; tap OK; reads Closes in"},
        {"CancelledMaintenanceIsNoLongerShown",
            "close; tell i,26,active,1; tell i,26,sectorActive,1; tell v,26,mt,0,600,900; reads Call your fleets back;"
            "tell i,26,active,0; lacks Call your fleets back; tap Build"},
        {"ApproachingMaintenanceIsExplainedOnce",
            "close; tell s,26,combatPopupTheme,MAINT_POPUP_THEME_MAINT_COMBAT; tell i,26,active,1; tell v,26,mt,0,3,900;"
            "reads Call your fleets back; reads start a new battle; wait 1; tap OK; wait 1; tap Build"},
        {"MaintenanceOfManySectorsFitsIntoItsNotice",
            "mission MIS_NAV_TEC_13; close; tell s,26,sectorNotifTheme,; tell i,26,sectorActive,1;"
            "tell v,26,smt,0,600,900,700:800:900:1000:1100,0; reads Orrin, Mirror and 2 more;"
            "tell v,26,smt,0,600,900,100:900:1000:1100,0; reads Kessar Reach and 3 more"},
        {"AllianceTextCanHaveAMinimumLength",
            "level 20; tell i,BaseAlliance,descLengthMin,10; alliance create; enter NameField Tin Whistles; enter TagField TIN;"
            "still At least 10 letters; enter Founding/Text We whistle on Sundays; lacks At least 10 letters; tap Found; reads Overview"},
        {"ForcedMoveIsListedAmongNewsOfTheBase",
            "bridge 3; close; tell vp,5,1,|,-1,rlf,Somewhere; tap Avatar; wait 1; tap What happened; tap Kinds/Ships;"
            "lacks had to be moved; tap Kinds/Base; reads had to be moved"},
        {"ResearchOfACommanderIsListedAmongNewsOfTheBase",
            "bridge 3; close; tell vp,5,1,|,33,rc,RES_CMD_REB_02; tap Avatar; wait 1; tap What happened; wait 1; tap Kinds/Base;"
            "still Researched: A second commander"},
        {"DeclinedRequestDisappearsWithoutAServerAnswer",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance requests; unanswered alli; tap Felix Rowe; tap Answers/Decline;"
            "lacks Felix Rowe; still Milo Santos; wait 12; lacks No answer yet"},
        {"MissingDataOfAnAllianceIsNotInvented",
            "bridge 3; join-alliance 11; wait 3; close; tell-social alli client msg 11 s,1,language,; tell-social alli client msg 11 s,2003,seen,0;"
            "alliance roster; tap Jun Okafor; lacks Last seen; lacks just now; alliance overview; reads Open to all;"
            "lacks Not available; tell-social alli client msg 11 t,7001,AlliancePlayerActivity;"
            "tell-social alli client msg 11 s,7001,owner,2003; tell-social alli client msg 11 s,7001,activityName,upgrade;"
            "tell-social alli client msg 11 s,7001,activityClass,MOD_REB_TUR_01; reads Working; lacks /objects"},
        {"BlockedPlayerIsNoLongerAFoe",
            "bridge 3; close; person 2003; wait 1; tap Add foe; tap Buttons/yes; reads Remove foe; wait 1;"
            "tap Actions/Ignore; tap Buttons/yes; reads Unblock; lacks Remove foe"},
        {"SearchExplainsWhyFoesCannotBeBefriended",
            "bridge 3; close; person 2003; wait 1; tap Add foe; tap Buttons/yes; reads Remove foe; wait 1; close; people add;"
            "enter Number 2003; tap FindButton; reads One of your foes; lacks Add friend; wait 1; tap Actions/Profile; wait 1;"
            "tap Block; tap Buttons/yes; reads You blocked this player"},
        {"FoeMustBeForgivenBeforeAFriendRequest",
            "bridge 3; close; person 2003; wait 1; tap Add foe; tap Buttons/yes; reads One of your foes; wait 1;"
            "tap Add friend; wait 1; lacks You have sent a friend; tap Remove foe; wait 1; tap Add friend; reads You have sent a friend"},
        {"WhatIsTypedAfterATapOnTheChatGivesNoOrders",
            "wait 4; press 20 387; wait 1; type 1 question; reads 1 question; tap Send; wait 1; type 2 quick ones; reads 2 quick ones"},
        {"WhatIsTypedWhileTheReadersChangeGivesNoOrders",
            "bridge 3; join-alliance 11; wait 2; close; say Alliance Soup; wait 1; press 20 387; wait 1; type 8; tell i,1,alliances,0; wait 1;"
            "type 1 question; wait 1; lacks question; lacks In space; tap Write a message; type So; press 200 600; type up; reads Soup"},
        {"WhatIsTypedAfterADialogHasHiddenTheChatIsForTheChat",
            "wait 4; press 20 387; wait 1; type Soup; broadcast All well; reads All well; wait 1; key 13; lacks All well; wait 1;"
            "type 1 question; reads Soup1 question; lacks In space"},
        {"ReturnKeySendsALineAfterATapBesideTheField",
            "wait 4; press 20 387; wait 1; type Soup; press 200 600; wait 1; key 13; reads Soup\nSector"},
        {"WhatIsTypedWhenALetterClosesGivesNoOrders",
            "letters 1; reload; wait 3; close; people messages; wait 1; tap Line/Answer; type Soup; close; type 1 quick one; lacks Launch;"
            "type 1; reads Launch"},
        {"RepeatedKeyGivesAnOrderAfterALetterHasClosed",
            "letters 1; reload; wait 3; close; people messages; wait 1; tap Line/Answer; type Soup; close; type 1; type 1; type 1; type 1;"
            "reads Launch"},
        {"BackKeyClosesAProfileBeforeTheChatBehindIt",
            "wait 4; press 20 387; wait 1; tell-chat map_100 say b1@2003:Ilse_Varga@0:1@en@@Hello; wait 1; tap Ilse Varga; reads Add foe;"
            "wait 1; key 27; lacks Add foe; still Write a message"},
        {"JoiningAGroupIsShownOnAllTabs", "wait 4; say Sector /join Lamps; reads You have joined the group Lamps"},
        {"MemberOfAGroupReadsHowToLeaveItFirst",
            "wait 4; say Sector /join Lamps; wait 1; say Group /join Tea; reads /leave"},
        {"UnansweredRankingCanBeRequestedAgain",
            "bridge 3; close; unanswered lbrd; tap Avatar; wait 1; tap Ranks/Medals; wait 12; reads does not answer;"
            "unanswered nothing; tap To the top; reads Lena Orlov"},
        {"GroupTabWithoutAGroupNamesNoReaders",
            "wait 4; tap ChatHandle; wait 1; reads Everybody here; tap GroupTab; lacks Everybody here;"
            "say Group /join Lamps; reads Everybody here"},
        {"MovingClearsUnreadMessagesOfTheOldPlanet",
            "wait 4; tell-chat map_101 say b1@2003:Ilse_Varga@0:1@en@@Hello; say Sector Hi; reads Planet\n1;"
            "tell-chat map_101 leave x; tell-chat map_102 join ok; reads Planet\nGroup"},
        {"JoiningAChannelTwiceKeepsItsMessages",
            "wait 4; say Sector Soup at nine; wait 1; tell-chat map_100 join ok; still Soup at nine"},
        {"LateGoodbyeOfTheOldPlanetKeepsTheNewChannel",
            "wait 4; tell-chat map_102 join ok; tell-chat map_101 leave x; say Planet Hello; wait 1; lacks You are in no chat channel"},
        {"AnnouncementDoesNotReplaceThePreviousOne",
            "wait 4; say Sector Hi; wait 1; tell-chat map_100 say 0@0:0@2:0@@@The gate closes at nine;"
            "tell-chat map_100 say 0@0:0@2:0@@@The gate is closed; reads The gate is closed; reads The gate closes at nine"},
        {"SharedTargetUnderAttackAsksForHelp",
            "fast-fleets; bridge 3; close; go 101; object Scout; tap Attack; battle; tough-ships; leave; wait 1; tap ChatHandle; wait 1;"
            "share Scout; reads Who will finish this battle with me"},
        {"PlaceInTheChatAsksBeforeLeavingABattle",
            "fast-fleets; bridge 3; close; fight BASE_2; battle; tough-ships; say Sector Hi; wait 1;"
            "tell-chat map_100 say b1@2003:Ilse_Varga@0:1@en@@Look at 101,128,3; wait 1; tap-chat Pin; wait 1; tap Stay; reads Retreat"},
        {"SharedReplayIsAnnouncedAsABattle",
            "wait 4; tell-chat map_100 say b1@2003:Ilse_Varga@0:1@en@@{\"r\":\"a-1\",\"p\":[\"Thornback pack\"]};"
            "reads A battle to watch: Ilse Varga against Thornback pack"},
        {"PlaceInAChatMessageShowsItsName",
            "wait 4; tell-chat map_100 say b1@2003:Ilse_Varga@0:1@en@@Look at 101,128,3; reads Look at Aurelle"},
        {"InvitationOfAMissingAllianceCanBeDeclined",
            "level 5; tell t,990,BaseAllianceIncomingInvite; tell s,990,alliance,987654; alliance invitations; wait 1;"
            "reads This alliance no longer exists; tap Refuse"},
        {"FriendRequestToAFullListIsReported",
            "bridge 3; close; person 2003; wait 1; unanswered friend; tap Add friend; tell-social friend client 1001/2003 info"
            " 0;;1001:1:0:Captain:0|0|0:5:0:0:0;;2003:-4:0:Jun_Okafor:0|0|0:5:0:0:0; reads This player's list of friends is full"},
        {"RefusalSentTwiceStaysReadable",
            "bridge 3; close; person 2003; wait 1; unanswered friend; tap Add friend; tell-social friend client 1001/2003 info"
            " 0;;1001:1:0:Captain:0|0|0:5:0:0:0;;2003:-1:0:Jun_Okafor:0|0|0:5:0:0:0; reads Your friend request was declined; wait 1;"
            "tell-social friend client 1001/2003 info 0;;1001:1:0:Captain:0|0|0:5:0:0:0;;2003:-1:0:Jun_Okafor:0|0|0:5:0:0:0;"
            "still Your friend request was declined"},
        {"BlockingAPlayerRemovesTheirRequest",
            "bridge 3; close; tell-social friend client 1001/2003 info"
            " 0;;2003:1:600:Jun_Okafor:0|0|0:5:0:0:0;;1001:0:600:Captain:0|0|0:5:0:0:0; people requests; tap Block; wait 1;"
            "tap yes; wait 1; person 2003; reads Unblock"},
        {"BlockingAPlayerTakesBackTheOwnRequest",
            "bridge 3; close; person 2003; wait 1; tap Add friend; reads You have sent a friend; wait 1; tap Actions/Ignore; wait 1;"
            "tap yes; reads Unblock; lacks You have sent a friend; lacks Cancel request; close; people friends; lacks Jun Okafor"},
        {"BlockingAProfileRemovesItsRequest",
            "bridge 3; close; other name Ben; other person 1001; other tap Add friend; other reads You have sent a friend; person 1002;"
            "reads Accept; tap Actions/Ignore; wait 1; tap Buttons/yes; reads Unblock; lacks Accept; close;"
            "people requests; reads You have no requests to answer; lacks Ben"},
        {"BlockedPlayerReadsWhyTheyCannotWrite",
            "bridge 3; close; other name Ben; person 1002; wait 1; tap Actions/Ignore; wait 1; tap Buttons/yes;"
            "reads Unblock; other person 1001; other wait 1; other tap Actions/Write;"
            "other reads has blocked you"},
        {"TwoWithdrawnRequestsAreBothReported",
            "bridge 3; wait 1; close; unanswered friend; tell-social friend client 1001/2003 info"
            " 0;;2003:1:600:Jun_Okafor:0|0|0:5:0:0:0;;1001:0:600:Captain:0|0|0:5:0:0:0;;0; tell-social friend client 1001/2005 info"
            " 0;;2005:1:600:Mina_Sarr:0|0|0:5:0:0:0;;1001:0:600:Captain:0|0|0:5:0:0:0;;0; people requests; wait 1;"
            "tap Mina Sarr; wait 1; tap Actions/Accept; wait 1; tap Jun Okafor; wait 1; tap Actions/Accept; wait 1;"
            "tell-social friend client 1001/2003 info 0;;2003:-1:600:Jun_Okafor:0|0|0:5:0:0:0;;1001:1:600:Captain:0|0|0:5:0:0:0;;0;"
            "tell-social friend client 1001/2005 info 0;;2005:-1:600:Mina_Sarr:0|0|0:5:0:0:0;;1001:1:600:Captain:0|0|0:5:0:0:0;;0;"
            "reads Mina Sarr has taken back; wait 1; tap OK; reads Jun Okafor has taken back"},
        {"AcceptingWithAFullListOfFriendsIsReported",
            "bridge 3; close; unanswered friend; tell-social friend client 1001/2003 info"
            " 0;;2003:1:600:Jun_Okafor:0|0|0:5:0:0:0;;1001:0:600:Captain:0|0|0:5:0:0:0; people requests; tap Accept;"
            "tell-social friend client 1001/2003 info 0;;2003:1:600:Jun_Okafor:0|0|0:5:0:0:0;;1001:-4:600:Captain:0|0|0:5:0:0:0;"
            "reads Your list of friends is full"},
        {"InvitationThatWasReadIsNoLongerNew",
            "level 5; close; tell t,990,BaseAllianceIncomingInvite; tell s,990,alliance,15; tell v,990,iv; reads Invitations: 1;"
            "unanswered c; alliance invitations; reads New invitation; close; lacks Invitations: 1"},
        {"UnreadInvitationIsAnnouncedInTheNextSession",
            "bridge 3; level 5; neighbours; reload; reads Invitations: 1; tap Invitations: 1; reads Lamp Lighters; close;"
            "lacks Invitations: 1; wait 2; reload; wait 4; lacks Invitations: 1"},
        {"ReadInvitationIsNotNewWhenReopened",
            "bridge 3; level 5; neighbours; reload; wait 2; close; alliance invitations; reads New invitation; close; wait 1;"
            "alliance invitations; reads Lamp Lighters; wait 1; lacks New invitation"},
        {"WithdrawnInvitationKeepsTheSelectedAlliance",
            "level 5; close; unanswered c; tell t,990,BaseAllianceIncomingInvite; tell s,990,alliance,11;"
            "tell t,991,BaseAllianceIncomingInvite; tell s,991,alliance,15; alliance invitations; wait 1; tap Quiet Garden;"
            "reads greenhouse; tell v,991,d; still greenhouse; reads Ask to join; tap Lamp Lighters;"
            "reads always soup; lacks greenhouse"},
        {"InvitationShowsItsAllianceLater",
            "level 5; unanswered c; tell t,989,BaseAllianceIncomingInvite; tell s,989,alliance,11; alliance invitations;"
            "tell t,990,BaseAllianceIncomingInvite; wait 1; tell s,990,alliance,15; reads Quiet Garden"},
        {"LostConnectionKeepsTheFormOfANewAlliance",
            "level 30; close; alliance create; wait 1; enter NameField Glass Herons; enter TagField GLH; wait 1; cut;"
            "tap Connect again; live; alliance create; reads GLH; wait 2; tap Create it; reads Overview"},
        {"AllianceTextFromAnotherDeviceIsNotOverwritten",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance overview; wait 1; tap Edit; wait 1;"
            "tell-social alli client msg 1000000 s,1,description,We hum by now; wait 1; tap Anyone can join; tap OK;"
            "reads Open to all; still We hum by now; lacks We whistle"},
        {"RenamedAllianceEndsTheWaitingOrder",
            "bridge 3; lead-alliance; reload; wait 2; close; set Coins 200; alliance overview; wait 1; tap Edit; wait 1;"
            "enter NameField Brass Whistles; wait 2; unanswered alli; tap Answers/Accept; wait 1; tap Buttons/Confirm;"
            "reads Waiting for the server; tell-social alli client msg 1000000 s,1,name,Brass Whistles; lacks Your alliance;"
            "still Brass Whistles; wait 12; lacks No answer yet"},
        {"ChosenNeighbourIsFoundAgainInTheirList",
            "bridge 3; close; person 2020; wait 1; tap MoveThere; still Tariq Haddad; tap Friends; wait 2;"
            "lacks Tariq Haddad; tap New neighbours; reads Tariq Haddad"},
        {"LateAnswerStillAsksWhetherToMoveTheBase",
            "bridge 3; lead-alliance; event-day 2; wait 1; close; person 2020; wait 1; tap MoveThere; wait 1; latency 14; tap Move here;"
            "wait 11; reads No answer yet; wait 5; lacks No answer yet; reads Do you want to move your base"},
        {"BattleExplainsWhyTheBaseCannotMove",
            "bridge 3; close; fight FLT_02; battle; wait 1; person 2020; wait 1; tap MoveThere; reads Call your fleets back;"
            "lacks Go there; tap OK; wait 1; leave"},
        {"AllyIsNotListedAmongFriendsToMoveTo",
            "bridge 3; lead-alliance; reload; wait 2; close; person 2020; wait 1; tap MoveThere; reads Mina Sarr; tap Friends; wait 2;"
            "lacks Tariq Haddad"},
        {"SupportMessageIsConfirmedAfterALostConnection",
            "support; wait 1; enter Email jo@example.com; tap A payment; enter Content/Subject Coins;"
            "enter Description Where are they?; latency 2; tap Send; wait 0.2; cut; reads Connection lost;"
            "reads has received your message"},
        {"OldRequestDoesNotAnswerTheFoundingOfAnAlliance",
            "level 20; tell t,991,BaseAllianceInviteRequest; tell s,991,alliance,15; tell f,991,remainingTime,400;"
            "alliance create; enter NameField Tin Whistles; enter TagField TIN; wait 2; unanswered alli; tap Found; wait 1;"
            "tell f,991,remainingTime,500; wait 4; reads No answer yet"},
        {"RepeatedRequestToJoinIsAnsweredByTheOldOne",
            "level 5; alliance join; tap Quiet Garden; wait 1; tell t,991,BaseAllianceInviteRequest;"
            "tell s,991,alliance,15; tell f,991,remainingTime,0; unanswered alli; wait 1; tap Ask to join;"
            "tell f,991,remainingTime,500; wait 12; lacks No answer yet; lacks Ask to join"},
        {"UnchangedAnnouncementDoesNotOverwriteANewOne",
            "bridge 3; lead-alliance; reload; wait 2; close; tell-social alli client msg 1000000 s,1,announce,Soup at eight;"
            "alliance notices; wait 1; tap EditAnnouncement; wait 1;"
            "tell-social alli client msg 1000000 s,1,announce,Soup at nine; tap OK; wait 1; reads Soup at nine"},
        {"EmailAddressFromAnotherDeviceIsKept",
            "close; service get_settings {\"email\": \"new@example.com\"}; tap Avatar; wait 1; try Not now; tap Notifications;"
            "reads new@example.com"},
        {"NoticeOfWarLeadsToTheAllianceThatDeclaredIt",
            "bridge 3; lead-alliance; reload; wait 2; close;"
            "tell-social alli client msg 1000000 vp,1893456000000,1,FERN,Quiet_Garden,|,9,as,1; tap Quiet Garden;"
            "reads Request to join; wait 1; tap Declare war; reads war on Quiet Garden; close;"
            "tell-social alli client msg 1000000 vp,1893456000001,1,TEN,Toll_Office,|,9,as,1; tap Toll Office; wait 1;"
            "reads Be friendly"},
        {"ChangedRelationReplacesItsNotice",
            "bridge 3; lead-alliance; reload; wait 2; close;"
            "tell-social alli client msg 1000000 vp,1893456000000,1,FERN,Quiet_Garden,|,9,as,1; reads At war with you;"
            "tell-social alli client msg 1000000 vp,1893456000001,1,FERN,Quiet_Garden,|,9,as,3; reads New friends;"
            "lacks At war with you; leave-alliance; lacks New friends"},
        {"NoticeOfARequestLeadsToTheApplicant",
            "bridge 3; lead-alliance; reload; wait 2; close; tell-social alli client msg 1000000 v,102038,ivr; tap Wants to join; wait 1;"
            "tap Decline; lacks Milo Santos; still Felix Rowe"},
        {"WithdrawnRequestSelectsNoOtherApplicant",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance requests; wait 1; tap Milo Santos; wait 1;"
            "tell-social alli client msg 1000000 d,102038; reads Select a player from the list; lacks Decline; tap Felix Rowe; tap Decline;"
            "lacks Felix Rowe"},
        {"ConversationWithoutDataKeepsAllNotices",
            "bridge 4; close; tell-social conv client 1001/2099 info 0; still Beginner"},
        {"DeletedConversationSelectsNoOtherOne",
            "bridge 3; letters 4; reload; wait 2; close; people messages; wait 1; tap Ilse Varga; wait 1; write Dear Ilse;"
            "tell-social conv client 1001/2001 info 0;;1001:Captain:0:en:-1:5:;;2001:Ilse_Varga:0:en:1:5:;;5; reads Select a player from the list;"
            "lacks Send"},
        {"FullAllianceCanAcceptOnceAMemberLeaves",
            "bridge 3; lead-alliance; fill-alliance; reload; wait 2; close; alliance requests; wait 1; unanswered alli; reads Your alliance is full;"
            "tap Answers/Accept; still Felix Rowe; tell-social alli client msg 1000000 d,2003; wait 1;"
            "lacks Your alliance is full; tap Answers/Accept; lacks Felix Rowe"},
        {"MissingPlayerOffersNoActions",
            "bridge 3; close; person 99999; reads This player no longer exists; lacks Add friend; lacks Medals; lacks Write"},
        {"NoticeOfACommanderLeadsToTheCommander",
            "bridge 4; close; tell t,901,CMD_REB_01; tell t,902,CMD_REB_02; tell vp,9999999999999,1,CMD_REB_02,5,|,902,fclu;"
            "tap Commander levelled up; reads Yours; reads Convoy leader, level 1"},
        {"NoticeOfAnItemLeadsToTheItem",
            "mission MIS_NAV_TEC_13; close; tell vp,9999999999999,1,|,-1,ttnx,TimeTokenHour; tap expires soon;"
            "reads an hour shorter"},
        {"NoticeOfAReusablePartLeadsToThePart",
            "mission MIS_NAV_TEC_13; close; grant ARM_REB_HUL_OLD_01 2;"
            "tell vp,9999999999999,1,ARM_REB_HUL_OLD_01,|,138,crf,ARM_REB_HUL_OLD_01; tap Crafting complete;"
            "reads Armour that you get back"},
        {"NoticeOfLootLeadsToTheItem",
            "mission MIS_NAV_TEC_13; close; grant COR_SPARK 2; tell lg,77,COR_SPARK,2,1; tap Spark core;"
            "reads A warm core"},
        {"NoticeOfAUsedUpItemLeadsToTheItem",
            "mission MIS_NAV_TEC_13; close; tell vp,9999999999999,1,|,-1,eps,COR_SPARK,2,9; tap Event prize;"
            "reads A warm core"},
        {"FullNumberOfCaptainsIsExplained",
            "lead-alliance; reload; wait 2; close; tell-social alli client msg 1000000 i,1,maxCaptains,1; alliance roster; tap Mina Sarr; wait 1;"
            "tap Make captain; reads Captain of the alliance; tap Jun Okafor;"
            "reads No more captains can be chosen: 1 of 1"},
        {"AskingToJoinFromAMapIsConfirmed",
            "bridge 3; level 25; reload; close; go 101; object Oren Castell; wait 1; button Alliance; wait 1; tap Answers/Ask;"
            "reads You have asked to join"},
        {"DailyMissionSeenInTheProfileIsNoLongerNew",
            "mission MIS_NAV_TEC_13; close; tell t,961,DailyMission; tell s,961,mission,MIS_DAY_PATROL;"
            "tell i,961,remaining,200; tell s,17,MIS_DAY_PATROL.state,visible; tell v,961,tmis; reads New daily mission;"
            "tap Avatar; wait 1; tap Tabs/Missions; wait 1; close; lacks New daily mission"},
        {"NewsOfResourcesAndBoxesExplainThem",
            "bridge 3; close; tell vp,5,1,|,-1,mp,Ore,2,0; tell vp,5,1,|,-1,mp,BOX_MISS_01,2,0; tap Avatar; wait 1;"
            "tap What happened; wait 1; tap 2 x Ore; reads Mines dig it; close; tap Avatar; wait 1; tap What happened; wait 1;"
            "tap 2 x Supply box; reads One of these"},
        {"NoticeOfABlueprintLeadsToItDespiteFilters",
            "bridge 4; set-all BLU_HUL_REB_DES_MET_01 15; close; tap Blueprints; wait 1; tap Open; wait 1; tap None;"
            "tap Incomplete; key 27; wait 1; lacks Trident; key 27; wait 1;"
            "tell vp,9999999999999,1,|,-1,bpc,BLU_HUL_REB_DES_MET_01; tap Blueprint complete; reads Build this ship"},
        {"NoticeOfAnItemLeadsToItDespiteFilters",
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tap TimeTokenTab; wait 1; tap Sort; wait 1; tap None;"
            "key 27; reads No item fits; key 27; wait 1; tell vp,9999999999999,1,|,-1,ttnx,TimeTokenHour; tap expires soon;"
            "reads an hour shorter"},
        {"UnknownChatCommandIsGivenBack", "wait 4; say Sector /hug [all]; reads /hug [all]"},
        {"MessageWithoutAChannelIsGivenBack",
            "wait 4; say Sector Hi; wait 1; tell-chat map_100 leave x; say Sector /say Tea?; reads /say Tea?"},
        {"PlaceIsSentAsALinkAfterAnotherMessage",
            "go 100; say Sector Look; share Tomber; say Planet Hello; press 55 44; wait 1; tap Send; wait 1; tap-chat Pin"},
        {"PlaceInADraftIsALinkInTheNextSession",
            "go 100; say Sector Look; share Tomber; reload; wait 3; close; go 100; press 20 388; wait 1; tap SectorTab; wait 1;"
            "tap Send; wait 1; tap-chat Pin"},
        {"WhisperToAnUnknownPlayerIsGivenBack",
            "wait 2; say Sector /pm Bne hello; reads There is no player called Bne; reads /pm Bne hello; lacks No answer"},
        {"WhispersNameTheirRecipients",
            "wait 2; say Sector /pm 2001 hello; reads to 2001; say Sector /pm 2002 hello; reads to 2002"},
        {"WhisperFindsPlayersOfConversations",
            "bridge 3; event-day 3; letters 9; reload; wait 2; close; say Sector /pm Ilse Varga hello; reads to Ilse Varga"},
        {"WhisperAcceptsNamesWithSpaces",
            "wait 2; say Sector /pm Ilse Varga hello; reads to Ilse; lacks There is no player called"},
        {"TabWithoutAChannelSaysSo",
            "wait 4; say Sector Hello; wait 1; tell-chat map_100 leave x; say Sector Anybody; reads You are in no chat channel;"
            "reads Anybody"},
        {"CorrectedWhisperIsDelivered",
            "wait 2; say Sector /pm Ilse_Vorga hello; say Sector /pm Ilse_Varga hello; reads to Ilse_Varga;"
            "reads There is no player called Ilse_Vorga"},
        {"ReadMessageIsNoLongerAnnounced",
            "bridge 3; letters 4; reload; wait 2; close; people messages; wait 1; tap Oona; wait 1; tap Corvin; wait 1; tap Ilse;"
            "wait 1; close; lacks New message"},
        {"SuspendedPlayerReadsForHowLong",
            "mission MIS_NAV_TEC_13; close; letters 3; reload; wait 2; close; tell i,91,remainingSuspend,600; wait 2;"
            "people messages; reads You can write messages again in"},
        // the leader was away for four days, which is only noticed for a leader
        {"AbsentLeaderIsReportedIfTheRankIsSentLast",
            "bridge 3; close; tell s,16,allianceId,77; tell-social alli client msg 77 t,5000,AllianceInfo;"
            "tell-social alli client msg 77 t,5001,AllianceMember; tell-social alli client msg 77 s,5001,playerId,2001;"
            "tell-social alli client msg 77 s,5001,rank,9001; tell-social alli client msg 77 l,5001,seen,1797907500;"
            "tell-social alli client msg 77 t,5002,AllianceMember; tell-social alli client msg 77 s,5002,playerId,1001;"
            "tell-social alli client msg 77 t,9001,AllianceRank; tell-social alli client msg 77 i,9001,level,0;"
            "tell-social alli client msg 77 hs; reads Your leader is away"},
        {"SuspendedPlayerCannotStartAConversation",
            "bridge 3; close; tell i,91,remainingSuspend,600; person 2020; wait 1; tap Write;"
            "reads You can write messages again in; lacks You have asked to talk"},
        {"SupportRequestAcceptsAnotherServersAnswer",  // this server answers with other words than the local one
            "support; wait 1; tap An idea; enter Email a@b.de; enter Subject Hello; enter Description What now; wait 1;"
            "tap Answers/Send; reads has received your message"},
        {"OpeningAnotherConversationKeepsItOpen",
            "letters 3; reload; wait 2; close; unanswered conv; person 2020; tap Write; reads Starting the conversation; wait 1;"
            "tap ConversationRow(Clone); lacks Starting the conversation; reads Profile"},
        {"MessageWithoutATranslationIsShown",
            "tell-social conv client 1001/2003 info 0;;1001:Captain:0:en:1:5:;;2003:Jun_Okafor:0:en:1:5:;;5; people messages; wait 1;"
            "tell-social conv client 1001/2003 message 1;;2003;;5;;0;;ZW46SGVsbG8gdGhlcmU=;;;;en 1 1; reads Hello there"},
        {"FoeShowsWhenTheyWereLastOnline",
            "bridge 3; neighbours; date 8 12; wait 2; close; person 2017; wait 1; tap Add foe; wait 1; tap Buttons/yes;"
            "wait 2; close; people foes; reads 1h ago; close; date 8 3; wait 1; close; people foes; reads 6h ago"},
        {"FriendWhoSignsOffShowsTheTimeSince",
            "tell-social friend client 1001/2003 info 0;;2003:1:60:Jun_Okafor:0|0|:9:0:0:0;;1001:1:60:Captain:0|0|:5:0:0:0;;0;;0;;0;"
            "people friends; wait 1; tell-social gi notif status {\"2003\": {\"status\": \"true\"}}; reads Online;"
            "tell-social gi notif status {\"2003\": {\"status\": \"false\"}}; reads just now; close; wait 200; people friends;"
            "reads 3m ago"},
        {"FoeWithoutDataCanBeForgiven",
            "bridge 3; event-day 3; close; person 2005; wait 1; tap Add foe; wait 1; tap Buttons/yes; wait 2; close;"
            "unanswered gi; reload; close; people friends; wait 1; tap FoesTab; reads Player 2005; lacks Level; lacks no foes;"
            "tap Remove foe; reads no foes"},
        // without messages, the conversation's own date must be shown, not 1970
        {"ConversationWithoutMessagesShowsItsOwnDate",
            "tell-social conv client 1001/2003 info 0;;1001:Captain:0:en:1:5:;;2003:Jun_Okafor:0:en:1:5:;;1798094000000;"
            "tell-social conv client 1001/2003 mcount 0 0 0; people messages; wait 1; reads 2d; lacks 20813d"},
        {"LastMessageOfADeletedConversationKeepsItsTime",
            "tell-social conv client 1001/2003 info 0;;1001:Captain:0:en:1:5:;;2003:Jun_Okafor:0:en:1:5:;;5; people messages; wait 1;"
            "tell-social conv client 1001/2003 message 1;;2003;;1798267440000;;0;;ZW46SGVsbG8gdGhlcmU=;;;;en 1 1; reads :44;"
            "tell-social conv client 1001/2003 info 0;;1001:Captain:0:en:1:5:;;2003:Jun_Okafor:0:en:-1:5:;;5;"
            "reads has deleted; still :44"},
        {"MissingMessagesCanBeRequestedAgain",
            "letters 3; reload; wait 2; close; unanswered conv; people messages; wait 11; unanswered nothing;"
            "tap Try again; reads Nice turrets; tap Oona Brack; reads Hello, neighbour"},
        {"UnansweredProfileCanBeRequestedAgain",
            "neighbours; unanswered iq; person 2034; wait 11; unanswered nothing; tap Try again; reads Oren Castell"},
        {"NewNameIsTakenThoughItsDialogCloses",
            "tap Avatar; wait 1; tap Rename; wait 1; write Zed; wait 1; latency 1; tap OK; wait 0.3; key 27; wait 14;"
            "lacks No answer yet; still CaptainZed"},
        {"HighestLevelShowsNoProgress", "close; still 0 / 100 XP; tell l,3,xp,5000; tell l,3,xpMax,0; lacks XP"},
        {"ProgressOfALevelBeginsAtZero",
            "close; tell i,3,playerLevel,6; tell l,3,xpMax,8500; tell l,3,xp,4250; reads 50 / 4,300 XP"},
        {"NoticeOfAFriendRequestLeadsToItsSender",
            "bridge 3; close; tell-social friend client 1001/2002 info"
            " 0;;2002:1:60:Tova_Lind:0|0|:9:0:0:0;;1001:0:60:Captain:0|0|:5:0:0:0;;0;;0;;0; tell-social friend client 1001/2003 info"
            " 0;;2003:1:60:Jun_Okafor:0|0|:9:0:0:0;;1001:0:60:Captain:0|0|:5:0:0:0;;0;;0;;0;"
            "tell vp,9999999999999,1,|,-1,frd,2003,1,1001,Jun_Okafor,0,0,0; people requests; wait 1; tap Recent; wait 1;"
            "tap wants to be your friend; wait 1; tap Block; reads block Jun Okafor"},
        {"PlayerSearchWorksAfterOpeningANotice",
            "bridge 3; close; people add; enter Number 2001; tap FindButton; wait 1; tap Add friend; wait 2;"
            "close; tap Avatar; wait 1; tap What happened; wait 1; tap You have asked; wait 1; tap FindTab; wait 1;"
            "lacks Ilse Varga; tap Own/Copy; reads Copied; enter Number 2010; tap FindButton; reads Sam Achterberg"},
        {"WithdrawnInvitationIsNoLongerCounted",
            "bridge 3; close; tell t,990,BaseAllianceIncomingInvite; tell s,990,alliance,12; tell i,990,viewed,0; tell v,990,iv;"
            "tell t,991,BaseAllianceIncomingInvite; tell s,991,alliance,13; tell i,991,viewed,0; tell v,991,iv;"
            "reads Invitations: 2; tell v,990,d; reads Invitations: 1; tell v,991,d; lacks Invitations"},
        {"SeenFriendRequestIsNoLongerAnnounced",
            "close; wait 1; tell vp,9999999999999,1,|,-1,frd,2003,1,2003,Jun_Okafor,0,0,0; reads wants to be your friend;"
            "people requests; wait 1; close; lacks wants to be your friend"},
        {"NoticesWaitUntilTheChatIsClosed",
            "close; wait 1; press 20 387; wait 1; tell vp,9999999999999,1,|,-1,frd,2003,1,2003,Jun_Okafor,0,0,0; wait 12; key 27;"
            "still wants to be your friend; wait 8; lacks wants to be your friend"},
        {"NoticeBehindTheChatIsStillThereOnAMap",
            "close; press 20 387; wait 1; tell vp,9999999999999,1,|,-1,frd,2003,1,2003,Jun_Okafor,0,0,0; wait 5; go 101;"
            "press 475 387; still wants to be your friend"},
        {"FilterOfTheProfileDoesNotHideNewsOfFriends",
            "close; wait 1; tell vp,9999999999999,1,|,-1,frd,2003,1,2003,Jun_Okafor,0,0,0; tap Avatar; wait 1;"
            "tap What happened; wait 1; tap Battles; wait 1; lacks wants to be your friend; people friends; wait 1; tap Recent;"
            "reads wants to be your friend"},
        {"UnknownRequestForHelpDoesNotBlockOthers",
            "bridge 3; lead-alliance; reload; wait 2; close; tell-social alli client msg 1000000 t,7001,AlliancePlayerActivity;"
            "tell-social alli client msg 1000000 s,7001,owner,2003; tell-social alli client msg 1000000 s,7001,activityName,repairfleet;"
            "alliance help; wait 1; tap HelpEverybody; reads Nobody needs help"},
        {"AcceptingAFriendNamesWhoseListIsFull",
            "tell-social friend client 1001/2002 info 0;;2002:1:60:Tova_Lind:0|0|:9:0:0:0;;1001:0:60:Captain:0|0|:5:0:0:0;;0;;0;;0;"
            "people requests; tap Accept;"
            "tell-social friend client 1001/2002 info 0;;2002:-4:0:Tova_Lind:0|0|:9:0:0:0;;1001:1:0:Captain:0|0|:5:0:0:0;;0;;0;;0;"
            "reads Tova Lind cannot have more friends"},
        {"MessageOnASlowServerIsShownAsOnItsWay",
            "bridge 3; event-day 3; letters 3; reload; wait 2; close; people messages; wait 1; tap Corvin Hale; wait 1; latency 3;"
            "write Soup?; tap Send; reads On its way; lacks On its way; still Soup?"},
        {"ChatMessageOnASlowServerIsShownAsOnItsWay",
            "wait 4; say Sector Hello; wait 1; latency 3; say Sector Second; reads On its way; reads Second; lacks On its way"},
        {"ChatOpensWhereThePlayerHasBegunToWrite",
            "bridge 3; join-alliance 11; wait 3; close; say Alliance Hello; write Attack at nine; tap ChatHandle; wait 1;"
            "tell-chat map_100 say m1@2003:Jun@0:1@en@@Anybody here?; reads Anybody here; tap ChatHandle; reads Attack at nine"},
        {"ReplayIsSharedOnlyInTheChatOfTheQuestion",
            "bridge 3; join-alliance 11; wait 3; close; say Alliance Hi; key 27; wait 1;"
            R"(tell v,0,blu,77,0,{"v":8,"r":"9","players":[{"id":1001,"playerName":"Captain","outcome":1,"isAtt":1,"side":1,"ships":[{"i":"HullA","h":100}]},{"id":1,"playerName":"","templateId":"FLT_02","side":2,"ships":[{"i":"HullA","h":0}]}]};)"
            "tap Share replay; reads in the “Alliance” chat; leave-alliance; wait 1; tap yes; reads in the “Sector” chat"},
        {"LeavingTheAllianceEndsTheVoteOnItsLeader",
            "bridge 3; date 21 12; join-alliance 11; wait 3; close; still Your leader is away; leave-alliance; reads Removed from alliance;"
            "try Others; wait 1; lacks Your leader is away"},
        {"DoubleTapAnswersOnlyOneApplicant",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance requests; wait 1; twice Decline; still Milo Santos;"
            "lacks Felix Rowe; lead-alliance; reload; wait 2; close; alliance requests; wait 1; twice Accept; still Milo Santos"},
        {"NewMemberHasOnlyJustJoined",
            "bridge 3; date 8 12; lead-alliance; reload; wait 2; close; alliance requests; wait 1; tap Accept; wait 1;"
            "tap RosterTab; tap Felix Rowe; reads Level 6\nJoined\njust now; lacks Member for"},
        {"NoticeOfANewRankLeadsToTheListOfMembers",
            "bridge 3; lead-alliance; reload; wait 2; close; wait 9; alliance-rank 1; wait 1; alliance-rank 2; wait 1; tap Rank lowered; wait 1; reads Leave"},
        {"VoteOnTheLeaderIsShownAsWaiting",
            "bridge 3; neighbours; date 21 12; join-alliance 11; wait 3; close; alliance roster; wait 1; latency 3; tap New leader;"
            "reads Waiting for the server; reads You have voted for a new leader; lacks Waiting for the server"},
        {"HandingOverLeadershipIsShownAsWaiting",
            "bridge 3; lead-alliance; reload; wait 2; close; alliance roster; tap Jun Okafor; wait 1; latency 3; tap Pairs/Lead; wait 1;"
            "tap yes; reads Waiting for the server; reads Leader</b> · Level 9; lacks Waiting for the server"},
        {"PriceOfMovingTheBaseIsShownOnItsButton",
            "lead-alliance; person 2020; tap Move base next door; reads Move here; tell v,0,sr,0,5000,0,1,0,0; reads You can move for free in; reads 45"},
        {"BaseIsNotMovedNextToAnotherPlayerUnasked",
            "lead-alliance; other wait 1; other move-base 1001 102; unanswered fpl; person 1002; reads Hela; tap Move base next door; wait 2;"
            "tell v,0,fpl,101; reads There is no room next to this player; tap Mina Sarr; wait 1; tap Move here;"
            "reads next to Mina Sarr"},
        {"BaseCanMoveNextToAPlayerOnAnotherPlanet",
            "size 1280 800; fast-fleets; bridge 3; lead-alliance; reload; wait 2; close; go 102; wait 1; object Rafe Tolland; wait 1; tap Player;"
            "tap Move base next door; tap Go there; reads Hela; wait 1; tap Move here; tap yes; reads Your base has moved; wait 4; close;"
            "tap Planet; reads Hela"},
        {"StrangerIsNotListedAsAnAllyToMoveTo",
            "bridge 3; event-day 3; reload; wait 2; close; person 2005; wait 1; tap Move base next door; reads Move here;"
            "reads New neighbours"},
        {"UnknownPriceOfMovingTheBaseIsTheUsualOne",
            "lead-alliance; tell t,3,PlayerInfo; person 2020; tap Move base next door; reads Move here; tell v,0,sr,0,5000,0,1,0,0;"
            "tap 1,001; reads 1,001"},
        {"BaseMovesNextToTheChosenPlayerIfTheListChanges",
            "lead-alliance; person 2020; tap Move base next door; reads Move here; wait 1; tap Move here; reads next to Tariq Haddad;"
            "tell v,0,fpl,999; still next to Tariq Haddad; tap yes; reads Your base has moved"},
    }),
    ServerLineCase::NameOf);

// Only languages with texts are offered. What a translation lacks stays English.
TEST(OtherServerFeatures, LanguageOfTheGameCanBeChosen) {
    GameRun game;
    const ContentToTranslate content;
    PlayedSteps player(game);
    player.Play("tap Avatar; tap Settings; lacks Language of the game; close");
    content.AddGerman(R"({"settings_game": "Spiel", "Ore mine": "Erzmine", "Scout": "Späher"})");
    player.Play(
        "reload; tap Avatar; tap Settings; reads Language of the game; tap GameLanguageChoice; reads Deutsch; lacks Français; picture language;"
        "tap Deutsch; reads will restart; picture language-asked; tap cancel; still Deutsch; tap Deutsch; wait 1; tap yes; wait 2; live;"
        "tap Avatar; tap Settings; reads Spiel; reads Language of the game; picture language-german; close; tap Store; reads Erzmine; reads Radium pump;"
        "close; fight FLT_01; reads Späher");
    EXPECT_EQ(Config::Inst().DEFAULT_LANGUAGE, "de_DE");
}

// Some servers have no news, no invitations and no lists of foes and trusted players. Then there must be no buttons for
// them.
TEST(OtherServerFeatures, MissingFeaturesOfTheServerHideTheirButtons) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("close");
    game.Server->Change([](server::ServerOptions&, server::World& world) {
        constexpr std::string_view LEFT_OUT[] = {"WhatsNewManager", "SocialInviteSystem", "Friends"};
        for (const auto& each : world.Players())
            std::erase_if(each->Base.Objects,
                [&](const server::BaseObject& object) { return std::ranges::count(LEFT_OUT, object.Type) > 0; });
    });
    player.Play(
        "reload; wait 1; close; tap Avatar; reads Move base; lacks Invite; lacks News; tap Settings; lacks News;"
        "tap Account; lacks Invite friends; close; person 2020; reads Add friend; lacks Add foe; lacks May join my;"
        "tap Block; wait 1; tap Buttons/yes; reads You blocked this player; lacks Do you want to block");
}

TEST(OtherServerFeatures, InvitingFriendsSaysThatLinkingIsDisabled) {
    GameRun game;
    PlayedSteps player(game);
    Config::Inst().ALLOW_ACCOUNT_LINKING = false;
    player.Play("tap Avatar; tap Invite; tap LinkButton; reads can't be linked at the moment");
}

}  // namespace qd
