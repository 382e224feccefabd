#include "Tests/EndToEnd/OtherServer.h"

namespace qd {

INSTANTIATE_TEST_SUITE_P(Events, OtherServer,
    testing::ValuesIn<SaidRow>({
        {"AWarHasASectorOfItsOwn",
            "bridge 3; war 1800 200; wait 2; tell v,101,nrs,100; tap Ten per cent; tap To war; reads Kessar Reach"},
    }),
    SaidRow::NameOf);

}  // namespace qd
