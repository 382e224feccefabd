#include "LocalServer/Base/BaseChange.h"
#include "Tests/LocalServer/Social/SocialTest.h"

namespace qd {

struct AlliancePointsEventTest : SocialTest {
    server::BaseObject* Event(server::Player& player) { return player.Base.Find("EVT_TABLE"); }
    // Takes the first prize. Returns whether the player has got it.
    bool Take(server::Player& player) {
        Network::Run([&] { GetCommunity().HandleOrder(player, fmt::format("c {} cz,1,1", Event(player)->Id)); });
        return server::NumberIn(Event(player)->Values, "prizes.1.claimed") == 1;
    }
};

TEST_F(AlliancePointsEventTest, MembersWhoBringPointsGetThePrizes) {
    constexpr double DAY = 24 * 3600, HOURS = 72 * 60;
    Start();
    server::Player &ada = Come("Ada"), &eve = Come("Eve");
    for (server::Player* player : {&ada, &eve})
        for (server::BaseObject& object : player->Base.Objects)
            if (object.Type.starts_with("MOD_REB_POP_")) object.Type = "MOD_REB_POP_03";
    for (auto& [key, value] : ada.Base.Find("PlayerInfo")->Values)
        if (key == "playerLevel") value = 3;
    Say(ada, "alli base create Tin Whistles|TIN|1|en_US|We");
    ASSERT_GT(ada.Social.Alliance, 0);
    mServer->Change([&](server::ServerOptions&, server::World&) { mServer->BeginEvent("table", HOURS); });
    Pass(1);
    ASSERT_TRUE(Event(ada));
    EXPECT_FALSE(Event(eve)) << "she is in no alliance";
    Pass(1.2 * DAY);
    EXPECT_GE(server::NumberIn(Event(ada)->Values, "points"), 70) << "the others have brought that";
    EXPECT_FALSE(Take(ada)) << "and she nothing";
    Network::Run([&] {
        for (int fight = 0; fight < 5; ++fight)
            GetCommunity().OnPlayerAction(ada, {.Is = server::PlayerAction::Kind::VICTORY});
    });
    Pass(1);
    EXPECT_EQ(server::NumberIn(Event(ada)->Values, "hasClaimable"), 1);
    EXPECT_TRUE(Take(ada));
    Pass(4 * DAY);
    EXPECT_FALSE(Event(ada)) << "the table is cleared";
}

// The others go on collecting after a player has left.
TEST_F(AlliancePointsEventTest, AbsentMembersGetThePrizesOfTheEnd) {
    constexpr int LAMP_LIGHTERS = 11;
    Start();
    server::Player &ada = Come("Ada"), &eve = Come("Eve");
    for (server::Player* player : {&ada, &eve}) SetBridge(*player, 3), player->Social.Alliance = LAMP_LIGHTERS;
    PassUntil(3, 18.1);
    for (server::Player* player : {&ada, &eve}) {
        for (int fight = 0; fight < 5; ++fight) Do(*player, {.Is = server::PlayerAction::Kind::VICTORY});
        Go(*player);
    }
    PassUntil(6, 19);
    Come("Ada"), Pass(1);
    EXPECT_EQ(server::NumberIn(Event(ada)->Values, "hasClaimable"), 1) << "the prizes can still be claimed";
    const auto tokens = [&] {
        return server::BaseChange(eve.Base, mServer->GetDefinitions()).AmountOf("TimeTokenUpgrade");
    };
    const int before = tokens();
    PassUntil(15, 19);  // another table is on
    Come("Eve"), Pass(1);
    EXPECT_EQ(tokens(), before + 2);
}

}  // namespace qd
