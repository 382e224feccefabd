#include "Game/Utils/MetaUtils.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

TEST(MetaUtils, KnowsKindsOfMapsAndConvertsCoordinates) {
    EXPECT_TRUE(MetaUtils::IsSectorMap(1200) && MetaUtils::IsSectorMap(0) && !MetaUtils::IsSectorMap(1201));
    EXPECT_TRUE(MetaUtils::IsInSameSector(1201, 1299) && !MetaUtils::IsInSameSector(1299, 1300));
    EXPECT_EQ(MetaUtils::GetSectorMap(1234), 1200);

    const struct {
        Vector2 Found, Expected;
    } ROWS[] = {
        {MetaUtils::PlanetToUserCoord({1500, -20}, 1000, 500), {360, 50}},
        {MetaUtils::PlanetToUserCoord({250, 125}, 1000, 500), {90, 37}},
        {MetaUtils::PlanetToUserCoord({250, 125}, 0, 500), {0, 37}},
        {MetaUtils::UserToPlanetCoord({90, 37}, 1000, 500), {250, 130}},
        {MetaUtils::SectorToUserCoord({123, 456}, 2000), {12, 154}},
        {MetaUtils::UserToSectorCoord({12, 154}, 2000), {120, 460}},
    };

    for (const auto& row : ROWS)
        EXPECT_TRUE(row.Found.x == row.Expected.x && row.Found.y == row.Expected.y)
            << row.Found.x << " " << row.Found.y;

    for (const float width : {1000.0f, 4000.0f, 7200.0f, 9973.0f})
        for (float x = 0; x < 360; ++x)
            EXPECT_EQ(MetaUtils::PlanetToUserCoord(MetaUtils::UserToPlanetCoord({x, 3}, width, 500), width, 500).x, x);
}

TEST(MetaUtils, ReportsUnknownPhases) {
    const CapturedLog log;
    EXPECT_EQ(MetaEscalationUtils::PhaseNameToEnum("meta_escalation_rage_phase"), MetaEscalationUtils::Phase::Rage);
    EXPECT_EQ(MetaEscalationUtils::PhaseNameToEnum("Idle"), MetaEscalationUtils::Phase::Idle);
    EXPECT_EQ(log.Reports(), "ERROR.MetaEscalationUtils.PhaseNameToEnum: Unknown phase: Idle\n");
}

}  // namespace qd
