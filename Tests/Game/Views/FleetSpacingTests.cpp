#include "Game/Views/Maps/FleetSpacing.h"
#include "Game/Visual/RingProjection.h"
#include <gtest/gtest.h>

namespace qd {

TEST(FleetSpacing, KeepsFleetsApartFromPlacesAndEachOther) {
    const auto crowd = [] {
        std::vector<FleetSpacing::Circle> circles{{{0, 0}, 50}, {{300, 0}, 50}};
        for (int i = 0; i < 4; ++i) circles.push_back({{0, 0}, 30, true});
        circles.push_back({{600, 0}, 30, true});
        FleetSpacing::MakeRoom(circles);
        return circles;
    };
    const auto circles = crowd(), again = crowd();
    for (size_t i = 0; i < circles.size(); ++i) {
        EXPECT_EQ(circles[i].Middle, again[i].Middle);
        if (circles[i].Radius == 50) {
            EXPECT_EQ(circles[i].Middle.y, 0) << "places must not move";
        }
        for (size_t j = 0; j < i; ++j)
            EXPECT_GT(distance(circles[i].Middle, circles[j].Middle), (circles[i].Radius + circles[j].Radius) * 0.7f);
    }
    EXPECT_LT(distance(circles.back().Middle, Vector2(600, 0)), 2) << "a fleet without neighbours must not move";
}

TEST(FleetSpacing, LeadsFlyingFleetsAroundPlaces) {
    const std::vector<FleetSpacing::Circle> circles{{{0, 0}, 50}, {{200, 0}, 30}, {{-100, 0}, 40, true}};
    constexpr float TREMBLES = 0.7f;  // a fleet's course is curved and its positions are rounded
    for (const float beside : {-20.f, 0.f, 45.f}) {
        Vector2 last{};
        for (float x = -300; x < 300; x += 0.5f) {
            const Vector2 place(x, beside + (std::floor(x) == x ? TREMBLES : -TREMBLES)),
                round = FleetSpacing::FindDetour({place, last, {1000, 0}}, circles);
            for (const auto& circle : circles)
                if (!circle.CanMove) {
                    EXPECT_GT(distance(place + round, circle.Middle), circle.Radius - 0.01f) << x;
                }
            EXPECT_LT(distance(round, last), 9) << "the fleet must not jump to the other side of a place";
            last = round;
        }
    }
}

TEST(FleetSpacing, FleetsStopAtTheEdgeOfTheirTarget) {
    const std::vector<FleetSpacing::Circle> circles{{{0, 0}, 50}};
    for (float x = -300; x < 0; x += 0.5f) {
        const Vector2 round = FleetSpacing::FindDetour({{x, 0}, {}, {-x, 0}}, circles);
        EXPECT_LT(distance(Vector2(x, 0) + round, Vector2(std::min(x, -50.f), 0)), 0.01f) << x;
    }
}

TEST(FleetSpacing, FleetsThatTurnBackDoNotJump) {
    const std::vector<FleetSpacing::Circle> circles{{{0, 0}, 50}};
    for (const float begin : {0.f, -20.f}) {
        Vector2 aside(-55 - begin, 0);
        float last = -55;
        for (float x = begin; x > -300; x -= 0.5f) {
            aside = FleetSpacing::FindDetour({{x, 0}, aside, {-1000 - x, 0}}, circles);
            EXPECT_NEAR(x + aside.x, last, 6) << x;
            EXPECT_LT(std::abs(aside.y), 0.01f) << x;
            last = x + aside.x;
        }
    }
}

TEST(RingProjection, ConvertsPlacesInBothDirections) {
    const RingProjection ring{{4000, 210}, 2500, 3900};
    EXPECT_LT(distance(ring.Shown({3900, 210}), Vector2(0, 2500)), 0.01f)
        << "this position must lie straight below the planet, at the ring's inner side";
    EXPECT_GT(ring.Shown({100, 0}).x, 0) << "positions after the end of the map must follow on the right";
    for (const Vector2& place : {Vector2(0, 0), Vector2(3999, 210), Vector2(1900, 100), Vector2(2000, 5)})
        EXPECT_LT(distance(ring.PlaceAt(ring.Shown(place)), place), 0.05f) << place.x;
}

}  // namespace qd
