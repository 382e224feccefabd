#include "Tests/EndToEnd/PlayedSteps.h"
#include <gtest/gtest.h>

namespace qd {

// Two players ask, refuse, accept, talk, end, block and forgive, under names that could do harm. What one does, the
// other reads in the window that is open.
TEST(PeopleRun, TwoPlayersGetAlongAndDoNot) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "name [b]Ada]; other name <i>Ben[/s.ok]; person 1002; reads <i>Ben[/s.ok];"
        "other people requests; other reads Nobody is waiting;"
        "tap Befriend; reads Take back the request; other reads [b]Ada]; other tap Decline;"
        "reads They would rather not; tap Befriend; other tap Accept; reads You are friends now;"
        "other tap Friends; other reads End the friendship; picture people-friends;"
        "tap End the friendship; picture people-question; tap Yes; reads Befriend; other lacks Ada");

    player.Play(
        "tap Write; reads You have knocked; other tap Messages; other reads wants to talk; other tap Accept;"
        "write I [b]hope[/b] {you} <i>sleep</i> well; tap Send; other reads [b]hope[/b];"
        "other write Ja, [/s.ok] & gut; other tap Send; reads Ja, [/s.ok] & gut;"
        "picture people-letters; other picture people-letters-there");

    player.Play(
        "other tap Block; other tap Yes; reads does not want your messages; close;"
        "person 1002; tap Make them a foe; tap Yes; reads Forgive; tap Forgive; reads Make them a foe;"
        "picture people-foe");
}

}  // namespace qd
