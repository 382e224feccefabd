#include "LocalServer/Base/BaseChange.h"
#include "Tests/LocalServer/Social/SocialTest.h"

namespace qd {
namespace {

struct WarsTest : SocialTest {
    static constexpr int LAMP_LIGHTERS = 11, TOLL_OFFICER = 2008;

    server::BaseObject* War(server::Player& player) const { return player.Base.Find("ALLIANCE_WAR_DEFAULT"); }
    int Value(server::Player& player, std::string_view key) const {
        return War(player) ? server::NumberIn(War(player)->Values, key) : -1;
    }
    int Tokens(server::Player& player) const {
        return server::BaseChange(player.Base, mServer->GetDefinitions()).Have("TimeTokenUpgrade");
    }
    void Order(server::Player& player, std::string_view order) {
        Network::Run([&] { People().Obey(player, fmt::format("c {} {}", War(player)->Id, order)); });
    }
    // As after a reload: all is told anew, and nothing is lost.
    void ComeAgain(server::Player& player) {
        const int points = Value(player, "points"), id = War(player)->Id;
        Go(player), Come("Ada");
        ASSERT_NE(War(player), nullptr);
        EXPECT_EQ(War(player)->Id, id);
        EXPECT_EQ(Value(player, "points"), points);
    }
};

}  // namespace

TEST_F(WarsTest, GoFromTheirDeclarationToTheLastPrize) {
    Start(true);
    server::Player& ada = Come("Ada");
    Network::Run([&] {
        ada.Social.Alliance = LAMP_LIGHTERS;
        ada.Base.Find(30)->Type = "MOD_REB_POP_04";
        People().SetDay(8, 18);
        People().Follow();
    });
    ASSERT_NE(War(ada), nullptr) << "declared";
    ComeAgain(ada);

    Pass(3 * 3600);
    for (int i = 0; i < 9; ++i)
        Network::Run([&] { People().Note(ada, {.Captain = TOLL_OFFICER, .IsBase = true, .Battle = "5"}); });
    const int points = Value(ada, "points");
    EXPECT_GE(points, 80) << "eight fights count";
    EXPECT_EQ(Value(ada, "fightsLeft"), 0);
    Order(ada, "czwm,1,0,1");
    EXPECT_EQ(Value(ada, "points"), points) << "no lamp is lit yet";
    ComeAgain(ada);

    Pass(60 * 3600);
    EXPECT_EQ(Value(ada, "tiers.1.locked"), 0);
    const int tokens = Tokens(ada);
    Order(ada, "czwm,1,0,2");
    Order(ada, "czwm,1,0,2");
    EXPECT_EQ(Value(ada, "points"), points - 20) << "there are three";
    EXPECT_EQ(Tokens(ada), tokens + 2);
    Order(ada, "ur");
    EXPECT_EQ(Value(ada, "p.state"), 0) << "it is on";

    Pass(12 * 3600);
    Order(ada, "ur");
    EXPECT_GT(Value(ada, "p.finalRank"), 0);
    EXPECT_EQ(Value(ada, "p.state"), 1);
    Order(ada, "czwm,p,0,1");
    EXPECT_EQ(Value(ada, "p.state"), 2);
    Order(ada, "ur");
    EXPECT_EQ(Value(ada, "p.state"), 2) << "once";
    ComeAgain(ada);

    Pass(48 * 3600);
    EXPECT_EQ(War(ada), nullptr) << "the prizes have been put away";
}

}  // namespace qd
