#include "Game/UIControllers/Fleets/TrayMotion.h"
#include <gtest/gtest.h>

namespace qd {

using enum TrayMotion::OpenState;

// Moves the list of fleets as if a finger had dragged it by `way` in `seconds`. Returns the result, which must be the
// same at any frame rate.
static TrayMotion Moved(TrayMotion tray, float way, float seconds, int framesPerSecond, bool isTutorial) {
    const int frames = std::max(1, static_cast<int>(seconds * static_cast<float>(framesPerSecond)));
    tray.Press(500);
    for (int i = 1; i <= frames; ++i) tray.Drag(500 + way * static_cast<float>(i) / static_cast<float>(frames));
    if (!tray.Release(isTutorial)) tray.Snap(isTutorial);
    return tray;
}

TEST(FleetTray, FollowsSwipesAndDrags) {
    struct Row {
        const char* What;
        TrayMotion::OpenState From;
        float Way, Seconds;
        TrayMotion::OpenState To, InTutorial;
    };

    static const Row ROWS[] = {
        {"a swipe to the edge", Full, 80, 0.1f, Closed, Full},
        {"a swipe inwards", Closed, -80, 0.1f, Full, Full},
        {"a very short swipe", Full, 20, 0.1f, Full, Full},
        {"a slow drag to the middle", Full, 100, 3, Mini, Full},
        {"a slow drag to the edge", Full, 165, 3, Closed, Full},
        {"a slow, short drag back", Mini, -20, 3, Mini, Full},
        {"a drag beyond the end", Full, -300, 3, Full, Full},
    };
    for (const Row& row : ROWS)
        for (const int rate : {30, 60, 144})
            for (const bool isTutorial : {false, true}) {
                TrayMotion tray(0, 106, 172);
                tray.Jump(row.From);
                tray = Moved(tray, row.Way, row.Seconds, rate, isTutorial);
                EXPECT_EQ(tray.State(), isTutorial ? row.InTutorial : row.To)
                    << row.What << ", " << rate << " frames" << (isTutorial ? ", in the tutorial" : "");
                EXPECT_TRUE(tray.X() >= 0 && tray.X() <= 172) << row.What;
            }
}

TEST(FleetTray, TapsSwitchBetweenItsStates) {
    TrayMotion tray(0, 106, 172);
    for (const auto state : {Mini, Closed, Full}) {
        tray.Step(false);
        EXPECT_EQ(tray.State(), state);
    }
    tray.Step(false);
    tray.Step(true);
    EXPECT_EQ(tray.State(), Full);
    TrayMotion still(0, 0, 0);  // a list that can't be moved
    EXPECT_EQ(Moved(still, 30, 1, 60, false).X(), 0);
}

}  // namespace qd
