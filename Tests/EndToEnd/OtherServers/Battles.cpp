#include "Tests/EndToEnd/OtherServer.h"

namespace qd {

// What comes of battles, and who was in them.
INSTANTIATE_TEST_SUITE_P(Battles, OtherServer,
    testing::ValuesIn<SaidRow>({
        {"AReportOfNewShipsLeadsToWhoFought",
            R"(tell v,0,blu,77,0,{"v":9,"weather":"fair","players":[{"id":1001,"playerName":"Captain","outcome":1,"isAtt":1,"side":1,"ships":[{"i":"NO_SUCH_HULL","h":100}]},{"id":2001,"playerName":"Ilse Varga","side":2,"ships":[{"i":"HullA","h":0}]}]};)"
            "reads Victory; tap Ilse Varga; reads Befriend"},
    }),
    SaidRow::NameOf);

}  // namespace qd
