#include "Tests/EndToEnd/OtherServer.h"

namespace qd {

// The base, its ships and laboratories, scripts and refusals.
INSTANTIATE_TEST_SUITE_P(Base, OtherServer,
    testing::ValuesIn<SaidRow>({
        {"TwoRefusalsOfAKindAreOnePopupWithItsWords",
            "tell v,60,ad,late; tell v,61,ad,late; reads There is nothing left to do"},
    }),
    SaidRow::NameOf);

}  // namespace qd
