/*
 * Checks the geometry behind aiming and picking: where lines cross shapes, how far points are from
 * lines, what a fire arc reaches, and which rectangles contain a point. Simple cases have results
 * worked out by hand. Fire arcs and the segment tree are also compared with slow but simple models
 * on random input, whose generators have fixed seeds so that a failing round can be repeated. The
 * line functions take a start and a way, not an end, and give crossings as parts of that way, from
 * 0 at the start to 1 at the end.
 */
#include "Lib/Core/Utils/IntersectUtils.h"
#include "Lib/Core/Utils/SegmentTree2D.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>
#include <random>

namespace qd {

using namespace IntersectUtils;

TEST(IntersectUtils, FindsWhereLinesCrossShapes) {
    Vector2 t;
    const auto isNear = [&](float x, float y) { return std::abs(t.x - x) < 1e-5f && std::abs(t.y - y) < 1e-5f; };
    // The box reaches from -1 to 1, so the line enters after 9 of its 20 units and leaves after
    // 11, which gives 0.45 and 0.55.
    EXPECT_TRUE(LineAABBIntersect({-10, 0}, {20, 0}, {}, {1, 1}, &t) && isNear(0.45f, 0.55f));
    EXPECT_FALSE(LineAABBIntersect({-10, 0}, {5, 0}, {}, {1, 1}, &t));
    // A line that ends too early still fills t, here with parts beyond its end: 9 / 5 and 11 / 5.
    EXPECT_TRUE(isNear(1.8f, 2.2f));
    EXPECT_TRUE(LineAABBIntersect({5, -10}, {0, 20}, {}, {1, 1}));  // a vertical line beside the box

    EXPECT_EQ(LineCircleIntersect({-10, 0}, {20, 0}, {}, 2, &t), 1);
    EXPECT_TRUE(isNear(0.4f, 0.6f));
    // This line and the next one start inside the circle, so they enter at 0. The result is -1
    // when starting in the middle and 1 when first moving towards it.
    EXPECT_EQ(LineCircleIntersect({}, {20, 0}, {}, 2, &t), -1);
    EXPECT_EQ(t.x, 0);
    EXPECT_EQ(LineCircleIntersect({1, 0}, {-20, 0}, {}, 2, &t), 1);
    EXPECT_EQ(t.x, 0);
    EXPECT_EQ(LineCircleIntersect({-10, 0}, {5, 0}, {}, 2, &t), 0);
    EXPECT_TRUE(isNear(1.6f, 2.4f));  // where a longer line would hit the box
    // These lines point away from the circle, pass it at a distance of 3, or have no length.
    EXPECT_EQ(LineCircleIntersect({-10, 0}, {-5, 0}, {}, 2) + LineCircleIntersect({-10, 3}, {20, 0}, {}, 2)
            + LineCircleIntersect({5, 0}, {}, {}, 2),
        0);

    // t.x is the part of the first line and t.y that of the second. Both reach (1, 0) halfway
    // here; below, the same point is at 1 / 4 and 1 / 5 of the longer lines.
    EXPECT_TRUE(LineLineIntersect({0, 0}, {2, 0}, {1, -1}, {0, 2}, &t) && isNear(0.5f, 0.5f));
    EXPECT_TRUE(LineLineIntersect({0, 0}, {4, 0}, {1, -1}, {0, 5}, &t) && isNear(0.25f, 0.2f));
    EXPECT_FALSE(LineLineIntersect({0, 0}, {1, 0}, {0, 1}, {1, 0.0005f}, &t));

    // The line only crosses the corner, which isn't there if corners are rounded.
    EXPECT_FALSE(LineRoudedAABBIntersect({90, 105}, {15, -15}, {}, {100, 100}, 50));
    // On this line x + y is 195. It cuts the square corner between (95, 100) and (100, 95), but
    // passes the center of the rounding, (50, 50), at a distance of 95 / sqrt(2), about 67, which
    // is more than the radius of 50.
    EXPECT_TRUE(LineAABBIntersect({90, 105}, {15, -15}, {}, {100, 100}));
    EXPECT_TRUE(LineRoudedAABBIntersect({0, 0}, {200, 200}, {}, {100, 100}, 50, &t));
    // On the diagonal the rounded corner ends at about 85.4 on both axes, so the line leaves at
    // 0.427 of its 200 units instead of at 0.5.
    EXPECT_NEAR(t.y, (50 + 50 * std::sqrt(0.5f)) / 200, 1e-5f);
    // This line crosses the straight part of the sides, where the radius makes no difference: 100
    // / 400 and 300 / 400.
    for (const float radius : {0.f, 50.f})
        EXPECT_TRUE(LineRoudedAABBIntersect({-200, 10}, {400, 0}, {}, {100, 100}, radius, &t) && isNear(0.25f, 0.75f));
}

TEST(IntersectUtils, ComputesDistancesToLines) {
    // Beyond the ends the distance to the nearer end counts, and the sign still tells the side:
    // (13, -4) is 3 and 4 units away from (10, 0), which gives -5.
    std::pair<Vector2, float> rows[] = {{{0, 1}, 1}, {{0, -1}, -1}, {{-3, 4}, 5}, {{13, -4}, -5}};
    for (const auto& [point, expected] : rows) EXPECT_EQ(SignedDistToEdge(point, {0, 0}, {10, 0}), expected);
    EXPECT_EQ(EdgePointClosestToPos({5, 3}, {0, 0}, {10, 0}), 0.5f);
    EXPECT_EQ(EdgePointClosestToPos({-2, 0}, {0, 0}, {10, 0}), 0);
    EXPECT_EQ(EdgePointClosestToPos({12, 0}, {0, 0}, {10, 0}), 1);
    // Here the line has no ends. Measured to the end at (0, 5), the distance would be 5 instead of
    // 3.
    EXPECT_EQ(GetLinePointSignedDistance({0, 0}, {0, 5}, {-3, 9}), 3);
    EXPECT_TRUE(IsLeftSide({0, 1}, {1, 0}));
}

// Builds an arc from angles in radians, without FireArc::Of. Its center isn't the origin, so code
// that forgets to subtract the center gives wrong results.
static FireArc MakeArc(float middle, float half, float minRange, float maxRange) {
    auto at = [](float angle) { return Vector2(std::cos(angle), std::sin(angle)); };
    return {.Center{30, -20},
        .MinRange = minRange,
        .MaxRange = maxRange,
        .CosHalfAngle = std::cos(half),
        .Direction = at(middle),
        .LeftEdge = at(middle - half),
        .RightEdge = at(middle + half)};
}

TEST(IntersectUtils, ArcsWithoutDirectionReachAllAround) {
    FireArc arc{.MinRange = 100, .MaxRange = 500};
    EXPECT_TRUE(CircleIntersectArc({95, 0}, 10, arc));
    // The near edge of a target counts at the far limit and the far edge at the near limit: 89 +
    // 10 is below 100, and 511 - 10 is above 500.
    EXPECT_FALSE(CircleIntersectArc({89, 0}, 10, arc) || CircleIntersectArc({511, 0}, 10, arc));
    Vector2 direction;
    float cosine;
    EXPECT_TRUE(GetFireDir({0, 200}, 10, arc, direction, cosine));
    EXPECT_EQ(direction, Vector2(0, 1));
    EXPECT_EQ(cosine, 0);
    // A target at the weapon's own position has no direction, so the vector must be zero and not
    // the result of a division by zero.
    EXPECT_FALSE(GetFireDir({0, 0}, 10, arc, direction, cosine));
    EXPECT_EQ(direction, Vector2());
}

// Compares the result for random weapons and targets with a simple model, which checks many points of the target.
TEST(IntersectUtils, TargetsInFireArcsMatchASimpleModel) {
    std::minstd_rand random(7);
    auto between = [&](float low, float high) { return std::uniform_real_distribution<float>(low, high)(random); };
    int hits = 0, misses = 0;
    for (int round = 0; round < 4000; ++round) {
        const float middle = between(-3, 3), half = between(0.1f, 3.1f), minRange = between(50, 200),
                    maxRange = minRange + between(50, 400);
        const FireArc arc = MakeArc(middle, half, minRange, maxRange);
        const Vector2 target(between(-700, 700), between(-700, 700));
        const float radius = between(5, 45);
        // The distance from the target's middle to the nearest point that the weapon can reach.
        float nearest = 1e9f;
        for (int step = 0; step <= 400; ++step) {
            // The steps run from -half over 0 at step 200 to +half. At the longest range of 600,
            // neighboring rays are up to 3.1 / 200 * 600 = 9.3 units apart, which limits how exact
            // the model is.
            const float angle = middle + half * (static_cast<float>(step) / 200 - 1);
            const Vector2 ray(std::cos(angle), std::sin(angle));
            // The projection gives the point of the ray closest to the target. Clamping moves it
            // into the range, also for targets behind the weapon.
            const float along = std::clamp(glm::dot(target - arc.Center, ray), minRange, maxRange);
            nearest = std::min(nearest, glm::distance(arc.Center + ray * along, target));
        }
        // skips cases that the model can't decide, since it only checks some points
        if (std::abs(nearest - radius) < 3) continue;
        Vector2 direction;
        float cosine;
        const bool isHit = GetFireDir(target, radius, arc, direction, cosine);
        ASSERT_EQ(isHit, nearest < radius) << round << ": " << middle << " " << half << " " << minRange << " "
                                           << maxRange << " " << target.x << " " << target.y << " " << radius;
        // Even if only the rim of the target reaches into the arc, the direction to fire in must
        // stay inside it, apart from rounding.
        ASSERT_TRUE(!isHit || cosine >= arc.CosHalfAngle - 1e-5f);
        ++(isHit ? hits : misses);
    }
    // Ensures that the random cases really cover both results and weren't nearly all skipped.
    EXPECT_GT(hits, 300);
    EXPECT_GT(misses, 500);
}

// Compares the part of a beam that is inside a weapon's range with a simple model, which checks many points of the
// beam.
TEST(IntersectUtils, BeamsInFireArcsMatchASimpleModel) {
    CapturedLog captured;
    std::minstd_rand random(11);
    auto between = [&](float low, float high) { return std::uniform_real_distribution<float>(low, high)(random); };
    int compared = 0;
    for (int round = 0; round < 4000; ++round) {
        // With less than a quarter turn to each side and no minimum range the arc is convex, so a
        // beam is inside it for one unbroken stretch. Only then do the first and last point inside
        // describe the result.
        const float middle = between(-3, 3), half = between(0.2f, 1.4f), minRange = 0, maxRange = between(150, 500);
        const FireArc arc = MakeArc(middle, half, minRange, maxRange);
        const Vector2 start(between(-600, 600), between(-600, 600)),
            way = Vector2(between(-600, 600), between(-600, 600)) - start;
        // Both start outside 0 to 1, so a beam that never gets inside has a negative length below
        // and is skipped.
        float in = 2, out = -1;
        for (int step = 0; step <= 1000; ++step) {
            const float part = static_cast<float>(step) / 1000;
            const Vector2 offset = start + way * part - arc.Center;
            // Multiplying by the length instead of dividing by it lets the center itself, with
            // length 0, count as inside.
            if (glm::length(offset) > maxRange
                || glm::dot(offset, arc.Direction) < arc.CosHalfAngle * glm::length(offset))
                continue;
            in = std::min(in, part);
            out = std::max(out, part);
        }
        Vector2 t;
        const bool isInside = LineIntersectArc(start, way, arc, &t);
        // Skips stretches too short for the model's steps of 0.001. For the others, a tolerance of
        // two steps is enough.
        if (out - in < 0.01f) continue;
        ASSERT_TRUE(isInside) << round;
        ASSERT_NEAR(t.x, in, 0.002f) << round;
        ASSERT_NEAR(t.y, out, 0.002f) << round;
        ++compared;
    }
    EXPECT_GT(compared, 500);
}

static std::vector<int> Found(SegmentTree2D& tree, float x, float y) {
    // The 99 must disappear, since Query replaces what the list held before.
    std::vector<int> ids{99};
    tree.Query(x, y, ids);
    std::ranges::sort(ids);
    return ids;
}

TEST(SegmentTree2D, FindsRectanglesAtAPointIncludingTheirEdges) {
    using Ids = std::vector<int>;
    SegmentTree2D tree;
    EXPECT_EQ(Found(tree, 0, 0), Ids());
    // The last rectangle has no width and reaches from y = -5 to -1. It is still found at x = 3,
    // because edges belong to a rectangle.
    tree.Init(std::vector<Rect>{{0, 0, 10, 10}, {5, 5, 10, 10}, {3, -5, 0, 4}});
    EXPECT_EQ(Found(tree, 5, 5), (Ids{0, 1}));
    EXPECT_EQ(Found(tree, 10, 10), (Ids{0, 1}));
    EXPECT_EQ(Found(tree, 15, 15), Ids{1});
    EXPECT_EQ(Found(tree, 15.01f, 5), Ids());
    EXPECT_EQ(Found(tree, -1, -1), Ids());
    EXPECT_EQ(Found(tree, 3, -2), Ids{2});
    tree.Init({});
    EXPECT_EQ(Found(tree, 5, 5), Ids());
}

TEST(SegmentTree2D, MatchesALinearSearch) {
    std::minstd_rand random(5);
    // Small whole numbers make many edges coincide, and queries at halves often lie exactly on
    // them. Floats hold these values exactly, so the comparisons need no tolerance.
    auto upTo = [&](unsigned limit) { return static_cast<float>(random() % limit); };
    SegmentTree2D tree;
    std::vector<Rect> rects(60);
    std::vector<int> ids;
    size_t memory = 0;
    for (int round = 0; round < 40; ++round) {
        std::ranges::generate(rects, [&] { return Rect{upTo(20), upTo(20), upTo(8), upTo(8)}; });
        // The first 30 rounds let the tree's memory grow before allocations are counted.
        if (round == 30) memory = CountAllocations();
        tree.Init(rects);
        for (int query = 0; query < 200; ++query) {
            const float x = upTo(60) / 2, y = upTo(60) / 2;
            tree.Query(x, y, ids);
            size_t expected = 0;
            for (const Rect& rect : rects)
                expected += x >= rect.x && x <= rect.x + rect.width && y >= rect.y && y <= rect.y + rect.height;
            ASSERT_EQ(ids.size(), expected) << x << " " << y;
            for (const int id : ids) {
                const Rect& rect = rects[static_cast<size_t>(id)];
                ASSERT_TRUE(x >= rect.x && x <= rect.x + rect.width && y >= rect.y && y <= rect.y + rect.height);
            }
            // Duplicates are only neighbors once the ids are sorted. The right count, only
            // matching ids and no duplicates together prove that the result is the same set.
            std::ranges::sort(ids);
            ASSERT_EQ(std::ranges::adjacent_find(ids), ids.end());
        }
    }
    EXPECT_LE(CountAllocations() - memory, 4u);  // memory is only allocated if this tree is larger than all before
}

}  // namespace qd
