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
    // Returns the step of the war's ranking on which the player is.
    int Step(server::Player& player) const {
        int step = 1;
        while (Value(player, fmt::format("p.{}.claimable", step)) == 0) ++step;
        return step;
    }
    int Tokens(server::Player& player) const {
        return server::BaseChange(player.Base, mServer->GetDefinitions()).AmountOf("TimeTokenUpgrade");
    }
    // Returns the number of boxes, of any kind. The final place decides which kind the player gets.
    int Boxes(server::Player& player) const {
        const server::BaseChange base(player.Base, mServer->GetDefinitions());
        int count = 0;
        for (const char* box : {"BOX_MISS_01", "BOX_MISS_02", "BOX_MISS_03"})
            count += base.Known.Find(box)->IsStack() ? base.Available(box) : base.AmountOf(box);
        return count;
    }
    void Order(server::Player& player, std::string_view order) {
        Network::Run([&] { GetCommunity().HandleOrder(player, fmt::format("c {} {}", War(player)->Id, order)); });
    }
    // Ends the server and starts it again. Nothing may be lost.
    server::Player& ComeAgain(server::Player& player) {
        const int points = Value(player, "points"), id = War(player)->Id;
        Kill(), Start(true);
        server::Player& again = Come("Ada");
        EXPECT_EQ(War(again) ? War(again)->Id : 0, id);
        EXPECT_EQ(Value(again, "points"), points);
        return again;
    }
    // Plays the first day of battles to its end.
    server::Player& FightInWar() {
        Start(true);
        server::Player& ada = Come("Ada");
        Network::Run([&] {
            ada.Social.Alliance = LAMP_LIGHTERS;
            ada.Base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_04";
            GetCommunity().SetDay(8, 18);
            GetCommunity().RunDueWork();
        });
        EXPECT_NE(War(ada), nullptr) << "declared";
        server::Player& again = ComeAgain(ada);
        Pass(3 * 3600);
        for (int i = 0; i < 9; ++i)
            Network::Run([&] {
                GetCommunity().OnPlayerAction(again, {.Captain = TOLL_OFFICER, .IsBase = true, .Battle = "5"});
            });
        return again;
    }
};

}  // namespace

TEST_F(WarsTest, RunFromTheirDeclarationToTheLastPrize) {
    server::Player* ada = &FightInWar();
    const int points = Value(*ada, "points");
    EXPECT_GE(points, 80) << "eight fights count";
    EXPECT_EQ(Value(*ada, "fightsLeft"), 0);
    Order(*ada, "czwm,1,LAMP1_1,1");
    EXPECT_EQ(Value(*ada, "points"), points) << "no lamp is lit yet";
    ada = &ComeAgain(*ada);

    Pass(60 * 3600);
    EXPECT_EQ(Value(*ada, "tiers.1.locked"), 0);
    const int tokens = Tokens(*ada);
    Order(*ada, "czwm,1,LAMP1_1,2");
    Order(*ada, "czwm,1,LAMP1_1,2");
    EXPECT_EQ(Value(*ada, "points"), points - 20) << "there are three";
    EXPECT_EQ(Tokens(*ada), tokens + 2);
    Order(*ada, "ur");
    EXPECT_EQ(Value(*ada, "p.state"), 0) << "it is on";

    Pass(12 * 3600);
    Order(*ada, "ur");
    const int place = Value(*ada, "p.finalRank");
    EXPECT_GT(place, 0);
    EXPECT_EQ(Value(*ada, "p.state"), 1);
    ada = &ComeAgain(*ada);
    const int boxes = Boxes(*ada), step = Step(*ada);
    Order(*ada, fmt::format("czwm,p,{},1", step % 4 + 1));
    EXPECT_EQ(Boxes(*ada), boxes) << "another place's";
    Order(*ada, fmt::format("czwm,p,{},1", step));
    EXPECT_EQ(Boxes(*ada), boxes + 1);
    EXPECT_EQ(Value(*ada, "p.state"), 2);
    ada = &ComeAgain(*ada);
    Order(*ada, "ur");
    Order(*ada, fmt::format("czwm,p,{},1", step));
    EXPECT_EQ(Boxes(*ada), boxes + 1) << "once";
    EXPECT_EQ(Value(*ada, "p.finalRank"), place);

    Pass(48 * 3600);
    EXPECT_EQ(War(*ada), nullptr) << "the prizes have been put away";
}

// When the player comes back, the next war is on.
TEST_F(WarsTest, KeepPrizesForAbsentPlayers) {
    server::Player& ada = FightInWar();
    ada.Social.Brought.begin()->second = 10'000;  // enough for all prizes
    const int war = War(ada)->Id, boxes = Boxes(ada), tokens = Tokens(ada);
    Go(ada);
    Pass(16 * 24 * 3600);
    for (int i = 0; i < 2; ++i) {
        Come("Ada");
        EXPECT_NE(War(ada)->Id, war);
        EXPECT_EQ(Boxes(ada), boxes + 3) << "one for the first place, two for points";
        EXPECT_EQ(Tokens(ada), tokens + 3);
        Go(ada);
    }
}

}  // namespace qd
