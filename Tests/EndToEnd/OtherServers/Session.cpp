#include "Tests/EndToEnd/OtherServer.h"

namespace qd {

// What belongs to no room: words that nobody knows, and what comes with each session.
INSTANTIATE_TEST_SUITE_P(Session, OtherServer,
    testing::ValuesIn<SaidRow>({
        {"WhatNobodyKnowsIsHarmless",
            "tell xyz,1,2;;3; tell v,100,xyz,1; tell t,7001,NO_SUCH_TYPE; tell v,7001,name,?; tell i,7001; wait 1;"
            "building 34; button Upgrade; reads Ore mine"},
    }),
    SaidRow::NameOf);

}  // namespace qd
