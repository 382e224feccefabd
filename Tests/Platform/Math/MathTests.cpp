#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Math/Color.h"
#include "Platform/Math/Curve.h"
#include "Platform/Math/Shapes.h"
#include <gtest/gtest.h>

namespace qd {

static void ExpectNear(const Vector3& found, const Vector3& expected) {
    EXPECT_LT(glm::distance(found, expected), 0.001f) << ToText(found) << " instead of " << ToText(expected);
}

TEST(Math, EulerAnglesRotateAboutZThenXThenY) {
    ExpectNear(FromEuler({0, 0, 90}) * AXIS_X, AXIS_Y);
    ExpectNear(FromEuler({90, 0, 90}) * AXIS_X, AXIS_Z);
    ExpectNear(FromEuler({90, 90, 90}) * AXIS_X, AXIS_X);
    for (const Vector3& angles : {Vector3(10, 200, 350), {300, 5, 90}, {0, 0, 0}, {45, 0, 180}})
        ExpectNear(ToEuler(FromEuler(angles)), angles);
    // These rotations can be written in several ways, so only the results are compared.
    for (const Vector3& angles : {Vector3(90, 40, 15), {270, 40, 15}, {120, 30, 30}}) {
        const Quaternion turn = FromEuler(angles), again = FromEuler(ToEuler(turn));
        ExpectNear(again * Vector3(1, 2, 3), turn * Vector3(1, 2, 3));
    }
}

TEST(Math, LookRotationPointsInTheGivenDirection) {
    for (const Vector3& to : {Vector3(1, 2, 3), {0, 1, 0}, {0, -1, 0}, {0, 0, -1}, {-1, 0, 0}})
        ExpectNear(LookRotation(to) * AXIS_Z, Normalized(to));
    ExpectNear(LookRotation({1, 0, 0}) * AXIS_X, -AXIS_Z);
    EXPECT_EQ(LookRotation({}), Quaternion(1, 0, 0, 0));
    EXPECT_EQ(Normalized(Vector2(0.000009f, 0)), Vector2(0));
}

TEST(Math, ProjectsPointsInFrontOfTheCamera) {
    const Matrix4 projection = Perspective(90, 2, 1, 100);
    ExpectNear(ProjectPoint(projection, {0, 0, 1}), {0, 0, -1});
    ExpectNear(ProjectPoint(projection, {200, 100, 100}), {1, 1, 1});
    ExpectNear(ProjectPoint(Orthographic(5, 2, 0, 10), {10, -5, 5}), {1, -1, 0});
}

TEST(Math, RaysHitBoxesAndPlanes) {
    const Bounds box{{0, 0, 10}, {1, 2, 3}};

    // The rays are tested with the plane z = 5.
    const struct {
        const char* Name;
        Ray Line;
        bool HitsBox;
        float BoxDistance;
        bool HitsPlane;
    } ROWS[] = {
        {"ahead", {{0, 0, 0}, {0, 0, 1}}, true, 7, true},
        {"behind", {{0, 0, 20}, {0, 0, 1}}, false, 0, false},
        {"from inside", {{0, 1, 10}, {0, 0, -1}}, true, 0, true},
        {"beside", {{1.5f, 0, 0}, {0, 0, 1}}, false, 0, true},
        {"along the plane", {{-5, 0, 8}, {1, 0, 0}}, true, 4, false},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        float distance = 0;
        EXPECT_EQ(box.Hit(row.Line, distance), row.HitsBox);
        if (row.HitsBox) {
            EXPECT_FLOAT_EQ(distance, row.BoxDistance);
        }
        EXPECT_EQ(Plane::Through({3, 3, 5}, {0, 0, -2}).Hit(row.Line, distance), row.HitsPlane);
        if (row.HitsPlane) {
            EXPECT_FLOAT_EQ(row.Line.At(distance).z, 5);
        }
    }
    EXPECT_EQ(Rect(0, 0, 4, 4).Intersection({2, 3, 9, 9}), Rect(2, 3, 2, 1));
    EXPECT_EQ(Rect(0, 0, 4, 4).Intersection({7, 1, 1, 1}).Size(), Vector2(0, 1));
    const Bounds turned = Bounds{{1, 0, 0}, {1, 2, 3}}.Transformed(
        PlacementMatrix({0, 0, 5}, FromEuler({0, 0, 90}), Vector3(2)));
    ExpectNear(turned.Center, {0, 2, 5});
    ExpectNear(turned.Extents, {4, 2, 6});
}

TEST(Math, ReadsColours) {
    const struct {
        const char* Text;
        bool IsGood;
        Color32 Is;
    } ROWS[] = {
        {"#F80", true, {255, 136, 0}},
        {"#f808", true, {255, 136, 0, 136}},
        {"#FFB659", true, {255, 182, 89}},
        {"#01020304", true, {1, 2, 3, 4}},
        {"FFB659", false, {}},
        {"#FFB65", false, {}},
        {"#GGG", false, {}},
        {"#-1-1-1", false, {}},
        {"#", false, {}},
        {"", false, {}},
    };

    for (const auto& row : ROWS) {
        Color32 color;
        EXPECT_EQ(FromText(row.Text, color), row.IsGood) << row.Text;
        EXPECT_EQ(color, row.Is) << row.Text;
    }
    EXPECT_EQ(ToText(Color(0.5f, 2, -1)), "#80FF00FF");
}

TEST(Math, EvaluatesCurves) {
    const struct {
        const char* Json;
        float Time, Value;
    } ROWS[] = {
        // clang-format off
        {"[]", 1, 0}, {"[[1, 5]]", 0, 5}, {"[[0, 0], [1, 10]]", 0.25f, 2.5f}, {"[[0, 0], [1, 10]]", -1, 0}, {"[[0, 0], [1, 10]]", 7, 10},
        {"[[0, 0, 0, 0], [2, 10, 0, 0]]", 0.5f, 1.5625f},
        {R"({"Keys": [[1, 0], [2, 10]], "After": "LOOP"})", 4.25f, 2.5f},
        {R"({"Keys": [[1, 0], [2, 10]], "After": "PING_PONG"})", 2.25f, 7.5f},
        {R"({"Keys": [[1, 0], [2, 10]], "Before": "PING_PONG"})", 0.75f, 2.5f},
        {R"({"Keys": [[1, 0], [2, 10]], "Before": "LOOP"})", 0.75f, 7.5f},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        Curve curve;
        Reading reading;
        EXPECT_TRUE(ReadValue(curve, Json::parse(row.Json), reading));
        EXPECT_NEAR(curve.Evaluate(row.Time), row.Value, 0.0001f) << row.Json << " at " << row.Time;
    }
    Curve curve;
    Reading reading;
    EXPECT_FALSE(ReadValue(curve, Json::parse("[[1, 0], [1, 2]]"), reading));
    EXPECT_EQ(reading.Problems[0], ": expected a later key, got [1,2]");
}

}  // namespace qd
