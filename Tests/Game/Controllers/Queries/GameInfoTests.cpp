#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/Queries/GameInfoRequestManager.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Tests/Game/Controllers/ScopeTest.h"

namespace qd {

struct GameInfoTest : ScopeTest {
    ~GameInfoTest() override { Manager->Dispose(); }
    void Hear(const GameInfoResponse* response) {
        Heard += response ? ToText(response->Players.size()) + " players " : "nobody ";
        if (response) Answer = response;
    }
    struct Asker : Disposable {
        explicit Asker(GameInfoTest& test) : Test(test) {}
        void Hear(const GameInfoResponse* response) { Test.Hear(response); }
        void ShowPresence(std::string_view player, bool isThere) {
            (Test.Heard += player) += isThere ? " comes " : " goes ";
        }
        GameInfoTest& Test;
    };
    void Ask() {
        Manager->RequestGameInfo(
            "7,8", "playerName", GameInfoRequestManager::Query::Callback::Make<&Asker::Hear>(Who.Get()));
    }
    void Tell(std::string_view line) const { Provider->OnPelorixMessage.Raise(line); }

    const Ref<PelorixGatewayConnection> Comms = New<PelorixGatewayConnection>(*Provider);
    const Ref<GameInfoRequestManager> Manager = New<GameInfoRequestManager>();
    const Ref<Asker> Who = New<Asker>(*this);
    std::string Heard;
    Ref<const GameInfoResponse> Answer;
};

TEST_F(GameInfoTest, JoinsPartialAnswersAndTimesOut) {
    Ask();
    Tell(R"(gi resp 1 false a {"7": {"playerName": "Ann [b] Lee", "playerLevel": 5, "playerVIPRank": ""}, "8": 5})");
    Tell("gi resp 1 True  []");
    Tell("gi resp x true  {}");
    EXPECT_EQ(Heard, "");
    Tell(R"(gi resp 1 true b,c {"9": {"status": "true", "a.b": 1, "far": 5000000000, "none": null}})");
    Tell("gi resp 1 true  {}");
    EXPECT_EQ(Heard, "3 players ");
    EXPECT_EQ(Answer->InvalidIds, "a,b,c,");
    const auto node = New<ContextMap>();
    node->SetItem("playerLevel", "");  // at first, lists of people don't have the level
    EXPECT_TRUE(Answer->WriteToContext("7", *node));
    EXPECT_EQ(node->Process("[id] [playerName] [playerLevel]"), "7 Ann [b] Lee 5");
    EXPECT_TRUE(Answer->WriteToContext("9", *node));
    EXPECT_EQ(node->Process("[online] [far]"), "1 5000000000");
    EXPECT_FALSE(Answer->WriteToContext("10", *node));
    Ask();
    for (int i = 0; i < 31; ++i) Wait(1);
    Tell("gi resp 2 true  {}");
    EXPECT_EQ(Heard, "3 players nobody ");
}

TEST_F(GameInfoTest, ReportsPlayersGoingOnlineAndOffline) {
    Manager->OnOnlineStatusChange.Add<&Asker::ShowPresence>(Who.Get());
    Tell(R"(gi notif status {"7": {"status": "true"}, "8": 5, "9": {"status": "True"}})");
    Tell("gi notif broken");
    EXPECT_EQ(Heard, "7 comes 9 goes ");
}

}  // namespace qd
