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
    const auto wait = [&] { for (int i = 0; i < 60; ++i) labels->Update(0.05f); };
    const auto fleet = add(MapLabel::FLEET, 0), own = add(MapLabel::OWN, 40), beside = add(MapLabel::FLEET, 300);
    wait();
    EXPECT_FALSE(fleet->IsSeen());
    EXPECT_TRUE(own->IsSeen() && beside->IsSeen());

    fleet->SetPlace({320, 0}, 1);                       // it flies over one of its kind, which keeps its name
    wait();
    EXPECT_TRUE(beside->IsSeen() && !fleet->IsSeen());
    fleet->SetImportance(MapLabel::OWN);
    wait();
    EXPECT_TRUE(!beside->IsSeen() && fleet->IsSeen());

    own->Dispose();                                     // it may go while others wait
    labels->SetDetails(false);                              // seen from afar
    fleet->SetImportance(MapLabel::FLEET);
    wait();
    EXPECT_FALSE(fleet->IsSeen() || beside->IsSeen());
}

}  // namespace qd
