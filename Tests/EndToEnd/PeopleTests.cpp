#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RelocationInitData.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/Social/Community.h"
#include "QDProto/Enumerations.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Support/InterfaceStage.h"
#include "Tests/Support/UnreadableTexts.h"
#include <gtest/gtest.h>

namespace qd {

// Two players send requests, refuse and accept them, chat, and block and forgive each other. Their names contain
// special characters. What one player does must appear in the other one's open window.
TEST(PeopleRun, TwoPlayersBefriendChatAndBlockEachOther) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "name [b]Ada]; other name <i>Ben[/s.ok]; person 1002; reads <i>Ben[/s.ok];"
        "other people requests; other reads You have no requests to answer;"
        "tap Add friend; reads Cancel request; other reads [b]Ada]; other tap Actions/Profile;"
        "other reads Medals; other key 27; other wait 1; other tap Decline;"
        "reads Your friend request was declined; tap Add friend; other tap Accept; reads You are friends now;"
        "other tap Friends; other reads End friendship; picture people-friends;"
        "tap End friendship; wait 1; picture people-question; key 13; wait 1; tap yes; reads Add friend; other lacks Ada");

    player.Play(
        "tap Write; reads You have asked to talk; other tap Messages; other reads wants to talk; other tap Accept;"
        "write I [b]hope[/b] {you} <i>sleep</i> well; tap Send; other reads [b]hope[/b];"
        "other write Ja, [/s.ok] & gut; other tap Send; reads Ja, [/s.ok] & gut;"
        "picture people-letters; other picture people-letters-there");
    EXPECT_FALSE(InterfaceStage::Find("Line/Send")->Get<MultiStateButton>()->ButtonEnabled())
        << "an empty message must not be sent";

    player.Play(
        "other tap Block; other wait 1; other tap yes; reads has blocked you; close;"
        "person 1002; tap Add foe; wait 1; tap yes; reads Remove foe; tap Remove foe; reads Add foe;"
        "picture people-foe");
}

TEST(PeopleRun, FriendsAreListedBeforeOpenRequests) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "mission MIS_NAV_TEC_13; close; friends 3; person 2020; tap Add friend; reads Cancel request; close;"
        "tell-social gi notif - {\"7001\": {\"status\": \"true\"}}; people friends; wait 1");
    const std::string texts = GameRun::Texts();
    const size_t there = texts.find("Friend 7001"), away = texts.find("Friend 7000"),
                 asked = texts.find("Request sent");
    EXPECT_TRUE(there < away && away < asked && asked < texts.size()) << texts;
}

// "Write" must open a conversation with the chosen player, even if another conversation was open last.
TEST(PeopleRun, WriteOpensTheConversationWithTheChosenPlayer) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "bridge 3; event-day 3; letters 9; reload; wait 2; close; people messages; wait 1; tap Ilse Varga; wait 1;"
        "enter Line Only for you; tap FriendsTab; wait 1; person 2004; tap Write; wait 1; lacks Only for you");
    EXPECT_EQ(InterfaceStage::Find("Shown/Name")->Get<Label>()->ProcessedText(), "Corvin Hale");
    player.Play("tap Ilse Varga; reads Only for you");
}

// Both players do something before they see what the other one has done. The later one must read the present state, and
// nothing else.
TEST(PeopleRun, OvertakenActionsShowThePresentState) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "name Ada; other name [b]Ben]; other person 1001; people requests; other reads Ada; other tap Add friend;"
        "reads [b]Ben]; wait 1; latency 3; other tap Cancel request; tap Accept;"
        "reads [b]Ben] has taken back the friend request; latency 0; tap OK; still You have no requests to answer; close;"
        "wait 8; other tap Add friend; reads wants to be your friend; people recent; wait 1; close; lacks wants to be your friend");

    const struct {
        const char *Where, *Order;
    } ORDERS[] = {
        {"alliance roster; tap Mina Sarr; wait 1", "tap Actions/Promote; wait 0.5; tap yes"},
        {"alliance roster; tap Mina Sarr; wait 1", "tap Actions/Captain"},
        {"alliance roster; tap Mina Sarr; wait 1", "tap Actions/Kick; wait 0.5; tap yes"},
        {"alliance requests; wait 1", "tap Answers/Accept"},
        {"alliance diplomacy; tap Night Shift; wait 1", "tap Actions/War; wait 0.5; tap yes"},
    };
    player.Play("lead-alliance; reload");
    for (const auto& order : ORDERS) {
        SCOPED_TRACE(order.Order);
        player.Play("alliance-rank 0; wait 1");
        player.Play(order.Where);
        player.Play("latency 4; alliance-rank 2");
        player.Play(order.Order);
        player.Play("reads Your rank in the alliance;latency 0; wait 1; tap OK; lacks Your rank; close");
    }
    player.Play(
        "alliance-rank 0; wait 1; alliance roster; tap Mina Sarr; wait 1; tap Actions/Kick; reads Do you want to remove;"
        "leave-alliance; lacks Do you want to remove; reads Removed from alliance");
}

// Another officer has done the same just before, or has taken the last place. The player must read why the order has
// failed.
TEST(PeopleRun, SlowerOfficerReadsWhyAnOrderFailed) {
    GameRun game;
    PlayedSteps player(game);
    const auto hear = [&](const std::vector<std::string>& orders) {
        game.Server->Change([&](server::ServerOptions&, server::World& world) {
            for (const std::string& order : orders)
                game.Server->GetCommunity().HandleLine(*world.Players().front(), "alli base " + order);
        });
    };
    std::vector<std::string> wars;
    for (int id = 600; id < 608; ++id) wars.push_back(fmt::format("stance {} 1 FAR Far_Ones", id));
    const struct {
        std::vector<std::string> Before;
        const char *Where, *Others, *Order, *Reads;
    } ROWS[] = {
        {{}, "alliance roster; tap Mina Sarr", "rank 2005 3", "tap Actions/Promote; wait 0.5; tap yes",
            "has just done this"},
        {{"captaincy 2003 1", "captaincy 2007 1"}, "alliance roster; tap Mina Sarr", "captaincy 2020 1",
            "tap Actions/Captain", "can't have more captains"},
        {wars, "alliance diplomacy; tap Night Shift", "stance 608 1 FAR Far_Ones", "tap Actions/War; wait 0.5; tap yes",
            "End a war or an alert first"},
    };
    player.Play("lead-alliance; reload");
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Reads);
        hear(row.Before);
        player.Play(row.Where);
        player.Play("wait 1; latency 4");
        hear({row.Others});
        player.Play(row.Order);
        player.Play(std::string("reads ") + row.Reads);
        player.Play("latency 0; wait 1; tap OK; wait 1; close");
        EXPECT_EQ(Context::Root().GetValueOrElse("instances.alliance.2005.waits", 0), 0);
    }
}

// The alliance is dissolved while the player accepts its invitation.
TEST(PeopleRun, InvitationOfADissolvedAllianceBlocksNothing) {
    constexpr int PAPER_BOATS = 999;
    GameRun game;
    PlayedSteps player(game);
    const auto change = [&](void (*use)(server::Alliances&, server::Player&)) {
        game.Server->Change([&](server::ServerOptions&, server::World& world) {
            use(game.Server->GetCommunity().Get<server::Alliances>(), *world.Players().front());
        });
    };
    game.Server->Change([&](server::ServerOptions&, server::World&) {
        game.Server->GetCommunity().Record().Alliances.push_back(
            {.Id = PAPER_BOATS, .Name = "Paper Boats", .Tag = "PB"});
    });
    change([](server::Alliances& all, server::Player& invited) { all.Invite(invited, PAPER_BOATS); });
    player.Play("level 5; alliance invitations; reads Paper Boats; wait 1; latency 2");
    change(
        [](server::Alliances& all, server::Player& invited) { all.EndRequestsAndInvitations(PAPER_BOATS, invited); });
    player.Play("tap Invitation/Accept; reads Not there any more; picture gone-invitation");
    EXPECT_TRUE(
        game.RunUntil([] { return Context::Root().GetValueOrElse("instances.base.BaseAlliance.busy", 1) == 0; }, 3));
}

// A message to a blocked player must end the block. Otherwise, the answer would never arrive.
TEST(PeopleRun, WritingToABlockedPlayerUnblocksThem) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "name Ada; other name Ben; person 1002; reads Ben; tap Actions/Ignore; wait 1; tap Buttons/yes; wait 1; tap Write;"
        "reads would not see an answer; wait 1; tap cancel; still Unblock; tap Write; wait 1; tap Buttons/yes;"
        "reads You have asked to talk; other people messages; other tap Accept; other write Soup?; other tap Send; reads Soup?");
}

// If the other player blocks this one while a message is being written, the text must stay, and the player must read
// why it can't be sent.
TEST(PeopleRun, UnsentMessageIsKeptIfItsRecipientBlocksThePlayer) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "name Ada; other name Ben; person 1002; reads Ben; tap Write; reads You have asked to talk; other people messages;"
        "other tap Accept; write I hope you sleep well; other tap Block; other wait 1; other tap yes;"
        "reads has blocked you; still I hope you sleep well; picture blocked; tap Send; "
        "still I hope you sleep well; tap Delete; wait 1; tap yes; reads You have no messages yet");
}

// The other player has deleted the conversation or ended a block. The next message must arrive.
TEST(PeopleRun, MessagesArriveAgainAfterABlockOrDeletion) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "name Ada; other name Ben; person 1002; reads Ben; tap Write; reads You have asked to talk; other people messages;"
        "other tap Accept; write Soup?; other wait 1; other tap Delete; other wait 1; other tap yes; reads has deleted; close;"
        "person 1002; reads Ben; tap Write; lacks has deleted; reads Soup?; tap Send; other reads Soup?");
    player.Play(
        "write At eight; other tap Block; other wait 1; other tap yes; reads has blocked you; other close; other person 1001;"
        "other tap Unblock; other close; lacks has blocked you; tap Send; other people messages;"
        "other reads At eight");
}

// If the server doesn't answer, the player must read that and be able to try again.
TEST(PeopleRun, UnansweredOrdersAreReportedAndCanBeRepeated) {
    GameRun game;
    PlayedSteps player(game);
    const struct {
        const char *Where, *Unanswered, *Order, *Done;
    } ROWS[] = {
        {"other name Ben; person 1002; reads Ben", "friend", "tap Add friend", "reads Cancel request"},
        {"wait 1", "friend", "tap Cancel request", "reads Add friend"},
        {"wait 0", "conv", "tap Write", "reads You have asked to talk"},
        {"tap Write", "conv", "write Hello; tap Send", "reads Write a message"},
        {"wait 0", "conv", "tap Delete; wait 1; tap yes", "reads You have no messages yet"},
        {"close; press 55 55; wait 1; tap Who/Rename; reads What do you want; write Wanderer; reads Available", "cn",
            "tap Accept", "lacks Change name"},
    };
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Order);
        player.Play(row.Where);
        player.Play(std::string("unanswered ") + row.Unanswered);
        player.Play(row.Order);
        game.RunFrames(5);
        player.Play("wait 11; reads The server does not answer; tap OK; unanswered nothing");
        if (std::string_view(row.Order) == "tap Write") player.Play("person 1002; reads Ben");
        player.Play(std::string_view(row.Order).starts_with("write") ? "tap Send" : row.Order);
        player.Play(row.Done);
    }
}

// An accepted request must be counted on the badge until the player opens the list of friends.
TEST(PeopleRun, AcceptedRequestIsCountedUntilItIsSeen) {
    GameRun game;
    PlayedSteps player(game);
    const auto waiting = [] { return Context::Root().GetValueOrElse("instances.social.friends.requesAndAccept", -1); };
    player.Play(
        "other name Ben; person 1002; reads Ben; tap Add friend; reads Cancel request; other people requests;"
        "other tap Accept; reads You are friends now");
    EXPECT_EQ(waiting(), 1);
    player.Play("close; people friends");
    EXPECT_TRUE(game.RunUntil([&] { return waiting() == 0; }, 5));
}

TEST(PeopleRun, BackFromAProfileReturnsToTheNews) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "name Ada; other name Ben; other person 1001; other tap Add friend; reads wants to be your friend;"
        "other wait 1; other tap Cancel request; people recent; tap has taken back; reads Medals; wait 1; key 27; lacks Medals;"
        "still has taken back");
}

// Requests to join an alliance must be counted on the alliance's button, not only inside of its dialog.
TEST(PeopleRun, RequestsToJoinAreCountedOnTheAllianceButton) {
    GameRun game;
    PlayedSteps player(game);
    const auto isCounted = [] { return InterfaceStage::Find("Ways/Alliance/Badge/Frame/Count") != nullptr; };
    player.Play("bridge 3; lead-alliance; reload; wait 2; close");
    EXPECT_TRUE(game.RunUntil(isCounted, 5));
    player.Play("alliance-rank 2");
    EXPECT_TRUE(game.RunUntil([&] { return !isCounted(); }, 5))
        << "requests must not be counted for members who can't answer them";
}

// If the server doesn't send friends and messages at the beginning of the session, the client must ask for them again
// when the list is opened.
TEST(PeopleRun, MissingFriendsAndMessagesAreRequestedAgain) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "letters 1; other name Ben; person 1002; reads Ben; tap Add friend; reads Cancel request; other people requests;"
        "other tap Accept; reads You are friends now");
    player.Play("unanswered friend; reload; people friends; reads No friends yet; close");
    player.Play("unanswered nothing; people friends; lacks No friends yet; close");
    player.Play("unanswered conv; reload; people messages; reads You have no messages yet; close");
    player.Play("unanswered nothing; people messages; lacks You have no messages yet");
}

// If there are too many conversations, the player must read that one has to be deleted, and that must help.
TEST(PeopleRun, TooManyConversationsAskForADeletion) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("letters 1; wait 1; other name Ben");
    Context::Root().SetItem("objects.PrivateConversation.conversationsLimit", 1);
    player.Play(
        "person 1002; reads Ben; tap Write; reads Please delete one first; tap OK; close;"
        "people messages; tap Delete; wait 1; tap yes; reads You have no messages yet; close;"
        "person 1002; reads Ben; tap Write; reads You have asked to talk");
}

// A player with too many friends must read why the button is disabled. When a friend is removed, the button must work
// again.
TEST(PeopleRun, FullListOfFriendsExplainsTheDisabledButton) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("other name Ben; person 1002; reads Ben; lacks Your list of friends is full");
    Context::Root().SetItem("instances.social.friends.isFull", 1);
    player.Play("reads Your list of friends is full; tap Add friend; wait 1; lacks Cancel request");
    Context::Root().SetItem("instances.social.friends.isFull", 0);
    player.Play("tap Add friend; reads Cancel request");
}

TEST(PeopleRun, HomeOfAPlayerCanBeBookmarked) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("neighbours; go 101; person 2034; reads Oren Castell; reads Home\nAurelle; tap Keep");
    EXPECT_TRUE(
        game.RunUntil([] { return doors::RootView::Base()->FindFirstObj<BookmarkController>() != nullptr; }, 5));
}

// The player wants to move the base next to another player's. The dialog must choose that player, not the first one in
// the list.
TEST(PeopleRun, MovingNextToAPlayerSelectsThatPlayer) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("lead-alliance; person 2020; reads Tariq Haddad; tap Move base next door; reads Move here");
    game.Wait(1);
    EXPECT_EQ(Context::Root().GetValueOrElse("dialog.relocate.target.id", ""), "2020") << GameRun::Texts();
    player.Play("latency 1; tap Friends; wait 4");
    EXPECT_EQ(Context::Root().GetValueOrElse("dialog.relocate.isReady", 1), 0)
        << "a player who isn't a friend must not be selected in the list of friends";
    player.Play("tap AllianceTab; wait 4");
    EXPECT_EQ(Context::Root().GetValueOrElse("dialog.relocate.target.id", ""), "2020")
        << "the player must be selected again in the first list";
}

TEST(PeopleRun, EachListOfNeighboursWaitsForItsOwnAnswer) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("lead-alliance; bridge 3; friends 8; close; tap Avatar; tap Move base; tap AllianceTab; wait 2");
    player.Play("latency 3; tap FriendsTab; wait 1; tap AllianceTab; wait 3");
    EXPECT_EQ(GameRun::Texts().find("Nobody yet"), std::string::npos)
        << "the list of the alliance must not show the answer about friends";
    player.Play("still Jun Okafor");
}

static proto::AuthPlatform KnowsFriends() { return proto::AuthPlatform::stm; }

TEST(PeopleRun, FriendsFromTheSignInServiceCanBeNeighbours) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("neighbours");
    game.Server->Change([](server::ServerOptions& options, server::World&) {
        options.Requests["get_friends"] =
            R"({"friends":[{"nickname":"Oren","userid":"2034","location":"101","level":"3"},
            7, {"userid":null}, {"userid":"20 x"}]})";
    });
    doors::Accounts::PrimaryLoginType.SetFunction<&KnowsFriends>();
    OpenDialog<RelocationInitData>("");
    player.Play("tap Friends; reads Oren Castell; reads Move here; wait 1; picture people-network");
    EXPECT_EQ(Context::Root().GetValueOrElse("dialog.relocate.target.id", ""), "2034");
}

// The player, Ada, founds an alliance, and Ben joins it.
static void FoundForTwo(GameRun& game, PlayedSteps& player) {
    player.Play("level 5; tap Not now; name Ada; other name Ben");
    int alliance = 0;
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::Community& ring = game.Server->GetCommunity();
        server::Player &ada = *world.Players().front(), &ben = *world.Players().back();
        ring.HandleLine(ada, "alli base create Tin Whistles|TIN|1|en_US|We whistle");
        alliance = ada.Social.Alliance;
        ring.HandleLine(ben, fmt::format("alli base join {}", alliance));
    });
    ASSERT_GT(alliance, 0);
    ASSERT_TRUE(game.RunUntil(
        [] { return Context::Root().GetValueOrElse("instances.alliance.info.members", "") == std::string("2"); }));
    OpenDialog<AllianceInitData>("roster");
}

TEST(PeopleRun, LeaderCanHandOverTheAlliance) {
    GameRun game;
    PlayedSteps player(game);
    FoundForTwo(game, player);
    ASSERT_FALSE(testing::Test::HasFatalFailure());
    player.Play(
        "wait 1; tap Ada; tap Hand over leadership; reads Choose a leader; picture people-leader; tap Ben;"
        "reads hand the alliance over to Ben; wait 1; tap yes; lacks Hand over leadership; picture people-led");
}

TEST(PeopleRun, LeadershipIsNotGivenToAPlayerWhoHasLeft) {
    GameRun game;
    PlayedSteps player(game);
    FoundForTwo(game, player);
    ASSERT_FALSE(testing::Test::HasFatalFailure());
    player.Play("wait 1; tap Ada; tap Hand over leadership; tap Ben; reads hand the alliance over to Ben; wait 1");
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        const int ben = world.Players().back()->Id;
        game.Server->GetCommunity().HandleLine(*world.Players().front(), fmt::format("alli base kick {}", ben));
    });
    player.Play("wait 1; tap yes; reads Nothing was done");
}

// The server must store which players are trusted. Some orders can only be given in the base, and the player must be
// asked before the game switches there.
TEST(PeopleRun, TrustIsStoredAndThePlayerIsAskedBeforeGoingHome) {
    GameRun game;
    PlayedSteps player(game);
    const auto isTrusted = [] { return Context::Root().GetValueOrElse("dialog.infoPopup.isTrusted", 0) == 1; };
    player.Play("other name Ben; person 1002; reads Ben; tap May join my battles");
    EXPECT_TRUE(isTrusted());
    // waits, so that the server has received it
    player.Play("wait 1; cut; tap Connect again; live; person 1002; reads Ben");
    EXPECT_TRUE(isTrusted());
    player.Play("tap May join my battles; close; person 1002; reads Ben");
    EXPECT_FALSE(isTrusted());

    player.Play("close; go 101");
    OpenDialog<PlayerSettingsInitData>("player");
    player.Play("wait 1; picture people-home; tap Fit out; tap Cancel");
    EXPECT_EQ(doors::Views::CurrentMapId(), 101);
    player.Play("tap Fit out; tap Go there; on -1");
}

TEST(PeopleRun, WarDialogFitsLongNamesAndManyPoints) {
    GameRun game;
    PlayedSteps(game).Play("bridge 3; event-day 3; names WMQ; war 1800 87654321; wait 2; tap Ten per cent; wait 2");
    EXPECT_EQ(UnreadableTexts(*InterfaceStage::Find("WarDialog(Clone)")), "");
}

// The player finds somebody in the list of a war and writes a message. Closing the message must lead back to that list.
TEST(PeopleRun, PlayersInTheListOfAWarCanBeWrittenTo) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("bridge 3; fast-fleets");
    std::string enemy;                                    // the enemy who has fought best
    for (int war = 0; war < 9 && enemy.empty(); ++war) {  // in some wars, no enemy is among the best players
        player.Play("close; war 1800 200; wait 2; close; tap Ten per cent; reads All prizes; wait 1");
        for (int i = 4; i >= 0; --i)
            if (const std::string row = "instances.base.CurrentWar.p.lbfinal." + ToText(i);
                Context::Root().GetValueOrElse(row + ".side", 0) == 2)
                enemy = Context::Root().GetValueOrElse(row + ".name", "");
    }
    player.Play("tap " + enemy
        + "; wait 1; tap Write; reads You have asked to talk; tap Profile; wait 1; tap Move base next door; reads Anywhere; key 27;"
          "reads You have asked to talk; key 27; reads Battles that can still earn points today");
}

TEST(PeopleRun, PlayersInARankingCanBeWrittenTo) {
    GameRun game;
    PlayedSteps(game).Play(
        "bridge 3; tap Avatar; wait 1; tap Ranks/Medals; wait 1; tap Pia Holm; wait 1; tap Write; wait 1;"
        "reads Write a message; key 27; reads To the top");
}

TEST(PeopleRun, RankingListsOnlyTargetsOnTheNamedMap) {
    GameRun game;
    PlayedSteps(game).Play(
        "bridge 5; fast-fleets; go 900; wait 1; tap Avatar; wait 1; tap Ranks/Medals; wait 1; tap TargetsTab;"
        "reads Nobody is ranked here; lacks Felix Rowe; close; go 100; wait 1; tap Avatar; wait 1; tap Ranks/Medals; wait 1;"
        "tap TargetsTab; lacks Nobody is ranked here; still Felix Rowe");
}

// Players have bases at all planets. A visit must lead to the planet on which the player looks.
TEST(PeopleRun, VisitLeadsToThePlanetOnTheScreen) {
    GameRun game;
    PlayedSteps(game).Play(
        "bridge 3; fast-fleets; go 102; object Felix Rowe; wait 1; tap Scan their storage; reads 240; wait 1; tap Player;"
        "reads Hela 307, 14; wait 1; tap Find their base; wait 6; lacks Hela 307; reads Hela; lacks Aurelle");
}

// The ranking opens in front of the war's window. When somebody fights, both must show the same new numbers.
TEST(PeopleRun, WarAndItsRankingShowTheSameNumbers) {
    GameRun game;
    game.Speed = 4;
    PlayedSteps player(game);
    player.Play("bridge 3; war 1800 200; wait 2; tap Ten per cent; wait 2");
    const auto rows = [](const std::string& place) {
        std::string text;
        for (int i = 0; i < std::min(Context::Root().GetValueOrElse("dialog.leaderboard.total", 0), 5); ++i)
            text += Context::Root().Process(fmt::format("[{0}.{1}.rank] [{0}.{1}.name] [{0}.{1}.score]\n", place, i));
        return text;
    };
    int points = 200;
    for (const char* board : {"p", "a"}) {
        SCOPED_TRACE(board);
        player.Play(*board == 'p' ? "tap CaptainsTab; wait 1; tap Captains/Ranking; wait 2"
                                  : "tap AlliancesTab; wait 1; tap Alliances/Ranking; wait 2");
        const std::string first = fmt::format("instances.base.CurrentWar.{}.lbfinal", board);
        for (int fight = 0; fight < 2; ++fight) {
            const auto isSame = [&] {
                const std::string shown = rows("dialog.leaderboard"),
                                  sum = Context::Root().Process("[instances.base.CurrentWar.allianceShards]");
                return shown == rows(first) && shown.find(*board == 'p' ? ToText(points) : sum) != shown.npos
                    && Context::Root().GetValueOrElse("instances.base.CurrentWar.points", 0) == points;
            };
            EXPECT_TRUE(game.RunUntil(isSame, 20)) << rows("dialog.leaderboard") << "\n" << rows(first);
            points += 700;
            game.Server->Change([&](server::ServerOptions&, server::World& world) {
                for (auto& [effort, brought] : world.Players().front()->Social.Brought) brought = points;
            });
        }
        player.Play("key 27; wait 1");
    }
}

}  // namespace qd
