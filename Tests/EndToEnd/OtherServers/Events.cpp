#include "Tests/EndToEnd/OtherServer.h"

namespace qd {

INSTANTIATE_TEST_SUITE_P(Events, OtherServer,
    testing::ValuesIn<SaidRow>({
        {"AWarHasASectorOfItsOwn",
            "bridge 3; war 1800 200; wait 2; tell v,101,nrs,100; tap Ten per cent; tap To war; reads Kessar Reach"},
        {"AllianceIsCountedByIntelWhileItsWarIsLookedAt",
            "bridge 3; war 1800 200; wait 2; tell s,101,allianceName,; tell s,101,enemyName,; tap Ten per cent;"
            "wait 1; tell i,101,allianceIntel,777; tell s,101,alliLeaderboardPoints,intel; reads 777;"
            "reads Lamp Lighters; lacks Toll Office"},
        {"AWarTellsOnlyInTheEndWhoLeads",
            "bridge 3; war 1800 200; wait 2; tell i,101,lbEarlyView,0; tap Ten per cent; reads Who leads is told once;"
            "lacks Corvin Hale"},
        {"AWarDoesNotNameTheAlliance",
            "bridge 3; war 1800 200; wait 2; tell s,101,alliId,; tap Ten per cent; tap Alliances; reads brings"},
        {"WithoutAnAllianceAllTiersAreLocked",
            "bridge 3; war 1800 200; wait 2; removed; wait 2; tap Ten per cent; wait 1; tap First lamp; reads For members;"
            "lacks Take for 10"},
        {"ManyPrizesOfATierScroll",
            "bridge 3; war 1800 200; wait 2; tell s,101,tiers.1.prizes.2.type,PAR_CHIP; tell s,101,tiers.1.prizes.3.type,PAR_CHIP;"
            "tell s,101,tiers.1.prizes.4.type,PAR_PLATE; tell i,101,tiers.1.prizes.4.cost,17; tell i,101,tiers.1.prizes.4.order,9;"
            "tell i,101,tiers.1.prizes.4.maxClaim,3; tell i,101,tiers.1.prizes.4.claimable,1; tell v,101,tds; tap Ten per cent; wait 2; wheel 300 560 -9; wait 1;"
            "tap Take for 17; reads Take it"},
        {"ManyPrizesOfAnEventAreFiltered",
            "bridge 3; hunt 300; wait 2; tap Thornback hunt; wait 2;"
            "tell v,101,lpe,1;;2;;3;;4;;5;;6;;1;;2;;3;;4;;5;;6;;1; tell v,101,lp; wait 1; tap PrizeSort/Open; reads Sort and filter"},
        {"ACivilWarHasThreeBoards",
            "bridge 3; month 3; event feud 60; join; wait 2; close; tell i,101,s.active,1; tell i,101,s.1.order,1;"
            "tell i,101,s.1.prize.0.quantity,3; tell s,101,s.1.prize.0.type,>!/objects.PAR_PLATE;"
            "tap Nobody's Sunday; wait 1; tell v,101,lp,s,1; tap OK; tap Sectors; reads 3 × Hardened plate"},
        {"AHuntIsCalledAsItsThemesSay",
            "bridge 3; hunt 300; wait 2; tell s,101,textTheme,EVT_TXT_TEST_EVENT_02; tell s,101,currency,RAID_POINT;"
            "tell s,101,video,https://example.org/film; tap Spring raid; reads Raid points; reads Watch"},
        {"AWarNamesFleetsToFight",
            "bridge 3; month 3; event feud 60; join; wait 2; close; tell s,101,staticTargets,FLT_02;"
            "tap Nobody's Sunday; tap Find a fleet; lacks To the ring"},
    }),
    SaidRow::NameOf);

}  // namespace qd
