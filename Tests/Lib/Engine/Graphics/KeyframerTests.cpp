/*
 * Checks how a list of keys is folded into one position, rotation, scale and color. Every row
 * pairs its keys with the result that Evaluate must give, and the first row, which has no keys,
 * fixes the defaults.
 */
#include "Lib/Engine/Graphics/GfxKeyframer.h"
#include <gtest/gtest.h>

namespace qd {

TEST(GfxKeyframer, LaterKeysWin) {
    using enum GfxKeyframeData::ComponentType;
    using InterpolatorType = GfxKeyframeData::InterpolatorType;
    const auto curve = Curve::Linear(0, 0, 1, 1);
    const auto at = [&](GfxKeyframeData::ComponentType component, float value) {
        return GfxKeyframeData{component, InterpolatorType::Zoom, value, curve};
    };
    // Zoom keys read the second number. The straight curve turns 0.25 into 0.25, so a rotation
    // curve gives 0.25 * 360 = 90 degrees. The 9 stored as the value of a curve key must not show
    // up in any result.
    const KeyframeInterpolators inputs{0, 0.25f};

    const struct {
        const char* Name;
        std::vector<GfxKeyframeData> Keys;
        Vector2 Pos;
        float Rot, Scale;
        Color Tint;
    } ROWS[] = {
        // clang-format off
        {"nothing", {}, {0, 0}, 0, 1, {1, 1, 1, 0}},
        {"one channel begins black", {at(ColorValueR, 0.5f)}, {0, 0}, 0, 1, {0.5f, 0, 0, 0}},
        {"grey keeps its opacity", {at(ColorValueA, 1), at(ColorCurveIntensity, 9)}, {0, 0}, 0, 1, {0.25f, 0.25f, 0.25f, 1}},
        {"curves of rotations are turns", {at(RotCurve, 9), at(ScaleCurve, 9)}, {0, 0}, 90, 0.25f, {1, 1, 1, 0}},
        {"the later one", {at(PosValueX, 3), at(PosValueX, 4), at(PosCurveY, 9)}, {4, 0.25f}, 0, 1, {1, 1, 1, 0}},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        GfxKeyframeTarget target;
        target.Data = row.Keys;
        const KeyframeResult result = Evaluate(target, inputs);
        EXPECT_EQ(result.Pos, row.Pos);
        EXPECT_FLOAT_EQ(result.Rot, row.Rot);
        EXPECT_FLOAT_EQ(result.Scale, row.Scale);
        EXPECT_EQ(result.Color, row.Tint);
    }
}

}  // namespace qd
