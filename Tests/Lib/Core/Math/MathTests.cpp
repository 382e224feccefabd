/*
 * Compares maths helpers with results worked out by hand, from angles, shapes and colours to
 * isometric coordinates, easing, Hermite paths and values that follow a server. The tests don't
 * depend on each other, but inside a test later checks can build on earlier state, as with the
 * path that grows from two points to three. Many checks fix what happens at a border, such as
 * zero, an empty text or a point on an edge.
 */
#include "Lib/Core/Math/ColorUtils.h"
#include "Lib/Core/Math/Easing.h"
#include "Lib/Core/Math/Hermite2d.h"
#include "Lib/Core/Math/InterpolatedValue.h"
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Lib/Core/Math/MathUtils.h"
#include "Platform/Base/Console.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

using namespace MathUtils;

// The tolerance applies to x and y separately, not to the distance, and a failure names the
// component that is off.
static void ExpectNear(const Vector2& value, const Vector2& expected, float error = 1e-4f) {
    EXPECT_NEAR(value.x, expected.x, error);
    EXPECT_NEAR(value.y, expected.y, error);
}

TEST(MathUtils, ComputesWithNumbersAndAngles) {
    // 13 goes up to 16, while 16 and 0 are multiples already and stay: 16 + 16 + 0 = 32.
    EXPECT_EQ(AlignTo(13, 8) + AlignTo(16, 8) + AlignTo(0, 8), 32);
    // Zero counts as positive, so the result here isn't 0.
    EXPECT_EQ(Sign(0), 1);
    // The fraction keeps the sign of the number: -2.75 - (-2) = -0.75. Rounding down first would
    // give 0.25.
    EXPECT_EQ(Frac(-2.75f), -0.75f);
    // With the limits in the wrong order, the first one wins.
    EXPECT_EQ(iClamp(5, 10, 0), 10);
    // Angles are signed degrees from the first vector to the second, positive from the x axis
    // towards the y axis. Opposite vectors give 180, not -180, and a vector without a direction
    // gives 0.
    EXPECT_EQ(VectorAngle({1, 0}, {0, 1}), 90);
    EXPECT_EQ(VectorAngle({0, 1}, {1, 0}), -90);
    EXPECT_EQ(VectorAngle({1, 0}, {-1, 0}), 180);
    EXPECT_EQ(VectorAngle({}, {1, 0}), 0);
    // One full turn is taken off: 4 - 6.2831853 = -2.2831853.
    EXPECT_NEAR(WrapAngle(4), -2.2831853f, 1e-6f);
    EXPECT_NEAR(WrapAngle(-4), 2.2831853f, 1e-6f);
    EXPECT_EQ(WrapAngle(PI), PI);
    EXPECT_LE(std::abs(WrapAngle(3e20f)), PI);  // a very large angle mustn't take long
    // No number of turns brings infinity into the range, so it comes back unchanged.
    EXPECT_EQ(WrapAngle(INFINITY), INFINITY);
    // 3 lies halfway from 2 to 4, so t = 0.5 and 3 * 0.25 - 2 * 0.125 = 0.5.
    EXPECT_EQ(SmoothStep(2, 4, 3), 0.5f);
    ExpectNear(Rotate(Vector2(1, 0), PI / 2), {0, 1});
}

TEST(MathUtils, ComputesWithRectanglesPointsAndLines) {
    const Rect rect{0, 0, 10, 10};
    // The left and top edges belong to the rectangle, the right and bottom edges don't.
    // IsPointInAABB differs: it leaves out the left edge too.
    EXPECT_TRUE(RectUtils::IsInside(rect, {0, 0}) && RectUtils::IsInside(rect, {9.99f, 5}));
    EXPECT_FALSE(
        RectUtils::IsInside(rect, {10, 5}) || RectUtils::IsInside(rect, {5, 10}) || IsPointInAABB(rect, {0, 5}));
    // Touching at the corner (10, 10) is enough, but a gap of 0.1 isn't.
    EXPECT_TRUE(RectUtils::Intersects(rect, {10, 10, 5, 5}));
    EXPECT_FALSE(RectUtils::Intersects(rect, {10.1f, 0, 5, 5}));
    // The centre (4, 6) stays where it is and the size halves to 2 by 4, so the corner moves to
    // (3, 4).
    EXPECT_EQ(RectUtils::CenterScaled({2, 2, 4, 8}, 0.5f), (Rect{3, 4, 2, 4}));
    EXPECT_EQ(RectUtils::FromString("1, 2, 3, 4"), (Rect{1, 2, 3, 4}));
    // A wrong count of numbers gives the default rectangle, whereas an unreadable number throws.
    EXPECT_EQ(RectUtils::FromString("1,2,3"), Rect());
    EXPECT_EQ(RectUtils::FromString("1,2,3,4,5"), Rect());
    EXPECT_THROW(RectUtils::FromString("1,2,3,x"), Error);
    // The third part isn't read, so its x does no harm.
    EXPECT_EQ(Vector2FromString("1.5,2,x"), Vector2(1.5f, 2));

    EXPECT_TRUE(CrossOverCheck({0, 0}, {1, 0}, {2, 0}, {3, 0}));
    EXPECT_TRUE(CrossOverCheck({0, 0}, {1, 1}, {1, 1}, {2, 0}));
    // The second line falls to y = 0 only at x = 2, beyond the end of both segments.
    EXPECT_FALSE(CrossOverCheck({0, 0}, {1, 0}, {0, 1}, {1, 0.5f}));
    // A point on the outline counts as inside: (2 / 2)² + 0 = 1.
    EXPECT_TRUE(IsPointInEllipse({2, 0}, {0, 0}, 2, 1));
    // A bar along y = 0 to 2 with an upright at x = 8 to 10. The point (4, 5) is in the bounding
    // box but outside the shape, so a test of the box alone would fail.
    const Vector2 hook[] = {{0, 0}, {10, 0}, {10, 10}, {8, 10}, {8, 2}, {0, 2}};
    EXPECT_TRUE(IsPointInPolygon({9, 9}, hook) && IsPointInPolygon({1, 1}, hook));
    EXPECT_FALSE(IsPointInPolygon({4, 5}, hook) || IsPointInPolygon({4, 5}, {}));

    // Decimals are cut off towards zero; rounding down would give -2 for x.
    EXPECT_EQ(Vec2(Vector2(-1.7f, 2.9f)), Vec2(-1, 2));
    // The magnitude is a whole number too: 5 + 2, as 2.83 is cut to 2.
    EXPECT_EQ(Vec2(3, 4).magnitude() + Vec2(2, 2).magnitude(), 7);
    EXPECT_EQ(ToText(Vec2(3, -2)), "(3,-2)");
}

TEST(ColorUtils, ReadsHexadecimalColours) {
    CapturedLog captured;
    for (const char* white : {"#FFFFFF", "FFFFFF", "0xffffff", "#0XFFFFFF"})
        EXPECT_EQ(ColorUtils::HexToVec3(white), Vector3(1)) << white;
    // Of eight digits the first two have no influence on the result.
    EXPECT_EQ(ColorUtils::HexToVec3("80FF0000"), Vector3(1, 0, 0));
    EXPECT_EQ(ColorUtils::HexToVec3(""), Vector3());
    EXPECT_EQ(captured.Lines(), "");
    Color color;
    EXPECT_TRUE(ColorUtils::TryHexToColor("#00FF00", color));
    EXPECT_EQ(color, Color(0, 1, 0));
    EXPECT_FALSE(ColorUtils::TryHexToColor("#GG", color));
    // A failed call overwrites the colour with white, so the green from before is gone.
    EXPECT_EQ(color, Color::WHITE);
    EXPECT_EQ(captured.Lines(), "[WARN] [ColorUtils] Failed to parse hex string: GG\n");
}

TEST(IsoCartXForms, ConvertsPositionsInBothDirections) {
    const IsoCartXForms forms(40, 45);
    // 100 server units match one cell of 40, and the vertical part is 40 * sin 45° = 28.28.
    ExpectNear(forms.serverToIsoCoords({100, 0}), {40, -28.284271f});
    ExpectNear(forms.isoToServerCoords({40, -28.284271f}), {100, 0});
    ExpectNear(forms.isoToCart(forms.cartToIso({3, -7})), {3, -7});
    ExpectNear(forms.getIsoOffsetFromSize({1, 1}), {0, 0});
    // Each cell beyond the first shifts the offset by half a cell along both grid axes. The
    // vertical parts cancel out, which leaves (40, 0).
    ExpectNear(forms.getIsoOffsetFromSize({2, 2}), {40, 0});
    for (int x = -2; x < 3; ++x)
        ExpectNear(forms.getCartesianGridCoordinatesAt(forms.cartGridToIsoCellCenter({x, 4})), {x, 4});
    // This point lies left of cell 0. Its cell is found by rounding down, -0.2 to -1; cutting off
    // the decimals would put it into cell 0.
    const Vector2 outside = forms.cartToIso(Vector2(-0.2f, 0.3f) * 40.f);
    ExpectNear(forms.getCartesianGridCoordinatesAt(outside), {-1, 0});
    ExpectNear(forms.getCartesianGridCoordinatesAt(outside, IsoCartXForms::CellLock::OFF), {-0.2f, 0.3f});
    // The same server length depends on the direction: 40 * √2 = 56.57 across, and that times sin
    // 45° = 40 upright.
    EXPECT_NEAR(forms.serverToIsoLength({1, 0}, 100), 56.568542f, 1e-4f);
    EXPECT_NEAR(forms.serverToIsoLength({0, 1}, 100), 40, 1e-4f);
    ExpectNear(forms.convertToServerPos2D({5, 6, 0}), {5, 6});
    ExpectNear(forms.serverToIsoCoords(forms.convertToServerPos2D({0, 0, 10})), {0, -5});
}

TEST(Easing, AllFunctionsReachTheirStartAndEndValues) {
    for (int type = 0; type < static_cast<int>(Easing::EaseFuncType::Max); ++type) {
        const EaseFunc ease = Easing::GetEaseFunc(static_cast<Easing::EaseFuncType>(type));
        // The arguments are time, start value, change and duration, so the end value is 2 + 3 = 5.
        EXPECT_NEAR(ease(0, 2, 3, 5), 2, 1e-5f) << type;
        EXPECT_NEAR(ease(5, 2, 3, 5), 5, 1e-5f) << type;
    }
    // These values have exact binary forms, so they can be compared without a tolerance.
    // EaseInExpo, for example, gives 2 to the power of -5 = 0.03125.
    std::pair<EaseFunc, float> rows[] = {{Easing::EaseOutBounce, 0.765625f}, {Easing::EaseInOutQuad, 0.5f},
        {Easing::EaseOut, 0.75f}, {Easing::EaseIn, 0.25f}, {Easing::EaseInOut, 0.5f}, {Easing::EaseInOutExpo, 0.5f},
        {Easing::EaseInExpo, 0.03125f}, {Easing::EaseOutExpo, 0.96875f}, {Easing::EaseLinear, 0.5f}};
    for (const auto& [ease, half] : rows) EXPECT_EQ(ease(0.5f, 0, 1, 1), half);
    EXPECT_THROW(Easing::GetEaseFunc(Easing::EaseFuncType::Max), Error);
    EXPECT_THROW(Easing::GetEaseFunc(static_cast<Easing::EaseFuncType>(-1)), Error);
}

TEST(Hermite2d, PassesThroughItsPoints) {
    Hermite2d path;
    path.AddPoint(0, 0);
    path.AddPoint(3, 4);
    path.SetStartTangent(8, 0);
    path.SetEndTangent(0, 8);
    ExpectNear(path.Evaluate(0.5f), {2.5f, 1});  // the point halfway, plus an eighth of each tangent
    path.AddPoint(3, 10);
    // The length adds up the straight lines between the points, 5 + 6, and ignores the curve.
    EXPECT_EQ(path.GetLength(), 11);
    EXPECT_EQ(path.GetLength(0.5f), 0);
    EXPECT_EQ(path.Evaluate(-1), Vector2(0, 0));
    // Each segment gets an equal share of the range whatever its length, so 0.5 is exactly the
    // second of three points. Values outside 0 to 1 stop at the ends.
    EXPECT_EQ(path.Evaluate(0.5f), Vector2(3, 4));
    EXPECT_EQ(path.Evaluate(2), Vector2(3, 10));
    const Vector2 middle = Vector2(3, 10) * 0.5f;  // the tangent at the point in the middle
    ExpectNear(path.Evaluate(0.25f), Vector2(1.5f, 2) + (Vector2(8, 0) - middle) / 8.f);
    ExpectNear(path.Evaluate(0.75f), Vector2(3, 7) + (middle - Vector2(0, 8)) / 8.f);

    CapturedLog captured;
    path.Reset();
    path.AddPoint(1, 1);
    // One point makes no segment. The result is then zero, not the point itself, and an error is
    // logged.
    EXPECT_EQ(path.Evaluate(0.5f), Vector2());
    EXPECT_EQ(captured.Lines(),
        "[ERROR] [Hermite2d] Hermite2D.Evaluate failed, originalS = 0.5  index = -1  numPoints = 1\n");
}

struct HeadingCase {
    float Radians, Degrees;
};

TEST(MathUtils, HeadingsAreBetween0And360Degrees) {
    // The last angle is the hard one: -1e-9 degrees or so plus 360 rounds to exactly 360 in a
    // float, which must become 0.
    for (const auto& [radians, degrees] : {HeadingCase{0, 0}, {-PI / 2, 270}, {PI * 3, 180}, {-1e-9f, 0}}) {
        EXPECT_NEAR(Heading(radians), degrees, 0.001f);
        EXPECT_LT(Heading(radians), 360);
    }
}

TEST(MathUtils, SlerpTurnsTheShortWayAndKeepsTheLength) {
    for (const float from : {0.f, 1.f, 3.f}) {
        for (const float by : {0.5f, -0.5f, 3.1f, -3.1f, PI}) {
            const Vector2 start = Vec2FromAngle(from), half = Slerp(start, Vec2FromAngle(from + by), 0.5f);
            EXPECT_NEAR(length(half), 1, 1e-5);
            // At exactly half a turn both ways are equally short, so only the length is fixed
            // there.
            if (by != PI) ExpectNear(half, Vec2FromAngle(from + by / 2), 1e-3f);
        }
    }
}

// A weapon warms up for two seconds. The server only sends its state now and then.
TEST(InterpolatedValueTest, AdvancesEvenlyAndFollowsTheServersValue) {
    // The value starts at 0.5 and grows by 1 a second; times are in milliseconds. Ten frames of 50
    // bring it to 0.5 + 0.5 = 1.
    InterpolatedValue warmth(0.5f, 1, 1000, 2);
    for (int frame = 0; frame < 10; ++frame) warmth.UpdateTime(50);
    EXPECT_NEAR(warmth.GetValue(), 1, 0.001f);
    // 1500 is the time the client has reached as well, 1000 + 10 * 50, so the next frame goes on
    // from 1.1 to 1.15.
    warmth.SyncValue(1.1f, 1500);  // slightly more than the client has estimated
    warmth.UpdateTime(50);
    EXPECT_NEAR(warmth.GetValue(), 1.15f, 0.01f);
    for (int frame = 0; frame < 40; ++frame) warmth.UpdateTime(50);
    EXPECT_EQ(warmth.GetValue(), 2);  // the value stops at 2
    // A new target applies at once, without waiting for UpdateTime.
    warmth.SetTargetValue(1);
    EXPECT_EQ(warmth.GetValue(), 1);
}

}  // namespace qd
