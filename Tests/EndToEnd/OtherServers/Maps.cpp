#include "Tests/EndToEnd/OtherServer.h"

namespace qd {

INSTANTIATE_TEST_SUITE_P(Maps, OtherServer,
    testing::ValuesIn<SaidRow>({
        {"WhereNobodyJumpsTheGateLeadsInAndOut",
            "near; bridge 2; go 100; wait 1;"
            "tell esd,base,700,100,true,SECTOR_700,false,disable,Orrin,,false,ACTIVITY_THEME_DEFAULT_BLANK,,,Orrin;"
            "object Gate to Orrin; wait 1; tap Enter; wait 8; go 700;"
            "tell esd,base,700,100,true,SECTOR_700,false,disable,Orrin,,false,ACTIVITY_THEME_DEFAULT_BLANK,,,Orrin;"
            "wait 1; object Gate; wait 1; tap Enter; wait 8; go 100; object Vanguard"},
        {"SomeSectorsTakeCertainFactionsAndHulls",
            "near; bridge 2; go 100; wait 1; tell esd,base,700,100,true,SECTOR_700,false,enabled,Orrin,,false,"
            "ACTIVITY_THEME_DEFAULT_BLANK,,,Orrin,Rebel;;IVRA,disabled,HUL_UMB_BAT_MET_01;"
            "object Gate to Orrin; reads takes other hulls; tap Chart; wait 1; tap Orrin; reads takes other hulls;"
            "reads Only fleets of Free captains, IVRA"},
        {"ASectorTellsWhomOneMeetsThere",
            "near; bridge 6; go 100; tap Chart; wait 1; tap Orrin; wait 1; tap Who is there; reads Deep field;"
            "tell esd,ppt,700,FLT_01; reads Scout"},
        {"WhoIsProtectedIsAskedOnEveryMap",
            "near; bridge 2; tell i,3,protection,36000; go 102; wait 1; object Ilse Varga; wait 1; tap Attack;"
            "reads You are protected"},
        {"AGateTellsOfMaintenance",
            "near; bridge 2; go 100; wait 1; tell i,26,sectorActive,1;"
            "tell v,26,smt,0,100,600,700,1; wait 1; object Gate to Orrin; reads closes for maintenance in;"
            "reads Nobody is let in"},
        {"AFlagshipJumpsOverSoManySectors",
            "near; bridge 6; open 1200 30; launch 60; go 1200; wait 1; tell i,JUMPS,abilities.jumpBoost.hasAbility,1;"
            "tell i,JUMPS,jumpBoost_sectorJump,1; wait 1; says flg,101:100100060,HullA,JUMPS; press 300 300;"
            "reads too far for a jump"},
        {"NobodyAttacksInAClosedSector",
            "near; bridge 2; go 100; wait 1; object Gate to Orrin; wait 1; tap Enter; wait 8; go 700; wait 1;"
            "swarm 1; wait 1; says m,700:50000,2500,2500,2600,2500,0,100000,0; over 700:50000 0.3;"
            "tell esd,dym,700,0,0,0,1,600,0.1; wait 1; object 700:50000; reads Nobody attacks here"},
        {"AShipWithoutAFleetLooksAsOnMaps",
            "near; go 101; tell s,HullA,template,; tell s,HullA,metadescriptor,Ship/rebel_cutter;"
            "says t,101:77001,HullA; says i,101:77001,960,125; wait 1; object Lance; reads Bookmark"},
    }),
    SaidRow::NameOf);

}  // namespace qd
