// Tests bases that move to other planets, or next to friends.
#include "LocalServer/Base/BaseChange.h"
#include "Tests/LocalServer/Social/SocialTest.h"

namespace qd {

using server::Player;

struct MovingTest : SocialTest {
    static Vector2 PlaceOf(const Player& player) { return {player.Base.Home.At[0], player.Base.Home.At[1]}; }
    int Coins(Player& player) { return server::BaseChange(player.Base, mServer->GetDefinitions()).Available("Coins"); }
};

TEST_F(MovingTest, BasesCanMoveNextToAChosenPlayer) {
    Start();
    Player &ada = Come("Ada"), &bo = Come("Bo");
    ASSERT_NE(ada.HomePlanet, bo.HomePlanet);
    server::BaseChange(ada.Base, mServer->GetDefinitions()).Give({{"Coins", 100}});
    const int before = Coins(ada), first = ada.HomePlanet;
    const std::string told = Say(ada, fmt::format("rl {} {}", bo.Id, bo.HomePlanet));
    EXPECT_EQ(ada.HomePlanet, bo.HomePlanet);
    EXPECT_GT(distance(PlaceOf(ada), PlaceOf(bo)), 40) << "one stands on the other";
    EXPECT_LT(distance(PlaceOf(ada), PlaceOf(bo)), 130);
    EXPECT_EQ(Coins(ada), before) << "the first time is free";
    EXPECT_NE(told.find(fmt::format("chat client map_{} leave", first)), told.npos) << told;
    EXPECT_NE(told.find(fmt::format("chat client map_{} join ok", bo.HomePlanet)), told.npos) << told;
    Say(bo, fmt::format("chat base map_{} Welcome!", bo.HomePlanet));
    EXPECT_NE(Told(ada).find("Welcome!"), std::string::npos) << "they can talk now";

    Say(ada, "rl");
    EXPECT_EQ(ada.HomePlanet, bo.HomePlanet) << "too soon";
    Pass(13 * 3600);
    Say(ada, "rl");
    EXPECT_NE(ada.HomePlanet / 100, bo.HomePlanet / 100) << "to another sector";
    EXPECT_LT(Coins(ada), before) << "in between it costs coins";
    const int left = Coins(ada);
    Pass(8 * 24 * 3600);
    for (const char* order : {"rl 9999 101", "rl 1002 999", "rl x y"}) {
        const int home = ada.HomePlanet;
        Say(ada, order);
        EXPECT_EQ(ada.HomePlanet, home) << order;
    }
    const int captain = server::MapPlan::FIRST_CAPTAIN;  // there are computer players on each planet
    const Vector2 old = PlaceOf(ada);
    Say(ada, fmt::format("rl {} {}", captain, ada.HomePlanet));
    EXPECT_NE(PlaceOf(ada), old);
    EXPECT_EQ(Coins(ada), left) << "free again after some days";
}

}  // namespace qd
