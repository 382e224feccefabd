#include "Game/Views/Battle/BattleArea.h"
#include <gtest/gtest.h>

namespace qd {

TEST(BattleAreaTest, KeepsTheCameraInsideForAnyPosition) {
    const auto area = New<BattleArea>(IsoCartXForms(100, 45), Vector2(), 1500.f, BattleArea::Edge::HOLDS_SHIPS);
    const Rect bounds = area->Bounds();
    for (const float far : {1600.f, 1e10f, 1e34f, std::numeric_limits<float>::infinity()}) {
        const Vector2 held = area->ClampPosition(bounds.Center(), {far, -far});
        EXPECT_TRUE(bounds.Contains(held)) << far << ": " << held.x << " " << held.y;
        EXPECT_GT(held.x, bounds.width / 5) << far;
    }
}

}  // namespace qd
