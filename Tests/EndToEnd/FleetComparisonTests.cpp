#include "Game/Test/CombatTester.h"
#include "LocalServer/FleetComparison.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"
#include <gtest/gtest.h>

namespace qd {

// `server::FleetComparison` writes a document for the test dialogs of the client. The client must be able to read it,
// with the same result.
TEST(FleetComparison, ClientReadsTheResultOfTheServer) {
    std::string problem;
    const std::string document = server::FleetComparison{.Own = "FLT_06", .Enemy = "FLT_05", .Count = 5}.Run(problem);
    ASSERT_NE(document, "") << problem;
    DebugCombatResultJSON result;
    Reading reading;
    ASSERT_TRUE(ReadValue(result, Json::parse(document), reading));
    ASSERT_TRUE(result.battles.size() == 5 && result.summary.size() == 2);
    EXPECT_NEAR(result.GetSD(DebugCombatResultJSON::Side::PLAYER), result.summary[0].stdDeviation, 0.01f);
    EXPECT_GT(result.summary[0].averageHealth, result.summary[1].averageHealth);
    EXPECT_GE(result.times.maxTime, result.times.averageTime);
    EXPECT_TRUE((server::FleetComparison{.Own = "FLT_06", .Enemy = "FLT_0"}.Run(problem).empty()));
    EXPECT_NE(problem, "");
}

}  // namespace qd
