#include "Tests/LocalServer/Social/SocialTest.h"

namespace qd {

// The ranking must show the first three and the player. With more points, the player must rise.
TEST_F(SocialTest, EventRankingShowsTheFirstThreeAndThePlayer) {
    Start(true);
    server::Player& ada = Come("Ada");
    SetBridge(ada, 3);
    mServer->Change([&](server::ServerOptions&, server::World&) { mServer->BeginEvent("siege", 48 * 60); });
    Pass(40 * 3600);
    server::BaseObject* event = ada.Base.Find("EVT_SIEGE");
    ASSERT_TRUE(event);
    const auto value = [&](const char* key) { return server::NumberIn(event->Values, key); };
    const auto look = [&] {
        Network::Run([&] { GetCommunity().HandleOrder(ada, fmt::format("c {} lp", event->Id)); });
    };
    look();
    EXPECT_GT(value("ranking.0.points"), 2);
    EXPECT_GE(value("ranking.0.points"), value("ranking.2.points"));
    EXPECT_EQ(value("ranking.3.rank"), 4) << "she has no points yet";
    EXPECT_EQ(server::TextIn(event->Values, "rankingBoard"), "PC_EVT_SIEGE") << "where all of them stand";
    const auto bring = [&](int count) {
        Network::Run([&] {
            for (auto& [key, points] : event->Values)
                if (key == "points") points = count;
        });
        look();
    };
    bring(1);
    EXPECT_EQ(server::TextIn(event->Values, "ranking.3.playerId"), ToText(ada.Id));
    EXPECT_GT(value("ranking.3.rank"), 4);
    bring(99);
    EXPECT_EQ(server::TextIn(event->Values, "ranking.0.playerId"), ToText(ada.Id));
}

}  // namespace qd
