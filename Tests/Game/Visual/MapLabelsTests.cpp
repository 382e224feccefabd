#include "Game/Visual/MapLabels.h"
#include <gtest/gtest.h>

namespace qd {

TEST(MapLabels, MakeRoomForTheMoreImportant) {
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

    fleet->SetPlace({320, 0}, 1);  // it flies over one of its kind, which keeps its name
    wait();
    EXPECT_TRUE(beside->IsSeen() && !fleet->IsSeen());
    fleet->SetImportance(MapLabel::OWN);
    wait();
    EXPECT_TRUE(!beside->IsSeen() && fleet->IsSeen());

    // Where somebody's ship is in the way, a name stands above its own.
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

    own->Dispose();             // it may go while others wait
    labels->SetDetails(false);  // seen from afar
    fleet->SetImportance(MapLabel::FLEET);
    wait();
    EXPECT_FALSE(fleet->IsSeen() || beside->IsSeen());
}

}  // namespace qd
