#include "Tests/Support/Lockstep.h"
#include <gtest/gtest.h>

namespace qd {

TEST(Lockstep, LetsAProgramExit) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(
        {
            const Lockstep lockstep;
            std::exit(7);
        },
        testing::ExitedWithCode(7), "");
}

}  // namespace qd
