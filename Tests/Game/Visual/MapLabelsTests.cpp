#include "Game/Visual/MapLabels.h"
#include "Platform/Base/Random.h"
#include <gtest/gtest.h>

namespace qd {

TEST(MapLabels, ImportantLabelsHideOthers) {
    const auto labels = New<MapLabels>();
    const auto add = [&](MapLabel::Importance importance, float x) {
        const auto label = New<MapLabel>(*labels);
        label->SetTexts("Long Night", "Level 3", nullptr);
        label->SetImportance(importance);
        label->SetPlace({x, 0}, 1);
        return label;
    };
    const auto wait = [&] {
        for (int i = 0; i < 60; ++i) labels->Update(0.05f);
    };
    const auto fleet = add(MapLabel::FLEET, 0), own = add(MapLabel::OWN, 40), beside = add(MapLabel::FLEET, 300);
    wait();
    EXPECT_FALSE(fleet->IsSeen());
    EXPECT_TRUE(own->IsSeen() && beside->IsSeen());

    fleet->SetPlace({320, 0}, 1);  // it flies over another fleet, which keeps its name
    wait();
    EXPECT_TRUE(beside->IsSeen() && !fleet->IsSeen());
    fleet->SetImportance(MapLabel::OWN);
    wait();
    EXPECT_TRUE(!beside->IsSeen() && fleet->IsSeen());

    // If another ship is where a name would be, the name is shown above its object.
    const auto place = [](MapLabel& label, const Vector2& middle) {
        label.SetPlace(middle + Vector2(0, 30), 1, {middle.x - 25, middle.y - 25, 50, 50});
    };
    const auto base = add(MapLabel::PLACE, 1000), ship = add(MapLabel::FLEET, 1000);
    place(*base, {1000, 0});
    place(*ship, {1000, 45});
    wait();
    EXPECT_TRUE(base->IsSeen() && ship->IsSeen());
    EXPECT_LT(base->NameArea().y, 0);
    EXPECT_GT(ship->NameArea().y, 45);
    place(*ship, {1300, 0});
    wait();
    EXPECT_GT(base->NameArea().y, 0);

    own->Dispose();             // a label may be removed while others wait for its place
    labels->SetDetails(false);  // as if the camera were far away
    fleet->SetImportance(MapLabel::FLEET);
    wait();
    EXPECT_FALSE(fleet->IsSeen() || beside->IsSeen());
}

TEST(MapLabels, StayVisibleBesideRoutesAndAreShortenedIfNeeded) {
    constexpr float LONG = 120, UP = 200, AT_EDGE = 100;
    const auto labels = New<MapLabels>();
    labels->SetSeen({0, 0, 1000, 400});
    labels->AddRoutes = [&](std::vector<Rect>& areas) { areas.push_back({0, UP - 6, 1000, 12}); };
    const auto add = [&](float x) {
        const auto label = New<MapLabel>(*labels);
        label->SetTexts("Vanguard of the Lamp Lighters", "", nullptr);
        label->SetMaxWidth(LONG);
        label->SetPlace({x, UP + 30}, 1, {x - 25, UP - 25, 50, 50});
        return label;
    };
    const auto atEdge = add(AT_EDGE), free = add(500);
    for (const auto importance : {MapLabel::FLEET, MapLabel::CHOSEN, MapLabel::FLEET}) {
        for (const Ref<MapLabel>& label : {atEdge, free}) label->SetImportance(importance);
        for (int i = 0; i < 60; ++i) labels->Update(0.05f);
        EXPECT_TRUE(atEdge->IsSeen() && free->IsSeen()) << importance;
        EXPECT_LT(atEdge->NameArea().width, 2 * AT_EDGE) << importance;
        EXPECT_EQ(free->NameArea().width > 2 * AT_EDGE, importance == MapLabel::CHOSEN)
            << "only the chosen name must be shown in full";
    }
}

// Many fleets fly at random. All names that are shown must be readable, and none may be covered by the display.
TEST(MapLabels, NeverOverlapEachOtherOrTheDisplay) {
    constexpr Rect SCREEN{0, 0, 1280, 800}, PURSE{380, 0, 500, 60};
    constexpr int COUNT = 60;
    const auto labels = New<MapLabels>();
    labels->SetSeen(SCREEN);
    labels->AddCovered = [&](std::vector<Rect>& areas) { areas.push_back(PURSE); };
    Random random(3);
    std::vector<Ref<MapLabel>> all;
    std::vector<Vector2> places, ways;
    for (int i = 0; i < COUNT; ++i) {
        all.push_back(New<MapLabel>(*labels));
        all.back()->SetTexts(i % 3 ? "Long Night" : "Vanguard of the Lamp Lighters", "Level 3", nullptr);
        all.back()->SetImportance(i % 9 ? MapLabel::FLEET : MapLabel::WORLD);
        places.push_back(Vector2(random.Range(0.f, 1.f), random.Range(0.f, 1.f)) * SCREEN.Size());
        ways.push_back(random.InsideUnitCircle<Vector2>() * 15.f);  // the movement in a second
    }
    const Ref<MapLabel> pointedAt = all[1];
    pointedAt->SetImportance(MapLabel::CHOSEN);
    places[1] = SCREEN.Center();
    size_t most = 0;
    std::vector<int> goneAt(all.size(), -1000);  // the frame in which each label disappeared
    std::vector<bool> wasSeen(all.size());
    for (int frame = 0; frame < 600; ++frame) {
        constexpr float FRAME = 1 / 30.f;
        for (size_t i = 0; i < all.size(); ++i) {
            places[i] += ways[i] * FRAME;
            all[i]->SetPlace(places[i] + Vector2(0, 30), 1, {places[i].x - 25, places[i].y - 25, 50, 50});
        }
        labels->Update(FRAME);
        for (size_t i = 0; i < all.size(); ++i) {
            const bool isSeen = all[i]->IsSeen();
            if (wasSeen[i] == isSeen) continue;
            if (isSeen) EXPECT_GT(frame - goneAt[i], 30) << "a name that has gone stays away for a second";
            else goneAt[i] = frame;
            wasSeen[i] = isSeen;
        }
        if (frame % 30 != 29) continue;
        std::vector<Rect> seen;
        for (const Ref<MapLabel>& label : all)
            if (label->IsSeen()) seen.push_back(label->NameArea());
        most = std::max(most, seen.size());
        for (const Rect& name : seen) {
            constexpr float FLOWN = 6;  // names may move by this much while they fade out
            const Rect core{name.x + FLOWN, name.y + FLOWN, name.width - 2 * FLOWN, name.height - 2 * FLOWN};
            EXPECT_FALSE(core.Overlaps(PURSE));
            EXPECT_EQ(std::ranges::count_if(seen, [&](const Rect& other) { return other.Overlaps(core); }), 1);
        }
        EXPECT_TRUE(pointedAt->IsSeen()) << "the object under the pointer must keep its name before all others";
    }
    EXPECT_GT(most, 8U);
    EXPECT_LT(most, COUNT / 2U) << "in a crowd, only some names must be visible";
}

}  // namespace qd
