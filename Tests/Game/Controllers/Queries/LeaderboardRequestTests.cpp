#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Queries/LeaderboardRequestManager.h"
#include "Lib/Core/Config.h"
#include "Tests/Game/Controllers/ScopeTest.h"
#include <random>

namespace qd {

struct PageAsker : Disposable {
    void Hear(const LeaderboardResponse* page) {
        ++Ends;
        Heard = page ? page->OriginalQuery : "none";
        if (Then) std::exchange(Then, nullptr)();
    }
    int Ends = 0;
    std::string Heard;
    std::function<void()> Then;
};

struct LeaderboardRequestTest : ScopeTest {
    LeaderboardRequestTest() { Config::Inst().SetPlayerId("101"); }
    ~LeaderboardRequestTest() override { Boards->Dispose(); }
    Ref<LeaderboardRequest> Ask(PageAsker& asker, int from) const {
        return Boards->RequestLeaderboard(
            1200, from, from + 9, LeaderboardRequest::Callback::Make<&PageAsker::Hear>(&asker));
    }
    void Tell(const std::string& line) const { Boards->ResponseOnLeaderboardData(Split(line, ','), 1200); }
    std::string Asked() const { return TakeOrders("lbrd "); }

    const Ref<SectorGatewayConnection> Comms = New<SectorGatewayConnection>(*Provider);
    const Ref<LeaderboardRequestManager> Boards = New<LeaderboardRequestManager>();
};

TEST_F(LeaderboardRequestTest, SendsOneRequestAtATimeAndSharesItsAnswer) {
    const auto first = New<PageAsker>(), same = New<PageAsker>(), second = New<PageAsker>(), gone = New<PageAsker>();
    Ask(*first, 1);
    Ask(*same, 1);
    Ask(*gone, 11)->Dispose();
    Ask(*second, 21);
    EXPECT_EQ(Asked(), "all:101:1:10\n");
    Tell("lbrd,1300,all:101:1:10,0");  // belongs to another map
    EXPECT_EQ(first->Ends, 0);
    first->Then = [&] { Ask(*first, 1); };  // asks again while it handles the answer
    Tell("lbrd,1200,all:101:1:10,0");
    EXPECT_EQ(first->Heard + " " + same->Heard, "all:101:1:10 all:101:1:10");
    EXPECT_EQ(Asked(), "all:101:21:30\n");
    Tell("lbrd,1200,all:101:21:30,many");  // can't be read
    EXPECT_EQ(second->Heard, "none");
    EXPECT_EQ(Asked(), "all:101:1:10\n");
    Boards->ResponseOnInvalidLeaderboardQuery("1200", "all:101:1:10");
    EXPECT_EQ(first->Heard, "none");
    EXPECT_EQ(ToText(first->Ends) + ToText(same->Ends) + ToText(second->Ends) + ToText(gone->Ends), "2110");
}

TEST_F(LeaderboardRequestTest, AnUnknownRankingOfAWarIsEmpty) {
    const auto asker = New<PageAsker>();
    Boards->RequestCWLeaderboardRange("PC_7", 1, 10, LeaderboardRequest::Callback::Make<&PageAsker::Hear>(asker.Get()));
    Boards->ResponseOnInvalidLeaderboardQuery("PC_7", "range:101:1:10");
    EXPECT_EQ(asker->Heard, "range:101:1:10");
}

// Answers are lost, late, repeated, broken, or about something else. Each request must still end exactly once, and the
// next one must follow.
TEST_F(LeaderboardRequestTest, CallsBackOnceWhateverTheServerAnswers) {
    std::mt19937 random(7);
    std::vector<Ref<PageAsker>> askers;
    for (int step = 0; step < 3000; ++step) {
        const int page = static_cast<int>(random() % 5);
        const std::string query = "all:101:" + ToText(page) + ":" + ToText(page + 9);
        switch (random() % 6) {
            case 0: Ask(*askers.emplace_back(New<PageAsker>()), page); break;
            case 1: Wait(static_cast<double>(random() % 4)); break;
            case 2: Tell("lbrd,1200," + query + ",5"); break;
            case 3: Tell("lbrd,1200," + query + ",broken"); break;
            case 4: Tell("lbrd,1300," + query + ",5"); break;
            default: Boards->ResponseOnInvalidLeaderboardQuery("1200", query);
        }
    }
    for (int i = 0; i < 6 * 31; ++i) Wait(1);
    for (const auto& asker : askers) ASSERT_EQ(asker->Ends, 1);
    const auto last = New<PageAsker>();
    Asked();
    Ask(*last, 1);
    EXPECT_EQ(Asked(), "all:101:1:10\n");
}

}  // namespace qd
