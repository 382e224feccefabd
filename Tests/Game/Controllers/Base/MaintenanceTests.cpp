/*
 * Sends announced maintenance times to the controller and checks the states and popups that follow
 * as time passes. The times are seconds from the arrival of the line: until the announcement,
 * until combat is disabled and until the end. States() reads the resulting state from the object's
 * node after each wait, while the popup test asks the controller directly.
 */
#include "Game/Controllers/Base/MaintenanceAnnouncerController.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

using Of = MaintenanceAnnouncerController::Of;
using Seen = MaintenanceAnnouncerController::Seen;

struct MaintenanceTest : BaseTest {
    // Returns the state after each of these waits, which are in seconds.
    std::string States(std::string_view key, std::initializer_list<double> waits) {
        std::string states;
        for (const double wait : waits) {
            // A wait of 0 reads the state at once, before any time passes. Waits add up: {0, 31,
            // 30, 30} reads after 0, 31, 61 and 91 seconds.
            if (wait > 0) Wait(wait);
            (states += Shown("[instances.base.7." + std::string(key) + "]")) += ' ';
        }
        return states;
    }

    MaintenanceAnnouncerController& Announcer = Make<MaintenanceAnnouncerController>(
        "7", "MaintenanceAnnouncer", "MaintenanceAnnouncer");
};

TEST_F(MaintenanceTest, ChangesItsStateAtTheAnnouncedTimes) {
    // The furthest state whose time has come wins: with 60,30,90 combat is disabled after 31
    // seconds, although the announcement is due at 60. An end at 0 means no maintenance.
    static constexpr struct {
        const char *Line, *States;
    } ROWS[] = {{"v,7,mt,30,60,90", "PendingAnnounce Announced CombatDisabled CombatDisabled "},
        {"v,7,mt,0,0,90", "CombatDisabled CombatDisabled CombatDisabled CombatDisabled "},
        {"v,7,mt,60,30,90", "PendingAnnounce PendingAnnounce CombatDisabled CombatDisabled "},
        {"v,7,mt,30,60,0", "Disabled Disabled Disabled Disabled "}};

    for (const auto& row : ROWS) {
        // Switching it off and on makes each row start anew.
        Set("7", "active", 0);
        Set("7", "active", 1);
        EXPECT_EQ(Tell(row.Line), "taken");
        EXPECT_EQ(States("state", {0, 31, 30, 30}), row.States) << row.Line;
    }
    Set("7", "sectorActive", 1);
    Tell("v,7,smt,0,20,40,12:15:20,0.5");
    EXPECT_EQ(Shown("[instances.base.7.sectorList]"), "12, 15, 20");
    // Unlike the state of the whole game above, that of the sectors returns to "Disabled" at the
    // end, here after 41 seconds.
    EXPECT_EQ(States("sectorState", {0, 21, 20}), "Announced CombatDisabled Disabled ");
}

TEST_F(MaintenanceTest, IsAnnouncedAlsoIfItsTimesArriveFirst) {
    Tell("v,7,mt,0,60,90");
    Set("7", "active", 1);
    EXPECT_EQ(States("state", {0, 61}), "Announced CombatDisabled ");
}

TEST_F(MaintenanceTest, ShowsOnePopupForEachState) {
    Set("7", "active", 1);
    Set("7", "combatPopupTheme", std::string("UNKNOWN"));
    Tell("v,7,mt,0,20,90");
    // The maintenance is announced by now, but just the combat popup has a theme.
    EXPECT_EQ(Announcer.PopupToShow(Of::GAME, Seen::COUNTS_NOT), "") << "a popup without a text must not be shown";
    Set("7", "announcePopupTheme", std::string("UNKNOWN"));
    EXPECT_EQ(Announcer.PopupToShow(Of::GAME, Seen::COUNTS), "announce");
    TakeOrders();
    Announcer.ClearPopup("announce");
    EXPECT_EQ(TakeOrders(), "c 7 r,announce\n");
    EXPECT_EQ(Announcer.PopupToShow(Of::GAME, Seen::COUNTS), "");
    // A cleared popup is held back only if the caller lets earlier views count.
    EXPECT_EQ(Announcer.PopupToShow(Of::GAME, Seen::COUNTS_NOT), "announce");
    // Combat is disabled after 20 seconds, and clearing the announcement must not hide the popup
    // of this new state.
    Wait(21);
    EXPECT_EQ(Announcer.PopupToShow(Of::GAME, Seen::COUNTS), "combat");
}

}  // namespace
}  // namespace qd
