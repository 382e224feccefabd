// Battles of the local world, told to the client's own connection.
#include "Game/Comms/Combat/BattleSocketConnection.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include "QDProto/BattleCommands.h"
#include "Tests/LocalServer/GatewayClient.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/HttpsServer.h"

namespace qd {
namespace {

// A player who is in a battle, or watches it.
struct Fighter : ZelObject {
    Fighter(const server::LocalServer& server, std::string_view address, bool isWatching = false)
        : Connection(New<BattleSocketConnection>(1000, "localhost", "127.0.0.1", std::vector{server.BattlePort()})) {
        Connection->OnBattleJoined.Add<&Fighter::ResponseOnJoined>(this);
        Connection->OnCombatRejected.Add<&Fighter::ResponseOnRejected>(this);
        EXPECT_TRUE(RunFramesUntil([&] { return Connection->Update(0), Connection->NumQueuedStates() > 0 || HasAsked || Ask(address, isWatching); }));
        EXPECT_TRUE(RunFramesUntil([&] { return Connection->Update(0), !Answer.empty(); }));
    }
    ~Fighter() override { Connection->Dispose(); }
    bool Ask(std::string_view address, bool isWatching) {
        if (!Connection->IsConnected()) return false;
        const size_t bar = address.find('|');
        Connection->ConnectToBattle(address.substr(0, bar), address.substr(bar + 1), isWatching, "Ann", 1, 0);
        return HasAsked = true;
    }
    void ResponseOnJoined() { Answer = "joined"; }
    void ResponseOnRejected(uint32_t reason) { Answer = "rejected " + ToText(reason); }
    Ref<BattleSocketConnection> Connection;
    std::string Answer;
    bool HasAsked = false;
};

struct BattleServerTest : testing::Test {
    BattleServerTest() {
        std::string problem;
        Server = server::LocalServer::Open({}, problem);
        EXPECT_TRUE(Server) << problem;
        Gateway.emplace(*Server);
        Gateway->SignIn("guestid", "");
        Gateway->SendLine("c 1000");
        Gateway->SendLine("vb 1");
        EXPECT_FALSE(Gateway->WaitFor("hs\n").empty());
    }
    // "501|TOKEN"
    std::string Begin(std::string_view order) {
        Gateway->SendLine(order);
        const std::string lines = Gateway->WaitFor(",bj,");
        const size_t at = lines.find(",bj,") + 4;
        return lines.substr(at, lines.find(',', at) - at);
    }
    void Pass(double seconds) {
        Time.Advance(seconds);
        Network::LookAtClock();
    }
    Clock::Manual Time;
    CapturedLog Log;
    Ref<server::LocalServer> Server;
    std::optional<GatewayClient> Gateway;
};

}  // namespace

TEST_F(BattleServerTest, TellsABattleToItsEnd) {
    const std::string address = Begin("c 60 fight,FLT_01");
    auto fighter = New<Fighter>(*Server, address);
    auto watcher = New<Fighter>(*Server, address, true);
    EXPECT_EQ(New<Fighter>(*Server, "501|guess")->Answer, "rejected 1");
    EXPECT_EQ(New<Fighter>(*Server, "77|guess")->Answer, "rejected 1");

    std::map<uint32_t, float> health;                   // of each ship, as a client keeps it
    std::string report;
    int frame = 0, shots = 0, hits = 0;
    float outcome = -1;
    Pass(4.9);                                          // the countdown
    for (int i = 0; i < 1000 && report.empty(); ++i) {
        Pass(0.2);
        RunFramesUntil([&] { return fighter->Connection->Update(0), fighter->Connection->NumQueuedStates() > 0; }, 1);
        while (const auto state = fighter->Connection->NextBattleState()) {
            if (!state->spectatorstates.empty()) continue;
            ASSERT_EQ(state->frameNum, frame + 1) << "none is missing";
            EXPECT_EQ(state->isfullstate, frame == 0);
            EXPECT_EQ(state->serverTime, 200u * static_cast<uint32_t>(++frame));
            report = *state->battleLog;
            for (const comms::PlayerState& player : state->playerstates) {
                if (player.userid == 1001 && player.battleOutcome.Specified()) outcome = player.battleOutcome;
                for (const comms::ShipState& ship : player.fleetstate->shipstates) {
                    EXPECT_TRUE(health.contains(ship.entity->serverInd) || ship.entity->typeId.Specified()) << "a ship that nobody knows";
                    if (ship.entity->health.Specified()) health[ship.entity->serverInd] = ship.entity->health;
                    EXPECT_LT(std::abs(ship.x), 5000);
                }
                for (const comms::ProjectileState& shot : player.projectilestates) {
                    shots += shot.projectiletype.Specified();
                    hits += shot.state == comms::ProjectileState::ExplosionState::HIT;
                }
            }
        }
    }
    EXPECT_EQ(outcome, 1);
    EXPECT_EQ(health.size(), 4u);
    EXPECT_GT(hits, 3);
    EXPECT_GT(shots, hits);
    Json json;
    ASSERT_TRUE(ParseJson(report, json)) << report;
    EXPECT_EQ(json["players"][0]["id"], 1001);
    EXPECT_EQ(json["players"][0]["outcome"], 1);
    EXPECT_EQ(json["players"][1]["ships"][0]["h"], 0);
    const std::string lines = Gateway->WaitFor("v,-1,sba\n");
    EXPECT_NE(lines.find("s,60,state,"), std::string::npos) << lines;
}

}  // namespace qd
