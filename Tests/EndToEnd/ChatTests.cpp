#include "Platform/Base/Text.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include <gtest/gtest.h>

namespace qd {

// A new player writes the first message in an empty chat, and can go on after a lost connection.
TEST(ChatRun, NewPlayerCanWriteTheFirstMessage) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    PlayedSteps(game).Play(
        "picture chat-handle; tap ChatHandle; enter Input Is anybody here?; tap Send; reads Write a message; still Is anybody here?;"
        "picture chat-first; tap ChatHandle; lacks Send; cut; reads Connection lost; tap Connect again; live;"
        "tap ChatHandle; enter Input Still here; tap Send; reads Write a message; still Still here");
}

TEST(ChatRun, OpeningTheChatClosesTheMenu) {
    GameRun game;
    PlayedSteps(game).Play(
        "building 34; wait 1; reads Collect all; tap ChatHandle; lacks Collect all; tap ChatHandle;"
        "go 100; object Hela; reads No player rules this planet; tap ChatHandle; lacks No player rules this planet");
}

TEST(ChatRun, SharingADefenceSaysWhereTheBaseIs) {
    GameRun game;
    PlayedSteps(game).Play(
        "size 1280 800; mission MIS_NAV_TEC_13; siege; battle; wait 2; tap ChatHandle; wait 1; drag 45 750 925 625; wait 1;"
        "tap I'm fighting raiders; wait 1; reads Aurelle");
}

TEST(ChatRun, NameOfANewFoeChangesItsColourAtOnce) {
    GameRun game;
    PlayedSteps(game).Play(
        "bridge 3; close; other name Ben; other say Sector Hello; wait 1; tap ChatHandle; still F1F7FC]Ben; tap Ben; wait 1;"
        "tap Add foe; tap Buttons/yes; wait 1; key 27; still ]Ben; lacks F1F7FC]Ben");
}

// Whatever two players write, share and experience, both must read the same messages in the same order.
TEST(ChatRun, TwoPlayersReadTheSameMessages) {
    const std::string folder = testing::TempDir() + "talk";  // the folder for recorded battles
    GameRun game({}, {.Folder = folder});
    PlayedSteps player(game);
    player.Play(
        "name Ada; other name Ben; translations; join-alliance 11; other move-base 1001 101; other live;"
        "say Sector Hello from Ada; other say Sector Hello from Ben; same-chat;"
        "say Planet Who is there?; other say Planet I am; same-chat;"
        "say Alliance Lamps on; other say Alliance Yes; same-chat;"
        "say Group /join Tea; other say Group /join Tea;"
        "say Group Soup at eight; other language de; other say Group Ich komme; same-chat;"
        "reads (en) Ich komme");

    player.Play(
        "go 100; say Sector Look at this; share Tomber; tap Is this a good planet; show-object Voss 0.5; share Voss; tap This is a friend of mine;"
        "other say Sector Where?; same-chat; other tap-chat Pin; other on 100; picture talk-place");

    player.Play(
        "go -1; fight FLT_02; battle; win; tap Report; tap Share replay; wait 1; tap yes; wait 1; picture shared;"
        "same-chat; other tap-chat Watch; other battle; other picture talk-battle;"
        "other tap Share/Round; other wait 1; other tap yes; other wait 2; same-chat; lacks Ben against; other leave");

    player.Play(
        "other say Sector /ignore 1001; say Sector Nobody hears me; say Alliance Nor here;"
        "other say Sector /unignore 1001; say Sector And now?; other reads And now?; other lacks Nobody hears");

    // After a new connection, everything must be there again: the alliance's channel, the players' group and the
    // ignored players.
    player.Play(
        "other say Sector /ignore 1001; wait 1; cut; reads Connection lost; tap Connect again; other tap Connect again; live; other live;"
        "say Sector Does anybody hear me?; say Alliance Lamps on again; other say Alliance Brightly; reads Brightly;"
        "other lacks Lamps on; other say Alliance /unignore 1001;"
        "say Alliance Tea?; other reads Tea?;"
        "say Group More soup?; other say Group Always; reads Always;"
        "say Planet Here, too; other say Planet Here I am; same-chat;"
        "picture talk-after");
}

}  // namespace qd
