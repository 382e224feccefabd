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
        {"SomeSectorsTakeCertainHulls",
            "near; bridge 2; go 100; wait 1; tell esd,base,700,100,true,SECTOR_700,false,enabled,Orrin,,false,"
            "ACTIVITY_THEME_DEFAULT_BLANK,,,Orrin,,disabled,HUL_UMB_BAT_MET_01;"
            "object Gate to Orrin; reads takes other hulls; tap Chart; wait 1; tap Orrin; reads takes other hulls"},
    }),
    SaidRow::NameOf);

}  // namespace qd
