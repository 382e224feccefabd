#include "Game/Test/CombatTester.h"
#include "Game/Test/Scenes/VisualTest.h"
#include "Lib/Core/Config.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"
#include <gtest/gtest.h>

namespace qd {

TEST(CombatTester, SummarisesTheResultsOfATestRun) {
    Config::Inst().SetPlayerId("1000");
    DebugCombatResultJSON result;
    Reading reading;
    ASSERT_TRUE(ReadValue(result, Json::parse(R"({"battles": [
        {"time": 125000, "players": [{"id": "1000", "health": 40, "damageReceived": 10}, {"id": "7", "health": 0, "damageReceived": 90}]},
        {"time": 60000, "players": [{"id": "1000", "health": 60, "damageReceived": 5}, {"id": "7", "health": 0, "damageReceived": 90}]}],
        "times": {"averageTime": 125000}, "RepairTime": 3725})"),
        reading));
    EXPECT_EQ(result.battles[0].FormattedTime(), "2:5");
    EXPECT_EQ(result.times.FormattedTime(), "2:05");
    EXPECT_EQ(result.FormattedRepairTime(), "1h 02m 05s");
    EXPECT_NEAR(result.GetSD(DebugCombatResultJSON::Side::PLAYER), 14.142f, 0.001f);
    EXPECT_EQ(result.GetSD(DebugCombatResultJSON::Side::ENEMY), 0);
    EXPECT_EQ(DebugCombatResultJSON::CalculateStandardDeviation({3}), 0);
}

TEST(VisualTest, ItsGridIsNearlySquare) {
    const std::pair<size_t, size_t> ROWS[] = {{0, 1}, {1, 1}, {4, 2}, {5, 2}, {7, 3}};
    for (const auto& [count, columns] : ROWS) EXPECT_EQ(VisualTest::ColumnsFor(count), columns) << count;
}

}  // namespace qd
